#include "gen/slots/single/onlyifset.h"

#include "base/iconvertor.h"
#include "gen/slots/kit/binder.h"
#include "gen/slots/kit/neighbours.h"

namespace {

// Its member says whether the router has told a value.
class SOnlyIfSet : public Slot {
public:
    explicit SOnlyIfSet(const char* slotName) : slotName(slotName) {}

    void realize(SlotMaster* master) override;
    void copy(void* to, const void* from) override { valueIn<bool>(to) = valueIn<bool>(from); }

private:
    const char* const slotName;
};

class Binder : public IField, public IPasswordKeeper {
public:
    Binder(Slot& value, const Slot& told) : value(value), told(told), inner(value.binder) {}

    void unpack(const nv::message& message, void* member) override {
        inner->unpack(message, member);
        if (inner->has(message)) isTold(member) = isSet(member);
    }
    void pack(nv::message& message, void* member) override {
        if (isSent(member)) inner->pack(message, member);
    }
    bool has(const nv::message& message) override { return inner->has(message); }
    void set(void* member, const void* newValue) override { inner->set(member, newValue); }
    void get(void* member, void* copy) override { inner->get(member, copy); }
    bool isFor(unsigned key) override { return inner->isFor(key); }

    void packPasswords(nv::message& message, void* member) override {
        if (isSent(member)) packWhole(*inner, message, member);
    }
    bool isEdited(void* member) override { return isPasswordEdited(*inner, member); }
    void setEdited(void* member, bool isEdited) override { setPasswordEdited(*inner, member, isEdited); }

private:
    bool isSet(void* member) const { return value.getConvertor()->isSet(member); }
    bool& isTold(void* member) const { return told.valueIn<bool>(recordOf(value, member)); }
    bool isSent(void* member) const { return isSet(member) || isTold(member); }

    Slot& value;
    const Slot& told;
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
