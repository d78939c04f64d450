#include "menus/files/filehooks.h"

#include "api/routing/refusals.h"
#include "base/client.h"
#include "gen/service/cservice.h"
#include "gen/service/typeservice.h"
#include "menus/files/download.h"
#include "menus/files/upload.h"
#include "platform/exchange.h"
#include "ui/table/itable.h"
#include "ui/tablepane/itablepane.h"
#include "wtk/exchange/dataobject.h"
#include "wtk/exchange/dragging.h"
#include "wtk/exchange/icopyhooks.h"
#include "wtk/exchange/ipastehooks.h"
#include "wtk/winmgr/mainloop.h"

namespace {

// Dragged or copied data holds two things: local paths for other programs, and the rows' ids for a drop on
// the file table itself.

void setPaths(IDataObject* data, const vector<string>& paths) {
    const DROPFILES header{sizeof header, {}, false, false};
    string block(reinterpret_cast<const char*>(&header), sizeof header);
    for (const string& path : paths) block.append(path).append('\0');
    block.append('\0');
    setData(data, CF_HDROP, block.begin(), block.size());
}

std::optional<vector<string>> getPaths(IDataObject* data) {
    STGMEDIUM medium{};
    if (!getData(data, CF_HDROP, &medium)) return {};
    vector<string> paths;
    for (const std::string& path : listDroppedFiles(medium.hGlobal)) paths.push_back(path.c_str());
    ReleaseStgMedium(&medium);
    return paths;
}

UINT getRowsFormat() { return RegisterClipboardFormatA("Gradek Files"); }

vector<unsigned> getRows(IDataObject* data) {
    STGMEDIUM medium{};
    if (!getData(data, getRowsFormat(), &medium)) return {};
    const auto* first = static_cast<const unsigned*>(GlobalLock(medium.hGlobal));
    const vector<unsigned> ids(first, first + GlobalSize(medium.hGlobal) / sizeof *first);
    ReleaseStgMedium(&medium);
    return ids;
}

class FileCopyHooks : public ICopyHooks {
public:
    bool fill(IBase* source, IDataObject* data) override;
    bool complete(IDataObject* data) override;
    void dataReleased(IDataObject* data) override;

private:
    map<IDataObject*, Reference<FileDownload>> downloads; // each is kept until dataReleased
};

bool FileCopyHooks::fill(IBase* source, IDataObject* data) {
    vector<unsigned> ids;
    if (auto* table = castTo<ITable>(source)) table->getSelectionInRowOrder(ids);
    const Reference<FileDownload> download = new FileDownload;
    if (!download->addObjects(ids)) return false;
    downloads[data] = download;
    setPaths(data, download->getPaths());
    setData(data, getRowsFormat(), ids.begin(), ids.size() * sizeof(unsigned));
    return true;
}

// The other program must get whole files, so the drop waits here for the download, while the message loop
// keeps the rest of the client running.
bool FileCopyHooks::complete(IDataObject* data) {
    if (isLocalCopy(data)) return true;
    const Reference<FileDownload> download = downloads[data];
    download->start();
    while (download->isRunning()) processMessage(getActiveApp());
    if (!download->hasArrived()) return false;
    download->deliver();
    setPaths(data, download->getPaths());
    return true;
}

void FileCopyHooks::dataReleased(IDataObject* data) {
    if (FileDownload* download = downloads[data]) download->cleanUp();
    downloads.erase(data);
}

// The target of these hooks is the file table or the main window.
class FilePasteHooks : public IPasteHooks {
public:
    unsigned canPaste(IBase* target, IDataObject* data, const Point& position) override;
    bool paste(IBase* target, IDataObject* data, const Point& position) override;
    void leave(IBase*, IDataObject*) override {}

private:
    static std::optional<RouterFile> fileAt(IBase* target, const Point& position);
    static bool carries(IDataObject* data, const std::optional<RouterFile>& file);
    static void moveRows(const vector<unsigned>& ids, const std::optional<RouterFile>& onto);
    static void upload(IDataObject* data, const vector<string>& paths, const std::optional<RouterFile>& onto);
};

std::optional<RouterFile> FilePasteHooks::fileAt(IBase* target, const Point& position) {
    auto* table = castTo<ITable>(target);
    return table ? findFile(table->keyAt(position, false)) : std::nullopt;
}

// Whether the file is one of the rows that are dragged. A drop on such a row is a click that slipped.
bool FilePasteHooks::carries(IDataObject* data, const std::optional<RouterFile>& file) {
    if (!file) return false;
    const vector<unsigned> rows = getRows(data);
    return std::ranges::find(rows, file->id) != rows.end();
}

// The main window refuses rows of the file table. Otherwise a row that is dropped just beside the table would
// be uploaded again, and replace the file of the same name in the router's top folder.
unsigned FilePasteHooks::canPaste(IBase* target, IDataObject* data, const Point& position) {
    if (!hasData(data, CF_HDROP)) return 0;
    if (!castTo<ITable>(target) && hasData(data, getRowsFormat())) return 0;
    const auto file = fileAt(target, position);
    if (carries(data, file)) return 0;
    return copies | (!file ? 0 : file->isFolder() ? ITable::dropsIntoRow : ITable::dropsBetweenRows);
}

// Rows that were copied to the clipboard have been downloaded, so pasting uploads them like any local files.
bool FilePasteHooks::paste(IBase* target, IDataObject* data, const Point& position) {
    const bool isTable = castTo<ITable>(target), isDrop = position != Point(-1, -1);
    const auto onto = fileAt(target, position);
    if (carries(data, onto)) return false;
    if (isDrop && isLocalCopy(data)) {
        moveRows(getRows(data), onto);
        return true;
    }
    const auto paths = getPaths(data);
    if (!paths) return false;
    if (!isTable && !paths->empty()) openWindow(getService(nullptr, "Files"), nullptr);
    upload(data, *paths, onto);
    return true;
}

void FilePasteHooks::moveRows(const vector<unsigned>& ids, const std::optional<RouterFile>& onto) {
    const unsigned destination = !onto ? noID : onto->isFolder() ? onto->id : onto->container;
    const vector<RouterFile> around = listFoldersAround(destination);
    const CommandOnRows command("Couldn't change");
    for (const unsigned id : ids)
        if (id != destination && std::ranges::find(around, id, &RouterFile::id) == around.end())
            moveFile(id, destination);
}

// A file of the router that is pasted where it lies already stays as it is. An upload over itself could only
// harm it, if it is cancelled or somebody has changed the file meanwhile.
void FilePasteHooks::upload(IDataObject* data, const vector<string>& paths,
                            const std::optional<RouterFile>& onto) {
    const vector<RouterFile> around = onto ? listFoldersAround(onto->id) : vector<RouterFile>();
    set<string> there;
    for (const unsigned id : getRows(data)) {
        const auto file = findFile(id), folder = file ? findFile(file->container) : std::nullopt;
        const bool liesHere = around.empty() ? !folder : folder && folder->id == around[0].id;
        if (file && liesHere) there.insertUnique(getLocalName(*file));
    }
    vector<string> wanted;
    for (const string& path : paths)
        if (!there.count(path.substr(path.rfind('/') + 1))) wanted.push_back(path);
    const Reference<FileUpload> upload = new FileUpload;
    upload->addPaths(around.empty() ? string() : around[0].name + "/", wanted);
    upload->start();
}

} // namespace

void installFileHooks(ITablePane* pane) {
    pane->setCopyHooks(new FileCopyHooks);
    pane->setPasteHooks(new FilePasteHooks);
}

void acceptFilesOnMainWindow() { registerDropTarget(getMainWindow(), new FilePasteHooks); }
