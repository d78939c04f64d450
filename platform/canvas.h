#pragma once

#include <vector>

#include "platform/drawing.h"
#include "platform/surface.h"

// How windows lend their pixels to device contexts. The window layer (windows/) knows which pixels of the
// top window's surface a window may touch; the drawing layer (drawing/) draws on them and adds to the damage.

// A context whose point (0, 0) is `origin` on the surface and that touches nothing outside `visible` (given
// in surface positions). The program's own clip narrows it further and can't widen it. Pattern brushes are
// aligned to the logical origin. The surface must outlive the context; a null surface gives a context that
// measures and draws nothing.
HDC openContext(Surface* surface, POINT origin, Region visible);
void closeContext(HDC context);

// For tests, and for a desktop that changes its colours: the caller tells the windows.
void changeSysColor(int index, COLORREF color);

// The picture of an icon or cursor as 0xAARRGGBB pixels, for the display.
struct IconPicture {
    int width = 0, height = 0, hotspotX = 0, hotspotY = 0;
    std::vector<std::uint32_t> pixels{};
    int systemCursor = 0; // IDC_ARROW..., also its handle: the display shows the user's own form of it
    std::vector<IconPicture> larger{}; // the same icon for task bars and window lists, if there is one
};
IconPicture pictureOf(HICON icon);
