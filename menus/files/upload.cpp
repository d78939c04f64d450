#include "menus/files/upload.h"

#include "platform/codepage.h"

// The list

void FileUpload::addPaths(const string& prefix, const vector<string>& paths) {
    for (const string& path : paths) addPath(prefix, path.substr(0, path.find_last_not_of('/') + 1), true);
}

// A link to a folder may lead in a circle, so only one that the user chose himself is followed.
void FileUpload::addPath(const string& prefix, const string& path, bool isChosen) {
    const string name = path.substr(path.rfind('/') + 1);
    if (name.empty() || name == "." || name == "..") return;
    const string remoteName = prefix + fromFileName(name);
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
    nv::message fields;
    fields.setString(nameField, remoteName);
    getGlobalHandler()->send(makeFolder, servicePath, fields);
    for (const std::string& name : *names) addPath(remoteName + "/", path + "/" + name, false);
}

// One file

// A file that has grown since it was listed ends where it ended then.
void FileUpload::sendPiece() {
    const auto size = unsigned(std::min<Size>(pieceSize, current().size - offset));
    nv::message fields;
    nv::bytes& piece = *fields.rawRef(pieceField) = nv::bytes(size);
    DWORD read = 0;
    if (!ReadFile(localFile, piece.begin(), size, &read, nullptr)) return failFile(lastLocalError());
    if (read < size) return failFile("the file has become shorter");
    advance(size);
    fields.setBool(lastField, offset == current().size);
    requestPiece(writePiece, fields);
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
