#include "gen/slots/single/onlyifset.h"

#include "base/iconvertor.h"
#include "gen/slots/kit/binder.h"
#include "gen/slots/kit/neighbours.h"

namespace {

// Its member says whether the router may hold a value: it has told one, or the user has entered one since.
// Noted changes are copied into the record and out of it, and each copy that brings a value counts.
class SOnlyIfSet : public Slot {
public:
    explicit SOnlyIfSet(const char* slotName) : slotName(slotName) {}

    void realize(SlotMaster* master) override;
    void copy(void* to, const void*) override {
        valueIn<bool>(to) |= partOf->getConvertor()->isSet(partOf->memberIn(to));
    }

private:
    const char* const slotName;
};

class Binder : public IField, public IPasswordKeeper {
public:
    Binder(Slot& value, const Slot& held) : value(value), held(held), inner(value.binder) {}

    void unpack(const nv::message& message, void* member) override {
        inner->unpack(message, member);
        if (inner->has(message)) isHeld(member) = isSet(member);
    }
    void pack(nv::message& message, void* member) override {
        if (isSet(member) || isHeld(member)) inner->pack(message, member);
    }
    bool has(const nv::message& message) override { return inner->has(message); }
    void set(void* member, const void* newValue) override { inner->set(member, newValue); }
    void get(void* member, void* copy) override { inner->get(member, copy); }
    bool isFor(unsigned key) override { return inner->isFor(key); }

    void packPasswords(nv::message& message, void* member) override { packWhole(*inner, message, member); }
    bool isEdited(void* member) override { return isPasswordEdited(*inner, member); }
    void setEdited(void* member, bool isEdited) override { setPasswordEdited(*inner, member, isEdited); }

private:
    bool isSet(void* member) const { return value.getConvertor()->isSet(member); }
    bool& isHeld(void* member) const { return held.valueIn<bool>(recordOf(value, member)); }

    Slot& value;
    const Slot& held;
    const Reference<IField> inner;
};

void SOnlyIfSet::realize(SlotMaster* master) {
    Slot& value = slotNamed(master, slotName, "sonlyIfSet");
    master->allocateFor<bool>(this, false);
    partOf = &value;
    value.field(new Binder(value, *this));
}

} // namespace

Slot& sonlyIfSet(const char* slotName) { return declare<SOnlyIfSet>(slotName); }
