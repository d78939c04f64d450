#pragma once

#include "gen/holders/path.h"

// The router's disks, which the Stores menu declares: values(diskPath()).

inline unsigned* diskPath() { return path(79, 2); }
