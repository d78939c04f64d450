/*
 * Fakes input through the XTest extension and notes, through the Damage extension, when the screen
 * was last drawn on. All requests share one connection, and those without a reply are flushed so
 * that they leave at once. Damage events are read from the message loop, so the time of the last
 * drawing stands still while that loop doesn't run.
 */
#include "bench/menus/xserver.h"

#include <poll.h>
#include <sys/socket.h>
#include <xcb/damage.h>
#include <xcb/res.h>
#include <xcb/xtest.h>

#include <cstdlib>
#include <memory>

#include "platform/loop.h"

// Replies and events from xcb are allocated with malloc. A null pointer is never passed to free.
template<class T> static auto own(T* block) { return std::unique_ptr<T, decltype(&free)>(block, free); }

// The Damage extension wants its version negotiated before it is used. The answer itself isn't
// needed.
XServer::XServer() { own(xcb_damage_query_version_reply(xcb, xcb_damage_query_version(xcb, 1, 1), nullptr)); }

void XServer::fake(int type, int detail, const Point& place) {
    xcb_test_fake_input(xcb, type, detail, XCB_CURRENT_TIME, root, place.x, place.y, 0);
    xcb_flush(xcb);
}

// For a motion, detail 0 makes the position absolute rather than relative.
void XServer::moveMouse(const Point& screen) { fake(XCB_MOTION_NOTIFY, 0, screen); }

void XServer::setButton(bool down) { fake(down ? XCB_BUTTON_PRESS : XCB_BUTTON_RELEASE, XCB_BUTTON_INDEX_1); }

void XServer::strokeEnter() {
    constexpr int enterKey = 36;
    fake(XCB_KEY_PRESS, enterKey);
    fake(XCB_KEY_RELEASE, enterKey);
}

void XServer::watch(int top) {
    constexpr int caretWidth = 1;
    // At this level each drawing is reported by itself, and no damage has to be subtracted before
    // the next report.
    xcb_damage_create(xcb, damage, root, XCB_DAMAGE_REPORT_LEVEL_RAW_RECTANGLES);
    xcb_flush(xcb);
    watchDescriptor(xcb_get_file_descriptor(xcb), POLLIN, [this, top](short) {
        // Empties the queue, since one wakeup may stand for several events.
        while (const auto event = own(xcb_poll_for_event(xcb))) {
            const xcb_rectangle_t& area = reinterpret_cast<xcb_damage_notify_event_t*>(event.get())->area;
            // With top = 40, an area from 30 with height 10 ends at 40 and is ignored, while
            // height 11 counts. The time noted is that of reading the event.
            if (area.y + area.height > top && area.width > caretWidth) lastDrawing = now();
        }
    });
}

void XServer::stopWatching() {
    // The callback holds `this`, so it must be gone before the object is.
    unwatchDescriptor(xcb_get_file_descriptor(xcb));
    xcb_damage_destroy(xcb, damage);
    xcb_flush(xcb);
}

long XServer::countResources() {
    long count = 0;
    const auto clients = own(xcb_res_query_clients_reply(xcb, xcb_res_query_clients(xcb), nullptr));
    for (auto client = xcb_res_query_clients_clients_iterator(clients.get()); client.rem;
         xcb_res_client_next(&client)) {
        // A client is named by the base of its resource numbers. This costs one round trip for
        // each client.
        const auto held = own(xcb_res_query_client_resources_reply(
            xcb, xcb_res_query_client_resources(xcb, client.data->resource_base), nullptr));
        for (auto type = xcb_res_query_client_resources_types_iterator(held.get()); type.rem;
             xcb_res_type_next(&type))
            count += type.data->count;
    }
    return count;
}

long XServer::getKilobytes() {
    ucred server{};
    socklen_t size = sizeof server;
    // Asks the socket for the process at its other end, which is the X server.
    getsockopt(xcb_get_file_descriptor(xcb), SOL_SOCKET, SO_PEERCRED, &server, &size);
    return residentKilobytes(server.pid);
}
