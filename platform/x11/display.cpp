/*
 * Implements the program's display on an X server: window numbers, surfaces, mouse, monitors and
 * the event loop. The methods share one connection, and many of them wait for an answer from the
 * server. The event loop watches descriptor(), calls dispatch to hand events to the listener, and
 * calls flush to send out what was drawn. From construction on, a timer also watches the keyboard
 * to learn when the user has finished starting the client.
 */
#include "platform/x11/display.h"

#include <xcb/randr.h>

#include <algorithm>

#include "platform/desktop.h"
#include "platform/windows/timers.h"

X11Display::X11Display() {
    constexpr UINT lookPeriod = 50; // milliseconds
    // All bits set means that any key may have been down at the start, so the first look takes
    // every held key as a start key and none as typing.
    startKeys.fill(0xFF);
    // Must run before followStart, which stops the timer if no key is held.
    startCallbackTimer(lookAgain, lookPeriod);
    followStart();
    // The first followStart always sets startEnd, as it can't find a new key yet.
    connection.userTime = startEnd;
}

// The timer's callback goes through display() to this object, so it must not fire after the object
// is gone.
X11Display::~X11Display() { stopCallbackTimer(lookAgain); }

// The user is starting the client until he lets go of the keys that are down then, which may take a while, or
// presses another, because he types on.
void X11Display::followStart() {
    const auto asked = xcb_query_keymap(connection.xcb);
    const xcb_timestamp_t now = exchange.getTime();
    const auto held = connection.answer(xcb_query_keymap_reply, asked);
    bool isHolding = false, typesOn = false;
    for (std::size_t i = 0; held && i < startKeys.size(); ++i) {
        // A key that is down now but not among the start keys is new. With start keys 0x10, a held
        // 0x30 leaves 0x20, so the user types on.
        if (held->keys[i] & ~startKeys[i]) typesOn = true;
        // Keys that were let go leave the set for good, so pressing one of them again counts as
        // typing. Start keys 0x30 with 0x10 held become 0x10; with none held they become 0, and
        // the start is over.
        if (startKeys[i] &= held->keys[i]) isHolding = true;
    }
    // Moves on with each look until a new key appears, and then stays at the last look before it.
    if (!typesOn) startEnd = now;
    isStarting = isHolding && !typesOn && !focused;
    if (!isStarting) stopCallbackTimer(lookAgain);
}

// The cast isn't checked, so display() must be an X11Display whenever the timer fires.
void X11Display::lookAgain() { static_cast<X11Display&>(display()).followStart(); }

std::unique_ptr<Display> openX11Display() { return std::make_unique<X11Display>(); }

// The X server's own window id serves as the handle, so other methods pass an HWND to xcb as it
// is.
HWND X11Display::newWindowNumber() {
    const HWND number = xcb_generate_id(connection.xcb);
    connection.endWithoutServer(); // there would be one and the same number for ever
    return number;
}

std::unique_ptr<Surface> X11Display::createSurface(int width, int height) {
    return pictures.create(width, height);
}

void X11Display::present(HWND top, const Surface& surface, const Region& damage) {
    // A window that isn't in our list, such as one already closed, is skipped.
    if (find(top)) pictures.show(top, surface, damage);
}

// The mouse

POINT X11Display::mousePosition() {
    auto mouse =
        connection.answer(xcb_query_pointer_reply, xcb_query_pointer(connection.xcb, connection.root));
    // In the root window's coordinates; 0, 0 if the server gives no answer.
    return mouse ? POINT{mouse->root_x, mouse->root_y} : POINT{};
}

UINT X11Display::keyState() {
    auto mouse =
        connection.answer(xcb_query_pointer_reply, xcb_query_pointer(connection.xcb, connection.root));
    UINT keys = 0;
    // X numbers the middle button 2 and the right one 3. A mask of 0x101, button 1 and Shift,
    // gives MK_LBUTTON | MK_SHIFT.
    for (auto [bit, key] : {std::pair{XCB_KEY_BUT_MASK_BUTTON_1, MK_LBUTTON},
                            {XCB_KEY_BUT_MASK_BUTTON_2, MK_MBUTTON},
                            {XCB_KEY_BUT_MASK_BUTTON_3, MK_RBUTTON},
                            {XCB_KEY_BUT_MASK_SHIFT, MK_SHIFT},
                            {XCB_KEY_BUT_MASK_CONTROL, MK_CONTROL}})
        if (mouse && mouse->mask & bit) keys |= key;
    return keys;
}

void X11Display::setCursor(HCURSOR wanted) {
    xcb_cursor_t found = cursors.find(wanted);
    // Repeated calls with the same cursor send no requests.
    if (found == cursor) return;
    cursor = found;
    for (auto& [window, state] : windows)
        xcb_change_window_attributes(connection.xcb, window, XCB_CW_CURSOR, &cursor);
}

// The server grabs the mouse by itself while a button is down; this is for menus, which want the clicks
// outside too.
void X11Display::grabMouse(HWND top) {
    // Any handle that isn't one of our windows, such as 0, ends the grab.
    if (!find(top)) {
        xcb_ungrab_pointer(connection.xcb, XCB_CURRENT_TIME);
        return;
    }
    constexpr std::uint16_t events =
        XCB_EVENT_MASK_BUTTON_PRESS | XCB_EVENT_MASK_BUTTON_RELEASE | XCB_EVENT_MASK_POINTER_MOTION;
    // The first `true` lets our own windows get their events as usual; those outside go to `top`.
    // The asynchronous modes keep events flowing, where synchronous ones would hold them back
    // until released.
    auto cookie = xcb_grab_pointer(connection.xcb, true, top, events, XCB_GRAB_MODE_ASYNC,
                                   XCB_GRAB_MODE_ASYNC, XCB_WINDOW_NONE, XCB_CURSOR_NONE, XCB_CURRENT_TIME);
    connection.answer(xcb_grab_pointer_reply, cookie);
}

