#include "ui/objwin/viewswitch.h"

#include "base/contains.h"

// The views of the switches that pass the test, with all their parts.
static vector<IView*> collectViews(const ViewSwitches& switches,
                                   const std::function<bool(ViewSwitch*)>& test) {
    vector<IView*> views;
    for (ViewSwitch* each : switches) {
        if (!test(each)) continue;
        for (IView* view : each->getSwitchedViews()) views.push_back(view);
    }
    for (unsigned i = 0; i < views.size(); ++i) views[i]->collectParts(views);
    return views;
}

ViewList findSwitchedOffAsTold(const ViewSwitches& switches) {
    const vector<IView*> off = collectViews(switches, [](ViewSwitch* each) { return !each->isOn(); });
    vector<IView*> offAsTold = off;
    const ViewSwitch::WasActive wasActive = [&](IView* view) {
        const bool wasOff = contains(offAsTold, view);
        return wasOff == contains(off, view) ? view->isActive() : !wasOff;
    };
    // A switched view may be the trigger of another switch, so the answer is sought in rounds. The bound ends
    // switches that govern each other in a circle.
    for (unsigned round = 0; round < switches.size(); ++round) {
        const auto next = collectViews(switches, [&](ViewSwitch* each) { return !each->wasOn(wasActive); });
        if (std::ranges::equal(next, offAsTold)) break;
        offAsTold = next;
    }

    const vector<IView*> offByUser = collectViews(switches, [&](ViewSwitch* each) {
        return !each->isOn() && (each->isClosedByUser() || each->wasOn(wasActive));
    });
    ViewList found;
    for (IView* view : off)
        if (!view->isActive() && !contains(offByUser, view)) found.push_back(view);
    return found;
}
