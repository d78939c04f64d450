/*
 * Feeds bytes and input to a terminal view in a real window and judges it from outside: by the
 * pixels it paints, the bytes it sends and the text it copies. Fed text changes the screen, while
 * strokes, typing and pastes end in a listener that gathers the bytes in one string. What the view
 * shows or has selected is read through its context menu and the clipboard, so most checks of text
 * overwrite the clipboard. Cells are counted from 0, column first, whereas the escape sequences
 * count from 1, row first.
 */
#include "ui/terminal/view.h"

#include <cmath>

#include "tests/print.h"
#include "tests/wtk/widgettest.h"
#include "wtk/edit/itextedit.h"
#include "wtk/exchange/clipboardtext.h"

namespace {

constexpr std::uint32_t white = 0xFFFFFF, black = 0, cursor = 0xFF82C6;

class TerminalViewTest : public WidgetTest {
protected:
    TerminalViewTest() {
        view->setOutputListener(bindFunction(
            [this](IEvent* event) { sent += dynamic_cast<TerminalDataEvent*>(event)->getData(); }));
        show(view.get(), {0, 0, 400, 300});
        const int columns = view->getColumns(), rows = view->getRows();
        // The cell size is worked out from the counts, so the view must be shown first. The pixel
        // helpers multiply by it, and a wrong size would make them look into neighbouring cells.
        cell = {(400 - 17) / columns, 300 / rows};
        view->requestFocus();
    }

    // Empties the string as well, so that the next check sees just the bytes sent since this one.
    string takeSent() { return std::exchange(sent, {}); }
    // Feeds the lines from "from" up to but without "to". The last line end leaves the cursor on
    // an empty row below them, which counts when the top line is worked out.
    void feedLines(int from, int to) {
        for (int i = from; i < to; ++i) view->feed(("line " + std::to_string(i) + "\r\n").c_str());
    }
    // The background of a cell: its corner, where no letter reaches.
    std::uint32_t background(int column, int row) { return pixel(column * cell.x, row * cell.y); }
    // Whether a colour shows in a cell.
    bool shows(int column, int row, std::uint32_t color) {
        const Point corner(column * cell.x, row * cell.y);
        return countPixels(Rect(corner, cell), color) > 0;
    }
    // Presses and releases one pixel inside the cells' left edges, so the selection runs from
    // before the first cell to before the last: columns 1 to 4 take in 1, 2 and 3.
    void drag(const Point& fromCell, const Point& toCell) {
        testdesk::moveMouse(fromCell.x * cell.x + 1, fromCell.y * cell.y + 1);
        testdesk::press();
        testdesk::moveMouse(toCell.x * cell.x + 1, toCell.y * cell.y + 1);
        testdesk::release();
    }
    // The choice is set up before the click because the click is what opens the menu. The result
    // is whatever the clipboard then holds, so an item that copies nothing gives back the older
    // text.
    string choose(int menuItem) {
        testdesk::whenMenuOpens([=] { testdesk::chooseMenuItem(menuItem); });
        testdesk::click(1, 1, MK_RBUTTON);
        string text;
        pasteText(view, text);
        return text;
    }
    string firstShown() { // by copying the screen
        const string text = choose(2);
        return text.substr(0, text.find('\r'));
    }

    // Whether all that had to be painted was.
    bool isFresh() {
        // Compares the picture that piecemeal painting has left with one painted anew as a whole.
        // A part that the view forgot to invalidate makes the two differ.
        testdesk::settle();
        const testdesk::Picture shown = testdesk::screen();
        view->invalidate(false);
        testdesk::settle();
        return shown.pixels == testdesk::screen().pixels;
    }

