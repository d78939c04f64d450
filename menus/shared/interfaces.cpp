/*
 * Supplies other menus with value lists of interfaces, with lookups of a single one and with rows
 * for menus that declare a kind of interface. The value lists filter one map by its slot "type" or
 * "caps". The lookups fetch that map anew in each call and give 0 or null if there is none.
 */
#include "menus/shared/interfaces.h"

#include "api/container/iobjectmap.h"
#include "api/object/iobject.h"
#include "gen/menu.h"
#include "wtk/winmgr/provider.h"

static constexpr unsigned interfacesPath[] = {20, 0, endOfPath};

unsigned* ifacePath() { return path(interfacesPath[0], interfacesPath[1]); }

CEnum* interfacesOfKind(unsigned kind) {
    return cenum(mapfilter{ifacePath(), pslot("type", createEqualPredicate(kind))});
}

CEnum* interfacesServingAs(unsigned abilities) {
    // The inner predicate holds if none of the bits is set, so its opposite needs just one: for
    // bridgePort and meshPort together, 0x10040, caps of 0x40 is enough.
    return cenum(
        mapfilter{ifacePath(), pslot("caps", createNotPredicate(createMaskPredicate(abilities, 0)))});
}

// Accepts null so that both searches can pass on their result unchecked.
static unsigned linkOf(IObject* interface) {
    static const ASlotRef link("link");
    return interface ? link.valueIn<unsigned>(interface) : 0;
}

unsigned interfaceLink(const string& name) {
    static const ASlotRef nameSlot("Name");
    IObjectMap* const interfaces = getObjectMap(interfacesPath);
    if (!interfaces) return 0;
    const Reference<IObjectIterator> all = interfaces->iterate();
    IObject* each = all->next();
    while (each && nameSlot.valueIn<string>(each) != name) each = all->next();
    return linkOf(each);
}

unsigned interfaceLink(unsigned id) {
    IObjectMap* const interfaces = getObjectMap(interfacesPath);
    return interfaces ? linkOf(interfaces->find(id)) : 0;
}

void lookUpInterface(unsigned id, IObjectConsumer* consumer) {
    IObjectMap* const interfaces = getObjectMap(interfacesPath);
    // The object type comes from the map, so without a map the consumer gets null at once.
    interfaces ? lookupObject(interfaces->getObjectType(), {}, id, consumer) : consumer->consume(nullptr);
}

CMap& interfaceKind(const char* name, unsigned kind) {
    return cmap(name).inherit(iface::family, kind) | with({stab("General") | reuse});
}

SNumber& mtu(unsigned bytes) {
    return snumber("MTU").id(0x10064_u32) | overrides | range(64, 65535) | def(bytes);
}

SEnum& arpMode() { return senum("ARP").id(1002_u32) | values(arpsEnum) | def(1); }
