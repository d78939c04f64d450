#pragma once

#include "wtk/window/straykeys.h"

class IToolbarButton;
class IWindow;

// Keyboard navigation inside the desktop's frames: Tab goes to the next window with a tab stop, the arrows go
// to the next window that takes keys, Enter presses the button with the black frame, Ctrl+Tab shows the next
// tab, Escape and Ctrl+F4 close the frame. A window claims such keys for itself through getDialogCode. The
// repeat of a held key moves the focus on, but presses and closes nothing.
//
// People look at the fields while they type, so a button gets the focus only when they go to it with Tab:
// never by an arrow in a field, by a click, or as the first of a form.

constexpr unsigned frameCastId = 104; // the cast id of the frames in which these keys work

// A top window that is no frame, in which Tab and the arrows go from button to button: a message box.
class IButtonRing {
public:
    virtual void focusNextButton(bool forward) = 0;

protected:
    ~IButtonRing() = default;
};

bool isWithin(const IWindow* window, const IWindow* around); // or the same; false for null
bool holdsFocus(IWindow* window);      // whether the focus is there, or in a window inside it
void focusFirstChild(IWindow* window); // a button only if there is no field, and then the default one

// The button that Enter presses in a top window, and that has the black frame: the one with the focus, or
// else the default one. Null if there is none.
IToolbarButton* findEnterButton(IWindow* top);
void invalidateDefaultButton(IWindow* top); // when a button gets or loses the focus, and so takes the frame
// Takes the focus from a button to the field where the user was, or else to the first one of the window. A
// button in a window without fields keeps it.
void returnToField(IWindow* button, IWindow* fieldOrNull);
bool focusNextChild(IWindow* root, IWindow* current);
// First selects the tabs on whose pages the window lies. A text of one line is selected, to be replaced.
void revealAndFocus(IWindow* window);

// Moving the focus forward or backward among the windows below `root`, wrapping around at the ends. With
// `tabStops` only a window with a tab stop takes the focus, without it any window that takes keys. Each
// function returns whether a window took the focus.
bool moveFocus(IWindow* root, IWindow* current, bool forward, bool tabStops);
bool moveFocusFromFocused(IWindow* root, bool forward, bool tabStops);
bool tryFocus(IWindow* window, bool tabStops);

// A window in which the mouse moves something can answer this in getDialogCode. As long as it holds the
// mouse, it then gets every key, so that none changes what is moved, goes to another window or closes the
// frame.
constexpr int DLGC_WANTEVERYKEY = 0x8000;

// The main loop calls this first for every message, and stray keys go no further. True: the message is
// handled and must not be dispatched.
bool processNavigationKey(const MSG& message);
