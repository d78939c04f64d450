#include "platform/drawing/fonts.h"

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H

#include <algorithm>
#include <cmath>
#include <cstring>
#include <set>
#include <string>

#include "platform/drawing/objects.h"
#include "platform/system.h"

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>
using LeaksAllowed = __lsan::ScopedDisabler;
#else
struct LeaksAllowed {};
#endif

static bool isBold(const LOGFONTA& font) { return font.lfWeight >= 600; }
static bool isFixed(const LOGFONTA& font) { return (font.lfPitchAndFamily & 3) == FIXED_PITCH; }

// The size of the letters in pixels. A negative lfHeight gives that size; a positive lfHeight gives the
// height of the whole cell.
static int letterHeight(const LOGFONTA& font) {
    if (font.lfHeight == 0) return 11;
    return std::clamp(font.lfHeight < 0 ? -font.lfHeight : font.lfHeight * 11 / 13, 1, 1000);
}

static void sayOnce(const std::string& text) {
    static std::set<std::string> said;
    const std::string line = text + "\n";
    if (said.insert(line).second) writeToConsole(GetStdHandle(STD_ERROR_HANDLE), line.data(), line.size());
}

// The file of the wanted family, or of the closest font that this machine has.
static std::string findFile(const LOGFONTA& font) {
    [[maybe_unused]] const LeaksAllowed leaks; // fontconfig loses a little memory while it reads its settings
    const std::string usual = isFixed(font) ? "DejaVu Sans Mono" : "DejaVu Sans Condensed";
    const std::string named(font.lfFaceName, strnlen(font.lfFaceName, sizeof font.lfFaceName));
    FcPattern* pattern = FcPatternCreate();
    for (const std::string& family : {named, usual})
        if (!family.empty())
            FcPatternAddString(pattern, FC_FAMILY, reinterpret_cast<const FcChar8*>(family.c_str()));
    FcPatternAddInteger(pattern, FC_WEIGHT, isBold(font) ? FC_WEIGHT_BOLD : FC_WEIGHT_REGULAR);
    FcPatternAddInteger(pattern, FC_SLANT, font.lfItalic ? FC_SLANT_ITALIC : FC_SLANT_ROMAN);
    if (isFixed(font))
        FcPatternAddInteger(pattern, FC_SPACING, FC_MONO);
    else
        FcPatternAddInteger(pattern, FC_WIDTH, FC_WIDTH_SEMICONDENSED);
    FcPatternAddBool(pattern, FC_SCALABLE, FcTrue);
    FcDefaultSubstitute(pattern);

    std::string path;
    FcResult result;
    if (FcPattern* match = FcFontMatch(nullptr, pattern, &result)) {
        FcChar8* file = nullptr;
        if (FcPatternGetString(match, FC_FILE, 0, &file) == FcResultMatch)
            path = reinterpret_cast<const char*>(file);
        FcPatternDestroy(match);
    }
    FcPatternDestroy(pattern);
    if (named.empty() && !path.empty() && path.find("DejaVuSans") == std::string::npos)
        sayOnce("The font " + usual + " is missing: text is drawn with " + path);
    return path;
}

// In 64ths of a pixel: the size at which an "x" has the wanted width, or 0 for the letters' own proportions.
static FT_F26Dot6 sizeAcross(FT_Face face, const LOGFONTA& font) {
    if (font.lfWidth <= 0 || FT_Load_Char(face, 'x', FT_LOAD_NO_SCALE) || face->glyph->advance.x <= 0)
        return 0;
    return FT_F26Dot6(font.lfWidth) * 64 * face->units_per_EM / face->glyph->advance.x;
}

static FT_Face openFace(const LOGFONTA& font) {
    static const FT_Library library = [] {
        FT_Library opened = nullptr;
        FT_Init_FreeType(&opened);
        FT_UInt version = 35; // this interpreter also hints horizontally, so stems are whole pixels
        FT_Property_Set(opened, "truetype", "interpreter-version", &version);
        return opened;
    }();
    FT_Face face = nullptr;
    if (FT_New_Face(library, findFile(font).c_str(), 0, &face)) {
        sayOnce("There is no font on this machine: no text can be shown");
        return nullptr;
    }
    FT_Set_Char_Size(face, sizeAcross(face, font), letterHeight(font) * 64, 72, 72);
    return face;
}

// The cell's height depends only on the font's size, so that layouts are the same with every font: 13 pixels,
// 2 of them below the baseline, for the interface font.
Font::Font(const LOGFONTA& description) : wanted(description), face(openFace(description)) {
    const int letters = letterHeight(description);
    measures.tmHeight = int(std::lround(letters * 13 / 11.0));
    measures.tmDescent = int(std::lround(letters * 0.22));
    measures.tmAscent = measures.tmHeight - measures.tmDescent;
    measures.tmInternalLeading = measures.tmHeight - letters;
    measures.tmAveCharWidth = glyph('x').advance;
    measures.tmMaxCharWidth = glyph('W').advance;
    measures.tmWeight = isBold(description) ? 700 : 400;
}

Font::~Font() {
    if (face) FT_Done_Face(face);
}

