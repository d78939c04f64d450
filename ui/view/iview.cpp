#include "ui/view/iview.h"

#include <algorithm>

// A view of an add-on tells only whether it is modified. So its edit gets a number when the modification is
// first noticed here.
EditNumber IView::getLastEdit() {
    if (!isModified()) return noticedEdit = noEdit;
    if (noticedEdit == noEdit) noticedEdit = countEdit();
    return noticedEdit;
}

void IView::loadOverEdits(EditNumber last) {
    if (getLastEdit() > last) return;
    noticedEdit = noEdit;
    load();
}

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

void IView::followTwins() {
    EditNumber last = getLastEdit();
    IView* newest = nullptr;
    for (IView* twin : twins) {
        if (twin->getLastEdit() <= last) continue;
        last = twin->getLastEdit();
        newest = twin;
    }
    if (newest && newest->isValid()) takeEdit(newest);
}
