// Files: the router's file store as a tree, with backups.
#include "menus/files/files.h"

#include "gen/menu.h"
#include "menus/files/filehooks.h"
#include "menus/files/routerfile.h"
#include "menus/menus.h"
#include "menus/shared/icons.h"
#include "menus/shared/resources.h"

static constexpr int fileIcon = 2237, folderIcon = 2238;
// Both commands go to the `backups` path, and these numbers tell them apart there.
static constexpr unsigned backups = 67, makeBackup = 1, restoreBackup = 2;

// The path is the one that filePath() in files.h names. The two must stay equal, or findFile()
// would look for the ids of table rows in another map.
IObjectMap* fileMap() { return ObjectMapRef(72, endOfPath).getObjectMap(); }

// The choices are filtered on the slot named "type": for RouterFile::backup only files whose type
// is 2 are offered.
CEnum* filesOfKind(unsigned kind) {
    return cenum(mapfilter{filePath(), pslot("type", createEqualPredicate(kind))});
}

// clang-format off
static Slot& diskUse() {
    return sstatusBar().path(resourcesPath()).refresh(2000) | with({
        stuple() | separator(" of ") | unit(" used") | with({skbytes().id(28_u32), skbytes().id(10_u32)}),
        snumber().id(29_u32) | unit("% free"),
    });
}

// `when` refers by name to the two conditions at the end of the list: Restore is there for type 2,
// and Size for types other than 5 and 9, so folders and stores show none. The other kinds inherit
// through the generic name "file", each with its own value of "type".
static CType& file() {
    return cmap("File").path(filePath()).generic("file", "type") | readOnly | removable | icon(fileIcon) | with({
        sstring("File Name").id(1_string) | width(200),
        snumber("type").id(3_u32)         | hidden,
        sstring("Type").id(7_string)      | width(100),
        sbigBytes("Size").id(14_u64)      | when("nondir") | width(90),
        sdate("Creation Time").id(4_u32)  | width(125),
        sstring("basename").id(6_string)  | hidden,
        snumber("container").id(5_u32)    | hidden,
        diskUse(),
        sdoit("Backup").path(backups) | command(makeBackup) | noObject | failText("Couldn't make backup"),
        scontextMenu("Restore").open(nullptr, "Files", "Restore").link(nullptr, "Backup File", conv_id_str)
                                      | when("backup") | tableButton,
        scustom(installFileHooks),
        sfile(nullptr),

        scond("backup").on("type", createEqualPredicate(RouterFile::backup)) | omitUnless,
        scond("nondir").on("type", createNotPredicate(createOneOfPredicate(RouterFile::folder, RouterFile::store))) | omitUnless,
    }) | treeOn("container") | named("File", "File Name");
}

// The Restore item in file() refers to this type and to its "Backup File" slot by name, so neither
// can be renamed here alone.
static CType& restore() {
    return cdoit("Restore").path(backups) | unlisted | command(restoreBackup)
        | question("Do you want to restore configuration and reboot?") | errorTitle("Couldn't restore configuration") | with({
        sstring("Backup File").id(1_string) | values(filePath()),
    });
}

// `kind` is the value of "type" that a file of this type has, such as 3 for Script.
static CMap& kindOfFile(const char* name, RouterFile::Kind kind) {
    return cmap(name).inherit("file", kind) | readOnly | removable | unlisted | noTable;
}

static CType& package() {
    return kindOfFile("Package", RouterFile::package) | icon(packageIcon) | with({
        sstring("Package Name").id(100_string),
        sstring("Package Version").id(101_string),
        sdate("Package Build Time").id(102_u32),
    });
}

namespace {

// A type without objects. It exists only for its start(), which is called when the menu's other types start.
class CFileDrop : public CType {
public:
    void start() override { acceptFilesOnMainWindow(); }
};

} // namespace

IService* filesService() {
    CService files("Files", "File List", 500);
    files.add(file()); // must be added before the kinds below, which inherit from it, are declared
    files.add(restore());
    files.add(kindOfFile("Directory", RouterFile::folder) | icon(folderIcon));
    // A store has the icon of a folder, but isFolder() is false for it, so files dropped on its
    // row go into the folder that contains the store, not into the store.
    files.add(kindOfFile("Store", RouterFile::store)      | icon(folderIcon));
    files.add(package());
    files.add(kindOfFile("Backup", RouterFile::backup));
    files.add(kindOfFile("Script", RouterFile::script));
    files.add(kindOfFile("Support Info", RouterFile::supportInfo));
    files.add(kindOfFile("SSH Key", RouterFile::sshKey));
    files.add(declare<CFileDrop>() | unlisted);
    return files.service();
}
// clang-format on
