#include "ui/view/iview.h"

// All that a view of an add-on tells is whether it is modified: its edit counts from when that is first seen.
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
