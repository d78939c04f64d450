#include "wtk/widget/header.h"

#include "base/check.h"
#include "base/listeners.h"
#include "wtk/widget/widgets.h"
#include "wtk/window/events.h"
#include "wtk/window/panes.h"

using namespace panes;

static constexpr int indent = 6; // of the icon, or of the title when there is no icon
static constexpr int iconSize = 16;

Header* createHeader(const string& title) { return new Header(title); }

void* Header::cast(unsigned id) {
    if (id == IFieldTable::castId) return childTable ? static_cast<IFieldTable*>(this) : nullptr;
    return IWindow::cast(id);
}

void Header::setIcon(IIcon* newIcon) {
    icon = newIcon;
    invalidate(false);
}

void Header::setListener(EventListener* newListener) {
    check(!listener);
    listener = newListener;
    setTabStop(listener);
}

void Header::removeListener(EventListener* oldListener) {
    if (listener.get() == oldListener) listener = nullptr;
    setTabStop(listener);
}

unsigned Header::minimumColumnWidth() { return childTable ? childTable->minimumColumnWidth() : 0; }

void Header::setColumnWidth(unsigned width) {
    if (childTable) childTable->setColumnWidth(width);
}

void Header::add(IWindow* window) {
    child = window;
    childTable = castTo<IFieldTable>(window);
    IWindow::add(window);
}

Point Header::getHeadingSize() {
    if (headingSize == Point()) headingSize = widgets::measureText(this, getHeading()) + Point(8, 0);
    return headingSize;
}

void Header::layout() {
    if (!child) return;
    Rect area = getClientAreaBounds();
    area.top += getHeadingSize().y;
    child->setBounds(nullptr, area, 0);
}

Point Header::computeSize(int width, int height) {
    const Point heading = getHeadingSize();
    const int childHeight = inside(height, heading.y);
    if (child && child->isVisible()) {
        const Point size = child->computeSize(width, childHeight);
        if (size.y) {
            const Point whole = smaller({largest, largest}, larger(heading, size + Point(0, heading.y)));
            return {std::max(width, whole.x), whole.y};
        }
    }
    return larger({width, childHeight}, heading + Point(8, 0));
}

// The line runs at half the height of the capitals, behind the icon and the title.
void Header::paint(IDC* dc) {
    const Rect area = getClientAreaBounds();
    widgets::fillFace(dc, area);
    dc->selectFont(getDefaultGUIFont());
    TEXTMETRICA metrics{};
    dc->getTextMetrics(&metrics);
    Rect frame = area;
    frame.top += metrics.tmInternalLeading + (metrics.tmAscent - metrics.tmInternalLeading) / 2 - 1;
    dc->drawEdge(frame, EDGE_ETCHED, BF_TOP);

    Point corner(area.left + indent, area.top);
    if (icon) {
        const Point iconCorner(corner.x, frame.top - 2);
        widgets::fillFace(dc, {{corner.x - 1, frame.top}, {11, 2}});
        if (isEnabled())
            dc->drawSmallIcon(iconCorner, icon);
        else
            dc->drawDisabledIcon(iconCorner.x, iconCorner.y, icon, iconSize);
        corner.x += iconSize;
    }
    if (title.empty()) return;
    dc->setBkMode(OPAQUE);
    dc->setBkColor(SysColor(COLOR_BTNFACE));
    dc->setTextColor(Color(0, 0, 0));
    dc->drawText(corner, getHeading(), area.right - corner.x, true);
    if (hasFocus()) dc->drawFocusRect({corner, dc->getTextExtent(getHeading())});
}

bool Header::isOnHeading(const Point& point) {
    const Rect area = getClientAreaBounds();
    return Rect(area.corner(), {area.width(), getHeadingSize().y}).includes(point);
}

bool Header::onLButtonDown(int, const Point& point) {
    if (!isOnHeading(point)) return false;
    pressed = true;
    captureCursor();
    return true;
}

bool Header::onLButtonUp(int, const Point& point) {
    if (!pressed) return false;
    pressed = false;
    releaseCursor();
    if (isOnHeading(point)) tell(listener, createWidgetEvent(this));
    return true;
}

// The space bar acts here and not in onKeyDown: the listener may move the focus, and the blank would then be
// typed into a field.
bool Header::onChar(char typed, int flags) {
    if (typed == ' ' && !(flags & KEY_REPEATS)) tell(listener, createWidgetEvent(this));
    return typed == ' ';
}

void Header::onFocus() {
    if (hasTabStop())
        invalidate(false);
    else
        IWindow::onFocus();
}
