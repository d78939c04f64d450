#pragma once

#include "base/iconvertor.h"
#include "base/numberpair.h"

// Dates, "Jan/31/2020", and times of day, "12:30:00", all in UTC. A date counts the seconds since 1970 in 32
// unsigned bits, so it ends in February 2106.

constexpr unsigned secondsOfDay = 24 * 60 * 60;

IConvertor* dateConvertor();        // with the time, when it isn't midnight
IConvertor* dateAndTimeConvertor(); // over a NumberPair: the date at midnight, then the time of day
IConvertor* timezoneConvertor();    // "+02:00": signed seconds east of UTC

// The two clock convertors share one value, a moment. Each shows and changes only its part: the date, or the
// time of day.
constexpr unsigned noMoment = 0xFFFFFFFF;               // when one part is set, the other starts as 0
IConvertor* clockDateConvertor(bool mayBeNone = false); // mayBeNone: an empty text stands for noMoment
IConvertor* clockTimeConvertor();

string date2string(unsigned seconds, bool withTime);
string timezone2string(int offset);

// These functions write their result only when the whole text is valid.
bool string2date(std::string_view text, unsigned* seconds);
bool string2time(std::string_view text, unsigned* sinceMidnight);
bool string2dateTime(std::string_view text, NumberPair* dateAndTime);
bool string2timezone(std::string_view text, int* offset);
