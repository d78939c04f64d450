#pragma once

#include <source_location>

// An internal check: when it fails, the log gets "ASSERT in ", the source file and the line, and the process
// stops. It is for the client's own mistakes, never for what users, files or routers send.
void check(bool holds, std::source_location place = std::source_location::current());
