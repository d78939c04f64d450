#pragma once

#include "gen/holders/path.h"

// The pools of addresses, for menus that hand addresses out: values(ipPoolPath()).

inline unsigned* ipPoolPath() { return path(84, 2); }
