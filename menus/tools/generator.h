#pragma once

#include "gen/holders/path.h"

// The ports of the traffic generator, by which its templates, streams and statistics name interfaces.

inline unsigned* generatorPortPath() { return path(119, 8); }
