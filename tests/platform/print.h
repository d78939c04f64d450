#pragma once

#include <ostream>

#include "platform/types.h"

// How failed tests show a rectangle.
inline void PrintTo(const RECT& place, std::ostream* out) {
    *out << place.right - place.left << " x " << place.bottom - place.top << " at " << place.left << ", "
         << place.top;
}
