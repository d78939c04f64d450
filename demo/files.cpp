/*
 * Keeps a tree of files in memory and answers the requests that transfer, move, remove, back up
 * and restore them. A file is a row in the list at path 72 plus an entry in `contents` under the
 * same id, while a folder is a row alone. Opening a transfer gives the client an id, with which it
 * then sends or fetches piece after piece; the last piece of an upload goes to `put`, which stores
 * the bytes and the row together. `put` and `makeFolder` don't check names, so callers ask canPut
 * or canTake first. The disk figures are worked out again after each `put` and `remove`.
 */
#include "demo/files.h"

#include <ctime>

#include "demo/router.h"

using namespace sample;

namespace {

enum : unsigned { openForWriting = 1, writeOne, openForReading, readOne, cancelUpload, makeOneFolder };
enum : unsigned { backupCommand = 1, restoreCommand };
enum : unsigned { plain = 0, package, backup, script, supportInfo, folderKind, sshKey, store = 9 };

// The fields of a file, and of the messages of a transfer
constexpr Text fullName{1}, baseName{6}, kindName{7};
constexpr Number kind{3}, created{4}, container{5}, wanted{2};
constexpr BigNumber size{14};
constexpr Bytes piece{3};
constexpr Flag isLast{4};

const Answer noSuchFile{ERROR_UNKNOWNID, "no such file"}, badName{ERROR_FAILED, "bad file name"},
    diskFull{ERROR_FAILED, "not enough disk space"};

// Without a slash, rfind gives npos, and adding 1 wraps to 0, so the whole name is the last part.
// "a/" gives an empty part, which canTake refuses.
string lastPartOf(const string& name) { return name.substr(name.rfind('/') + 1); }

Fields kindFor(const string& name) {
    static constexpr struct {
        const char* ending;
        unsigned number;
        const char* name;
    } kinds[] = {{".pkg", package, "package"},
                 {".backup", backup, "backup"},
                 {".script", script, "script"},
                 {".kxr", supportInfo, "support info"},
                 {".pub", sshKey, "ssh key"}};
    for (const auto& known : kinds)
        if (std::string_view(name).ends_with(known.ending)) return {kind(known.number), kindName(known.name)};
    // The dot is looked for in the last part, so that a dot in a folder's name doesn't count:
    // "v1.2/readme" is a "file", and "v1.2/notes.txt" is a ".txt file".
    const unsigned dot = lastPartOf(name).rfind('.');
    return {kind(plain), kindName(dot == string::npos ? "file" : lastPartOf(name).substr(dot) + " file")};
}

} // namespace

// The stored files

Section& FileStore::list() { return *router.objects.find({72}, false); }

unsigned FileStore::find(const string& name) {
    unsigned found = noID;
    // The visitor's result says whether to go on, so the walk ends at the first match.
    list().visit(noID, 0, [&](unsigned id, const nv::message& file) {
        if (fullName.of(file) == name) found = id;
        return found == noID;
    });
    return found;
}

vector<unsigned> FileStore::childrenOf(unsigned folder) {
    // The ids are gathered before anything is done with them, so `rename` and `remove` can alter
    // the list while they go through the children.
    vector<unsigned> children;
    list().visit(noID, 0, [&](unsigned id, const nv::message& file) {
        if (container.of(file) == folder) children.push_back(id);
        return true;
    });
    return children;
}

bool FileStore::isFolder(unsigned id) {
    // canPut passes noID here when the name is new, and relies on the answer being false.
    const unsigned number = kind.of(list().get(id).fields);
    return number == folderKind || number == store;
}

const nv::bytes* FileStore::read(const string& name) {
    // A folder has a row but no contents, so it gives null just as an unknown name does; canTake
    // depends on this to tell files from folders. The pointer leads into `contents`, so don't keep
    // it across a change there.
    const auto found = contents.find(find(name));
    return found == contents.end() ? nullptr : &found->value;
}

// Whether the name is usable: no part of it is empty, "." or "..", and none of its folders is an existing
// file.
bool FileStore::canTake(const string& name) {
    const string last = lastPartOf(name);
    if (last.empty() || last == "." || last == "..") return false;
    if (last == name) return true;
    const string folder = name.substr(0, name.rfind('/'));
    // Each step drops the last part: "a/b/c.txt" checks "a/b" and then "a". A leading or doubled
    // slash leaves an empty part at some step and is refused.
    return !read(folder) && canTake(folder);
}

unsigned FileStore::folderFor(const string& name) {
    const unsigned slash = name.rfind('/');
    return slash == string::npos ? noID : makeFolder(name.substr(0, slash));
}

unsigned FileStore::makeFolder(const string& name) {
    // An existing folder ends the recursion with folderFor, and so does a name without a slash.
    // For "a/b/c" the arguments of `insert` make "a" first, then "a/b", so each folder has its
    // container's id when its own row is made.
    if (const unsigned known = find(name); known != noID) return known;
    return router.insert(list(), {fullName(name), baseName(lastPartOf(name)), container(folderFor(name)),
                                  kind(folderKind), kindName("directory"), created(now())});
}

