#include <unistd.h>
#include <xcb/shape.h>

#include <algorithm>
#include <cerrno>

#include "platform/codepage.h"
#include "platform/desktop.h"
#include "platform/x11/display.h"

// Top windows as the X server and the window manager know them

static constexpr std::uint32_t wantedEvents =
    XCB_EVENT_MASK_KEY_PRESS | XCB_EVENT_MASK_KEY_RELEASE | XCB_EVENT_MASK_BUTTON_PRESS |
    XCB_EVENT_MASK_BUTTON_RELEASE | XCB_EVENT_MASK_POINTER_MOTION | XCB_EVENT_MASK_ENTER_WINDOW |
    XCB_EVENT_MASK_LEAVE_WINDOW | XCB_EVENT_MASK_KEYMAP_STATE | XCB_EVENT_MASK_EXPOSURE |
    XCB_EVENT_MASK_STRUCTURE_NOTIFY | XCB_EVENT_MASK_FOCUS_CHANGE | XCB_EVENT_MASK_PROPERTY_CHANGE |
    XCB_EVENT_MASK_VISIBILITY_CHANGE;

static std::uint32_t widthOf(const RECT& place) { return std::clamp(place.right - place.left, 1, 0x7FFF); }
static std::uint32_t heightOf(const RECT& place) { return std::clamp(place.bottom - place.top, 1, 0x7FFF); }

X11Display::Window* X11Display::find(xcb_window_t window) {
    auto found = windows.find(window);
    return found == windows.end() ? nullptr : &found->second;
}

void X11Display::create(const TopWindow& top) {
    auto xcb = connection.xcb;
    const std::uint32_t values[] = {
        XCB_BACK_PIXMAP_NONE, 0,     XCB_GRAVITY_NORTH_WEST, !top.decorated(), wantedEvents,
        connection.colormap,  cursor};
    xcb_create_window(
        xcb, 24, top.window, connection.root, static_cast<std::int16_t>(top.place.left),
        static_cast<std::int16_t>(top.place.top), static_cast<std::uint16_t>(widthOf(top.place)),
        static_cast<std::uint16_t>(heightOf(top.place)), 0, XCB_WINDOW_CLASS_INPUT_OUTPUT, connection.visual,
        XCB_CW_BACK_PIXMAP | XCB_CW_BORDER_PIXEL | XCB_CW_BIT_GRAVITY | XCB_CW_OVERRIDE_REDIRECT |
            XCB_CW_EVENT_MASK | XCB_CW_COLORMAP | XCB_CW_CURSOR,
        values);

    const std::string program = program_invocation_short_name;
    connection.setText(top.window, "WM_CLASS", "STRING", program + '\0' + "Gradek" + '\0');
    char host[256] = "";
    gethostname(host, sizeof host - 1);
    connection.setText(top.window, "WM_CLIENT_MACHINE", "STRING", host);
    const std::uint32_t process = static_cast<std::uint32_t>(getpid()), dragVersion = 5,
                        acceptsInput[9] = {1, 1};
    connection.setNumbers(top.window, "_NET_WM_PID", "CARDINAL", {&process, 1});
    connection.setNumbers(top.window, "XdndAware", "ATOM", {&dragVersion, 1});
    connection.setNumbers(top.window, "WM_HINTS", "WM_HINTS", acceptsInput);

    Window& window = windows[top.window];
    // WM_DELETE_WINDOW is announced even for a window that can't be closed: some window managers give every
    // title a close button, whatever the hints say, and kill a program that hasn't announced it.
    std::vector<std::uint32_t> protocols{connection.atom("WM_DELETE_WINDOW"),
                                         connection.atom("_NET_WM_PING")};
    if (top.style & WS_THICKFRAME && connection.has(&xcb_sync_id)) {
        window.paintedSizes = xcb_generate_id(xcb);
        xcb_sync_create_counter(xcb, window.paintedSizes, {0, 0});
        connection.setNumbers(top.window, "_NET_WM_SYNC_REQUEST_COUNTER", "CARDINAL",
                              {&window.paintedSizes, 1});
        protocols.push_back(connection.atom("_NET_WM_SYNC_REQUEST"));
    }
    connection.setNumbers(top.window, "WM_PROTOCOLS", "ATOM", protocols);

    window.top = top;
    window.place = top.place;
    describe(window);
}

