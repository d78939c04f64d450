#pragma once

#include <vector>

#include "platform/drawing.h"
#include "platform/surface.h"

// How windows lend their pixels to device contexts. The window layer (windows/) knows which pixels of the top
// window's surface a window may touch; the drawing layer (drawing/) draws on them and records what it drew in
// the surface's `damage`.

// Opens a context whose point (0, 0) is `origin` on the surface and that touches nothing outside `visible`
// (given in surface positions). A clip that the program sets narrows this area further and can't widen it.
// Pattern brushes are aligned to the logical origin. The surface must outlive the context; a null surface
// gives a context that can measure text but draws nothing.
HDC openContext(Surface* surface, POINT origin, Region visible);
void closeContext(HDC context);

// Changes a system colour, for tests or when the desktop changes its colours. The caller must notify the
// windows.
void changeSysColor(int index, COLORREF color);

// The picture of an icon or cursor as 0xAARRGGBB pixels, for the display.
struct IconPicture {
    int width = 0, height = 0, hotspotX = 0, hotspotY = 0;
    std::vector<std::uint32_t> pixels{};
    int systemCursor = 0; // IDC_ARROW... for a system cursor, which the display takes from the user's theme
    std::vector<IconPicture> larger{}; // larger forms of the icon, for task bars and window lists
};
IconPicture pictureOf(HICON icon);
