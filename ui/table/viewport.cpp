#include "ui/table/viewport.h"

static int inWholeLines(int height) { return std::max(0, height) / lineHeight * lineHeight; }

static int getThickness(ScrollBar* bar) { return bar->orient(bar->computeSize(0, 0)).x; }

// Answers whether the bar has come or gone.
static bool setRange(ScrollBar* bar, int range, int page) {
    const bool wasVisible = bar->isVisible();
    if (page <= 0 || range <= page) range = page = 0;
    if (page != bar->getPage() || range != bar->getMaximum() + 1) {
        bar->setRange(0, range - 1, page, true);
        bar->setValue(bar->getValue()); // setRange doesn't clamp the value to the new range
    }
    return bar->isVisible() != wasVisible;
}

Viewport::Viewport(RowOrder& rows, ColumnLayout& columns) : rows(rows), columns(columns) {
    for (ScrollBar* bar : {vertical, horizontal}) bar->setRange(0, 0, 0, true);
}

void Viewport::setSize(const Point& newSize, int newFilterHeight) {
    size = newSize;
    filterHeight = newFilterHeight;
}

void Viewport::arrange() {
    if (fitsWithoutBars()) // each bar may be needed only because the other takes room
        for (ScrollBar* bar : {vertical, horizontal}) setRange(bar, 0, 0);
    // A bar that comes or goes changes the room for the other bar, and for the pairs of the detail mode.
    constexpr int mostRounds = 4;
    for (int round = 0; round < mostRounds && setRanges(); ++round) {
    }
    placeBars();

    if (getPageHeight() == 0) return;
    if (autoScroll && wasAtEnd && !isEndInView()) scrollTo(getLastScrollTop());
    wasAtEnd = isEndInView();
}

bool Viewport::fitsWithoutBars() const {
    const Point room = size - Point(2, getHeaderBottom() + 2);
    return columns.getLeft(columns.size()) <= room.x && rows.getTotalHeight() <= inWholeLines(room.y);
}

bool Viewport::setRanges() {
    const int width = getContentRect().width();
    if (columns.isDetailMode() && columns.fitPairs(width)) {
        rows.measureAgain();
        rows.settle();
    }
    const bool hasToggled = setRange(horizontal, columns.getScrollRange(width), width);
    return setRange(vertical, rows.getTotalHeight(), getPageHeight()) || hasToggled;
}

// When both bars are shown they overlap by one pixel.
void Viewport::placeBars() {
    Point upright = vertical->computeSize(0, size.y - getHeaderBottom());
    Point lying = horizontal->computeSize(size.x, 0);
    if (horizontal->isVisible()) upright.y -= lying.y - 1;
    if (vertical->isVisible()) lying.x -= upright.x - 1;
    vertical->setBounds(nullptr, {{size.x - upright.x, getHeaderBottom()}, upright}, 0);
    horizontal->setBounds(nullptr, {{0, size.y - lying.y}, lying}, 0);
}

bool Viewport::isEndInView() const {
    return getScrollTop() + getContentRect().height() - headerHeight >= rows.getTotalHeight();
}

// Areas

Rect Viewport::getContentRect() const {
    Rect content(1, filterHeight + 1, size.x - 1, size.y - 1);
    if (vertical->isVisible()) content.right -= getThickness(vertical) - 1;
    if (horizontal->isVisible()) content.bottom -= getThickness(horizontal);
    return content;
}

Rect Viewport::getCornerRect() const {
    return {size.x - getThickness(vertical), filterHeight, size.x, getHeaderBottom() + 1};
}

int Viewport::getPageHeight() const { return inWholeLines(getContentRect().height() - headerHeight); }

// Rows

int Viewport::getRowAt(const Point& point) const {
    if (point.y < getHeaderBottom()) return noRow;
    const int offset = point.y - getHeaderBottom() + getScrollTop();
    const int row = rows.findAt(offset);
    return row < rows.size() && offset >= rows[row].top + rows[row].band ? row : noRow;
}

int Viewport::getGapAt(const Point& point) const {
    constexpr int halfLine = 8;
    return rows.findAt(point.y + halfLine - getHeaderBottom() + getScrollTop());
}

Rect Viewport::getRowRect(int row) const {
    if (row < 0 || row >= rows.size() || rows[row].bottom() <= getScrollTop()) return {};
    const Rect content = getContentRect();
    const int top = rows[row].top + rows[row].band - getScrollTop() + getHeaderBottom();
    return top < content.bottom ? Rect({0, top}, {content.width(), rows[row].height}) : Rect();
}

