#pragma once

#include <xcb/xcb.h>

#include "bench/measure.h"
#include "wtk/window/iwindow.h"

// A second connection to the X server, beside the client's. It fakes mouse and key input, and observes what
// the server draws and which resources it holds.
class XServer {
public:
    XServer();

    void moveMouse(const Point& screen);
    void setButton(bool down);
    void strokeEnter();

    // From now on notes the time of each drawing below the screen line `top`, except the caret's. The message
    // loop must be running.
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
