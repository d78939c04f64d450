/*
 * Implements a string as one heap block in which first marks the start and last the terminating
 * zero. Operations that lengthen the text make room first, then move or copy bytes and set last
 * again. Growing may move the block, so positions are kept as offsets across it, and a source text
 * inside the string itself is copied before it is appended or inserted. Searches and comparisons
 * work on string_view.
 */
#include "base/string.h"

#include <algorithm>
#include <bit>
#include <cstdint>
#include <cstring>

string::string(const char* from, const char* to) {
    const std::size_t n = to - from;
    allocateBlock(n);
    if (n) std::memcpy(first, from, n);
    last = first + n;
    *last = 0;
}

string::string(unsigned n, char c) {
    allocateBlock(n);
    std::memset(first, c, n);
    last = first + n;
    *last = 0;
}

void string::allocateBlock(std::size_t n) {
    // The extra byte is for the terminating zero, so even an empty text gets a block here.
    first = last = static_cast<char*>(growBlock(nullptr, n + 1, "string::allocateBlock out of memory"));
}

void string::grow(std::size_t n) {
    // The comparison is strict because the zero needs a byte too: a block of 16 holds 15
    // characters. A string without a block stays without one when n is 0.
    if (first ? n < blockCapacity(first) : n == 0) return;
    // The length is taken before growBlock, since afterwards first and last may point into a block
    // that is gone.
    const std::size_t used = last - first;
    first = static_cast<char*>(
        growBlock(first, std::max<std::size_t>(15, n) + 1, "string::reserve out of memory"));
    last = first + used;
    *last = 0;
}

char* string::insertGap(char* pos, std::size_t n) {
    const std::size_t offset = pos - first;
    makeRoom(last - first + n);
    pos = first + offset;
    // The extra byte moves the terminating zero along with the tail. The gap itself is left for
    // the caller to fill.
    std::memmove(pos + n, pos, last - pos + 1);
    last += n;
    return pos;
}

string& string::assign(std::string_view text) {
    makeRoom(text.size());
    // An empty text may leave the string without a block, and then there is no place for a zero.
    if (!first) return *this;
    // memmove, because the text may be a part of this string and overlap the place it goes to.
    if (!text.empty()) std::memmove(first, text.data(), text.size());
    last = first + text.size();
    *last = 0;
    return *this;
}

string& string::assign(unsigned n, char c) {
    clear();
    return append(n, c);
}

string& string::append(std::string_view text) {
    if (text.empty()) return *this;
    // Making room could move the block and leave text pointing to the old one, so the text is
    // copied first.
    if (owns(text.data())) return append(string(text));
    makeRoom(size() + text.size());
    std::memcpy(last, text.data(), text.size());
    last += text.size();
    *last = 0;
    return *this;
}

string& string::insert(char* pos, const char* from, const char* to) {
    if (from == to) return *this;
    if (owns(from)) {
        const string own(from, to);
        return insert(pos, own.first, own.last);
    }
    std::memcpy(insertGap(pos, to - from), from, to - from);
    return *this;
}

string& string::insert(char* pos, unsigned n, char c) {
    if (n) std::memset(insertGap(pos, n), c, n);
    return *this;
}

string& string::erase(char* from, char* to) {
    if (from == to) return *this;
    // Moves the terminating zero too, which is why none is written here.
    std::memmove(from, to, last - to + 1);
    last -= to - from;
    return *this;
}

void string::resize(unsigned n, char c) {
    if (n < size())
        erase(n);
    else
        append(n - size(), c);
}

string& string::replace(char* from, char* to, std::string_view text) {
    if (owns(text.data())) return replace(from, to, string(text));
    // Overwrites what both ranges share, then adjusts the rest. Replacing 3 characters by "vwxyz"
    // copies "vwx" and inserts "yz" at `to`; replacing them by "xy" copies both and erases the
    // third.
    const std::size_t common = std::min<std::size_t>(to - from, text.size());
    if (common) std::memcpy(from, text.data(), common);
    if (common == text.size()) return erase(from + common, to);
    return insert(to, text.data() + common, text.data() + text.size());
}

unsigned string::copy(char* dest, unsigned n, unsigned pos) const {
    // Returns the number of bytes copied and adds no terminating zero to dest.
    const std::string_view source = part(pos, n);
    if (!source.empty()) std::memcpy(dest, source.data(), source.size());
    return static_cast<unsigned>(source.size());
}

// How many bytes at the start are equal, at most n. Compares eight bytes at a time; the last group of eight
// may overlap the group before it.
static std::size_t equalBytes(const char* a, const char* b, std::size_t n) {
    static_assert(std::endian::native == std::endian::little);
    // With n = 13 the groups start at 0 and 5, so the second rereads bytes 5 to 7 and no tail is
    // left over.
    for (std::size_t i = 0; n >= 8; i = std::min(i + 8, n - 8)) {
        std::uint64_t x, y;
        std::memcpy(&x, a + i, 8);
        std::memcpy(&y, b + i, 8);
        // On a little-endian machine the lowest bits hold the first byte. If bytes 0 to 2 are
        // equal and byte 3 differs, the XOR has 24 to 31 zero bits at the bottom, and dividing by
        // 8 gives 3.
        if (x != y) return i + std::countr_zero(x ^ y) / 8;
        if (i == n - 8) return n;
    }
    std::size_t i = 0;
    while (i < n && a[i] == b[i]) ++i;
    return i;
}

int string::compare(std::string_view a, std::string_view b) {
    const std::size_t n = std::min(a.size(), b.size());
    const std::size_t i = equalBytes(a.data(), b.data(), n);
    // Bytes compare as signed, so those from 0x80 up sort before all ASCII characters: 0xE9 counts
    // as -23 and comes before "a".
    if (i < n) return static_cast<signed char>(a[i]) < static_cast<signed char>(b[i]) ? -1 : 1;
    // When one text begins with the other, the shorter sorts first; equal sizes give 0.
    return a.size() < b.size() ? -1 : a.size() > b.size();
}

bool operator==(const string& a, std::string_view b) { return std::string_view(a) == b; }

// These use the searches of std::string_view, whose "not found" becomes npos when it is cut to 32 bits. They
// differ only for an empty search text: find never finds it at the string's end, and rfind doesn't find it in
// an empty string.
unsigned string::find(std::string_view text, unsigned pos) const {
    // The check on pos makes an empty search text at the string's end give npos, where string_view
    // would return the size.
    return pos < size() ? std::string_view(*this).find(text, pos) : npos;
}
unsigned string::rfind(std::string_view text, unsigned pos) const {
    return empty() ? npos : std::string_view(*this).rfind(text, pos);
}
unsigned string::find_first_of(std::string_view set, unsigned pos) const {
    return std::string_view(*this).find_first_of(set, pos);
}
unsigned string::find_last_of(std::string_view set, unsigned pos) const {
    return std::string_view(*this).find_last_of(set, pos);
}
unsigned string::find_first_not_of(std::string_view set, unsigned pos) const {
    return std::string_view(*this).find_first_not_of(set, pos);
}
unsigned string::find_last_not_of(std::string_view set, unsigned pos) const {
    return std::string_view(*this).find_last_not_of(set, pos);
}
