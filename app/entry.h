#pragma once

// The library's entry points, for the host program and for add-on libraries.
extern "C" {

// Starts the client; it never returns. `stackTop` is the top of the host's stack, where the crash report's
// backtrace ends. `options` are names and values in turn, ended by a null, and must stay alive as long as the
// process.
[[noreturn]] void run(void* stackTop, const char* router, const char* user, const char* password);
[[noreturn]] void runEx(void* stackTop, const char* router, const char* user, const char* password,
                        const char* const* options);

// An add-on registers its start-up function before the host calls run. The name may be null.
void registerCtor(void (*constructor)(), const char* name);
}

// Whether an add-on of this name has registered.
bool hasAddon(const char* name);
