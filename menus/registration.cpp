#include "api/services.h"
#include "app/entry.h"
#include "menus/menus.h"

// The client's own menus. Of entries with the same order number, the launcher shows the first one first.
static void addonCtor() {
    for (IService* (*build)() : {resourcesService, undoService, newTerminalService})
        getServiceManager()->addService(build());
}

// When the library is loaded.
[[gnu::constructor]] static void registerLibrary() { registerCtor(addonCtor, "kestrun"); }
