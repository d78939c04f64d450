#pragma once

#include <cstddef>
#include <iterator>

#include "platform/types.h"

// Catches a fault that ends the process, so that a handler can report it. The handler runs on a stack of its
// own. A lock may be held and the heap may be broken at that moment, so the handler calls only the functions
// of this header, sendLastWords and WriteFile. When it returns, the process ends as the fault would have
// ended it.

// The registers have the names that the machine's assembler gives them.
#if defined(__x86_64__)
constexpr const char *instructionName = "eip", *flagsName = "eflags",
                     *registerNames[] = {"edi", "esi", "ebp", "esp", "eax", "ebx", "ecx", "edx"};
#elif defined(__aarch64__)
constexpr const char *instructionName = "pc", *flagsName = "pstate",
                     *registerNames[] = {"x0",  "x1",  "x2",  "x3",  "x4",  "x5",  "x6",  "x7",
                                         "x8",  "x9",  "x10", "x11", "x12", "x13", "x14", "x15",
                                         "x16", "x17", "x18", "x19", "x20", "x21", "x22", "x23",
                                         "x24", "x25", "x26", "x27", "x28", "x29", "x30", "sp"};
#endif

struct Crash {
    DWORD code = 0; // an EXCEPTION_ code below, or else the number of the system's signal
    DWORD flags;
    std::uint64_t instruction, stack, frame;                // the addresses that the crash report follows
    std::uint64_t registers[std::size(registerNames)] = {}; // in the order of their names
};

constexpr DWORD EXCEPTION_DATATYPE_MISALIGNMENT = 0x80000002, EXCEPTION_ACCESS_VIOLATION = 0xC0000005,
                EXCEPTION_FLT_DIVIDE_BY_ZERO = 0xC000008E, EXCEPTION_INT_DIVIDE_BY_ZERO = 0xC0000094,
                EXCEPTION_STACK_OVERFLOW = 0xC00000FD;

void catchCrashes(void (*handler)(const Crash& crash));

// Has the system write no core file of this process, since it would show the login's password.
void forbidCoreFiles();

// Copies up to `size` bytes from an address that may be invalid. Returns how many bytes could be read.
std::size_t readMemory(std::uint64_t address, void* copy, std::size_t size);

// Calls `visit` with the load address and the file name of the program and of each of its libraries.
void listModules(void (*visit)(std::uint64_t base, const char* name));
