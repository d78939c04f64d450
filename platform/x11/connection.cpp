/*
 * Opens the one link to the X server and carries events, atoms, properties and client messages
 * over it. Events read from the socket go into one queue, which nextEvent empties from the front
 * and waitFor adds to while it waits for something else. Requests return cookies, and answer turns
 * a cookie into a reply, so several questions can be sent before the first wait. xcb reports a
 * broken connection as a mere null, which is why places that get one call endWithoutServer to tell
 * "nothing" from "gone".
 */
#include "platform/x11/connection.h"

#include <poll.h>
#include <xcb/randr.h>
#include <xcb/render.h>
#include <xcb/shape.h>
#include <xcb/shm.h>
#include <xcb/sync.h>

#include <algorithm>
#include <csignal>
#include <cstring>

#include "platform/system.h"

// Uses std::exit, so destructors of the callers' local objects don't run.
[[noreturn]] static void endProcess(const std::string& reason) {
    const std::string line = reason + "\n";
    writeToConsole(GetStdHandle(STD_ERROR_HANDLE), line.data(), line.size());
    std::exit(EXIT_FAILURE);
}

// Filled in by xcb_connect from the display name, for example 1 for ":0.1". The constructor picks
// the screen with it, and hasCompositor builds a selection name from it.
static int wantedScreen;

// xcb_connect returns an object even when it fails, so the error has to be asked for; a null test
// would miss it.
static xcb_connection_t* connect() {
    std::signal(SIGPIPE, SIG_IGN); // if the server goes away, the next call reports an error
    xcb_connection_t* connection = xcb_connect(nullptr, &wantedScreen);
    if (!xcb_connection_has_error(connection)) return connection;
    const char* name = std::getenv("DISPLAY");
    if (!name || !*name) endProcess("No display: DISPLAY names no X server");
    endProcess("No display: the X server \"" + std::string(name) + "\" can't be reached");
}

// A visual whose pixels are 0x00RRGGBB numbers; the screen's default visual if that qualifies.
static xcb_visualid_t findVisual(const xcb_screen_t* screen) {
    // The first match is kept, and a later one replaces it only if it is the root's visual. With
    // matches 0x21 and 0x22, root visual 0x22 gives 0x22, while root visual 0x50 gives 0x21. 0
    // means that nothing matched.
    xcb_visualid_t found = 0;
    for (auto depth = xcb_screen_allowed_depths_iterator(screen); depth.rem; xcb_depth_next(&depth)) {
        if (depth.data->depth != 24) continue;
        for (auto visual = xcb_depth_visuals_iterator(depth.data); visual.rem; xcb_visualtype_next(&visual)) {
            if (visual.data->_class != XCB_VISUAL_CLASS_TRUE_COLOR || visual.data->red_mask != 0xFF0000 ||
                visual.data->blue_mask != 0xFF)
                continue;
            if (!found || visual.data->visual_id == screen->root_visual) found = visual.data->visual_id;
        }
    }
    return found;
}

Connection::Connection() : xcb(connect()) {
    auto screens = xcb_setup_roots_iterator(xcb_get_setup(xcb));
    // Stops at the last screen if the number is too high, so that screens.data stays valid: number
    // 5 with two screens gives the second.
    for (int i = 0; i < wantedScreen && screens.rem > 1; ++i) xcb_screen_next(&screens);
    screen = screens.data;
    root = screen->root;
    visual = findVisual(screen);
    if (!visual || xcb_get_setup(xcb)->image_byte_order != XCB_IMAGE_ORDER_LSB_FIRST)
        endProcess("The display offers no colours of 8 bits each for red, green and blue, in 24 bits. "
                   "Start the X server with a colour depth of 24");
    askAtOnce();
    colormap = screen->default_colormap;
    // A window's colormap must belong to the window's visual, or the server refuses to create the
    // window. The default colormap fits the root's visual only.
    if (visual != screen->root_visual) {
        colormap = xcb_generate_id(xcb);
        xcb_create_colormap(xcb, XCB_COLORMAP_ALLOC_NONE, colormap, root, visual);
    }
}

Connection::~Connection() { xcb_disconnect(xcb); }

