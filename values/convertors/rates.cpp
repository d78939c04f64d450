/*
 * Formats counters and rates for display in bits, bytes or grouped decimals. A table of scales
 * picks the unit, and printCut or printRounded then writes the number with it. The convertors all
 * come from one template that holds a pointer to the matching printing function, so a convertor
 * and a direct call give the same text.
 */
#include "values/convertors/rates.h"

#include <cmath>

#include "values/kit/valueconvertor.h"
#include "values/kit/writer.h"

namespace {

// Values up to `last` are shown in this unit; the first unit of a list shows no decimals.
struct Scale {
    unsigned long long last, unit;
    std::string_view name;
};
// Each list must end with this value: nothing is greater, so the loop in scaleFor stops there
// without knowing the length.
constexpr unsigned long long noEnd = ~0ull;

// The entries must ascend, as the first one that reaches the value is taken. A unit starts at 2000
// of the smaller one: 1999 gives "1999 bps" and 2000 gives "2.0 kbps".
constexpr Scale bitrates[] = {{1999, 1, " bps"},
                              {1999999, 1000, " kbps"},
                              {1999999999, 1000000, " Mbps"},
                              {noEnd, 1000000000, " Gbps"}};
constexpr Scale kilobytes[] = {{4999, 1, " kB"}, {4999999, 1000, " MB"}, {noEnd, 1000000, " GB"}};
// The ends are round decimal numbers although the units are powers of 1024, so 5000 bytes are
// shown as "4.9 KiB".
constexpr Scale bytes[] = {{4999, 1, " B"}, {4999999, 1 << 10, " KiB"}, {noEnd, 1 << 20, " MiB"}};
constexpr Scale bigBytes[] = {
    {4999, 1, " B"}, {4999999, 1 << 10, " KiB"}, {4999999999, 1 << 20, " MiB"}, {noEnd, 1 << 30, " GiB"}};

const Scale& scaleFor(const Scale* scale, unsigned long long value) {
    while (value > scale->last) ++scale;
    return *scale;
}

// Both functions print one decimal place. printCut, for powers of 1000, drops the further digits;
// printRounded, for powers of 1024, rounds.
string printCut(const Scale* scales, unsigned long long value) {
    const Scale& scale = scaleFor(scales, value);
    ShortText text;
    text << value / scale.unit;
    // A tenth of the unit gives the decimal: 1234567 bps / 100 is 12345, whose last digit makes
    // "1234.5 kbps".
    if (scale.unit > 1) text << '.' << value / (scale.unit / 10) % 10;
    return text << scale.name;
}

string printRounded(const Scale* scales, unsigned long long value) {
    const Scale& scale = scaleFor(scales, value);
    ShortText text;
    if (scale.unit == 1) return text << value << scale.name;
    // Rounding is done on whole tenths before they are split, so that a carry reaches the whole
    // part: 5110 bytes are 49.9 tenths of a KiB, become 50 and give "5.0 KiB".
    const auto tenths = static_cast<unsigned long long>(std::nearbyint(value * 10.0 / scale.unit));
    return text << tenths / 10 << '.' << tenths % 10 << scale.name;
}

string printGrouped(bool negative, unsigned long long magnitude) {
    ShortText text;
    if (negative) text << '-';
    // Only the last two groups are separated, so 1234567890 is "1234 567 890". Padding keeps inner
    // zeros: 1002003 is "1 002 003".
    if (magnitude > 999999)
        (text << magnitude / 1000000 << ' ').padded(magnitude / 1000 % 1000, 3);
    else if (magnitude > 999)
        text << magnitude / 1000;
    else
        return text << magnitude;
    text << ' ';
    return text.padded(magnitude % 1000, 3);
}

template<class T> class RateConvertor : public ShownConvertor<T> {
public:
    RateConvertor(string (*printer)(T), const char* description)
        : printer(printer), description(description) {}

    string describe() override { return description; }

protected:
    string print(const T& value) override { return printer(value); }

private:
    string (*const printer)(T);
    const char* const description;
};

// T follows from the printer's parameter, so the convertor's value type always matches the
// function that prints it.
template<class T> IConvertor* create(string (*printer)(T), const char* description) {
    return new RateConvertor<T>(printer, description);
}

} // namespace

IConvertor* bitrateConvertor() { return create(bitrate2string, "bitrate"); }
IConvertor* bigBitrateConvertor() { return create(bigBitrate2string, "bitrate"); }
IConvertor* bytesConvertor() { return create(bytes2string, "bytes"); }
IConvertor* kbytesConvertor() { return create(kbytes2string, "bytes"); }
IConvertor* bigBytesConvertor() { return create(bigBytes2string, "bytes"); }
IConvertor* decimalConvertor() { return create(decimal2string, "decimal"); }
IConvertor* bigDecimalConvertor() { return create(bigDecimal2string, "decimal"); }

string bitrate2string(unsigned bitsPerSecond) { return printCut(bitrates, bitsPerSecond); }
string bigBitrate2string(unsigned long long bitsPerSecond) { return printCut(bitrates, bitsPerSecond); }
string bytes2string(unsigned value) { return printRounded(bytes, value); }
string bigBytes2string(unsigned long long value) { return printRounded(bigBytes, value); }
string kbytes2string(unsigned value) { return printCut(kilobytes, value); }
string decimal2string(unsigned value) { return printGrouped(false, value); }
string bigDecimal2string(long long value) {
    // The lowest long long can't be negated as a signed number, so the subtraction is unsigned.
    return printGrouped(value < 0, value < 0 ? 0 - static_cast<unsigned long long>(value) : value);
}
