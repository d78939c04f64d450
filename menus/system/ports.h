#pragma once

#include "gen/holders/path.h"

// The router's serial ports, which are kept current from the login on: values(portPath()).

inline unsigned* portPath() { return path(52, 1); }

inline constexpr int portIcon = 2236;