// What each start needs: extensions, and these atoms. The server is asked for all of them before its first
// answer is awaited, since on a far display every question that is asked alone costs a round trip.
void Connection::askAtOnce() {
    // clang-format off
    static constexpr const char* names[] = {
        "ATOM", "CARDINAL", "KESTRUN_TIME", "STRING", "UTF8_STRING", "WM_CLASS", "WM_CLIENT_MACHINE",
        "WM_DELETE_WINDOW", "WM_HINTS", "WM_NAME", "WM_NORMAL_HINTS", "WM_PROTOCOLS", "WM_SIZE_HINTS",
        "XdndAware", "_MOTIF_WM_HINTS", "_NET_ACTIVE_WINDOW", "_NET_CURRENT_DESKTOP", "_NET_FRAME_EXTENTS",
        "_NET_SUPPORTED", "_NET_WM_ICON", "_NET_WM_NAME", "_NET_WM_PID", "_NET_WM_PING", "_NET_WM_STATE",
        "_NET_WM_STATE_MAXIMIZED_HORZ", "_NET_WM_STATE_MAXIMIZED_VERT", "_NET_WM_SYNC_REQUEST",
        "_NET_WM_SYNC_REQUEST_COUNTER", "_NET_WM_USER_TIME", "_NET_WM_USER_TIME_WINDOW",
        "_NET_WM_WINDOW_TYPE", "_NET_WM_WINDOW_TYPE_NORMAL", "_NET_WORKAREA",
    };
    // clang-format on
    for (auto* extension : {&xcb_randr_id, &xcb_render_id, &xcb_shape_id, &xcb_shm_id, &xcb_sync_id})
        xcb_prefetch_extension_data(xcb, extension);
    // Cookies are kept in the order of names, so asked[i] belongs to names[i] below.
    std::vector<xcb_intern_atom_cookie_t> asked;
    for (const std::string_view name : names)
        asked.push_back(xcb_intern_atom(xcb, false, static_cast<std::uint16_t>(name.size()), name.data()));
    // A name whose request was refused gets no entry here, so atom() asks for it again when it is
    // needed.
    for (std::size_t i = 0; i < asked.size(); ++i)
        if (auto reply = answer(xcb_intern_atom_reply, asked[i])) atoms[names[i]] = reply->atom;
    // A client must name its SYNC version before it uses the extension's other requests. Nobody
    // needs the reply, and discarding it saves the wait.
    if (has(&xcb_sync_id)) xcb_discard_reply(xcb, xcb_sync_initialize(xcb, 3, 1).sequence);
}

void Connection::endWithoutServer() {
    if (xcb_connection_has_error(xcb)) endProcess("The connection to the display has ended");
}

// Events

void Connection::fetch() {
    while (Event event{xcb_poll_for_event(xcb)}) events.push_back(std::move(event));
    // The loop ends on null both when no event is left and when the connection broke.
    endWithoutServer();
}

// Reads all that has arrived before choosing, so that a run of moves is seen as a whole. Move,
// move, press comes out as the second move and then the press; move, press, move loses nothing,
// because the order around the press matters.
Event Connection::nextEvent() {
    fetch();
    auto isMove = [&](std::size_t index) {
        return index < events.size() && kindOf(*events[index]) == XCB_MOTION_NOTIFY;
    };
    while (isMove(0) && isMove(1)) events.pop_front(); // of consecutive mouse moves, only the last counts
    if (events.empty()) return {};
    Event event = std::move(events.front());
    events.pop_front();
    return event;
}

// Looks only at what xcb has already read from the socket, and reads no more from it. Such events
// would not make poll() report the descriptor as readable.
bool Connection::hasQueuedEvents() {
    while (Event event{xcb_poll_for_queued_event(xcb)}) events.push_back(std::move(event));
    return !events.empty();
}

// Events that were queued before the call are offered to `serve` but not to `take`, so the awaited
// event must not have been fetched earlier. Returns false when the deadline has passed.
bool Connection::waitFor(const Taker& take, Deadline deadline) {
    // A request from another program may already be in the queue, and that program may be what we
    // are about to wait for.
    std::erase_if(events, [&](const Event& event) { return serve(*event); });
    for (;;) {
        xcb_flush(xcb);
        while (Event event{xcb_poll_for_event(xcb)}) {
            if (take(*event)) return true;
            if (!serve(*event)) events.push_back(std::move(event));
        }
        endWithoutServer();
        using namespace std::chrono;
        // Rounds up, so that 0.3 ms left become 1 and not 0, which would give up before the
        // deadline.
        auto left = ceil<milliseconds>(deadline - steady_clock::now()).count();
        if (left <= 0) return false;
        pollfd descriptor{xcb_get_file_descriptor(xcb), POLLIN, 0};
        // `take` and `serve` may have made requests in the loop above. They must leave before the
        // sleep, or the other side would wait for them until it ends.
        xcb_flush(xcb);
        // The result isn't needed: after data, a timeout or a signal, the loop looks for events
        // and works out the time left afresh.
        poll(&descriptor, 1, static_cast<int>(left));
    }
}

// Answers

