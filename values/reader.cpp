#include "values/reader.h"

#include <charconv>

void TextReader::skipBlanks() {
    while (next != last && isBlank(*next)) ++next;
}

bool TextReader::readDigits(Digits& digits, unsigned base) {
    TextReader ahead = *this;
    ahead.skipBlanks();
    digits.negative = ahead.take('-');
    if (!digits.negative) ahead.take('+');
    const bool zero = ahead.peek() == '0';
    if ((base == 0 || base == 16) && zero && last - ahead.next > 2 && (ahead.next[1] | 0x20) == 'x') {
        ahead.next += 2;
        base = 16;
    } else if (base == 0) {
        base = zero ? 8 : 10;
    }
    const auto [stop, error] = std::from_chars(ahead.next, last, digits.magnitude, static_cast<int>(base));
    if (error != std::errc()) return false;
    next = stop;
    return true;
}
