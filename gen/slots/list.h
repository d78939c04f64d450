#pragma once

#include "base/ip6address.h"
#include "gen/slots/valueslot.h"

class InnerFields;
class RecordLayout;

// Fields that hold a list, with a line of the form for each element:
//
//     smultiIPAddress("Servers").id(3_be32s) | of(sipAddress() | nonZero) | maxEntries(4)
//
// The element slot shows, edits and filters one element, which is a small record of its own. It must be of a
// kind that fits the list.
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

    ATextSlot& element() const;              // a list without one is a wrong declaration
    void placeElement(RecordLayout& layout); // behind what the layout has; its realize does it for a new one

    ATextSlot* elementSlot = nullptr;
    unsigned minCount = 0;
    unsigned maxCount = 30;   // 0: nothing can be added or removed
    bool sharedField = false; // the form has it twice: only the one that is shown validates and stores

protected:
    virtual IAccessor* createAccessor() { return nullptr; } // when it is first needed and none was given

private:
    Reference<IAccessor> elements;
};

// Each element travels as a message of its own, in the fields that its slots are bound to. Read-only slots
// are not sent.
class SMulti : public AValueSlot<vector<unsigned char>, AMulti> {
public:
    SMulti& id(nv::message_array_id field);
    SMulti& id(nv::message_array_id field, nv::bool_id present); // false stands for an empty list

    void realize(SlotMaster* master) override;
    void dtor(void* record) override;
    void copy(void* toRecord, const void* fromRecord) override;

private:
    InnerFields* travelling = nullptr; // its binder's
};

class SMultiNumber : public AValueSlot<vector<unsigned>, AMulti> {
public:
    SMultiNumber& id(nv::u32_array_id field);
    SMultiNumber& id(nv::bool_array_id field);

    unsigned initialCount = 0; // a new record has so many of its element's default

protected:
    vector<unsigned> initial() override;
};

class SMultiIPAddress : public SMultiNumber {
public:
    SMultiIPAddress& id(nv::be32_array_id field);
};

// A list that is just what its field holds.
template<class Element, class FieldID> class SMultiOf : public AValueSlot<vector<Element>, AMulti> {
public:
    SMultiOf& id(FieldID field);
};

using SMultiIP6Address = SMultiOf<IP6Address, nv::addr6_array_id>;
using SMultiBigNumber = SMultiOf<unsigned long long, nv::u64_array_id>;
using SMultiString = SMultiOf<string, nv::string_array_id>;
using SMultiRaw = SMultiOf<vector<unsigned char>, nv::raw_array_id>;
template<> SMultiIP6Address& SMultiIP6Address::id(nv::addr6_array_id field);
template<> SMultiBigNumber& SMultiBigNumber::id(nv::u64_array_id field);
template<> SMultiString& SMultiString::id(nv::string_array_id field);
template<> SMultiRaw& SMultiRaw::id(nv::raw_array_id field);

// The elements are the numbers of bits.
class SMultiTristate : public AValueSlot<NumberPair, AMulti> {
public:
    SMultiTristate& id(nv::u32_id plain, nv::u32_id negated = nv::u32_id(0xFFFFFFFF));
};

struct PlainAndNegated {
    vector<unsigned> plain, negated;
};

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
SMultiTristate& smultiTristate(const char* name = nullptr); // of stristate, in two fields
SMultiTristate& smultiBits(const char* name = nullptr);     // of senum, in one
SMultiTristateArray& smultiTristateArray(const char* name = nullptr);