Rect Viewport::getFocusRect(int row) const {
    Rect frame = getRowRect(row);
    if (frame.height() == 0) return frame;
    if (getScrollRange() == 0) return frame.narrow({1, 0, 0, 0});
    return {-getScrollLeft(), frame.top, getScrollRange() - 1 - getScrollLeft(), frame.bottom};
}

Rect Viewport::getGapRect(int gap) const {
    constexpr int reach = 3;
    const bool isEnd = gap == rows.size();
    const Rect beside = getRowRect(isEnd ? gap - 1 : gap);
    if (beside.height() == 0) return beside;
    const int y = isEnd ? beside.bottom : beside.top;
    return {beside.left + 1, y - reach, beside.right, y + reach};
}

// Columns

int Viewport::getHeaderColumnAt(const Point& point) const {
    return isInHeader(point) ? getColumnAt(point.x) : noColumn;
}

int Viewport::getResizeColumnAt(const Point& point) const {
    const bool isNear = isInHeader(point) && getContentRect().includes(point);
    return isNear ? columns.findEdgeAt(point.x + getScrollLeft()) : noColumn;
}

// Scrolling

static bool moveThumb(ScrollBar* bar, int value) {
    const int old = bar->getValue();
    bar->setValue(value);
    return bar->getValue() != old;
}

bool Viewport::scrollTo(int top) {
    if (!moveThumb(vertical, top)) return false;
    wasAtEnd = isEndInView();
    return true;
}

bool Viewport::scrollVertically(int code, int thumb) {
    switch (code) {
    case ScrollEvent::lineBack:
        return scrollBy(-lineHeight);
    case ScrollEvent::lineForward:
        return scrollBy(lineHeight);
    case ScrollEvent::pageBack:
        return scrollBy(-getPageHeight());
    case ScrollEvent::pageForward:
        return scrollBy(getPageHeight());
    case ScrollEvent::toStart:
        return scrollTo(0);
    case ScrollEvent::toEnd:
        return scrollTo(getLastScrollTop());
    }
    // Dragging the thumb scrolls by whole lines. Bands and the wheel leave odd offsets, so at either end the
    // view goes to the exact position.
    if (thumb <= 0 || thumb >= getLastScrollTop()) return scrollTo(thumb);
    return scrollBy((thumb - getScrollTop()) / lineHeight * lineHeight);
}

// A line step goes to the next column edge, or to the edge after that if the next is very near. A page step
// goes by as many columns as fit.
bool Viewport::scrollHorizontally(int code, int thumb) {
    const int page = getContentRect().width();
    switch (code) {
    case ScrollEvent::lineBack:
        return moveThumb(horizontal, findColumnStop(-1, lineHeight + 1, 0));
    case ScrollEvent::lineForward:
        return moveThumb(horizontal, findColumnStop(1, lineHeight + 1, 0));
    case ScrollEvent::pageBack:
        return moveThumb(horizontal, findColumnStop(-1, 1, page));
    case ScrollEvent::pageForward:
        return moveThumb(horizontal, findColumnStop(1, 1, page));
    case ScrollEvent::toStart:
        return moveThumb(horizontal, 0);
    case ScrollEvent::toEnd:
        return moveThumb(horizontal, horizontal->getMaximum());
    }
    return moveThumb(horizontal, thumb);
}

// The scroll position of a column edge in that direction: the nearest edge at least `least` pixels away, or
// the furthest edge within `most` pixels if that is further.
int Viewport::findColumnStop(int direction, int least, int most) const {
    int way = 0;
    for (int index = direction > 0 ? 0 : columns.size(); index >= 0 && index <= columns.size();
         index += direction) {
        const int distance = getColumnLeft(index) * direction;
        if (way >= least && distance > most) break;
        way = std::max(way, distance);
    }
    return getScrollLeft() + way * direction;
}

bool Viewport::turnWheel(int delta) {
    constexpr int deltaPerPixel = 8;
    wheelRemainder += delta;
    const int pixels = wheelRemainder / deltaPerPixel;
    wheelRemainder %= deltaPerPixel;
    return scrollBy(-pixels);
}

bool Viewport::ensureRowVisible(int row) {
    if (row < 0 || row >= rows.size()) return false;
    if (rows[row].top < getScrollTop()) return scrollTo(rows[row].top);
    const int least = rows[row].bottom() + 1 - getPageHeight(); // with its grid line
    return least > getScrollTop() && scrollTo(least);
}
