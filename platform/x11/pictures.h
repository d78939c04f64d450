#pragma once

#include "platform/surface.h"
#include "platform/x11/connection.h"

// Brings the pixels of top windows to the server: through shared memory where the server is on this machine,
// else through the connection.
class Pictures {
public:
    explicit Pictures(Connection& connection);

    std::unique_ptr<Surface> create(int width, int height);
    void show(xcb_drawable_t window, const Surface& surface, const Region& area);

private:
    bool isSeen(Surface& surface);
    void send(xcb_window_t window, const Surface& surface, const pixman_box32_t& box);

    Connection& connection;
    xcb_gcontext_t context = 0; // made with the first picture
    bool shares;
    bool isProven = false; // the server has shown a pixel of memory that we share
};
