/*
 * Handles fields that hold a list by pairing two things: an element slot, laid out as a small
 * record, and an accessor that knows how such elements lie in the list's member. The declaring
 * functions at the end set the accessor, `id` binds the field, and realize then places the element
 * and checks its size against the accessor. After that the convertor, the filter and the view of a
 * list are built from the accessor and from what the element slot makes for one element.
 */
#include "gen/slots/compound/list.h"

#include "gen/slots/kit/binder.h"
#include "gen/slots/kit/innerslots.h"
#include "gen/slots/single/passwordstate.h"
#include "ui/view/hiddenview.h"
#include "ui/view/views.h"
#include "values/filters/filters.h"

namespace {

class ElementViews : public IViewFactory {
public:
    ElementViews(Slot& slot, bool readOnly) : slot(slot), readOnly(readOnly) {}

    // An element slot may make no view, for instance when it is hidden. A HiddenView then takes
    // the place, so the list gets a view for each element it asks about.
    IView* createView(void* element) override {
        IView* const view = slot.createView(element, readOnly);
        return view ? view : new HiddenView(element);
    }

private:
    Slot& slot;
    const bool readOnly;
};

} // namespace

AMulti::AMulti() = default;
AMulti::~AMulti() = default;

// The other methods reach the element through here, so a missing element, or one that is itself a
// list, stops the declaration before anything is built on it.
ATextSlot& AMulti::element() const {
    if (!elementSlot) refuseDeclaration({"list <", name, "> has no element slot"});
    if (elementSlot->accessor()) refuseDeclaration({"list <", name, "> has a list as its element"});
    return *elementSlot;
}

// The element may be placed already: SMulti places its own, and SMultiTuple places the elements of its parts.
void AMulti::realize(SlotMaster*) {
    RecordLayout layout;
    if (element().index == noIndex) placeElement(layout);
}

void AMulti::placeElement(RecordLayout& layout) {
    // The element's offset is known only after this call, so the size check has to follow it. If
    // the element lands at offset 8 and the layout then ends at 12, the accessor must report an
    // element size of 4.
    realizeInElement(element(), *this, layout, nullptr);
    check(accessor());
    if (layout.size() - element().offset != accessor()->elementSize())
        refuseDeclaration({"list <", name, "> has an element slot of another kind"});
}

// A list that sets no accessor and doesn't override createAccessor gets null here, and the check
// in placeElement then fails.
IAccessor* AMulti::accessor() {
    if (!elements) elements = createAccessor();
    return elements;
}

void AMulti::accessor(IAccessor* newAccessor) { elements = newAccessor; }
Slot* AMulti::lookupSlot(const char* slotName) { return *slotName ? nullptr : elementSlot; }

IConvertor* AMulti::createConvertor() {
    return multiConvertor(accessor(), element().getConvertor(), element().optional);
}

IFilter* AMulti::createFilterFor(IEnum* names) {
    IFilter* const ofElement = element().createFilter(names);
    // An element that can't be filtered makes the whole list unfilterable: null is passed on.
    return ofElement ? multiFilter(getMbr(), accessor(), ofElement) : nullptr;
}

IView* AMulti::createView(void* record, bool readOnlyWindow) {
    if (hidden) return nullptr;
    const bool editable = isEditable(readOnlyWindow);
    // A list that can't be edited is given no minimum and a maximum of 0, so nothing can be added
    // or removed, and its element views are read-only too.
    return multiView(label(), memberIn(record), accessor(), new ElementViews(element(), !editable),
                     editable ? minCount : noMinCount, editable ? maxCount : 0, sharedField);
}

SMultiNumber& SMultiNumber::id(nv::u32_array_id field) {
    return bound(*this, createU32ArrayField(getMbr(), field));
}
SMultiNumber& SMultiNumber::id(nv::bool_array_id field) {
    return bound(*this, createBoolArrayField(getMbr(), field));
}

