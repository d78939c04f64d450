#pragma once

#include <functional>

#include "ui/view/validation.h"

// Something that switches views off: a condition that fails, or a section that is closed. The view of an
// optional value, a negation or a list clears its value when it is stored while switched off. The user means
// that only if his own edit has switched the view off. If the router's values had it switched off already,
// its value must be sent back unchanged.
class ViewSwitch : public virtual IBase {
public:
    using WasActive = std::function<bool(IView*)>;

    virtual const ViewList& getSwitchedViews() = 0;
    virtual bool isOn() = 0;
    virtual bool wasOn(const WasActive& wasActive) = 0; // isOn for the record's values, without edits
    virtual bool isClosedByUser() { return false; }     // if so, its views' values are always cleared
};

using ViewSwitches = vector<Reference<ViewSwitch>>;

// All that is switched off now, which some kinds of views don't call inactive.
vector<IView*> findSwitchedOff(const ViewSwitches& switches);
// The active views, and parts of views, that an edit of the user has switched on.
ViewList findSwitchedOnByUser(const ViewSwitches& switches);
ViewList withParts(const ViewList& views); // and the parts of these, and so on
// Calls IView::setRevealed for all of them, and lets those that hold no edit show what they now store.
void revealViews(const ViewList& views, bool areRevealed);

// The inactive views, and parts of views, that the router's values have switched off and not an edit of the
// user. Call this before any view has stored its edit.
ViewList findSwitchedOffAsTold(const ViewSwitches& switches);
