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
    template<std::unsigned_integral T> ShortText& padded(T number, unsigned width) {
        char digits[20];
        const auto length =
            static_cast<unsigned>(std::to_chars(digits, digits + sizeof digits, number).ptr - digits);
        for (unsigned i = length; i < width; ++i) *end++ = '0';
        return *this << std::string_view(digits, length);
    }

    std::string_view view() const { return {buffer, static_cast<std::size_t>(end - buffer)}; }
    operator string() const { return string(buffer, end); }

private:
    std::size_t room() const { return buffer + sizeof buffer - end; }

    char buffer[160];
    char* end = buffer;
};
