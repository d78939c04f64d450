#pragma once

#include "base/stream.h"

// The log: lines for whoever started the client from a console, each ended with endl. It works before any
// other global object is built. Once a write to the console has failed, the log stays silent and the client
// goes on. Texts may come from the router, so their control characters are written as \xNN: only endl ends a
// line.
extern ostream cout;
extern ostream cerr;
