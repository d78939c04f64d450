#include "wtk/widget/meter.h"

#include "wtk/widget/widgets.h"

static constexpr int cellHeight = 3; // two rows of light and a line
static const Color dark(49, 109, 25), lit(66, 223, 66), line(49, 81, 25);

Meter* createMeter() { return new Meter; }

void Meter::setLevel(unsigned percent) {
    if (percent == level) return;
    level = percent;
    invalidate(false);
}

void Meter::paint(IDC* dc) {
    Rect area = getClientAreaBounds();
    const SysColor face(COLOR_BTNFACE);
    widgets::drawBevel(dc, area, face.brightness(92), face.brightness(110));
    area.narrow({1, 1, 1, 1});
    dc->fillRect(area, createSolidBrush(dark));

    const int cells = area.height() / cellHeight;
    int litCells = cells * int(std::min(level, 100u)) / 100;
    if (level && !litCells) litCells = std::min(1, cells); // any level above 0 lights at least one cell
    Rect light = area;
    light.top += cellHeight * (cells - litCells);
    dc->fillRect(light, createSolidBrush(lit));
    dc->selectPen(createPen(line));
    for (int y = area.top; y < area.bottom; y += cellHeight) dc->drawLine(area.left, y, area.right, y);
}

IWindow* Meter::getTooltipWindow(const Point&) { return widgets::createTooltipFor(tooltip); }
