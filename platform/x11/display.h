#pragma once

#include <xcb/sync.h>

#include <optional>

#include "platform/display.h"
#include "platform/x11/cursors.h"
#include "platform/x11/exchange.h"
#include "platform/x11/keyboard.h"
#include "platform/x11/pictures.h"
#include "platform/x11/serverclock.h"

// Shows each top window as a window of the X server, under the same number. Windows with a caption belong to
// the window manager; the others (menus, tips, lists) lie above everything and never take the keyboard.
// Without a window manager this class stands in for one: it maximises windows, and gives the keyboard to the
// window that is clicked.
class X11Display final : public Display {
public:
    X11Display();
    ~X11Display() override;

    HWND newWindowNumber() override;

    void create(const TopWindow& top) override;
    void change(const TopWindow& top) override;
    void setIcon(HWND top, HICON icon) override;
    void makeOverlay(HWND top, const Region& seen) override;
    void show(HWND top, int how) override;
    void raise(HWND top) override;
    void activate(HWND top) override;
    void destroy(HWND top) override;

    std::unique_ptr<Surface> createSurface(int width, int height) override;
    void present(HWND top, const Surface& surface, const Region& damage) override;

    POINT mousePosition() override;
    UINT keyState() override;
    void setCursor(HCURSOR cursor) override;
    void grabMouse(HWND topOrNone) override;

    std::vector<Monitor> monitors() override;
    bool canBlend() override { return connection.hasCompositor(); }
    void beep() override;
    OtherPrograms& otherPrograms() override { return exchange; }

    int descriptor() override;
    void dispatch(DisplayListener& listener) override;
    void flush() override;

private:
    struct Window {
        TopWindow top; // as the client wants it; for a maximized window, top.place is the restored place

        // The place and state that the listener knows of
        RECT place{};
        bool maximized = false;

        bool placeChanged = false;          // since the listener was last told
        bool shown = false, mapped = false; // the window manager maps a window some time after show()
        bool focusing = false;              // gets the keyboard as soon as it can be seen
        xcb_window_t frame = 0;             // the window manager's frame around the window
        bool framedBefore = false;          // the frame has been on the screen before, so fitFrame has run

        // While the user sizes the window, the manager waits for our picture before it goes on: it sends a
        // number ahead of each new size, and we set the counter to that number once that size has been
        // painted.
        xcb_sync_counter_t paintedSizes = 0;
        std::optional<xcb_sync_int64_t> nextSize, sizeToPaint;
    };

    // Windows
    Window* find(xcb_window_t window);
    void describe(const Window& window);
    void place(Window& window, const RECT& place);
    void setMaximized(Window& window, bool maximized);
    void fitFrame(Window& window, const RECT& shown);
    void raisePopups();
    void keepPopupsAbove();
    void takeFocus(Window& window);
    void followStart();
    static void lookAgain();
    std::uint32_t findKeyboardRest();
    bool hasUserGoneOn();
    RECT workAreaOf(const RECT& place);
    bool isMaximized(const Window& window);

    // Events
    void handle(const xcb_generic_event_t& event, DisplayListener& listener);
    template<class MouseEvent> POINT mouseOf(const MouseEvent& event);
    void buttonChanged(const xcb_button_press_event_t& event, bool down, DisplayListener& listener);
    void keyChanged(const xcb_key_press_event_t& event, bool down, DisplayListener& listener);
    void keysHeld(const xcb_keymap_notify_event_t& held, DisplayListener& listener);
    void findHeld(xcb_keycode_t code, int key, DisplayListener& listener);
    void tellPlaces(DisplayListener& listener);
    void framed(const xcb_reparent_notify_event_t& event);
    void messageReceived(const xcb_client_message_event_t& message, DisplayListener& listener);
    void focusChanged(const xcb_focus_in_event_t& event, bool in);
    void tellFocus(DisplayListener& listener);
    void noteUser(xcb_window_t window, xcb_timestamp_t time);
    DWORD toOurs(xcb_timestamp_t time);

    Connection connection;
    ServerClock clock;
    Keyboard keyboard{connection};
    Pictures pictures{connection};
    Cursors cursors{connection};
    X11Exchange exchange{connection, [this](xcb_window_t window) { return find(window) != nullptr; }};

    std::map<HWND, Window> windows;
    std::vector<HWND> popups;             // the popups that are shown, the lowest first
    HWND focused = 0, toldFocus = 0;      // which window has the keyboard, and which the listener knows of
    std::map<xcb_keycode_t, int> pressed; // for each held key, the VK_ number that was reported
    bool keyboardCame = false;            // we just got the focus, and the list of held keys is yet to come
    xcb_cursor_t cursor = XCB_CURSOR_NONE;

    bool isStarting = true;                   // the user still holds a key with which he started the client
    std::array<std::uint8_t, 32> startKeys{}; // the keys that he has held since then, a bit for each
    xcb_timestamp_t startEnd = 0;             // until when he is known to have done nothing else
};
