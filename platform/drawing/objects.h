#pragma once

#include <memory>
#include <variant>

#include "platform/drawing.h"
#include "platform/surface.h"

// What device contexts draw with. A context shares the objects that are selected into it: an object that is
// deleted while it is selected keeps working until another replaces it.

struct Pen {
    std::uint32_t color = 0;
};

struct Brush {
    std::uint32_t color = 0;
    std::shared_ptr<const Surface> pattern; // null: all one colour
};

constexpr std::uint32_t patternGap = 0xFF000000; // a pattern's pixel where the context's background shows

struct Bitmap {
    explicit Bitmap(std::shared_ptr<Surface> picture) : picture(std::move(picture)) {}

    std::shared_ptr<Surface> picture;
    HDC holder = 0; // the context into which the bitmap is selected; there can be only one
};

class Font; // fonts.h

template<class... Kinds> using OneOf = std::variant<std::shared_ptr<Kinds>...>;
using DrawingObject = OneOf<Pen, Brush, Font, Bitmap>;

// Null, with the error number set, when the handle names no drawing object.
DrawingObject* findObject(HGDIOBJ handle);
HGDIOBJ addObject(DrawingObject object);

template<class Kind> std::shared_ptr<Kind> findObject(HGDIOBJ handle) {
    DrawingObject* object = findObject(handle);
    if (object && std::holds_alternative<std::shared_ptr<Kind>>(*object))
        return std::get<std::shared_ptr<Kind>>(*object);
    SetLastError(ERROR_INVALID_HANDLE);
    return nullptr;
}

// Objects that every context starts with
constexpr int WHITE_BRUSH = 0, BLACK_PEN = 7, SMALLEST_BITMAP = -1;

constexpr std::uint32_t pixelOf(COLORREF color) {
    return (color & 0xFF) << 16 | (color & 0xFF00) | (color >> 16 & 0xFF);
}
constexpr COLORREF colorOf(std::uint32_t pixel) { return pixelOf(pixel); } // both only swap red and blue

// Lays a colour over a pixel; `coverage` goes from 0 (invisible) to 255 (opaque).
inline std::uint32_t blend(std::uint32_t below, std::uint32_t color, unsigned coverage) {
    const unsigned part = coverage + (coverage >> 7); // coverage scaled to 0..256
    const std::uint32_t redBlue = (below & 0xFF00FF) * (256 - part) + (color & 0xFF00FF) * part;
    const std::uint32_t green = (below & 0x00FF00) * (256 - part) + (color & 0x00FF00) * part;
    return (redBlue >> 8 & 0xFF00FF) | (green >> 8 & 0x00FF00);
}
