#pragma once

[[noreturn]] void failCheck(const char* file, unsigned line);

// An internal check: when it fails, the log gets "ASSERT in ", the source file and the line, and the process
// stops. It is for the client's own mistakes, never for what users, files or routers send.
inline void check(bool holds, const char* file = __builtin_FILE(), unsigned line = __builtin_LINE()) {
    if (!holds) failCheck(file, line);
}
