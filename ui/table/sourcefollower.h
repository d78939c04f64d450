#pragma once

#include "base/eventlistener.h"
#include "wtk/window/timer.h"

class IEnumEvent;
class TableView;

// Listens to a table's sources and to its columns' change sources, notes their events in the rows and the
// selection, and decides when to repaint and to tell the table's owner.
class SourceFollower {
public:
    explicit SourceFollower(TableView& view) : view(view) {} // its owner, which calls stop before it dies

    void start();
    void stop();
    void watchShownColumns(); // before each paint
    void reload();

private:
    void onPrimarySourceEvent(IEnumEvent* event);
    void onChange(IEnumEvent* event);
    void onColumnEvent(IEvent*);
    void load();

    void showSoon();
    void onTimer(IEvent*);
    void show();

    TableView& view;
    const Reference<EventListener> columnListener = bindMember(this, &SourceFollower::onColumnEvent);
    unsigned timer = noTimer;
    bool hasUnshownChanges = false;
};
