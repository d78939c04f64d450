/*
 * Measures, shortens and draws text on a paper of 200 by 60 pixels, then checks sizes, strings and
 * the pixels that changed. The tests share the fixture's context within one test only, since each
 * gets a new fixture. Expected widths mostly come from measuring through that same context, while
 * the cell height is written out as 13 rows. Ink means any pixel that is not white, so a coloured
 * background counts as well.
 */
#include <algorithm>
#include <cstring>

#include "tests/platform/drawing/paper.h"

class Text : public testing::Test {
protected:
    // Measures with the font selected at the time of the call, so a test that changes the font has
    // to select it first.
    int width(const std::string& text) const {
        SIZE size{};
        GetTextExtentPoint32A(paper.context, text.data(), int(text.size()), &size);
        return size.cx;
    }
    // The rows and columns that hold ink.
    RECT ink() const {
        // Each pixel goes in as a rectangle of one by one, so the right and bottom of the result
        // lie one past the last ink, as in other RECTs.
        Region region;
        for (int y = 0; y < paper.surface.height; ++y)
            for (int x = 0; x < paper.surface.width; ++x)
                if (paper.surface.row(y)[x] != 0xFFFFFF) region.add(RECT{x, y, x + 1, y + 1});
        return region.bounds();
    }

    Paper paper{200, 60};
};

TEST_F(Text, OfTheInterfaceFontStandsOnFixedRows) {
    TEXTMETRICA metrics;
    for (bool bold : {false, true}) {
        if (bold) {
            LOGFONTA font;
            // Starts from the description of the stock font and changes the weight alone, so the
            // bold font has to keep the same rows.
            GetObjectA(GetStockObject(DEFAULT_GUI_FONT), sizeof font, &font);
            font.lfWeight = 700;
            SelectObject(paper.context, CreateFontIndirectA(&font));
        }
        ASSERT_TRUE(GetTextMetricsA(paper.context, &metrics));
        EXPECT_EQ(metrics.tmHeight, 13);
        EXPECT_EQ(metrics.tmAscent, 11);
        EXPECT_EQ(metrics.tmInternalLeading, 2);
    }
    SIZE empty;
    // No characters have no width but still the height of a line.
    ASSERT_TRUE(GetTextExtentPoint32A(paper.context, nullptr, 0, &empty));
    EXPECT_EQ(empty.cx, 0);
    EXPECT_EQ(empty.cy, 13);
}

// Two rows lie below the baseline: enough for the closed bowl of "g" and for the whole "_".
TEST_F(Text, ShowsWholeLettersInItsCell) {
    SetBkMode(paper.context, TRANSPARENT);
    for (char letter : std::string("g_")) {
        RECT all{0, 0, 200, 60};
        // Wipes the letter before, whose ink would otherwise count for this one.
        FillRect(paper.context, &all, COLOR_WINDOW + 1);
        TextOutA(paper.context, 20, 20, &letter, 1);
        // The cell starts at row 20 and is 13 high, so its last row is 32 and the ink has to end
        // at 33.
        EXPECT_EQ(ink().bottom, 33) << letter;
        const std::uint32_t* lowest = paper.surface.row(32);
        EXPECT_GE(std::count_if(lowest, lowest + 200, [](auto pixel) { return pixel != 0xFFFFFF; }), 3)
            << letter;
    }
}

