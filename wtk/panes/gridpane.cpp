#include "wtk/panes/gridpane.h"

#include "base/check.h"
#include "wtk/window/panes.h"

using namespace panes;

GridPane* createGridPane(int horizontalGap, int verticalGap) {
    return new GridPane(horizontalGap, verticalGap);
}

void GridPane::setColumns(int count) {
    check(count > 0);
    columns = count;
}

int GridPane::countRows() const { return (int(getChildrenCount()) + columns - 1) / columns; }

Point GridPane::computeSize(int width, int height) {
    const int rows = countRows();
    if (!rows) return {};
    const auto offerCell = [](int offer, int count, int gap) {
        return isLimit(offer) ? std::max(0, (offer + gap) / count - gap) : offer;
    };
    const Point offer(offerCell(width, columns, horizontalGap), offerCell(height, rows, verticalGap));
    Point cell;
    for (IWindow* child = getChild(nullptr); child; child = getChild(child))
        cell = larger(cell, child->computeSize(offer.x, offer.y));
    const Point total((cell.x + horizontalGap) * columns - horizontalGap,
                      (cell.y + verticalGap) * rows - verticalGap);
    return larger(total, {offer.x, 0});
}

void GridPane::layout() {
    const int rows = countRows();
    if (!rows) return;
    const Rect area = getClientAreaBounds();
    const Point cell((area.width() - horizontalGap * (columns - 1)) / columns,
                     (area.height() - verticalGap * (rows - 1)) / rows);
    const Reference<IBoundsContext> batch = createBoundsContext();
    int index = 0;
    for (IWindow* child = getChild(nullptr); child; child = getChild(child), ++index) {
        const Point corner(area.left + index % columns * (cell.x + horizontalGap),
                           area.top + index / columns * (cell.y + verticalGap));
        child->setBounds(batch, {corner, smaller(most(child), cell)}, 0);
    }
}