void X11Display::destroy(HWND top) {
    const Window* window = find(top);
    if (!window) return;
    if (window->paintedSizes) xcb_sync_destroy_counter(connection.xcb, window->paintedSizes);
    xcb_destroy_window(connection.xcb, top);
    std::erase(popups, top);
    windows.erase(top);
    if (focused == top) focused = 0;
    if (toldFocus == top) toldFocus = 0;
}

static bool isFixed(const TopWindow& top) { return top.decorated() && !(top.style & WS_THICKFRAME); }

void X11Display::change(const TopWindow& top) {
    Window* window = find(top.window);
    if (!window) return;
    const TopWindow old = std::exchange(window->top, top);
    const bool resized =
        widthOf(old.place) != widthOf(top.place) || heightOf(old.place) != heightOf(top.place);
    if (old.title != top.title || old.style != top.style || old.owner != top.owner ||
        old.smallest != top.smallest || (resized && isFixed(top)))
        describe(*window);
    if (window->maximized || window->place == top.place) return;
    window->place = top.place;
    place(*window, top.place);
}

// Sets the properties that the window manager reads. The style decides what the user may do with the window.
void X11Display::describe(const Window& window) {
    auto& top = window.top;
    const std::string title = toUtf8(top.title);
    connection.setText(top.window, "WM_NAME", "UTF8_STRING", title);
    connection.setText(top.window, "_NET_WM_NAME", "UTF8_STRING", title);
    if (find(top.owner)) connection.setNumbers(top.window, "WM_TRANSIENT_FOR", "WINDOW", {&top.owner, 1});

    const bool sizeable = top.style & WS_THICKFRAME;
    const std::uint32_t type = connection.atom(!top.decorated()         ? "_NET_WM_WINDOW_TYPE_POPUP_MENU"
                                               : top.owner || !sizeable ? "_NET_WM_WINDOW_TYPE_DIALOG"
                                                                        : "_NET_WM_WINDOW_TYPE_NORMAL");
    connection.setNumbers(top.window, "_NET_WM_WINDOW_TYPE", "ATOM", {&type, 1});
    if (!top.decorated()) return;

    // The bits of _MOTIF_WM_HINTS. Functions: resize 2, move 4, minimise 8, maximise 16, close 32.
    // Decorations: the frame 2, handles 4, the title 8, the menu 16, buttons 32 and 64.
    const bool minimizes = top.style & WS_MINIMIZEBOX, maximizes = top.style & WS_MAXIMIZEBOX,
               closes = top.style & WS_SYSMENU;
    const std::uint32_t hints[] = {3, 4u | sizeable << 1 | minimizes << 3 | maximizes << 4 | closes << 5,
                                   10u | sizeable << 2 | closes << 4 | minimizes << 5 | maximizes << 6, 0, 0};
    connection.setNumbers(top.window, "_MOTIF_WM_HINTS", "_MOTIF_WM_HINTS", hints);

    constexpr std::uint32_t position = 1 | 4, size = 2 | 8, smallest = 16, largest = 32, gravity = 512;
    const std::uint32_t width = widthOf(top.place), height = heightOf(top.place);
    // A tiling manager gives the window this place when the user lets it float.
    std::uint32_t sizes[18] = {position | size | smallest | gravity,
                               static_cast<std::uint32_t>(top.place.left),
                               static_cast<std::uint32_t>(top.place.top), width, height};
    sizes[5] = sizeable ? std::max(top.smallest.x, 1) : width;
    sizes[6] = sizeable ? std::max(top.smallest.y, 1) : height;
    if (!sizeable) {
        sizes[0] |= largest;
        sizes[7] = width;
        sizes[8] = height;
    }
    sizes[17] = XCB_GRAVITY_STATIC; // places are those of the client area
    connection.setNumbers(top.window, "WM_NORMAL_HINTS", "WM_SIZE_HINTS", sizes);
}

