/*
 * Measures text and draws it with the glyphs of the font selected into a context. TextOut and
 * DrawText calls both end in drawLine, which fills the background if wanted and then blends each
 * glyph's dots into the surface. Measuring and drawing both add up the glyphs' advances, so a
 * measured width matches the drawn cells. DrawTextExA first removes the mnemonic mark, then
 * shortens or splits the text, and finally either measures the lines or draws them one by one.
 */
#include <algorithm>
#include <cstring>
#include <string>
#include <string_view>
#include <vector>

#include "platform/drawing/context.h"
#include "platform/drawing/fonts.h"

template<class Character> static int widthOf(Font& font, std::basic_string_view<Character> text) {
    int width = 0;
    for (Character character : text) width += font.glyph(character).advance;
    return width;
}

static void drawGlyph(Surface& surface, const RECT& part, const Glyph& glyph, POINT cell,
                      std::uint32_t color) {
    const RECT& bounds = glyph.bounds;
    // A glyph that lies wholly inside the part needs no test for each dot. This relies on `bounds`
    // enclosing all dots; one outside would be written beyond the part.
    const bool whole = cell.x + bounds.left >= part.left && cell.x + bounds.right <= part.right &&
                       cell.y + bounds.top >= part.top && cell.y + bounds.bottom <= part.bottom;
    for (const Glyph::Dot& dot : glyph.dots) {
        const int x = cell.x + dot.x, y = cell.y + dot.y;
        if (!whole && (x < part.left || x >= part.right || y < part.top || y >= part.bottom)) continue;
        std::uint32_t& pixel = surface.row(y)[x];
        pixel = blend(pixel, color, dot.coverage);
    }
}

// Draws one line with the upper left corner of its first cell at a surface position.
template<class Character>
static void drawLine(Context& context, POINT at, std::basic_string_view<Character> text) {
    Font& font = context.get<Font>();
    const int width = widthOf(font, text), height = font.metrics().tmHeight;
    const RECT cells{at.x, at.y, at.x + width, at.y + height};
    // The whole line is filled before any letter is drawn, because a fill for each cell would cut
    // off what the letter before it reaches over.
    if (context.backgroundMode == OPAQUE) context.fill(cells, context.background);
    // Slanted letters reach a little over the sides of their cells.
    const RECT reach{cells.left - height / 4, cells.top, cells.right + height / 4, cells.bottom};
    // Each part goes through the whole text again from the start and keeps only the dots inside
    // it, so `cell` must begin anew here. At a height of 16, the reach is 4 pixels on either side.
    context.eachPart(reach, [&](const RECT& part) {
        POINT cell = at;
        for (Character character : text) {
            const Glyph& glyph = font.glyph(character);
            drawGlyph(*context.surface, part, glyph, cell, context.textColor);
            cell.x += glyph.advance;
        }
    });
}

template<class Character> static BOOL drawAt(HDC handle, int x, int y, const Character* text, int length) {
    Context* context = findContext(handle);
    if (!context || (!text && length)) return false;
    // A negative length counts as zero: nothing is drawn, but the call succeeds.
    drawLine(*context, context->toPixels(x, y),
             std::basic_string_view(text, std::size_t(std::max(length, 0))));
    return true;
}

BOOL TextOutA(HDC handle, int x, int y, const char* text, int length) {
    return drawAt(handle, x, y, text, length);
}

BOOL TextOutW(HDC handle, int x, int y, const char16_t* text, int length) {
    return drawAt(handle, x, y, text, length);
}

// Measuring

BOOL GetTextMetricsA(HDC handle, TEXTMETRICA* metrics) {
    Context* context = findContext(handle);
    if (!context || !metrics) return false;
    *metrics = context->get<Font>().metrics();
    return true;
}

BOOL GetTextExtentPoint32A(HDC handle, const char* text, int length, SIZE* size) {
    // Without `fitting` the width of 0 sets no limit, and the whole text is measured.
    return GetTextExtentExPointA(handle, text, length, 0, nullptr, nullptr, size);
}

