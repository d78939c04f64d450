#pragma once

#include "gen/holders/path.h"

// The names that are in use on the router, which text fields offer as suggestions: values(flowMarkPath()).
// The marks' service keeps these lists current from the login on.

inline unsigned* flowMarkPath() { return path(20, 13); } // packet marks
inline unsigned* connMarkPath() { return path(20, 14); }
inline unsigned* routeMarkPath() { return path(44, 11); }
inline unsigned* routeTablePath() { return path(20, 36); }
