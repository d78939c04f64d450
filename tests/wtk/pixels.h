#pragma once

#include "platform/testing.h"
#include "wtk/drawing/geometry.h"

// How many pixels of an area of the screen have that colour, once everything is painted.
inline int countPixels(const Rect& area, std::uint32_t color) {
    testdesk::settle();
    const testdesk::Picture picture = testdesk::screen();
    int count = 0;
    for (int y = area.top; y < area.bottom; ++y)
        for (int x = area.left; x < area.right; ++x) count += picture.at(x, y) == color;
    return count;
}
