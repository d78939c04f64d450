/*
 * Converts between the client's single-byte text and UTF-8, one character at a time through its
 * Unicode number. Text made from bytes always converts back, while UTF-8 from outside may hold bad
 * sequences or characters without a byte. The file name functions therefore test by a round trip
 * whether a name can be converted without loss.
 */
#include "platform/codepage.h"

#include <algorithm>
#include <iterator>

// The Unicode characters of bytes 0x80 to 0x9F; every other byte has the same number in Unicode. The five
// bytes that the code page leaves unused stay control characters.
static constexpr char32_t upperControls[] = {0x20AC, 0x81,   0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021,
                                             0x02C6, 0x2030, 0x0160, 0x2039, 0x0152, 0x8D,   0x017D, 0x8F,
                                             0x90,   0x2018, 0x2019, 0x201C, 0x201D, 0x2022, 0x2013, 0x2014,
                                             0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0x9D,   0x017E, 0x0178};

char32_t toUnicode(unsigned char byte) {
    return byte >= 0x80 && byte < 0xA0 ? upperControls[byte - 0x80] : byte;
}

// The search gives 0x20AC index 0 and thus byte 0x80. The character 0x80 itself is not in the
// table and gets nothing.
std::optional<char> toByte(char32_t character) {
    if (character < 0x80 || (character >= 0xA0 && character < 0x100)) return static_cast<char>(character);
    auto found = std::find(std::begin(upperControls), std::end(upperControls), character);
    if (found == std::end(upperControls)) return {};
    return static_cast<char>(0x80 + (found - std::begin(upperControls)));
}

std::string toUtf8(std::string_view text) {
    std::string utf8;
    utf8.reserve(text.size());
    for (unsigned char byte : text) {
        char32_t character = toUnicode(byte);
        if (character < 0x80) {
            utf8 += static_cast<char>(character);
        } else if (character < 0x800) {
            utf8 += static_cast<char>(0xC0 | character >> 6);
            utf8 += static_cast<char>(0x80 | (character & 0x3F));
        } else {
            // Three bytes are enough, as the table's largest character is 0x2122. For example,
            // 0x20AC becomes E2 82 AC.
            utf8 += static_cast<char>(0xE0 | character >> 12);
            utf8 += static_cast<char>(0x80 | (character >> 6 & 0x3F));
            utf8 += static_cast<char>(0x80 | (character & 0x3F));
        }
    }
    return utf8;
}

// Removes one character from the front and returns it. For a bad sequence it removes one byte and returns
// nothing.
static std::optional<char32_t> takeCharacter(std::string_view& utf8) {
    unsigned char first = utf8.front();
    // Length 0 marks a byte that can't start a character: a continuation byte, C0 or C1, which
    // would only start overlong forms, or one above F4.
    std::size_t length = first < 0x80   ? 1
                         : first < 0xC2 ? 0
                         : first < 0xE0 ? 2
                         : first < 0xF0 ? 3
                         : first < 0xF5 ? 4
                                        : 0;
    static constexpr char32_t smallest[] = {0, 0, 0x80, 0x800, 0x10000};
    char32_t character = length < 2 ? first : first & (0x7F >> length);
    bool good = length && length <= utf8.size();
    for (std::size_t i = 1; good && i < length; i++) {
        good = (utf8[i] & 0xC0) == 0x80;
        character = character << 6 | (utf8[i] & 0x3F);
    }
    // Refuses overlong forms: E0 80 AF would give 0x2F, which is below 0x800.
    good = good && character >= smallest[length];
    utf8.remove_prefix(good ? length : 1);
    if (!good) return {};
    return character;
}

std::string fromUtf8(std::string_view utf8, char standIn) {
    std::string text;
    text.reserve(utf8.size());
    while (!utf8.empty()) {
        auto character = takeCharacter(utf8);
        text += character ? toByte(*character).value_or(standIn) : standIn;
    }
    return text;
}

// A lost character comes back as "?" and so differs, while a real "?" passes.
static bool fitsCodePage(std::string_view utf8) { return toUtf8(fromUtf8(utf8)) == utf8; }

static bool isUtf8(std::string_view bytes) {
    while (!bytes.empty())
        if (!takeCharacter(bytes)) return false;
    return true;
}

std::string fromFileName(std::string_view name) {
    return fitsCodePage(name) ? fromUtf8(name) : std::string(name);
}

// Only text that fromFileName would have left alone is kept. The bytes C3 A9 are valid UTF-8 but
// fit the code page, so they count as two characters and are converted.
std::string toFileName(std::string_view text) {
    return isUtf8(text) && !fitsCodePage(text) ? std::string(text) : toUtf8(text);
}
