#pragma once

#include "gen/holders/path.h"

// The router's resources, which the Resources menu declares. Its settings there tell of memory, disk and
// load, and its list holds the processors: values(resourcesPath()).

inline unsigned* resourcesPath() { return path(24, 2); }