// `fitting` receives how many characters fit into the width, `extents` where each of these ends.
BOOL GetTextExtentExPointA(HDC handle, const char* text, int length, int width, int* fitting, int* extents,
                           SIZE* size) {
    Context* context = findContext(handle);
    if (!context || !size || length < 0 || (!text && length)) return false;
    Font& font = context->get<Font>();
    if (fitting) *fitting = 0;
    int end = 0;
    for (int i = 0; i < length; ++i) {
        end += font.glyph(text[i]).advance;
        // Goes on past the limit, because `size` covers the whole text. With four characters of 5
        // pixels and a width of 12, `fitting` becomes 2, `extents` gets 5 and 10, and the size is
        // 20 wide.
        if (fitting && end > width) continue;
        if (fitting) *fitting = i + 1;
        if (extents) extents[i] = end;
    }
    *size = {end, font.metrics().tmHeight};
    return true;
}

BOOL GetCharWidth32A(HDC handle, UINT first, UINT last, int* widths) {
    Context* context = findContext(handle);
    // The limit of 255 keeps the glyph number within one byte and also lets the loop end, as
    // `byte` can then pass `last` without overflowing.
    if (!context || !widths || last > 255) return false;
    for (UINT byte = first; byte <= last; ++byte)
        *widths++ = context->get<Font>().glyph(static_cast<char>(byte)).advance;
    return true;
}

BOOL GetCharWidthA(HDC handle, UINT first, UINT last, int* widths) {
    return GetCharWidth32A(handle, first, last, widths);
}

// Text in a box

// Removes the "&" that marks the letter to underline; "&&" stands for one "&". Returns the letter's index, or
// -1.
static int takeMnemonic(std::string& text) {
    int letter = -1;
    for (std::size_t at = 0; (at = text.find('&', at)) != std::string::npos; ++at) {
        text.erase(at, 1);
        // After the erasure `at` is the character behind the mark. If that is a second "&" it
        // stays, and the loop's ++at steps over it. "A&&B &C" becomes "A&B C" with letter 4. Of
        // several marks the last one counts; later erasures lie behind the letter and do not shift
        // its index.
        if (at < text.size() && text[at] != '&') letter = int(at);
    }
    return letter;
}

// Where to break the line: at the last space that fits. A word that is too long gets a line of its own.
static std::size_t wordBreak(Font& font, std::string_view line, int width) {
    // The line's full length means that no space has been seen yet, and as a result that no break
    // is needed.
    std::size_t best = line.size();
    int end = 0;
    for (std::size_t i = 0; i < line.size(); ++i) {
        // Noted before the width is tested, so a space that itself crosses the limit can still be
        // the break. With 5 pixels per character and a width of 27, "ab cd ef" passes the limit at
        // "e" and breaks at index 5, after "ab cd".
        if (line[i] == ' ') best = i;
        end += font.glyph(line[i]).advance;
        if (end > width && best < line.size()) return best;
    }
    return line.size();
}

static std::vector<std::string_view> splitLines(Font& font, std::string_view text, int width, bool wrap) {
    std::vector<std::string_view> lines;
    while (!text.empty()) {
        const std::size_t feed = std::min(text.find('\n'), text.size());
        std::string_view line = text.substr(0, feed);
        // Also removes the line feed. One at the very end adds no empty line: "a\n" gives one
        // line, "a\n\n" two, and an empty text none.
        text.remove_prefix(std::min(feed + 1, text.size()));
        if (line.ends_with('\r')) line.remove_suffix(1);
        while (wrap) {
            const std::size_t end = wordBreak(font, line, width);
            if (end == line.size()) break;
            lines.push_back(line.substr(0, end));
            // The break is at a space, so at least one character goes and the loop always moves
            // on. The spaces at the break belong to neither line.
            line.remove_prefix(std::min(line.find_first_not_of(' ', end), line.size()));
        }
        lines.push_back(line);
    }
    return lines;
}