void X11Display::place(Window& window, const RECT& place) {
    const std::uint32_t values[] = {static_cast<std::uint32_t>(place.left),
                                    static_cast<std::uint32_t>(place.top), widthOf(place), heightOf(place)};
    xcb_configure_window(connection.xcb, window.top.window,
                         XCB_CONFIG_WINDOW_X | XCB_CONFIG_WINDOW_Y | XCB_CONFIG_WINDOW_WIDTH |
                             XCB_CONFIG_WINDOW_HEIGHT,
                         values);
}

// The listener is told of new places only after a batch of events: the window manager changes the window, its
// frame and its state one after the other, and a new window has its place only once it is mapped.
void X11Display::tellPlaces(DisplayListener& listener) {
    std::vector<HWND> changed;
    for (auto& [number, window] : windows)
        if (window.mapped && std::exchange(window.placeChanged, false)) changed.push_back(number);
    for (HWND number : changed) {
        Window* window = find(number); // the listener may have destroyed it meanwhile
        auto shown = window
                         ? connection.answer(xcb_get_geometry_reply, xcb_get_geometry(connection.xcb, number))
                         : nullptr;
        auto corner =
            connection.answer(xcb_translate_coordinates_reply,
                              xcb_translate_coordinates(connection.xcb, number, connection.root, 0, 0));
        if (!shown || !corner) continue;
        const RECT place{corner->dst_x, corner->dst_y, corner->dst_x + shown->width,
                         corner->dst_y + shown->height};
        const bool maximized = window->frame ? isMaximized(*window) : window->maximized;
        // A window that was maximized until now may still have that size, so fit the place that it returns
        // to.
        if (window->frame && !maximized && !std::exchange(window->framedBefore, true))
            fitFrame(*window, window->maximized ? window->top.place : place);
        if (place == window->place && maximized == window->maximized) continue;
        window->place = place;
        window->maximized = maximized;
        listener.placeChanged(number, place, maximized);
    }
}

// The client fits its windows into the work area without knowing of frames. When a window's frame is first
// seen, this moves or shrinks the window to make room for the frame, so that the title can be reached.
void X11Display::fitFrame(Window& window, const RECT& shown) {
    auto widths = connection.numbers(window.top.window, "_NET_FRAME_EXTENTS"); // left, right, top, bottom
    if (widths.size() != 4) return;
    auto width = [&](int side) { return static_cast<LONG>(widths[side]); };
    const RECT work = workAreaOf(shown);
    const RECT room{work.left + width(0), work.top + width(2), work.right - width(1), work.bottom - width(3)};
    RECT fitted = shown;
    if (!isFixed(window.top)) {
        fitted.right = std::min(fitted.right, fitted.left + room.right - room.left);
        fitted.bottom = std::min(fitted.bottom, fitted.top + room.bottom - room.top);
    }
    const POINT by{std::max(0, room.left - fitted.left), std::max(0, room.top - fitted.top)};
    fitted = {fitted.left + by.x, fitted.top + by.y, fitted.right + by.x, fitted.bottom + by.y};
    if (fitted != shown) place(window, fitted);
}

// Whether the window manager says that the window is maximized.
bool X11Display::isMaximized(const Window& window) {
    auto states = connection.numbers(window.top.window, "_NET_WM_STATE");
    auto has = [&](const char* state) {
        return std::find(states.begin(), states.end(), connection.atom(state)) != states.end();
    };
    return has("_NET_WM_STATE_MAXIMIZED_VERT") && has("_NET_WM_STATE_MAXIMIZED_HORZ");
}

void X11Display::setIcon(HWND top, HICON icon) {
    if (!find(top)) return;
    std::vector<std::uint32_t> forms;
    auto add = [&](const IconPicture& form) {
        forms.push_back(static_cast<std::uint32_t>(form.width));
        forms.push_back(static_cast<std::uint32_t>(form.height));
        forms.insert(forms.end(), form.pixels.begin(), form.pixels.end());
    };
    const IconPicture picture = pictureOf(icon);
    add(picture);
    for (auto& form : picture.larger) add(form);
    connection.setNumbers(top, "_NET_WM_ICON", "CARDINAL", forms);
}

