/*
 * Finds icons by key with a linear search, and loads an icon at the first lookup that needs it.
 */
#include "gen/holders/iconlist.h"

#include "gen/declaration.h"
#include "wtk/drawing/drawingobjects.h"

CIconList::CIconList() = default;
CIconList::~CIconList() = default;

CIconList& CIconList::add(const void* module, int resourceId, unsigned key) {
    entries.push_back({nullptr, module, resourceId, key});
    return *this;
}

CIconList& CIconList::add(int resourceId, unsigned key) { return add(getModule(), resourceId, key); }

IIcon* CIconList::lookup(unsigned key) {
    for (Entry& entry : entries) {
        if (entry.key != key) continue;
        // The entry keeps the icon for later lookups. If loading gave null, the next lookup tries
        // again.
        if (!entry.icon) entry.icon = loadIcon(entry.module, entry.resourceId);
        return entry.icon;
    }
    return nullptr;
}

CIconList& createIconList() { return declare<CIconList>(); }
