#pragma once

#include "base/ibase.h"
#include "base/string.h"

// Gives a widget the text of its tooltip at the moment it is shown; an empty one shows nothing.
class ITooltipSource : public virtual IBase {
public:
    virtual string getTooltip() = 0;
};
