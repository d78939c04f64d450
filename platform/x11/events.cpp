#include <algorithm>

#include "platform/desktop.h"
#include "platform/x11/display.h"

// What the user and the window manager do to our windows

// The mouse's place on the screen, as the listener knows our windows there. Some window managers move a
// window's frame without a notice; an event tells the mouse's place in the window too, so it hits what the
// user sees there, and shows that the listener must hear of a new place.
template<class MouseEvent> POINT X11Display::mouseOf(const MouseEvent& event) {
    const POINT onRoot{event.root_x, event.root_y};
    Window* window = find(event.event);
    if (!window || !window->mapped || !window->top.decorated()) return onRoot;
    const POINT known{window->place.left + event.event_x, window->place.top + event.event_y};
    if (known != onRoot) window->placeChanged = true;
    return known;
}

DWORD X11Display::toOurs(xcb_timestamp_t time) { return clock.toOurs(time, GetTickCount()); }

void X11Display::handle(const xcb_generic_event_t& event, DisplayListener& listener) {
    if (kindOf(event) == XCB_CLIENT_MESSAGE) { // another program's drag comes without mouse events
        auto& message = as<xcb_client_message_event_t>(event);
        Window* window = find(message.window);
        if (window && message.type == connection.atom("XdndEnter")) window->placeChanged = true;
    }
    if (keyboard.handle(event) || exchange.handle(event)) return;
    switch (kindOf(event)) {
    case XCB_MOTION_NOTIFY: {
        auto& moved = as<xcb_motion_notify_event_t>(event);
        return listener.mouseMoved(mouseOf(moved), toOurs(moved.time));
    }
    case XCB_ENTER_NOTIFY:
    case XCB_LEAVE_NOTIFY: { // after a move between our windows, the one that it enters comes last
        auto& moved = as<xcb_enter_notify_event_t>(event);
        listener.mouseMoved(mouseOf(moved), toOurs(moved.time));
        if (kindOf(event) == XCB_LEAVE_NOTIFY) listener.mouseLeft();
        return;
    }
    case XCB_BUTTON_PRESS:
        return buttonChanged(as<xcb_button_press_event_t>(event), true, listener);
    case XCB_BUTTON_RELEASE:
        return buttonChanged(as<xcb_button_press_event_t>(event), false, listener);
    case XCB_KEY_PRESS:
        return keyChanged(as<xcb_key_press_event_t>(event), true, listener);
    case XCB_KEY_RELEASE:
        return keyChanged(as<xcb_key_press_event_t>(event), false, listener);
    case XCB_KEYMAP_NOTIFY:
        return keysHeld(as<xcb_keymap_notify_event_t>(event), listener);
    case XCB_FOCUS_IN:
        return focusChanged(as<xcb_focus_in_event_t>(event), true);
    case XCB_FOCUS_OUT:
        return focusChanged(as<xcb_focus_in_event_t>(event), false);
    case XCB_EXPOSE: {
        auto& exposed = as<xcb_expose_event_t>(event);
        if (find(exposed.window))
            listener.exposed(exposed.window,
                             {exposed.x, exposed.y, exposed.x + exposed.width, exposed.y + exposed.height});
        return;
    }
    case XCB_CONFIGURE_NOTIFY:
        if (Window* window = find(as<xcb_configure_notify_event_t>(event).window)) {
            window->placeChanged = true;
            if (window->nextSize) window->sizeToPaint = std::exchange(window->nextSize, {});
        }
        return;
    case XCB_PROPERTY_NOTIFY: {
        auto& changed = as<xcb_property_notify_event_t>(event);
        Window* window = find(changed.window);
        if (window && changed.atom == connection.atom("_NET_WM_STATE")) window->placeChanged = true;
        return;
    }
    case XCB_CLIENT_MESSAGE:
        return messageReceived(as<xcb_client_message_event_t>(event), listener);
    case XCB_MAP_NOTIFY:
        if (Window* window = find(as<xcb_map_notify_event_t>(event).window)) {
            window->mapped = window->placeChanged = true;
            if (window->focusing) takeFocus(*window);
        }
        return;
    case XCB_UNMAP_NOTIFY:
        if (Window* window = find(as<xcb_unmap_notify_event_t>(event).window)) window->mapped = false;
        return;
    case XCB_REPARENT_NOTIFY:
        return framed(as<xcb_reparent_notify_event_t>(event));
    case XCB_VISIBILITY_NOTIFY:
        if (as<xcb_visibility_notify_event_t>(event).state != XCB_VISIBILITY_UNOBSCURED) keepPopupsAbove();
        return;
    }
}

// The time of the user's last act lets window managers tell a wanted window from an intruder.
void X11Display::noteUser(xcb_window_t window, xcb_timestamp_t time) {
    connection.userTime = time;
    connection.setNumbers(window, "_NET_WM_USER_TIME", "CARDINAL", {&time, 1});
}

