#include "gen/slots/kit/standaloneowner.h"

#include "api/container/mapevent.h"
#include "api/object/iobject.h"
#include "base/listeners.h"

namespace {

class StandaloneOwner : public IObjectOwner, public ITellingOwner {
public:
    StandaloneOwner(const IObject* object, IObject* outer) : object(object), outer(outer) {}

    IObject* getOuter() const { return outer; }

    void addListener(IObject* about, EventListener* listener) override {
        if (about == object) listeners.add(listener);
    }
    void removeListener(IObject* about, EventListener* listener) override {
        if (about == object) listeners.remove(listener);
    }
    void save(IObject*, EventListener*) override {}
    void refresh(IObject*, unsigned) override {}
    string getObjectType() override { return {}; }
    bool isTold() override { return ::isTold(outer ? outer->getOwner() : nullptr); }
    void changed(IObject*) override {
        const Reference<StandaloneOwner> self = this; // a listener may let the object go
        listeners.tell(createMapEvent(nullptr, IEnumEvent::Changed, noID, false));
    }

private:
    const void* const object; // only compared, never followed: the object may be gone
    IObject* const outer;     // may be null, or gone: see findOuterObject
    Listeners listeners;
};

} // namespace

void giveStandaloneOwner(IObject* object, IObject* outerOrNull) {
    object->setOwner(new StandaloneOwner(object, outerOrNull));
}

IObject* findOuterObject(IObject* object) {
    const auto* owner = dynamic_cast<StandaloneOwner*>(object->getOwner());
    return owner ? owner->getOuter() : nullptr;
}
