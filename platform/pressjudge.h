#pragma once

#include "platform/types.h"

// One press of a mouse button.
struct Press {
    void* part;          // what lies there, as PartFinder tells; null: nothing, or an open menu
    DWORD time;          // by GetTickCount
    bool followsAnother; // as the second of a double click does: at the same place, within half a second
    bool missesItsAim;   // it had to wait, and something else lies there now
};

// The toolkit says what a press is.
enum class PressKind {
    plain,
    early, // on something whose value has yet to come: the keys go on waiting for that (waitingkeys.h)
    stray, // reaches nobody, nor does its release, and no other press follows it
};
using PressJudge = PressKind (*)(const Press& press);
using PartFinder = void* (*)(HWND window, POINT screen); // the window's innermost part there, or null
void judgePresses(PressJudge judge, PartFinder findPart);
