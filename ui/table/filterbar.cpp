#include "base/client.h"
#include "ui/table/filterrow.h"
#include "wtk/bars/toolbar.h"
#include "wtk/window/panes.h"
#include "wtk/window/strayclicks.h"

using namespace panes;

namespace {

constexpr Insets margins{1, 4, 1, 3};
constexpr int rowGap = 2, buttonGap = 8;
constexpr int filterButton = 0;

// The filter rows, and to their right the "Filter" button, which is enabled while there is something to
// apply.
class FilterBarBox : public IFilterBar, private FilterRowOwner {
public:
    explicit FilterBarBox(FilterBarOwner& table);

    void appendRow() override { insertRow(rows.size()); }
    void clearRows() override;
    void focusFirstRow() override;
    void setSourceFiltersOnly(bool only) override { columns->setSourceFiltersOnly(only); }

    void realize(IWindow* parent) override;
    void destroyed() override;
    void layout() override;
    Point computeSize(int width, int) override;

private:
    void insertRowAfter(FilterRow* row) override;
    void removeRow(FilterRow* row) override;
    void enableFilterButton() override { toolbar->setButtonEnabled(filterButton, true); }
    Point getOperatorSize() override;
    void placeRows() override;

    unsigned indexOf(FilterRow* row) const { return std::ranges::find(rows, Reference(row)) - rows.begin(); }
    void insertRow(unsigned index);
    void dropRow(unsigned index);
    int getWidthBesideRows() const { return margins.left + buttonGap + natural(toolbar).x + margins.right; }

    void apply(IEvent*);
    void onPasswordsToggled(IEvent*);

    FilterBarOwner& table; // its parent
    const Reference<ColumnList> columns;
    const Reference<Toolbar> toolbar = createToolbar(true, 12);
    const Reference<EventListener> passwordsListener = bindMember(this, &FilterBarBox::onPasswordsToggled);
    vector<Reference<FilterRow>> rows;
    vector<FilterCondition> withoutSecrets; // the conditions that stay in force when passwords get hidden
    bool filtersBySecret = false;
};

FilterBarBox::FilterBarBox(FilterBarOwner& table) : table(table), columns(new ColumnList(table)) {
    toolbar->setMargins({});
    toolbar->addButton(filterButton, "Filter", nullptr, nullptr, {});
    toolbar->setDefaultButton(filterButton);
    toolbar->setButtonListener(filterButton, bindMember(this, &FilterBarBox::apply));
    toolbar->setButtonEnabled(filterButton, false);
    add(toolbar);
}

void FilterBarBox::realize(IWindow* parent) {
    if (createLightweight(parent)) getHidePasswordsNotifier()->addListener(passwordsListener);
}

void FilterBarBox::destroyed() {
    getHidePasswordsNotifier()->removeListener(passwordsListener);
    rows.clear();
    withoutSecrets.clear();
}

// Rows

void FilterBarBox::insertRow(unsigned index) {
    const Reference<FilterRow> row = new FilterRow(*this, columns);
    rows.insert(rows.begin() + index, 1, row);
    add(row);
    if (index > 0) row->setZOrder(rows[index - 1]->getZOrder() + 1);
}

void FilterBarBox::dropRow(unsigned index) {
    const Reference<FilterRow> row = rows[index];
    rows.erase(rows.begin() + index);
    row->destroy();
    remove(row); // for a row that was never realized, which `destroy` doesn't remove
}

void FilterBarBox::insertRowAfter(FilterRow* row) {
    const unsigned index = std::min(indexOf(row) + 1, rows.size());
    insertRow(index);
    replacePressed(this);
    table.filterBarResized();
    rows[index]->focusValue();
}

// The bar is never empty while it is shown.
void FilterBarBox::removeRow(FilterRow* row) {
    const unsigned index = indexOf(row);
    if (index == rows.size()) return;
    if (row->hasValueText()) enableFilterButton();
    replacePressed(this);
    dropRow(index);
    if (rows.empty()) appendRow();
    table.filterBarResized();
    placeRows();
    rows[std::min(index, rows.size() - 1)]->focusValue();
}

// When it clears the rows, the table also drops its conditions, so nothing is left to apply.
void FilterBarBox::clearRows() {
    while (!rows.empty()) dropRow(0);
    withoutSecrets.clear();
    filtersBySecret = false;
    toolbar->setButtonEnabled(filterButton, false);
}

// Takes the focus only if the user is in this window: a failed fetch also opens the bar in a hidden tab, or
// while the user types in another window.
void FilterBarBox::focusFirstRow() {
    IWindow* focused = getFocusWindow();
    const bool isUserHere = isShown() && focused && focused->getTopParent() == getTopParent();
    if (isUserHere && !rows.empty()) rows[0]->focusValue();
}

// Conditions

// Rows with a wrong condition are left out, and the last such row gets the focus.
void FilterBarBox::apply(IEvent*) {
    vector<FilterCondition> conditions;
    FilterRow* wrong = nullptr;
    withoutSecrets.clear();
    for (FilterRow* row : rows) {
        FilterCondition condition;
        const FilterRow::Outcome outcome = row->buildCondition(condition);
        if (outcome == FilterRow::Outcome::wrong) wrong = row;
        if (outcome != FilterRow::Outcome::made) continue;
        conditions.push_back(condition);
        if (!isSecret(*row->getColumn())) withoutSecrets.push_back(condition);
    }
    filtersBySecret = conditions.size() != withoutSecrets.size();
    if (wrong) wrong->focusValue();
    toolbar->setButtonEnabled(filterButton, wrong);
    table.applyFilter(conditions);
}

void FilterBarBox::onPasswordsToggled(IEvent*) {
    columns->announceChange();
    if (isHidingPasswords() && std::exchange(filtersBySecret, false)) table.applyFilter(withoutSecrets);
}

// Places

Point FilterBarBox::getOperatorSize() {
    Point widest;
    for (FilterRow* row : rows) widest = larger(widest, row->getOperatorSize());
    return widest;
}

Point FilterBarBox::computeSize(int width, int) {
    const int beside = getWidthBesideRows();
    const Point row =
        rows.empty() ? Point() : rows[0]->computeSize(width > 0 ? std::max(1, width - beside) : 0, 0);
    const int rowsHeight = int(rows.size()) * (rowGap + row.y);
    return {row.x + beside, margins.top + std::max<int>(rowsHeight, natural(toolbar).y) + margins.bottom};
}

void FilterBarBox::layout() {
    const Rect area = getClientAreaBounds();
    Point corner = area.corner() + Point(margins.left, margins.top);
    const int offered = std::max(1, area.width() - getWidthBesideRows());
    const Point size = rows.empty() ? Point(offered, 0) : rows[0]->computeSize(offered, 0);
    toolbar->setBounds(nullptr, {corner + Point(size.x + buttonGap, 0), natural(toolbar)}, 0);
    for (FilterRow* row : rows) {
        row->setBounds(nullptr, {corner, size}, 0);
        corner.y += size.y + rowGap;
    }
}

void FilterBarBox::placeRows() {
    layout();
    invalidate(false);
    if (isShown()) relayout(); // a wider operator may need a wider window
}

} // namespace

IFilterBar* createFilterBar(FilterBarOwner& owner) { return new FilterBarBox(owner); }
