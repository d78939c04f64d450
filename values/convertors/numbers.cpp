/*
 * Converts plain numbers, numbers with a unit and fixed point decimals between stored values and
 * text. The convertor classes hold limits and special values, while most of the text work is done
 * by functions that can also be called directly. Units are read and printed from one table, and
 * fixed point values share addFraction and readFixed. Parsers compute in a wider type or with an
 * overflow check, and store the result only once it is known to fit.
 */
#include "values/convertors/numbers.h"

#include <algorithm>

#include "values/kit/limits.h"
#include "values/kit/reader.h"

namespace {

std::string_view nameOfBase(unsigned base) {
    switch (base) {
    case 2:
        return "binary";
    case 10:
        return "decimal";
    case 16:
        return "hexadecimal";
    default:
        // An empty name makes describe() fall back to the number itself, as in "8 base".
        return {};
    }
}

// Two special values are kept apart: noValue decides isSet() and is stored by setNoValue(), while
// clear() stores clearValue. They may differ, so a cleared value can count as set.
template<class T> class NumberConvertor : public LimitedConvertor<T> {
public:
    NumberConvertor(unsigned base, T min, T max, T noValue, T clearValue)
        : LimitedConvertor<T>(min, max), base(base), noValue(noValue), clearValue(clearValue) {}

    bool isSet(const void* value) override { return valueAt<T>(value) != noValue; }
    void clear(void* value) override { setValueAt(value, clearValue); }
    void setNoValue(void* value) override { setValueAt(value, noValue); }

    string describe() override {
        // The signed form doesn't mention a base, because integerConvertor, which creates it,
        // passes 10.
        if constexpr (std::is_signed_v<T>)
            return describeLimits({"integer greater then ", "ingeger in range ", "integer"}, this->min,
                                  this->max);
        ShortText text;
        if (const auto name = nameOfBase(base); !name.empty())
            text << name;
        else
            text << base << " base";
        describeLimits(text, {" number greater then ", " number in range ", " number"}, this->min, this->max,
                       [](T limit) { return limit; });
        return text;
    }

    // False when the text shows a limit in place of the cleared value. With limits 1 to 100 and a
    // clearValue of 0, the text is "1", and reading it back would give 1 instead of 0.
    bool hasTypedForm(const void* value) override { return shown(valueAt<T>(value)) == valueAt<T>(value); }

    int getCategory(const void* value) override {
        return categoryUpTo({10, 100, 1000, 10000}, valueAt<T>(value));
    }
    string getCategoryName(const void* value) override {
        const int category = getCategory(value);
        // Category -1 stands for values above the last step.
        return category == -1 ? "more than 10000" : integer2string(category);
    }

protected:
    string print(const T& value) override {
        ShortText text;
        text.add(shown(value), shownBase(base));
        return text;
    }
    bool read(const string& text, T& value) override { return string2number(text, value, base); }

private:
    // The cleared value may lie outside the limits; a limit is then shown in its place.
    T shown(T value) {
        // Only the cleared value is replaced. Any other value outside the limits is shown as it
        // is.
        if (value != clearValue || this->accepts(value)) return value;
        // With signed limits -10 to 10, a cleared 50 is shown as 10, the nearer limit. Unsigned
        // types take min in either case.
        return std::is_signed_v<T> ? std::max(this->min, std::min(value, this->max)) : this->min;
    }

    const unsigned base;
    const T noValue, clearValue;
};

struct Unit {
    char letter;
    unsigned factor;
};
// The order from large to small matters: printing takes the first unit that fits, and `largest`
// opens the list from its own entry on.
constexpr Unit units[] = {{'G', 1000000000}, {'M', 1000000}, {'k', 1000}};

// Prints the value in the largest unit, up to `largest`, that divides it without a remainder.
string printWithUnit(unsigned long long value, char largest) {
    ShortText text;
    bool allowed = false;
    for (const Unit& unit : units) {
        // Units before `largest` are passed over: with 'M', 2000000000 is printed as "2000M" and
        // not "2G".
        allowed = allowed || unit.letter == largest;
        // Zero is divisible by every factor, so the size test is what keeps it from becoming "0G".
        // 1500000 isn't divisible by a million and is printed as "1500k".
        if (allowed && value >= unit.factor && value % unit.factor == 0)
            return text << value / unit.factor << unit.letter;
    }
    return text << value;
}

// Cuts a unit off the text's end and answers its factor, or 1.
unsigned takeUnit(std::string_view& text, char largest) {
    if (text.empty()) return 1;
    // Setting this bit makes an ASCII capital small, so "10K" and "10k" are the same. Digits
    // already have the bit and stay unchanged.
    const char last = text.back() | 0x20;
    bool allowed = false;
    for (const Unit& unit : units) {
        allowed = allowed || unit.letter == largest;
        // A unit above `largest` is left in the text, where the number parser then meets a letter:
        // "1G" isn't a number for string2unit.
        if (!allowed || (unit.letter | 0x20) != last) continue;
        text.remove_suffix(1);
        return unit.factor;
    }
    return 1;
}

bool readDigitsOnly(std::string_view text, unsigned long long& value) {
    // The test for empty text is needed because all_of is true for no characters. The digit test
    // keeps signs and spaces away from string2number.
    return !text.empty() && std::all_of(text.begin(), text.end(), isDigit) && string2number(text, value);
}

template<class T> class UnitConvertor : public LimitedConvertor<T> {
public:
    using LimitedConvertor<T>::LimitedConvertor;

    string describe() override {
        return describeLimits({"number greater then ", "number in range ", "number"}, this->min, this->max);
    }
    int getCategory(const void* value) override {
        return categoryUpTo({1000, 1000000, 1000000000}, valueAt<T>(value));
    }
    string getCategoryName(const void* value) override {
        const int category = getCategory(value);
        // The category is itself a number and is printed with its unit, so 1000000 is named "1M".
        // Values above the last step share the name "10G".
        return category == -1 ? "10G" : bigUnit2string(category);
    }

protected:
    // The width of the type picks the largest unit, and read() picks its parser in the same way.
    // Keep the two in step, or a printed value may not be readable again.
    string print(const T& value) override { return printWithUnit(value, sizeof value == 8 ? 'G' : 'M'); }
    bool read(const string& text, T& value) override {
        if constexpr (sizeof value == 8)
            return string2bigUnit(text, &value);
        else
            return string2unit(text, &value);
    }
};

class BigNumberConvertor : public ValueConvertor<unsigned long long> {
public:
    string describe() override { return "number"; }

protected:
    string print(const unsigned long long& value) override { return ShortText() << value; }
    bool read(const string& text, unsigned long long& value) override { return string2u64(text, &value); }
};

class FixedPointConvertor : public LimitedConvertor<int> {
public:
    FixedPointConvertor(unsigned divisor, int min, int max, int clearValue)
        : LimitedConvertor(min, max), divisor(divisor), clearValue(clearValue) {}

