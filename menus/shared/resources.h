#pragma once

#include "gen/holders/path.h"

// The router's resources, which the Resources menu declares. The single object at this path tells of memory,
// disk and load; the list at the same path holds the processors: values(resourcesPath()).

inline unsigned* resourcesPath() { return path(24, 2); }
