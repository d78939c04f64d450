#pragma once

#include <functional>

// Runs the callback in the message loop (see loop.h) when the process is told to end by SIGTERM, SIGINT or
// SIGHUP. From then on it ignores them all, so that nothing cuts short what the callback begins. Until then
// another of them ends the process at once, since the loop may be stuck. Not so SIGHUP, which a desktop that
// closes sends right behind SIGTERM, nor the same again: some programs send each twice. A signal that whoever
// started the process wants ignored stays ignored.
void whenToldToEnd(std::function<void()> callback);
