#pragma once

#include "api/container/iobjectmap.h"
#include "api/message/message.h"
#include "api/object/iobject.h"
#include "bench/tables/contender.h"
#include "ui/table/itable.h"
#include "ui/tablepane/itablepane.h"

// A sample as an object of the router. Its fields have the numbers of their columns, plus one.
class Record : public IObject {
public:
    static void* make(const nv::message& message);
    static nv::message describe(const Sample& sample);

    IPacker* getPacker() override;

    string name, list, interface, comment;
    unsigned address = 0, numbers[4] = {};
    bool enabled = true;
};

// A window with a whole table pane of records, sorted by name.
class PaneWindow : public IWindow {
public:
    explicit PaneWindow(IGenericMap* map);

    ITable* getTable() { return pane->getTable(); }
    void clickHeader(Column column);

    void realize(IWindow* parent) override { createLightCanvas(parent, WS_POPUP | WS_CLIPCHILDREN, 0); }
    bool isTopWindow() override { return true; }
    Point computeSize(int, int) override { return {windowWidth, windowHeight}; }

private:
    const Reference<ITablePane> pane = createTablePane(true, false);
};
