#include "ui/table/sourcefollower.h"

#include "base/ienum.h"
#include "ui/table/tableview.h"

// A list this long comes in many pages, and each would cost a pass over all rows and a paint. It shows its
// changes together, after a moment.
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

// A column names its change source for a row, so not before it has one in view. A hidden one shows all the
// same when it gives the order and the categories.
void SourceFollower::watchShownColumns() {
    for (int index = 0; index < view.columns.size(); ++index) {
        ColumnRecord& column = view.columns[index];
        const bool shows = column.visible || view.isDetailMode() ||
                           std::ranges::count(view.columns.getSortKeys(), index, &SortKey::column);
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

// What is told

void SourceFollower::onPrimarySourceEvent(IEnumEvent* event) {
    view.offerFilters();
    if (event->getType() != IEnumEvent::Removed) return onChange(event);
    view.rows.remove(event->getValue());
    view.selection.forget(event->getValue());
    showSoon();
}

// Also when an object of a further source goes: that is a change of its row.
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

// What a column shows may be what it sorts by: the name of something else, or a secret.
void SourceFollower::onColumnEvent(IEvent*) {
    const bool usesKeys = !view.rows.isStrict() || view.isShowCategories();
    for (const SortKey& key : view.columns.getSortKeys())
        if (usesKeys && view.columns[key.column].changeSource) view.rows.sortAgain();
    showSoon();
}

void SourceFollower::load() {
    view.rows.load();
    view.selection.forgetMissing();
}

// When it is shown

// The timer also settles the rows of a table that is never painted, so that those which have gone are let go.
void SourceFollower::showSoon() {
    if (timer == noTimer)
        timer = addTimer(moment, bindMember(this, &SourceFollower::onTimer), nullptr, false);
    hasUnshownChanges = true;
    if (view.rows.getCount() < longList) show();
}

void SourceFollower::onTimer(IEvent*) {
    timer = noTimer;
    view.catchUp();
    if (hasUnshownChanges) show();
}

void SourceFollower::show() {
    hasUnshownChanges = false;
    if (view.selection.takeLoss()) return view.selectionChanged();
    view.invalidate(false);
    view.writeStatus();
}