// Monitors

std::vector<Display::Monitor> X11Display::monitors() {
    // _NET_WORKAREA holds one rectangle for each virtual desktop, spanning all monitors. It is asked for
    // together with the monitors, to wait only once.
    const auto areasAsked = connection.askNumbers(connection.root, "_NET_WORKAREA"),
               desktopAsked = connection.askNumbers(connection.root, "_NET_CURRENT_DESKTOP");
    const bool hasMonitors = connection.has(&xcb_randr_id);
    xcb_randr_get_monitors_cookie_t monitorsAsked{};
    if (hasMonitors) {
        // GetMonitors came with RandR 1.5, so that version is announced first.
        xcb_discard_reply(connection.xcb, xcb_randr_query_version(connection.xcb, 1, 5).sequence);
        monitorsAsked = xcb_randr_get_monitors(connection.xcb, connection.root, true);
    }
    // The first wait for an answer, unless an atom or extension is still unknown. It has to come
    // after the requests above, or they would leave a round trip later.
    const bool isManaged = connection.hasManager();
    const auto areas = connection.numbers(areasAsked), desktop = connection.numbers(desktopAsked);

    std::vector<Monitor> found;
    if (hasMonitors)
        if (auto reply = connection.answer(xcb_randr_get_monitors_reply, monitorsAsked))
            for (auto each = xcb_randr_get_monitors_monitors_iterator(reply.get()); each.rem;
                 xcb_randr_monitor_info_next(&each)) {
                auto& monitor = *each.data;
                RECT whole{monitor.x, monitor.y, monitor.x + monitor.width, monitor.y + monitor.height};
                // The primary monitor goes to the front, the others behind in the server's order.
                found.insert(monitor.primary ? found.begin() : found.end(), {whole, whole});
            }
    // Without RandR, or with one that can't answer, the whole screen counts as one monitor. The
    // list is thus never empty, which workAreaOf relies on.
    if (found.empty()) {
        RECT whole{0, 0, connection.screen->width_in_pixels, connection.screen->height_in_pixels};
        found.push_back({whole, whole});
    }

    // Desktop 2 starts at index 8, the third group of four. The product is worked out in size_t,
    // as the number comes from another program and may be huge.
    std::size_t first = desktop.empty() ? 0 : desktop[0] * std::size_t(4);
    // Work areas of a manager that has ended may still be on the root, so they don't count without
    // a running one.
    if (first + 4 > areas.size() || !isManaged) return found;
    auto number = [&](std::size_t index) { return static_cast<LONG>(areas[first + index]); };
    // The property holds x, y, width and height, while RECT wants edges: 0, 32, 1920, 1048 becomes
    // 0, 32, 1920, 1080.
    const RECT area{number(0), number(1), number(0) + number(2), number(1) + number(3)};
    // Cuts the shared area to each monitor. If they don't overlap, IntersectRect has emptied
    // `work`, so the whole monitor is used.
    for (auto& monitor : found)
        if (!IntersectRect(&monitor.work, &monitor.whole, &area)) monitor.work = monitor.whole;
    return found;
}

// The work area of the monitor that shows the largest part of this place.
RECT X11Display::workAreaOf(const RECT& place) {
    auto shown = [&](const Monitor& monitor) {
        RECT part;
        IntersectRect(&part, &monitor.whole, &place);
        // 64 bits, so that the product of two large sides can't overflow. Without overlap,
        // IntersectRect leaves an empty rectangle and the result is 0.
        return std::int64_t(part.right - part.left) * (part.bottom - part.top);
    };
    auto all = monitors();
    // On a tie the first monitor wins, so a place off every monitor gets the front one. With two
    // monitors 1920 wide side by side, a place from x 1800 to 2200 goes to the second, which shows
    // 280 of its columns against 120.
    return std::max_element(all.begin(), all.end(), [&](auto& a, auto& b) { return shown(a) < shown(b); })
        ->work;
}

// 0 is relative to the user's bell volume and doesn't mean silence.
void X11Display::beep() { xcb_bell(connection.xcb, 0); }

// The event loop

int X11Display::descriptor() { return xcb_get_file_descriptor(connection.xcb); }

void X11Display::flush() {
    // Tells the window manager, through the window's sync counter, which size has been painted.
    // Requests are handled in order, so the drawing must have been sent before. The exchange
    // clears the size, so each one is announced once.
    for (auto& [handle, window] : windows)
        if (auto size = std::exchange(window.sizeToPaint, {}))
            xcb_sync_set_counter(connection.xcb, window.paintedSizes, *size);
    xcb_flush(connection.xcb);
}

void X11Display::dispatch(DisplayListener& listener) {
    do {
        while (Event event = connection.nextEvent()) handle(*event, listener);
        // These two run when the queue is empty, so they work from the state after the whole batch
        // of events.
        tellPlaces(listener);
        tellFocus(listener);
        xcb_flush(connection.xcb);
    } while (connection.hasQueuedEvents()); // flushing may read events, which then won't wake poll()
}