void X11Display::makeOverlay(HWND top, const Region& seen) {
    if (!find(top) || !connection.has(&xcb_shape_id)) return;
    const auto setShape = [&](xcb_shape_kind_t kind, const std::vector<xcb_rectangle_t>& parts) {
        xcb_shape_rectangles(connection.xcb, XCB_SHAPE_SO_SET, kind, XCB_CLIP_ORDERING_YX_BANDED, top, 0, 0,
                             static_cast<std::uint32_t>(parts.size()), parts.data());
    };
    std::vector<xcb_rectangle_t> parts;
    for (const auto& box : seen.rectangles())
        parts.push_back({static_cast<std::int16_t>(box.x1), static_cast<std::int16_t>(box.y1),
                         static_cast<std::uint16_t>(box.x2 - box.x1),
                         static_cast<std::uint16_t>(box.y2 - box.y1)});
    setShape(XCB_SHAPE_SK_BOUNDING, parts);
    setShape(XCB_SHAPE_SK_INPUT, {});
    const std::uint32_t twoThirds = 0xAAAAAAAA;
    connection.setNumbers(top, "_NET_WM_WINDOW_OPACITY", "CARDINAL", {&twoThirds, 1});
}

// Showing

// For how many milliseconds no key has moved, in any program; many if the server doesn't know.
std::uint32_t X11Display::findKeyboardRest() {
    constexpr std::uint32_t many = 0x7FFFFFFF;
    if (!connection.has(&xcb_sync_id)) return many;
    const auto xcb = connection.xcb;
    const auto all =
        connection.answer(xcb_sync_list_system_counters_reply, xcb_sync_list_system_counters(xcb));
    if (!all) return many;
    auto each = xcb_sync_list_system_counters_counters_iterator(all.get());
    for (; each.rem; xcb_sync_systemcounter_next(&each)) {
        const auto* name =
            reinterpret_cast<const char*>(&each.data->name_len + 1); // xcb's own is 2 bytes off
        if (std::string_view(name, each.data->name_len) != "DEVICEIDLETIME 3") continue; // the main keyboard
        const auto rest =
            connection.answer(xcb_sync_query_counter_reply, xcb_sync_query_counter(xcb, each.data->counter));
        return rest ? rest->counter_value.lo : many;
    }
    return many;
}

// Whether the user works in another program since he last did something here, or started the client. Many
// terminals don't tell when he did so last, but the server knows when he has typed.
bool X11Display::hasUserGoneOn() {
    if (focused || !connection.userTime) return false;
    if (isStarting) followStart();
    const auto active = connection.numbers(connection.root, "_NET_ACTIVE_WINDOW");
    if (active.empty() || !active[0] || find(active[0])) return false;
    const auto teller = connection.numbers(active[0], "_NET_WM_USER_TIME_WINDOW");
    auto time = connection.numbers(teller.empty() ? active[0] : teller[0], "_NET_WM_USER_TIME");
    // Some programs name a window for it, but use their own if the manager knows no other.
    if (time.empty() && !teller.empty()) time = connection.numbers(active[0], "_NET_WM_USER_TIME");
    if (!time.empty()) return static_cast<std::int32_t>(time[0] - connection.userTime) > 0;
    const xcb_timestamp_t now = exchange.getTime();
    const std::uint32_t sinceStart = now - startEnd, sinceUse = now - connection.userTime;
    // The key that he has pressed here last may be yet to be released; those of the start have been.
    const std::uint32_t untilRelease = !isStarting && sinceStart <= sinceUse ? 0 : 150;
    return findKeyboardRest() + untilRelease < std::min(sinceStart, sinceUse);
}

