#pragma once

#include "base/reference.h"
#include "ui/objwin/fieldviews.h"
#include "ui/objwin/viewswitch.h"

class IWindow;

// The conditions of one pane. A view that one condition switches on or off may be the trigger of another
// condition, and sends no event when it is switched. So when one condition changes, all are tested again.
class Conditions : public IBase {
public:
    explicit Conditions(IWindow* window); // the pane's window, laid out again when views come or go
    ~Conditions() override;

    ViewCondition* create(bool hide);
    void addSection(ViewSwitch* section) { switches.push_back(section); }
    void retest();     // call after enabling or disabling views by other means, and before a save
    void concealAll(); // call before the views are loaded with what the router holds now
    void clear(); // the pane calls this to break the circle: this object and its conditions hold each other

    // Runs `store`. Meanwhile it suspends the views that are switched off by the router's own values and not
    // by an edit, so that their values are sent back unchanged (see viewswitch.h).
    void spareToldValues(const std::function<void()>& store);
    bool isSparingToldValues() const { return sparing; }

private:
    class Condition;

    bool reveal(); // answers whether there were views to reveal, which may show other values now

    Reference<IWindow> window;
    vector<Reference<Condition>> roots;
    ViewSwitches switches; // the root conditions and the sections
    ViewList revealed;     // those that only an edit of the user has switched on
    bool testing = false, sparing = false;
};
