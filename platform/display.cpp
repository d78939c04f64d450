/*
 * Holds the process's one display, which display() opens at first use unless setDisplay has
 * supplied one, and rings its bell for Beep.
 */
#include "platform/display.h"

#include <cstdlib>
#include <cstring>

#include "platform/desktop.h"
#include "platform/memory.h"

// The pointer is never deleted, so static destructors can still use the display.
static std::unique_ptr<Display>& current() {
    static auto& display = *new std::unique_ptr<Display>;
    return display;
}

Display& display() {
    if (!current()) {
        const char* wanted = std::getenv("KESTRUN_DISPLAY");
        const bool unseen = wanted && std::strcmp(wanted, "memory") == 0;
        current() = unseen ? std::make_unique<MemoryDisplay>() : openX11Display();
    }
    return *current();
}

void setDisplay(std::unique_ptr<Display> display) { current() = std::move(display); }

BOOL Beep(DWORD, DWORD) {
    display().beep();
    return 1;
}
