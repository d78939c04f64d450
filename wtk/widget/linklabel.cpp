#include "wtk/widget/linklabel.h"

#include "base/listeners.h"
#include "wtk/widget/widgets.h"
#include "wtk/window/events.h"

Point LinkLabel::computeSize(int, int) {
    if (measured == Point()) measured = widgets::measureText(this, text);
    return measured;
}

void LinkLabel::paint(IDC* dc) {
    const Rect area = getClientAreaBounds();
    const Color color = pressed ? Color(255, 0, 255) : Color(0, 0, 255);
    widgets::startText(dc, color);
    dc->textOut(area.corner(), text);
    dc->selectPen(createPen(color));
    dc->drawLine(area.left, area.bottom - 1, area.right, area.bottom - 1);
}

ICursor* LinkLabel::getCursor(const Point&) { return getSystemCursor(IDC_HAND); }

bool LinkLabel::onLButtonDown(int, const Point&) {
    pressed = true;
    captureCursor();
    invalidate(false);
    return true;
}

bool LinkLabel::onLButtonUp(int, const Point& point) {
    const bool clicked = pressed && isShown() && isEnabled() && getClientAreaBounds().includes(point);
    pressed = false;
    releaseCursor();
    invalidate(false);
    if (clicked) tell(listener, createWidgetEvent(this));
    return true;
}
