#include "api/services.h"
#include "app/entry.h"
#include "menus/menus.h"

// The client's own menus, in the order of the launcher.
static void registerMenus() {
    for (IService* (*build)() : {newTerminalService, resourcesService, undoService})
        getServiceManager()->addService(build());
}

// When the library is loaded.
[[gnu::constructor]] static void registerLibrary() { registerCtor(registerMenus, "kestrun"); }
