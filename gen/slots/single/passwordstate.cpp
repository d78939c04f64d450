#include "gen/slots/single/passwordstate.h"

#include "api/container/igenericmap.h"
#include "api/object/passwords.h"
#include "api/owners/iobjectholder.h"
#include "gen/slots/kit/binder.h"
#include "gen/slots/kit/standaloneowner.h"

namespace {

template<class Text> struct PasswordState {
    Text known;          // the text when the router last told the record, or accepted it
    bool told = false;   // the router has sent this password
    bool edited = false; // the user has entered it since, be it the same text
};

// The state of an element of a list goes wherever the element goes. A new element has yet to be told, and so
// sends its password until then.
template<class Text> class StateSlot : public Slot {
    using State = PasswordState<Text>;

public:
    StateSlot(const Slot& password, bool isInElement) : password(password), isInElement(isInElement) {}

    void ctor(void* record) override {
        new (memberIn(record)) State{password.valueIn<Text>(record), isInElement};
    }
    void dtor(void* record) override { valueIn<State>(record).~State(); }
    // What the router has told stays with the object that it was told about.
    void copy(void* to, const void* from) override {
        if (isInElement)
            valueIn<State>(to) = valueIn<State>(from);
        else
            valueIn<State>(to).edited = valueIn<State>(from).edited;
    }

    const Slot& password;
    const bool isInElement;
};

bool isHeldByRouter(IObject* object) {
    if (IObject* outer = findOuterObject(object)) return isHeldByRouter(outer);
    if (auto* holder = castTo<IObjectHolder>(object->getOwner())) return !holder->isOrder();
    return object->hasID();
}

template<class Text> class PasswordBinder : public IField, public IPasswordKeeper {
public:
    explicit PasswordBinder(const StateSlot<Text>& state) : state(state), inner(state.password.binder) {}

    void unpack(const nv::message& message, void* text) override {
        inner->unpack(message, text);
        PasswordState<Text>& password = stateOf(text);
        const bool isTold = inner->has(message) && isHeld(text);
        const bool wasTold = password.told && !state.isInElement; // a message may bring only some fields
        password = {textAt(text), isTold || wasTold};
    }
    void pack(nv::message& message, void* text) override {
        const PasswordState<Text>& password = stateOf(text);
        const bool isEntered = password.edited || password.known != textAt(text);
        const bool goesBack = password.told && !std::is_same_v<Text, unsigned>; // see addRunningState
        if (goesBack || isEntered || !isHeld(text)) inner->pack(message, text);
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
    PasswordState<Text>& stateOf(void* text) const {
        return state.template valueIn<PasswordState<Text>>(recordAt(text));
    }
    static const Text& textAt(const void* text) { return *static_cast<const Text*>(text); }

    const StateSlot<Text>& state;
    const Reference<IField> inner;
};

} // namespace

template<class Text> Slot* addPasswordState(Slot& password, SlotMaster* master) {
    const RecordKind kind = master->getRecordKind();
    if (!password.binder || kind == RecordKind::value) return nullptr;
    auto& state = declare<StateSlot<Text>>(password, kind == RecordKind::message);
    master->allocateFor<PasswordState<Text>>(&state, true);
    password.field(new PasswordBinder<Text>(state));
    return &state;
}

template Slot* addPasswordState<string>(Slot&, SlotMaster*);
template Slot* addPasswordState<vector<string>>(Slot&, SlotMaster*);

Slot* addRunningState(Slot& number, SlotMaster* master) { return addPasswordState<unsigned>(number, master); }

bool isTold(const Slot* state, const void* record) {
    return !state || state->valueIn<PasswordState<string>>(record).told;
}

bool* editMarkIn(const Slot* state, void* record) {
    return state ? &state->valueIn<PasswordState<string>>(record).edited : nullptr;
}
