#pragma once

#include <cstddef>

#include "platform/types.h"

// A fault that ends the process, and what may still be asked about it. The handler runs on a stack of its
// own, where a lock may be held and the heap may be broken: it calls only what lies here, sendLastWords and
// WriteFile. When it returns, the process ends as the fault would have ended it.

struct Crash {
    DWORD code; // one of those below, or the number of the system's signal
    DWORD eflags;
    std::uint64_t eip, esp, ebp, eax, ebx, ecx, edx, esi, edi;
};

constexpr DWORD EXCEPTION_DATATYPE_MISALIGNMENT = 0x80000002, EXCEPTION_ACCESS_VIOLATION = 0xC0000005,
                EXCEPTION_FLT_DIVIDE_BY_ZERO = 0xC000008E, EXCEPTION_INT_DIVIDE_BY_ZERO = 0xC0000094,
                EXCEPTION_STACK_OVERFLOW = 0xC00000FD;

void catchCrashes(void (*handler)(const Crash& crash));

// Copies as many bytes as can be read at the address; 0 when there are none.
std::size_t readMemory(std::uint64_t address, void* copy, std::size_t size);

// Where the program and each of its libraries lie.
void listModules(void (*visit)(std::uint64_t base, const char* name));
