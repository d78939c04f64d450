/*
 * Translates text and file lists between the client's form and those that other X programs
 * exchange. The table at the end pairs each type name with an encoder for data going out and a
 * decoder for data coming in. Text changes its line ends and, except for STRING, its character
 * encoding. File lists change between paths that each end in a zero byte and lines of escaped
 * addresses.
 */
#include "platform/x11/contents.h"

#include <unistd.h>

#include <cstring>

#include "platform/codepage.h"

// Lines end in CR LF inside the client, and in LF outside.

static std::string withoutReturns(const std::string& text) {
    // Drops a CR only if an LF follows: "a\r\nb" becomes "a\nb", and a lone CR stays. At the last
    // byte, text[i + 1] is the string's terminating zero, which may be read.
    std::string lines;
    for (std::size_t i = 0; i < text.size(); ++i)
        if (text[i] != '\r' || text[i + 1] != '\n') lines += text[i];
    return lines;
}

static std::string withReturns(const std::string& text) {
    std::string lines;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // An LF that already has its CR gets no second one: "a\nb\r\n" becomes "a\r\nb\r\n".
        if (text[i] == '\n' && (i == 0 || text[i - 1] != '\r')) lines += '\r';
        lines += text[i];
    }
    return lines;
}

static std::string encodeText(const std::string& text) { return toUtf8(withoutReturns(text)); }
static std::string decodeText(const std::string& text) { return withReturns(fromUtf8(text, missingLetter)); }

// Latin-1 equals our code page except for bytes 0x80 to 0x9F, whose characters it lacks.
static std::string encodeLatin(const std::string& text) {
    // The mask keeps the top three bits, which are 100 for 0x80 to 0x9F alone: 0x93 turns into
    // '?', while 0xE9 stays.
    std::string latin = withoutReturns(text);
    for (char& byte : latin)
        if ((byte & 0xE0) == 0x80) byte = '?';
    return latin;
}

// Files: one file:// address on each line

static std::string encodeFiles(const std::string& paths) {
    std::string list;
    for (std::size_t i = 0; i < paths.size(); ++i) {
        if (i == 0 || paths[i - 1] == '\0') list += "file://";
        const char byte = paths[i];
        const bool plain =
            (byte >= 'a' && byte <= 'z') || (byte >= 'A' && byte <= 'Z') || (byte >= '0' && byte <= '9');
        // Has to come before strchr, which would find a zero byte as the end of its own string and
        // count it as plain.
        if (byte == '\0') {
            list += "\r\n";
        } else if (plain || std::strchr("/-._~", byte)) {
            list += byte;
        } else {
            static constexpr char digits[] = "0123456789ABCDEF";
            // The & 15 removes the sign bits that the shift brings in where char is signed, so
            // byte 0xE9 gives "%E9".
            list += {'%', digits[(byte >> 4) & 15], digits[byte & 15]};
        }
    }
    return list;
}

static int hexDigit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    // Turns 'A' to 'F' into small letters, which differ from them in this bit only.
    c |= 0x20;
    return c >= 'a' && c <= 'f' ? c - 'a' + 10 : -1;
}

static std::string unescape(std::string_view address) {
    std::string plain;
    for (std::size_t i = 0; i < address.size(); ++i) {
        // An escape needs two hex digits after the percent sign. Otherwise the sign stays as it
        // is, as in "100%" or "%zz".
        int high = address[i] == '%' && i + 2 < address.size() ? hexDigit(address[i + 1]) : -1;
        int low = high >= 0 ? hexDigit(address[i + 2]) : -1;
        plain += low >= 0 ? static_cast<char>(high << 4 | low) : address[i];
        if (low >= 0) i += 2;
    }
    // A zero byte, from "%00", would split the path in two in our list, so such an address gives
    // nothing.
    return plain.find('\0') == plain.npos ? plain : std::string();
}

// The path of a file on this machine; empty for any other address.
static std::string pathOf(std::string_view address) {
    if (!address.starts_with("file:")) return {};
    address.remove_prefix(5);
    if (address.starts_with("//")) {
        address.remove_prefix(2);
        char name[256] = "";
        // One byte less than the array, which starts as zeros, so that a cut name still ends in
        // zero.
        gethostname(name, sizeof name - 1);
        auto host = address.substr(0, address.find('/'));
        if (!host.empty() && host != "localhost" && host != name) return {};
        address.remove_prefix(host.size());
    }
    return address.starts_with('/') ? unescape(address) : std::string();
}

static std::string decodeFiles(const std::string& list) {
    std::string paths;
    std::string_view rest = list;
    while (!rest.empty()) {
        // The length 3 is needed for the zero byte to count as a separator. CR LF yields an empty
        // line between its two bytes, which adds no path.
        auto line = rest.substr(0, rest.find_first_of(std::string_view("\r\n\0", 3)));
        // The last line may lack a separator, so the step is limited to what is left.
        rest.remove_prefix(std::min(line.size() + 1, rest.size()));
        auto path = pathOf(line);
        if (path.empty() && line.find("://") != line.npos && !line.starts_with('#')) path = unescape(line);
        if (!path.empty()) paths += path + '\0';
    }
    return paths;
}

// File managers paste only lists that say what to do with the files.
static std::string encodeCopiedFiles(const std::string& paths) {
    std::string list = "copy\n" + withoutReturns(encodeFiles(paths));
    if (list.back() == '\n') list.pop_back();
    return list;
}

// The size is repeated in the header's declaration, so a new form means changing both.
const ContentForm contentForms[6] = {
    {"UTF8_STRING", Content::text, encodeText, decodeText},
    {"text/plain;charset=utf-8", Content::text, encodeText, decodeText},
    {"text/plain", Content::text, encodeText, decodeText},
    {"STRING", Content::text, encodeLatin, withReturns},
    {"text/uri-list", Content::files, encodeFiles, decodeFiles},
    {"x-special/gnome-copied-files", Content::files, encodeCopiedFiles, decodeFiles},
};