static std::string shorten(Font& font, const std::string& text, int width) {
    constexpr std::string_view dots = "...";
    if (widthOf(font, std::string_view(text)) <= width) return text;
    // Starts with the width of the dots to reserve their room. With dots of 3 pixels, letters of 6
    // and a width of 30, three letters fit: 9 + 18 = 27. If not even the dots fit, they are
    // returned alone.
    int end = widthOf(font, dots);
    std::size_t fitting = 0;
    while (fitting < text.size() && (end += font.glyph(text[fitting]).advance) <= width) ++fitting;
    return text.substr(0, fitting).append(dots);
}

static void underline(Context& context, POINT line, std::string_view before, char letter) {
    Font& font = context.get<Font>();
    const int left = line.x + widthOf(font, before), top = line.y + font.metrics().tmAscent + 1;
    context.fill({left, top, left + font.glyph(letter).advance, top + 1}, context.textColor);
}

// With DT_MODIFYSTRING, the caller's buffer must have room for four more characters than the text has.
int DrawTextExA(HDC handle, char* text, int length, RECT* box, UINT format, void*) {
    Context* context = findContext(handle);
    if (!context || !box || !text) return 0;
    Font& font = context->get<Font>();
    const int width = box->right - box->left, lineHeight = font.metrics().tmHeight;

    std::string shown(text, length < 0 ? std::strlen(text) : std::size_t(length));
    // Done before any measuring, so that the marks do not count towards the widths. The index
    // refers to the text without marks.
    const int mnemonic = format & DT_NOPREFIX ? -1 : takeMnemonic(shown);
    if ((format & DT_END_ELLIPSIS) && (format & DT_SINGLELINE)) {
        std::string fitted = shorten(font, shown, width);
        if ((format & DT_MODIFYSTRING) && fitted != shown) std::strcpy(text, fitted.c_str());
        shown = fitted;
    }
    // The lines are views into `shown`, which must not change from here on.
    const auto lines = format & DT_SINGLELINE ? std::vector<std::string_view>{shown}
                                              : splitLines(font, shown, width, format & DT_WORDBREAK);
    const int height = int(lines.size()) * lineHeight;
    // Only measures: the box keeps its left and top, and nothing is drawn. Word breaks have
    // already used the width that the caller put into the box.
    if (format & DT_CALCRECT) {
        int widest = 0;
        for (std::string_view line : lines) widest = std::max(widest, widthOf(font, line));
        box->right = box->left + widest;
        box->bottom = box->top + height;
        return height;
    }

    const RECT area = context->toPixels(*box);
    // Limits drawing to the box. Every way out below must first hand the kept value to setClip, or
    // the context would stay limited.
    const auto clip = context->clipTo(area);
    POINT at{area.left, area.top};
    for (std::string_view line : lines) {
        // A line wider than the box starts left of it, so that both ends are cut alike: a line of
        // 60 in a box of 50 starts at -5.
        at.x = format & DT_CENTER ? area.left + (width - widthOf(font, line)) / 2 : area.left;
        drawLine(*context, at, line);
        // Turns the index in the whole text into one in this line: mnemonic 7 in a line that
        // starts at 5 is letter 2. The range test below skips the lines that do not hold the
        // letter.
        const long letter = mnemonic - (line.data() - shown.data());
        if (mnemonic >= 0 && letter >= 0 && letter < long(line.size()))
            underline(*context, at, line.substr(0, std::size_t(letter)), line[std::size_t(letter)]);
        at.y += lineHeight;
    }
    context->setClip(clip);
    return height;
}

int DrawTextA(HDC handle, const char* text, int length, RECT* box, UINT format) {
    // The cast is allowed because the text is written to only with DT_MODIFYSTRING, which is
    // removed here.
    return DrawTextExA(handle, const_cast<char*>(text), length, box, format & ~DT_MODIFYSTRING, nullptr);
}