void X11Display::show(HWND top, int how) {
    Window* window = find(top);
    if (!window) return;
    auto xcb = connection.xcb;
    const bool popup = !window->top.decorated();
    std::erase(popups, top);

    if (how == SW_HIDE) {
        window->shown = false;
        xcb_unmap_window(xcb, top);
        if (popup) return;
        // A minimised window is unmapped already, so tell the window manager with an event of our own.
        xcb_unmap_notify_event_t withdrawn{};
        withdrawn.response_type = XCB_UNMAP_NOTIFY;
        withdrawn.event = connection.root;
        withdrawn.window = top;
        xcb_send_event(xcb, false, connection.root,
                       XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT | XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY,
                       reinterpret_cast<const char*>(&withdrawn));
        return;
    }

    if (how == SW_SHOWMAXIMIZED || how == SW_SHOWNORMAL) setMaximized(*window, how == SW_SHOWMAXIMIZED);
    // A window manager leaves the keyboard where it is when the window was not asked for by the user.
    const bool isAskedFor = how != SW_SHOWNA && !hasUserGoneOn();
    const std::uint32_t userTime = isAskedFor ? connection.userTime : 0;
    if (userTime || !isAskedFor) connection.setNumbers(top, "_NET_WM_USER_TIME", "CARDINAL", {&userTime, 1});
    if (how == SW_SHOWMINIMIZED)
        connection.askManager(top, "WM_CHANGE_STATE", {3});
    else
        xcb_map_window(xcb, top);
    window->shown = true;
    if (popup) popups.push_back(top);
    raisePopups();
}

// The window manager maximizes and restores the window; without a manager, this function places it.
void X11Display::setMaximized(Window& window, bool maximized) {
    if (window.maximized == maximized) return;
    window.maximized = maximized;
    const std::uint32_t both[] = {connection.atom("_NET_WM_STATE_MAXIMIZED_VERT"),
                                  connection.atom("_NET_WM_STATE_MAXIMIZED_HORZ")};
    const bool managed = connection.hasManager();
    if (managed && window.shown)
        connection.askManager(window.top.window, "_NET_WM_STATE", {maximized, both[0], both[1], 1});
    else if (managed)
        connection.setNumbers(window.top.window, "_NET_WM_STATE", "ATOM", {both, maximized ? 2u : 0u});
    if (!maximized)
        place(window, window.top.place);
    else if (!managed)
        place(window, workAreaOf(window.top.place));
}

void X11Display::raise(HWND top) {
    if (!find(top)) return;
    const std::uint32_t above = XCB_STACK_MODE_ABOVE;
    xcb_configure_window(connection.xcb, top, XCB_CONFIG_WINDOW_STACK_MODE, &above);
    if (std::erase(popups, top)) popups.push_back(top);
    if (!connection.hasManager())
        for (auto& [owned, window] : windows)
            if (window.top.owner == top && window.top.decorated()) raise(owned);
    raisePopups();
}

void X11Display::raisePopups() {
    const std::uint32_t above = XCB_STACK_MODE_ABOVE;
    for (HWND popup : popups)
        xcb_configure_window(connection.xcb, popup, XCB_CONFIG_WINDOW_STACK_MODE, &above);
}

// The window manager may have raised one of our windows over the popups.
void X11Display::keepPopupsAbove() {
    if (popups.empty()) return;
    auto tree = connection.answer(xcb_query_tree_reply, xcb_query_tree(connection.xcb, connection.root));
    if (!tree) return;
    auto* lowest = xcb_query_tree_children(tree.get());
    auto* end = lowest + xcb_query_tree_children_length(tree.get());
    auto* popup = std::find(lowest, end, popups.front());
    for (auto& [number, window] : windows)
        if (window.top.decorated() && std::find(popup, end, window.frame ? window.frame : number) != end)
            return raisePopups();
}

void X11Display::activate(HWND top) {
    Window* window = find(top);
    if (!window || !window->top.decorated()) return;
    // This moves the keyboard between our windows. Whether a new window takes it from another program, the
    // manager decides by the user's time.
    if (connection.managerKnows("_NET_ACTIVE_WINDOW")) {
        if (focused) connection.askManager(top, "_NET_ACTIVE_WINDOW", {1, connection.userTime, focused});
        return;
    }
    raise(top);
    if (connection.hasManager() && !window->mapped)
        window->focusing = true;
    else
        takeFocus(*window);
}

void X11Display::takeFocus(Window& window) {
    window.focusing = false;
    xcb_set_input_focus(connection.xcb, XCB_INPUT_FOCUS_PARENT, window.top.window, XCB_CURRENT_TIME);
}
