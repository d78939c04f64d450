/*
 * Turns the client's cursor handles into cursors on the X server. find keeps a table from handle
 * to result and calls load for a handle it hasn't met. load asks the desktop's theme first if the
 * picture is a system cursor, and otherwise, or if the theme has none of its names, has draw make
 * one through the RENDER extension.
 */
#include "platform/x11/cursors.h"

#include <xcb/render.h>
#include <xcb/xcb_cursor.h>

#include "platform/canvas.h"
#include "platform/desktop.h"

Cursors::Cursors(Connection& connection) : connection(connection) {
    // Without a theme context, load goes straight to the drawn pictures.
    if (xcb_cursor_context_new(connection.xcb, const_cast<xcb_screen_t*>(connection.screen), &theme) < 0)
        theme = nullptr;
}

Cursors::~Cursors() {
    if (theme) xcb_cursor_context_free(theme);
}

// Each handle is loaded once, and a result of 0 is kept like any other.
xcb_cursor_t Cursors::find(HCURSOR cursor) {
    auto known = loaded.find(cursor);
    return known != loaded.end() ? known->second : loaded[cursor] = load(cursor);
}

// Newer themes, older themes, and a server without any have different names for the system cursors.
static constexpr struct {
    int number;
    // Tried from left to right. Places left out are null, and load skips them.
    const char* names[3];
} systemCursors[] = {
    {IDC_ARROW, {"default", "left_ptr"}},
    {IDC_IBEAM, {"text", "xterm"}},
    {IDC_SIZENWSE, {"nwse-resize", "bd_double_arrow", "bottom_right_corner"}},
    {IDC_SIZENESW, {"nesw-resize", "fd_double_arrow", "bottom_left_corner"}},
    {IDC_SIZEWE, {"ew-resize", "sb_h_double_arrow"}},
    {IDC_SIZENS, {"ns-resize", "sb_v_double_arrow"}},
    {IDC_SIZEALL, {"move", "fleur"}},
    {IDC_HAND, {"pointer", "hand2"}},
    {IDC_NO, {"not-allowed", "crossed_circle", "circle"}},
};

xcb_cursor_t Cursors::load(HCURSOR cursor) {
    // A single transparent pixel. XCB_CURSOR_NONE would not do, as it shows the parent window's
    // cursor instead of hiding it.
    if (!cursor) return draw(1, 1, 0, 0, {0});
    IconPicture picture = pictureOf(cursor);
    for (auto& system : systemCursors)
        for (auto name : system.names)
            if (theme && name && system.number == picture.systemCursor)
                if (auto found = xcb_cursor_load_cursor(theme, name)) return found;
    // Reached by the client's own cursors, and by system cursors that the theme lacks.
    return draw(picture.width, picture.height, picture.hotspotX, picture.hotspotY, picture.pixels);
}

static xcb_render_pictformat_t findFormat(Connection& connection) {
    if (!connection.has(&xcb_render_id)) return 0;
    // RENDER wants to hear the client's version before other requests. The reply is of no use
    // here, so nobody waits for it.
    xcb_discard_reply(connection.xcb, xcb_render_query_version(connection.xcb, 0, 11).sequence);
    auto formats =
        connection.answer(xcb_render_query_pict_formats_reply, xcb_render_query_pict_formats(connection.xcb));
    if (!formats) return 0;
    // Looks for 32-bit pixels with alpha in bits 24 to 31 and red in bits 16 to 23, the layout of
    // our pixels: 0xFFFF0000 is solid red.
    for (auto format = xcb_render_query_pict_formats_formats_iterator(formats.get()); format.rem;
         xcb_render_pictforminfo_next(&format))
        if (format.data->depth == 32 && format.data->direct.alpha_shift == 24 &&
            format.data->direct.red_shift == 16 && format.data->direct.alpha_mask == 0xFF)
            return format.data->id;
    return 0;
}

// Makes a cursor from pixels. Returns 0, which shows the parent window's cursor, when the server has no
// colour cursors.
xcb_cursor_t Cursors::draw(int width, int height, int hotspotX, int hotspotY,
                           const std::vector<std::uint32_t>& pixels) {
    // Found at the first call and then kept for the whole process, including a result of 0, so
    // later cursors cost no round trip for it.
    static const xcb_render_pictformat_t format = findFormat(connection);
    if (!format || pixels.empty()) return XCB_CURSOR_NONE;

    std::vector<std::uint32_t> opaque = pixels;
    // RENDER adds a picture's colour to the background, which alpha only dims. A pixel 0x00FFFFFF
    // would therefore show as white instead of nothing.
    for (auto& pixel : opaque)
        if (pixel >> 24 == 0) pixel = 0; // transparent pixels must have no colour

    auto xcb = connection.xcb;
    auto size = [](int value) { return static_cast<std::uint16_t>(value); };
    const xcb_pixmap_t pixmap = xcb_generate_id(xcb);
    xcb_create_pixmap(xcb, 32, pixmap, connection.root, size(width), size(height));
    const xcb_gcontext_t context = xcb_generate_id(xcb);
    xcb_create_gc(xcb, context, pixmap, 0, nullptr);
    // The server checks the data's length against the size, so `pixels` must hold exactly width *
    // height entries. Rows of 32-bit pixels need no padding.
    xcb_put_image(xcb, XCB_IMAGE_FORMAT_Z_PIXMAP, pixmap, context, size(width), size(height), 0, 0, 0, 32,
                  static_cast<std::uint32_t>(opaque.size() * 4),
                  reinterpret_cast<const std::uint8_t*>(opaque.data()));
    const xcb_render_picture_t picture = xcb_generate_id(xcb);
    xcb_render_create_picture(xcb, picture, pixmap, format, 0, nullptr);
    const xcb_cursor_t cursor = xcb_generate_id(xcb);
    // The hotspot counts from the picture's top left corner and must not lie outside it, or the
    // server refuses the cursor.
    xcb_render_create_cursor(xcb, cursor, picture, size(hotspotX), size(hotspotY));
    // The cursor doesn't depend on its source once it is made, so picture, context and pixmap can
    // go at once. Requests are carried out in order, so none of them goes too early.
    xcb_render_free_picture(xcb, picture);
    xcb_free_gc(xcb, context);
    xcb_free_pixmap(xcb, pixmap);
    return cursor;
}
