/*
 * Finds slots by name in the object at hand, and builds a predicate and two value lists on that.
 * Their reads go through ASlotRef, which remembers the slot it found last and yields the address
 * of the value, or null. ArrayPairEnum takes numbers and texts from two slots and passes the
 * object's changes on to its listeners; OffsetEnum forwards to another list and adds tooltips. The
 * cenum functions only make holders, whose lambdas create a list per object.
 */
#include "gen/type/slotref.h"

#include "api/object/iobject.h"
#include "base/listeners.h"
#include "base/predicate.h"
#include "gen/holders/forwardingenum.h"
#include "gen/holders/functionholder.h"
#include "gen/type/alltypes.h"
#include "gen/type/ctype.h"
#include "values/convertors/numbers.h"

// Compares addresses too, since another type may have another slot at the same index. The cast
// turns a negative index such as -1 into a huge number, which the size check rejects.
static bool hasSlot(const CType& type, const Slot* slot) {
    return unsigned(slot->index) < type.slots.size() && type.slots[slot->index] == slot;
}

static const CType* familyOf(const CType* type) {
    while (type->base) type = type->base;
    return type;
}

static Slot* findInFamily(const CType* type, const char* name) {
    for (CType* each : getAllTypes())
        if (Slot* found = familyOf(each) == familyOf(type) ? each->slot(name) : nullptr) return found;
    return nullptr;
}

Slot* ASlotRef::lookupSlot(IObject* object) const {
    CType* const type = object->getCType();
    check(type && (name || slot));
    if (slot && hasSlot(*type, slot)) return slot;
    if (!name) {
        // A slot in no type, such as a concat within a concat, looks its own parts up.
        const CType* level = type;
        while (level && slot->index != Slot::noIndex && !hasSlot(*level, slot)) level = level->base;
        return level ? slot : nullptr;
    }
    if (Slot* found = type->slot(name)) return slot = found;
    // A slot found in another kind is remembered although this object gets null: it proves the
    // name valid, so later calls neither search the family again nor refuse the declaration.
    if (!slot) slot = findInFamily(type, name);
    if (!slot) refuseDeclaration({"SlotRef ", name, ": slot not found"});
    return nullptr;
}

const void* ASlotRef::memberIn(IObject* object) const {
    const Slot* found = lookupSlot(object);
    return found ? found->memberIn(object) : nullptr;
}

namespace {

class SlotPredicate : public Predicate {
public:
    SlotPredicate(const char* name, Predicate* inner) : tested(name), inner(inner) {}

    bool test(const void* object) override {
        const void* value = tested.memberIn(static_cast<IObject*>(const_cast<void*>(object)));
        return value && inner->test(value);
    }

private:
    const ASlotRef tested;
    Predicate* const inner;
};

// The list of a slotenum. It listens to the object's owner only while it has listeners itself.
class ArrayPairEnum : public IEnum, public IEventSource {
public:
    ArrayPairEnum(IObject* object, const slotenum& slots)
        : object(object), valuesSlot(slots.values), namesSlot(slots.names) {}
    ~ArrayPairEnum() override { stopListening(); }

    void values(vector<unsigned>& out) override { out = numbers(); }
    bool name(unsigned value, string* out) override {
        const auto& names = namesSlot.valueIn<vector<string>>(object);
        // With numbers 5, 7, 9 and names "a", "b", the value 7 has place 1 and gives "b"; 9 has
        // place 2 and no name. Of equal numbers the first counts.
        const unsigned place = std::find(numbers().begin(), numbers().end(), value) - numbers().begin();
        if (place == numbers().size() || place >= names.size()) return false;
        if (out) *out = names[place];
        return true;
    }

    IEventSource* getEventSource() override { return this; }
    void addListener(EventListener* listener) override {
        listeners.add(listener);
        // One registration serves all listeners. If the object had no owner, heard is still null
        // and the next listener tries again.
        if (heard) return;
        heard = object->getOwner();
        if (heard) heard->addListener(object, objectListener);
    }
    void removeListener(EventListener* listener) override {
        listeners.remove(listener);
        if (listeners.empty()) stopListening();
    }

private:
    const vector<unsigned>& numbers() const { return valuesSlot.valueIn<vector<unsigned>>(object); }
    void stopListening() {
        if (heard) heard->removeListener(object, objectListener);
        heard = nullptr;
    }
    void onObjectChanged(IEvent*) {
        // A listener may drop the last reference to this list, so one is held here until all are
        // told.
        const Reference<IEnum> self = this;
        listeners.tell(createEnumEvent(IEnumEvent::Settled, noID));
    }

    const Reference<IObject> object;
    const ASlotRef valuesSlot, namesSlot;
    Reference<IObjectOwner> heard;
    Listeners listeners;
    const Reference<EventListener> objectListener = bindMember(this, &ArrayPairEnum::onObjectChanged);
};

class OffsetEnum : public ForwardingEnum {
public:
    OffsetEnum(IEnum* list, IObject* object, const char* slot)
        : list(list), object(object), offsetSlot(slot) {}

    string tooltip(unsigned value) override {
        const unsigned offset = offsetSlot.valueIn<unsigned>(object);
        // With 100 in the slot, the value 5 gets "105". A kind without the slot reads as 0.
        return offset ? number2string(offset + value, 10) : string();
    }
    unsigned attrs(unsigned value) override { return list ? list->attrs(value) : 0; }

private:
    IEnum* inner() override { return list; }

    const Reference<IEnum> list;
    const Reference<IObject> object;
    const ASlotRef offsetSlot;
};

} // namespace

Predicate* pslot(const char* name, Predicate* inner) { return &declare<SlotPredicate>(name, inner); }

CEnum* cenum(const slotenum& list) {
    // The lambda copies the struct but not the texts it points to, so these must outlive the
    // holder, as string literals do.
    return formHolderOf(nullptr,
                        [=](IObject* object, IObjectPane*) { return new ArrayPairEnum(object, list); });
}

CEnum* cenum(const offsetenum& list) {
    return formHolderOf(list.base, [=](IObject* object, IObjectPane* pane) {
        return new OffsetEnum(list.base->getFor(object, pane), object, list.slot);
    });
}