unsigned FileStore::put(const string& name, nv::bytes bytes, const nv::message& moreFields) {
    const Fields file{fullName(name), baseName(lastPartOf(name)), container(folderFor(name)),
                      kindFor(name),  size(bytes.size()),         created(router.getTime()),
                      moreFields};
    // The id is chosen after `file` is built, because folderFor may have put new folders into this
    // same list. The size, too, had to be read before the swap, which leaves the old contents in
    // `bytes`.
    const unsigned known = find(name), id = known == noID ? list().newID() : known;
    contents[id].swap(bytes);
    router.change(list(), id, {true, file});
    showDisk();
    return id;
}

unsigned FileStore::put(const string& name, std::string_view text, const nv::message& moreFields) {
    const auto* bytes = reinterpret_cast<const unsigned char*>(text.data());
    return put(name, nv::bytes(bytes, bytes + text.size()), moreFields);
}

unsigned long long FileStore::used() const {
    unsigned long long sum = 0;
    for (const auto& [id, bytes] : contents) sum += bytes.size();
    // Pieces of unfinished uploads take room as well. A download has nothing in `received` and
    // adds 0.
    for (const auto& [id, transfer] : transfers) sum += transfer.received.size();
    return sum;
}

// The system itself takes some room beside the files.
void FileStore::showDisk() {
    constexpr Number disk{10}, freeDisk{11}, usedDisk{28}, freePercent{29};
    constexpr unsigned system = 24 << 10;
    // Capacity is in bytes and the figures are in units of 1024 bytes. With the default 256 << 20
    // and no files, all is 24576 + 262144 = 286720, taken is 24576, and 91 percent is free.
    const auto all = unsigned(system + (capacity >> 10)), taken = unsigned(system + (used() >> 10));
    // Without the min, the unsigned subtraction would wrap if more were taken than there is.
    const unsigned left = all - std::min(taken, all);
    if (Section* resources = router.objects.find({24, 2}, true))
        router.set(*resources, itemID,
                   {disk(all), usedDisk(taken), freeDisk(left), freePercent(100ull * left / all)});
}

// Requests

bool FileStore::answer(const Request& request, Answer& answer) {
    const bool isAboutFile = request.path == Path{72} && list().has(request.id());
    // Pieces of an upload are not checked here, because `transfer` takes them only from the
    // session that opened it, and opening was checked.
    const bool changes =
        request.path == Path{2, 2} ? request.command == openForWriting || request.command == makeOneFolder
        : request.path == Path{67}
            ? request.command == backupCommand || request.command == restoreCommand
            : isAboutFile && (request.command == CMD_SETOBJ || request.command == CMD_REMOVEOBJ);
    if (changes && !router.may(request.session, DemoRouter::writePolicy))
        answer = {ERROR_NOTALLOWED};
    else if (request.path == Path{2, 2})
        answer = transfer(request);
    else if (isAboutFile && request.command == CMD_SETOBJ)
        answer = move(request.id(), request.fields.getU32(container.number, noID));
    else if (isAboutFile && request.command == CMD_REMOVEOBJ)
        remove(request.id());
    else if (request.path == Path{67} && request.command == backupCommand)
        answer = backUp();
    else if (request.path == Path{67} && request.command == restoreCommand)
        answer = restore(fullName.of(request.fields));
    else
        return false;
    return true;
}

// Transfers

Answer FileStore::transfer(const Request& request) {
    if (request.command == openForWriting || request.command == openForReading)
        return open(request, request.command == openForWriting);
    if (request.command == makeOneFolder) {
        if (!canTake(fullName.of(request.fields))) return badName;
        makeFolder(fullName.of(request.fields));
        return {};
    }
    if (request.command != writeOne && request.command != readOne && request.command != cancelUpload)
        return {ERROR_NOTIMP};
    const auto found = transfers.find(request.id());
    // A transfer belongs to the session that opened it. The last test matches the direction:
    // readOne needs a download, while writeOne and cancelUpload need an upload.
    if (found == transfers.end() || found->value.session != &request.session ||
        found->value.isUpload == (request.command == readOne))
        return {ERROR_UNKNOWNID};
    if (request.command == writeOne) return writePiece(request.id(), request.fields);
    if (request.command == readOne) return readPiece(request.id(), request.fields);
    transfers.erase(found);
    return {};
}

Answer FileStore::open(const Request& request, bool isUpload) {
    const string name = fullName.of(request.fields);
    if (isUpload && !canPut(name)) return badName;
    if (!isUpload && !read(name)) return noSuchFile;
    // Only the name is remembered, not the contents, so a download looks its file up again for
    // each piece.
    transfers.insertUnique(++lastTransfer, {&request.session, name, isUpload});
    return {ERROR_OK, {}, id(lastTransfer)};
}

