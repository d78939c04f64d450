#include "gen/slots/layout/toggle.h"

#include "gen/type/views.h"
#include "ui/objwin/objectpanewindow.h"
#include "ui/view/hiddenview.h"
#include "wtk/persist/settingsrecord.h"
#include "wtk/persist/settingsregistry.h"

namespace {

// Each state has a button, and only the button of the next state is shown.
class ToggleView : public HiddenView, public IPersistent {
public:
    ToggleView(const string& key, ObjectPaneWindow* window)
        : HiddenView(&current), key(key), window(window) {}

    void addState(const string& text, int id) {
        buttons.push_back(window->addButton(bindCounted(this, &ToggleView::onClick), text, id));
    }
    void showNextButton() {
        for (unsigned i = 0; i < buttons.size(); ++i) window->setButtonVisible(buttons[i], i == next());
    }

    using HiddenView::load;
    void load(IMessage* record) override {
        const string* saved = record->get(key);
        if (!saved) return;
        const unsigned state = unpackNumber(*saved);
        turnTo(state < buttons.size() ? state : 0);
    }
    void save(IMessage* record, unsigned) override { record->set(key, packData(current)); }

private:
    unsigned next() const { return (current + 1) % buttons.size(); }
    void onClick(IEvent*) { turnTo(next()); }
    void turnTo(unsigned state) {
        current = state;
        showNextButton();
        HiddenView::load();
    }

    const string key;
    ObjectPaneWindow* const window; // outlives the view, which its pane and buttons keep
    vector<int> buttons;
    unsigned current = 0;
};

} // namespace

SToggle& stoggle(const char* name) { return declareSlot<SToggle>(name); }

SToggle& SToggle::add(const char* stateName) {
    states.push_back(stateName);
    return *this;
}

void SToggle::addView(IObjectPane* pane, void*, bool, Views& views) {
    auto* window = castTo<ObjectPaneWindow>(pane);
    if (!window) return; // see checkForm
    const Reference<ToggleView> view = new ToggleView(label(), window);
    for (unsigned i = 0; i < states.size(); ++i)
        view->addState(states[i], firstButtonId ? int(firstButtonId + i) : 0);
    view->showNextButton();
    views.add(this, view);
    window->addView(name, view, "");
    window->addPersistent(view);
}
