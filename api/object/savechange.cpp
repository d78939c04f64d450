#include "api/object/savechange.h"

#include "api/object/iobject.h"
#include "api/object/passwords.h"
#include "base/listeners.h"
#include "base/map.h"

namespace {

// The changes of one object, from its first save until all its saves are answered. Only the listeners of the
// saves keep this alive. So it also ends when the owner drops these listeners untold, as a map does with the
// saves that waited for an add which the router then refused.
class Changes : public IBase {
public:
    static map<IObject*, Changes*>& underWay() { // a Changes removes its own entry when it ends
        static auto& all = *new map<IObject*, Changes*>;
        return all;
    }

    explicit Changes(IObject* object) : object(object) { underWay()[object] = this; }
    ~Changes() override {
        if (unanswered) end();
    }

    void save(EventListener* undo, EventListener* done) {
        undos.push_back(undo);
        unanswered++;
        const auto answered = [self = Reference<Changes>(this), number = unsigned(undos.size()),
                               done = Reference<EventListener>(done)](IEvent* event) {
            self->onAnswer(number, binding::expect<IObjectEvent>(event)->isFailed());
            tell(done, event);
        };
        const Reference<EventListener> listener = bindFunction(answered);
        object->getOwner()->save(object, listener);
    }

private:
    void onAnswer(unsigned number, bool failed) {
        if (!failed) carried = std::max(carried, number);
        if (--unanswered == 0) end();
    }
    void end() {
        underWay().erase(object);
        for (unsigned i = undos.size(); i-- > carried;) tell(undos[i], createObjectEvent(object, true));
        endPasswordEdits(object);
    }

    const Reference<IObject> object;
    vector<Reference<EventListener>> undos; // one for each save, the oldest first
    unsigned carried = 0;                   // how many of the changes the router has accepted
    unsigned unanswered = 0;
};

} // namespace

void saveChange(IObject* object, EventListener* undo, EventListener* done) {
    const auto found = Changes::underWay().find(object);
    const Reference<Changes> changes =
        found == Changes::underWay().end() ? new Changes(object) : found->value;
    changes->save(undo, done);
}

bool isBeingSaved(IObject* object) { return Changes::underWay().count(object); }
