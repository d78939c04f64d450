#pragma once

#include "tests/gen/records.h"
#include "tests/ui/objwin/formtest.h"
#include "ui/tablepane/itablepane.h"

// Declared types against the demo router, with their windows on a desktop. FormTest has the user's hands and
// eyes. Paths from {200, 0} to {203, 9} are the tests' own: the maps and holders there end with each test.
class GenTest : public formtest::FormTest {
protected:
    GenTest();
    ~GenTest() override;

    // As a service does: realized, prepared and started.
    template<class Kind> Kind& serve(Kind& type) {
        type.realize();
        type.init();
        type.start();
        return type;
    }
    IService* launch(IService* service); // prepared and started

    // Each opens a window on the desktop, and lets client and router talk.
    ITablePane* openTable(CType& map);
    IObject* openForm(CMap& map, unsigned id);
    IObject* openNewForm(CMap& map);
    IObject* openForm(CType& type); // of an item, a command, a query, an action or a setup

    void fetch(CMap& map); // and keeps it current without a table

    Reference<IWindow> launcher; // not on the screen

public:
    static inline std::vector<nv::message> terminals; // what openTerminal was given

private:
    const Reference<EventListener> watcher = bindFunction([](IEvent*) {});
};
