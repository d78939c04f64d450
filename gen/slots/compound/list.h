#pragma once

#include "base/ip6address.h"
#include "gen/slots/kit/valueslot.h"

class InnerFields;
class RecordLayout;

// Fields that hold a list, with a line of the form for each element:
//
//     smultiIPAddress("Servers").id(3_be32s) | of(sipAddress() | nonZero) | maxEntries(4)
//
// The element slot (`of`) shows, edits and filters one element, which is a small record of its own. The
// element slot must hold the kind of value that the list holds.
class AMulti : public ATextSlot {
public:
    AMulti();
    ~AMulti() override;

    void realize(SlotMaster* master) override;
    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;
    using ATextSlot::createView;
    IView* createView(void* record, bool readOnlyWindow) override;
    bool canBeTyped() override { return true; }
    Slot* lookupSlot(const char* slotName) override; // "" names the element
    IAccessor* accessor() override;
    void accessor(IAccessor* newAccessor);

    ATextSlot& element() const; // a list without an element slot is a wrong declaration
    // Realizes the element slot, and places it behind the members that the layout has already. realize calls
    // this with an empty layout, unless the element has been placed before.
    void placeElement(RecordLayout& layout);

    ATextSlot* elementSlot = nullptr;
    unsigned minCount = 0;
    unsigned maxCount = 30; // 0: nothing can be added or removed
    // The form has two lists on the same field: only the list that is shown validates and stores.
    bool sharedField = false;

protected:
    // Called at first need, unless an accessor was set.
    virtual IAccessor* createAccessor() { return nullptr; }

private:
    Reference<IAccessor> elements;
};

// A list whose elements each travel as a message of their own, in the fields that the element's slots are
// bound to. Read-only slots are not sent.
class SMulti : public AValueSlot<vector<unsigned char>, AMulti> {
public:
    SMulti& id(nv::message_array_id field);
    SMulti& id(nv::message_array_id field, nv::bool_id present); // `present` is false for an empty list

    void realize(SlotMaster* master) override;
    void dtor(void* record) override;
    void copy(void* toRecord, const void* fromRecord) override;

private:
    InnerFields* travelling = nullptr; // the element's slots that travel; kept by this slot's binder
};

class SMultiNumber : public AValueSlot<vector<unsigned>, AMulti> {
public:
    SMultiNumber& id(nv::u32_array_id field);
    SMultiNumber& id(nv::bool_array_id field);

    unsigned initialCount = 0; // a new record has this many elements, each with the element slot's default

protected:
    vector<unsigned> initial() override;
};

class SMultiIPAddress : public SMultiNumber {
public:
    SMultiIPAddress& id(nv::be32_array_id field);
};

// A list whose member is the array of its field, unchanged.
template<class Element, class FieldID> class SMultiOf : public AValueSlot<vector<Element>, AMulti> {
public:
    SMultiOf& id(FieldID field);

    void realize(SlotMaster* master) override { AValueSlot<vector<Element>, AMulti>::realize(master); }
};

using SMultiIP6Address = SMultiOf<IP6Address, nv::addr6_array_id>;
using SMultiBigNumber = SMultiOf<unsigned long long, nv::u64_array_id>;
using SMultiString = SMultiOf<string, nv::string_array_id>;
using SMultiRaw = SMultiOf<vector<unsigned char>, nv::raw_array_id>;
template<> SMultiIP6Address& SMultiIP6Address::id(nv::addr6_array_id field);
template<> SMultiBigNumber& SMultiBigNumber::id(nv::u64_array_id field);
template<> SMultiString& SMultiString::id(nv::string_array_id field);
template<> void SMultiString::realize(SlotMaster* master);
template<> SMultiRaw& SMultiRaw::id(nv::raw_array_id field);

// A list that travels as bits: each element is the number of a bit that is set in `plain` or in `negated`.
class SMultiTristate : public AValueSlot<NumberPair, AMulti> {
public:
    SMultiTristate& id(nv::u32_id plain, nv::u32_id negated = nv::u32_id(0xFFFFFFFF));
};

struct PlainAndNegated {
    vector<unsigned> plain, negated;
};

// A list of stristate that travels as two arrays: the plain values, and the negated values.
class SMultiTristateArray : public AValueSlot<PlainAndNegated, AMulti> {
public:
    SMultiTristateArray& id(nv::u32_array_id plain, nv::u32_array_id negated);
};

SMulti& smulti(const char* name = nullptr);
SMultiNumber& smultiNumber(const char* name = nullptr);
SMultiNumber& smultiNumberRange(const char* name = nullptr); // two numbers for each element
SMultiIPAddress& smultiIPAddress(const char* name = nullptr);
SMultiIPAddress& smultiNetwork(const char* name = nullptr); // two addresses for each element
SMultiIP6Address& smultiIP6Address(const char* name = nullptr);
SMultiBigNumber& smultiBigNumber(const char* name = nullptr);
SMultiString& smultiString(const char* name = nullptr);
SMultiRaw& smultiRaw(const char* name = nullptr);
SMultiTristate& smultiTristate(const char* name = nullptr); // a list of stristate, in two bit fields
SMultiTristate& smultiBits(const char* name = nullptr);     // a list of senum, in one bit field
SMultiTristateArray& smultiTristateArray(const char* name = nullptr);
