/*
 * Passes the calls for one object on to its views, in the order in which they were added. Events
 * of the owner lead to update, which leaves the user's entries alone. A failed validate leaves a
 * Validation behind, which isValidating asks about running checks until the next validate, a
 * cancellation or the group's end drops it. Loading, storing and updating go through forEachView,
 * which holds the group meanwhile.
 */
#include <cstring>

#include "api/object/iobject.h"
#include "base/ienum.h"
#include "ui/view/iviewgroup.h"
#include "ui/view/validation.h"

namespace {

class GroupView : public IViewGroup {
public:
    GroupView(IObject* object, IObjectOwner* owner)
        : object(object), owner(owner), ownerListener(bindMember(this, &GroupView::onOwnerEvent)) {
        if (owner) owner->addListener(object, ownerListener);
    }
    ~GroupView() override {
        // The listener is bound to this group, so it must leave the owner before the group is
        // gone.
        if (owner) owner->removeListener(object, ownerListener);
        dropValidation();
    }

    void add(const char* name, IView* view) override {
        names.push_back(name);
        views.push_back(view);
        if (isNew) view->setNew(true);
    }
    IView* getView(const char* name) override {
        // A null name finds nothing, even if views were added without a name.
        for (unsigned i = 0; name && i < names.size(); ++i)
            if (names[i] && !std::strcmp(names[i], name)) return views[i];
        return nullptr;
    }
    IObject* getObject() override { return object; }

    bool validate(string& title, string& text) override {
        dropValidation();
        // While the object holds only defaults, the user doesn't answer for the fields that he hasn't edited.
        const ViewList judged = isTold(owner) ? views : findModified();
        const Reference<IView> invalid = findInvalid(judged);
        if (!invalid) return true;
        validation = new Validation(judged);
        invalid->reportError(title, text);
        return false;
    }
    bool isValidating(EventListener* done) override { return validation && validation->waitFor(done); }
    void cancelValidation() override {
        if (!validation || !validation->isRunning()) return;
        dropValidation();
        forEachView([](IView* view) { view->cancelValidation(); });
    }

    bool isModified() override {
        return std::any_of(views.begin(), views.end(),
                           [](IView* view) { return !view->isSuspended() && view->isModified(); });
    }
    void load() override {
        forEachView([](IView* view) { view->load(); });
    }
    void store() override { storeBy(&IView::store); }
    void storeTentatively() override { storeBy(&IView::storeTentatively); }
    void update() override {
        forEachView([](IView* view) { view->update(); });
    }

    void setNew(bool newObject) override {
        isNew = newObject;
        for (IView* view : views) view->setNew(isNew);
    }

    EditNumber getLastEdit() override { return getLastEditOf(views); }
    void loadOverEdits(EditNumber last) override {
        forEachView([last](IView* view) { view->loadOverEdits(last); });
    }

private:
    // The listeners of a view may close the form.
    template<class Operation> void forEachView(Operation operation) {
        const Reference<IViewGroup> kept = getCount() > 0 ? this : nullptr;
        // The size is read anew at each step, so a view added by an operation is visited too; an
        // iterator might not survive that growth.
        for (unsigned i = 0; i < views.size(); ++i) operation(views[i]);
    }

    void storeBy(void (IView::*write)()) {
        forEachView([=, this](IView* view) {
            if (view->isSuspended()) return view->load();
            // Asked before writing, as a store may leave the view unmodified. If twins both show 5
            // and the user types 7 in the first, its store writes 7 and the update loads 7 into
            // the second, whose own store then can't bring back the 5.
            const bool isNewsToTwins = view->isModified();
            (view->*write)();
            if (isNewsToTwins) view->updateTwins();
        });
    }

    ViewList findModified() const {
        ViewList modified;
        for (IView* view : views)
            if (view->isModified()) modified.push_back(view);
        return modified;
    }

    void dropValidation() {
        // Clearing the member first keeps a nested call from abandoning the same object twice; the
        // local reference holds it until abandon returns.
        if (const Reference<Validation> dropped = std::exchange(validation, nullptr)) dropped->abandon();
    }

    void onOwnerEvent(IEvent* event) {
        auto* change = dynamic_cast<IEnumEvent*>(event);
        // After a removal the views keep what they show; any other event reloads the unedited
        // ones.
        if (!change || change->getType() != IEnumEvent::Removed) update();
    }

    const Reference<IObject> object; // declared first, to outlive the views that point into it
    const Reference<IObjectOwner> owner;
    const Reference<EventListener> ownerListener;
    ViewList views;
    vector<const char*> names;        // one for each view
    Reference<Validation> validation; // of the last `validate` that failed
    bool isNew = false;
};

} // namespace

IViewGroup* groupView(IObject* object, IObjectOwner* owner) { return new GroupView(object, owner); }
