/*
 * Reads and shows the AS numbers and communities of BGP. Both accept two numbers around a
 * separator through readTwo, but an AS number is packed into one 32-bit value, while a community
 * stays a pair. A community may also be given by a name from an optional list, which is tried
 * before the numbers.
 */
#include "values/convertors/bgp.h"

#include "base/numberpair.h"
#include "base/reference.h"
#include "values/convertors/enums.h"
#include "values/kit/reader.h"
#include "values/kit/valueconvertor.h"
#include "values/kit/writer.h"

namespace {

constexpr unsigned half = 0xffff; // the largest number of 16 bits

// Reads two numbers with the separator between them. A number that is left out reads as 0.
bool readTwo(std::string_view text, char separator, NumberPair& numbers) {
    TextReader reader(text);
    NumberPair read;
    reader.read(read.first);
    if (!reader.take(separator)) return false;
    reader.read(read.second);
    if (!reader.atEnd()) return false;
    // Stored only now, so a failed reading leaves the caller's pair alone.
    numbers = read;
    return true;
}

class AsConvertor : public ValueConvertor<unsigned> {
public:
    string describe() override { return "AS number or 2 numbers seperated with dot"; }

protected:
    string print(const unsigned& value) override { return ShortText() << value; }
    bool read(const string& text, unsigned& value) override { return string2as(text, &value); }
};

class CommunityConvertor : public ValueConvertor<NumberPair> {
public:
    explicit CommunityConvertor(IEnum* names) : names(names) {}

    // 0:0 is a community like others, so no value counts as unset.
    bool isSet(const void*) override { return true; }
    string describe() override { return "AS:number"; }

protected:
    string print(const NumberPair& value) override {
        string name;
        if (findName(names, value.first, &name)) return name;
        return ShortText() << value.first << ':' << value.second;
    }
    bool read(const string& text, NumberPair& value) override {
        // A name fills only `first`, so `second` must be 0 beforehand.
        value = {};
        if (string2enum(text, names, &value.first)) return true;
        return readTwo(text, ':', value);
    }
    bool accepts(const NumberPair& value) override {
        // The value of a name may exceed 16 bits, so the limit holds only for pairs without a
        // name.
        return (names && names->name(value.first, nullptr)) || (value.first <= half && value.second <= half);
    }

private:
    const Reference<IEnum> names;
};

} // namespace

IConvertor* asConvertor() { return new AsConvertor; }
IConvertor* communityConvertor(IEnum* names) { return new CommunityConvertor(names); }

bool string2as(std::string_view text, unsigned* number) {
    if (string2number(text, *number)) return true;
    NumberPair halves;
    // A half above 65535 would spill into the other one. "1.10" becomes 1 * 65536 + 10 = 65546,
    // and print shows it in that plain form.
    if (!readTwo(text, '.', halves) || halves.first > half || halves.second > half) return false;
    *number = halves.first << 16 | halves.second;
    return true;
}