// Has the element slot construct its default in a scratch pair and appends that, once for each
// initial element. With initialCount 2 and a default of 5, a plain number list starts as 5, 5. For
// an element at offset 8, recordOf steps back 8 bytes from the pair, so that the constructor
// writes into the pair itself.
vector<unsigned> SMultiNumber::initial() {
    vector<unsigned> list;
    for (unsigned i = 0; i < initialCount; ++i) {
        NumberPair first;                            // big enough for any element of these lists
        element().ctor(recordOf(element(), &first)); // the offset isn't 0 in a smultiTuple
        accessor()->append(&list, &first);
    }
    return list;
}

SMultiIPAddress& SMultiIPAddress::id(nv::be32_array_id field) {
    // Addresses are kept as plain unsigned numbers, so the field's number is simply reused as that
    // of a u32 array.
    return bound(*this, createU32ArrayField(getMbr(), nv::u32_array_id(field.number)));
}

template<> SMultiIP6Address& SMultiIP6Address::id(nv::addr6_array_id field) {
    return bound(*this, createAddr6ArrayField(getMbr(), field));
}
template<> SMultiBigNumber& SMultiBigNumber::id(nv::u64_array_id field) {
    return bound(*this, createU64ArrayField(getMbr(), field));
}
template<> SMultiString& SMultiString::id(nv::string_array_id field) {
    return bound(*this, createStringArrayField(getMbr(), field));
}
template<> SMultiRaw& SMultiRaw::id(nv::raw_array_id field) {
    return bound(*this, createRawArrayField(getMbr(), field));
}

template<> void SMultiString::realize(SlotMaster* master) {
    AValueSlot::realize(master);
    // Only a list whose element has some secrecy needs password state beside its member. The
    // element's convertor tells, so this comes after the list has been realized.
    if (element().getConvertor()->getSecrecy() != Secrecy::None)
        addPasswordState<vector<string>>(*this, master);
}

SMultiTristate& SMultiTristate::id(nv::u32_id plain, nv::u32_id negated) {
    return bound(*this, createU32PairField(getMbr(), plain, negated));
}

SMultiTristateArray& SMultiTristateArray::id(nv::u32_array_id plain, nv::u32_array_id negated) {
    return bound(*this, createU32ArrayPairField(getMbr(), plain, negated));
}

// The accessor is set here because the class alone doesn't settle the form of an element:
// smultiNumber and smultiNumberRange give the same class, but one number or two for each element.
template<class Kind> static Kind& declareList(const char* name, IAccessor* accessor) {
    Kind& list = declareSlot<Kind>(name);
    list.accessor(accessor);
    return list;
}

// clang-format off
SMultiNumber&        smultiNumber(const char* name)        { return declareList<SMultiNumber>(name, arrayAccessor()); }
SMultiNumber&        smultiNumberRange(const char* name)   { return declareList<SMultiNumber>(name, pairArrayAccessor()); }
SMultiIPAddress&     smultiIPAddress(const char* name)     { return declareList<SMultiIPAddress>(name, arrayAccessor()); }
SMultiIPAddress&     smultiNetwork(const char* name)       { return declareList<SMultiIPAddress>(name, pairArrayAccessor()); }
SMultiIP6Address&    smultiIP6Address(const char* name)    { return declareList<SMultiIP6Address>(name, ip6ArrayAccessor()); }
SMultiBigNumber&     smultiBigNumber(const char* name)     { return declareList<SMultiBigNumber>(name, bigArrayAccessor()); }
SMultiString&        smultiString(const char* name)        { return declareList<SMultiString>(name, stringArrayAccessor()); }
SMultiRaw&           smultiRaw(const char* name)           { return declareList<SMultiRaw>(name, rawArrayAccessor()); }
SMultiTristate&      smultiTristate(const char* name)      { return declareList<SMultiTristate>(name, tristateAccessor()); }
SMultiTristate&      smultiBits(const char* name)          { return declareList<SMultiTristate>(name, bitsAccessor()); }
SMultiTristateArray& smultiTristateArray(const char* name) { return declareList<SMultiTristateArray>(name, tristateArrayAccessor()); }
// clang-format on
