#include "wtk/widget/separator.h"

#include "wtk/widget/widgets.h"

static constexpr int thickness = 4;

Separator* createSeparator(bool vertical) { return new Separator(vertical); }

Point Separator::computeSize(int width, int height) {
    return vertical ? Point(thickness, std::max(0, height)) : Point(std::max(0, width), thickness);
}

void Separator::paint(IDC* dc) {
    Rect area = getClientAreaBounds();
    widgets::fillFace(dc, area);
    area.narrow({1, 1, 1, 1});
    const Point end = vertical ? Point(area.left, area.bottom) : Point(area.right, area.top);
    const Point next = vertical ? Point(1, 0) : Point(0, 1);
    const SysColor face(COLOR_BTNFACE);
    dc->selectPen(createPen(face.brightness(110)));
    dc->drawLine(area.corner(), end);
    dc->selectPen(createPen(face.brightness(92)));
    dc->drawLine(area.corner() + next, end + next);
}
