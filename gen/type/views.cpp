#include "gen/type/views.h"

#include "gen/type/slot.h"

void Views::add(const Slot* slot, IView* view) {
    if (unsigned(slot->index) < views.size()) views[slot->index] = view;
}

IView* Views::find(const Slot* slot) const {
    return unsigned(slot->index) < views.size() ? views[slot->index].get() : nullptr;
}
