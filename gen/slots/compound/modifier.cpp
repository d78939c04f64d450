/*
 * Wraps one slot in another that makes it optional, negates it or puts text in front of it. For an
 * option or a negation, realize places a boolean in the record and then adds the wrapped slot as a
 * child, so the convertors reach the value by its distance from that flag. Filters, columns and
 * views are built around what the wrapped slot makes for itself. An option without an id borrows
 * the value's binder, so the value must have its own id by the time the option is realized.
 */
#include "gen/slots/compound/modifier.h"

#include "base/check.h"
#include "gen/slots/kit/binder.h"
#include "gen/slots/kit/neighbours.h"
#include "gen/type/views.h"
#include "ui/columns/columns.h"
#include "ui/objwin/iobjectpane.h"
#include "ui/view/views.h"
#include "values/convertors/booleans.h"
#include "values/convertors/wrappers.h"
#include "values/filters/filters.h"

namespace {

// A wrapper holds one value, so a second call is refused rather than silently replacing the first.
template<class Kind> Kind& wrap(Kind& modifier, ASlot& value) {
    if (modifier.cont) refuseDeclaration({"slot <", modifier.name, "> has a value already"});
    modifier.cont = &value;
    return modifier;
}

IConvertor* convertorOf(ASlot* value) {
    check(value && value->getConvertor());
    return value->getConvertor();
}

// Whether the value's own condition leaves it out of the record: then the wrapper has nothing to show.
bool lacksValue(const AFlagged& wrapper, const void* record) {
    // Follows nested wrappers down: in an option around a negation around a port list, a port list
    // left out by its condition makes both wrappers show nothing. A negation without a value lacks
    // nothing, so its check box stays.
    if (!wrapper.cont) return false;
    const auto* inner = dynamic_cast<AFlagged*>(wrapper.cont);
    return wrapper.cont->isOmitted(record) || (inner && lacksValue(*inner, record));
}

IConvertor* withUnit(IConvertor* convertor, const char* unit) {
    return unit ? postfixConvertor(convertor, string(" ") + unit) : convertor;
}

// Moves the wrapped value of an option without an id: its field is there while the option is given. A value
// that is given anew goes out whole, with its passwords.
class GivenValueBinder : public HolderBinder {
public:
    explicit GivenValueBinder(const SOpt& option) : option(option) {}

    // A message without the field turns the flag off but leaves the old value in the record. Its
    // passwords are marked as edited, so that they are sent if the value is given again.
    void unpack(const nv::message& message, void* flag) override {
        isGiven(flag) = has(message);
        if (isGiven(flag))
            inner().unpack(message, valueOf(flag));
        else
            setPasswordEdited(inner(), valueOf(flag), true);
    }
    bool has(const nv::message& message) override { return inner().has(message); }
    // Setting a value also makes it given; get, in turn, leaves `to` untouched while the value
    // isn't given.
    void set(void* flag, const void* from) override {
        inner().set(valueOf(flag), from);
        isGiven(flag) = true;
    }
    void get(void* flag, void* to) override {
        if (isGiven(flag)) inner().get(valueOf(flag), to);
    }
    bool isFor(unsigned key) override { return inner().isFor(key); }

private:
    // Nothing is put in the message for a value that isn't given.
    void packParts(nv::message& message, void* flag, const PackPart& packPart) override {
        if (isGiven(flag))
            packPart(inner(), message, valueOf(flag));
        else
            setPasswordEdited(inner(), valueOf(flag), true);
    }
    static bool& isGiven(void* flag) { return *static_cast<bool*>(flag); }
    IField& inner() const { return *option.cont->binder; } // a password gets its own when it is realized
    // The binder is handed only the address of the flag. With the flag at offset 40 and the value
    // at 44, this steps back 40 to the record and forward 44 to the value.
    void* valueOf(void* flag) const { return option.cont->memberIn(recordOf(option, flag)); }

    const SOpt& option;
};

} // namespace

// The flag is placed before the value: in a list, an element's convertor and view expect their member at the
// start of the element.
void AFlagged::realize(SlotMaster* master) {
    master->allocateFor<bool>(this, !startsZeroed());
    master->registerSlot(this, false, false);
    if (cont) master->addChild(this, cont);
}

SOpt& SOpt::id(nv::bool_id field) { return bound(*this, createBoolField(getMbr(), field)); }
SOpt& SOpt::idInv(nv::bool_id field) { return bound(*this, createInvBoolField(getMbr(), field)); }
SOpt& SOpt::slot(ASlot& value) { return wrap(*this, value); }

void SOpt::realize(SlotMaster* master) {
    // An option with an id binds only its flag, and the value is packed as a child. Without one,
    // the new binder packs the value as well, and movesValue makes packChildren false so that the
    // value isn't packed twice. The binder is set before AFlagged::realize registers the slot.
    if (cont && !binder) {
        if (!cont->binder) refuseDeclaration({"slot <", name, "> has no id"});
        field(new GivenValueBinder(*this));
        movesValue = true;
    }
    AFlagged::realize(master);
}

IConvertor* SOpt::createConvertor() {
    check(cont && cont->getConvertor());
    // The convertor is handed the flag's address, not the record's, so the value's member is given
    // relative to the flag: 4 for a flag at 40 and a value at 44.
    return blankConvertor(memberConvertor(cont->getMbr().from(offset), convertorOfPart(cont)));
}