Answer FileStore::writePiece(unsigned id, const nv::message& fields) {
    Transfer& upload = transfers.find(id)->value;
    const nv::bytes& bytes = *fields.findRaw(piece.number);
    // used() already includes the earlier pieces of this upload, and also an old file of the same
    // name, which stays until the last piece. A refused piece leaves the upload open, and what it
    // has received still takes room.
    if (used() + bytes.size() > capacity) return diskFull;
    upload.received.insert(upload.received.end(), bytes.begin(), bytes.end());
    if (!isLast.of(fields)) return {};
    // Erasing the entry ends the life of `upload`, so the name and the bytes are moved out first.
    Transfer whole = std::move(upload);
    transfers.erase(id);
    put(whole.name, std::move(whole.received));
    return {};
}

Answer FileStore::readPiece(unsigned id, const nv::message& fields) {
    constexpr unsigned largest = 60000;
    Transfer& download = transfers.find(id)->value;
    const nv::bytes* file = read(download.name);
    // Between two pieces the file may have been removed, or replaced by one shorter than what was
    // already sent.
    if (!file || download.sent > file->size()) return noSuchFile;
    // A client that wants 100000 bytes of a file of 120000 gets 60000 twice, and the second piece
    // is marked as the last.
    nv::bytes bytes = file->subvector(download.sent, std::min(wanted.of(fields), largest));
    download.sent += bytes.size();
    Answer answer;
    answer.fields.rawRef(piece.number)->swap(bytes);
    isLast.set(answer.fields, download.sent == file->size());
    // The last piece ends the download without another request, and `download` is not valid after
    // this. One that is left unfinished stays until its session closes.
    if (download.sent == file->size()) transfers.erase(id);
    return answer;
}

unsigned FileStore::countUploads() const {
    return std::ranges::count_if(transfers, [](const auto& entry) { return entry.value.isUpload; });
}

void FileStore::sessionClosed(Session& session) {
    for (auto at = transfers.begin(); at != transfers.end();)
        at = at->value.session == &session ? transfers.erase(at) : std::next(at);
}

// Moving and removing. Neither is recorded in the history, because an undo could not bring a file's contents
// back.

Answer FileStore::move(unsigned id, unsigned folder) {
    // noID stands for the top level, and is what `answer` passes when the message has no
    // container.
    if (folder != noID && !isFolder(folder)) return {ERROR_FAILED, "no such folder"};
    // Climbs from the target to the top level. If 9 is in 7 and 7 is in 5, moving 5 into 9 meets
    // 9, 7 and then 5, and is refused; moving a folder into itself is caught at the first step.
    for (unsigned above = folder; list().has(above); above = container.of(list().get(above).fields))
        if (above == id) return {ERROR_FAILED, "a folder cannot be moved into itself"};
    const string last = baseName.of(list().get(id).fields);
    const string name = folder == noID ? last : fullName.of(list().get(folder).fields) + "/" + last;
    if (find(name) != noID && find(name) != id) return {ERROR_EXISTS, "there is a file of that name"};
    rename(id, name, folder);
    return {};
}

void FileStore::rename(unsigned id, const string& name, unsigned folder) {
    // Contents are kept by id, so only rows change. Moving "a/b" into "d" gives "d/b", and its
    // child, found by its container's id, then becomes "d/b/c.txt".
    router.set(list(), id, {fullName(name), container(folder)});
    for (unsigned child : childrenOf(id))
        rename(child, name + "/" + baseName.of(list().get(child).fields), id);
}

void FileStore::remove(unsigned id) {
    // Children go first, while their folder's row is still there. The empty state passed to
    // router.change takes the row out of the list.
    for (unsigned child : childrenOf(id)) remove(child);
    contents.erase(id);
    router.change(list(), id, {});
    showDisk();
}

// Backups

Answer FileStore::backUp() {
    constexpr Text identity{12};
    const std::time_t time = router.getTime();
    std::tm parts;
    char stamp[32];
    // The stamp is in UTC; a time of 0 gives "-19700101-000000". Two backups within one second get
    // the same name, and the second replaces the first.
    std::strftime(stamp, sizeof stamp, "-%Y%m%d-%H%M%S", gmtime_r(&time, &parts));
    const string name =
        identity.of(router.objects.find({24, 1}, true)->get(itemID).fields) + stamp + ".backup";
    if (!canTake(name)) return badName;
    put(name, "The settings of a router that is only shown.\n");
    router.log("configuration saved as " + name);
    return {};
}

Answer FileStore::restore(const string& name) {
    if (!read(name)) return noSuchFile;
    // The kind was set by kindFor from the ending ".backup". The contents are not read back into
    // the settings: after the log entry the router just reboots.
    if (kind.of(list().get(find(name)).fields) != backup) return {ERROR_FAILED, "not a backup"};
    router.log("configuration restored from " + name);
    router.reboot();
    return {};
}
