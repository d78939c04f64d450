/*
 * Draws lines, filled areas, frames and edges into a device context, copies pictures between
 * contexts and reads single pixels. The functions that take a handle look up the context and,
 * where they touch pixels, convert the caller's coordinates with toPixels. Drawing ends in
 * Context::paint, which hands a callback runs of pixels: a pointer to the first, its x and y, and
 * the count. MoveToEx and LineTo share the pen position that is kept in the context.
 */
#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <cwchar>

#include "platform/drawing/context.h"

// The % operator keeps the sign of the value: -3 % 8 is -3, which becomes 5 here. Patterns thus go
// on evenly to the left of and above their origin.
static int wrap(int value, int period) {
    int rest = value % period;
    return rest < 0 ? rest + period : rest;
}

void Context::fill(const RECT& pixels, std::uint32_t color) {
    paint(pixels, [color](std::uint32_t* first, int, int, int count) {
        // wmemset is the C library's quickest way to fill memory with a 32-bit number.
        static_assert(sizeof(wchar_t) == sizeof *first);
        std::wmemset(reinterpret_cast<wchar_t*>(first), static_cast<wchar_t>(color), std::size_t(count));
    });
}

void Context::fill(const RECT& pixels, const Brush& brush) {
    if (!brush.pattern) return fill(pixels, brush.color);
    const Surface& pattern = *brush.pattern;
    paint(pixels, [&](std::uint32_t* first, int left, int y, int count) {
        // The pattern is anchored at the context's origin and not at the area's corner, so areas
        // filled one after another fit together. With the origin at 10 and a pattern 8 wide, a run
        // that starts at x = 7 begins with the pattern's column 5.
        const std::uint32_t* row = pattern.row(wrap(y - origin.y, pattern.height));
        for (int x = wrap(left - origin.x, pattern.width), i = 0; i < count; ++i) {
            // A gap shows the background colour in opaque mode; otherwise the pixel keeps what it
            // had.
            if (row[x] != patternGap)
                first[i] = row[x];
            else if (backgroundMode == OPAQUE)
                first[i] = background;
            if (++x == pattern.width) x = 0;
        }
    });
}

// Lines

BOOL MoveToEx(HDC handle, int x, int y, POINT* previous) {
    Context* context = findContext(handle);
    if (!context) return false;
    if (previous) *previous = context->pen;
    context->pen = {x, y};
    return true;
}

// Any mix other than R2_COPYPEN is drawn as exclusive or, so drawing the same line twice restores
// the picture.
static void drawPoints(Context& context, const RECT& pixels) {
    std::uint32_t color = context.get<Pen>().color;
    if (context.mix == R2_COPYPEN) return context.fill(pixels, color);
    context.paint(pixels, [color](std::uint32_t* first, int, int, int count) {
        for (int i = 0; i < count; ++i) first[i] ^= color;
    });
}

// Draws every pixel of the line but the last, where the next line may start.
BOOL LineTo(HDC handle, int x, int y) {
    Context* context = findContext(handle);
    if (!context) return false;
    const POINT from = context->toPixels(context->pen.x, context->pen.y), to = context->toPixels(x, y);
    // Kept in the caller's coordinates, since the next call converts it again. It must follow the
    // computation of `from`, which needs the old position.
    context->pen = {x, y};

    const int dx = to.x - from.x, dy = to.y - from.y;
    const int stepX = dx < 0 ? -1 : 1, stepY = dy < 0 ? -1 : 1;
    if (dy == 0) {
        // Going left, the start is drawn and the end left out: from 10 to 6 gives left 7 and four
        // pixels, 7 to 10. A line without length gets an empty rectangle.
        int left = dx > 0 ? from.x : to.x + 1;
        drawPoints(*context, {left, from.y, left + std::abs(dx), from.y + 1});
    } else if (dx == 0) {
        int top = dy > 0 ? from.y : to.y + 1;
        drawPoints(*context, {from.x, top, from.x + 1, top + std::abs(dy)});
    } else {
        const int length = std::max(std::abs(dx), std::abs(dy));
        // Adding `length` before dividing by twice the length rounds to the nearest pixel. For dx
        // = 4 and dy = 2, y moves by 0, 1, 1, 2 while x moves by 0, 1, 2, 3. The longer direction
        // advances by one at each step, so no pixel is drawn twice, which would undo itself under
        // exclusive or.
        for (int i = 0; i < length; ++i) {
            int px = from.x + stepX * int((2L * i * std::abs(dx) + length) / (2L * length));
            int py = from.y + stepY * int((2L * i * std::abs(dy) + length) / (2L * length));
            drawPoints(*context, {px, py, px + 1, py + 1});
        }
    }
    return true;
}

