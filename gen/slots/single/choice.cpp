/*
 * Implements the slots whose value is picked from named values: one number, or a set of bits.
 * Realizing a slot first makes sure that it has its list. After that, convertors work from the
 * plain list, while editors in a form take the list that fits the object. In both classes
 * createEditor picks the widget for the two createView overloads, so that a new kind of editor
 * needs adding in one place. An SEnum can lean on a second slot for numbers without a name, and
 * the two then share one member of the record.
 */
#include "gen/slots/single/choice.h"

#include "api/login/login.h"
#include "base/log.h"
#include "gen/holders/cenum.h"
#include "gen/type/views.h"
#include "ui/objwin/objectpanewindow.h"
#include "ui/view/hiddenview.h"
#include "ui/view/views.h"
#include "values/convertors/choices.h"
#include "values/convertors/wrappers.h"
#include "values/filters/filters.h"

// Falls back to the plain list if there is none for this object. Where the result goes straight
// into createEditor, the Reference is a temporary that holds the list until that call has
// returned.
static Reference<IEnum> namesInForm(ATextSlot& slot, void* record, IObjectPane* pane) {
    IEnum* const names = slot.values->getFor(record, pane);
    return names ? names : slot.namedValues();
}

SEnum& SEnum::id(nv::u32_id field) { return bound(*this, createU32Field(getMbr(), field)); }
SEnum& SEnum::id(nv::bool_id field) { return bound(*this, createBoolNumberField(getMbr(), field)); }

void SEnum::realize(SlotMaster* master) {
    if (!values) refuseDeclaration({"senum(\"", name, "\") does not have values"});
    AValueSlot::realize(master);
    // The offset is known only after AValueSlot::realize. The other slot isn't realized here, so
    // without this copy its filter and its ctor would work on the wrong place in the record.
    if (otherSlot) otherSlot->offset = offset;
    // The caption holds the editor, so the form must not lay it out a second time.
    if (inTitle) formPart = FormPart::none;
}

// Both slots write the same member, and the later one wins. With setDefault(5) the 5 stays;
// without it, an snumber with a default of 10 as otherSlot replaces the 0 by 10.
void SEnum::ctor(void* record) {
    AValueSlot::ctor(record);
    if (otherSlot && !ownDefault) otherSlot->ctor(record);
}

// The unit wraps the inner convertor, so it follows bare numbers but not names: with the unit "s",
// 30 gets the unit and a value listed as "never" doesn't.
IConvertor* SEnum::createConvertor() {
    if (!otherSlot) return enumConvertor(namedValues(), defaultValue, byValue);
    IConvertor* const other = otherSlot->getConvertor();
    return namedValueConvertor(namedValues(),
                               otherSlot->unit ? postfixConvertor(other, otherSlot->unit) : other);
}

IFilter* SEnum::createFilterFor(IEnum* names) {
    return otherSlot ? otherSlot->createFilter(names) : enumValueFilter(getMbr(), names);
}

// The order of the tests sets the priority: radio buttons win over otherSlot, and `optional`
// counts only for the plain list. The text typed into the combo box is parsed without the unit,
// unlike the text in tables.
IView* SEnum::createEditor(void* record, IEnum* names) {
    unsigned* const value = &valueOf(record);
    if (radio) return radioView(label(), value, names, !radioPlain);
    if (otherSlot) {
        IConvertor* const typed = namedValueConvertor(names, otherSlot->getConvertor());
        return numberComboView(label(), value, typed, names, !byValue, 0);
    }
    IView* const list = enumView(label(), value, names, !byValue);
    if (!optional) return list;
    // The convertor's second argument is the value for "not set". With a defaultValue of 3, it is
    // 3 while unsetValue is asDefault, and 0 if unsetValue is 0.
    IConvertor* const listed =
        enumConvertor(names, unsetValue == asDefault ? defaultValue : unsetValue, byValue);
    return defaultView(label(), value, listed, list, mbr_type<unsigned>());
}

