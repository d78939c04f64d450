/*
 * Shows several alternative slots as one value, of which a record normally uses one. Without a
 * selector, the alternatives are plain children of the record with fields of their own, and the
 * one that is set counts. With a selector, the record also holds the choice value of the
 * alternative in use, and a UnionBinder moves just the fields which that value names. The selector
 * travels in its own field (SelectorBinder) or is derived from the fields that arrive
 * (ImplicitBinder). Alternatives must all be added before realize(), which sizes and fills the
 * binder's list of fields. Convertors, filters and views then treat the alternatives as forms of a
 * single value.
 */
#include "gen/slots/compound/union.h"

#include <algorithm>

#include "base/contains.h"
#include "base/log.h"
#include "gen/slots/kit/binder.h"
#include "gen/slots/kit/innerslots.h"
#include "gen/slots/kit/neighbours.h"
#include "ui/view/views.h"
#include "values/convertors/alternatives.h"
#include "values/convertors/enums.h"
#include "values/convertors/wrappers.h"
#include "values/filters/filter.h"
#include "values/filters/filters.h"
#include "values/kit/wrapper.h"

namespace {

// The offset is 0 because the union's own value is the selector: whoever gets the address of that
// value has the selector right there.
member selectorMember() { return {0, mbr_type<unsigned>()}; }

// Moves the fields of the alternatives that the selector names. The two subclasses differ in whether the
// selector has a field of its own.
class UnionBinder : public HolderBinder {
public:
    // Takes the number of alternatives as it is now, so the binder can't be made before the last
    // add(). SUnion::realize() fills the entries afterwards.
    explicit UnionBinder(const SUnion& slot) : fields(slot.alternatives.size()), slot(slot) {}

    vector<InnerFields> fields; // of each alternative

protected:
    // Passwords of the alternatives not in use are forgotten before anything is packed. If several
    // alternatives share the selected choice value, the fields of all of them are packed.
    void packParts(nv::message& message, void* selector, const PackPart& packPart) override {
        forgetOthers(selector);
        for (unsigned i = 0; i < fields.size(); ++i)
            if (isSelected(i, selector)) fields[i].packParts(message, recordOf(slot, selector), packPart);
    }
    void forgetOthers(void* selector) {
        for (unsigned i = 0; i < fields.size(); ++i)
            if (!isSelected(i, selector)) fields[i].forgetPasswords(recordOf(slot, selector));
    }
    // Compares choice values, not positions: with the choice values 1 and 4, a selector of 4 names
    // the alternative at position 1, and a selector of 0 names none.
    bool isSelected(unsigned i, void* selector) const {
        return slot.choiceValues[i] == *static_cast<unsigned*>(selector);
    }

    const SUnion& slot;
};

class ImplicitBinder : public UnionBinder {
public:
    using UnionBinder::UnionBinder;

    // If no alternative is in the message, the selector and the values stay as they were.
    // Otherwise the selector is set first, because forgetOthers() goes by it.
    void unpack(const nv::message& message, void* selector) override {
        const unsigned present = firstIn(message);
        if (present == fields.size()) return;
        *static_cast<unsigned*>(selector) = slot.choiceValues[present];
        fields[present].unpack(message, recordOf(slot, selector));
        forgetOthers(selector);
    }
    bool has(const nv::message& message) override { return firstIn(message) < fields.size(); }

private:
    // The alternatives are asked in the order in which they were added, so an earlier one wins if
    // a message holds several. The result is the number of alternatives if none is there. Each
    // must have a binder, which realize() checks.
    unsigned firstIn(const nv::message& message) const {
        const auto isThere = [&](Slot* alternative) { return alternative->binder->has(message); };
        return std::ranges::find_if(slot.alternatives, isThere) - slot.alternatives.begin();
    }
};

class SelectorBinder : public UnionBinder {
public:
    using UnionBinder::UnionBinder;

