#pragma once

#include "base/map.h"
#include "menus/files/routerfile.h"
#include "menus/files/transfer.h"

// Files of the router on their way to another program. They pass through a temporary folder of their own, out
// of which no name leads. A folder that was delivered stays until the client ends, for the other program may
// read it for as long as it likes.
class FileDownload : public FileTransfer {
public:
    FileDownload() : FileTransfer({openForReading, "Downloading", "Could not download file"}) {}

    // Files, and folders with all that is in them; once. The chosen ones are there at once, but empty, for a
    // drop target that looks before it takes. False: there is nothing to fetch.
    bool addObjects(const vector<unsigned>& ids);
    vector<string> getPaths() const; // of the chosen ones; afterwards of those that have arrived

    bool hasArrived() const; // something to deliver, and the user still wants it
    void deliver() { delivered = true; }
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

    string folder;
    bool delivered = false;
    vector<string> paths;
    set<unsigned> listedIDs;
    set<string> listedPaths;
    unsigned completed = 0;
    string writeProblem; // of the current file
};
