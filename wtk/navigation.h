#pragma once

#include "platform/desktop.h"

class IWindow;

// Moving about with the keys, inside the desktop's frames: Tab goes to the next window with a tab stop, the
// arrows to the next one that takes keys, Enter presses the default button, Ctrl+Tab shows the next tab,
// Escape and Ctrl+F4 close the frame. A window keeps keys for itself through getDialogCode.

void focusFirstChild(IWindow* window);
bool focusNextChild(IWindow* root, IWindow* current); // answers whether the focus moved

// The main loop's part: sees every message first, and answers whether it is done with.
bool processNavigationKey(const MSG& message);
