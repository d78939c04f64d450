#pragma once

#include "gen/holders/path.h"

// The router's files, for the menus that offer them as choices.

inline unsigned* filePath() { return path(72); }
IObjectMap* fileMap();
