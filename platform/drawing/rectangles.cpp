/*
 * Computes the intersection and the bounding box of two rectangles, with all results passing
 * through one helper that turns an empty rectangle into zeros and reports whether anything is
 * left.
 */
#include <algorithm>

#include "platform/drawing.h"

static bool isEmpty(const RECT& area) { return area.left >= area.right || area.top >= area.bottom; }

static BOOL give(RECT* result, const RECT& area) {
    // Worked out before the write, because `area` may be the caller's result itself.
    const bool empty = isEmpty(area);
    *result = empty ? RECT{} : area;
    return !empty;
}

BOOL IntersectRect(RECT* result, const RECT* a, const RECT* b) {
    if (isEmpty(*a) || isEmpty(*b)) return give(result, {});
    // Rectangles that do not meet give crossed edges, which count as empty: 0 to 10 and 20 to 30
    // give left 20, right 10.
    return give(result, {std::max(a->left, b->left), std::max(a->top, b->top), std::min(a->right, b->right),
                         std::min(a->bottom, b->bottom)});
}

BOOL UnionRect(RECT* result, const RECT* a, const RECT* b) {
    // An empty rectangle must not stretch the box, wherever it lies.
    if (isEmpty(*a)) return give(result, *b);
    if (isEmpty(*b)) return give(result, *a);
    return give(result, {std::min(a->left, b->left), std::min(a->top, b->top), std::max(a->right, b->right),
                         std::max(a->bottom, b->bottom)});
}
