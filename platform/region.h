/*
 * Keeps pixel sets as values on top of pixman's regions, and moves rectangles without overflow. A
 * Region owns its pixman data: copying duplicates it, moving swaps it, and the destructor releases
 * it. Rectangles exclude their right and bottom edges, and one without width or height counts as
 * no pixels, both when added and when tested.
 */
#pragma once

#include <pixman.h>

#include <algorithm>
#include <span>
#include <utility>

#include "platform/types.h"

// The rectangle moved by (dx, dy). Callers may pass a rectangle "as large as can be", so the result is
// clamped to numbers that can't overflow later.
inline RECT shifted(const RECT& area, int dx, int dy) {
    // The sum is made in `long` and then limited to 2^27 either way, so a width between two
    // results is at most 2^28 and fits an int. Where `long` has 64 bits, edges 0 and 2147483647
    // moved by 10 become 10 and 134217728.
    auto safe = [](long value) { return static_cast<LONG>(std::clamp(value, -(1L << 27), 1L << 27)); };
    return {safe(long(area.left) + dx), safe(long(area.top) + dy), safe(long(area.right) + dx),
            safe(long(area.bottom) + dy)};
}

// A set of pixels, kept as rectangles that don't overlap.
class Region {
public:
    // The other constructors start from this one, since pixman needs an initialized region to
    // write to.
    Region() { pixman_region32_init(&boxes); }
    explicit Region(const RECT& area) : Region() { add(area); }
    Region(const Region& other) : Region() { pixman_region32_copy(&boxes, &other.boxes); }
    // The source is left empty, and can still be used and destroyed.
    Region(Region&& other) noexcept : Region() { std::swap(boxes, other.boxes); }
    // Taken by value, so one operator serves copies and moves, and self-assignment works. The old
    // boxes go away with the parameter.
    Region& operator=(Region other) noexcept {
        std::swap(boxes, other.boxes);
        return *this;
    }
    ~Region() { pixman_region32_fini(&boxes); }

    void add(const RECT& area) {
        // pixman takes width and height as unsigned, so a reversed rectangle would become a huge
        // one.
        if (area.left < area.right && area.top < area.bottom)
            pixman_region32_union_rect(&boxes, &boxes, area.left, area.top, area.right - area.left,
                                       area.bottom - area.top);
    }
    void add(const Region& other) { pixman_region32_union(&boxes, &boxes, &other.boxes); }
    void subtract(const Region& other) { pixman_region32_subtract(&boxes, &boxes, &other.boxes); }
    void subtract(const RECT& area) {
        const pixman_box32_t* box = pixman_region32_extents(&boxes);
        // Compares with the bounding box, so it may be true for a gap between boxes; the
        // subtraction is then needless but still right.
        const bool meets =
            area.left < box->x2 && area.right > box->x1 && area.top < box->y2 && area.bottom > box->y1;
        if (meets) subtract(Region(area)); // saves work: most windows don't overlap
    }
    void intersect(const Region& other) { pixman_region32_intersect(&boxes, &boxes, &other.boxes); }
    // An empty rectangle empties the region.
    void intersect(const RECT& area) { intersect(Region(area)); }
    void move(int dx, int dy) { pixman_region32_translate(&boxes, dx, dy); }
    void clear() { pixman_region32_clear(&boxes); }

    bool isEmpty() const { return !pixman_region32_not_empty(&boxes); }
    bool contains(int x, int y) const { return pixman_region32_contains_point(&boxes, x, y, nullptr); }
    bool covers(const RECT& area) const { return overlap(area) == PIXMAN_REGION_IN; }
    bool touches(const RECT& area) const { return overlap(area) != PIXMAN_REGION_OUT; }
    RECT bounds() const {
        const pixman_box32_t* box = pixman_region32_extents(&boxes);
        return isEmpty() ? RECT{} : RECT{box->x1, box->y1, box->x2, box->y2};
    }
    // The span points into the region's own storage: use it before the region is changed or
    // destroyed.
    std::span<const pixman_box32_t> rectangles() const {
        int count = 0;
        const pixman_box32_t* first = pixman_region32_rectangles(&boxes, &count);
        return {first, static_cast<std::size_t>(count)};
    }
    const pixman_region32_t* raw() const { return &boxes; }

private:
    pixman_region_overlap_t overlap(const RECT& area) const {
        pixman_box32_t box{area.left, area.top, area.right, area.bottom};
        // So an empty rectangle is neither covered nor touched, wherever it lies.
        if (box.x1 >= box.x2 || box.y1 >= box.y2) return PIXMAN_REGION_OUT;
        return pixman_region32_contains_rectangle(&boxes, &box);
    }

    mutable pixman_region32_t boxes; // mutable: pixman's reading functions take a pointer that isn't const
};
