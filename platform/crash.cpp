/*
 * Turns a fatal signal into a Crash record and passes it to the handler that catchCrashes stores.
 * onSignal reads the registers from the interrupted context first, because getCode needs the stack
 * pointer to tell an overflow from another bad access. readMemory and listModules let a handler
 * inspect the process without allocating.
 */
#include "platform/crash.h"

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <cstring>
#include <initializer_list>
#include <link.h>
#include <sys/prctl.h>
#include <sys/uio.h>
#include <ucontext.h>
#include <unistd.h>

static constexpr std::uint64_t nearStack = 0x10000; // a fault this near the stack pointer is an overflow

static void (*crashHandler)(const Crash& crash);

static DWORD getCode(const siginfo_t& signal, std::uint64_t stackPointer) {
    const auto address = reinterpret_cast<std::uint64_t>(signal.si_addr);
    const bool isFault = signal.si_code > 0; // otherwise the signal was sent, by kill or abort
    switch (signal.si_signo) {
    case SIGSEGV:
        // The unsigned sum wraps, so one comparison checks both sides of the stack pointer: an
        // address 8 below it gives 0xFFF8, under 0x20000, while one 0x10001 below gives a huge
        // number.
        return isFault && address - stackPointer + nearStack < 2 * nearStack ? EXCEPTION_STACK_OVERFLOW
                                                                             : EXCEPTION_ACCESS_VIOLATION;
    case SIGBUS:
        return signal.si_code == BUS_ADRALN ? EXCEPTION_DATATYPE_MISALIGNMENT : EXCEPTION_ACCESS_VIOLATION;
    // Other arithmetic faults keep the signal's number as their code, as SIGILL and SIGABRT do.
    case SIGFPE:
        if (signal.si_code == FPE_INTDIV) return EXCEPTION_INT_DIVIDE_BY_ZERO;
        if (signal.si_code == FPE_FLTDIV) return EXCEPTION_FLT_DIVIDE_BY_ZERO;
        break;
    }
    return signal.si_signo;
}

#if defined(__x86_64__)
static Crash readRegisters(const mcontext_t& machine) {
    const auto get = [&](int index) { return static_cast<std::uint64_t>(machine.gregs[index]); };
    return {.flags = static_cast<DWORD>(get(REG_EFL)),
            .instruction = get(REG_RIP),
            .stack = get(REG_RSP),
            .frame = get(REG_RBP),
            .registers = {get(REG_RDI), get(REG_RSI), get(REG_RBP), get(REG_RSP), get(REG_RAX), get(REG_RBX),
                          get(REG_RCX), get(REG_RDX)}};
}
#elif defined(__aarch64__)
// std::copy returns the place after the last copied register, x30, so the stack pointer lands in
// the entry named sp.
static Crash readRegisters(const mcontext_t& machine) {
    constexpr int framePointer = 29;
    Crash crash{.flags = static_cast<DWORD>(machine.pstate),
                .instruction = machine.pc,
                .stack = machine.sp,
                .frame = machine.regs[framePointer]};
    *std::copy(std::begin(machine.regs), std::end(machine.regs), crash.registers) = machine.sp;
    return crash;
}
#endif

static void onSignal(int number, siginfo_t* signal, void* context) {
    Crash crash = readRegisters(static_cast<ucontext_t*>(context)->uc_mcontext);
    crash.code = getCode(*signal, crash.stack);
    crashHandler(crash);
    // After this handler returns, a fault happens again by itself and then gets the system's default
    // handling. A signal that was sent doesn't repeat, so it is raised again.
    if (signal->si_code <= 0) raise(number);
}

void catchCrashes(void (*handler)(const Crash& crash)) {
    crashHandler = handler;
    // After an overflow the normal stack has no room for a handler. Static, because a signal can
    // come long after this function returns.
    alignas(16) static char ownStack[0x10000];
    stack_t stack{};
    stack.ss_sp = ownStack;
    stack.ss_size = sizeof ownStack;
    sigaltstack(&stack, nullptr);

    struct sigaction action {};
    action.sa_sigaction = onSignal;
    // SA_RESETHAND restores the default action before onSignal runs, so a repeated or raised
    // signal ends the process instead of coming back here.
    action.sa_flags = SA_SIGINFO | SA_ONSTACK | SA_RESETHAND;
    sigfillset(&action.sa_mask); // a fault in the handler ends the process at once
    for (int number : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT}) sigaction(number, &action, nullptr);
}

void forbidCoreFiles() { prctl(PR_SET_DUMPABLE, 0); }

std::size_t readMemory(std::uint64_t address, void* copy, std::size_t size) {
    const iovec to{copy, size}, from{reinterpret_cast<void*>(address), size};
    // The kernel does the copying, so a bad address makes the call fail instead of raising
    // SIGSEGV.
    const ssize_t count = process_vm_readv(getpid(), &to, 1, &from, 1, 0);
    return count < 0 ? 0 : count;
}

void listModules(void (*visit)(std::uint64_t base, const char* name)) {
    for (const link_map* module = _r_debug.r_map; module; module = module->l_next) {
        const char* folderEnd = std::strrchr(module->l_name, '/');
        const char* name = folderEnd ? folderEnd + 1 : module->l_name;
        // The program's own entry has an empty name.
        visit(module->l_addr, *name ? name : program_invocation_short_name);
    }
}
