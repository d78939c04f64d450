#pragma once

#include "base/ibase.h"

// A pane with a column of labels. Nested panes line their columns up through it: the needs of the inner ones
// widen the outer column, whose width is then handed down. Both widths count from the pane's left edge.
class IFieldTable : public virtual IBase {
public:
    static constexpr unsigned castId = 109;

    virtual unsigned minimumColumnWidth() = 0;
    virtual void setColumnWidth(unsigned width) = 0;
};
