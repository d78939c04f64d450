#pragma once

#include "platform/types.h"
#include "platform/x11/connection.h"

struct xcb_cursor_context_t;

// Mouse pointers: system cursors come from the theme that the user has chosen for the desktop, and the
// client's own cursors are made from their pictures.
class Cursors {
public:
    explicit Cursors(Connection& connection);
    ~Cursors();

    xcb_cursor_t find(HCURSOR cursor); // the handle 0 gives an invisible cursor

private:
    xcb_cursor_t load(HCURSOR cursor);
    xcb_cursor_t draw(int width, int height, int hotspotX, int hotspotY,
                      const std::vector<std::uint32_t>& pixels);

    Connection& connection;
    xcb_cursor_context_t* theme = nullptr;
    std::map<HCURSOR, xcb_cursor_t> loaded;
};
