#pragma once

#include "base/eventlistener.h"
#include "wtk/window/timer.h"

class IEnumEvent;
class TableView;
struct ColumnRecord;

// Listens to a table's sources and to its columns' change sources, notes their events in the rows and the
// selection, and decides when to repaint and to tell the table's owner.
class SourceFollower {
public:
    explicit SourceFollower(TableView& view) : view(view) {} // its owner, which calls stop before it dies

    void start();
    void stop();
    void watchShownColumns(); // before each paint, and before the table is filtered
    void reload();

private:
    void onPrimarySourceEvent(IEnumEvent* event);
    void onChange(IEnumEvent* event);
    void onColumnEvent(IEvent*);
    bool isFilteredBy(const ColumnRecord& column) const;
    void load();

    void showSoon();
    void onTimer(IEvent*);
    void show();

    TableView& view;
    const Reference<EventListener> columnListener = bindMember(this, &SourceFollower::onColumnEvent);
    unsigned timer = noTimer;
    bool hasUnshownChanges = false;
    bool hasOldFilter = false; // the texts by which the rows are filtered have changed
};
