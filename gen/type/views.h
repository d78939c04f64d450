#pragma once

#include "base/reference.h"
#include "base/vector.h"
#include "ui/view/iview.h"

class Slot;

// The views that one type has put into one form, each under the index of its slot. It keeps them alive, and
// can be copied.
class Views {
public:
    explicit Views(unsigned slotCount = 0) : views(slotCount) {}

    // A slot whose index lies outside has no view here, and gets none.
    void add(const Slot* slot, IView* view);
    IView* find(const Slot* slot) const;

    // Null for the slots without a view. A container and its child may have the same.
    const Reference<IView>* begin() const { return views.begin(); }
    const Reference<IView>* end() const { return views.end(); }

private:
    vector<Reference<IView>> views;
};