TEST_F(Text, WidthsAddUp) {
    // Holds pairs such as "AV", "To" and "fi" that kerning or ligatures would draw closer, and a
    // byte above 127. The sum of single widths only fits if neither is applied.
    const std::string text = "AVAST fij \xC4rger To. WiFi";
    std::vector<int> ends(text.size());
    SIZE size;
    // Without a place for the count of fitting characters, the limit of 0 is ignored, and each
    // entry of ends gets the width up to and including its character.
    ASSERT_TRUE(
        GetTextExtentExPointA(paper.context, text.data(), int(text.size()), 0, nullptr, ends.data(), &size));
    int sum = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // As a plain char, \xC4 may be negative; through unsigned char it asks for character 196.
        const unsigned char byte = static_cast<unsigned char>(text[i]);
        int one = 0;
        ASSERT_TRUE(GetCharWidth32A(paper.context, byte, byte, &one));
        EXPECT_EQ(ends[i], sum += one);
    }
    EXPECT_EQ(size.cx, sum);

    int fitting = -1;
    // A limit exactly as wide as the first five characters lets all five in. The next call allows
    // one pixel less than the first character needs, and none fits.
    GetTextExtentExPointA(paper.context, text.data(), int(text.size()), ends[4], &fitting, nullptr, &size);
    EXPECT_EQ(fitting, 5);
    GetTextExtentExPointA(paper.context, text.data(), int(text.size()), ends[0] - 1, &fitting, nullptr,
                          &size);
    EXPECT_EQ(fitting, 0);
}

TEST_F(Text, FillsItsCellsOnlyWhenOpaque) {
    SetBkColor(paper.context, 0x808080);
    TextOutA(paper.context, 5, 7, "  ", 2);
    // Spaces have no strokes, so this ink is the background of their cells: from column 5 and down
    // to 7 + 13 = 20.
    EXPECT_EQ(ink().left, 5);
    EXPECT_EQ(ink().right, 5 + width("  "));
    EXPECT_EQ(ink().bottom, 20);
    SetBkMode(paper.context, TRANSPARENT);
    TextOutA(paper.context, 5, 30, "  ", 2);
    // Transparent spaces at row 30 add nothing; filled cells would have moved the bottom to 43.
    EXPECT_EQ(ink().bottom, 20);
}

TEST_F(Text, IsCutWithDotsToFit) {
    // DT_CALCRECT makes the call set the box instead of drawing, and DT_MODIFYSTRING makes it
    // write the shortened text back into the buffer.
    constexpr UINT measure = DT_SINGLELINE | DT_CALCRECT | DT_NOPREFIX | DT_END_ELLIPSIS | DT_MODIFYSTRING;
    struct {
        const char* text;
        int width;
        const char* shown;
    } cases[] = {{"ether1 & co", width("ether1 & co"), "ether1 & co"},
                 {"ether1 & co", width("ether1 & co") - 1, "ether1 & ..."},
                 {"wireless", width("wir..."), "wir..."},
                 {"wireless", width("wir...") - 1, "wi..."},
                 {"WW", 1, "..."},
                 {"", 0, ""}};
    for (auto [text, available, shown] : cases) {
        // Needs room beyond the text, since a cut text can be longer: "ether1 & co" has 11
        // characters and "ether1 & ..." has 12.
        char buffer[32] = "";
        std::strcpy(buffer, text);
        // The width decides where the text is cut. "wireless" keeps "wir" where "wir..." just fits
        // and loses one more letter at a pixel less, but the dots stay even in a width of 1. The
        // tall bottom has to shrink to 4 + 13 = 17.
        RECT box{3, 4, 3 + available, 16384};
        EXPECT_EQ(DrawTextExA(paper.context, buffer, int(std::strlen(text)), &box, measure, nullptr), 13);
        EXPECT_STREQ(buffer, shown);
        EXPECT_EQ(box.right - box.left, width(shown));
        EXPECT_EQ(box.bottom, 17);
    }
}

TEST_F(Text, InABoxIsClippedToIt) {
    // Ten letters are wider than these 20 pixels and a row of text is higher than 8, so the ink
    // has to stop exactly at both edges.
    RECT box{10, 10, 30, 18};
    char text[] = "WWWWWWWWWW";
    DrawTextExA(paper.context, text, -1, &box, DT_SINGLELINE | DT_NOPREFIX, nullptr);
    RECT drawn = ink();
    EXPECT_EQ(drawn.right, 30);
    EXPECT_EQ(drawn.bottom, 18);
    EXPECT_TRUE(PtVisible(paper.context, 40, 40)) << "the clip is as it was";
}

