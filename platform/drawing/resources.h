#pragma once

#include <cstdint>
#include <span>

// The pictures that the build makes from resources/, by number.

struct IconResource {
    int number;
    int width, height, hotspotX, hotspotY;
    const std::uint32_t* pixels; // 0xAARRGGBB, rows from the top
};

struct BitmapResource {
    int number;
    const std::uint32_t* data; // a BITMAPINFOHEADER, its colours, the rows from the bottom up
};

extern const std::span<const IconResource> iconResources, cursorResources;
extern const std::span<const BitmapResource> bitmapResources;