const Glyph& Font::glyph(char16_t character) {
    auto found = characters.find(character);
    return found != characters.end() ? found->second
                                     : characters.emplace(character, draw(character)).first->second;
}

// The thin stems of small letters cover no pixel completely: without darkening, black text looks grey.
static BYTE darken(BYTE coverage) { return BYTE(std::min(255, coverage * 13 / 10)); }

// A terminal's line-drawing character runs from the middle of its cell to some of these sides, where it meets
// the lines of the neighbouring cells.
enum Sides { up = 1, right = 2, down = 4, left = 8 };

static int sidesOf(char16_t character) {
    static constexpr std::pair<char16_t, int> lines[] = {{u'─', left | right},
                                                         {u'│', up | down},
                                                         {u'┌', right | down},
                                                         {u'┐', left | down},
                                                         {u'└', up | right},
                                                         {u'┘', up | left},
                                                         {u'├', up | right | down},
                                                         {u'┤', up | left | down},
                                                         {u'┬', left | right | down},
                                                         {u'┴', left | right | up},
                                                         {u'┼', up | right | down | left}};
    for (auto [line, sides] : lines)
        if (line == character) return sides;
    return 0;
}

static Glyph drawLines(int sides, int width, int height) {
    Glyph glyph{.advance = width, .bounds = {0, 0, width, height}};
    const int middleX = width / 2, middleY = height / 2;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            if ((x == middleX && ((y <= middleY && sides & up) || (y >= middleY && sides & down))) ||
                (y == middleY && ((x <= middleX && sides & left) || (x >= middleX && sides & right))))
                glyph.dots.push_back({std::int16_t(x), std::int16_t(y), 255});
    return glyph;
}

Glyph Font::draw(char16_t character) const {
    Glyph glyph;
    glyph.advance = letterHeight(wanted) / 2;
    const bool control = character < ' ' || (character >= 0x7F && character < 0xA0);
    // Only the fixed-pitch font has hinting instructions that make clear letters at these sizes. Other fonts
    // are fitted to the pixels only vertically: fitting them horizontally too makes a text 5% wider.
    const int hinting = isFixed(wanted) ? FT_LOAD_DEFAULT : FT_LOAD_FORCE_AUTOHINT | FT_LOAD_TARGET_LIGHT;
    if (!face || FT_Load_Char(face, control ? ' ' : character, FT_LOAD_RENDER | FT_LOAD_NO_BITMAP | hinting))
        return glyph;

    const FT_GlyphSlot slot = face->glyph;
    const FT_Bitmap& picture = slot->bitmap;
    const int width = int(picture.width), height = int(picture.rows);
    glyph.advance = int((slot->advance.x + 32) >> 6);
    if (const int sides = sidesOf(character)) return drawLines(sides, glyph.advance, measures.tmHeight);
    int top = measures.tmAscent - slot->bitmap_top;
    if (character == '_') top = std::min(top, int(measures.tmHeight) - height);
    for (int row = 0; row < height; ++row) {
        const int y = top + row;
        // Pixels above or below the cell are dropped: they would not be erased when the text changes.
        if (y < 0 || y >= measures.tmHeight) continue;
        for (int column = 0; column < width; ++column)
            if (const BYTE coverage = darken(picture.buffer[row * picture.pitch + column]))
                glyph.dots.push_back({std::int16_t(slot->bitmap_left + column), std::int16_t(y), coverage});
    }
    const int left = slot->bitmap_left;
    glyph.bounds = {left, std::max(top, 0), left + width, std::min(top + height, int(measures.tmHeight))};
    return glyph;
}

std::shared_ptr<Font> findFont(const LOGFONTA& description) {
    static auto& fonts = *new std::vector<std::shared_ptr<Font>>; // never destroyed: used at exit
    for (const auto& font : fonts)
        if (!std::memcmp(&font->description(), &description, sizeof description)) return font;
    return fonts.emplace_back(std::make_shared<Font>(description));
}

HFONT CreateFontIndirectA(const LOGFONTA* description) {
    if (!description) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return 0;
    }
    return addObject(findFont(*description));
}

HFONT CreateFontA(int height, int width, int escapement, int orientation, int weight, DWORD italic,
                  DWORD underline, DWORD strikeOut, DWORD charSet, DWORD outPrecision, DWORD clipPrecision,
                  DWORD quality, DWORD pitchAndFamily, const char* face) {
    LOGFONTA description{height,
                         width,
                         escapement,
                         orientation,
                         weight,
                         BYTE(italic),
                         BYTE(underline),
                         BYTE(strikeOut),
                         BYTE(charSet),
                         BYTE(outPrecision),
                         BYTE(clipPrecision),
                         BYTE(quality),
                         BYTE(pitchAndFamily),
                         {}};
    if (face) std::strncpy(description.lfFaceName, face, sizeof description.lfFaceName - 1);
    return CreateFontIndirectA(&description);
}

int GetObjectA(HGDIOBJ handle, int size, void* description) {
    auto font = findObject<Font>(handle);
    if (!font || !description || size < int(sizeof(LOGFONTA))) return 0;
    std::memcpy(description, &font->description(), sizeof(LOGFONTA));
    return sizeof(LOGFONTA);
}