    // There is no value for "not set" here, so even the cleared value counts as set.
    bool isSet(const void*) override { return true; }
    void clear(void* value) override { setValueAt(value, clearValue); }
    string describe() override { return "fixed point decimal"; }

protected:
    string print(const int& value) override { return fixed2string(value, divisor); }
    bool read(const string& text, int& value) override { return string2fixed(text, &value, divisor); }

private:
    const unsigned divisor;
    const int clearValue;
};

} // namespace

IConvertor* numberConvertor(unsigned base, unsigned min, unsigned max, unsigned noValue,
                            unsigned clearValue) {
    return new NumberConvertor<unsigned>(base, min, max, noValue, clearValue);
}

IConvertor* integerConvertor(int min, int max, int noValue, int clearValue) {
    return new NumberConvertor<int>(10, min, max, noValue, clearValue == 0x7FFFFFFF ? min : clearValue);
}

IConvertor* unitConvertor(unsigned min, unsigned max) { return new UnitConvertor<unsigned>(min, max); }
IConvertor* bigUnitConvertor(unsigned long long min, unsigned long long max) {
    return new UnitConvertor<unsigned long long>(min, max);
}
IConvertor* bigNumberConvertor() { return new BigNumberConvertor; }
IConvertor* fixedPointConvertor(unsigned divisor, int min, int max) {
    // Moves 0 into the limits: for 50 to 200, min(0, 200) is 0 and max(50, 0) is 50.
    return fixedPointConvertor(divisor, min, max, std::max(min, std::min(0, max)));
}
IConvertor* fixedPointConvertor(unsigned divisor, int min, int max, int clearValue) {
    return new FixedPointConvertor(divisor, min, max, clearValue);
}

