#pragma once

#include <charconv>
#include <concepts>
#include <cstring>

#include "base/check.h"
#include "base/string.h"

// Puts a short text together on the stack, so that printing a value takes memory only for its result. Texts
// of unknown length (names, what people typed) don't belong here.
class ShortText {
public:
    ShortText& operator<<(char c) {
        *end++ = c;
        return *this;
    }
    ShortText& operator<<(std::string_view text) {
        check(text.size() <= room());
        std::memcpy(end, text.data(), text.size());
        end += text.size();
        return *this;
    }
    template<std::integral T>
    requires(!std::same_as<T, char>) ShortText& operator<<(T number) { return add(number, 10); }

    template<std::integral T> ShortText& add(T number, unsigned base) {
        end = std::to_chars(end, buffer + sizeof buffer, number, static_cast<int>(base)).ptr;
        return *this;
    }
    // With zeros in front, up to `width` digits.
    ShortText& padded(unsigned long long number, unsigned width) {
        unsigned long long limit = 1;
        for (unsigned i = 0; i < width; ++i) limit *= 10;
        if (number >= limit) return *this << number;
        for (unsigned i = width; i--; number /= 10) end[i] = static_cast<char>('0' + number % 10);
        end += width;
        return *this;
    }

    std::string_view view() const { return {buffer, static_cast<std::size_t>(end - buffer)}; }
    operator string() const { return string(buffer, end); }

private:
    std::size_t room() const { return buffer + sizeof buffer - end; }

    char buffer[160];
    char* end = buffer;
};
