#pragma once

#include "platform/types.h"

// Positions, sizes, margins and colours. They don't record which coordinate system they belong to. A Rect's
// right and bottom edges lie outside the Rect. Point, Rect and Color can be passed to the platform's calls as
// they are.

struct Point : POINT {
    Point() : POINT{0, 0} {}
    Point(int x, int y) : POINT{x, y} {}
    Point(const POINT& point) : POINT(point) {}
    explicit Point(long packed); // from a mouse message's lParam: x and y as signed 16-bit halves
    long packed() const;

    bool operator==(const Point& other) const { return x == other.x && y == other.y; }
    Point operator+(const Point& other) const { return {x + other.x, y + other.y}; }
    Point operator-(const Point& other) const { return {x - other.x, y - other.y}; }
};

struct Insets {
    int left = 0, top = 0, right = 0, bottom = 0;
};

struct Rect : RECT {
    Rect() : RECT{0, 0, 0, 0} {}
    Rect(int left, int top, int right, int bottom) : RECT{left, top, right, bottom} {}
    Rect(const Point& corner, const Point& size)
        : RECT{corner.x, corner.y, corner.x + size.x, corner.y + size.y} {}
    Rect(const RECT& rect) : RECT(rect) {}

    int width() const { return right - left; }
    int height() const { return bottom - top; }
    Point corner() const { return {left, top}; }
    Point size() const { return {width(), height()}; }
    bool includes(const Point& point) const;
    bool operator==(const Rect& other) const;

    // Both change this rectangle and return it.
    Rect& extend(const Insets& margins);
    Rect& narrow(const Insets& margins);
    void moveBy(int dx, int dy);

    Rect intersect(const Rect& other) const; // all 0 when they don't overlap
    Rect join(const Rect& other) const;      // the box around both; an empty rectangle is ignored
    Rect scale(const Point& factor) const;
};

struct Color {
    Color() = default;
    explicit Color(COLORREF value) : value(value) {}
    Color(int red, int green, int blue); // the low 8 bits of each

    // Below 100 percent darker, above 100 lighter; 200 gives white.
    Color brightness(int percent) const;
    bool operator==(const Color& other) const = default;

    COLORREF value = 0;
};

// The colour that the desktop's scheme has for an index (COLOR_BTNFACE, ...) at this moment.
struct SysColor : Color {
    explicit SysColor(int index);
};
