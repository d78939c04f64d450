#include "wtk/panes/flowpane.h"

#include "base/check.h"
#include "wtk/window/panes.h"

using namespace panes;

FlowPane* createFlowPane(int spacing, bool leftAligned) { return new FlowPane(spacing, leftAligned); }

Point FlowPane::sumSizes(int widthOffer, int height) {
    Point total;
    for (IWindow* child = getChild(nullptr); child; child = getChild(child)) {
        if (!child->isVisible()) continue;
        const Point size = child->computeSize(widthOffer, height);
        total = {total.x + size.x + spacing, std::max(total.y, size.y)};
    }
    if (getChild(nullptr))
        total = total + Point(margins.left + margins.right - spacing, margins.top + margins.bottom);
    return {std::min(total.x, largest), total.y};
}

Point FlowPane::computeSize(int width, int height) {
    Point size = sumSizes(isLimit(width) ? 0 : width, height);
    if (isLimit(width) && width > size.x) size.x = std::min(width, sumSizes(largest, height).x);
    return larger(size, {0, 0});
}

void FlowPane::layout() {
    struct Item {
        IWindow* window;
        int width;
    };
    vector<Item> items;
    const Rect area = getClientAreaBounds();
    int spare = area.width() - margins.left - margins.right + spacing;
    for (IWindow* child = getChild(nullptr); child; child = getChild(child)) {
        if (!child->isVisible()) continue;
        items.push_back({child, natural(child).x});
        spare -= items.back().width + spacing;
    }
    if (items.empty()) return;

    const int height = area.height() - margins.top - margins.bottom;
    int x = area.left + margins.left;
    int pool = std::max(0, spare);
    int lastGain = 0;
    if (!leftAligned && pool) {
        const Item& last = items.back();
        lastGain = last.window->computeSize(last.width + pool, height).x - last.width;
        x += pool - lastGain;
        pool = 0;
    }
    const Reference<IBoundsContext> batch = createBoundsContext();
    for (const Item& item : items) {
        if (&item == &items.back() && lastGain > 0) pool = lastGain;
        const Point size = item.window->computeSize(item.width + pool, height);
        pool -= size.x - item.width;
        check(pool >= 0); // a child took more than it was offered
        item.window->setBounds(batch, {{x, area.top + (area.height() - size.y) / 2}, size}, 0);
        x += size.x + spacing;
    }
}
