/*
 * Ties the screen model to a window: it derives the grid's size from the window's pixels, turns
 * changed cells into invalidated pixels and keeps the scroll bar in step with the history. Bytes
 * enter through feed, and the screen calls back to onScreenChange when lines scrolled. The scroll
 * bar's value is the one record of the line shown at the top, so scrolling and painting both start
 * from it. The cell size must be measured before pixels are divided into rows and columns, which
 * is why layout stops if that fails.
 */
#include "ui/terminal/view.h"

#include <algorithm>

#include "base/listeners.h"
#include "platform/desktop.h"
#include "wtk/window/events.h"
#include "wtk/window/idc.h"

static constexpr int usualColumns = 80, usualRows = 24;
static constexpr int smallestSide = 64;

TerminalView* createTerminalView() { return new TerminalView; }

TerminalView::TerminalView() {
    setTabStop(true);
    screen->setChangeListener(bindMember(this, &TerminalView::onScreenChange));
    scrollBar->addListener(bindMember(this, &TerminalView::onScroll));
    add(scrollBar);
}

void TerminalView::realize(IWindow* parent) {
    createLightweight(parent);
    scrollBar->setRange(0, 0, 0, false);
}

// The changed cells are only invalidated, so that the message loop paints several quick feeds at once.
void TerminalView::feed(const string& bytes) {
    // Listeners run inside this call, so the view holds on to itself until it has finished with
    // its members.
    const Reference<IWindow> kept = this;
    Rect changed = screen->feed(bytes);
    if (!isRealized() || changed == Rect()) return;
    if (!(start == end)) { // a selection is also painted outside the changed cells
        invalidate(false);
        return;
    }
    // The screen counts rows from getEnd(), the window from the bar's value. With 100 history
    // lines and the bar at 97, screen row 0 is painted in window row 3.
    changed.moveBy(0, getEnd() - scrollBar->getValue());
    const Rect area = getTextArea();
    changed = changed.scale(cell);
    changed.moveBy(area.left, area.top);
    invalidate(changed.intersect(area), false);
}

// Layout

IFont* TerminalView::getFont(int style) {
    static auto* const fonts =
        new Reference<IFont>[3]; // by style; for all terminals, to the end of the process
    Reference<IFont>& font = fonts[style];
    if (font) return font;
    // There is no underlined font: that style, like a bold font that can't be made, falls back to
    // the normal one. The recursion ends there, because normal falls back to the system's fixed
    // font.
    if (style != CellAttr::underline) font = createFont(12, style == CellAttr::bold, false, true, 0);
    if (!font) font = style == CellAttr::normal ? getAnsiFixedFont() : getFont(CellAttr::normal);
    return font;
}

bool TerminalView::measureCell() {
    const Reference<IDC> dc = createWindowDC(this);
    TEXTMETRICA metrics;
    if (!dc || !dc->selectFont(getFont(CellAttr::normal)) || !dc->getTextMetrics(&metrics)) return false;
    // At least 1 each way, because the cell size is used as a divisor.
    cell = {std::max(metrics.tmAveCharWidth, 1), std::max(metrics.tmHeight, 1)};
    return true;
}

Rect TerminalView::getTextArea() {
    Rect area = getClientAreaBounds();
    area.right = std::max(area.left, area.right - scrollBar->getBounds().width());
    return area;
}

void TerminalView::layout() {
    const Rect area = getClientAreaBounds();
    if (area.size() == Point()) return;
    const int barWidth = scrollBar->computeSize(0, area.height()).x;
    scrollBar->setBounds(nullptr, {area.right - barWidth, area.top, area.right, area.bottom}, 0);
    if (!measureCell()) return;
    const Point text = getTextArea().size();
    // Division drops an incomplete cell: 650 pixels at 8 per column give 81 columns.
    screen->setRows(text.y / cell.y);
    screen->setColumns(text.x / cell.x);
    followText();
    invalidate(false);
    const Reference<IWindow> kept = this;
    tell(sizeListener, createEvent());
    updateScrollRange();
    showEnd();
}

Point TerminalView::computeSize(int width, int height) {
    measureCell();
    if (width == preferredSize)
        width = scrollBar->computeSize(0, height).x + usualColumns * cell.x + GetSystemMetrics(SM_CXVSCROLL);
    if (height == preferredSize) height = usualRows * cell.y;
    return {std::max(width, smallestSide), std::max(height, smallestSide)};
}

// Scrolling

void TerminalView::updateScrollRange() {
    const int page = getEnd() ? getRows() : 0;
    // With 100 history lines and 24 rows the range is 0 to 123 with a page of 24, so the highest
    // position is 123 - 24 + 1 = 100, which is getEnd().
    scrollBar->setRange(0, page ? getEnd() + page - 1 : 0, page, false);
}

void TerminalView::showEnd() {
    if (scrollBar->getValue() == getEnd()) return;
    scrollBar->setValue(getEnd());
    invalidate(false);
}

// While the view is paused, it stays on the same text even though the oldest lines are being discarded.
void TerminalView::onScreenChange(IEvent*) {
    const int moved = followText();
    updateScrollRange();
    if (!paused) return showEnd();
    scrollBar->setValue(scrollBar->getValue() - moved);
    invalidate(false); // the lines may have left the history, or belong to the other buffer
}

void TerminalView::scrollBy(int lines) {
    const int first = scrollBar->getValue();
    const int distance = std::clamp(lines, -first, getEnd() - first);
    if (!distance) return;
    scrollBar->setValue(first + distance);
    if (std::abs(distance) < getRows() / 2)
        vScroll(-distance * cell.y, getTextArea(), SW_INVALIDATE);
    else
        invalidate(false);
    update();
}

void TerminalView::onScroll(ScrollEvent* event) {
    const int code = event->getCode();
    // Dragging the thumb stops the following and letting go resumes it. The view then stays where
    // it was dropped until output scrolls again.
    if (code == ScrollEvent::thumbMoved || code == ScrollEvent::thumbReleased)
        paused = code == ScrollEvent::thumbMoved;
    scrollBy(scrollBar->getTarget(event) - scrollBar->getValue());
}

bool TerminalView::onMouseWheel(int, const Point&, int distance) {
    // Small movements add up: with a WHEEL_DELTA of 120, three steps of 50 scroll one line and
    // leave 30. A positive distance goes back into the history, hence the minus sign below.
    wheelRest += distance;
    const int lines = wheelRest / WHEEL_DELTA;
    wheelRest -= lines * WHEEL_DELTA;
    scrollBy(-lines);
    return true;
}
