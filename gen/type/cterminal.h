#pragma once

#include "gen/type/cdoit.h"

namespace nv {
class message;
}

// A command that isn't sent to the router: its arguments say which terminal session to open. The object that
// holds the arguments exists only from start() on, not from init().
CDoit& cterminal(const char* name = nullptr);

// Defined in menus/, a floor above.
void openTerminal(const nv::message& parameters);
