#pragma once

#include "base/characters.h"

#include <algorithm>
#include <limits>
#include <string_view>
#include <type_traits>

// The characters that separate things in a text: the blank, tab, line ends and page feeds.
constexpr bool isBlank(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }

// Reads a text that a person typed, from front to back. A read that fails leaves the position unchanged, so
// the caller may try something else. A text is valid only when the reader has reached its end.
class TextReader {
public:
    explicit TextReader(std::string_view text) : next(text.data()), last(next + text.size()) {}

    bool atEnd() const { return next == last; }
    char peek() const { return atEnd() ? '\0' : *next; }
    std::string_view rest() const { return {next, static_cast<std::size_t>(last - next)}; }

    void skip(std::size_t n) { next += n; }
    void skipBlanks() {
        while (next != last && isBlank(*next)) ++next;
    }
    bool take(char c) {
        if (atEnd() || *next != c) return false;
        ++next;
        return true;
    }

    // Reads a number that fits T, with blanks or a sign before it; only a signed T takes a minus. Base 16
    // allows "0x" in front. With base 0 the prefix chooses the base: "0x" for 16, "0" for 8, none for 10.
    template<class T> bool read(T& value, unsigned base = 10) {
        TextReader ahead = *this;
        Digits digits;
        if (!ahead.readDigits(digits, base)) return false;
        constexpr unsigned long long largest = std::numeric_limits<T>::max();
        if (digits.negative ? !std::is_signed_v<T> || digits.magnitude > largest + 1
                            : digits.magnitude > largest)
            return false;
        value = static_cast<T>(digits.negative ? 0 - digits.magnitude : digits.magnitude);
        *this = ahead;
        return true;
    }

    struct Digits {
        bool negative = false; // there was a minus sign, also before a zero
        unsigned long long magnitude = 0;
    };
    bool readDigits(Digits& digits, unsigned base = 10);

private:
    unsigned takeBase(unsigned base); // for a number that begins with 0: skips "0x", answers the base
    static unsigned valueOf(char digit) {
        if (isDigit(digit)) return digit - '0';
        const char letter = digit | 0x20;
        return letter >= 'a' && letter <= 'z' ? letter - 'a' + 10 : 99;
    }

    bool takeMagnitude(unsigned long long& magnitude, unsigned base) {
        unsigned long long read = 0;
        const char* const first = next;
        for (unsigned digit; next != last && (digit = valueOf(*next)) < base; ++next)
            if (__builtin_mul_overflow(read, base, &read) || __builtin_add_overflow(read, digit, &read))
                return false;
        if (next == first) return false;
        magnitude = read;
        return true;
    }

    const char* next;
    const char* last;
};

inline bool TextReader::readDigits(Digits& digits, unsigned base) {
    TextReader ahead = *this;
    ahead.skipBlanks();
    digits.negative = ahead.take('-');
    if (!digits.negative) ahead.take('+');
    if (base == 0 || base == 16) base = ahead.peek() == '0' ? ahead.takeBase(base) : std::max(base, 10u);

    // A base that is known in advance makes a faster loop, and nearly always it is 10.
    auto& magnitude = digits.magnitude;
    const bool taken = base == 10 ? ahead.takeMagnitude(magnitude, 10) : ahead.takeMagnitude(magnitude, base);
    if (taken) *this = ahead;
    return taken;
}

// Reads the whole text as one number. An empty text reads as 0: nobody has typed anything yet.
template<class T> bool string2number(std::string_view text, T& value, unsigned base = 10) {
    TextReader reader(text);
    T number = 0;
    if (!text.empty() && !(reader.read(number, base) && reader.atEnd())) return false;
    value = number;
    return true;
}
