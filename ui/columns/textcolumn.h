#pragma once

#include "ui/columns/icolumn.h"

// A column that draws each cell as its getText in its getFont. A text that is cut off is shown whole in the
// tooltip.
class TextColumn : public IColumn {
public:
    int paint(IDC& dc, void* row, const Rect& cell, Color background, const string& find,
              bool leftAligned) override;
    IWindow* createCellTooltip(IBase* table, IDC& dc, void* row, const Point& mouse,
                               const Rect& cell) override;

    virtual int find(void* row, const string& needle); // the needle's offset, or -1; case counts

protected:
    explicit TextColumn(bool leftAligned) : alwaysLeftAligned(leftAligned) {}

private:
    const bool alwaysLeftAligned;
};
