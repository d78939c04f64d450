#include "wtk/panes/surroundedpane.h"

#include "wtk/window/panes.h"

using namespace panes;

SurroundedPane* createSurroundedPane(int horizontalGap, int verticalGap) {
    return new SurroundedPane(horizontalGap, verticalGap);
}

void* SurroundedPane::cast(unsigned id) {
    if (id == ISurroundedPane::castId) return static_cast<ISurroundedPane*>(this);
    if (id == IFieldTable::castId) return static_cast<IFieldTable*>(this);
    return IWindow::cast(id);
}

void SurroundedPane::setGaps(int horizontal, int vertical) {
    horizontalGap = horizontal;
    verticalGap = vertical;
}

void SurroundedPane::place(Reference<IWindow>& place, IWindow* window) {
    place = window;
    if (window && window->getParent() != this) add(window);
}

// A child at an edge gets its natural thickness, and as much of the edge's length as it can use.
void SurroundedPane::layout() {
    const Reference<IBoundsContext> batch = createBoundsContext();
    Rect free = getClientAreaBounds();
    free.narrow(margins);
    if (top) {
        const Point size = withinLimits(top, {free.width(), 0});
        top->setBounds(batch, {free.corner(), size}, 0);
        free.top += size.y + verticalGap;
    }
    if (bottom) {
        const Point size = withinLimits(bottom, {free.width(), 0});
        bottom->setBounds(batch, {{free.left, free.bottom - size.y}, size}, 0);
        free.bottom -= size.y + verticalGap;
    }
    if (left) {
        const Point size = withinLimits(left, {0, free.height()});
        left->setBounds(batch, {free.corner(), size}, 0);
        free.left += size.x + horizontalGap;
    }
    if (right) {
        const Point size = withinLimits(right, {0, free.height()});
        right->setBounds(batch, {{free.right - size.x, free.top}, size}, 0);
        free.right -= size.x + horizontalGap;
    }
    if (centre) centre->setBounds(batch, {free.corner(), smaller(most(centre), free.size())}, 0);
}

Point SurroundedPane::computeSize(int width, int height) {
    Point sides, ends; // the room of left and right, and of top and bottom, with their gaps
    for (IWindow* window : {left.get(), right.get()}) {
        if (!window) continue;
        const Point size = natural(window);
        sides = {std::max(0, sides.x + size.x + horizontalGap), std::max(sides.y, size.y)};
    }
    for (IWindow* window : {top.get(), bottom.get()}) {
        if (!window) continue;
        const Point size = natural(window);
        ends = {std::max(ends.x, size.x), std::max(0, ends.y + size.y + verticalGap)};
    }
    const Point border(margins.left + margins.right, margins.top + margins.bottom);
    const Point frame = clientAreaToFrame({0, 0});
    Point middle;
    if (centre)
        middle = centre->computeSize(inside(width, frame.x + sides.x + border.x),
                                     inside(height, frame.y + ends.y + border.y));
    middle = larger(middle, {0, sides.y});
    const Point size(std::max(ends.x, sides.x + middle.x), ends.y + middle.y);
    return clientAreaToFrame(size + border);
}

unsigned SurroundedPane::minimumColumnWidth() {
    auto* table = castTo<IFieldTable>(centre);
    return table ? table->minimumColumnWidth() + margins.left : 0;
}

void SurroundedPane::setColumnWidth(unsigned width) {
    if (auto* table = castTo<IFieldTable>(centre))
        table->setColumnWidth(std::max(0, int(width) - margins.left));
}
