/*
 * Remembers the cursor even while it is hidden, so that one set meanwhile appears later.
 */
#include "platform/drawing.h"
#include "platform/windows/window.h"

static HCURSOR current = 0;
static int shown = 0; // ShowCursor's count; the cursor is hidden while it is below 0

HCURSOR LoadCursorA(HMODULE, int name) { return static_cast<HCURSOR>(name); }

HCURSOR SetCursor(HCURSOR cursor) {
    if (cursor != current && shown >= 0) display().setCursor(cursor);
    return std::exchange(current, cursor);
}

HCURSOR GetCursor() { return current; }

int ShowCursor(BOOL show) {
    shown += show ? 1 : -1;
    // Only the steps between 0 and -1 change what is seen; from -2 to -1 it stays hidden.
    if (shown == (show ? 0 : -1)) display().setCursor(show ? current : 0);
    return shown;
}