    // The selector has to be read first, since it decides which fields are unpacked next.
    void unpack(const nv::message& message, void* selector) override {
        slot.selectorBinder->unpack(message, selector);
        bool known = false;
        for (unsigned i = 0; i < fields.size(); ++i) {
            if (!isSelected(i, selector)) continue;
            fields[i].unpack(message, recordOf(slot, selector));
            known = true;
        }
        // An unknown choice is logged only if the message really brought one; a record whose
        // selector names nothing is normal. The unknown value stays in the selector.
        if (!known && has(message))
            cout << " did not find mapping " << *static_cast<unsigned*>(selector) << endl;
        forgetOthers(selector);
    }
    bool has(const nv::message& message) override { return slot.selectorBinder->has(message); }

private:
    // The selector is packed directly instead of through packPart, so it is in the message
    // whatever packPart picks from the alternatives, and the receiver can tell which one they
    // belong to.
    void packParts(nv::message& message, void* selector, const PackPart& packPart) override {
        slot.selectorBinder->pack(message, selector);
        UnionBinder::packParts(message, selector, packPart);
    }
};

// "Set to default" clears the alternative in use, but the selector goes on naming that alternative, so that
// the cleared value is sent to the router. An optional union therefore counts as absent while the alternative
// in use is not set.
class AbsentWhenUnset : public Wrapper {
public:
    using Wrapper::Wrapper;

    // Contrary to how the name reads, true means that the value is absent.
    bool hasOptValue(const void* value) override { return !isSet(value); }
    void setNoValue(void* value) override { inner->setNoValue(value); }
    bool hasTypedForm(const void* value) override { return inner->hasTypedForm(value); }
};

// An alternative into which nothing can be typed: it isn't sent or is locked, or its value is of a kind that
// is only shown.
class UntypedForm : public ShownWrapper {
public:
    UntypedForm(ATextSlot* alternative, IConvertor* inner) : ShownWrapper(inner), alternative(alternative) {}

    bool hasOptValue(const void* value) override { return inner->hasOptValue(value); }
    // A convertor that only shows values doesn't clear them.
    void clear(void* value) override {
        // The inner convertor gets the first try. Only if the value is still set afterwards is it
        // rebuilt, which brings back the alternative's initial value.
        inner->clear(value);
        if (!inner->isSet(value)) return;
        // The convertor is given the address of the alternative's value, but dtor() and ctor()
        // expect the record. For a member at offset 48, the record starts 48 bytes before the
        // value.
        void* const record = static_cast<char*>(value) - alternative->getMbr().offset;
        // The old value must be destroyed first, as ctor() constructs a new one in the same place.
        alternative->dtor(record);
        alternative->ctor(record);
    }

private:
    ATextSlot* const alternative;
};

// Tests the form that a row's value has: with that form's own filter or, where this doesn't know the
// operator, by the text that the row shows.
class FormFilter : public IFilter {
public:
    FormFilter(SUnion& slot, IFilter* offered) : slot(slot), offered(offered) {
        // In the order of the alternatives, so that a form's number is an index here and into the
        // conditions.
        for (ATextSlot* alternative : slot.alternatives) convertors.push_back(convertorOfPart(alternative));
    }

    void operators(vector<unsigned>& out) override { offered->operators(out); }
    // Makes one condition for each alternative, null where its filter doesn't know the operator.
    // If none knows it, there is no predicate at all; otherwise the forms without a condition are
    // tested by their text.
    IFilterPredicate* createPredicate(unsigned op, const string& text) override {
        vector<Reference<IFilterPredicate>> conditions;
        for (ATextSlot* alternative : slot.alternatives) {
            vector<unsigned> known;
            IFilter* const filter = alternative->getFilter();
            if (filter) filter->operators(known);
            // An alternative without a filter leaves `known` empty, so the null filter isn't
            // called.
            conditions.push_back(contains(known, op) ? filter->createPredicate(op, text) : nullptr);
        }
        if (std::ranges::none_of(conditions, [](IFilterPredicate* each) { return each; })) return nullptr;
        const Reference<IFilter> byText = objectTypeFilter(slot.getMbr(), slot.getConvertor(), nullptr);
        const Reference<IFilterPredicate> shown = byText->createPredicate(op, text);
        // The predicate may be used after the caller has dropped the filter. It holds a reference
        // to it because findForm() needs the filter's convertors.
        return new Condition([=, self = Reference(this)](const void* record) {
            const unsigned form = self->findForm(record);
            IFilterPredicate* const own = form < conditions.size() ? conditions[form].get() : nullptr;
            if (own) return own->test(record);
            // Without a test by text, a form that can't be tested matches nothing, so it passes
            // exactly when the operator is a negative one.
            return shown ? shown->test(record) : isNegative(op);
        });
    }

private:
    // With a selector, the position of its choice value; without one, the first alternative that
    // is set. In both cases the number of alternatives means that the record has no form, and
    // createPredicate() relies on that.
    unsigned findForm(const void* record) const {
        if (slot.hasSelector)
            return std::ranges::find(slot.choiceValues, slot.valueIn<unsigned>(record)) -
                   slot.choiceValues.begin();
        unsigned form = 0;
        while (form < convertors.size() &&
               !convertors[form]->isSet(partOf(record, slot.alternatives[form]->getMbr())))
            ++form;
        return form;
    }

