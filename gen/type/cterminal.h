#pragma once

#include "gen/type/cdoit.h"

namespace nv {
class message;
}

// A command that isn't sent: its arguments say which terminal session to open. It has its object from the
// start on.
CDoit& cterminal(const char* name = nullptr);

// The menus supply this.
void openTerminal(const nv::message& parameters);
