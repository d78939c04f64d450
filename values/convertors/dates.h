#pragma once

#include "base/iconvertor.h"
#include "base/numberpair.h"

// Dates, "Jan/31/2020", and times of day, "12:30:00", all in UTC. A date counts the seconds since 1970 in 32
// unsigned bits, so it ends in February 2106.

constexpr unsigned secondsOfDay = 24 * 60 * 60;

IConvertor* dateConvertor();        // with the time, when it isn't midnight
IConvertor* dateAndTimeConvertor(); // over a NumberPair: the date at midnight, then the time of day
IConvertor* timezoneConvertor();    // "+02:00": signed seconds east of UTC

// These two show and change their own part of one moment.
constexpr unsigned noMoment = 0xFFFFFFFF;               // has no other part to keep
IConvertor* clockDateConvertor(bool mayBeNone = false); // then the empty text stands for noMoment
IConvertor* clockTimeConvertor();

string date2string(unsigned seconds, bool withTime);
string timezone2string(int offset);

// The readers write their result only when the whole text is right.
bool string2date(std::string_view text, unsigned* seconds);
bool string2time(std::string_view text, unsigned* sinceMidnight);
bool string2dateTime(std::string_view text, NumberPair* dateAndTime);
bool string2timezone(std::string_view text, int* offset);
