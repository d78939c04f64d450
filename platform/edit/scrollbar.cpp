/*
 * Works out where the parts of the scroll bar lie, which part a point hits and how they are
 * painted. Everything follows from the bar's place and its first, page and total, which the owner
 * sets beforehand. Painting and hit tests share thumbPlace, and firstAt reverses it to turn a
 * dragged thumb into a line.
 */
#include "platform/edit/scrollbar.h"

#include <algorithm>

#include "platform/drawing.h"

// The greatest first line. 0 means that all lines fit, and callers test for that before dividing
// by it.
static int last(const EditScrollBar& bar) { return std::max(0, bar.total - bar.page); }

RECT EditScrollBar::thumbPlace() const {
    const int top = place.top + width - 1, run = std::max<int>(0, place.bottom - width + 1 - top);
    // A run of 200 with 10 of 40 lines visible gives 50. With 1000 lines it would be 2, so 12 is
    // the minimum, but not beyond the run.
    const int length = last(*this) ? std::min(run, std::max(12, run * page / total)) : run;
    // With that length of 50, first 15 of at most 30 lies halfway along the free 150, at 75.
    const int offset = last(*this) ? (run - length) * first / last(*this) : 0;
    return {place.left, top + offset, place.right, top + offset + length};
}

int EditScrollBar::firstAt(int thumbTop) const {
    const RECT now = thumbPlace();
    const int top = place.top + width - 1;
    const int room = place.bottom - width + 1 - top - (now.bottom - now.top);
    // The thumb fills the run, so there is nothing to divide by.
    if (room <= 0) return 0;
    // Adding half the room rounds to the nearest line: 78 of 150 with 30 lines is 15.6 and gives
    // 16.
    return std::clamp(((thumbTop - top) * last(*this) + room / 2) / room, 0, last(*this));
}

EditScrollBar::Part EditScrollBar::partAt(POINT point) const {
    // The right and bottom edges are outside, so an empty place, as in a control without a bar,
    // contains no point.
    if (point.x < place.left || point.x >= place.right || point.y < place.top || point.y >= place.bottom)
        return none;
    // The buttons are tested first because the thumb's run overlaps each of them by one pixel.
    if (point.y < place.top + width) return lineUp;
    if (point.y >= place.bottom - width) return lineDown;
    const RECT middle = thumbPlace();
    return point.y < middle.top ? pageUp : point.y >= middle.bottom ? pageDown : thumb;
}

static void paintButton(HDC context, const RECT& area, bool isPressed) {
    FillRect(context, &area, COLOR_BTNFACE + 1);
    FrameRect(context, &area, COLOR_BTNSHADOW + 1);
    if (isPressed) return;
    const RECT top{area.left + 1, area.top + 1, area.right - 2, area.top + 2};
    const RECT left{area.left + 1, area.top + 1, area.left + 2, area.bottom - 2};
    for (const RECT& line : {top, left}) FillRect(context, &line, COLOR_BTNHIGHLIGHT + 1);
}

static void paintArrow(HDC context, const RECT& area, bool up, int color) {
    for (int row = 0; row < 4; ++row) {
        // The rows are 1, 3, 5 and 7 pixels wide for the up arrow, and the reverse for down.
        const int middle = (area.left + area.right) / 2, half = up ? row : 3 - row, y = area.top + 6 + row;
        const RECT line{middle - half, y, middle + half + 1, y + 1};
        FillRect(context, &line, static_cast<HBRUSH>(color + 1));
    }
}

void EditScrollBar::paint(HDC context) const {
    FillRect(context, &place, COLOR_3DLIGHT + 1);
    FrameRect(context, &place, COLOR_BTNSHADOW + 1);
    const int color = last(*this) ? COLOR_BTNTEXT : COLOR_BTNSHADOW;
    const RECT up{place.left, place.top, place.right, place.top + width};
    const RECT down{place.left, place.bottom - width, place.right, place.bottom};
    paintButton(context, up, pressed == lineUp);
    paintButton(context, down, pressed == lineDown);
    paintArrow(context, up, true, color);
    paintArrow(context, down, false, color);
    const RECT middle = thumbPlace();
    if (last(*this)) paintButton(context, middle, pressed == thumb);
}
