#pragma once

#include "platform/types.h"

// The last messages that windows got, for the crash report. The oldest record is at messageRingIndex.
struct MessageRecord {
    DWORD window, message, wParam, lParam;
};

extern MessageRecord messageRing[16];
extern unsigned messageRingIndex;
