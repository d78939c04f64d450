#include "ui/objwin/viewswitch.h"

#include "base/contains.h"

static void addParts(vector<IView*>& views) {
    for (unsigned i = 0; i < views.size(); ++i) views[i]->collectParts(views);
}

// The views of the switches that pass the test, with all their parts.
static vector<IView*> collectViews(const ViewSwitches& switches,
                                   const std::function<bool(ViewSwitch*)>& test) {
    vector<IView*> views;
    for (ViewSwitch* each : switches) {
        if (!test(each)) continue;
        for (IView* view : each->getSwitchedViews()) views.push_back(view);
    }
    addParts(views);
    return views;
}

vector<IView*> findSwitchedOff(const ViewSwitches& switches) {
    return collectViews(switches, [](ViewSwitch* each) { return !each->isOn(); });
}

namespace {

// Compares what is switched off now with what the router's values alone would switch off.
struct Comparison {
    explicit Comparison(const ViewSwitches& switches);

    const vector<IView*> off;
    vector<IView*> offAsTold;
    const ViewSwitch::WasActive wasActive = [this](IView* view) {
        const bool wasOff = contains(offAsTold, view);
        return wasOff == contains(off, view) ? view->isActive() : !wasOff;
    };
};

Comparison::Comparison(const ViewSwitches& switches) : off(findSwitchedOff(switches)), offAsTold(off) {
    // A switched view may be the trigger of another switch, so this repeats until the result is stable. The
    // limit stops switches that control each other in a circle.
    for (unsigned round = 0; round < switches.size(); ++round) {
        const auto next = collectViews(switches, [&](ViewSwitch* each) { return !each->wasOn(wasActive); });
        if (std::ranges::equal(next, offAsTold)) break;
        offAsTold = next;
    }
}

} // namespace

ViewList findSwitchedOffAsTold(const ViewSwitches& switches) {
    const Comparison views(switches);
    const vector<IView*> offByUser = collectViews(switches, [&](ViewSwitch* each) {
        return !each->isOn() && (each->isClosedByUser() || each->wasOn(views.wasActive));
    });
    ViewList found;
    for (IView* view : views.off)
        if (!view->isActive() && !contains(offByUser, view)) found.push_back(view);
    return found;
}

ViewList findSwitchedOnByUser(const ViewSwitches& switches) {
    const Comparison views(switches);
    ViewList found;
    for (IView* view : views.offAsTold)
        if (view->isActive() && !contains(views.off, view) && !contains(found, view)) found.push_back(view);
    return found;
}

ViewList withParts(const ViewList& views) {
    vector<IView*> all;
    for (IView* view : views) all.push_back(view);
    addParts(all);
    ViewList kept;
    for (IView* view : all) kept.push_back(view);
    return kept;
}

void revealViews(const ViewList& views, bool areRevealed) {
    for (IView* view : views) view->setRevealed(areRevealed);
    for (IView* view : ViewList(views)) view->update();
}
