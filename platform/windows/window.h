#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/desktop.h"
#include "platform/display.h"

// The record of a window, and what the files of this folder share. Any window procedure may destroy any
// window: after sending a message, look the window up again before touching it.
//
// Three kinds of positions: on the screen; in a window's client area, as the calls of desktop.h take them;
// and on the surface of its top window, where everything is drawn. The surface covers the whole top window,
// which has a border of its own only when the window manager doesn't frame it.

struct WindowClass {
    std::string name;
    UINT style = 0;
    WNDPROC procedure = nullptr;
    HICON icon = 0;
    HCURSOR cursor = 0;
    HBRUSH background = 0;
};

// What a native control or a menu keeps in its window.
struct Control {
    virtual ~Control() = default;
};

struct Window {
    HWND handle = 0;
    const WindowClass* kind = nullptr; // classes are kept for ever
    WNDPROC procedure = nullptr;
    DWORD style = 0, exStyle = 0;
    std::string text;
    long userData = 0;
    UINT id = 0;
    std::unique_ptr<Control> control;
    bool isEnding = false; // DestroyWindow is at work on it

    Window* parent = nullptr;      // desktopRoot() for a top window; the parent outlives this window
    HWND owner = 0;                // of a top window; destroying the owner destroys this window first
    std::vector<Window*> children; // the uppermost first

    RECT place{};       // in the parent's client area; on the screen for a top window
    Region invalid;     // what must be painted, counted from the outer top left corner
    bool erase = false; // the invalid part is first erased with the class's background

    // Of a top window
    std::shared_ptr<Surface> surface; // null until it is first shown
    RECT normalPlace{};               // where it goes when it is no longer maximized
    int state = SW_SHOWNORMAL;        // or SW_SHOWMAXIMIZED, SW_SHOWMINIMIZED
    bool onDisplay = false;           // Display::create was called for it
    int shownAs = SW_HIDE;            // what Display::show was told last
    std::optional<Region> overlay;    // set before it is first shown: see Display::makeOverlay

    bool isTop() const { return !(style & WS_CHILD); }
    bool isVisible() const { return style & WS_VISIBLE; } // its own flag: a parent may be hidden
    bool isEnabled() const { return !(style & WS_DISABLED); }
};

// The tree

Window* findWindow(HWND handle); // null, with the error number set, when there is none
Window& desktopRoot();           // its children are the top windows
Window& topOf(Window& window);
const Window& topOf(const Window& window);
bool isShown(const Window& window);        // visible, and so are all its parents
bool acceptsInput(const Window& window);   // enabled, and so are all its parents
bool isWithin(HWND window, HWND ancestor); // the ancestor itself, or a descendant of it

// Places (positions.cpp)

int borderOf(const Window& window);         // the border's width on each side
POINT clientCorner(const Window& window);   // on the surface
POINT clientOnScreen(const Window& window); // the same corner, on the screen
RECT clientOnSurface(const Window& window);
RECT workAreaAt(const RECT& place); // of the monitor there, without the desktop's panels
void raise(Window& window);         // with the windows that it owns; the display is not told
void placeChangedByUser(HWND top, const RECT& place, bool maximized);

// Lets `change` alter the window's place, order or visibility, and keeps the picture right.
void rearrange(Window& window, const std::function<void()>& change);

// Tells the display what has changed about a top window (toplevel.cpp).
void updateDisplay(HWND window);

// Painting (painting.cpp)

Region visibleArea(const Window& window);             // on the surface, including what its children cover
void expose(Window& window, const Region& onSurface); // marks the area for painting, in all children too
// Moves pixels by (dx, dy); `target` is the region where they arrive.
void movePixels(Surface& surface, const Region& target, int dx, int dy);
HWND takePaint();        // the next window that must be painted, or 0
void presentWindows();   // sends what was drawn to the display
bool isPictureWaiting(); // whether presentWindows has something to send

// Takes the caret away while pixels are drawn or moved.
class CaretPause {
public:
    explicit CaretPause(const Surface* surface);
    ~CaretPause();
    CaretPause(const CaretPause&) = delete;
    CaretPause& operator=(const CaretPause&) = delete;
};
void dropCaretOf(HWND window);

// Focus and input (focus.cpp, input.cpp)

void userWentTo(HWND topOrNone); // 0: to another program
void activateAfter(HWND top);    // if `top` is active, activates another window: `top` is hidden or destroyed
void forgetFocusOf(HWND window); // also the capture and the caret
bool takeInput(MSG& message);    // the next input, as a message for its window; false: none
DisplayListener& inputQueue();
bool isInputWaiting();
void forgetPresses();        // the next one follows on none
void forgetMissingAnswers(); // no key waits for them any more
POINT lastMousePosition();

// Gets all mouse and key messages in place of the windows, for an open menu or a drag. `pt` is the mouse's
// place on the screen.
using InputTaker = std::function<void(const MSG& message)>;
void takeAllInput(InputTaker taker); // null gives the input back to the windows

// Timers and messages (timers.cpp, messages.cpp)

void killTimersOf(HWND window);
void dropMessagesOf(HWND window);
bool isMessageWaiting(); // GetMessageA would return at once
