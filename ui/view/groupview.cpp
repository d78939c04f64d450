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
        if (owner) owner->removeListener(object, ownerListener);
        dropValidation();
    }

    void add(const char* name, IView* view) override {
        names.push_back(name);
        views.push_back(view);
        if (isNew) view->setNew(true);
    }
    IView* getView(const char* name) override {
        for (unsigned i = 0; name && i < names.size(); ++i)
            if (names[i] && !std::strcmp(names[i], name)) return views[i];
        return nullptr;
    }
    IObject* getObject() override { return object; }

    bool validate(string& title, string& text) override {
        dropValidation();
        const Reference<IView> invalid = findInvalid(views);
        if (!invalid) return true;
        validation = new Validation(views);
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
    void store() override {
        forEachView([](IView* view) { view->isSuspended() ? view->load() : view->store(); });
    }
    void storeTentatively() override {
        forEachView([](IView* view) { view->isSuspended() ? view->load() : view->storeTentatively(); });
    }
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
        for (unsigned i = 0; i < views.size(); ++i) operation(views[i]);
    }

    void dropValidation() {
        if (const Reference<Validation> dropped = std::exchange(validation, nullptr)) dropped->abandon();
    }

    void onOwnerEvent(IEvent* event) {
        auto* change = dynamic_cast<IEnumEvent*>(event);
        if (!change || change->getType() != IEnumEvent::Removed) update();
    }

    const Reference<IObject> object; // before the views, which point into it
    const Reference<IObjectOwner> owner;
    const Reference<EventListener> ownerListener;
    ViewList views;
    vector<const char*> names;        // of the views
    Reference<Validation> validation; // the last one that failed
    bool isNew = false;
};

} // namespace

IViewGroup* groupView(IObject* object, IObjectOwner* owner) { return new GroupView(object, owner); }
