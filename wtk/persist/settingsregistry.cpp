#include "wtk/persist/settingsregistry.h"

#include "base/check.h"
#include "base/log.h"
#include "base/map.h"
#include "wtk/window/iwindow.h"

// Never destroyed: windows may use the registry until the very end of the process.
static map<IWindow*, IPersistent*>& registry() {
    static auto& registry = *new map<IWindow*, IPersistent*>;
    return registry;
}

static IWindow* windowOf(IBase* owner) {
    auto* window = castTo<IWindow>(owner);
    check(window);
    return window;
}

void registerPersistent(IBase* owner, IPersistent* persistent) {
    check(registry().insertUnique(windowOf(owner), persistent).second);
}

void unregisterPersistent(IBase* owner, IPersistent* persistent) {
    IWindow* window = windowOf(owner);
    if (getPersistent(window) == persistent && persistent)
        registry().erase(window);
    else
        cout << "WARNING unregistering unregisterded persitent" << endl;
}

IPersistent* getPersistent(IWindow* window) {
    const auto found = registry().find(window);
    return found == registry().end() ? nullptr : found->value;
}
