/*
 * Registers a window class from a name and a procedure, with style and background optional and the
 * rest zero.
 */
#pragma once

#include "platform/desktop.h"

inline void registerClass(const char* name, WNDPROC procedure, UINT style = 0, HBRUSH background = 0) {
    WNDCLASSA kind{};
    kind.style = style;
    kind.lpfnWndProc = procedure;
    kind.lpszClassName = name;
    kind.hbrBackground = background;
    RegisterClassA(&kind);
}
