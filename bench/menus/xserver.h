#pragma once

#include <xcb/xcb.h>

#include "bench/measure.h"
#include "wtk/window/iwindow.h"

// The X server from outside the client, over a connection of its own: mouse and keys, and what it draws and
// holds.
class XServer {
public:
    XServer();

    void moveMouse(const Point& screen);
    void setButton(bool down);
    void strokeEnter();

    // While it watches, the message loop learns of all that is drawn below that line, but for the caret.
    void watch(int top);
    void stopWatching();
    double getLastDrawing() const { return lastDrawing; }

    long countResources(); // of all clients: windows, pictures, shared memory, cursors
    long getKilobytes();

private:
    void fake(int type, int detail, const Point& place = {});

    xcb_connection_t* const xcb = xcb_connect(nullptr, nullptr);
    const xcb_window_t root = xcb_setup_roots_iterator(xcb_get_setup(xcb)).data->root;
    const unsigned damage = xcb_generate_id(xcb);
    double lastDrawing = 0;
};
