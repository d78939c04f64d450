#pragma once

#include <cstring>
#include <memory>

#include "platform/region.h"

// The pixels of one top window or bitmap: rows from the top, each pixel a number 0x00RRGGBB. The display
// makes the surfaces of windows, so that it can share their memory with the screen.
class Surface {
public:
    Surface(int width, int height)
        : width(width), height(height), own(new std::uint32_t[std::size_t(width) * height]) {
        pixels = own.get();
        std::memset(pixels, 0, sizeof *pixels * width * height); // quick also in a build without optimization
    }
    virtual ~Surface() = default;
    Surface(const Surface&) = delete;
    Surface& operator=(const Surface&) = delete;

    std::uint32_t* row(int y) { return pixels + std::size_t(y) * width; }
    const std::uint32_t* row(int y) const { return pixels + std::size_t(y) * width; }

    const int width, height;
    std::uint32_t* pixels;

    Region damage; // drawn on, but not yet shown

protected:
    Surface(int width, int height, std::uint32_t* shared) : width(width), height(height), pixels(shared) {}

private:
    std::unique_ptr<std::uint32_t[]> own;
};
