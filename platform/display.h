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

// By its style: the window manager frames the window, and the user moves it. All other top windows are
// popups, which never take the keyboard.
constexpr bool isDecorated(DWORD style) { return (style & WS_CAPTION) == WS_CAPTION; }

// What the window layer tells about a top window. Text is Windows-1252.
struct TopWindow {
    HWND window = 0;
    HWND owner = 0; // stays below this window
    RECT place{};   // on the screen, without the window manager's frame; when maximized, where it returns to
    DWORD style = 0, exStyle = 0;
    std::string title;
    POINT smallest{}; // the user can't make it smaller

    bool decorated() const { return isDecorated(style); }
};

// What a display reports, one call an event, on the one thread, from within Display::dispatch. Points are
// screen positions. `time` is in milliseconds.
class DisplayListener {
public:
    virtual void mouseMoved(POINT screen, DWORD time) = 0;
    virtual void buttonChanged(int button, bool down, POINT screen, DWORD time) = 0; // MK_LBUTTON, ...
    virtual void wheelTurned(int delta, POINT screen, DWORD time) = 0;
    // `text` are the characters that the key press gives, as Windows-1252 bytes; repeats come as presses.
    // A character without a byte comes as `missingLetterKey` (codepage.h).
    virtual void keyChanged(int key, bool down, const std::string& text, DWORD time) = 0;
    // The key went down unseen, as while another program had the keyboard: further presses are its repeats.
    virtual void keyFoundHeld(int key) = 0;
    virtual void focusChanged(HWND topOrNone) = 0; // the user or the window manager gave or took the focus
    virtual void placeChanged(HWND top, RECT place, bool maximized) = 0; // also after show() maximized it
    virtual void closeRequested(HWND top) = 0;
    virtual void exposed(HWND top, RECT area) = 0; // show these pixels again

protected:
    ~DisplayListener() = default;
};

class Display {
public:
    virtual ~Display() = default;

    // The number that the next window gets: different in all programs on one display.
    virtual HWND newWindowNumber() = 0;

    // Top windows. All calls but create name a window that was created.
    virtual void create(const TopWindow& top) = 0;
    virtual void change(const TopWindow& top) = 0; // any of it, or nothing: often called
    virtual void setIcon(HWND top, HICON icon) = 0;
    virtual void makeOverlay(HWND top,
                             const Region& seen) = 0; // the rest is clear; the mouse meets none of it
    virtual void show(HWND top, int how) = 0; // SW_HIDE, SW_SHOWNORMAL, SW_SHOWMINIMIZED, SW_SHOWMAXIMIZED
    virtual void raise(HWND top) = 0;
    virtual void activate(HWND top) = 0; // raise a decorated one and give it the keyboard
    virtual void destroy(HWND top) = 0;

    virtual std::unique_ptr<Surface> createSurface(int width, int height) = 0;
    virtual void present(HWND top, const Surface& surface, const Region& damage) = 0;

    // The mouse
    virtual POINT mousePosition() = 0;
    virtual UINT keyState() = 0;                // MK_ bits as they are now
    virtual void setCursor(HCURSOR cursor) = 0; // 0 hides it
    // All mouse input comes here, also from outside our windows, until 0 is given: for open menus and drags.
    // A pressed button does the same by itself.
    virtual void grabMouse(HWND topOrNone) = 0;

    // Monitors: the first is the main one.
    struct Monitor {
        RECT whole, work;
    };
    virtual std::vector<Monitor> monitors() = 0;
    virtual bool canBlend() = 0; // what lies below an overlay shines through it
    virtual void beep() = 0;

    // By default there are none.
    virtual OtherPrograms& otherPrograms();

    // The event loop (loop.h): the descriptor to wait for, or -1; and the events that have arrived. Dispatch
    // before each wait: an event may have come with an answer, and the descriptor then stays silent.
    virtual int descriptor() = 0;
    virtual void dispatch(DisplayListener& listener) = 0; // never waits
    virtual void flush() = 0;
};

// The display of this process. The first use opens it: the X11 server that DISPLAY names; "memory" as the
// value of KESTRUN_DISPLAY, or a test, gives the one in memory. Without a server the process ends with one
// line that says so.
Display& display();
void setDisplay(std::unique_ptr<Display> display);
std::unique_ptr<Display> openX11Display();
