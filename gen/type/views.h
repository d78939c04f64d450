#pragma once

#include "base/reference.h"
#include "base/vector.h"
#include "ui/view/iview.h"

class IObjectPane;
class Slot;

// The views that one type has put into one form, each under the index of its slot. A Views keeps the views
// alive, and can be copied.
class Views {
public:
    explicit Views(unsigned slotCount = 0) : views(slotCount) {}

    // For a slot whose index is out of range, add does nothing and find returns null.
    void add(const Slot* slot, IView* view);
    IView* find(const Slot* slot) const;
    EditNumber getLastEdit() const; // the newest in any of them

    // The entries of slots without a view are null. A container and its child may share one view.
    const Reference<IView>* begin() const { return views.begin(); }
    const Reference<IView>* end() const { return views.end(); }

private:
    vector<Reference<IView>> views;
};

// For what follows a slot's value: a view of the value in the record, without widgets, which this adds to the
// pane.
IView* addStoredView(Slot* slot, IObjectPane* pane, void* record);
