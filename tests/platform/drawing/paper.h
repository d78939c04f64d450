#pragma once

#include <gtest/gtest.h>

#include <string>

#include "platform/canvas.h"

// A small white surface with a context, for tests that compare what was drawn with a picture in letters:
// "." is white, "#" black, "f" the face colour, "s" its shadow, "k" its dark edge, "?" anything else.
class Paper {
public:
    Paper(int width, int height) : Paper(width, height, RECT{0, 0, width, height}) {}
    Paper(int width, int height, RECT visible, POINT origin = {}) : surface(width, height) {
        std::fill_n(surface.pixels, width * height, 0xFFFFFF);
        context = openContext(&surface, origin, Region(visible));
    }
    ~Paper() { closeContext(context); }

    std::string text() const {
        std::string rows;
        for (int y = 0; y < surface.height; ++y, rows += '\n')
            for (int x = 0; x < surface.width; ++x) rows += letter(surface.row(y)[x]);
        return rows;
    }

    static char letter(std::uint32_t pixel) {
        switch (pixel) {
        case 0xFFFFFF:
            return '.';
        case 0:
            return '#';
        case 0xD4D0C8:
            return 'f';
        case 0x808080:
            return 's';
        case 0x404040:
            return 'k';
        default:
            return '?';
        }
    }

    Surface surface;
    HDC context;
};
