#pragma once

#include "platform/desktop.h"

class IWindow;

// Moving about with the keys, inside the desktop's frames: Tab goes to the next window with a tab stop, the
// arrows to the next one that takes keys, Enter presses the default button, Ctrl+Tab shows the next tab,
// Escape and Ctrl+F4 close the frame. A window keeps keys for itself through getDialogCode. The repeat
// of a held key moves on, but presses and closes nothing.

constexpr unsigned frameCastId = 104; // what such a frame answers to

// A top window that is no frame, in which Tab and the arrows go from button to button: a message box.
class IButtonRing {
public:
    virtual void focusNextButton(bool forward) = 0;

protected:
    ~IButtonRing() = default;
};

void focusFirstChild(IWindow* window);
bool focusNextChild(IWindow* root, IWindow* current);
void revealAndFocus(IWindow* window); // selects the tabs on whose pages it lies

// Forward or backward among the windows below root, around its ends: to the next one with a tab stop, or else
// to the next one that takes keys. Each answers whether a window took the focus.
bool moveFocus(IWindow* root, IWindow* current, bool forward, bool tabStops);
bool moveFocusFromFocused(IWindow* root, bool forward, bool tabStops);
bool tryFocus(IWindow* window, bool tabStops);

// The main loop's part: sees every message first, and answers whether it is done with.
bool processNavigationKey(const MSG& message);
