/*
 * Turns a run of bytes into one test case and checks that a convertor can read its own texts. The
 * first byte picks a function from `kinds`; that function draws limits, options and a value from
 * the same Choices and hands them with a new convertor to keepsValues. There the value is shown
 * and read back through readBack, then a made-up typed text gets the same treatment. An empty
 * string travels back up as success, any other describes the fault.
 */
#include "tests/values/convertors/readingback.h"

#include <algorithm>
#include <cstring>
#include <limits>

#include "base/address.h"
#include "base/numberpair.h"
#include "base/reference.h"
#include "values/convertors/addresses.h"
#include "values/convertors/alternatives.h"
#include "values/convertors/bgp.h"
#include "values/convertors/choices.h"
#include "values/convertors/dates.h"
#include "values/convertors/enums.h"
#include "values/convertors/intervals.h"
#include "values/convertors/lists.h"
#include "values/convertors/mac.h"
#include "values/convertors/networks.h"
#include "values/convertors/numbers.h"
#include "values/convertors/ranges.h"
#include "values/convertors/text.h"
#include "values/convertors/wrappers.h"

namespace {

using Bytes = vector<unsigned char>;
using Numbers = vector<unsigned>;
using Big = unsigned long long;
constexpr unsigned open = 0xFFFFFFFF;

// Makes choices from the bytes; when they run out, everything is 0.
class Choices {
public:
    // Keeps pointers and no copy, so the bytes have to outlive this object.
    Choices(const unsigned char* bytes, std::size_t size) : next(bytes), last(bytes + size) {}

    // Takes what is left, up to the size of T, and the rest of the value stays 0: with 2 bytes
    // left an unsigned gets those 2 and two zero bytes. T has to be a type that memcpy may fill.
    template<class T> T any() {
        T value{};
        const std::size_t taken = std::min<std::size_t>(sizeof value, last - next);
        std::memcpy(&value, next, taken);
        next += taken;
        return value;
    }
    // Spends one byte, so `end` must not be 0, and beyond 256 the upper results would be out of
    // reach.
    unsigned below(unsigned end) { return any<unsigned char>() % end; }

    // Small numbers, round ones and those near the ends are the interesting ones.
    template<class T> T number() {
        constexpr auto largest = std::numeric_limits<T>::max();
        constexpr short special[] = {0, 1, 7, 9, 1500}; // three of them have names below
        switch (below(7)) {
        case 0:
            return static_cast<T>(any<unsigned char>());
        case 1:
            return static_cast<T>(any<unsigned char>() * 1000);
        case 2:
            // Up to 65535000000, which does not fit 32 bits; the cast then keeps the low bits, so
            // narrow types get scattered values here.
            return static_cast<T>(any<unsigned short>() * 1000000ull);
        case 3:
            return static_cast<T>(largest - any<unsigned char>());
        case 4:
            // For unsigned types the minimum is 0 and this equals the first case; for signed ones
            // it gives the most negative numbers.
            return static_cast<T>(std::numeric_limits<T>::min() + any<unsigned char>());
        case 5:
            return special[below(std::size(special))];
        default:
            return any<T>();
        }
    }
    // Needs min <= max. Numbers outside are pulled to the nearer limit, so the limits themselves
    // come up often: 1500 between 10 and 20 gives 20.
    template<class T> T between(T min, T max) { return std::clamp(number<T>(), min, max); }

