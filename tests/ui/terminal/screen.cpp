#include "ui/terminal/screen.h"

#include <gtest/gtest.h>

#include <random>
#include <string>

#include "tests/print.h"

// The screen's rows from the top, ended by "|"; signs outside ASCII show as "*".
static std::string shown(const TerminalScreen& screen) {
    std::string text;
    for (unsigned row = screen.getHistory(); row < screen.getLineCount(); ++row) {
        for (const TerminalCell& cell : screen.getLine(row))
            text += cell.character < 0x80 ? char(cell.character) : '*';
        text += '|';
    }
    return text;
}

static Reference<TerminalScreen> makeScreen(int columns, int rows) {
    Reference<TerminalScreen> screen = new TerminalScreen;
    screen->setColumns(columns);
    screen->setRows(rows);
    return screen;
}

TEST(Terminal, DrawsWhatConsolesSend) {
    struct Case {
        const char* bytes;
        const char* rows;
        int x, y;
    };
    const Case cases[] = {
        {"ab", "ab|", 2, 0},
        {"12345678", "12345678|", 7, 0},       // the cursor waits in the last column
        {"123456789", "12345678|9|", 1, 1},    // and wraps with the next character
        {"12345678\r9", "92345678|", 1, 0},    // unless something moved it first
        {"12345678\n9", "12345678||9|", 1, 2}, // a line feed doesn't
        {"12345678\t9", "12345678|9|", 1, 1},  // nor does a tab
        {"a\tb", "a      b|", 7, 0},           // tab stops lie every 8 columns, the last one at the edge
        {"a\r\nb\r\nc\r\nd\r\ne", "b|c|d|e|", 1, 3},
        {"\033[3;4Hx\033[2Ay", "    y||   x|", 5, 0},
        {"\033[0;0Hx", "x|", 1, 0},
        {"\033[99;99Hx\033[0A", "|||       x|", 7, 3},
        {"\033[2147483647B\033[2147483647Cx", "|||       x|", 7, 3},
        {"abcdef\033[4D\033[K", "ab|", 2, 0},
        {"abcdef\033[4D\033[1K", "   def|", 2, 0},
        {"abcdef\033[4D\033[P", "abdef|", 2, 0},
        {"abc\033[D\033[9Px", "abx|", 3, 0},
        {"abc\r\033[4hX\033[4lY", "XYbc|", 2, 0},
        {"ab\r\ncd\r\nef\033[2;2H\033[J", "ab|c|", 1, 1},
        {"ab\r\ncd\r\nef\033[2;2H\033[1J", "|  |ef|", 1, 1},
        {"a\r\nb\r\nc\r\nd\033[2;3r\033[3;1H\n", "a|c||d|", 0, 2},
        {"a\r\nb\r\nc\r\nd\033[2;3r\033[2;1H\033M", "a||b|d|", 0, 1},
        {"a\r\nb\r\nc\r\nd\033[9;2r\ne", "b|c|d| e|", 2, 3}, // a region that makes no sense is none
        {"a\r\nb\033[2;3rx", "x|b|", 1, 0},
        {"\033[2;3r\033[?6hx\033[9;2Hy\033[?6lz", "z|x| y|", 1, 0}, // with rows counted from the region's top
        {"a\r\nb\r\nc\r\nd\033[2;3r\033[2;4H\033[L", "a||b|d|", 0, 1},
        {"a\r\nb\r\nc\r\nd\033[2;3r\033[2;4H\033[9L", "a|||d|", 0, 1},
        {"a\r\nb\r\nc\r\nd\033[2;3r\033[2;4H\033[M", "a|c||d|", 0, 1},
        {"a\r\nb\r\nc\r\nd\033[2;3r\033[4;2H\033[L\033[M", "a|b|c|d|", 1, 3}, // only within the region
        {"a\r\nb\r\nc\r\nd\033[H\033[2M", "c|d|||", 0, 0},
        {"12345678\033[1;3H\033[2@", "12  3456|", 2, 0},
        {"12345678\033[1;3H\033[99@x", "12x     |", 3, 0},
        {"ab\033[4hc\033[4l", "abc|", 3, 0},
        {"\033[?3;7l123456789\033[?7hab", "1234567a|b|", 1, 1}, // without wrapping
        {"  \033H\r\tx\ty\033[1;9H\033[g\r\t\tz", "  x    z|", 7, 0},
        {"\033[3g\tx", "       x|", 7, 0},
        {"\016q\017q\033(0q\033(Bq", "*q*q|", 4, 0},
        {"\033)0\016\x7F\xE9", "  |", 2, 0},
        {"ab\0337\r\ncd\0338x", "abx|cd|", 3, 0},
        {"main\033[?1047halt\033[?1047l", "main|", 7, 0},
        {"x\033#8\033[2J", "", 1, 0},
        {"x\033c", "", 0, 0},
        {"\033[1;\033[2Jx", "2Jx|", 3, 0}, // an escape amid a sequence keeps what was read
    };
    for (const Case& c : cases) {
        const auto screen = makeScreen(8, 4);
        screen->feed(c.bytes);
        EXPECT_EQ(shown(*screen), c.rows) << c.bytes;
        EXPECT_EQ(screen->getCursorX(), c.x) << c.bytes;
        EXPECT_EQ(screen->getCursorY(), c.y) << c.bytes;
    }
}

