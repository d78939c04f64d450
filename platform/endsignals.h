#pragma once

#include <functional>

// Runs the callback in the message loop (see loop.h) when the process is told to end by SIGTERM, SIGINT or
// SIGHUP. Only the first such signal waits for the loop: the next one ends the process at once, since the
// loop may be stuck. Not so SIGHUP, which a terminal that closes sends more than once, and a desktop that
// closes right behind SIGTERM. A signal that whoever started the process wants ignored stays ignored.
void whenToldToEnd(std::function<void()> callback);
