#pragma once

#include <array>
#include <memory>
#include <unordered_map>
#include <vector>

#include "platform/codepage.h"
#include "platform/drawing.h"

typedef struct FT_FaceRec_* FT_Face;

// One character: the pixels that it covers, from the upper left corner of its cell.
struct Glyph {
    struct Dot {
        std::int16_t x, y;
        BYTE coverage; // 1 to 255
    };
    int advance = 0;
    std::vector<Dot> dots{};
    RECT bounds{}; // the rectangle around the dots
};

// A typeface at one size. Every character is a whole number of pixels wide, whatever stands beside it.
class Font {
public:
    explicit Font(const LOGFONTA& description);
    ~Font();
    Font(const Font&) = delete;
    Font& operator=(const Font&) = delete;

    const LOGFONTA& description() const { return wanted; }
    const TEXTMETRICA& metrics() const { return measures; }

    const Glyph& glyph(char16_t character);
    const Glyph& glyph(char byte) { // for a Windows-1252 byte
        const Glyph*& known = bytes[static_cast<unsigned char>(byte)];
        if (!known) known = &glyph(static_cast<char16_t>(toUnicode(static_cast<unsigned char>(byte))));
        return *known;
    }

private:
    Glyph draw(char16_t character) const;

    LOGFONTA wanted;
    FT_Face face; // null: no font at all on this machine, so every character is an empty cell
    TEXTMETRICA measures{};
    std::unordered_map<char16_t, Glyph> characters;
    std::array<const Glyph*, 256> bytes{}; // for each byte, a pointer into `characters` once it was used
};

// All handles with the same description share one Font.
std::shared_ptr<Font> findFont(const LOGFONTA& description);
