#include "app/dashboard/appletview.h"

#include <cstdlib>

#include "app/dashboard/dashboard.h"
#include "wtk/widget/widgets.h"

void AppletView::setValue(const string& text) {
    value = text;
    invalidate(false);
    const int width = widgets::measureText(this, value).x;
    if (width <= valueWidth) return;
    valueWidth = width;
    relayout();
}

Point AppletView::computeSize(int, int) {
    const Point size = widgets::measureText(this, label);
    return {size.x + valueWidth + 5, size.y + 4};
}

void AppletView::paint(IDC* dc) {
    const Rect area = getClientAreaBounds();
    widgets::fillFace(dc, area);
    widgets::startText(dc, Color(0, 0, 0));
    const Point size = dc->getTextExtent(label);
    const int y = area.top + (area.height() - size.y) / 2;
    dc->textOut(area.left, y, label);
    const Rect box(area.left + size.x, area.top, area.right, area.bottom);
    dc->textOut(box.left + 2, y, value);
    widgets::drawBevel(dc, box, SysColor(COLOR_BTNSHADOW), SysColor(COLOR_BTNHIGHLIGHT));
}

bool AppletView::onLButtonDown(int, const Point& point) {
    pressed = true;
    pressPoint = point;
    return captureCursor();
}

bool AppletView::onLButtonUp(int, const Point&) {
    pressed = false;
    releaseCursor();
    return true;
}

bool AppletView::onMouseMove(int keys, const Point& point) {
    const Point moved = point - pressPoint;
    const bool isDrag = std::abs(moved.x) >= GetSystemMetrics(SM_CXDRAG) / 2 ||
                        std::abs(moved.y) >= GetSystemMetrics(SM_CYDRAG) / 2;
    if (!pressed || !(keys & MK_LBUTTON) || !isDrag) return true;
    pressed = false;
    releaseCursor();
    owner->drag(this, point);
    return true;
}

bool AppletView::onRButtonUp(int, const Point&) {
    owner->showMenu(this, nullptr);
    return true;
}
