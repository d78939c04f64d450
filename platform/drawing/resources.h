#pragma once

#include <cstdint>
#include <span>

#include "platform/types.h"

// The pictures that the build makes from resources/, or from an add-on's folder like it, by number.

struct IconResource {
    int number;
    int width, height, hotspotX, hotspotY;
    const std::uint32_t* pixels; // 0xAARRGGBB, rows from the top
};

struct BitmapResource {
    int number;
    const std::uint32_t* data; // a BITMAPINFOHEADER, its colours, the rows from the bottom up
};

// What a module handle points to.
struct ModuleResources {
    std::span<const IconResource> icons, cursors;
    std::span<const BitmapResource> bitmaps;
};

const ModuleResources& resourcesOf(HMODULE module); // null: the client's own pictures
