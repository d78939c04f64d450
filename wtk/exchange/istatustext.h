#pragma once

#include "base/ibase.h"
#include "base/string.h"

// Receives progress texts, for example to show them in a status bar.
class IStatusText : public IBase {
public:
    virtual void setText(const string& text) = 0;
};
