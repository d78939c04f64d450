/*
 * Implements the slots that hold one number: 32 bits, 64 bits, or a signed number with decimals.
 * Most of the kinds declared at the end share the storage and fields of SNumber or SBigNumber and
 * replace just the convertor, so the same member can read as a size, a rate or a time zone. The
 * default must be settled before a slot is realized, because new records and the convertor both
 * rely on it.
 */
#include "gen/slots/single/number.h"

#include "ui/columns/columns.h"
#include "ui/view/hiddenview.h"
#include "ui/view/views.h"
#include "values/convertors/bgp.h"
#include "values/convertors/choices.h"
#include "values/convertors/dates.h"
#include "values/convertors/numbers.h"
#include "values/convertors/rates.h"
#include "values/filters/filters.h"

SNumber& SNumber::id(nv::u32_id field) { return bound(*this, createU32Field(getMbr(), field)); }
SNumber& SNumber::id(nv::bool_id field) { return bound(*this, createBoolNumberField(getMbr(), field)); }
// The member has 32 bits, so the product must fit: with a scale of 1000, the largest field that
// does is 4294967. SBigNumber has the same overload over 64 bits.
SNumber& SNumber::id(nv::u32_id field, unsigned scale) {
    return bound(*this, createScaledU32Field(getMbr(), field, scale));
}

void SNumber::realize(SlotMaster* master) {
    // Must come before the base class's realize. With min 1 and no default, def and unsetValue
    // both become 1. An unsetValue assigned without setDefault is overwritten here, so assign a
    // different one after calling setDefault.
    if (!defSet) setDefault(min);
    AValueSlot::realize(master);
}

// A number that serves as an senum's otherSlot is never realized, and so may have no default. It then leaves
// the senum's default in the member.
void SNumber::ctor(void* record) {
    if (defSet) AValueSlot::ctor(record);
}

// The limits and the default go to the inner convertor; names are only wrapped round it.
IConvertor* SNumber::createConvertor() {
    IConvertor* const number = numberConvertor(base, min, max, unsetValue, def);
    return values ? namedNumberConvertor(namedValues(), number) : number;
}

IFilter* SNumber::createFilterFor(IEnum* names) { return numberFilter(getMbr(), base, names); }

// Only an editable slot with named values needs the combo box. Without names, or for a reader, the
// text view of ATextSlot does.
IView* SNumber::createView(void* record, bool readOnlyWindow) {
    if (hidden) return new HiddenView(memberIn(record));
    if (!values || !isEditable(readOnlyWindow)) return ATextSlot::createView(record, readOnlyWindow);
    return withDefault(
        numberComboView(label(), memberIn(record), getConvertor(), namedValues(), sorted, getFieldWidth()),
        record);
}

SBigNumber& SBigNumber::id(nv::u64_id field) { return bound(*this, createU64Field(getMbr(), field)); }
SBigNumber& SBigNumber::id(nv::u64_array_id field) {
    return bound(*this, createU64ArrayHeadField(getMbr(), field));
}
// The product may exceed 32 bits: a field of 5000000 with a scale of 1024 gives 5120000000.
SBigNumber& SBigNumber::id(nv::u32_id field, unsigned scale) {
    return bound(*this, createScaledBigField(getMbr(), field, scale));
}

IConvertor* SBigNumber::createConvertor() { return bigNumberConvertor(); }
IFilter* SBigNumber::createFilterFor(IEnum*) { return bigNumberFilter(getMbr()); }

SFixedPoint& SFixedPoint::id(nv::u32_id field) { return bound(*this, createU32Field(getMbr(), field)); }
// Passes initial() and not def, so that the convertor gets the same default as a new record: with
// def 0 and min 50, both use 50, which is 0.5 at a scale of 100.
IConvertor* SFixedPoint::createConvertor() { return fixedPointConvertor(scale, min, max, initial()); }
IFilter* SFixedPoint::createFilterFor(IEnum*) { return fixedPointFilter(getMbr(), scale); }

