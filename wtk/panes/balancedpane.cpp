#include "wtk/panes/balancedpane.h"

#include "wtk/window/panes.h"

using namespace panes;

BalancedPane* createBalancedPane(int gap) { return new BalancedPane(gap); }

BalancedPane::Parts BalancedPane::getParts() {
    Parts parts{getChild(nullptr), nullptr, nullptr};
    if (parts.left) parts.middle = getChild(parts.left);
    if (parts.middle) parts.right = getChild(parts.middle);
    return parts;
}

// Without a middle child, a single gap separates the outer children.
Point BalancedPane::measureMiddle(IWindow* middle) {
    return middle ? natural(middle) + Point(2 * gap, 0) : Point(gap, 0);
}

Point BalancedPane::computeSize(int width, int height) {
    const Parts parts = getParts();
    const Point middle = measureMiddle(parts.middle);
    const int half = isLimit(width) ? std::max(0, (width - middle.x) / 2) : width;
    Point side;
    for (IWindow* child : {parts.left, parts.right})
        if (child) side = larger(side, child->computeSize(half, height));
    return {std::min(largest, 2 * side.x + middle.x), std::max(middle.y, side.y)};
}

void BalancedPane::layout() {
    const Parts parts = getParts();
    if (!parts.left) return;
    const Rect area = getClientAreaBounds();
    const int sides = area.width() - measureMiddle(parts.middle).x;
    const int leftSide = (sides + 1) / 2, rightSide = sides / 2; // the left side gets the odd pixel
    const Reference<IBoundsContext> batch = createBoundsContext();
    const auto place = [&](IWindow* child, int x, const Point& size) {
        child->setBounds(batch, {{x, area.top + (area.height() - size.y) / 2}, size}, 0);
    };
    place(parts.left, area.left, parts.left->computeSize(leftSide, area.height()));
    if (parts.right)
        place(parts.right, area.right - rightSide, parts.right->computeSize(rightSide, area.height()));
    if (parts.middle) place(parts.middle, area.left + leftSide + gap, natural(parts.middle));
}