// What programs on other machines have sent to such a terminal of 20 columns and 5 rows
TEST(Terminal, ShowsPagersAndEditorsAsTheyMeanIt) {
    const std::pair<const char*, const char*> cases[] = {
        // a pager, two lines down and up again
        {"\033[?1h\033=\rline 1\r\nline 2\r\nline 3\r\nline 4\r\n\033[7mn.txt\033[m\033[K\r\033[Kline 5\r\n:"
         "\033[K\r\033[Kline 6\r\n:\033[K\r\033[K\033[H\033[Lline 2\r\n\033[5;1H\r\033[K:\033[K\r\033[K"
         "\033[H\033[Lline 1\r\n\033[5;1H\r\033[K:\033[K",
         "line 1|line 2|line 3|line 4|:|"},
        // an editor that removes the first of its lines
        {"\033(B\033)0\033[1;5r\033[m\017\033[4l\033[?7h\033[H\033[J\033[0;7m\017   n.txt\033[m\017\r\033[1B"
         "line 1\r\033[1Bline 2\r\033[1Bline 3\r\033[2A\033[1;10H\033[0;7m\017*\033[8C\033[m\017\r\033[1B"
         "\033[M\033[2Bline 4",
         "   n.txt *|line 2|line 3|line 4|"},
        // a shell: two letters typed before others, and two removed
        {"$abcdef\r$\033[4h  \033[4l\b\bxy\033[P\033[P", "$xycdef|"},
    };
    for (auto [bytes, rows] : cases) {
        const auto screen = makeScreen(20, 5);
        screen->feed(bytes);
        EXPECT_EQ(shown(*screen), rows);
    }
}

TEST(Terminal, TellsWhichCellsChanged) {
    const auto screen = makeScreen(20, 5);
    EXPECT_EQ(screen->feed("abc"), Rect(0, 0, 4, 1)); // with the cursor's new cell
    EXPECT_EQ(screen->feed(""), Rect());
    EXPECT_EQ(screen->feed("\033[3;6Hx"), Rect(3, 0, 7, 3));
    EXPECT_EQ(screen->feed("\033[5;1H\n"), Rect(0, 0, 20, 5));
    EXPECT_EQ(screen->feed("\033[2;3r\033[3H\033[L"), Rect(0, 2, 20, 5));
}

TEST(Terminal, StaysAtTheBottomOfAnotherHeightOnceItHasText) {
    const auto screen = makeScreen(20, 40); // it was made with 24 rows
    screen->feed("first");
    EXPECT_EQ(shown(*screen), "first|");
    screen->setRows(42);
    EXPECT_EQ(shown(*screen), "||first|");
    EXPECT_EQ(screen->getCursorY(), 2);
}

TEST(Terminal, LosesTheEmptyRowsBelowTheCursorFirst) {
    const auto screen = makeScreen(20, 8);
    screen->feed("\r\nfirst\r\n> \033[6;1H  \033[3;3H"); // blanks are no text
    screen->setRows(4);
    screen->feed("x");
    EXPECT_EQ(shown(*screen), "|first|> x||");
    screen->setRows(2);
    EXPECT_EQ(shown(*screen), "first|> x|");
    EXPECT_EQ(screen->getHistory(), 1u);
    screen->setRows(8); // what was taken away comes back where it was
    EXPECT_EQ(shown(*screen), "|first|> x|");
    EXPECT_EQ(screen->getCursorY(), 2);
}

