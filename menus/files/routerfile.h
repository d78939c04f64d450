#pragma once

#include <optional>

#include "base/string.h"
#include "base/vector.h"

// A copy of what the Files menu's live list says of a file at the moment. The router's data can't be trusted:
// folders may contain each other, and a base name may be a path.
struct RouterFile {
    enum Kind : unsigned { plain, package, backup, script, supportInfo, folder, sshKey, store = 9 };

    unsigned id;
    unsigned kind;
    unsigned container; // the id of its folder; an id that no file has means the top folder
    string name;        // the full name, with its folders
    string baseName;
    unsigned long long size;
    unsigned created; // or last changed: the protocol leaves it open

    bool isFolder() const { return kind == folder; }
};

std::optional<RouterFile> findFile(unsigned id);
vector<RouterFile> listFiles();
// The folders that contain the file, innermost first. If `id` is a folder, the list begins with that folder.
vector<RouterFile> listFoldersAround(unsigned id);

void moveFile(unsigned id, unsigned folder); // asks the router to move the file