    const Reference<TerminalView> view = createTerminalView();
    string sent;
    Point cell;
};

TEST_F(TerminalViewTest, PaintsColours) {
    struct Case {
        const char* bytes;
        std::uint32_t letter, background;
    };
    const Case cases[] = {
        {"X", black, white},
        {"\033[31;44mX", 0x9B0000, 0x00009B},
        {"\033[21;31mX", 0xFF5555, white},
        {"\033[1;31mX", 0x9B0000, white},       // in the bold font
        {"\033[1;31;44mX", 0xFF5555, 0x00009B}, // which is hard to read on a colour
        {"\033[7mX", white, black},
        {"\033[7;31;42mX", 0x009B00, 0x9B0000},
    };
    for (const Case& c : cases) {
        // The reset takes away the colours of the case before, and the line end moves the cursor
        // off the first row, where its own colour would hide the background.
        view->feed((string("\033c") + c.bytes + "\r\n").c_str());
        EXPECT_EQ(background(0, 0), c.background) << c.bytes + 1;
        EXPECT_TRUE(shows(0, 0, c.letter)) << c.bytes + 1;
    }
    // An underlined space has no letter, so the black pixels in the cell's lowest row can come
    // from the line alone. The carriage return puts the cursor back on it.
    view->feed("\033c\033[4m \r");
    EXPECT_EQ(countPixels({0, cell.y - 1, cell.x, cell.y}, black), cell.x); // the underline
    EXPECT_EQ(background(0, 0), cursor);
    EXPECT_EQ(background(1, 0), white);
}

TEST_F(TerminalViewTest, RepaintsWhatChanged) {
    // The cursor ends on the b, at column 1 of row 0. Moving it to column 3 of row 2 must repaint
    // both the cell it leaves and the one it enters.
    view->feed("ab\033[3;3Hcd\033[1;2H");
    testdesk::settle();
    view->feed("\033[3;4H");
    EXPECT_EQ(background(1, 0), white);
    EXPECT_EQ(background(3, 2), cursor);
}

TEST_F(TerminalViewTest, FollowsOutputUntilTheUserLooksBack) {
    const int rows = view->getRows();
    feedLines(0, rows + 9); // and an empty last row
    EXPECT_EQ(firstShown(), "line 10");
    testdesk::stroke(VK_PRIOR, true);
    EXPECT_EQ(firstShown(), "line 0");
    testdesk::stroke(VK_DOWN, true);
    EXPECT_EQ(firstShown(), "line 1");
    EXPECT_EQ(background(0, rows - 1), white); // the cursor is out of sight
    feedLines(rows + 9, rows + 20);
    EXPECT_EQ(firstShown(), "line 1");
    feedLines(rows + 20, 1100);
    testdesk::type("x");
    EXPECT_EQ(firstShown(), ("line " + std::to_string(1101 - rows)).c_str());

    testdesk::turnWheel(40); // three of these are one line
    testdesk::turnWheel(40);
    EXPECT_EQ(firstShown(), ("line " + std::to_string(1101 - rows)).c_str());
    testdesk::turnWheel(40);
    EXPECT_EQ(firstShown(), ("line " + std::to_string(1100 - rows)).c_str());
    // One line up from the end, the view still jumps to the new end, 1102 - rows, instead of
    // staying at 1100 - rows as it would after the keys.
    feedLines(1100, 1101); // the wheel doesn't pause
    EXPECT_EQ(firstShown(), ("line " + std::to_string(1102 - rows)).c_str());
}

TEST_F(TerminalViewTest, KeepsOldLinesInPlaceWhileOthersGo) {
    feedLines(0, 1100);
    for (int i = 0; i < 5; ++i) testdesk::stroke(VK_PRIOR, true);
    drag({0, 0}, {4, 0});
    const string reading = firstShown();
    // A hundred more lines push as many old ones out of the full history. The view and the
    // selection must move with their text, not keep their row numbers.
    feedLines(1100, 1200);
    EXPECT_EQ(firstShown(), reading);
    EXPECT_EQ(choose(1), "line");
    EXPECT_EQ(background(0, 0), black);
}

TEST_F(TerminalViewTest, ShowsTheHistoryAsItIsWhileLinesGo) {
    feedLines(0, 1100);
    // At the very top, the lines shown are the first to be dropped, so output changes the picture
    // even though the view doesn't follow it.
    testdesk::stroke(VK_HOME, true);
    for (const char* bytes : {"\r\nmore\r\n", "\033[?1047h\033[Hother", "\033[?1047l", "\033c"}) {
        view->feed(bytes);
        EXPECT_TRUE(isFresh()) << bytes + 2;
    }
}

TEST_F(TerminalViewTest, ShowsWhereTheSelectionEndsWhenItsTextMoves) {
    feedLines(0, 1100);
    // The view is at its end here, so the line feed scrolls the selected rows up, and the partly
    // selected first and last rows must be painted in their new places.
    drag({2, 5}, {3, 8});
    view->feed("\r\n");
    EXPECT_TRUE(isFresh());
}

TEST_F(TerminalViewTest, KeepsTheSelectionOnItsTextInAnotherSize) {
    view->feed("first\r\nsecond");
    for (int height : {300, 400, 200}) {
        view->setBounds(nullptr, {0, 0, 400, height}, 0);
        // The selection is made once, in the first size, and has to outlast the two changes of
        // height. Other text goes to the clipboard after each copy, or an old "sec" would pass for
        // a new one.
        if (height == 300) drag({0, 1}, {3, 1});
        EXPECT_EQ(choose(1), "sec") << height;
        copyText(view, "other");
    }
}

TEST_F(TerminalViewTest, CopiesTheSelection) {
    view->feed("first\r\nsecond\r\n\033(0lqk\033(B");
    struct Case {
        Point from, to;
        const char* text;
    };
    // The direction of the drag doesn't matter. Ending behind a line's text takes its line end
    // along, but starting there doesn't: from column 9 of "first" to column 2 of "second" is just
    // "se".
    const Case cases[] = {
        {{1, 0}, {4, 0}, "irs"},       {{4, 0}, {1, 0}, "irs"},
        {{3, 0}, {3, 1}, "st\r\nsec"}, {{3, 1}, {3, 0}, "st\r\nsec"},
        {{1, 1}, {9, 1}, "econd\r\n"}, // beyond the end of the line
        {{9, 0}, {2, 1}, "se"},        {{0, 2}, {3, 2}, "+-+"},
        {{2, 0}, {2, 0}, "+-+"}, // nothing: the clipboard stays
    };
    for (const Case& c : cases) {
        drag(c.from, c.to);
        EXPECT_EQ(choose(1), c.text);
    }
    drag({1, 0}, {3, 1});
    // The blank column 30 is painted as selected because the end of its line is; column 3 of the
    // last row is where the selection stops.
    for (auto [column, row, selected] :
         {std::tuple{0, 0, false}, {1, 0, true}, {30, 0, true}, {2, 1, true}, {3, 1, false}})
        EXPECT_EQ(background(column, row), selected ? black : white) << column << ' ' << row;

    string all = "first\r\nsecond\r\n+-+\r\n";
    // Rows that were never written to are copied as empty lines, down to the bottom of the screen.
    for (int row = 3; row < view->getRows(); ++row) all += "\r\n";
    EXPECT_EQ(choose(3), all);
}

TEST_F(TerminalViewTest, CopiesAWrappedLineAsOne) {
    const string full(view->getColumns(), 'a');
    const string lastColumn = "\033[1;" + string(std::to_string(view->getColumns()).c_str()) + "H";
    // Filling a row doesn't wrap yet; the next letter does. So a carriage return behind a full row
    // still goes to the start of that row, and the x replaces its first letter.
    const std::pair<string, string> cases[] = {
        {full + "bc\r\nd", full + "bc\r\nd"},
        {full + full + "bc", full + full + "bc"},
        {full + "\r\nbc", full + "\r\nbc"},
        {full + "\rx\r\nbc", "x" + full.substr(1) + "\r\nbc"},
        // The beginning may be written anew, as shells do, and the rest, as pagers do.
        {full + "bc\033[Hx", "x" + full.substr(1) + "bc"},
        {full + "bc\r\033[Kde", full + "de"},
        // Another end, or another line behind it, is none of it.
        {full + "bc" + lastColumn + "x", full.substr(1) + "x\r\nbc"},
        {full + "bc" + lastColumn + "\033[K", full.substr(1) + "\r\nbc"},
        {full + "bc\033[H\033[P", full.substr(1) + "\r\nbc"},
        {full + "bc\r\033[Jde", full + "\r\nde"},
        {full + "bc\r\033[K\033[?1l$ de", full + "\r\n$ de"}, // behind a pager
        {full + " \r\033[?2004lde", full + "\r\nde"},         // behind a command as wide as the window
        {full + "bc\r\033[?2004l", full + "bc"},
        {full + "bc\033[L", full + "\r\n\r\nbc"},
        {full + "bc\r\nde\033[2H\033[M", full + "\r\nde"},
        {full + full + "bc\033[2;3r\033[3H\n", full + "\r\nbc"},
    };
    for (const auto& [bytes, copied] : cases) {
        // The scroll region is reset too, since a case may set one. The empty rows below the text
        // would be copied as line ends, which are cut off before comparing.
        view->feed("\033c\r\033[r" + bytes);
        const string all = choose(3);
        EXPECT_EQ(all.substr(0, all.find_last_not_of("\r\n") + 1), copied) << bytes.substr(full.size());
    }

    view->feed("\033c\r\033[r" + full + "bcd");
    drag({3, 0}, {2, 1});
    EXPECT_EQ(choose(1), full.substr(3) + "bc");
    // The end of a wrapped row is no line end, so dragging past it adds none.
    drag({3, 0}, {view->getColumns(), 0});
    EXPECT_EQ(choose(1), full.substr(3));
}

TEST_F(TerminalViewTest, CopiesAWrappedLineAsOneAlsoLater) {
    const string full(view->getColumns(), 'a');
    const int rows = view->getRows();
    view->feed("x\r\n" + full + "bc\r\n");
    // The x, the two halves, rows - 2 lines and the empty row are rows + 2, so the x and the first
    // half have scrolled off. The join must hold between history and screen.
    feedLines(0, rows - 2); // only the second half is still on the screen
    EXPECT_EQ(choose(3).find("x\r\n" + full + "bc\r\nline 0\r\n"), 0u);
    for (int width : {300, 500, 400}) {
        view->setBounds(nullptr, {0, 0, width, 500}, 0);
        EXPECT_NE(choose(3).find("aabc\r\nline 0\r\n"), string::npos) << width;
    }
    view->setBounds(nullptr, {0, 0, 400, 300}, 0);
    view->feed("\033[H\033[J" + full + "bc\r\n");
    // The two halves, 998 lines and the empty row are 1001, one more than is kept. The second half
    // then begins the copy by itself.
    feedLines(0, 998); // the first half has left the history
    EXPECT_EQ(choose(3).find("bc\r\nline 0\r\n"), 0u);
}

TEST_F(TerminalViewTest, SendsKeys) {
    const std::tuple<int, bool, const char*> cases[] = {
        {VK_UP, false, "\033[A"},      {VK_LEFT, false, "\033[D"}, {VK_HOME, false, "\033[1~"},
        {VK_DELETE, false, "\033[3~"}, {VK_F1, false, "\033OP"},   {VK_F4, false, "\033OS"},
        {VK_F6, false, "\033[17~"},    {VK_F10, false, "\033Ox"},  {VK_INSERT, false, ""},
        {VK_RIGHT, true, "\033[C"}, // Shift has a meaning for some keys only
    };
    for (auto [key, shift, bytes] : cases) {
        testdesk::stroke(key, shift);
        EXPECT_EQ(takeSent(), bytes) << key;
    }
    testdesk::type("a\r\t\033\003");
    EXPECT_EQ(takeSent(), "a\r\t\033\003");
    // Application mode for the cursor keys: from here on they begin with O instead of a bracket.
    view->feed("\033[?1h");
    testdesk::stroke(VK_UP);
    EXPECT_EQ(takeSent(), "\033OA");

    copyText(view, "pasted");
    testdesk::stroke(VK_INSERT, true);
    EXPECT_EQ(takeSent(), "pasted");
    choose(5);
    EXPECT_EQ(takeSent(), "pasted");
}

TEST_F(TerminalViewTest, PastesEachLineEndAsOneEnter) {
    // A carriage return with its line feed counts once, and either of them alone counts too.
    // Behind "three" that makes three: \r, \r\n and \n.
    copyText(view, "one\r\ntwo\nthree\r\r\n\n");
    choose(5);
    EXPECT_EQ(takeSent(), "one\rtwo\rthree\r\r\r");
}

TEST_F(TerminalViewTest, MayBeClosedByTheFieldThatAClickOnItLeaves) {
    ITextEdit* field = show(createTextEdit(false, false), {0, 280, 100, 300});
    field->requestFocus();
    // The click takes the focus from the field, so the view is destroyed while it is still
    // handling that click. It must not go on to capture the mouse.
    field->addFocusLostListener(bindFunction([view = view](IEvent*) { view->destroy(); }));
    testdesk::click(10, 10);
    EXPECT_FALSE(view->isRealized());
    EXPECT_FALSE(GetCapture());
}

TEST_F(TerminalViewTest, HasAtLeastOneCell) {
    int told = 0;
    view->setSizeListener(bindFunction([&](IEvent*) { ++told; }));
    // Too low for one row, the view still claims one cell, so that output has somewhere to go.
    // Both counts change, but the listener is told once.
    view->setBounds(nullptr, {0, 0, 30, 3}, 0);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(view->getRows(), 1);
    EXPECT_EQ(view->getColumns(), 1);
    view->feed("any\r\ntext");
    testdesk::settle();
    const Point usual = view->computeSize(-1, -1);
    view->setBounds(nullptr, {{0, 0}, usual}, 0);
    EXPECT_GE(view->getColumns(), 80);
    EXPECT_EQ(view->getRows(), 24);
}

} // namespace
