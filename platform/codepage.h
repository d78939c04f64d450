#pragma once

#include <optional>
#include <string>
#include <string_view>

// Text bytes inside the client are Windows-1252; fonts, the display and other programs speak Unicode.

char32_t toUnicode(unsigned char byte);
std::optional<char> toByte(char32_t character); // none for a character that the code page lacks

std::string toUtf8(std::string_view text);
// Gives `standIn` for a character that the code page lacks, and for each byte of a bad sequence
std::string fromUtf8(std::string_view text, char standIn = '?');

// A character that the code page lacks is dropped when typed, and becomes "?" when pasted. A field in which
// that must not go unnoticed, such as a password's, can ask to have such characters marked instead.
constexpr char missingLetter = '\x1A';          // the mark for such a character in a text
constexpr char missingLetterKey = '\0';         // the mark in WM_CHAR, where 0x1A would mean Ctrl+Z
constexpr int DLGC_WANTMISSINGLETTERS = 0x4000; // a window answers WM_GETDLGCODE with this to get that mark
constexpr unsigned CF_MARKEDTEXT = 0x200;       // for GetClipboardData: CF_TEXT with the marks

// Convert file names from and to UTF-8. A name with a character that the code page lacks keeps its bytes in
// both directions: with "?" in place of that character, two files could get the same name.
std::string fromFileName(std::string_view name);
std::string toFileName(std::string_view text);
