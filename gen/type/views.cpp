/*
 * Keeps a form's views by slot index, and makes widgetless views for values that are only
 * followed.
 */
#include "gen/type/views.h"

#include "api/message/member.h"
#include "gen/type/slot.h"
#include "ui/objwin/iobjectpane.h"
#include "ui/view/hiddenview.h"

void Views::add(const Slot* slot, IView* view) {
    if (unsigned(slot->index) < views.size()) views[slot->index] = view;
}

IView* Views::find(const Slot* slot) const {
    return unsigned(slot->index) < views.size() ? views[slot->index].get() : nullptr;
}

EditNumber Views::getLastEdit() const {
    // This is also the result when no slot has a view.
    EditNumber last = noEdit;
    for (IView* view : views)
        if (view) last = std::max(last, view->getLastEdit());
    return last;
}

IView* addStoredView(Slot* slot, IObjectPane* pane, void* record) {
    // Without a member type, shownIn isn't called and the view gets null.
    IView* const stored = new HiddenView(slot->getMbr().type ? slot->shownIn(record) : nullptr);
    pane->registerView(nullptr, stored);
    return stored;
}
