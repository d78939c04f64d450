#pragma once

#include "base/iconvertor.h"
#include "values/kit/writer.h"

// Numbers that people type: plain numbers, numbers with units (10k, 2M), and decimals, which are stored
// multiplied by a divisor (1.25 as 125 with a divisor of 100). A number too large for the value's type is
// refused; nothing wraps around.

// `noValue` is the value that means "not set", and `clearValue` is what clear() stores. If `clearValue` lies
// outside the limits, it is shown as `min`.
IConvertor* numberConvertor(unsigned base, unsigned min, unsigned max, unsigned noValue, unsigned clearValue);
// As numberConvertor, but a `clearValue` outside the limits is shown as the nearer limit. A `clearValue` of
// 0x7FFFFFFF stands for `min`.
IConvertor* integerConvertor(int min, int max, int noValue, int clearValue);
IConvertor* unitConvertor(unsigned min, unsigned max);
IConvertor* bigUnitConvertor(unsigned long long min, unsigned long long max);
IConvertor* bigNumberConvertor();
// The limits and the `clearValue` are in stored units. Without a `clearValue`, 0 or the nearer limit is
// stored.
IConvertor* fixedPointConvertor(unsigned divisor, int min, int max);
IConvertor* fixedPointConvertor(unsigned divisor, int min, int max, int clearValue);

// Numbers are printed in base 16 or 10; any other base is used only for reading.
constexpr unsigned shownBase(unsigned base) { return base == 16 ? 16 : 10; }
string number2string(unsigned value, unsigned base);
string integer2string(int value);
string unit2string(unsigned value);
string bigUnit2string(unsigned long long value);
string fixed2string(int value, unsigned divisor);
string fraction2string(unsigned value, unsigned divisor); // only the point and the decimals: ".05"

// These functions write their result only when the whole text is valid.
bool string2unit(std::string_view text, unsigned* value);
bool string2bigUnit(std::string_view text, unsigned long long* value);
bool string2u64(std::string_view text, unsigned long long* value); // digits and nothing else
bool string2fixed(std::string_view text, int* value, unsigned divisor);

// For convertors whose texts contain a decimal, such as the seconds of an interval.
inline unsigned partsOfOne(unsigned divisor) { return divisor ? divisor : 1; } // a divisor of 0 counts as 1
void addFraction(ShortText& text, unsigned value, unsigned divisor);
bool readFixed(std::string_view text, long long& value, unsigned divisor);
