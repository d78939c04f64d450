#pragma once

#include "platform/types.h"

// The last messages that windows got, for the report of a crash: the oldest one kept is at messageRingIndex.
struct MessageRecord {
    DWORD window, message, wParam, lParam;
};

extern MessageRecord messageRing[16];
extern unsigned messageRingIndex;
