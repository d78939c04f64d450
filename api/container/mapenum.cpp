#include "api/container/objectmap.h"
#include "base/predicate.h"

namespace {

// The names of those objects of a map that pass a predicate.
class EnumView : public IEnum, public IEventSource {
public:
    EnumView(ObjectMap* source, Predicate* predicate) : source(source), predicate(predicate) {}
    ~EnumView() override {
        if (!listeners.empty()) source->removeListener(sourceListener);
    }

    void values(vector<unsigned>& ids) override {
        vector<unsigned> all;
        source->collectIDs(all);
        for (unsigned id : all)
            if (passes(id)) ids.push_back(id);
    }
    bool name(unsigned id, string* out) override { return source->name(id, out); }
    bool offers(unsigned id) override { return passes(id); }
    string tooltip(unsigned id) override { return source->tooltip(id); }
    unsigned attrs(unsigned id) override { return source->attrs(id); }
    IEventSource* getEventSource() override { return this; }

    void addListener(EventListener* listener) override {
        if (listeners.empty()) source->addListener(sourceListener);
        listeners.add(listener);
    }
    void removeListener(EventListener* listener) override {
        if (listeners.empty()) return;
        listeners.remove(listener);
        if (listeners.empty()) source->removeListener(sourceListener);
    }

private:
    bool passes(unsigned id) {
        IObject* object = source->find(id);
        return object && predicate->test(object);
    }
    void onChanged(IEnumEvent* event) {
        const Reference<EnumView> self = this;
        const auto type = event->getType();
        const bool concernsObject =
            type == IEnumEvent::Added || type == IEnumEvent::Changed || type == IEnumEvent::Moved;
        if (!concernsObject || passes(event->getValue())) listeners.tell(event);
    }

    Reference<ObjectMap> source;
    Predicate* predicate; // outlives the view
    Listeners listeners;
    Reference<EventListener> sourceListener = bindMember(this, &EnumView::onChanged);
};

} // namespace

IEnum* ObjectMap::createEnum(Predicate* predicate) { return new EnumView(this, predicate); }
