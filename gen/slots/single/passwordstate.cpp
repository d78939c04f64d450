#include "gen/slots/single/passwordstate.h"

#include "api/container/igenericmap.h"
#include "api/object/passwords.h"
#include "api/owners/iobjectholder.h"
#include "gen/slots/kit/binder.h"
#include "gen/slots/kit/standaloneowner.h"

namespace {

struct PasswordState {
    bool told = false;   // the router has sent this password
    bool edited = false; // an edit of it is being saved
};

class StateSlot : public Slot {
public:
    // What the router has told stays with the object that it was told about.
    void copy(void* to, const void* from) override {
        valueIn<PasswordState>(to).edited = valueIn<PasswordState>(from).edited;
    }
};

bool isHeldByRouter(IObject* object) {
    if (IObject* outer = findOuterObject(object)) return isHeldByRouter(outer);
    if (auto* holder = castTo<IObjectHolder>(object->getOwner())) return !holder->isOrder();
    return object->hasID();
}

class PasswordBinder : public IField, public IPasswordKeeper {
public:
    PasswordBinder(const Slot& password, const Slot& state)
        : password(password), state(state), inner(password.binder) {}

    void unpack(const nv::message& message, void* text) override {
        inner->unpack(message, text);
        if (inner->has(message) && isHeldByRouter(objectOf(text))) stateOf(text).told = true;
    }
    void pack(nv::message& message, void* text) override {
        const PasswordState& known = stateOf(text);
        if (known.told || known.edited || !isHeldByRouter(objectOf(text))) inner->pack(message, text);
    }
    bool has(const nv::message& message) override { return inner->has(message); }
    void set(void* text, const void* value) override { inner->set(text, value); }
    void get(void* text, void* value) override { inner->get(text, value); }
    bool isFor(unsigned key) override { return inner->isFor(key); }

    void packPasswords(nv::message& message, void* text) override { inner->pack(message, text); }
    bool* editMark(void* text) override { return &stateOf(text).edited; }

private:
    IObject* objectOf(void* text) const { return static_cast<IObject*>(recordOf(password, text)); }
    PasswordState& stateOf(void* text) const { return state.valueIn<PasswordState>(objectOf(text)); }
    const Slot &password, &state;
    const Reference<IField> inner;
};

} // namespace

Slot* addPasswordState(Slot& password, SlotMaster* master) {
    const bool isMovedByParent = password.parent && !password.parent->packChildren();
    if (!master->getType() || !password.binder || isMovedByParent) return nullptr;
    Slot& state = declare<StateSlot>();
    master->allocateFor<PasswordState>(&state, false);
    password.field(new PasswordBinder(password, state));
    return &state;
}

bool* editMarkIn(const Slot* state, void* record) {
    return state ? &state->valueIn<PasswordState>(record).edited : nullptr;
}