// Areas

// Null for no brush. A small number is a system colour's index + 1.
static std::shared_ptr<Brush> findBrush(HBRUSH brush) {
    if (brush == 0) return nullptr;
    // Brush 6 means system colour 5, for example. Handles of real brushes must therefore be
    // greater than 64.
    if (brush <= 64) return std::make_shared<Brush>(Brush{pixelOf(GetSysColor(int(brush) - 1)), nullptr});
    return findObject<Brush>(brush);
}

int FillRect(HDC handle, const RECT* area, HBRUSH brushHandle) {
    Context* context = findContext(handle);
    auto brush = findBrush(brushHandle);
    if (!context || !brush || !area) return 0;
    context->fill(context->toPixels(*area), *brush);
    return 1;
}

// Draws a frame one pixel wide, inside the area.
int FrameRect(HDC handle, const RECT* area, HBRUSH brushHandle) {
    Context* context = findContext(handle);
    auto brush = findBrush(brushHandle);
    if (!context || !brush || !area) return 0;
    const auto [left, top, right, bottom] = context->toPixels(*area);
    if (left >= right || top >= bottom) return 0;
    // The edges overlap in the corners, which does no harm: a fill gives a pixel the same value
    // twice.
    for (const RECT& edge : {RECT{left, top, right, top + 1}, RECT{left, bottom - 1, right, bottom},
                             RECT{left, top, left + 1, bottom}, RECT{right - 1, top, right, bottom}})
        context->fill(edge, *brush);
    return 1;
}

// Draws the wanted sides of a frame one pixel wide and shrinks `area` by those sides.
static void drawFrame(Context& context, RECT& area, UINT sides, int topLeft, int bottomRight) {
    const RECT all = area;
    auto draw = [&](UINT side, RECT edge, int color) {
        if (sides & side) context.fill(edge, pixelOf(GetSysColor(color)));
    };
    // The order decides who owns the corners: bottom and right come last and so cover the lower
    // left and upper right ones.
    draw(BF_TOP, {all.left, all.top, all.right, all.top + 1}, topLeft);
    draw(BF_LEFT, {all.left, all.top, all.left + 1, all.bottom}, topLeft);
    draw(BF_BOTTOM, {all.left, all.bottom - 1, all.right, all.bottom}, bottomRight);
    draw(BF_RIGHT, {all.right - 1, all.top, all.right, all.bottom}, bottomRight);
    area = {all.left + bool(sides & BF_LEFT), all.top + bool(sides & BF_TOP),
            all.right - bool(sides & BF_RIGHT), all.bottom - bool(sides & BF_BOTTOM)};
}

BOOL DrawEdge(HDC handle, RECT* area, UINT kind, UINT sides) {
    Context* context = findContext(handle);
    if (!context || !area) return false;
    // A copy, so the caller's area stays unchanged. Each frame shrinks it, which puts the inner
    // frame inside the outer one: 0 to 10 becomes 1 to 9 when all sides are drawn. The outer kinds
    // must therefore come first.
    RECT rest = context->toPixels(*area);
    if (kind & BDR_RAISEDOUTER) drawFrame(*context, rest, sides, COLOR_3DLIGHT, COLOR_3DDKSHADOW);
    if (kind & BDR_SUNKENOUTER) drawFrame(*context, rest, sides, COLOR_BTNSHADOW, COLOR_BTNHIGHLIGHT);
    if (kind & BDR_RAISEDINNER) drawFrame(*context, rest, sides, COLOR_BTNHIGHLIGHT, COLOR_BTNSHADOW);
    if (kind & BDR_SUNKENINNER) drawFrame(*context, rest, sides, COLOR_3DDKSHADOW, COLOR_3DLIGHT);
    return true;
}

