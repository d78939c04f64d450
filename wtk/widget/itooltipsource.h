#pragma once

#include "base/ibase.h"
#include "base/string.h"

// Gives a widget the text of its tooltip at the moment it is shown. An empty text shows no tooltip.
class ITooltipSource : public virtual IBase {
public:
    virtual string getTooltip() = 0;
};