IColumn* SFixedPoint::createColumn() {
    if (barScale == noBar) return ATextSlot::createColumn();
    // With barOffset 100 and barScale 200, a value of 50 gives a length of 150 out of 200.
    IColumn* const bar = createBarColumn(getMbr(), scale, barOffset, barScale);
    // The bar replaces the column of ATextSlot, so the slot's condition has to be put round it
    // here.
    return cond ? underCondition(bar) : bar;
}

namespace {

class SInteger : public SNumber {
public:
    // The limits are kept as unsigned: INT_MIN becomes 2147483648, which is above max. Without the
    // explicit 0, realize would take that min as the default. setDefault also moves unsetValue
    // away from 0xFFFFFFFF, which is -1 when read as signed.
    SInteger() {
        min = INT_MIN;
        max = INT_MAX;
        setDefault(0);
    }

    // Signed forms of the convertor and filter are needed, as the unsigned ones would take -1 for
    // 4294967295 and find min above max.
    IConvertor* createConvertor() override { return integerConvertor(min, max, unsetValue, def); }
    IFilter* createFilterFor(IEnum*) override { return integerFilter(getMbr()); }
};

// A new record starts at 0 whatever min or setDefault say, since def isn't consulted.
class SAS : public WrittenAs<asConvertor> {
protected:
    unsigned initial() override { return 0; }
};

// WrittenAs calls its function without arguments, so these two fix the limits, at the whole range
// of the type.
IConvertor* anyUnitConvertor() { return unitConvertor(0, UINT_MAX); }
IConvertor* anyBigUnitConvertor() { return bigUnitConvertor(0, ULLONG_MAX); }

using STimezone = WrittenAs<timezoneConvertor>;
using SUnit = WrittenAs<anyUnitConvertor>;
using SDecimal = WrittenAs<decimalConvertor>;
using SBytes = WrittenAs<bytesConvertor>;
using SKbytes = WrittenAs<kbytesConvertor>;
using SBitrate = WrittenAs<bitrateConvertor>;
using SBigUnit = WrittenAs<anyBigUnitConvertor, SBigNumber>;
using SBigDecimal = WrittenAs<bigDecimalConvertor, SBigNumber>;
using SBigBytes = WrittenAs<bigBytesConvertor, SBigNumber>;
using SBigBitrate = WrittenAs<bigBitrateConvertor, SBigNumber>;

} // namespace

SNumber& snumber(const char* name) { return declareSlot<SNumber>(name); }
SNumber& sinteger(const char* name) { return declareSlot<SInteger>(name); }
// Although the convertor ignores min, realize still takes it as the default: with min 1, a new
// record starts at 1.
SNumber& sunit(const char* name) { return declareSlot<SUnit>(name); }
SNumber& sas(const char* name) { return declareSlot<SAS>(name); }
SNumber& stimezone(const char* name) { return declareSlot<STimezone>(name); }
SNumber& sdecimal(const char* name) { return declareSlot<SDecimal>(name); }
SNumber& sbytes(const char* name) { return declareSlot<SBytes>(name); }
SNumber& skbytes(const char* name) { return declareSlot<SKbytes>(name); }
SNumber& sbitrate(const char* name) { return declareSlot<SBitrate>(name); }
SBigNumber& sbigNumber(const char* name) { return declareSlot<SBigNumber>(name); }
SBigNumber& sbigUnit(const char* name) { return declareSlot<SBigUnit>(name); }
SBigNumber& sbigDecimal(const char* name) { return declareSlot<SBigDecimal>(name); }
SBigNumber& sbigBytes(const char* name) { return declareSlot<SBigBytes>(name); }
SBigNumber& sbigBitrate(const char* name) { return declareSlot<SBigBitrate>(name); }
// The scale must be set before the convertor, filter or bar is created, as each is given its
// current value.
SFixedPoint& sfixedPoint(const char* name) { return declareSlot<SFixedPoint>(name); }