IFilter* SOpt::createFilterFor(IEnum* names) {
    IFilter* const inner = cont ? cont->createFilter(names) : nullptr;
    // An option whose value can't be filtered has no filter either, even though its flag could be
    // compared.
    return inner ? optFilter(getMbr(), inner) : nullptr;
}

IColumn* SOpt::createColumn() {
    IColumn* const inner = cont ? cont->createColumn() : nullptr;
    return inner ? createGuardedColumn(getMbr(), inner) : nullptr;
}

string SOpt::toString(void* record) { return cont && valueOf(record) ? cont->toString(record) : string(); }

// Shows text when the option is read-only, and otherwise puts the value's own editor under the
// option's flag. A locked value doesn't lock the option: only its editor is made read-only. If the
// value makes no editor, the result is null and addView adds nothing to the pane.
IView* SOpt::createView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) {
    if (hidden || !cont || lacksValue(*this, record)) return nullptr;
    IView* view = nullptr;
    const bool locked = isLocked(cont, record, false);
    if (readOnly || readOnlyWindow) {
        // A fully secret value gets no view at all when it can't be edited.
        if (convertorOf(cont)->getSecrecy() == Secrecy::Full) return nullptr;
        void* const value = static_cast<char*>(record) + cont->getMbr().offset;
        view = optTextAreaView(label(), &valueOf(record), value, withUnit(convertorOf(cont), cont->unit));
    } else if (IView* const editor = cont->createView(pane, record, locked, views)) {
        // The unit is left out for a value that can't be edited, because its text may hold the
        // unit already, as that of SNot does.
        const bool needsUnit = cont->unit && !cont->readOnly && !locked;
        view = optionalView(&valueOf(record), label(), editor, needsUnit ? cont->unit : "");
    }
    views.add(this, view);
    return view;
}

void SOpt::addView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) {
    if (IView* const view = createView(pane, record, readOnlyWindow, views)) pane->addView(name, view, {});
}

SNot& SNot::id(nv::bool_id field) { return bound(*this, createBoolField(getMbr(), field)); }
SNot& SNot::slot(ASlot& value) { return wrap(*this, value); }

IConvertor* SNot::createConvertor() {
    if (!cont) return boolConvertor();
    // The two texts are joined with nothing between them, which gives "!80" for a negated 80.
    return doubleFieldConvertor(getMbr().from(offset), notConvertor(), cont->getMbr().from(offset),
                                convertorOf(cont), "");
}

IFilter* SNot::createFilterFor(IEnum* names) {
    IFilter* const inner = cont ? cont->createFilter(names) : nullptr;
    return inner ? notFilter(getMbr(), inner) : nullptr;
}

IColumn* SNot::createColumn() {
    IColumn* const inner = cont ? cont->createColumn() : nullptr;
    if (!inner) return createValueColumn(getMbr(), boolConvertor(), true);
    IColumn* const joined = createJoinedColumn(createValueColumn(getMbr(), notConvertor(), true), inner, "");
    auto* const value = dynamic_cast<ATextSlot*>(cont);
    // The value's own condition is added only if it differs from that of the wrapper, which is
    // applied around the joined column in either case.
    return underCondition(value && value->cond != cond ? value->underCondition(joined) : joined);
}

IView* SNot::createView(void* record, bool readOnlyWindow) {
    if (hidden || lacksValue(*this, record)) return nullptr;
    if (!isEditable(readOnlyWindow)) {
        if (getConvertor()->getSecrecy() == Secrecy::Full) return nullptr;
        return textAreaView(label(), memberIn(record), withUnit(getConvertor(), unit), 0, 0);
    }
    // Without a value the check box carries the label itself; with one, the flag is shown together
    // with the value's editor.
    if (!cont) return notView(label(), &valueOf(record));
    IView* const editor = cont->createView(record, isLocked(cont, record, false));
    return editor ? notView(&valueOf(record), editor) : nullptr;
}

IView* SNot::createView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) {
    // Only an editable value needs the pane and the views passed down to its editor; the other
    // cases go to the general method.
    if (hidden || !cont || !isEditable(readOnlyWindow) || lacksValue(*this, record))
        return Slot::createView(pane, record, readOnlyWindow, views);
    IView* const editor = cont->createView(pane, record, isLocked(cont, record, false), views);
    IView* const view = editor ? notView(&valueOf(record), editor) : nullptr;
    // Registered under this slot, the view can be found by it later, as SAutoset does with the
    // slot it wraps.
    views.add(this, view);
    return view;
}

SPrefix& SPrefix::slot(ASlot& value) { return wrap(*this, value); }

// A prefix has no member of its own and only adds the value as a child. Refusing an empty prefix
// here lets the methods below use `cont` without a test.
void SPrefix::realize(SlotMaster* master) {
    if (!cont) refuseDeclaration({"prefix <", name, "> has no value"});
    master->addChild(this, cont);
}

IConvertor* SPrefix::createConvertor() {
    return prefixConvertor(cont->getMbr(), convertorOf(cont), label(), cont->optional);
}
// The room for the prefix is a fixed 4, whatever the length of its text: a value of width 10 gives
// 14.
int SPrefix::getFieldWidth() { return cont->getFieldWidth() + 4; }

SOpt& sopt(const char* name) { return declareSlot<SOpt>(name); }
SNot& snot(const char* name) { return declareSlot<SNot>(name); }
SPrefix& sprefix(const char* text) { return declareSlot<SPrefix>(text); }
