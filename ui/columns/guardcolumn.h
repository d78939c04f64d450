#pragma once

#include "base/reference.h"
#include "ui/columns/icolumn.h"

// Shows another column in the rows for which a condition holds. The other rows have no value: their cells
// are empty, and they sort first.
class GuardColumn : public IColumn {
public:
    int paint(IDC& dc, void* row, const Rect& cell, Color background, const string& find,
              bool leftAligned) override;
    IWindow* createCellTooltip(IBase* table, IDC& dc, void* row, const Point& mouse,
                               const Rect& cell) override;

    bool alwaysHasValue() override { return false; }
    bool hasValue(void* row) override { return holds(row); }
    string getText(void* row) override;
    bool less(void* a, void* b) override;
    SortPrefix getSortPrefix(void* row) override {
        return holds(row) ? inner->getSortPrefix(row) : SortPrefix();
    }

    IEventSource* getEventSource(void* row) override { return inner->getEventSource(row); }
    int getCategory(void* row) override;
    string getCategoryName(void* row) override;
    IFont* getFont(void* row) override;
    bool isSecret() override { return inner->isSecret(); }

protected:
    explicit GuardColumn(IColumn* inner) : inner(inner) {}

    virtual bool holds(void* row) = 0;

    const Reference<IColumn> inner;
};
