/*
 * Opens windows on declared types and clears up after each test. Forms from a map go through fetch
 * first, because findObject can only find what the router has already sent.
 */
#include "tests/gen/gentest.h"

#include "api/owners/iobjectholder.h"
#include "api/services.h"
#include "app/launcher/launcher.h"
#include "ui/tablepane/itablewindow.h"

// Weak, so a program that links its own openTerminal gets that one; otherwise the parameters land
// in the static list, which the constructor empties.
[[gnu::weak]] void openTerminal(const nv::message& parameters) { GenTest::terminals.push_back(parameters); }

GenTest::GenTest() : launcher(createLauncher()) { terminals.clear(); }

GenTest::~GenTest() {
    closeAll();
    for (unsigned first = 200; first <= 203; ++first)
        for (unsigned second = 0; second <= 9; ++second) {
            // Each lookup is repeated until it finds nothing, so a path with several maps or
            // holders is emptied too; a close that kept its entry would loop forever.
            const unsigned place[] = {first, second, noID};
            while (IObjectMap* live = getObjectMap(place)) live->close();
            while (IObjectHolder* holder = getObjectHolder(place)) holder->close();
        }
}

IService* GenTest::launch(IService* service) {
    service->init();
    service->start();
    talk();
    return service;
}

ITablePane* GenTest::openTable(CType& map) {
    IBase* window = map.open(false);
    show(window);
    return castTo<ITableWindow>(window)->getPane();
}

void GenTest::fetch(CMap& map) {
    map.getMap()->addListener(nullptr, watcher);
    talk();
}

IObject* GenTest::openForm(CMap& map, unsigned id) {
    fetch(map);
    IObject* object = map.findObject(id);
    EXPECT_TRUE(object) << "the router has no object " << id;
    if (object) openWindow(object, nullptr);
    talk();
    return object;
}

IObject* GenTest::openNewForm(CMap& map) {
    fetch(map);
    IObject* object = map.newObject();
    openWindow(object, nullptr);
    talk();
    return object;
}

IObject* GenTest::openForm(CType& type) {
    show(type.open(false));
    return type.getObject(false);
}
