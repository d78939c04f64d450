#pragma once

#include "base/iconvertor.h"
#include "values/kit/writer.h"

// Numbers that people type: plain ones, with units (10k, 2M), and decimals kept as whole numbers of their
// last place. What doesn't fit the value is refused; nothing wraps.

// A value of `clearValue` outside the limits shows the nearest thing people may type; `noValue` means "not
// set".
IConvertor* numberConvertor(unsigned base, unsigned min, unsigned max, unsigned noValue, unsigned clearValue);
// As above; a clearValue of 0x7FFFFFFF stands for the minimum.
IConvertor* integerConvertor(int min, int max, int noValue, int clearValue);
IConvertor* unitConvertor(unsigned min, unsigned max);
IConvertor* bigUnitConvertor(unsigned long long min, unsigned long long max);
IConvertor* bigNumberConvertor();
IConvertor* fixedPointConvertor(unsigned divisor, int min, int max); // limits in stored units

constexpr unsigned shownBase(unsigned base) { return base == 16 ? 16 : 10; } // other bases only read
string number2string(unsigned value, unsigned base);
string integer2string(int value);
string unit2string(unsigned value);
string bigUnit2string(unsigned long long value);
string fixed2string(int value, unsigned divisor);
string fraction2string(unsigned value, unsigned divisor); // ".05": what is left of the value after whole ones

// The readers write their result only when the whole text is right.
bool string2unit(std::string_view text, unsigned* value);
bool string2bigUnit(std::string_view text, unsigned long long* value);
bool string2u64(std::string_view text, unsigned long long* value); // digits and nothing else
bool string2fixed(std::string_view text, int* value, unsigned divisor);

// For kinds that put these numbers into longer texts.
inline unsigned partsOfOne(unsigned divisor) { return divisor ? divisor : 1; } // a divisor of 0 counts as 1
void addFraction(ShortText& text, unsigned value, unsigned divisor);
bool readFixed(std::string_view text, long long& value, unsigned divisor);
