#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/canvas.h"
#include "platform/desktop.h"
#include "platform/otherprograms.h"

// What shows the top windows: an X11 server (x11/), or memory alone (memory.cpp) for tests and hidden runs.
// The window layer keeps the tree, the pictures, the focus and the capture; a display only shows pictures and
// reports what the user does.

// Whether a top window of this style is decorated: the window manager frames it, and the user can move it.
// All other top windows are popups, which never take the keyboard.
constexpr bool isDecorated(DWORD style) { return (style & WS_CAPTION) == WS_CAPTION; }

// The description of a top window that the window layer gives to the display. Text is Windows-1252.
struct TopWindow {
    HWND window = 0;
    HWND owner = 0; // the owner stays below this window
    RECT place{};   // on the screen, without the window manager's frame; if maximized, the restored place
    DWORD style = 0, exStyle = 0;
    std::string title;
    POINT smallest{}; // the smallest size that the user can give the window

    bool decorated() const { return isDecorated(style); }
};

// What a display reports, one call for each event, on the main thread, from within Display::dispatch. Points
// are screen positions. `time` is when it happened, by GetTickCount.
class DisplayListener {
public:
    virtual void mouseMoved(POINT screen, DWORD time) = 0;
    virtual void mouseLeft() = 0; // to another program's window, which may lie over ours
    virtual void buttonChanged(int button, bool down, POINT screen, DWORD time) = 0; // MK_LBUTTON, ...
    virtual void wheelTurned(int delta, POINT screen, DWORD time) = 0;
    // `text` holds the characters that the key press gives, as Windows-1252 bytes; repeats come as presses. A
    // character that the code page lacks comes as `missingLetterKey` (codepage.h).
    virtual void keyChanged(int key, bool down, const std::string& text, DWORD time) = 0;
    // The key is held, but its press wasn't reported, as when another program had the keyboard. Further
    // presses of the key count as repeats.
    virtual void keyFoundHeld(int key) = 0;
    virtual void focusChanged(HWND topOrNone) = 0; // the user or the window manager gave or took the focus
    virtual void placeChanged(HWND top, RECT place, bool maximized) = 0; // also called after show() maximized
    virtual void closeRequested(HWND top) = 0;
    virtual void exposed(HWND top, RECT area) = 0; // these pixels must be presented again

protected:
    ~DisplayListener() = default;
};

class Display {
public:
    virtual ~Display() = default;

    // The number that the next window gets: different in all programs on one display.
    virtual HWND newWindowNumber() = 0;

    // Top windows. Every call but create takes a window that create has made before.
    virtual void create(const TopWindow& top) = 0;
    virtual void change(const TopWindow& top) = 0; // called often, also when nothing has changed
    virtual void setIcon(HWND top, HICON icon) = 0;
    // Shows only the part `seen` of the window, and lets the mouse pass through the whole window.
    virtual void makeOverlay(HWND top, const Region& seen) = 0;
    virtual void show(HWND top, int how) = 0; // SW_HIDE, SW_SHOWNORMAL, SW_SHOWMINIMIZED, SW_SHOWMAXIMIZED
    virtual void raise(HWND top) = 0;
    virtual void activate(HWND top) = 0; // raises a decorated window and gives it the keyboard
    virtual void destroy(HWND top) = 0;

    virtual std::unique_ptr<Surface> createSurface(int width, int height) = 0;
    // Puts the part `damage` of the surface on the screen.
    virtual void present(HWND top, const Surface& surface, const Region& damage) = 0;

    // The mouse
    virtual POINT mousePosition() = 0;
    virtual UINT keyState() = 0;                // MK_ bits as they are now
    virtual void setCursor(HCURSOR cursor) = 0; // 0 hides the cursor
    // Reports all mouse input, also from outside our windows, until called with 0: for open menus. While a
    // button is held, as in a drag, that happens without this call.
    virtual void grabMouse(HWND topOrNone) = 0;

    // Monitors: the first is the main monitor.
    struct Monitor {
        RECT whole, work;
    };
    virtual std::vector<Monitor> monitors() = 0;
    virtual bool canBlend() = 0; // whether an overlay can be translucent
    virtual void beep() = 0;

    // The programs with which data can be exchanged; by default there are none.
    virtual OtherPrograms& otherPrograms();

    // The event loop (loop.h): the descriptor to wait for, or -1; and the events that have arrived. Dispatch
    // before each wait: an event may have been read along with the reply to a request, and then it doesn't
    // make the descriptor readable.
    virtual int descriptor() = 0;
    virtual void dispatch(DisplayListener& listener) = 0; // never waits
    virtual void flush() = 0;
};

// The display of this process, opened at first use: the X11 server that DISPLAY names, or the display in
// memory when KESTRUN_DISPLAY is "memory" or a test has set it. Without a server the process ends with one
// line that says so.
Display& display();
void setDisplay(std::unique_ptr<Display> display);
std::unique_ptr<Display> openX11Display();