// Every second pixel is inverted, so that a second call restores the picture.
BOOL DrawFocusRect(HDC handle, const RECT* area) {
    Context* context = findContext(handle);
    if (!context || !area) return false;
    const auto [left, top, right, bottom] = context->toPixels(*area);
    if (left >= right || top >= bottom) return true;
    const POINT origin = context->patternOrigin();
    auto invert = [&](std::uint32_t* first, int x, int y, int count) {
        // Inverts pixels whose distances from the origin add up to an even number, starting one
        // pixel later if the first sum is odd. The choice depends on the position alone, so it
        // stays the same however the edge is cut into runs.
        for (int i = (x - origin.x + y - origin.y) & 1; i < count; i += 2) first[i] ^= 0xFFFFFF;
    };
    // No pixel may be visited twice, or the second inversion would undo the first. The sides
    // therefore leave out the corners, and an area one pixel high or wide gets only one of the two
    // opposite edges.
    context->paint({left, top, right, top + 1}, invert);
    if (bottom - top > 1) context->paint({left, bottom - 1, right, bottom}, invert);
    context->paint({left, top + 1, left + 1, bottom - 1}, invert);
    if (right - left > 1) context->paint({right - 1, top + 1, right, bottom - 1}, invert);
    return true;
}

// Pixels

BOOL BitBlt(HDC targetHandle, int x, int y, int width, int height, HDC sourceHandle, int sourceX, int sourceY,
            DWORD operation) {
    Context* target = findContext(targetHandle);
    Context* source = target ? findContext(sourceHandle) : nullptr;
    if (!source) return false;
    if (operation != SRCCOPY || !source->surface) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return false;
    }
    // Copy only pixels that exist: cut the target area to the source's surface, shifted to the target.
    const POINT from = source->toPixels(sourceX, sourceY), to = target->toPixels(x, y);
    // What to add to a source position to get the target position. Copying 50 pixels from x = 90
    // of a picture 100 wide to x = 10 gives dx = -80, so the right edge is min(60, 20) = 20 and
    // ten pixels are copied.
    const int dx = to.x - from.x, dy = to.y - from.y;
    const Surface& picture = *source->surface;
    const RECT area{std::max(to.x, dx), std::max(to.y, dy), std::min(to.x + width, picture.width + dx),
                    std::min(to.y + height, picture.height + dy)};
    if (target->surface != source->surface) {
        target->paint(area, [&](std::uint32_t* first, int left, int row, int count) {
            std::memcpy(first, picture.row(row - dy) + left - dx, std::size_t(count) * sizeof *first);
        });
        return true;
    }
    // Within one picture the areas may overlap: read all before anything is written.
    if (area.left >= area.right || area.top >= area.bottom) return true;
    Surface copy(area.right - area.left, area.bottom - area.top);
    for (int row = 0; row < copy.height; ++row)
        std::copy_n(picture.row(area.top - dy + row) + area.left - dx, copy.width, copy.row(row));
    // The copy starts at the area's corner, so positions in it are relative to `area` and no
    // longer need dx and dy.
    target->paint(area, [&](std::uint32_t* first, int left, int row, int count) {
        std::copy_n(copy.row(row - area.top) + left - area.left, count, first);
    });
    return true;
}

COLORREF GetPixel(HDC handle, int x, int y) {
    Context* context = findContext(handle);
    if (!context || !context->surface) return CLR_INVALID;
    const POINT pixel = context->toPixels(x, y);
    // The test must come before the row is read, since the position may lie outside the surface.
    if (!context->touchable().contains(pixel.x, pixel.y)) return CLR_INVALID;
    return colorOf(context->surface->row(pixel.y)[pixel.x]);
}
