#pragma once

#include <cstddef>

#include "platform/types.h"

// Catches a fault that ends the process, so that a handler can report it. The handler runs on a stack of its
// own. A lock may be held and the heap may be broken at that moment, so the handler calls only the functions
// of this header, sendLastWords and WriteFile. When it returns, the process ends as the fault would have
// ended it.

struct Crash {
    DWORD code; // an EXCEPTION_ code below, or else the number of the system's signal
    DWORD eflags;
    std::uint64_t eip, esp, ebp, eax, ebx, ecx, edx, esi, edi;
};

constexpr DWORD EXCEPTION_DATATYPE_MISALIGNMENT = 0x80000002, EXCEPTION_ACCESS_VIOLATION = 0xC0000005,
                EXCEPTION_FLT_DIVIDE_BY_ZERO = 0xC000008E, EXCEPTION_INT_DIVIDE_BY_ZERO = 0xC0000094,
                EXCEPTION_STACK_OVERFLOW = 0xC00000FD;

void catchCrashes(void (*handler)(const Crash& crash));

// Copies up to `size` bytes from an address that may be invalid. Returns how many bytes could be read.
std::size_t readMemory(std::uint64_t address, void* copy, std::size_t size);

// Calls `visit` with the load address and the file name of the program and of each of its libraries.
void listModules(void (*visit)(std::uint64_t base, const char* name));
