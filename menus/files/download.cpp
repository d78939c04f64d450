#include "menus/files/download.h"

#include "api/routing/showerror.h"
#include "base/characters.h"
#include "base/log.h"
#include "platform/codepage.h"

namespace {

using Contents = map<string, FileInfo>; // by path, so that a folder comes before what is in it

void removeUnchanged(const Contents& contents) {
    for (auto place = contents.end(); place != contents.begin();) {
        const auto& [path, info] = *--place;
        if (info.kind == FileInfo::folder)
            RemoveDirectoryA(path.c_str());
        else if (getFileInfo(path.c_str()) == info)
            DeleteFileA(path.c_str());
    }
}

// The downloads' temporary folders, each with what was delivered of it. Any that still exist when the client
// ends are removed then.
map<string, Contents>& temporaryFolders() {
    static struct Folders : map<string, Contents> {
        ~Folders() {
            for (const auto& [path, delivered] : *this)
                delivered.empty() ? void(removeFolder(path.c_str())) : removeUnchanged(delivered);
        }
    } folders;
    return folders;
}

bool isPlainName(const string& name) {
    return !name.empty() && !(name == ".") && !(name == "..") &&
           name.find_first_of(std::string_view("/\0", 2)) == string::npos;
}

} // namespace

string getLocalName(const RouterFile& file) {
    return toFileName(replaceControls(file.baseName, '_')).c_str();
}

// Listing the files

bool FileDownload::addObjects(const vector<unsigned>& ids) {
    vector<RouterFile> chosen;
    for (const unsigned id : ids)
        if (const auto file = findFile(id)) chosen.push_back(*file);
    if (chosen.empty()) return false;
    folder = createTemporaryFolder("gk").c_str();
    if (folder.empty()) {
        showError("Kestrune Gradek Error",
                  "Could not download file - no temporary folder: " + lastLocalError());
        return false;
    }
    temporaryFolders()[folder];
    Children children;
    for (const RouterFile& file : listFiles()) children[file.container].push_back(file);
    for (const RouterFile& file : chosen) addObject(file, folder, children);
    return true;
}

// A file that can't be created locally is listed too, with its problem. So the error is reported when the
// user drops the files, and not as soon as the drag begins.
void FileDownload::addObject(const RouterFile& file, const string& into, Children& children) {
    if (!listedIDs.insertUnique(file.id).second) return;
    const string path = into + "/" + getLocalName(file);
    const bool isChosen = into == folder;
    const string problem = makePlaceFor(file, path, isChosen);
    if (!problem.empty()) return add({file.name, {}, 0, problem});
    if (isChosen) paths.push_back(path);
    if (!file.isFolder())
        return add({.remoteName = file.name, .localPath = path, .size = file.size, .id = file.id});
    for (const RouterFile& child : children[file.id]) addObject(child, path, children);
}

// Reserves the file's local path, and creates a folder or a chosen file there, empty. Returns why that
// failed, or an empty string.
string FileDownload::makePlaceFor(const RouterFile& file, const string& path, bool isChosen) {
    if (!isPlainName(file.baseName)) return "its name is no file name";
    if (!listedPaths.insertUnique(path).second) return "another of the files has the same name";
    if (file.isFolder()) return CreateDirectoryA(path.c_str(), nullptr) ? string() : lastLocalError();
    if (!isChosen) return {};
    const HANDLE empty = createFile(path.c_str());
    return empty != INVALID_HANDLE_VALUE && CloseHandle(empty) ? string() : lastLocalError();
}

vector<string> FileDownload::getPaths() const {
    vector<string> there;
    for (const string& path : paths)
        if (getFileInfo(path.c_str()).kind != FileInfo::missing) there.push_back(path);
    return there;
}

// One file

HANDLE FileDownload::openLocalFile() {
    problem.clear();
    isChecking = false;
    listed = findFile(current().id);
    discard(); // deletes the empty file that held the place
    const HANDLE file = createFile(current().localPath.c_str());
    if (file == INVALID_HANDLE_VALUE)
        cout << "could not open local file <" << current().localPath << ">" << endl;
    return file;
}

void FileDownload::requestNext() {
    nv::message fields;
    fields.setU32(largestField, pieceSize);
    requestPiece(readPiece, fields);
}

// The next piece is requested before this piece is written, so that disk and router work at the same time. A
// failed write therefore fails its file only when the piece that is already requested has come.
//
// A log may grow faster than it travels, so no more is taken than the file had at its first piece. A file
// that comes in one piece is whole, whatever the list tells.
void FileDownload::onPiece(const nv::message& reply) {
    if (!problem.empty()) return failFile(problem);
    nv::bytes piece = *reply.findRaw(pieceField);
    const bool isFirst = offset == 0;
    if (isFirst && !isChecking) {
        const auto now = findFile(current().id);
        resizeCurrent(std::max<Size>(now ? now->size : current().size, piece.size()));
    }
    const bool hasGrown = piece.size() > current().size - offset;
    if (hasGrown) piece.resize(unsigned(current().size - offset));
    const bool isLast = hasGrown || reply.getBool(lastField);
    if (!isLast) requestNext();
    if (!isRunning()) return; // the link broke while the request was sent
    isChecking ? compare(piece, isLast) : store(piece, isLast);
    if (!isLast) return;
    if (!problem.empty()) return failFile(problem);
    if (!isFirst && !isChecking && (hasGrown || hasChanged())) return checkFile();
    ++completed;
    finishFile();
}

void FileDownload::store(const nv::bytes& piece, bool isLast) {
    DWORD written = 0;
    if (WriteFile(localFile, piece.begin(), piece.size(), &written, nullptr) && (!isLast || closeLocalFile()))
        return advance(written);
    problem = lastLocalError();
    cout << "WriteFile failed" << endl;
}

// Neither size nor time tells a file that has grown from one that was replaced, whose pieces could be of both
// versions. So a file that has changed on its way is read again, and must begin with what was stored.
void FileDownload::checkFile() {
    resizeCurrent(offset);
    localFile = openFile(current().localPath.c_str());
    if (localFile == INVALID_HANDLE_VALUE) return failFile(lastLocalError());
    isChecking = true;
    openAgain();
}

void FileDownload::compare(const nv::bytes& piece, bool isLast) {
    nv::bytes stored;
    stored.resize(piece.size());
    DWORD read = 0;
    const bool isSame = ReadFile(localFile, stored.begin(), stored.size(), &read, nullptr) && stored == piece;
    advance(piece.size());
    if (!isSame || (isLast && offset < current().size)) problem = "the file has changed";
}

// Whether the file isn't any more what it was when its turn came, as far as the router has told.
bool FileDownload::hasChanged() const {
    if (offset != current().size) return true;
    const auto now = findFile(current().id);
    if (now && listed) return now->size != listed->size || now->created != listed->created;
    return std::ranges::count(listFiles(), current().remoteName, &RouterFile::name);
}

// The end

// The list has no files if the user chose only empty folders; these count as arrived.
bool FileDownload::hasArrived() const { return !wasInterrupted() && (completed > 0 || getFiles().empty()); }

void FileDownload::deliver() {
    delivered = true;
    Contents& contents = temporaryFolders()[folder];
    contents[folder] = getFileInfo(folder.c_str());
    for (const string& path : listedPaths) contents[path] = getFileInfo(path.c_str());
}

void FileDownload::cleanUp() {
    if (!delivered && temporaryFolders().erase(folder)) removeFolder(folder.c_str());
}
