#include "app/constructors.h"

#include "app/entry.h"
#include "base/map.h"
#include "base/string.h"
#include "base/vector.h"

// Add-ons register while libraries load, before other global objects are sure to exist.
static vector<void (*)()>& constructors() {
    static auto& constructors = *new vector<void (*)()>;
    return constructors;
}

static set<string>& addonNames() {
    static auto& names = *new set<string>;
    return names;
}

void registerCtor(void (*constructor)(), const char* name) {
    constructors().push_back(constructor);
    if (name) addonNames().insertUnique(name);
}

bool hasAddon(const char* name) { return addonNames().find(name) != addonNames().end(); }

void runConstructors() {
    for (unsigned i = 0; i < constructors().size(); ++i) constructors()[i]();
}
