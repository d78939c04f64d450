#pragma once

#include "base/map.h"
#include "menus/files/routerfile.h"
#include "menus/files/transfer.h"

// Files of the router on their way to another program. Each download has a temporary folder of its own, and
// refuses file names that would lead out of it. A folder that was delivered stays until the client ends,
// because the other program may read it for as long as it likes. What that program has changed or added there
// stays for good.
class FileDownload : public FileTransfer {
public:
    FileDownload() : FileTransfer({openForReading, "Downloading", "Could not download file"}) {}

    // Lists the chosen files, and the chosen folders with all that is in them; call it only once. Each chosen
    // file or folder is created at once, empty, because a drop target may look at the paths before it accepts
    // the drop. False: there is nothing to fetch.
    bool addObjects(const vector<unsigned>& ids);
    // The local paths of the chosen files and folders; after the transfer, without the files that failed.
    vector<string> getPaths() const;

    bool hasArrived() const; // whether there is something to deliver and nothing interrupted the transfer
    void deliver();
    void cleanUp(); // removes the folder, unless it was delivered

private:
    using Children = map<unsigned, vector<RouterFile>>;

    void addObject(const RouterFile& file, const string& into, Children& children);
    string makePlaceFor(const RouterFile& file, const string& path, bool isChosen);

    HANDLE openLocalFile() override;
    void onOpened() override { requestNext(); }
    void onPiece(const nv::message& reply) override;
    void discard() override { DeleteFileA(current().localPath.c_str()); }
    void requestNext();
    void store(const nv::bytes& piece, bool isLast);
    void compare(const nv::bytes& piece, bool isLast);
    bool hasChanged() const;
    void checkFile();

    string folder;
    bool delivered = false;
    vector<string> paths;
    set<unsigned> listedIDs;
    set<string> listedPaths;
    unsigned completed = 0;

    // The current file
    std::optional<RouterFile> listed; // as the list had it when its turn came
    bool isChecking = false;          // whether it has been stored, and is read again to be compared
    string problem;                   // why it can't be stored, or isn't sound
};

string getLocalName(const RouterFile& file);
