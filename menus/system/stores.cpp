// Stores: where the router's services keep their data, and the disks on which that lies.
#include "menus/menus.h"
#include "menus/shared/disks.h"
#include "menus/system/common.h"

static unsigned* storePath() { return path(79, 1); }
static unsigned* storeTypePath() { return path(79, 3); }

static constexpr unsigned activeStatus = 0;

// clang-format off
static CType& stores() {
    enum { activate = 2, copy = 3 };
    return cmap("Stores").path(storePath()) | noCopy | with({
        sstring("Name").id(9_string) | nonEmpty | width(100),
        senum("Type").id(2_u32)      | values(storeTypePath()) | when("new-rw") | width(100),
        senum("Disk").id(3_u32)      | values(diskPath()) | when("new-rw") | width(100),
        sbool("Activate").id(4_bool) | when("new"),
        senum("Status").id(6_u32)    | readOnly | when("old") | width(100)
                                     | values({"active", "backup", "invalid", "switching...", "copying...", "formatting..."}),
        sflag("active", 'A').id(6_u32, activeStatus),
        objectID(),
        sdoit("Activate")            | command(activate),
        sdoit("Copy")                | command(copy) | oneObject | proposedFor("Store") | with({
            senum("Store").id(0xfe0001_u32) | values(storePath()),
            senum("To").id(1_u32)           | values(joinEnums(diskPath(), storePath())),
            sbool("Activate").id(4_bool)    | def(true),
        }),

        scond("new").on("id", createEqualPredicate(noID))    | omitUnless,
        scond("old").on("id", createNotEqualPredicate(noID)) | omitUnless,
        scond("new-rw").on("id", createEqualPredicate(noID)) | readOnlyUnless,
    }) | named("Store", "Name");
}

static CType& disks() {
    enum { checkDrive = 1, formatDrive = 2, cleanDrive = 3 };
    return cmap("Disks").path(diskPath()) | readOnly | refresh(2000) | with({
        sstring("Name").id(1_string)     | width(100),
        skbytes("Total Space").id(5_u32) | width(100),
        skbytes("Free Space").id(6_u32)  | width(100),
        senum("Status").id(7_u32)        | values({"ready", "invalid", "checking...", "formatting..."}) | width(100),
        sdoit("Check Drive")             | command(checkDrive),
        sdoit("Clean Drive")             | command(cleanDrive) | question("All disk data will be lost! Clean anyway?"),
        sdoit("Format Drive")            | command(formatDrive) | question("All disk data will be lost! Format anyway?"),
    }) | named("Disk", "Name");
}

static CType& storeTypes() {
    return cmap().path(storeTypePath()) | with({sstring("Name").id(0xfe0010_string)}) | named("", "Name");
}
// clang-format on

IService* storesService() {
    return CService("System", "Stores", "Store List", 500)
        .add(stores())
        .add(disks())
        .add(storeTypes())
        .service();
}