void X11Display::buttonChanged(const xcb_button_press_event_t& event, bool down, DisplayListener& listener) {
    const POINT mouse = mouseOf(event);
    if (event.detail == XCB_BUTTON_INDEX_4 || event.detail == XCB_BUTTON_INDEX_5) {
        if (down)
            listener.wheelTurned(event.detail == XCB_BUTTON_INDEX_4 ? WHEEL_DELTA : -WHEEL_DELTA, mouse,
                                 toOurs(event.time));
        return;
    }
    static constexpr UINT buttons[] = {0, MK_LBUTTON, MK_MBUTTON, MK_RBUTTON};
    if (event.detail >= std::size(buttons)) return;

    Window* window = find(event.event);
    if (down && window) {
        noteUser(event.event, event.time);
        const bool wantsFocus = window->top.decorated() && !(window->top.style & WS_DISABLED);
        if (wantsFocus && focused != event.event && !connection.hasManager()) {
            activate(event.event);
            focused = event.event;
        }
    }
    tellFocus(listener);
    listener.buttonChanged(static_cast<int>(buttons[event.detail]), down, mouse, toOurs(event.time));
}

// Keys

void X11Display::keyChanged(const xcb_key_press_event_t& event, bool down, DisplayListener& listener) {
    tellFocus(listener);
    if (!down) {
        // Report the release with the VK_ number of the press: Shift may have changed the key's number since.
        if (auto held = pressed.extract(event.detail))
            listener.keyChanged(held.mapped(), false, {}, toOurs(event.time));
        return;
    }
    noteUser(event.event, event.time);
    const int key = keyboard.keyOf(event);
    // textOf must see every press, also that of a dead key without a VK_ number.
    const std::string text = keyboard.textOf(event, key);
    if (!key) return;
    if (pressed.contains(event.detail)) findHeld(event.detail, key, listener);
    pressed[event.detail] = key;
    listener.keyChanged(key, true, text, toOurs(event.time));
}

// Tells the listener that a key is held, unless it knows. Shift or Num Lock may have changed the VK_ number
// of a held key: the old number is then reported as released.
void X11Display::findHeld(xcb_keycode_t code, int key, DisplayListener& listener) {
    const int known = std::exchange(pressed[code], key);
    if (known == key) return;
    if (known) listener.keyChanged(known, false, {}, GetTickCount());
    listener.keyFoundHeld(key);
}

// The server lists the held keys when a window of ours gets the keyboard or the mouse. Reports the keys that
// were pressed or released while another program had the keyboard. After a grab only modifiers count as held:
// when the desktop has grabbed a key and has no use for it, that key's press reaches us next, and must not be
// taken for a repeat.
void X11Display::keysHeld(const xcb_keymap_notify_event_t& held, DisplayListener& listener) {
    constexpr int firstCode = 8, lastCode = 255;
    const bool came = std::exchange(keyboardCame, false);
    for (int number = firstCode; number <= lastCode; ++number) {
        const auto code = static_cast<xcb_keycode_t>(number);
        const bool isDown = held.keys[code / 8 - 1] >> (code % 8) & 1;
        if (!isDown) {
            if (auto released = pressed.extract(code))
                listener.keyChanged(released.mapped(), false, {}, GetTickCount());
        } else if (focused && !pressed.contains(code)) {
            xcb_key_press_event_t press{};
            press.detail = code;
            const int key = keyboard.keyOf(press);
            if (key && (came || isModifier(key))) findHeld(code, key, listener);
        }
    }
}

// Focus

// Ignores focus events that a keyboard grab causes, and those that only say where the mouse is.
void X11Display::focusChanged(const xcb_focus_in_event_t& event, bool in) {
    if (event.mode == XCB_NOTIFY_MODE_GRAB || event.mode == XCB_NOTIFY_MODE_UNGRAB ||
        event.detail == XCB_NOTIFY_DETAIL_POINTER)
        return;
    if (in && find(event.event)) focused = event.event;
    if (!in && focused == event.event) focused = 0;
    keyboardCame = in;
    if (in) raisePopups();
}

// The listener is told only after a batch of events, so that a move of the focus between two of our windows
// doesn't look like losing it in between.
void X11Display::tellFocus(DisplayListener& listener) {
    if (focused == toldFocus) return;
    toldFocus = focused;
    listener.focusChanged(focused);
    if (focused) return;
    for (auto held = std::move(pressed); auto& [code, key] : held)
        listener.keyChanged(key, false, {}, GetTickCount());
}

// The window manager

// Notes the window's frame. The window manager may nest our window in several of its own; the frame is the
// outermost, which is stacked among the other programs' windows.
void X11Display::framed(const xcb_reparent_notify_event_t& event) {
    Window* window = find(event.window);
    if (!window) return;
    window->frame = 0;
    for (xcb_window_t parent = event.parent; parent && parent != connection.root;) {
        window->frame = parent;
        auto tree = connection.answer(xcb_query_tree_reply, xcb_query_tree(connection.xcb, parent));
        parent = tree ? tree->parent : 0;
    }
}

void X11Display::messageReceived(const xcb_client_message_event_t& message, DisplayListener& listener) {
    Window* window = find(message.window);
    if (!window || message.type != connection.atom("WM_PROTOCOLS")) return;
    const xcb_atom_t request = message.data.data32[0];
    if (request == connection.atom("WM_DELETE_WINDOW") && window->top.style & WS_SYSMENU)
        listener.closeRequested(message.window);
    auto& data = message.data.data32;
    if (request == connection.atom("_NET_WM_SYNC_REQUEST"))
        window->nextSize = {static_cast<std::int32_t>(data[3]), data[2]};
    if (request == connection.atom("_NET_WM_PING")) {
        connection.send(connection.root, connection.root, "WM_PROTOCOLS",
                        {data[0], data[1], data[2], data[3], data[4]},
                        XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT | XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY);
    }
}
