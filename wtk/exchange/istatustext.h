#pragma once

#include "base/ibase.h"
#include "base/string.h"

// Takes the texts of whoever tells how it is getting on.
class IStatusText : public IBase {
public:
    virtual void setText(const string& text) = 0;
};
