#include "wtk/winmgr/provider.h"

#include "base/map.h"

static map<string, IObjectProvider*>& providers() {
    static auto& all = *new map<string, IObjectProvider*>; // never destroyed: providers unregister until exit
    return all;
}

void registerProvider(const string& type, IObjectProvider* provider) {
    providers().insertUnique({type, provider});
}

void unregisterProvider(const string& type, IObjectProvider* provider) {
    auto found = providers().find(type);
    if (found != providers().end() && found->value == provider) providers().erase(found);
}

bool hasProvider(const string& type) { return providers().find(type) != providers().end(); }

void lookupObject(const string& type, const string& subtype, unsigned id, IObjectConsumer* consumer) {
    auto found = providers().find(type);
    if (found != providers().end()) found->value->provide(subtype, id, consumer);
}
