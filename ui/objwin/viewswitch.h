#pragma once

#include <functional>

#include "ui/view/validation.h"

// What switches views off: a condition that fails, or a section that is closed. An option, a negation or a
// list that is stored while it is switched off clears its value. That is what the user means only where his
// own edit has switched it off: a value that came from the router switched off must go back as it came.
class ViewSwitch : public virtual IBase {
public:
    using WasActive = std::function<bool(IView*)>;

    virtual const ViewList& getSwitchedViews() = 0;
    virtual bool isOn() = 0;
    virtual bool wasOn(const WasActive& wasActive) = 0; // for the record's values, without the user's edits
    virtual bool isClosedByUser() { return false; }     // then its views are cleared, whatever they were
};

using ViewSwitches = vector<Reference<ViewSwitch>>;

// The inactive views, and parts of views, that no edit of the user has switched off. To be asked
// before any view has stored its edit.
ViewList findSwitchedOffAsTold(const ViewSwitches& switches);
