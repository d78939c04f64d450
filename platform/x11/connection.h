#pragma once

#include <xcb/xcb.h>

#include <array>
#include <chrono>
#include <cstdlib>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

struct FreeAnswer {
    void operator()(void* answer) const { std::free(answer); }
};
template<class T> using Answer = std::unique_ptr<T, FreeAnswer>;
using Event = Answer<xcb_generic_event_t>;

// The connection to the X server: events in their order, answers, properties. When the server goes away, the
// next attempt to get an event or an answer ends the process.
class Connection {
public:
    Connection(); // ends the process when there is no server
    ~Connection();
    Connection(const Connection&) = delete;
    Connection& operator=(const Connection&) = delete;

    xcb_connection_t* const xcb;
    const xcb_screen_t* screen;
    xcb_window_t root;
    xcb_visualid_t visual; // 24-bit colours, each pixel as our surfaces have it
    xcb_colormap_t colormap;

    void endWithoutServer(); // ends the process if the connection is broken

    // Events. Null: none has arrived.
    Event nextEvent();
    bool hasQueuedEvents(); // whether events that were read already still wait for nextEvent

    // Waits for the event that `take` accepts. Other events stay for nextEvent, in their order, except those
    // that `serve` handles meanwhile: two programs that wait for each other's data must both get it.
    using Taker = std::function<bool(const xcb_generic_event_t&)>;
    using Deadline = std::chrono::steady_clock::time_point;
    bool waitFor(const Taker& take, Deadline deadline);
    Taker serve = [](const xcb_generic_event_t&) { return false; };

    // The answer to a request; null when the server refused it, as for another program's window that is gone.
    template<class Cookie, class Reply>
    Answer<Reply> answer(Reply* (*receive)(xcb_connection_t*, Cookie, xcb_generic_error_t**), Cookie cookie) {
        xcb_generic_error_t* error = nullptr;
        Answer<Reply> reply(receive(xcb, cookie, &error));
        std::free(error);
        if (!reply) endWithoutServer();
        return reply;
    }
    bool succeeds(xcb_void_cookie_t checked);
    bool has(xcb_extension_t* extension);

    xcb_atom_t atom(const std::string& name);

    // Properties
    void setNumbers(xcb_window_t window, const char* property, const char* type,
                    std::span<const std::uint32_t> numbers);
    void setText(xcb_window_t window, const char* property, const char* type, const std::string& text);
    xcb_get_property_cookie_t askNumbers(xcb_window_t window, const char* property);
    std::vector<std::uint32_t> numbers(xcb_get_property_cookie_t asked);
    std::vector<std::uint32_t> numbers(xcb_window_t window, const char* property) {
        return numbers(askNumbers(window, property));
    }

    // Messages to other programs' windows, and requests to the window manager about ours
    void send(xcb_window_t to, xcb_window_t about, const char* type, std::array<std::uint32_t, 5> data,
              std::uint32_t mask = 0);
    void askManager(xcb_window_t window, const char* type, std::array<std::uint32_t, 5> data);
    bool hasManager();
    bool hasCompositor();
    bool managerKnows(const char* feature);

    xcb_timestamp_t userTime = XCB_CURRENT_TIME; // the time of the user's last key or button press

private:
    void askAtOnce();
    void fetch();

    std::deque<Event> events;
    std::map<std::string, xcb_atom_t> atoms;
};

constexpr int kindOf(const xcb_generic_event_t& event) { return event.response_type & 0x7F; }

template<class T> const T& as(const xcb_generic_event_t& event) { // T must match kindOf(event)
    return reinterpret_cast<const T&>(event);
}
