#pragma once

#include "base/ibase.h"
#include "base/string.h"
#include "wtk/drawing/geometry.h"

// A widget that shows a text.
class IStatic : public virtual IBase {
public:
    static constexpr unsigned castId = 6;

    virtual void setText(const string& text) = 0;
    virtual void setForeground(const Color& color) = 0;
};
