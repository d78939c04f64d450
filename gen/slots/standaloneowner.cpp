/*
 * Gives an object an owner that only passes on the news of a change: a call of changed() reaches
 * the listeners of that one object, while saving, fetching and the type's name are left empty.
 */
#include "gen/slots/standaloneowner.h"

#include "api/container/mapevent.h"
#include "api/object/iobject.h"
#include "base/listeners.h"

namespace {

class StandaloneOwner : public IObjectOwner {
public:
    explicit StandaloneOwner(const IObject* object) : object(object) {}

    // A listener that asks about another object is ignored, and removeListener makes the same
    // comparison.
    void addListener(IObject* about, EventListener* listener) override {
        if (about == object) listeners.add(listener);
    }
    void removeListener(IObject* about, EventListener* listener) override {
        if (about == object) listeners.remove(listener);
    }
    void save(IObject*, EventListener*) override {}
    void refresh(IObject*, unsigned) override {}
    string getObjectType() override { return {}; }
    void changed(IObject*) override {
        const Reference<StandaloneOwner> self = this; // a listener may let the object go
        // The event names no map and carries noID, as the object has no place in one.
        listeners.tell(createMapEvent(nullptr, IEnumEvent::Changed, noID, false));
    }

private:
    const void* const object; // only compared, never followed: the object may be gone
    Listeners listeners;
};

} // namespace

void giveStandaloneOwner(IObject* object) { object->setOwner(new StandaloneOwner(object)); }
