#pragma once

#include <cstddef>
#include <functional>

// A process has one session, which ends it. So each runs in a copy of the fuzzer's process: it starts clean,
// and what it finds is found again. The fuzzer learns which code the copy has reached.

// False: it crashed, hung, leaked or grew, and has said so. The session ends by calling exit(0).
bool runInOwnProcess(const std::function<void()>& session);

// For the session
void beginStep(); // which must end in time, and leave memory for others
std::size_t heapInUse();
bool isAllocated(const void* block);
[[noreturn]] void reportFinding(const char* what);
bool isTracing(); // KESTRUN_TRACE is set: steps, messages and the log are printed

void* allocateShared(std::size_t size); // zeroed, and the same in all copies
