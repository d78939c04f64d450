#include "ui/table/sourcefollower.h"

#include "base/ienum.h"
#include "ui/table/tableview.h"

// A list of `longList` rows or more arrives in many pages, and each page would cost a pass over all rows and
// a paint. So the changes of such a list are shown together, after `moment` milliseconds.
static constexpr unsigned longList = 1000, moment = 50;

void SourceFollower::start() {
    if (view.sources.isListening()) return;
    view.sources.listen(bindMember(this, &SourceFollower::onPrimarySourceEvent),
                        bindMember(this, &SourceFollower::onChange));
    for (const ColumnRecord& column : view.columns.getAll())
        if (column.changeSource) column.changeSource->addListener(columnListener);
}

void SourceFollower::stop() {
    if (!view.sources.isListening()) return;
    removeTimerByID(std::exchange(timer, noTimer));
    view.sources.stopListening();
    for (const ColumnRecord& column : view.columns.getAll())
        if (column.changeSource) column.changeSource->removeListener(columnListener);
}

// A renderer needs a row to name its change source, so it is asked only once a row is in view. A hidden
// column is watched too if it is a sort key, since it then gives the order and the categories, or if the rows
// are filtered by it.
void SourceFollower::watchShownColumns() {
    for (int index = 0; index < view.columns.size(); ++index) {
        ColumnRecord& column = view.columns[index];
        const bool shows = column.visible || view.isDetailMode() ||
                           std::ranges::count(view.columns.getSortKeys(), index, &SortKey::column) ||
                           isFilteredBy(column);
        if (column.changeSourceFetched || !column.renderer || !shows) continue;
        IObject* cell = nullptr;
        for (int row = view.viewport.getTopRow(); !cell && view.viewport.isInView(row); ++row)
            cell = view.sources.getCell(column, view.rows[row]);
        if (!cell) continue;
        column.changeSourceFetched = true;
        column.changeSource = column.renderer->getEventSource(cell);
        if (column.changeSource && view.sources.isListening())
            column.changeSource->addListener(columnListener);
    }
}

void SourceFollower::reload() {
    view.offerFilters();
    load();
    show();
}

// Events

void SourceFollower::onPrimarySourceEvent(IEnumEvent* event) {
    view.offerFilters();
    if (event->getType() != IEnumEvent::Removed) return onChange(event);
    view.rows.remove(event->getValue());
    view.selection.forget(event->getValue());
    showSoon();
}

// Also handles the removal of an object from a further source, which only changes its row.
void SourceFollower::onChange(IEnumEvent* event) {
    if (event->getType() == IEnumEvent::Settled || event->getType() == IEnumEvent::Failed) {
        load();
    } else {
        const unsigned key = event->getValue();
        view.rows.update(key);
        if (!view.rows.has(key)) view.selection.forget(key);
    }
    showSoon();
}

// A column's texts have changed (a name that it looks up, or the masking of a secret), so the order by that
// column may have changed too.
void SourceFollower::onColumnEvent(IEvent*) {
    const bool usesKeys = !view.rows.isStrict() || view.isShowCategories();
    for (const SortKey& key : view.columns.getSortKeys())
        if (usesKeys && view.columns[key.column].changeSource) view.rows.sortAgain();
    for (const ColumnRecord& column : view.columns.getAll())
        if (column.changeSource && isFilteredBy(column)) hasOldFilter = true;
    showSoon();
}

bool SourceFollower::isFilteredBy(const ColumnRecord& column) const {
    return column.renderer &&
           std::ranges::any_of(view.rows.filter.conditions, [&](const FilterCondition& each) {
               return each.column.get() == column.renderer.get();
           });
}

void SourceFollower::load() {
    view.rows.load();
    view.selection.forgetMissing();
}

// Showing the changes

// The timer also settles the rows of a table that is never painted, so that removed rows are released.
void SourceFollower::showSoon() {
    if (timer == noTimer)
        timer = addTimer(moment, bindMember(this, &SourceFollower::onTimer), nullptr, false);
    hasUnshownChanges = true;
    if (view.rows.getCount() < longList) show();
}

void SourceFollower::onTimer(IEvent*) {
    timer = noTimer;
    if (std::exchange(hasOldFilter, false)) {
        load();
        hasUnshownChanges = true;
    }
    view.catchUp();
    if (hasUnshownChanges) show();
}

void SourceFollower::show() {
    hasUnshownChanges = false;
    if (view.selection.takeLoss()) return view.selectionChanged();
    view.invalidate(false);
    view.writeStatus();
}
