#include "gen/slots/single/text.h"

#include "api/login/login.h"
#include "api/object/iobject.h"
#include "gen/slots/kit/binder.h"
#include "gen/slots/single/passwordstate.h"
#include "gen/type/condition.h"
#include "ui/columns/columns.h"
#include "ui/view/hiddenview.h"
#include "ui/view/views.h"
#include "values/convertors/text.h"
#include "values/filters/filters.h"
#include "values/kit/wrapper.h"

namespace {

class NoField : public CompositeBinder {
public:
    void unpack(const nv::message&, void*) override {}
    void pack(nv::message&, void*) override {}
    bool has(const nv::message&) override { return false; }
};

} // namespace

SString& SString::id(nv::string_id field) {
    return bound(*this, field.number == noID ? new NoField : createStringField(getMbr(), field));
}

string SString::initial() { return loginDefault ? getLogin()->getUser() : def; }
IConvertor* SString::createConvertor() { return textConvertor(minLen, maxLen); }
IFilter* SString::createFilterFor(IEnum* names) { return textFilter(getMbr(), names); }

IView* SString::createView(void* record, bool readOnlyWindow) {
    if (hidden) return new HiddenView(memberIn(record));
    if (values || !isEditable(readOnlyWindow)) return ATextSlot::createView(record, readOnlyWindow);
    return withDefault(notifyingTextView(label(), memberIn(record), getConvertor(), getFieldWidth()), record);
}

namespace {

// For the editor of a secret that the router keeps but may not tell. What stands there then is nobody's text.
class ToldSecret : public Wrapper {
public:
    ToldSecret(IConvertor* inner, const Slot* state, const void* record)
        : Wrapper(inner), state(state), record(record) {}

    bool hasTypedForm(const void* value) override {
        return isTold(state, record) && inner->hasTypedForm(value);
    }

private:
    const Slot* const state;
    const void* const record; // outlives the editor
};

class SSecret : public SString {
public:
    void realize(SlotMaster* master) override {
        SString::realize(master);
        state = addPasswordState<string>(*this, master);
    }
    IConvertor* createConvertor() override { return secretConvertor(minLen, maxLen, Secrecy::Hideable); }
    IView* createView(void* record, bool readOnlyWindow) override {
        if (hidden) return nullptr;
        const bool editable = isEditable(readOnlyWindow);
        IView* const view =
            secretView(label(), memberIn(record), new ToldSecret(getConvertor(), state, record), !editable,
                       editMarkIn(state, record));
        return editable ? withDefault(view, record) : view;
    }
    IColumn* createColumn() override { return createSecretColumn(getMbr(), getConvertor()); }

private:
    Slot* state = nullptr;
};

class SScript : public SString {
public:
    IView* createView(void* record, bool readOnlyWindow) override {
        if (hidden) return nullptr;
        if (isEditable(readOnlyWindow)) return scriptView(label(), memberIn(record));
        return textAreaView(label(), memberIn(record), getConvertor(), characters, lines);
    }

private:
    static constexpr unsigned characters = 20, lines = 10; // the same size as the script editor
};

class SVersion : public SString {
public:
    IConvertor* createConvertor() override { return versionConvertor(); }
    int getFieldWidth() override { return 10; }
};

// The binder of a password with untilAdded or whileAskedFor. Once the password is no longer needed, it is
// erased instead of being loaded or sent.
class ForgetfulBinder : public CompositeBinder {
public:
    explicit ForgetfulBinder(SPassword& slot) : slot(slot), inner(slot.binder) {}

    void unpack(const nv::message& message, void* password) override {
        if (!forgets(password)) inner->unpack(message, password);
    }
    void pack(nv::message& message, void* password) override {
        if (!forgets(password)) inner->pack(message, password);
    }
    bool has(const nv::message& message) override { return inner->has(message); }

private:
    bool forgets(void* password) const {
        auto* const record = static_cast<IObject*>(recordOf(slot, password));
        const bool isOver = slot.untilAdded ? record->hasID() : slot.cond && !slot.cond->holdsAny(record);
        if (isOver) *static_cast<string*>(password) = string();
        return isOver;
    }

    const SPassword& slot;
    const Reference<IField> inner;
};

} // namespace

SString& sstring(const char* name) { return declareSlot<SString>(name); }
SString& ssecret(const char* name) { return declareSlot<SSecret>(name); }
SString& sscript(const char* name) { return declareSlot<SScript>(name); }
SString& sversion(const char* name) { return declareSlot<SVersion>(name); }

void SPassword::realize(SlotMaster* master) {
    if ((untilAdded || whileAskedFor) && binder) {
        check(master->getType()); // not in a list's element, which has no object id and no conditions
        field(new ForgetfulBinder(*this));
    }
    SString::realize(master);
    state = addPasswordState<string>(*this, master);
}

IConvertor* SPassword::createConvertor() { return secretConvertor(minLen, maxLen, Secrecy::Full); }

IView* SPassword::createView(void* record, bool readOnlyWindow) {
    if (readOnlyWindow) return nullptr;
    bool* const edited = editMarkIn(state, record);
    if (untilAdded)
        return firstPasswordView(label(), memberIn(record), edited, static_cast<IObject*>(record));
    return passwordView(label(), memberIn(record), edited);
}

SPassword& spassword(const char* name) { return declareSlot<SPassword>(name); }

IView* SMultilineString::createView(void* record, bool readOnlyWindow) {
    if (hidden) return nullptr;
    const auto create = isEditable(readOnlyWindow) ? textView : textAreaView;
    return create(label(), memberIn(record), getConvertor(), getFieldWidth(), lines);
}

SMultilineString& smultilineString(const char* name) { return declareSlot<SMultilineString>(name); }

SStringArray& SStringArray::id(nv::string_array_id field) {
    return bound(*this, createStringArrayField(getMbr(), field));
}

SStringArray& SStringArray::view(unsigned characters, unsigned lines) {
    viewWidth = characters;
    viewHeight = lines;
    return *this;
}

IConvertor* SStringArray::createConvertor() {
    return multiConvertor(stringArrayAccessor(), textConvertor(0, 0xFFFFFFFF), false);
}

IFilter* SStringArray::createFilterFor(IEnum*) {
    return multiFilter(getMbr(), stringArrayAccessor(), textFilter({0, mbr_type<string>()}, nullptr));
}

IView* SStringArray::createView(void* record, bool) {
    return hidden ? nullptr : textAreaView(label(), memberIn(record), getConvertor(), viewWidth, viewHeight);
}

SStringArray& sstringArray(const char* name) { return declareSlot<SStringArray>(name); }
