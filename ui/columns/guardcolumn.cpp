/*
 * Each call first asks holds() about the row and passes on to the inner column only if the answer
 * is yes; otherwise it gives an empty result. The two subclasses differ only in that test: one
 * compares a member with a wanted value, the other calls a function. The test runs anew on each
 * call, so a row can gain or lose its value as its data changes.
 */
#include "ui/columns/guardcolumn.h"

#include "ui/columns/columns.h"

int GuardColumn::paint(IDC& dc, void* row, const Rect& cell, Color background, const string& find,
                       bool leftAligned) {
    return holds(row) ? inner->paint(dc, row, cell, background, find, leftAligned) : 0;
}

IWindow* GuardColumn::createCellTooltip(IBase* table, IDC& dc, void* row, const Point& mouse,
                                        const Rect& cell) {
    return holds(row) ? inner->createCellTooltip(table, dc, row, mouse, cell) : nullptr;
}

string GuardColumn::getText(void* row) { return holds(row) ? inner->getText(row) : string(); }

// The inner column compares only two rows that both hold. Two rows without a value are equal, as
// neither is less than the other, which keeps the order consistent for sorting.
bool GuardColumn::less(void* a, void* b) { return holds(b) && (!holds(a) || inner->less(a, b)); }

int GuardColumn::getCategory(void* row) { return holds(row) ? inner->getCategory(row) : noCategory; }

string GuardColumn::getCategoryName(void* row) { return holds(row) ? inner->getCategoryName(row) : string(); }

IFont* GuardColumn::getFont(void* row) { return holds(row) ? inner->getFont(row) : IColumn::getFont(row); }

namespace {

// A member of another type never matches.
template<class T> class MatchColumn : public GuardColumn {
public:
    MatchColumn(const member& field, T wanted, IColumn* inner)
        : GuardColumn(inner), field(field), wanted(wanted) {}

private:
    bool holds(void* row) override {
        // The pointer is null when the member isn't a T, so the type is settled before the value
        // is read.
        const T* value = memberPtr<T>(row, field);
        return value && *value == wanted;
    }

    const member field;
    const T wanted;
};

class PredicateColumn : public GuardColumn {
public:
    PredicateColumn(bool (*predicate)(void*), IColumn* inner) : GuardColumn(inner), predicate(predicate) {}

private:
    bool holds(void* row) override { return predicate(row); }

    bool (*const predicate)(void*);
};

} // namespace

IColumn* createGuardedColumn(const member& flag, IColumn* inner) {
    return new MatchColumn<bool>(flag, true, inner);
}

IColumn* createMatchColumn(const member& field, unsigned value, IColumn* inner) {
    return new MatchColumn<unsigned>(field, value, inner);
}

IColumn* createPredicateColumn(bool (*predicate)(void*), IColumn* inner) {
    return new PredicateColumn(predicate, inner);
}
