#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/desktop.h"
#include "platform/display.h"

// The record of a window, and what the files of this folder share. Any procedure that is called may destroy
// any window: whoever sends a message finds the window again before touching it.

struct WindowClass {
    std::string name;
    UINT style = 0;
    WNDPROC procedure = nullptr;
    HICON icon = 0;
    HCURSOR cursor = 0;
    HBRUSH background = 0;
};

struct Window {
    HWND handle = 0;
    const WindowClass* kind = nullptr; // classes are kept for ever
    WNDPROC procedure = nullptr;
    DWORD style = 0, exStyle = 0;
    std::string text;
    long userData = 0;
    UINT id = 0;

    Window* parent = nullptr;      // the desktop's root for a top window; outlives this one
    HWND owner = 0;                // of a top window: destroys this one before itself
    std::vector<Window*> children; // the uppermost first

    bool isTop() const { return !(style & WS_CHILD); }
    bool isVisible() const { return style & WS_VISIBLE; } // itself: its parents may be hidden
};

// The window, or null with the error number set.
Window* findWindow(HWND handle);
Window& desktopRoot(); // its children are the top windows

// Timers and messages

void killTimersOf(HWND window);

// Messages

void dropMessagesOf(HWND window);
bool isMessageWaiting(); // GetMessageA would return at once
