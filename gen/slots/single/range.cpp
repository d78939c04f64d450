#include "gen/slots/single/range.h"

#include "values/convertors/lists.h"
#include "values/convertors/ranges.h"
#include "values/filters/filters.h"

SNumberRange& SNumberRange::id(nv::u32_id low, nv::u32_id high) {
    return bound(*this, createU32PairField(getMbr(), low, high));
}

NumberPair SNumberRange::initial() {
    return defLow > defHigh ? NumberPair{min, max} : NumberPair{defLow, defHigh};
}
IConvertor* SNumberRange::createConvertor() { return rangeConvertor(base, min, max); }
IFilter* SNumberRange::createFilterFor(IEnum*) { return rangeFilter(getMbr()); }

SIntegerRange& SIntegerRange::id(nv::u32_id low, nv::u32_id high) {
    return bound(*this, createU32PairField(getMbr(), low, high));
}

NumberPair SIntegerRange::initial() {
    if (defLow > defHigh) return {unsigned(min), unsigned(max)};
    return {unsigned(defLow), unsigned(defHigh)};
}

IConvertor* SIntegerRange::createConvertor() { return integerRangeConvertor(min, max); }
IFilter* SIntegerRange::createFilterFor(IEnum*) { return integerRangeFilter(getMbr()); }

SNumberList& SNumberList::id(nv::u32_array_id field) {
    return bound(*this, createU32ArrayField(getMbr(), field));
}
IConvertor* SNumberList::createConvertor() { return numberListConvertor(base, min, max); }

IFilter* SNumberList::createFilterFor(IEnum* names) {
    return multiFilter(getMbr(), arrayAccessor(), numberFilter({0, mbr_type<unsigned>()}, base, names));
}

SNumberRangeList& SNumberRangeList::id(nv::u32_array_id field) {
    return bound(*this, createU32ArrayField(getMbr(), field));
}

vector<unsigned> SNumberRangeList::initial() {
    if (defLow == defHigh) return {};
    return {defLow, defHigh};
}

IConvertor* SNumberRangeList::createConvertor() {
    return rangeListConvertor(base, min, max, defLow, defHigh, namedValues());
}

IFilter* SNumberRangeList::createFilterFor(IEnum*) {
    return multiFilter(getMbr(), pairArrayAccessor(), rangeFilter({0, mbr_type<NumberPair>()}));
}

SNumberRange& snumberRange(const char* name) { return declareSlot<SNumberRange>(name); }
SIntegerRange& sintegerRange(const char* name) { return declareSlot<SIntegerRange>(name); }
SNumberList& snumberList(const char* name) { return declareSlot<SNumberList>(name); }
SNumberRangeList& snumberRangeList(const char* name) { return declareSlot<SNumberRangeList>(name); }
