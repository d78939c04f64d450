#pragma once

#include "gen/slots/single/number.h"

// Durations and moments. A named value is shown and typed by its name. Dates count the seconds since 1970.

// "1d 02:03:04"
class SInterval : public ANumericSlot<unsigned> {
public:
    SInterval& id(nv::u32_id field);
    void setDefault(unsigned value) { def = value; }

    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;
    int getFieldWidth() override { return 11; }

    unsigned scale = 1; // the value, the limits and the default count 1/scale seconds
    unsigned min = 0, max = 0xFFFFFFFF;
    unsigned def = 0;

protected:
    unsigned initial() override { return def; }
};

// A moment of the router's uptime, shown as the time that has passed since. In a new record it is "never",
// which shows as an empty text.
class SAge : public ANumericSlot<unsigned> {
public:
    SAge& id(nv::u32_id field);

    IConvertor* createConvertor() override;
    IFilter* createFilterFor(IEnum* names) override;
    int getFieldWidth() override { return 11; }

    unsigned scale = 1;      // the value counts 1/scale seconds
    bool countsDown = false; // it lies ahead, and shows the time that remains; none once it has passed

protected:
    unsigned initial() override;
};

class SDate : public ANumericSlot<unsigned> {
public:
    SDate& id(nv::u32_id field);

    IConvertor* createConvertor() override;
    int getFieldWidth() override { return 12; }
};

// The member is a pair: the date at midnight, and the seconds since that midnight. Named values stand for
// dates.
class SDateAndTime : public ANumericSlot<NumberPair> {
public:
    SDateAndTime& id(nv::u32_id moment);
    SDateAndTime& id(nv::u32_id date, nv::u32_id timeOfDay);
    void setDefault(unsigned date) { def = date; }

    IConvertor* createConvertor() override;
    int getFieldWidth() override { return 12; }

    unsigned def = 0;
    bool today = false; // a new record starts with today's date in place of `def`

protected:
    NumberPair initial() override;
};

SInterval& sinterval(const char* name = nullptr);
SAge& sage(const char* name = nullptr);
SDate& sdate(const char* name = nullptr);
SDateAndTime& sdateAndTime(const char* name = nullptr);

// The date and the time of day of a clock. With any default other than 0, a new record starts with the
// current date or time. A date whose default is 0xFFFFFFFF shows that value as an empty text.
SNumber& sclockDate(const char* name = nullptr);
SNumber& sclockTime(const char* name = nullptr);
// The same for the router's own clock, which runs on by itself: sent only when the user has entered it.
SNumber& srunningDate(const char* name = nullptr);
SNumber& srunningTime(const char* name = nullptr);
