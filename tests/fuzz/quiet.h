#pragma once

#include "base/log.h"

// The log takes time, and says nothing that a fuzz test needs.
inline void silenceLog() { [[maybe_unused]] static streambuf* const console = cout.rdbuf(nullptr); }
