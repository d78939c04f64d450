// Values as text and back, beside the standard printers and readers; and tables sorted by each kind of value.
// In the results, an "item" is one value.

#include <arpa/inet.h>
#include <benchmark/benchmark.h>

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <cstring>
#include <ctime>
#include <memory>
#include <random>
#include <string>
#include <vector>

#include "base/address.h"
#include "base/numberpair.h"
#include "base/reference.h"
#include "base/sort.h"
#include "values/convertors/accessors.h"
#include "values/convertors/addresses.h"
#include "values/convertors/alternatives.h"
#include "values/convertors/choices.h"
#include "values/convertors/dates.h"
#include "values/convertors/enums.h"
#include "values/convertors/intervals.h"
#include "values/convertors/lists.h"
#include "values/convertors/mac.h"
#include "values/convertors/networks.h"
#include "values/convertors/numbers.h"
#include "values/convertors/text.h"

namespace {

// The largest unsigned serves as an upper limit that shuts out no value, and in fill as a mask
// with all bits set.
constexpr unsigned open = 0xFFFFFFFF, valueCount = 1000000, rowCount = 100000;

// These wrappers take no arguments, so that each convertor can be a template argument of show,
// read and sort.
IConvertor* number() { return numberConvertor(10, 0, open, 0, 0); }
IConvertor* ip() { return ipConvertor(true); }
IConvertor* ip6() { return ip6Convertor(true); }
IConvertor* interval() { return intervalConvertor(0, open, 1); }
IConvertor* mac() { return macConvertor(true); }
IConvertor* network() { return networkConvertor(true, false); }
IConvertor* text() { return textConvertor(0, open); }
IConvertor* ranges() { return rangeListConvertor(10, 0, open, 0, 0, nullptr); }
IConvertor* numbers() { return multiConvertor(arrayAccessor(), number(), false); }
IConvertor* choice() {
    // The entry with a null name ends the list. The array is static, so an enum that refers to it
    // stays valid after the return.
    static const MapEntry actions[] = {{0, "accept"}, {1, "drop"}, {2, "reject"}, {3, "jump"}, {0, nullptr}};
    return enumConvertor(createEnum(actions), 0, false);
}
IConvertor* alternatives() {
    // Both members are places within one NumberPair, the first number at offset 0 and the second
    // right after it, so each row offers an address and a number.
    const member first(0, nullptr), second(sizeof(unsigned), nullptr);
    return altConvertor({first, second}, {ip(), number()});
}

// Spread over all lengths, as the values of routers are.
void fill(std::mt19937& random, unsigned& value) { value = random() >> random() % 32; }
void fill(std::mt19937& random, NumberPair& value) {
    // The shift gives a network mask: 8 makes 0xFFFFFF00, a /24. Shifts run from 0 to 31, so masks
    // range from /32 to /1.
    value = {static_cast<unsigned>(random()), open << random() % 32};
}
void fill(std::mt19937& random, IP6Address& value) {
    // Bytes 4 to 7 stay zero, so the text has a run of zeros to shorten, as in 2001:db8::, and the
    // addresses differ only in their last eight bytes.
    value = {{0x20, 0x01, 0x0d, 0xb8}};
    for (unsigned i = 8; i < 16; ++i) value.bytes[i] = static_cast<unsigned char>(random());
}
void fill(std::mt19937& random, string& value) {
    // All names share nine letters, so a comparison must read past them. With 10,000 endings for
    // 100,000 rows, many names are equal.
    value = "interface";
    value += std::to_string(random() % 10000);
}
void fill(std::mt19937& random, vector<unsigned char>& value) {
    // Appends, so the vector must come in empty, as makeValues passes it. The first three bytes
    // are always 0, 1 and 2, so the order depends on the last three.
    for (unsigned i = 0; i < 6; ++i) value.push_back(static_cast<unsigned char>(i < 3 ? i : random()));
}
void fill(std::mt19937& random, vector<unsigned>& value) {
    // The size is 2, 4 or 6, always even, so that the numbers can be taken as pairs.
    value.resize(2 * (1 + random() % 3));
    for (unsigned& number : value) number = random() % 100;
}

template<class T> std::vector<T> makeValues(unsigned count) {
    // The fixed seed makes each call give the same values. The wrappers IP4Address and Moment fill
    // themselves through the overload for unsigned, so they get the same numbers as the convertors
    // they stand beside.
    std::mt19937 random(1);
    std::vector<T> values(count);
    for (T& value : values) fill(random, value);
    return values;
}

template<class T, IConvertor* (*create)()> void show(benchmark::State& state) {
    const Reference<IConvertor> convertor = create();
    const auto values = makeValues<T>(valueCount);
    // The returned string is freed within the loop, so its allocation and release are both part of
    // the time.
    for (auto _ : state)
        for (auto& value : values) benchmark::DoNotOptimize(convertor->toString(&value));
    state.SetItemsProcessed(state.iterations() * valueCount);
}

template<class T, IConvertor* (*create)()> void read(benchmark::State& state) {
    const Reference<IConvertor> convertor = create();
    std::vector<string> texts;
    // The texts come from the same convertor and are made before the timed loop, so only parsing
    // is measured.
    for (auto& value : makeValues<T>(valueCount)) texts.push_back(convertor->toString(&value));
    for (auto _ : state)
        for (auto& text : texts) {
            T value{};
            benchmark::DoNotOptimize(convertor->parse(&value, text));
            benchmark::DoNotOptimize(value);
        }
    state.SetItemsProcessed(state.iterations() * valueCount);
}

// The standard functions print into a buffer. showStandard then copies the text to the heap, as a convertor
// must.
char* print(char* to, char* end, const unsigned& number) { return std::to_chars(to, end, number).ptr; }
char* print(char* to, char* end, const IP6Address& address) {
    inet_ntop(AF_INET6, address.bytes, to, static_cast<socklen_t>(end - to));
    // inet_ntop returns the start of the text, so its end has to be searched for.
    return to + std::strlen(to);
}
void read(const std::string& text, unsigned& number) {
    std::from_chars(text.data(), text.data() + text.size(), number);
}
void read(const std::string& text, IP6Address& address) { inet_pton(AF_INET6, text.c_str(), address.bytes); }

// A type of its own, because overloads of print and read for a plain unsigned already treat it as
// a decimal number.
struct IP4Address {
    unsigned address;
};
void fill(std::mt19937& random, IP4Address& value) { fill(random, value.address); }
char* print(char* to, char* end, const IP4Address& value) {
    // The bytes are taken in the order they have in memory, so on a little-endian machine the
    // lowest byte is printed first.
    inet_ntop(AF_INET, &value.address, to, static_cast<socklen_t>(end - to));
    return to + std::strlen(to);
}
void read(const std::string& text, IP4Address& value) { inet_pton(AF_INET, text.c_str(), &value.address); }

struct Moment {
    unsigned seconds;
};
void fill(std::mt19937& random, Moment& value) { fill(random, value.seconds); }
char* print(char* to, char* end, const Moment& value) {
    const std::time_t seconds = value.seconds;
    std::tm parts;
    // gmtime_r works in UTC, so no time zone is applied: 86400 gives Jan/02/1970 00:00:00.
    return to + std::strftime(to, end - to, "%b/%d/%Y %H:%M:%S", gmtime_r(&seconds, &parts));
}
void read(const std::string& text, Moment& value) {
    // strptime sets only the fields it reads, so the others must start at zero. timegm is the
    // counterpart of gmtime_r and also works in UTC.
    std::tm parts{};
    strptime(text.c_str(), "%b/%d/%Y %H:%M:%S", &parts);
    value.seconds = static_cast<unsigned>(timegm(&parts));
}

template<class T> void showStandard(benchmark::State& state) {
    const auto values = makeValues<T>(valueCount);
    for (auto _ : state)
        for (auto& value : values) {
            // Large enough for the longest text here, an IPv6 address of up to 45 characters and
            // its closing zero.
            char buffer[64];
            const std::size_t size = print(buffer, std::end(buffer), value) - buffer;
            const std::unique_ptr<char, decltype(&std::free)> text(static_cast<char*>(std::malloc(size + 1)),
                                                                   std::free);
            std::memcpy(text.get(), buffer, size);
            // std::to_chars writes no closing zero, so the size comes from the returned pointer
            // and the zero is added here.
            text.get()[size] = 0;
            benchmark::DoNotOptimize(text.get());
        }
    state.SetItemsProcessed(state.iterations() * valueCount);
}

template<class T> void readStandard(benchmark::State& state) {
    std::vector<std::string> texts;
    for (auto& value : makeValues<T>(valueCount)) {
        char buffer[64];
        texts.emplace_back(buffer, print(buffer, std::end(buffer), value));
    }
    for (auto _ : state)
        for (auto& text : texts) {
            T value{};
            // Picks a plain overload by the type of the value, not the benchmark of the same name,
            // which takes a State.
            read(text, value);
            benchmark::DoNotOptimize(value);
        }
    state.SetItemsProcessed(state.iterations() * valueCount);
}

// Each standard function stands before the convertor for the same kind of value, so that their
// rates can be compared. Intervals have no standard counterpart.
BENCHMARK(showStandard<unsigned>);
BENCHMARK(show<unsigned, number>);
BENCHMARK(show<unsigned, interval>);
BENCHMARK(showStandard<Moment>);
BENCHMARK(show<unsigned, dateConvertor>);
BENCHMARK(showStandard<IP4Address>);
BENCHMARK(show<unsigned, ip>);
BENCHMARK(showStandard<IP6Address>);
BENCHMARK(show<IP6Address, ip6>);
BENCHMARK(readStandard<unsigned>);
BENCHMARK(read<unsigned, number>);
BENCHMARK(read<unsigned, interval>);
BENCHMARK(readStandard<Moment>);
BENCHMARK(read<unsigned, dateConvertor>);
BENCHMARK(readStandard<IP4Address>);
BENCHMARK(read<unsigned, ip>);
BENCHMARK(readStandard<IP6Address>);
BENCHMARK(read<IP6Address, ip6>);

// A table sorts its rows by asking the column's convertor.
template<class T, IConvertor* (*create)()> void sort(benchmark::State& state) {
    const Reference<IConvertor> convertor = create();
    const auto values = makeValues<T>(rowCount);
    // Only pointers are sorted; the values stay where they are.
    std::vector<const T*> rows(rowCount);
    for (auto _ : state) {
        // Restores the unsorted order for each iteration; without it, later ones would sort rows
        // that are already in order. This short step is included in the time.
        std::transform(values.begin(), values.end(), rows.begin(), [](const T& value) { return &value; });
        sortRows(rows.data(), rows.data() + rows.size(),
                 [&](const T* a, const T* b) { return convertor->less(a, b); });
    }
}

constexpr auto inMilliseconds = benchmark::kMillisecond;
BENCHMARK(sort<unsigned, number>)->Unit(inMilliseconds);
BENCHMARK(sort<unsigned, ip>)->Unit(inMilliseconds);
BENCHMARK(sort<IP6Address, ip6>)->Unit(inMilliseconds);
BENCHMARK(sort<vector<unsigned char>, mac>)->Unit(inMilliseconds);
BENCHMARK(sort<NumberPair, network>)->Unit(inMilliseconds);
BENCHMARK(sort<string, text>)->Unit(inMilliseconds);
BENCHMARK(sort<vector<unsigned>, ranges>)->Unit(inMilliseconds);
BENCHMARK(sort<vector<unsigned>, numbers>)->Unit(inMilliseconds);
// The values are spread over all lengths, so many lie beyond the four named ones, 0 to 3.
BENCHMARK(sort<unsigned, choice>)->Unit(inMilliseconds);
BENCHMARK(sort<NumberPair, alternatives>)->Unit(inMilliseconds);

} // namespace
