#pragma once

#include "base/reference.h"
#include "base/vector.h"

class IWindow;

// For news of the router that may take away the field in which the user is, such as a row of a list. While no
// window has the focus, no key works. So when the keeper goes, it gives the focus to the field that has taken
// the lost one's place, or else to the next.
class FocusKeeper {
public:
    explicit FocusKeeper(IWindow* part); // does nothing unless the focus is in this part of a form
    FocusKeeper(const FocusKeeper&) = delete;
    ~FocusKeeper();

private:
    Reference<IWindow> top; // null when there is nothing to do
    // The fields before the one with the focus, and the windows around it, in the order of Tab.
    vector<Reference<IWindow>> before;
};

bool hasOpenList(IWindow* part); // whether the user has opened the list of a combo box in there