IView* SEnum::createView(void* record, bool readOnlyWindow) {
    if (hidden || !isEditable(readOnlyWindow)) return ATextSlot::createView(record, readOnlyWindow);
    return createEditor(record, namedValues());
}

IView* SEnum::createView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) {
    if (hidden || !isEditable(readOnlyWindow)) return Slot::createView(pane, record, readOnlyWindow, views);
    IView* const view = createEditor(record, namesInForm(*this, record, pane));
    // The view is built here and not by Slot::createView, so it must be registered here too.
    views.add(this, view);
    return view;
}

// Without such a window, or when hidden, the slot is added like any other. In the caption, the
// number of values on offer decides: two or more give an editor or a reader's text, one gives its
// name, and none gives "unknown".
void SEnum::addView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) {
    auto* const window = inTitle && !hidden ? castTo<ObjectPaneWindow>(pane) : nullptr;
    if (!window) return ATextSlot::addView(pane, record, readOnlyWindow, views);

    const string title = unit ? unit : "";
    const Reference<IEnum> names = namesInForm(*this, record, pane);
    vector<unsigned> offered;
    names->values(offered);
    const bool isChoice = offered.size() > 1;
    // createView registers the editor in `views` itself; the path below has to do so on its own.
    if (isChoice && isEditable(readOnlyWindow))
        return window->setTitleView(name, createView(pane, record, readOnlyWindow, views), title);

    // A reader's text is without the unit, which follows as the title.
    const Reference<IView> view = isChoice ? textAreaView(label(), memberIn(record), getConvertor(), 0, 0)
                                           : new HiddenView(memberIn(record));
    views.add(this, view);
    // With one value named "input" and the unit "rules", the caption reads "input rules". The
    // value still has a view, a hidden one, on the member.
    const string only = offered.empty() ? string("unknown") : enumValueName(names, offered[0]);
    window->setTitleView(name, view, isChoice ? title : only + " " + title);
}

SSet& SSet::id(nv::u32_id included, nv::u32_id leftOut) {
    return bound(*this, createU32PairField(getMbr(), included, leftOut));
}

SSet& SSet::id(nv::u32_array_id both) { return bound(*this, createU32SetField(getMbr(), both)); }

void SSet::realize(SlotMaster* master) {
    if (!values) cout << "ERROR: sset " << label() << " has no enum!" << endl;
    check(values);
    AValueSlot::realize(master);
}

// With defaultBits 0x5 the pair is 0x5 and 0xFFFFFFFA, so each bit is in exactly one half. No
// default gives an empty pair instead, which decides about no bit. loginDefault wins over
// defaultBits, and a policy of 0 still leaves out all bits explicitly.
NumberPair SSet::initial() {
    if (!loginDefault && !defaultBits) return {};
    const unsigned bits = loginDefault ? getLogin()->getPolicy() : defaultBits;
    return {bits, ~bits};
}

IConvertor* SSet::createConvertor() { return setConvertor(namedValues()); }
IFilter* SSet::createFilterFor(IEnum* names) { return setFilter(getMbr(), names); }

IView* SSet::createEditor(void* record, IEnum* names) {
    return columns ? setView(label(), &valueOf(record), names, columns)
                   : smallSetView(label(), &valueOf(record), names, compact);
}

IView* SSet::createView(void* record, bool readOnlyWindow) {
    if (hidden || !isEditable(readOnlyWindow)) return ATextSlot::createView(record, readOnlyWindow);
    return createEditor(record, namedValues());
}

IView* SSet::createView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) {
    if (hidden || !isEditable(readOnlyWindow)) return Slot::createView(pane, record, readOnlyWindow, views);
    IView* const view = createEditor(record, namesInForm(*this, record, pane));
    views.add(this, view);
    return view;
}

SEnum& senum(const char* name) { return declareSlot<SEnum>(name); }
SSet& sset(const char* name) { return declareSlot<SSet>(name); }
