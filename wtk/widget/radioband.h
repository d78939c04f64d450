#pragma once

#include "base/ibase.h"

class CheckBox;

// A group of radio buttons, of which at most one is checked. The buttons keep the band alive.
class IRadioBand : public virtual IBase {
public:
    virtual void select(CheckBox* button); // null: none
    void forget(CheckBox* button);         // called by a button's destructor

private:
    CheckBox* selected = nullptr; // cleared by forget() when the button dies
};

IRadioBand* createRadioBand();
