#pragma once

#include "gen/holders/path.h"

class CEnum;

// The router's files, for the menus that offer them as choices.

inline unsigned* filePath() { return path(72); }
CEnum* filesOfKind(unsigned kind); // a RouterFile::Kind
IObjectMap* fileMap();
