#include "gen/slots/single/passwordstate.h"

#include "api/container/igenericmap.h"
#include "api/object/passwords.h"
#include "api/owners/iobjectholder.h"
#include "gen/slots/kit/binder.h"
#include "gen/slots/kit/standaloneowner.h"

namespace {

struct PasswordState {
    string settled;    // the password without the edits that the router has yet to accept
    bool told = false; // the router has sent this password
    // The user has edited the password. Comparing the text with `settled` isn't enough: the user may have
    // entered an empty password in place of a password that the router never sent.
    bool edited = false;
};

class StateSlot : public Slot {
public:
    explicit StateSlot(const Slot& password) : password(password) {}

    void ctor(void* record) override {
        new (memberIn(record)) PasswordState{password.valueIn<string>(record)};
    }
    void dtor(void* record) override { valueIn<PasswordState>(record).~PasswordState(); }
    void copy(void* to, const void* from) override {
        valueIn<PasswordState>(to) = valueIn<PasswordState>(from);
    }

private:
    const Slot& password;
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

    // While an edit is under way the message may come from the client itself, to undo a refused change. So
    // such a message changes neither `settled` nor `told`.
    void unpack(const nv::message& message, void* text) override {
        const bool wasEdited = isEdited(text);
        inner->unpack(message, text);
        if (wasEdited) return;
        stateOf(text).settled = *static_cast<string*>(text);
        if (inner->has(message) && isHeldByRouter(objectOf(text))) stateOf(text).told = true;
    }
    void pack(nv::message& message, void* text) override {
        if (stateOf(text).told || isEdited(text) || !isHeldByRouter(objectOf(text)))
            inner->pack(message, text);
    }
    bool has(const nv::message& message) override { return inner->has(message); }
    void set(void* text, const void* value) override { inner->set(text, value); }
    void get(void* text, void* value) override { inner->get(text, value); }
    bool isFor(unsigned key) override { return inner->isFor(key); }

    void packPasswords(nv::message& message, void* text) override { inner->pack(message, text); }
    void undoEdits(const nv::message& before, void* text) override {
        if (!inner->has(before)) *static_cast<string*>(text) = stateOf(text).settled;
    }
    void endEdits(void* text) override {
        stateOf(text).settled = *static_cast<string*>(text);
        stateOf(text).edited = false;
    }

private:
    IObject* objectOf(void* text) const { return static_cast<IObject*>(recordOf(password, text)); }
    PasswordState& stateOf(void* text) const { return state.valueIn<PasswordState>(objectOf(text)); }
    // Only the view sets `edited`. "Set to default" and links bypass the view, so the text is compared too.
    bool isEdited(void* text) const {
        return stateOf(text).edited || *static_cast<string*>(text) != stateOf(text).settled;
    }

    const Slot &password, &state;
    const Reference<IField> inner;
};

} // namespace

Slot* addPasswordState(Slot& password, SlotMaster* master) {
    const bool isMovedByParent = password.parent && !password.parent->packChildren();
    if (!master->getType() || !password.binder || isMovedByParent) return nullptr;
    Slot& state = declare<StateSlot>(password);
    master->allocateFor<PasswordState>(&state, true);
    password.field(new PasswordBinder(password, state));
    return &state;
}

bool* editMarkIn(const Slot* state, void* record) {
    return state ? &state->valueIn<PasswordState>(record).edited : nullptr;
}
