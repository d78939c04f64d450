#pragma once

#include "base/map.h"
#include "menus/files/transfer.h"

// Local files on their way to the router.
class FileUpload : public FileTransfer {
public:
    FileUpload() : FileTransfer({openForWriting, "Uploading", "Could not upload file"}) {}

    // Lists files, and folders with all that is in them. `prefix` says where they go on the router: it is
    // empty for the top folder, or else a folder's name followed by "/".
    void addPaths(const string& prefix, const vector<string>& paths);

private:
    void addPath(const string& prefix, const string& path, bool isChosen);
    void addFile(const string& remoteName, const string& path, bool isChosen);
    void addFolder(const string& remoteName, const string& path);

    HANDLE openLocalFile() override { return openFile(current().localPath.c_str()); }
    void onOpened() override;
    void onPiece(const nv::message&) override;
    void discard() override;
    void readNextPiece();
    void sendPiece();

    map<string, string> paths; // of all that is listed, by its name on the router
    FileInfo opened;           // the current file when its first piece was read
    nv::bytes piece;           // the next piece to send
    string readProblem;        // why that piece couldn't be read; empty if it could
};
