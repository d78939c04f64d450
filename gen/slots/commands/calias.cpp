#include "gen/slots/commands/calias.h"

CAlias& calias(const char* name) { return declareType<CAlias>(name); }

CAlias& CAlias::open(const char* group, const char* service, const char* type) {
    menu.open(group, service, type);
    return *this;
}

CAlias& CAlias::link(const char* targetSlot, LinkConverter fill) {
    menu.link(nullptr, targetSlot, fill, false);
    return *this;
}

IBase* CAlias::open(bool) {
    menu.activate(nullptr, nullptr, nullptr);
    return nullptr;
}
