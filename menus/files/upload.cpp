#include "menus/files/upload.h"

#include "base/characters.h"
#include "platform/codepage.h"

// Listing the files

void FileUpload::addPaths(const string& prefix, const vector<string>& paths) {
    for (const string& path : paths) addPath(prefix, path.substr(0, path.find_last_not_of('/') + 1), true);
}

void FileUpload::addPath(const string& prefix, const string& path, bool isChosen) {
    const string name = path.substr(path.rfind('/') + 1);
    if (name.empty() || name == "." || name == "..") return;
    const string remoteName = prefix + replaceControls(fromFileName(name).c_str(), '_');
    const auto [known, isNew] = paths.insertUnique(remoteName, path);
    if (isNew)
        addFile(remoteName, path, isChosen);
    else if (!(known->value == path))
        add({remoteName, path, 0, "another of the files has the same name"});
}

// A symbolic link to a folder may lead in a circle, so it is followed only if the user chose the link itself.
void FileUpload::addFile(const string& remoteName, const string& path, bool isChosen) {
    if (path[0] != '/') return add({remoteName, path, 0, "only files of this computer can be uploaded"});
    const FileInfo info = getFileInfo(path.c_str());
    if (info.kind == FileInfo::regular)
        add({remoteName, path, info.size});
    else if (info.kind == FileInfo::missing)
        add({remoteName, path, 0, lastLocalError()});
    else if (info.kind == FileInfo::other)
        add({remoteName, path, 0, "not a regular file"});
    else if (info.isLink && !isChosen)
        add({remoteName, path, 0, "a link to a folder is not followed"});
    else
        addFolder(remoteName, path);
}

void FileUpload::addFolder(const string& remoteName, const string& path) {
    const auto names = listFolder(path.c_str());
    if (!names) return add({remoteName, path, 0, lastLocalError()});
    add({.remoteName = remoteName, .localPath = path, .isFolder = true, .isEmpty = names->empty()});
    for (const std::string& name : *names) addPath(remoteName + "/", path + "/" + name, false);
}

// One file

// A program may have saved the file while it waited for its turn.
void FileUpload::onOpened() {
    opened = getOpenFileInfo(localFile);
    if (opened.kind != FileInfo::regular) return failFile(lastLocalError());
    resizeCurrent(opened.size);
    readNextPiece();
    sendPiece();
}

// A file that is saved during its transfer would arrive as a mix of both versions.
void FileUpload::readNextPiece() {
    piece.resize(unsigned(std::min<Size>(pieceSize, current().size - offset)));
    DWORD read = 0;
    if (!ReadFile(localFile, piece.begin(), piece.size(), &read, nullptr))
        readProblem = lastLocalError();
    else
        readProblem =
            read < piece.size() || getOpenFileInfo(localFile) != opened ? "the file has changed" : "";
}

// The next piece is read while this piece travels, so that disk and router work at the same time.
void FileUpload::sendPiece() {
    if (!readProblem.empty()) return failFile(readProblem);
    advance(piece.size());
    const bool isLast = offset == current().size;
    nv::message fields;
    fields.setRaw(pieceField, piece);
    fields.setBool(lastField, isLast);
    requestPiece(writePiece, fields);
    if (!isLast && isRunning()) readNextPiece();
}

void FileUpload::onPiece(const nv::message&) {
    if (offset < current().size) return sendPiece();
    finishFile();
}

void FileUpload::discard() {
    if (transferID == noID) return;
    nv::message fields;
    fields.setU32(STD_ID, transferID);
    getGlobalHandler()->send(cancelUpload, servicePath, fields);
}
