#pragma once

#include "base/stream.h"

// The log: lines for whoever started the client from a console, each ended with endl. It works before any
// other global object is built. The client never waits for its log: what a stopped console doesn't take is
// lost, and once the console has gone the log stays silent. Texts may come from the router, so their control
// characters are written as \xNN: only endl ends a line.
extern ostream cout;
extern ostream cerr;
