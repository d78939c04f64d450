#pragma once

#include "platform/desktop.h"

// The vertical scroll bar of the edit control, with the look of the toolkit's scroll bars.
struct EditScrollBar {
    enum Part { none, lineUp, lineDown, pageUp, pageDown, thumb };
    static constexpr int width = 17;

    RECT place{};
    int first = 0, page = 1, total = 1; // in lines
    Part pressed = none;

    Part partAt(POINT point) const;
    int firstAt(int thumbTop) const; // the first visible line when the thumb's top is moved there
    RECT thumbPlace() const;
    void paint(HDC context) const;
};
