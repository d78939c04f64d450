#include "gen/slots/single/passwordstate.h"

#include "api/container/igenericmap.h"
#include "api/object/passwords.h"
#include "api/owners/iobjectholder.h"
#include "gen/slots/kit/binder.h"
#include "gen/slots/kit/standaloneowner.h"

namespace {

struct PasswordState {
    string known;        // the text when the router last told the record, or accepted it
    bool told = false;   // the router has sent this password
    bool edited = false; // the user has entered it since, be it the same text
};

// The state of an element of a list goes wherever the element goes. A new element has yet to be told, and so
// sends its password until then.
class StateSlot : public Slot {
public:
    StateSlot(const Slot& password, bool isInElement) : password(password), isInElement(isInElement) {}

    void ctor(void* record) override {
        new (memberIn(record)) PasswordState{password.valueIn<string>(record), isInElement};
    }
    void dtor(void* record) override { valueIn<PasswordState>(record).~PasswordState(); }
    // What the router has told stays with the object that it was told about.
    void copy(void* to, const void* from) override {
        if (isInElement)
            valueIn<PasswordState>(to) = valueIn<PasswordState>(from);
        else
            valueIn<PasswordState>(to).edited = valueIn<PasswordState>(from).edited;
    }

    const Slot& password;
    const bool isInElement;
};

bool isHeldByRouter(IObject* object) {
    if (IObject* outer = findOuterObject(object)) return isHeldByRouter(outer);
    if (auto* holder = castTo<IObjectHolder>(object->getOwner())) return !holder->isOrder();
    return object->hasID();
}

class PasswordBinder : public IField, public IPasswordKeeper {
public:
    explicit PasswordBinder(const StateSlot& state) : state(state), inner(state.password.binder) {}

    void unpack(const nv::message& message, void* text) override {
        inner->unpack(message, text);
        PasswordState& password = stateOf(text);
        const bool isTold = inner->has(message) && isHeld(text);
        const bool wasTold = password.told && !state.isInElement; // a message may bring only some fields
        password = {textAt(text), isTold || wasTold};
    }
    void pack(nv::message& message, void* text) override {
        const PasswordState& password = stateOf(text);
        const bool isEntered = password.edited || password.known != textAt(text);
        if (password.told || isEntered || !isHeld(text)) inner->pack(message, text);
    }
    bool has(const nv::message& message) override { return inner->has(message); }
    void set(void* text, const void* value) override { inner->set(text, value); }
    void get(void* text, void* value) override { inner->get(text, value); }
    bool isFor(unsigned key) override { return inner->isFor(key); }

    void packPasswords(nv::message& message, void* text) override { inner->pack(message, text); }
    bool isEdited(void* text) override { return stateOf(text).edited; }
    void setEdited(void* text, bool isEdited) override {
        stateOf(text).edited = isEdited;
        if (!isEdited) stateOf(text).known = textAt(text);
    }

private:
    void* recordAt(void* text) const { return recordOf(state.password, text); }
    bool isHeld(void* text) const {
        return state.isInElement || isHeldByRouter(static_cast<IObject*>(recordAt(text)));
    }
    PasswordState& stateOf(void* text) const { return state.valueIn<PasswordState>(recordAt(text)); }
    static const string& textAt(const void* text) { return *static_cast<const string*>(text); }

    const StateSlot& state;
    const Reference<IField> inner;
};

} // namespace

Slot* addPasswordState(Slot& password, SlotMaster* master) {
    const RecordKind kind = master->getRecordKind();
    if (!password.binder || kind == RecordKind::value) return nullptr;
    StateSlot& state = declare<StateSlot>(password, kind == RecordKind::message);
    master->allocateFor<PasswordState>(&state, true);
    password.field(new PasswordBinder(state));
    return &state;
}

bool* editMarkIn(const Slot* state, void* record) {
    return state ? &state->valueIn<PasswordState>(record).edited : nullptr;
}
