#pragma once

#include "gen/holders/path.h"

// The router's scripts, which are kept current from the login on: values(scriptPath()).

inline unsigned* scriptPath() { return path(48, 101); }
