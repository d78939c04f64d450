#pragma once

#include "base/ibase.h"

// What the keyboard needs of a toolbar's button.
class IToolbarButton : public virtual IBase {
public:
    static constexpr unsigned castId = 202;

    virtual bool isDefault() = 0; // Enter presses it
    virtual void click() = 0;
};
