#pragma once

#include "gen/holders/path.h"

// The devices that the router has discovered, whose addresses the tools suggest: values(neighborPath()).

inline unsigned* neighborPath() { return path(10, 1); }
