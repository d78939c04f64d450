// Views that show one value.
#include <algorithm>

#include "ui/view/iview.h"

IView::~IView() {
    for (IView* twin : twins) twin->twins.erase(std::ranges::find(twin->twins, this));
}

void IView::addTwin(IView* twin) {
    if (twin == this || std::ranges::count(twins, twin)) return;
    twins.push_back(twin);
    twin->twins.push_back(this);
}

void IView::updateTwins() {
    for (unsigned i = 0; i < twins.size(); ++i) twins[i]->update();
}
