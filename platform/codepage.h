#pragma once

#include <optional>
#include <string>
#include <string_view>

// Text bytes inside the client are Windows-1252; fonts, the display and other programs speak Unicode.

char32_t toUnicode(unsigned char byte);
std::optional<char> toByte(char32_t character); // none for a character that the code page lacks

std::string toUtf8(std::string_view text);
std::string fromUtf8(std::string_view text); // "?" for what has no byte; bad sequences give one "?" a byte

// The names of files. One with a character that the code page lacks keeps its bytes, both ways: with "?" in
// their place, two files would get one name.
std::string fromFileName(std::string_view name);
std::string toFileName(std::string_view text);