    Bytes bytes(unsigned count) {
        Bytes bytes;
        while (count--) bytes.push_back(any<unsigned char>());
        return bytes;
    }
    // What people might type: mostly characters that mean something.
    string text() {
        constexpr std::string_view usual = "0123456789012345.:/-, kKmMgGxXabcdef()+dnonejanfebdecany";
        string text;
        // At most 23 characters. Once the bytes run out, `c` is 0 and the text is filled up with
        // '0'.
        for (unsigned length = below(24); length; --length) {
            const auto c = any<unsigned char>();
            // Byte values from 250 on fetch a second, raw byte, which may be a zero or a non-ASCII
            // character.
            text += c < 250 ? usual[c % usual.size()] : static_cast<char>(any<char>());
        }
        return text;
    }

private:
    const unsigned char* next;
    const unsigned char* const last;
};

// The size is passed along so that a zero character inside the text does not cut the message
// short.
std::string quoted(const string& text) { return '"' + std::string(text.c_str(), text.size()) + '"'; }

// `before` is what a read value changes: some kinds keep a part of it.
template<class T>
std::string readBack(Reference<IConvertor> convertor, const T& value, const string& text, const T& before) {
    const std::string kind = std::string(convertor->describe().c_str()) + ": ";
    // isValid and parse have to agree: a text that passes here but is then not taken by parse is a
    // fault of its own.
    if (!convertor->isValid(text)) return kind + quoted(text) + " is refused";
    T read = before;
    if (!convertor->parse(&read, text)) return kind + quoted(text) + " is valid and not taken";
    if (!(read == value)) return kind + quoted(text) + " reads as " + quoted(convertor->toString(&read));
    return {};
}

// Checks two texts in turn: the one the convertor makes for `value`, then a typed one. A typed
// text that is refused is no fault, so the result of the first check stands.
template<class T>
std::string keepsValues(Choices& choose, Reference<IConvertor> convertor, const T& value,
                        const T& before = {}) {
    auto fault = readBack(convertor, value, convertor->toString(&value), before);
    const string typed = choose.text();
    if (!fault.empty() || !convertor->isValid(typed)) return fault;
    T read = before;
    convertor->parse(&read, typed);
    // The typed text need not be the one shown for its value. As an interval, "90" reads as 90 and
    // is shown as 00:01:30; that second text must give 90 again.
    fault = readBack(convertor, read, convertor->toString(&read), before);
    return fault.empty() ? fault : quoted(typed) + " was typed; " + fault;
}

// The members start as the full range of T, set by their initializers before the constructor body
// runs. If below(2) gives 0, two drawn numbers replace them, swapped if needed, so that min <= max
// holds for `between`.
template<class T> struct Limits {
    explicit Limits(Choices& choose) {
        if (choose.below(2)) return;
        min = choose.number<T>();
        max = choose.number<T>();
        if (max < min) std::swap(min, max);
    }
    T min = std::numeric_limits<T>::min(), max = std::numeric_limits<T>::max();
};

// One name is the start of another, and one has a space and parentheses, which makes reading them
// back harder. Values are drawn with below(4), which leaves out the null entry that ends the
// table; a new entry needs that number raised.
const MapEntry sizes[] = {{1500, "jumbo"}, {open, "auto"}, {9, "x (y)"}, {7, "jumbo frames"}, {0, nullptr}};
const MapEntry wellKnown[] = {{0xFFFFFF01, "no-export"}, {0xFFFFFF02, "no-advertise"}, {0, nullptr}};

std::string number(Choices& choose) {
    const Limits<unsigned> limits(choose);
    const unsigned base = choose.below(2) ? 16 : 10;
    return keepsValues(choose, numberConvertor(base, limits.min, limits.max, 0, limits.min),
                       choose.between(limits.min, limits.max));
}
std::string integer(Choices& choose) {
    const Limits<int> limits(choose);
    return keepsValues(choose, integerConvertor(limits.min, limits.max, 0, limits.min),
                       choose.between(limits.min, limits.max));
}
std::string unit(Choices& choose) {
    const Limits<unsigned> limits(choose);
    return keepsValues(choose, unitConvertor(limits.min, limits.max), choose.between(limits.min, limits.max));
}
std::string bigUnit(Choices& choose) {
    const Limits<Big> limits(choose);
    return keepsValues(choose, bigUnitConvertor(limits.min, limits.max),
                       choose.between(limits.min, limits.max));
}
std::string bigNumber(Choices& choose) {
    return keepsValues(choose, bigNumberConvertor(), choose.number<Big>());
}
std::string fixedPoint(Choices& choose) {
    constexpr unsigned divisors[] = {1, 10, 100, 1000};
    const Limits<int> limits(choose);
    return keepsValues(choose, fixedPointConvertor(divisors[choose.below(4)], limits.min, limits.max),
                       choose.between(limits.min, limits.max));
}

std::string range(Choices& choose) {
    const Limits<unsigned> limits(choose);
    // The second bound is drawn from `from` upwards, because a range that ends below its start is
    // refused.
    const unsigned from = choose.between(limits.min, limits.max), to = choose.between(from, limits.max);
    return keepsValues<NumberPair>(choose, rangeConvertor(choose.below(2) ? 16 : 10, limits.min, limits.max),
                                   {from, to});
}
std::string openRange(Choices& choose) {
    // A 0 as the convertor's upper limit means no limit, and then the pair may end in 0 as well:
    // {10, 0} is shown as 10-0. Otherwise the end is at least `from`.
    const unsigned min = choose.number<unsigned>(), from = choose.between(min, open);
    return keepsValues<NumberPair>(choose, rangeConvertor(10, min, 0),
                                   {from, choose.below(2) ? 0 : choose.between(from, open)});
}
std::string integerRange(Choices& choose) {
    const Limits<int> limits(choose);
    const int from = choose.between(limits.min, limits.max), to = choose.between(from, limits.max);
    return keepsValues<NumberPair>(choose, integerRangeConvertor(limits.min, limits.max),
                                   {static_cast<unsigned>(from), static_cast<unsigned>(to)});
}

// Signed numbers are stored by their bits, -1 as 4294967295, so lists of both kinds share one
// type.
template<class T> Numbers numbers(Choices& choose, unsigned count, const Limits<T>& limits) {
    Numbers numbers;
    while (count--) numbers.push_back(static_cast<unsigned>(choose.between(limits.min, limits.max)));
    return numbers;
}
std::string numberList(Choices& choose) {
    const Limits<unsigned> limits(choose);
    return keepsValues(choose, numberListConvertor(choose.below(2) ? 16 : 10, limits.min, limits.max),
                       numbers(choose, choose.below(5), limits));
}
std::string rangeList(Choices& choose) {
    const Limits<unsigned> limits(choose);
    return keepsValues(choose, rangeListConvertor(10, limits.min, limits.max, 0, open, createEnum(sizes)),
                       numbers(choose, 2 * choose.below(4), limits));
}
std::string countedList(Choices& choose) {
    // The same count, 1 to 4, goes to the convertor and to the list, so that the length fits.
    const unsigned count = 1 + choose.below(4);
    const Limits<unsigned> limits(choose);
    return keepsValues(choose,
                       countedListConvertor(1, count, choose.below(2) ? 16 : 10, limits.min, limits.max),
                       numbers(choose, count, limits));
}
std::string countedIntegerList(Choices& choose) {
    const unsigned count = 1 + choose.below(4);
    const Limits<int> limits(choose);
    return keepsValues(
        choose, countedIntegerListConvertor(count, open, choose.below(2) ? 16 : 10, limits.min, limits.max),
        numbers(choose, count, limits));
}

std::string mac(Choices& choose) { return keepsValues(choose, macConvertor(true), choose.bytes(6)); }
std::string macMask(Choices& choose) {
    return keepsValues<MacAndMask>(choose, macMaskConvertor(), {choose.bytes(6), choose.bytes(6)});
}
std::string ip(Choices& choose) { return keepsValues(choose, ipConvertor(true), choose.any<unsigned>()); }
std::string netmask(Choices& choose) {
    const unsigned bits = choose.below(33);
    // Shifting a 32-bit number by 32 is undefined, so 0 bits is a case of its own. 24 bits give
    // 0xFFFFFF00 before the bytes are swapped.
    const unsigned mask = ip4Swapped(bits ? open << (32 - bits) : 0);
    // Otherwise the bits are arbitrary, and a value that is no proper mask has to survive as well.
    return keepsValues(choose, netmaskConvertor(true), choose.below(2) ? mask : choose.any<unsigned>());
}
std::string network(Choices& choose) {
    return keepsValues(choose, networkConvertor(true, false), choose.any<NumberPair>());
}
std::string ipRange(Choices& choose) {
    return keepsValues(choose, ipRangeConvertor(), choose.any<NumberPair>());
}

// Groups of zeros and the front of IPv4 addresses are what the text is about.
IP6Address address6(Choices& choose) {
    auto address = choose.any<IP6Address>();
    // Each bit of this byte clears one 16-bit group: 6, binary 110, clears groups 1 and 2, which
    // are bytes 2 to 5.
    const unsigned zeros = choose.any<unsigned char>();
    for (unsigned group = 0; group < 8; ++group)
        if (zeros >> group & 1) address.bytes[2 * group] = address.bytes[2 * group + 1] = 0;
    if (choose.below(4) == 0) ip6FromIPv4(&address, choose.any<unsigned>());
    return address;
}
std::string ip6(Choices& choose) { return keepsValues(choose, ip6Convertor(true), address6(choose)); }
std::string network6(Choices& choose) {
    // Prefixes run from 0 to 128. A 24 on an IPv4 address becomes 120, as its 32 bits are the last
    // of the 128.
    IP6Network network = {address6(choose), choose.below(129)};
    // People count the bits of an IPv4 address, so the shortest prefixes have no text there.
    if (ip6IsIPv4(&network.address) && network.prefix <= 32) network.prefix += 96;
    return keepsValues(choose, network6Convertor(true, false), network);
}

std::string as(Choices& choose) { return keepsValues(choose, asConvertor(), choose.number<unsigned>()); }
std::string community(Choices& choose) {
    // A plain community is two 16-bit halves; a named one is the whole 32-bit number in the first
    // field with 0 in the second.
    const NumberPair plain = {choose.any<unsigned short>(), choose.any<unsigned short>()},
                     named = {0xFFFFFF02, 0};
    return keepsValues(choose, communityConvertor(createEnum(wellKnown)), choose.below(4) ? plain : named);
}

std::string interval(Choices& choose) {
    // The divisor says how many units make a second: with 1000, the value 1250 is 1.25 seconds.
    constexpr unsigned divisors[] = {1, 10, 100, 1000};
    const Limits<unsigned> limits(choose);
    return keepsValues(choose, intervalConvertor(limits.min, limits.max, divisors[choose.below(4)]),
                       choose.between(limits.min, limits.max));
}
constexpr unsigned day = 86400;
std::string date(Choices& choose) { return keepsValues(choose, dateConvertor(), choose.number<unsigned>()); }
std::string dateAndTime(Choices& choose) {
    const auto moment = choose.number<unsigned>();
    // Splits the moment at midnight: 90061 becomes 86400 for the date and 3661, or 01:01:01, for
    // the time.
    return keepsValues<NumberPair>(choose, dateAndTimeConvertor(), {moment - moment % day, moment % day});
}
std::string clockDate(Choices& choose) {
    const unsigned clock = choose.between(0u, open - day); // the last day is not a whole one
    // The text holds just the day, so the time has to come from `before`. For 90000 the text is
    // Jan/02/1970 and `before` is 3600; without it 86400 would be read.
    return keepsValues(choose, clockDateConvertor(), clock, clock % day);
}
std::string clockTime(Choices& choose) {
    const unsigned clock = choose.between(0u, open - day);
    // The reverse of clockDate: `before` is midnight of that day, and the text supplies the time.
    return keepsValues(choose, clockTimeConvertor(), clock, clock - clock % day);
}
std::string timezone(Choices& choose) {
    const int offset = choose.number<int>();
    // Cut to whole minutes, since the text has no seconds: 7259 becomes 7200. The remainder has
    // the sign of the offset, so this moves towards 0 and cannot overflow.
    return keepsValues(choose, timezoneConvertor(), offset - offset % 60);
}

std::string text(Choices& choose) { return keepsValues(choose, textConvertor(0, open), choose.text()); }
std::string choice(Choices& choose) {
    return keepsValues(choose, enumConvertor(createEnum(sizes), 0, false), sizes[choose.below(4)].value);
}
std::string namedValue(Choices& choose) {
    return keepsValues(choose, namedValueConvertor(createEnum(sizes), intervalConvertor(0, open, 1)),
                       choose.below(2) ? sizes[choose.below(4)].value : choose.number<unsigned>());
}
std::string namedNumber(Choices& choose) {
    // The named 4294967295 lies outside 1 to 9000, so it depends on its name to be read back.
    return keepsValues(choose, namedNumberConvertor(createEnum(sizes), numberConvertor(10, 1, 9000, 0, 1)),
                       choose.below(2) ? sizes[choose.below(4)].value : choose.between(1u, 9000u));
}

const member firstPart(0, nullptr), secondPart(sizeof(unsigned), nullptr);
std::string optional(Choices& choose) {
    // The 1 in front marks the value as present; without that mark it would have no text.
    return keepsValues<NumberPair>(choose, memberConvertor(secondPart, intervalConvertor(0, open, 1)),
                                   {1, choose.number<unsigned>()});
}
std::string blank(Choices& choose) {
    return keepsValues(choose, blankConvertor(ipConvertor(false)), choose.any<unsigned>());
}
std::string twoFields(Choices& choose) {
    return keepsValues<NumberPair>(choose,
                                   doubleFieldConvertor(firstPart, unitConvertor(0, open), secondPart,
                                                        blankConvertor(ipConvertor(false)), "/"),
                                   {choose.number<unsigned>(), choose.any<unsigned>()});
}
std::string alternatives(Choices& choose) {
    // One place is filled and the other is 0, because reading one form clears the other. The `| 1`
    // keeps the address from being 0, which would count as empty.
    const NumberPair address = {choose.any<unsigned>() | 1, 0}, named = {0, 1500};
    return keepsValues(choose,
                       altConvertor({firstPart, secondPart},
                                    {ipConvertor(false), enumConvertor(createEnum(sizes), 0, false)}),
                       choose.below(2) ? address : named);
}

// The first byte selects a position here, modulo the length, so adding or moving an entry makes
// the same bytes lead to another case.
constexpr std::string (*kinds[])(Choices&) = {
    number,       integer,     unit,      bigUnit,     bigNumber,          fixedPoint, range,     openRange,
    integerRange, numberList,  rangeList, countedList, countedIntegerList, mac,        macMask,   ip,
    netmask,      network,     ipRange,   ip6,         network6,           as,         community, interval,
    date,         dateAndTime, clockDate, clockTime,   timezone,           text,       choice,    namedValue,
    namedNumber,  optional,    blank,     twoFields,   alternatives};

} // namespace

std::string findReadingFault(const unsigned char* bytes, std::size_t size) {
    Choices choose(bytes, size);
    return kinds[choose.below(std::size(kinds))](choose);
}
