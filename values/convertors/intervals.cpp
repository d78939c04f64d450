#include "values/convertors/intervals.h"

#include "values/convertors/dates.h"
#include "values/convertors/numbers.h"
#include "values/kit/limits.h"
#include "values/kit/reader.h"

namespace {

class IntervalConvertor : public LimitedConvertor<unsigned> {
public:
    IntervalConvertor(unsigned min, unsigned max, unsigned divisor)
        : LimitedConvertor(min, max), divisor(divisor) {}

    string describe() override {
        ShortText text;
        describeLimits(text, {"timer interval greater then ", "time interval in range ", "time interval"},
                       min, max, [this](unsigned limit) { return interval2string(limit, divisor); });
        return text;
    }

protected:
    string print(const unsigned& value) override { return interval2string(value, divisor); }
    bool read(const string& text, unsigned& value) override { return string2interval(text, &value, divisor); }

private:
    const unsigned divisor;
};

} // namespace

IConvertor* intervalConvertor(unsigned min, unsigned max, unsigned divisor) {
    return new IntervalConvertor(min, max, divisor);
}

string interval2string(unsigned value, unsigned divisor) {
    divisor = partsOfOne(divisor);
    const unsigned total = value / divisor, seconds = total % secondsOfDay;
    ShortText text;
    if (total >= secondsOfDay) text << total / secondsOfDay << "d ";
    text.padded(seconds / 3600, 2) << ':';
    text.padded(seconds / 60 % 60, 2) << ':';
    text.padded(seconds % 60, 2);
    if (value % divisor) addFraction(text, value, divisor);
    return text;
}

bool string2interval(std::string_view text, unsigned* value, unsigned divisor) {
    long long parts;
    if (!readFixed(text, parts, divisor)) {
        TextReader reader(text);
        unsigned days = 0, hours, minutes;
        if (!reader.read(hours)) return false;
        if (reader.take('d')) {
            days = hours;
            if (!reader.read(hours)) return false;
        }
        if (!reader.take(':') || !reader.read(minutes) || !reader.take(':') || reader.atEnd()) return false;
        if (!readFixed(reader.rest(), parts, divisor) || parts < 0) return false;
        parts += ((days * 24ll + hours) * 60 + minutes) * 60 * partsOfOne(divisor);
    }
    if (parts < 0 || parts > 0xFFFFFFFF) return false;
    *value = static_cast<unsigned>(parts);
    return true;
}
