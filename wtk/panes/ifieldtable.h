#pragma once

#include "base/ibase.h"

// A pane with a column of labels. Nested panes line their columns up through this interface: the outer pane
// makes its column as wide as the inner panes need, and then hands that width down to them. Both widths count
// from the pane's left edge.
class IFieldTable : public virtual IBase {
public:
    static constexpr unsigned castId = 109;

    virtual unsigned minimumColumnWidth() = 0;
    virtual void setColumnWidth(unsigned width) = 0;
};
