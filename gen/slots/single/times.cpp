#include "gen/slots/single/times.h"

#include <ctime>

#include "gen/slots/single/passwordstate.h"
#include "values/convertors/age.h"
#include "values/convertors/alternatives.h"
#include "values/convertors/choices.h"
#include "values/convertors/dates.h"
#include "values/convertors/intervals.h"
#include "values/filters/filters.h"
#include "values/kit/wrapper.h"

namespace {

NumberPair currentDateAndTime() {
    const auto now = unsigned(std::time(nullptr));
    return {now - now % secondsOfDay, now % secondsOfDay};
}

IConvertor* withNamesOf(ATextSlot& slot, IConvertor* convertor) {
    return slot.values ? namedValueConvertor(slot.namedValues(), convertor) : convertor;
}

// A named value sets only the date, so the time of day that was there before is cleared first.
class NamedDateConvertor : public Wrapper {
public:
    using Wrapper::Wrapper;

    bool parse(void* value, const string& text) override {
        if (isValid(text)) static_cast<NumberPair*>(value)->second = 0;
        return inner->parse(value, text);
    }
};

class SClockDate : public SNumber {
public:
    IConvertor* createConvertor() override { return clockDateConvertor(def == noMoment); }

protected:
    unsigned initial() override { return def ? currentDateAndTime().first : 0; }
};

class SClockTime : public WrittenAs<clockTimeConvertor> {
protected:
    unsigned initial() override { return def ? currentDateAndTime().second : 0; }
    bool startsZeroed() override { return !def; }
};

template<class Clock> class SRunning : public Clock {
public:
    void realize(SlotMaster* master) override {
        Clock::realize(master);
        addRunningState(*this, master);
    }
};

} // namespace

SInterval& SInterval::id(nv::u32_id field) { return bound(*this, createU32Field(getMbr(), field)); }
IConvertor* SInterval::createConvertor() { return withNamesOf(*this, intervalConvertor(min, max, scale)); }
IFilter* SInterval::createFilterFor(IEnum*) { return intervalFilter(getMbr(), scale); }

SAge& SAge::id(nv::u32_id field) { return bound(*this, createU32Field(getMbr(), field)); }
unsigned SAge::initial() { return neverHappened; }
IConvertor* SAge::createConvertor() {
    return withNamesOf(*this, countsDown ? countdownConvertor(scale) : ageConvertor(scale));
}
IFilter* SAge::createFilterFor(IEnum*) {
    return countsDown ? countdownFilter(getMbr(), scale) : ageFilter(getMbr(), scale);
}

SDate& SDate::id(nv::u32_id field) { return bound(*this, createU32Field(getMbr(), field)); }
IConvertor* SDate::createConvertor() { return dateConvertor(); }

SDateAndTime& SDateAndTime::id(nv::u32_id moment) {
    return bound(*this, createSplitU32Field(getMbr(), moment, secondsOfDay));
}

SDateAndTime& SDateAndTime::id(nv::u32_id date, nv::u32_id timeOfDay) {
    return bound(*this, createU32PairField(getMbr(), date, timeOfDay));
}

NumberPair SDateAndTime::initial() { return {today ? currentDateAndTime().first : def, 0}; }

IConvertor* SDateAndTime::createConvertor() {
    if (!values) return dateAndTimeConvertor();
    return new NamedDateConvertor(
        altConvertor({{0, mbr_type<unsigned>()}, {0, mbr_type<NumberPair>()}},
                     {enumConvertor(namedValues(), 0, false), dateAndTimeConvertor()}));
}

SInterval& sinterval(const char* name) { return declareSlot<SInterval>(name); }
SAge& sage(const char* name) { return declareSlot<SAge>(name); }
SDate& sdate(const char* name) { return declareSlot<SDate>(name); }
SDateAndTime& sdateAndTime(const char* name) { return declareSlot<SDateAndTime>(name); }
SNumber& sclockDate(const char* name) { return declareSlot<SClockDate>(name); }
SNumber& sclockTime(const char* name) { return declareSlot<SClockTime>(name); }
SNumber& srunningDate(const char* name) { return declareSlot<SRunning<SClockDate>>(name); }
SNumber& srunningTime(const char* name) { return declareSlot<SRunning<SClockTime>>(name); }
