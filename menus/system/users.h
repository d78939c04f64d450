#pragma once

#include "gen/holders/path.h"

// The Users menu's lists that other menus offer as choices. They are kept current from the login on.

inline unsigned* userPath() { return path(13, 1); }
inline unsigned* policyPath() { return path(13, 3); } // a policy's id is the number of its bit

inline constexpr unsigned changePasswordCommand = 3; // sent to userPath()
