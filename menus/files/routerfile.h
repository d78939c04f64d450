#pragma once

#include <optional>

#include "base/string.h"
#include "base/vector.h"

// The router's files as the live list of the Files menu has them at the moment. What a router says of them
// may be anything: folders that hold each other, and names that are paths.
struct RouterFile {
    enum Kind : unsigned { plain, package, backup, script, supportInfo, folder, sshKey, store = 9 };

    unsigned id;
    unsigned kind;
    unsigned container; // the folder that holds it; an id of nothing means the top
    string name;        // with its folders
    string baseName;
    unsigned long long size;

    bool isFolder() const { return kind == folder; }
};

std::optional<RouterFile> findFile(unsigned id);
vector<RouterFile> listFiles();
vector<RouterFile> listFoldersAround(unsigned id); // from the inside out; a folder itself is the first

void moveFile(unsigned id, unsigned folder); // asks the router to
