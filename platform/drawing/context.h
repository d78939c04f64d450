#pragma once

#include <algorithm>
#include <optional>
#include <tuple>
#include <utility>

#include "platform/drawing/objects.h"

// A device context. Callers draw at logical points; "pixel" positions are those of the surface.
class Context {
public:
    // A window's context; with a null surface, a context that only measures text.
    Context(Surface* surface, POINT origin, Region visible);
    // A context in memory: it draws on the bitmap that is selected.
    Context();
    ~Context();

    bool inMemory() const { return memory; }

    // Objects

    template<class Kind> struct Selected {
        HGDIOBJ handle = 0;
        std::shared_ptr<Kind> object;
    };
    template<class Kind> Selected<Kind>& selected() { return std::get<Selected<Kind>>(objects); }
    template<class Kind> Kind& get() { return *selected<Kind>().object; }
    void bitmapChanged(); // draw on the bitmap that is selected now

    int mix = R2_COPYPEN;
    int backgroundMode = OPAQUE;
    std::uint32_t background = 0xFFFFFF, textColor = 0;
    POINT pen{}; // where the next line starts

    // Positions

    void moveOrigin(int dx, int dy) { origin = toPixels(dx, dy); }
    POINT toPixels(int x, int y) const { return {x + origin.x, y + origin.y}; }
    RECT toPixels(const RECT& area) const;
    RECT toLogical(const RECT& pixels) const;
    POINT patternOrigin() const { return origin; } // patterns move with the logical origin

    // Clipping

    void setClip(std::optional<Region> pixels);
    // Narrows the program's clip. Returns the previous clip, which setClip can restore.
    std::optional<Region> clipTo(const RECT& pixels);
    const Region& touchable() const { return allowed; }
    Region programClip() const { return clip ? *clip : visible; }

    // Pixels

    // Calls draw(part) for each rectangle of the area that may be touched, in surface positions.
    template<class Draw> void eachPart(const RECT& pixels, Draw draw) {
        if (!surface) return;
        noteDrawn(pixels);
        for (const pixman_box32_t& box : allowed.rectangles()) {
            RECT part{std::max(box.x1, pixels.left), std::max(box.y1, pixels.top),
                      std::min(box.x2, pixels.right), std::min(box.y2, pixels.bottom)};
            if (part.left >= part.right || part.top >= part.bottom) continue;
            draw(part);
            if (!memory && !surface->damage.covers(part)) surface->damage.add(part);
        }
    }
    // Calls run(first pixel, x, y, count) for each row of those parts.
    template<class Run> void paint(const RECT& pixels, Run run) {
        eachPart(pixels, [&](const RECT& part) {
            for (int y = part.top; y < part.bottom; ++y)
                run(surface->row(y) + part.left, part.left, y, part.right - part.left);
        });
    }
    void fill(const RECT& pixels, std::uint32_t color);
    void fill(const RECT& pixels, const Brush& brush);
    RECT takeDrawn() { return std::exchange(drawn, {}); }

    // The surface of the selected bitmap, or of a window, which outlives this context. Null: the context only
    // measures text.
    Surface* surface = nullptr;

private:
    void narrow();
    void noteDrawn(const RECT& pixels);

    const bool memory;
    POINT origin{};             // where the logical point (0, 0) lies on the surface
    Region visible;             // what the window or the bitmap allows
    std::optional<Region> clip; // set by the program
    Region allowed;             // where `visible` and `clip` overlap
    RECT drawn{};               // around all that was drawn since takeDrawn, before clipping
    std::tuple<Selected<Pen>, Selected<Brush>, Selected<Font>, Selected<Bitmap>> objects;
};

// Null, with the error number set, when the handle names no context.
Context* findContext(HDC handle);
