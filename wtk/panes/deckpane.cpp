#include "wtk/panes/deckpane.h"

#include "wtk/window/panes.h"

using namespace panes;

DeckPane* createDeckPane() { return new DeckPane; }

void* DeckPane::cast(unsigned id) {
    if (id == castId) return this;
    if (id == IFieldTable::castId) return static_cast<IFieldTable*>(this);
    return IWindow::cast(id);
}

// The old page is hidden before the new page is shown.
void DeckPane::setCurrent(int index) {
    if (index == current) return;
    Reference<IWindow> previous, next;
    int i = 0;
    for (IWindow* child = getChild(nullptr); child; child = getChild(child), ++i) {
        if (i == current) previous = child;
        if (i == index) next = child;
    }
    current = next ? index : -1;
    if (previous) previous->setVisible(false);
    if (!next) return;
    next->setBounds(nullptr, getClientAreaBounds(), 0);
    next->setVisible(true);
}

void DeckPane::layout() {
    const Reference<IBoundsContext> batch = createBoundsContext();
    int i = 0;
    for (IWindow* child = getChild(nullptr); child; child = getChild(child), ++i) {
        child->setBounds(batch, getClientAreaBounds(), 0);
        child->setVisible(i == current);
    }
}

Point DeckPane::computeSize(int width, int height) {
    Point size;
    for (IWindow* child = getChild(nullptr); child; child = getChild(child))
        size = larger(size, child->computeSize(width, height));
    return size;
}

unsigned DeckPane::minimumColumnWidth() {
    unsigned width = 0;
    for (IWindow* child = getChild(nullptr); child; child = getChild(child))
        if (auto* table = castTo<IFieldTable>(child)) width = std::max(width, table->minimumColumnWidth());
    return width;
}

void DeckPane::setColumnWidth(unsigned width) {
    for (IWindow* child = getChild(nullptr); child; child = getChild(child))
        if (auto* table = castTo<IFieldTable>(child)) table->setColumnWidth(width);
}