bool Connection::succeeds(xcb_void_cookie_t checked) {
    // Takes the cookie of a request made in its _checked form. Null stands for success but also
    // for a lost connection, hence the check before the result is used.
    Answer<xcb_generic_error_t> error(xcb_request_check(xcb, checked));
    endWithoutServer();
    return !error;
}

// The data belongs to xcb and must not be freed. The first call for an extension may wait for the
// server, unless askAtOnce has prefetched it.
bool Connection::has(xcb_extension_t* extension) {
    auto* data = xcb_get_extension_data(xcb, extension);
    return data && data->present;
}

// Costs a round trip for a new name and none afterwards. The server creates an atom that doesn't
// exist yet; a refused request is remembered as 0 and not repeated.
xcb_atom_t Connection::atom(const std::string& name) {
    auto known = atoms.find(name);
    if (known != atoms.end()) return known->second;
    auto reply = answer(xcb_intern_atom_reply,
                        xcb_intern_atom(xcb, false, static_cast<std::uint16_t>(name.size()), name.c_str()));
    return atoms[name] = reply ? reply->atom : 0;
}

// Properties

void Connection::setNumbers(xcb_window_t window, const char* property, const char* type,
                            std::span<const std::uint32_t> numbers) {
    // Format 32 makes the length count numbers, not bytes.
    xcb_change_property(xcb, XCB_PROP_MODE_REPLACE, window, atom(property), atom(type), 32,
                        static_cast<std::uint32_t>(numbers.size()), numbers.data());
}

void Connection::setText(xcb_window_t window, const char* property, const char* type,
                         const std::string& text) {
    xcb_change_property(xcb, XCB_PROP_MODE_REPLACE, window, atom(property), atom(type), 8,
                        static_cast<std::uint32_t>(text.size()), text.data());
}

// Sends the question without waiting for the property, so that callers can ask for several before
// they read any with numbers().
xcb_get_property_cookie_t Connection::askNumbers(xcb_window_t window, const char* property) {
    // Counted in units of 4 bytes: at most 4096 numbers, or 16 KiB, are returned, and the rest of
    // a longer property is left out.
    constexpr std::uint32_t most = 4096;
    return xcb_get_property(xcb, false, window, atom(property), XCB_ATOM_ANY, 0, most);
}

std::vector<std::uint32_t> Connection::numbers(xcb_get_property_cookie_t asked) {
    auto reply = answer(xcb_get_property_reply, asked);
    // A property that doesn't exist is answered with format 0, so it gives an empty list, just as
    // one of 8-bit or 16-bit items does.
    if (!reply || reply->format != 32) return {};
    auto* first = static_cast<const std::uint32_t*>(xcb_get_property_value(reply.get()));
    // The length is in bytes here: 16 bytes are 4 numbers.
    return {first, first + xcb_get_property_value_length(reply.get()) / 4};
}

// Messages

void Connection::send(xcb_window_t to, xcb_window_t about, const char* type,
                      std::array<std::uint32_t, 5> data, std::uint32_t mask) {
    // `to` receives the message and `about` is the window it speaks of; they differ when the root
    // gets a message about one of our windows. With mask 0 the server delivers it to the client
    // that created `to`.
    xcb_client_message_event_t message{};
    message.response_type = XCB_CLIENT_MESSAGE;
    message.format = 32;
    message.window = about;
    message.type = atom(type);
    std::copy(data.begin(), data.end(), message.data.data32);
    xcb_send_event(xcb, false, to, mask, reinterpret_cast<const char*>(&message));
}

void Connection::askManager(xcb_window_t window, const char* type, std::array<std::uint32_t, 5> data) {
    // Sent to the root with these masks, the message reaches the window manager, which listens
    // there for substructure events.
    send(root, window, type, data, XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT | XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY);
}

// A window manager shows itself by redirecting the requests about top windows to itself.
bool Connection::hasManager() {
    auto reply = answer(xcb_get_window_attributes_reply, xcb_get_window_attributes(xcb, root));
    // all_event_masks joins the selections of all clients, so another program's redirect shows up
    // here.
    return reply && reply->all_event_masks & XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT;
}

bool Connection::managerKnows(const char* feature) {
    auto known = numbers(root, "_NET_SUPPORTED");
    // The list is a property of the root and can outlast the manager that wrote it, so it counts
    // only while a manager runs.
    return hasManager() && std::find(known.begin(), known.end(), atom(feature)) != known.end();
}

bool Connection::hasCompositor() {
    // A compositor owns a selection named after its screen, "_NET_WM_CM_S0" for screen 0. Owner 0
    // means that there is none.
    const xcb_atom_t selection = atom("_NET_WM_CM_S" + std::to_string(wantedScreen));
    auto owner = answer(xcb_get_selection_owner_reply, xcb_get_selection_owner(xcb, selection));
    return owner && owner->owner;
}