    SUnion& slot;
    const Reference<IFilter> offered;
    vector<Reference<IConvertor>> convertors; // of the alternatives
};

} // namespace

SUnion::SUnion() = default;
SUnion::~SUnion() = default;

SUnion& SUnion::id(nv::u32_id selector) { return selectBy(createU32Field(selectorMember(), selector)); }
SUnion& SUnion::id(nv::bool_id selector) {
    return selectBy(createBoolNumberField(selectorMember(), selector));
}

// The binder is only kept here. realize() decides by it which kind of UnionBinder the union gets.
SUnion& SUnion::selectBy(IField* selectorField) {
    selectorBinder = selectorField;
    hasSelector = true;
    return *this;
}

// The position serves as the choice value, so the first alternative gets 0. It counts all earlier
// ones: after add(5, a), add(b) gives b the value 1.
SUnion& SUnion::add(ATextSlot& alternative) { return add(alternatives.size(), alternative); }

SUnion& SUnion::add(unsigned choiceValue, ATextSlot& alternative) {
    alternatives.push_back(&alternative);
    choiceValues.push_back(choiceValue);
    return *this;
}

void SUnion::realize(SlotMaster* master) {
    // With choice values counted from 0, this names no alternative: for two alternatives, the
    // values are 0 and 1 and the default is 2.
    if (defaultChoice == noChoice) defaultChoice = alternatives.size();
    // Without a selector, the union allocates nothing and has no binder of its own from here; the
    // children do all the storing and sending.
    if (!hasSelector) {
        for (Slot* alternative : alternatives) master->addChild(this, alternative);
        return;
    }
    if (alternatives.empty()) refuseDeclaration({"union <", name, "> has no alternative"});
    // The binder has to exist before the loop below, which puts each alternative's fields into it.
    UnionBinder* const own =
        selectorBinder ? static_cast<UnionBinder*>(new SelectorBinder(*this)) : new ImplicitBinder(*this);
    field(own);
    master->allocateFor<unsigned>(this, true);
    master->registerSlot(this, readOnly, optional);
    for (unsigned i = 0; i < alternatives.size(); ++i) {
        realizeBeside(*alternatives[i], *this, *master, own->fields[i]);
        // ImplicitBinder finds the alternative in use by asking each one's binder, so none may be
        // missing. With a selector field, an alternative may do without.
        if (!selectorBinder && !alternatives[i]->binder)
            refuseDeclaration({"slot <", alternatives[i]->name, "> has no id"});
    }
}

member SUnion::getMbr() { return {offset, mbr_type<unsigned>()}; }

// The union owns nothing but the selector. Without one, there is nothing of its own to set up here
// or to copy below.
void SUnion::ctor(void* record) {
    if (hasSelector) valueIn<unsigned>(record) = defaultChoice;
}

void SUnion::copy(void* toRecord, const void* fromRecord) {
    if (hasSelector) valueIn<unsigned>(toRecord) = valueIn<unsigned>(fromRecord);
}

IConvertor* SUnion::createConvertor() { return join(alternatives, nullptr); }

// Builds a convertor for the offered alternatives, which may be fewer than all. It is given the
// address of the union's own value, not the record.
IConvertor* SUnion::join(const vector<ATextSlot*>& offered, const void* record) const {
    vector<member> parts;
    vector<Reference<IConvertor>> forms;
    vector<unsigned> choices;
    for (ATextSlot* alternative : offered) {
        IConvertor* form = convertorOfPart(alternative);
        // An alternative's own `optional` goes before the union's, so a form gets one kind of
        // absence, not both. The test for typing comes last and wraps the result, so that absence
        // still works for a form that is only shown.
        if (alternative->optional)
            form = blankConvertor(form);
        else if (optional)
            form = new AbsentWhenUnset(form);
        if (!form->takesText() || isLocked(alternative, record, false))
            form = new UntypedForm(alternative, form);
        // Counted from the union's own value: with the union at 40 and the alternative at 48, the
        // part lies at 8.
        parts.push_back(alternative->getMbr().from(offset));
        forms.push_back(form);
        // Looked up among all alternatives, since the position in `offered` differs as soon as one
        // is left out. If only the second is offered, it still keeps its own choice value.
        choices.push_back(choiceValues[std::ranges::find(alternatives, alternative) - alternatives.begin()]);
    }
    return hasSelector ? altConvertor(selectorMember(), parts, forms, choices) : altConvertor(parts, forms);
}

