#include "platform/display.h"

#include "platform/desktop.h"
#include "platform/memory.h"

static std::unique_ptr<Display>& current() {
    static auto& display = *new std::unique_ptr<Display>;
    return display;
}

Display& display() {
    if (!current()) current() = std::make_unique<MemoryDisplay>();
    return *current();
}

void setDisplay(std::unique_ptr<Display> display) { current() = std::move(display); }

BOOL Beep(DWORD, DWORD) {
    display().beep();
    return 1;
}
