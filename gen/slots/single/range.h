#pragma once

#include <climits>

#include "gen/slots/kit/valueslot.h"

// Ranges and lists of numbers that are typed as one text. `min` and `max` hold for every number in the text,
// and `base` is the base in which the numbers are written.

// "100-200". Without a default it starts as the whole range from `min` to `max`.
class SNumberRange : public ANumericSlot<NumberPair> {
public:
    SNumberRange& id(nv::u32_id low, nv::u32_id high);
    void setDefault(unsigned low, unsigned high) { defLow = low, defHigh = high; }

    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;

    unsigned base = 10;
    unsigned min = 0, max = 0xFFFFFFFF;
    unsigned defLow = 1, defHigh = 0; // low above high: no default

protected:
    NumberPair initial() override;
};

// The same with signs: "-5..5".
class SIntegerRange : public ANumericSlot<NumberPair> {
public:
    SIntegerRange& id(nv::u32_id low, nv::u32_id high);
    void setDefault(int low, int high) { defLow = low, defHigh = high; }

    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;

    int min = INT_MIN, max = INT_MAX;
    int defLow = 1, defHigh = 0; // low above high: no default

protected:
    NumberPair initial() override;
};

// "1,2,3"
class SNumberList : public ANumericSlot<vector<unsigned>> {
public:
    SNumberList& id(nv::u32_array_id field);

    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;
    int getFieldWidth() override { return 22; }

    unsigned base = 10;
    unsigned min = 0, max = 0xFFFFFFFF;
};

// "1-3,7", which travels as 1, 3, 7, 7. It starts empty, or as the one default range.
class SNumberRangeList : public ANumericSlot<vector<unsigned>> {
public:
    SNumberRangeList& id(nv::u32_array_id field);
    void setDefault(unsigned low, unsigned high) { defLow = low, defHigh = high; }

    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;

    unsigned base = 10;
    unsigned min = 0, max = 0xFFFFFFFF;
    unsigned defLow = 0, defHigh = 0; // equal: no default

protected:
    vector<unsigned> initial() override;
};

SNumberRange& snumberRange(const char* name = nullptr);
SIntegerRange& sintegerRange(const char* name = nullptr);
SNumberList& snumberList(const char* name = nullptr);
SNumberRangeList& snumberRangeList(const char* name = nullptr);