IFilter* SUnion::createFilterFor(IEnum*) {
    vector<Reference<IFilter>> parts;
    for (Slot* alternative : alternatives)
        if (IFilter* const part = alternative->getFilter()) parts.push_back(part);
    // A union can be filtered as soon as one alternative can. A joined filter that works on the
    // router's side is used as it is; otherwise FormFilter picks the condition that fits each row.
    if (parts.empty()) return nullptr;
    IFilter* const joined = unionFilter(parts);
    return joined->routerSide() ? joined : new FormFilter(*this, joined);
}

// Alternatives without names add nothing; the result is null if none has names, and createView()
// then makes a text editor.
static Reference<IEnum> joinValues(const vector<ATextSlot*>& offered) {
    Reference<IEnum> joined;
    for (ATextSlot* alternative : offered)
        if (IEnum* const names = alternative->namedValues())
            joined = joined ? unionEnum(joined, names) : names;
    return joined;
}

// What is typed goes only to an alternative that belongs to the record, since the others aren't sent, and
// that isn't locked. It can't take the place of a locked value.
IView* SUnion::createView(void* record, bool readOnlyWindow) {
    const vector<ATextSlot*> offered = partsIn(record, alternatives);
    if (hidden || offered.empty()) return nullptr;
    const auto isFixed = [=](ATextSlot* each) { return isLocked(each, record, false); };
    // A locked alternative stands in the way only while it holds a value. If it is unset, another
    // alternative may still be typed.
    const auto holdsFixed = [=](ATextSlot* each) {
        return isFixed(each) && each->getConvertor()->isSet(each->shownIn(record));
    };
    // The usual convertor knows nothing of this record, so it serves only if all alternatives
    // belong to it and none is locked. Otherwise one is joined for this view.
    const bool isPlain = offered.size() == alternatives.size() && std::ranges::none_of(alternatives, isFixed);
    const Reference<IConvertor> text = isPlain ? getConvertor() : join(offered, record);
    readOnlyWindow |= std::ranges::any_of(offered, holdsFixed);
    if (!isEditable(readOnlyWindow)) return createTextView(text, record, readOnlyWindow);
    if (const Reference<IEnum> names = joinValues(offered)) {
        // What is picked is one of the names, even where another alternative could read it: an interface may
        // be called "100", which is also an address.
        vector<ATextSlot*> named;
        // Two convertors go to the combo box: `text` reads and shows all offered forms, while the
        // one joined from these alternatives handles just those with names.
        for (ATextSlot* alternative : offered)
            if (alternative->values) named.push_back(alternative);
        IView* const editor =
            comboView(label(), memberIn(record), text, names, true, getFieldWidth(), join(named, record));
        return withDefault(editor, record, text);
    }
    if (ipAddressEdit) return ipAddressView(label(), memberIn(record), text);
    return createTextView(text, record, false);
}

// Where all alternatives but the last are read-only, they hold what the router derives from the last one. The
// form then shows only the editor of the last.
void SUnion::addView(IObjectPane* pane, void* record, bool readOnlyWindow, Views& views) {
    // The test for an empty list must come before back() and end() - 1. A union with a single
    // alternative passes too, since there are no others to be read-only, and is then shown as that
    // alternative.
    const bool editsLast =
        !hidden && !readOnly && !readOnlyWindow && !hasSelector && !alternatives.empty() &&
        !alternatives.back()->isOmitted(record) &&
        std::all_of(alternatives.begin(), alternatives.end() - 1, [](ASlot* each) { return each->readOnly; });
    if (editsLast) return alternatives.back()->addView(pane, record, false, views);
    ATextSlot::addView(pane, record, readOnlyWindow, views);
}

// All forms appear in the same field, so it must fit the widest one, and it is never narrower than
// a plain text slot's.
int SUnion::getFieldWidth() {
    int widest = ATextSlot::getFieldWidth();
    for (ASlot* alternative : alternatives) widest = std::max(widest, alternative->getFieldWidth());
    return widest;
}

SUnion& sunion(const char* name) { return declareSlot<SUnion>(name); }
