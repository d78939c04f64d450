/*
 * Turns the objects of the live file map into RouterFile copies, and moves a file by saving its
 * object with another container. Lookups and lists both build their copies in describe(). The walk
 * through the folders looks each container up anew, so it follows the map as it is at that moment.
 */
#include "menus/files/routerfile.h"

#include "api/container/iobjectmap.h"
#include "api/object/iobject.h"
#include "base/map.h"
#include "gen/type/slot.h"
#include "gen/type/slotref.h"
#include "menus/files/files.h"

// These names must match the slots that file() declares in files.cpp.
static const ASlotRef kind("type"), container("container"), name("File Name"), baseName("basename"),
    size("Size"), created("Creation Time");

static RouterFile describe(IObject* file) {
    return {file->getID(),
            kind.valueIn<unsigned>(file),
            container.valueIn<unsigned>(file),
            name.valueIn<string>(file),
            baseName.valueIn<string>(file),
            size.valueIn<unsigned long long>(file),
            created.valueIn<unsigned>(file)};
}

std::optional<RouterFile> findFile(unsigned id) {
    IObject* file = fileMap()->find(id);
    return file ? std::optional(describe(file)) : std::nullopt;
}

vector<RouterFile> listFiles() {
    vector<RouterFile> files;
    const Reference<IObjectIterator> all = fileMap()->iterate();
    while (IObject* file = all->next()) files.push_back(describe(file));
    return files;
}

vector<RouterFile> listFoldersAround(unsigned id) {
    vector<RouterFile> folders;
    set<unsigned> seen;
    // `seen` ends the walk when folders contain each other: if 5 lies in 8 and 8 in 5, a walk from
    // 5 lists 5 and 8, then meets 5 again and stops.
    for (auto file = findFile(id); file && seen.insertUnique(file->id).second;
         file = findFile(file->container))
        if (file->isFolder()) folders.push_back(*file);
    return folders;
}

// The new folder is set only for the save and then taken back: the row stays where it is until the router
// says that the file has moved.
void moveFile(unsigned id, unsigned folder) {
    const Reference<IObject> file = fileMap()->find(id);
    if (!file) return;
    // A reference into the object itself, so save() is given the new folder.
    unsigned& place = container.lookupSlot(file)->valueIn<unsigned>(file.get());
    const unsigned before = std::exchange(place, folder);
    file->getOwner()->save(file, nullptr);
    place = before;
}
