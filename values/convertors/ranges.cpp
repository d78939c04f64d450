/*
 * Reads, prints, checks and sorts pairs of bounds, signed or unsigned, with one template for both.
 * Reading is split in two steps: readRange looks only at the form of the text, and accepts() then
 * tests the order of the bounds and the limits. Signed bounds are kept as unsigned bit patterns in
 * a NumberPair, so the class casts them back to T before it prints or compares them.
 */
#include "values/convertors/ranges.h"

#include "values/convertors/numbers.h"
#include "values/kit/limits.h"
#include "values/kit/reader.h"

namespace {

// The text before the separator is the lower bound, and the text after it is the upper bound.
template<class T>
bool readRange(std::string_view text, std::string_view separator, T& from, T& to, unsigned base) {
    TextReader reader(text);
    T lower, upper;
    if (text.find(separator) == text.npos) {
        if (!string2number(text, lower, base)) return false;
        upper = lower;
    } else {
        // The lower bound must end exactly at the separator. Signed ranges use "..", so the minus
        // signs of "-5..-1" can't be taken for it.
        if (!reader.read(lower, base) || !reader.rest().starts_with(separator)) return false;
        reader.skip(separator.size());
        if (!reader.read(upper, base) || !reader.atEnd()) return false;
    }
    from = lower;
    to = upper;
    return true;
}

template<class T> class RangeConvertor : public ValueConvertor<NumberPair> {
public:
    RangeConvertor(unsigned base, std::string_view separator, T min, T max)
        : base(base), separator(separator), min(min), max(max) {}

    bool isSet(const void* value) override { return valueAt<NumberPair>(value) != full(); }
    void clear(void* value) override { setValueAt(value, full()); }
    string describe() override {
        return describeLimits({"range greater then ", "range in ", "range"}, min, max);
    }

protected:
    string print(const NumberPair& value) override {
        // Without the cast, a stored -5 would be printed and compared as 4294967291.
        const auto from = static_cast<T>(value.first), to = static_cast<T>(value.second);
        ShortText text;
        text.add(from, shownBase(base));
        if (from != to) (text << separator).add(to, shownBase(base));
        return text;
    }

    bool read(const string& text, NumberPair& value) override {
        // readRange leaves both untouched when it fails, and they are copied to the value even
        // then, so they need a start value.
        T from = 0, to = 0;
        const bool taken = readRange(text, separator, from, to, base);
        value = {static_cast<unsigned>(from), static_cast<unsigned>(to)};
        return taken;
    }

    bool accepts(const NumberPair& value) override {
        const auto from = static_cast<T>(value.first), to = static_cast<T>(value.second);
        // For signed types 0 is an ordinary limit, as in -10 to 0, so only unsigned ranges can be
        // open.
        const bool open = std::is_unsigned_v<T> && max == 0;
        // In an open range "10-0" passes through the exception for a `to` of 0, while "10-5" is
        // still refused.
        return from >= min && (from <= to || (open && to == 0)) && (to <= max || open);
    }

    bool before(const NumberPair& a, const NumberPair& b) override {
        const auto from = static_cast<T>(a.first), otherFrom = static_cast<T>(b.first);
        return from != otherFrom ? from < otherFrom : static_cast<T>(a.second) < static_cast<T>(b.second);
    }

private:
    NumberPair full() const { return {static_cast<unsigned>(min), static_cast<unsigned>(max)}; }

    const unsigned base;
    const std::string_view separator;
    const T min, max;
};

} // namespace

IConvertor* rangeConvertor(unsigned base, unsigned min, unsigned max) {
    return new RangeConvertor<unsigned>(base, "-", min, max);
}

IConvertor* integerRangeConvertor(int min, int max) { return new RangeConvertor<int>(10, "..", min, max); }

bool string2range(std::string_view text, unsigned* from, unsigned* to, unsigned base) {
    return readRange(text, "-", *from, *to, base);
}

bool string2intRange(std::string_view text, int* from, int* to) {
    return readRange(text, "..", *from, *to, 10);
}
