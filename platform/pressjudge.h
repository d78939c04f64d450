#pragma once

#include "platform/types.h"

// One press of a mouse button.
struct Press {
    HWND window;         // the innermost one there, also a disabled one or an open menu; or 0
    POINT at;            // on the screen
    DWORD time;          // by GetTickCount
    bool followsAnother; // as the second of a double click does: at the same place, within half a second
};

// The toolkit says which presses are stray. Such a press reaches nobody, nor does its release, and no other
// press follows it.
using PressJudge = bool (*)(const Press& press);
void judgePresses(PressJudge isStray);
