#pragma once

#include "menus/files/transfer.h"

// Local files on their way to the router.
class FileUpload : public FileTransfer {
public:
    FileUpload() : FileTransfer({openForWriting, "Uploading", "Could not upload file"}) {}

    // Files, and folders with all that is in them. The prefix is empty, or the name of one of the router's
    // folders and "/".
    void addPaths(const string& prefix, const vector<string>& paths);

private:
    void addPath(const string& prefix, const string& path, bool isChosen);
    void addFolder(const string& remoteName, const string& path);

    HANDLE openLocalFile() override { return openFile(current().localPath.c_str()); }
    void onOpened() override;
    void onPiece(const nv::message&) override;
    void discard() override;
    void readNextPiece();
    void sendPiece();

    nv::bytes piece;    // the next one to go
    string readProblem; // not empty: why there is none
};
