#pragma once

#include <climits>

#include "gen/slots/kit/valueslot.h"

// Fields that hold one number.

// A number of 32 bits. Its default counts as "not set". If no default is given, the minimum is the default.
class SNumber : public ANumericSlot<unsigned> {
public:
    SNumber& id(nv::u32_id field);
    SNumber& id(nv::u32_id field, unsigned scale); // the value is the field times the scale
    SNumber& id(nv::bool_id field);                // 0 or 1
    void setDefault(unsigned value) { def = unsetValue = value, defSet = true; }

    void realize(SlotMaster* master) override;
    void ctor(void* record) override;
    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;
    using ATextSlot::createView;
    IView* createView(void* record, bool readOnlyWindow) override;

    // `def` is the value of a new or cleared field; `unsetValue` is the value that counts as "not set".
    unsigned def = 0xFFFFFFFF, unsetValue = 0xFFFFFFFF;
    unsigned base = 10; // 16: shown and typed in hexadecimal
    unsigned min = 0, max = 0xFFFFFFFF;
    bool defSet = false; // setDefault has been called

protected:
    unsigned initial() override { return def; }
};

// A number that differs from its base class only in its text form. `min` and `max` have no effect on it: the
// convertor isn't given them.
template<auto createForm, class Family = SNumber> class WrittenAs : public Family {
public:
    IConvertor* createConvertor() override { return createForm(); }
};

SNumber& snumber(const char* name = nullptr);   // a named value shows as "80 (http)"
SNumber& sinteger(const char* name = nullptr);  // signed, with a default of 0
SNumber& sunit(const char* name = nullptr);     // "64k"
SNumber& sas(const char* name = nullptr);       // an autonomous system, which starts at 0
SNumber& stimezone(const char* name = nullptr); // "+02:00"
// These are only shown, and can't be edited.
SNumber& sdecimal(const char* name = nullptr); // "1 234 567"
SNumber& sbytes(const char* name = nullptr);   // a size, shown with its unit
SNumber& skbytes(const char* name = nullptr);  // the value counts kilobytes
SNumber& sbitrate(const char* name = nullptr);

// 64 bits, without limits and without a default.
class SBigNumber : public ANumericSlot<unsigned long long> {
public:
    SBigNumber& id(nv::u64_id field);
    SBigNumber& id(nv::u64_array_id field);           // the value is the array's first element
    SBigNumber& id(nv::u32_id field, unsigned scale); // the value is the field times the scale

    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;
};

SBigNumber& sbigNumber(const char* name = nullptr);
SBigNumber& sbigUnit(const char* name = nullptr);
// These are only shown, and can't be edited.
SBigNumber& sbigDecimal(const char* name = nullptr);
SBigNumber& sbigBytes(const char* name = nullptr);
SBigNumber& sbigBitrate(const char* name = nullptr);

// A signed number with decimals. The value, the default and the limits count units of the last decimal: with
// a scale of 100, 150 is 1.5.
class SFixedPoint : public ANumericSlot<int> {
public:
    static constexpr unsigned noBar = 0xFFFFFFFF;

    SFixedPoint& id(nv::u32_id field);
    void setDefault(int value) { def = value; }

    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;
    IColumn* createColumn() override;

    int def = 0;
    unsigned scale = 1; // 10, 100 or 1000 for one to three decimals
    int min = INT_MIN, max = INT_MAX;
    int barOffset = 0; // added to the value to give the length of the bar
    // Unless noBar, the column is a bar, which is full when the value plus barOffset reaches this number.
    unsigned barScale = noBar;

protected:
    int initial() override { return def < min ? min : def; }
};

SFixedPoint& sfixedPoint(const char* name = nullptr);