string number2string(unsigned value, unsigned base) { return ShortText().add(value, shownBase(base)); }
string integer2string(int value) { return ShortText() << value; }
string unit2string(unsigned value) { return printWithUnit(value, 'M'); }
string bigUnit2string(unsigned long long value) { return printWithUnit(value, 'G'); }

string fixed2string(int value, unsigned divisor) {
    // The negation is done in unsigned arithmetic, because the lowest int has no positive
    // counterpart: -2147483648 becomes 2147483648.
    const unsigned magnitude = value < 0 ? 0u - value : value;
    ShortText text;
    // The sign is written by itself, since the whole part may be 0: -5 with a divisor of 100 is
    // "-0.05".
    if (value < 0) text << '-';
    text << magnitude / partsOfOne(divisor);
    if (divisor > 1) addFraction(text, magnitude, divisor);
    return text;
}

string fraction2string(unsigned value, unsigned divisor) {
    ShortText text;
    addFraction(text, value, divisor);
    return text;
}

void addFraction(ShortText& text, unsigned value, unsigned divisor) {
    unsigned places = 1;
    // Counts the digits of the largest remainder. For 100 that is 99, so there are two places, and
    // 105 gives ".05" instead of ".5". The divisor must not be 0, as the remainder is taken with
    // it.
    for (unsigned rest = (divisor - 1) / 10; rest; rest /= 10) ++places;
    text << '.';
    text.padded(value % divisor, places);
}

bool string2unit(std::string_view text, unsigned* value) {
    std::string_view digits = text;
    // The factor is 64 bits wide so that the product can't wrap before the check: 5000M is
    // 5000000000 and is refused.
    const unsigned long long factor = takeUnit(digits, 'M');
    unsigned number;
    if (!string2number(digits, number) || number * factor > 0xFFFFFFFF) return false;
    *value = static_cast<unsigned>(number * factor);
    return true;
}

bool string2bigUnit(std::string_view text, unsigned long long* value) {
    std::string_view digits = text;
    const unsigned factor = takeUnit(digits, 'G');
    unsigned long long number;
    // The builtin returns true if the product doesn't fit in 64 bits, as with 20000000000G. It
    // writes to the local number, so *value keeps its old content.
    if (!readDigitsOnly(digits, number) || __builtin_mul_overflow(number, factor, &number)) return false;
    *value = number;
    return true;
}

bool string2u64(std::string_view text, unsigned long long* value) { return readDigitsOnly(text, *value); }

bool string2fixed(std::string_view text, int* value, unsigned divisor) {
    long long number;
    if (!readFixed(text, number, divisor) || !std::in_range<int>(number)) return false;
    *value = static_cast<int>(number);
    return true;
}

bool readFixed(std::string_view text, long long& value, unsigned divisor) {
    TextReader reader(text);
    TextReader::Digits whole;
    reader.readDigits(whole);
    // Bounds the product below: with a divisor of 1000 it stays under 4.3 million million, far
    // inside a long long.
    if (whole.magnitude > 0xFFFFFFFF) return false;

    // Decimals beyond the last place that is kept are cut.
    unsigned fraction = 0, place = divisor;
    if (!reader.atEnd()) {
        // A divisor of 0 or 1 keeps no decimals, so even the point is refused then.
        if (divisor < 2 || !reader.take('.')) return false;
        for (; isDigit(reader.peek()); reader.skip(1)) {
            // Surplus digits are still read, so that the check for the end passes: "1.259" with a
            // divisor of 100 gives 125.
            if (place < 2) continue;
            fraction = fraction * 10 + (reader.peek() - '0');
            place /= 10;
        }
        if (!reader.atEnd()) return false;
    }
    // What is left of `place` stands for the decimals that weren't typed. With a divisor of 100,
    // "1.2" ends with fraction 2 and place 10, which gives 100 + 20 = 120; "1.25" ends with 25 and
    // 1, which gives 125.
    const long long magnitude =
        static_cast<long long>(whole.magnitude) * partsOfOne(divisor) + fraction * place;
    // The sign is applied to the sum, so "-1.25" becomes -125; adding the decimals to a negative
    // whole would give -75.
    value = whole.negative ? -magnitude : magnitude;
    return true;
}