TEST_F(Text, BreaksAtWordsAndLineFeeds) {
    const int narrow = width("two words");
    struct {
        const char* text;
        int lines, widest;
    } cases[] = {{"two words", 1, narrow},
                 {"two words more", 2, narrow},
                 {"one\r\ntwo\n", 2, std::max(width("one"), width("two"))},
                 {"unbreakablelongword is", 2, width("unbreakablelongword")},
                 {"a\n\nb", 3, width("a")}};
    // A line feed at the end adds no row, but an empty line in the middle does. A word wider than
    // the box stays whole and widens the box instead.
    for (auto [text, lines, widest] : cases) {
        RECT box{0, 0, narrow, 0};
        EXPECT_EQ(DrawTextA(paper.context, text, -1, &box, DT_CENTER | DT_WORDBREAK | DT_CALCRECT),
                  lines * 13)
            << text;
        EXPECT_EQ(box.right, widest) << text;
    }
}

TEST_F(Text, UnderlinesTheLetterAfterAnAmpersand) {
    RECT box{0, 0, 200, 13};
    DrawTextA(paper.context, "A&nn && o", -1, &box, DT_SINGLELINE | DT_CALCRECT);
    // The single ampersand takes no room, and the double one counts as one.
    EXPECT_EQ(box.right, width("Ann & o"));
    SetTextColor(paper.context, 0x808080);
    DrawTextA(paper.context, "A&nn && o", -1, &box, DT_SINGLELINE);
    // Row 12 is the last of the cell. The underline starts in the column where the first "n" does
    // and is gone where the second begins.
    EXPECT_EQ(Paper::letter(paper.surface.row(12)[width("A")]), 's');
    EXPECT_EQ(Paper::letter(paper.surface.row(12)[width("An")]), '.');
}

TEST_F(Text, SharesFontsThatAreTheSame) {
    LOGFONTA font;
    HFONT first = CreateFontA(-12, 0, 0, 0, 700, 0, 0, 0, 0, 0, 0, DRAFT_QUALITY, VARIABLE_PITCH, nullptr);
    ASSERT_EQ(GetObjectA(first, sizeof font, &font), int(sizeof font));
    EXPECT_EQ(font.lfWeight, 700);
    EXPECT_EQ(font.lfHeight, -12);
    HGDIOBJ previous = SelectObject(paper.context, first);
    EXPECT_EQ(previous, GetStockObject(DEFAULT_GUI_FONT));
    // The font is still selected here. Deleting it succeeds all the same, and the context can go
    // on measuring with it.
    EXPECT_TRUE(DeleteObject(first));
    EXPECT_GT(width("bold"), 0);
}

TEST_F(Text, DrawsLinesThatMeetInTheNextCell) {
    SelectObject(paper.context, GetStockObject(ANSI_FIXED_FONT));
    SetBkMode(paper.context, TRANSPARENT);
    TextOutW(paper.context, 0, 0, u"\u250C\u2510", 2);
    TextOutW(paper.context, 0, 13, u"\u2514\u2518", 2);
    const int cell = width("x");
    // The four corners form a box: a horizontal line in row 6 from the middle of the first cell to
    // that of the second, and a vertical one down to row 13 + 6 = 19. A gap between cells would
    // show as a white pixel.
    for (int x = cell / 2; x <= cell + cell / 2; ++x) EXPECT_EQ(paper.surface.row(6)[x], 0u);
    for (int y = 6; y <= 19; ++y) EXPECT_EQ(paper.surface.row(y)[cell / 2], 0u);
    const RECT box = ink();
    EXPECT_EQ(box.left, cell / 2);
    EXPECT_EQ(box.bottom, 20);
}
