#pragma once

#include "base/ibase.h"

class CheckBox;

// Keeps one of its radio buttons checked. The buttons hold it.
class IRadioBand : public virtual IBase {
public:
    virtual void select(CheckBox* button); // null: none
    void forget(CheckBox* button);

private:
    CheckBox* selected = nullptr; // takes itself out when it dies
};

IRadioBand* createRadioBand();