TEST(Terminal, KeepsHistoryWithinItsLimit) {
    const auto screen = makeScreen(20, 24);
    for (int i = 0; i < 2000; ++i) screen->feed(("line " + std::to_string(i) + "\r\n").c_str());
    EXPECT_EQ(screen->getHistory(), 976u);
    EXPECT_EQ(shown(*screen).substr(0, 20), "line 1977|line 1978|");

    screen->setRows(30); // lines come back from the history
    EXPECT_EQ(screen->getHistory(), 970u);
    EXPECT_EQ(screen->getCursorY(), 29);
    EXPECT_EQ(shown(*screen).substr(0, 10), "line 1971|");
    screen->setRows(0); // a window can be too low for a single row
    EXPECT_EQ(screen->getRows(), 1);
    screen->feed("x");
    EXPECT_EQ(shown(*screen), "x|");
}

TEST(Terminal, AnswersReports) {
    for (auto [asked, answer] : {std::pair{"\033[c", "\033[?1;2c"},
                                 {"\033Z", "\033[?1;2c"},
                                 {"\033[1c", ""},
                                 {"\033[5n", "\033[0n"},
                                 {"\033[3;10H\033[6n", "\033[3;10R"},
                                 {"\033[3;10H\033[?6n", "\033[?3;10R"},
                                 {"\033[3;9r\033[?6h\033[2;10H\033[6n", "\033[2;10R"}}) {
        const auto screen = makeScreen(80, 24);
        string sent;
        screen->setOutputListener(
            bindFunction([&](IEvent* event) { sent += dynamic_cast<TerminalDataEvent*>(event)->getData(); }));
        screen->feed(asked);
        EXPECT_EQ(sent, answer) << asked + 1;
    }
}

TEST(Terminal, AnswersAllThatOneOutputAsksAtOnce) {
    const auto screen = makeScreen(80, 24);
    std::vector<string> sent;
    screen->setOutputListener(bindFunction(
        [&](IEvent* event) { sent.push_back(dynamic_cast<TerminalDataEvent*>(event)->getData()); }));
    const std::string tooLong = "\033[" + std::string(200, '1');
    screen->feed(("\033Z" + tooLong + "\033[5n" + tooLong + "\r\033[6n").c_str());
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_TRUE(std::string(sent[0]).starts_with("\033[?1;2c\033[0n\033[")) << sent[0];
}

TEST(Terminal, ColoursText) {
    const auto screen = makeScreen(80, 24);
    screen->feed("\033[1;31;44;7ma\033[21;4;27mb\033[39;49mc\033[md");
    const TerminalLine& line = screen->getLine(0);
    EXPECT_EQ(line[0].attributes, (CellAttr{CellAttr::bold, 0, 1, 1, 4}));
    EXPECT_EQ(line[1].attributes, (CellAttr{CellAttr::underline, 1, 0, 1, 4}));
    EXPECT_EQ(line[2].attributes, (CellAttr{CellAttr::normal, 1, 0, 0, 15}));
    EXPECT_EQ(line[3].attributes, CellAttr());
}

// Whatever comes, the cursor stays on the screen and the history within its limit.
TEST(Terminal, TakesAnyBytes) {
    std::mt19937 random(7);
    static const char likely[] = "\033\033\033[[[[;;0123456789?hlmrJKPABCDHMEc#()\n\n\r\b\t\016\017";
    const auto screen = makeScreen(11, 5);
    for (int round = 0; round < 20000; ++round) {
        string bytes;
        for (int i = random() % 40; i > 0; --i)
            bytes += random() % 4 ? likely[random() % (sizeof likely - 1)] : char(random());
        const Rect changed = screen->feed(bytes);
        if (random() % 50 == 0) screen->setRows(int(random() % 12) - 1);
        if (random() % 50 == 0) screen->setColumns(int(random() % 12) - 1);
        ASSERT_TRUE(screen->getCursorX() >= 0 && screen->getCursorX() < screen->getColumns());
        ASSERT_TRUE(screen->getCursorY() >= 0 && screen->getCursorY() < screen->getRows());
        ASSERT_LE(screen->getLineCount(), 1000u);
        ASSERT_GE(changed.left, 0);
    }
}
