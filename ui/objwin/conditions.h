#pragma once

#include "base/reference.h"
#include "ui/objwin/fieldviews.h"
#include "ui/objwin/viewswitch.h"

class IWindow;

// The conditions of one pane. A view that one of them switches may be the trigger of another, and says
// nothing of that: so when one changes, all are tested again.
class Conditions : public IBase {
public:
    explicit Conditions(IWindow* window); // that of the pane, which is laid out again when views come or go
    ~Conditions() override;

    ViewCondition* create(bool hide);
    void addSection(ViewSwitch* section) { switches.push_back(section); }
    void retest(); // for whoever else enables or disables views
    void clear();  // before the pane lets it go: it holds the conditions, and they hold it

    // While `store` runs, the views that the router's own values have switched off are suspended.
    void spareToldValues(const std::function<void()>& store);
    bool isSparingToldValues() const { return sparing; }

private:
    class Condition;

    Reference<IWindow> window;
    vector<Reference<Condition>> roots;
    ViewSwitches switches; // the roots again, and the sections
    bool testing = false, sparing = false;
};
