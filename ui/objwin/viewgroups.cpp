#include "ui/objwin/viewgroups.h"

#include "base/listeners.h"

namespace {

// Passes the last of several events on.
class Countdown : public EventListener {
public:
    explicit Countdown(EventListener* done) : done(done) {}
    void onEvent(IEvent* event) override {
        if (--awaited == 0) tell(std::exchange(done, nullptr), event);
    }

    int awaited = 0;

private:
    Reference<EventListener> done;
};

} // namespace

IViewGroup* ViewGroups::add(IObject* object, IObjectOwner* ownerOrNull) {
    groups.push_back(groupView(object, ownerOrNull));
    groups.back()->setNew(isNew);
    return groups.back();
}

void ViewGroups::clear() { const Groups leaving = std::move(groups); }

IViewGroup* ViewGroups::find(IObject* object) const {
    for (IViewGroup* group : groups)
        if (group->getObject() == object) return group;
    return nullptr;
}

IView* ViewGroups::findView(const char* name) const {
    for (IViewGroup* group : groups)
        if (IView* view = group->getView(name)) return view;
    return nullptr;
}

// From the last to the first, so that the first has the last word.
bool ViewGroups::validate(string& title, string& text) const {
    const Groups asked = groups;
    bool valid = true;
    for (unsigned i = asked.size(); i-- > 0;) {
        string ownTitle, ownText;
        if (asked[i]->validate(ownTitle, ownText)) continue;
        title = ownTitle;
        text = ownText;
        valid = false;
    }
    return valid;
}

bool ViewGroups::isValidating(EventListener* done) const {
    const Reference<Countdown> countdown = new Countdown(done);
    for (IViewGroup* group : groups) countdown->awaited += group->isValidating(countdown);
    return countdown->awaited > 0;
}

bool ViewGroups::isModified() const {
    return std::any_of(groups.begin(), groups.end(), [](IViewGroup* group) { return group->isModified(); });
}

// A view's listener may close the window, which clears the groups.
void ViewGroups::each(void (IViewGroup::*operation)()) const {
    for (IViewGroup* group : Groups(groups)) (group->*operation)();
}

void ViewGroups::loadOverEdits(EditNumber last) const {
    for (IViewGroup* group : Groups(groups)) group->loadOverEdits(last);
}

void ViewGroups::setNew(bool areNew) {
    isNew = areNew;
    for (IViewGroup* group : groups) group->setNew(isNew);
}
