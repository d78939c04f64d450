#pragma once

#include <algorithm>

#include "wtk/window/boundscontext.h"
#include "wtk/window/iwindow.h"

// What the panes share. Sizes are offered and answered as iwindow.h says.
namespace panes {

constexpr int largest = 16384;

// Whether an offer is real room, and not a request for the natural, largest or preferred size.
constexpr bool isLimit(int offer) { return offer > 0 && offer < largest; }

// What is left of an offer inside a border; an offer that is no limit goes on unchanged.
constexpr int inside(int offer, int border) { return isLimit(offer) ? std::max(0, offer - border) : offer; }

inline Point natural(IWindow* window) { return window ? window->computeSize(0, 0) : Point(); }

// The largest size that the window can use.
inline Point most(IWindow* window) { return window->computeSize(largest, largest); }

inline Point larger(const Point& a, const Point& b) { return {std::max(a.x, b.x), std::max(a.y, b.y)}; }

inline Point smaller(const Point& a, const Point& b) { return {std::min(a.x, b.x), std::min(a.y, b.y)}; }

// `size`, but at least the window's natural size and at most the largest size that the window can use.
inline Point withinLimits(IWindow* window, const Point& size) {
    const Point enough = larger(natural(window), size);
    return smaller(most(window), enough);
}

} // namespace panes
