#include "wtk/drawing/geometry.h"

#include "platform/drawing.h"

Point::Point(long packed)
    : POINT{static_cast<std::int16_t>(LOWORD(packed)), static_cast<std::int16_t>(HIWORD(packed))} {}

long Point::packed() const { return WORD(x) | long(WORD(y)) << 16; }

bool Rect::includes(const Point& point) const {
    return point.x >= left && point.x < right && point.y >= top && point.y < bottom;
}

bool Rect::operator==(const Rect& other) const {
    return left == other.left && top == other.top && right == other.right && bottom == other.bottom;
}

Rect& Rect::extend(const Insets& margins) {
    left -= margins.left;
    top -= margins.top;
    right += margins.right;
    bottom += margins.bottom;
    return *this;
}

Rect& Rect::narrow(const Insets& margins) {
    return extend({-margins.left, -margins.top, -margins.right, -margins.bottom});
}

void Rect::moveBy(int dx, int dy) { extend({-dx, -dy, dx, dy}); }

Rect Rect::intersect(const Rect& other) const {
    Rect overlap;
    IntersectRect(&overlap, this, &other);
    return overlap;
}

Rect Rect::join(const Rect& other) const {
    Rect both;
    UnionRect(&both, this, &other);
    return both;
}

Rect Rect::scale(const Point& factor) const {
    return {left * factor.x, top * factor.y, right * factor.x, bottom * factor.y};
}

Color::Color(int red, int green, int blue)
    : value((red & 0xFF) | (green & 0xFF) << 8 | (blue & 0xFF) << 16) {}

// An exact half is rounded up when darkening and down when lightening.
static int scaleChannel(int channel, int percent) {
    if (percent <= 100) return (channel * percent + 50) / 100;
    return channel + ((255 - channel) * (percent - 100) + 49) / 100;
}

Color Color::brightness(int percent) const {
    return {scaleChannel(value & 0xFF, percent), scaleChannel(value >> 8 & 0xFF, percent),
            scaleChannel(value >> 16 & 0xFF, percent)};
}

SysColor::SysColor(int index) : Color(GetSysColor(index)) {}
