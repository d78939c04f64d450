/*
 * Checks how the view breaks, colours, filters and scrolls the entries of a log store. A test
 * fills the store through the fixture, calls show(), and then compares the lines of the view or
 * the pixels on the screen. Changes in the store reach the lines with a refresh 100 ms later.
 * Scrolling back pauses the store, and returning to the end resumes it, with a fetch if something
 * was missed.
 */
#include "menus/system/logview.h"

#include "tests/menus/system/logtest.h"
#include "values/convertors/enums.h"
#include "wtk/edit/icombobox.h"

namespace {

// A topic is an index into this list, so numbers from 5 on have no name here. The null pointer
// ends the list.
const char* topicNames[] = {"", "system", "critical", "error", "info", nullptr};
const char* logNames[] = {"all", "memory", "disk", nullptr};

class LogViewTest : public LogTest {
protected:
    static constexpr int page10 = 10 * LogView::lineHeight + 4; // ten lines within the edge

    // Runs before the members of LogTest are destroyed, so the view goes while its store still
    // exists.
    ~LogViewTest() override { host->destroy(); }

    void show(int width = 600) {
        view = new LogView(store, createEnum(topicNames));
        view->setFilterCombo(combo);
        host->add(view);
        resize(width);
        // The click gives the view the focus that the key strokes need.
        testdesk::click(20, 20);
    }
    void resize(int width) {
        view->setBounds(nullptr, {0, 0, width, page10}, 0);
        testdesk::settle();
    }
    void showEntries(unsigned count) {
        Entries entries;
        // The text of an entry is its id, so top() tells which entry is uppermost.
        for (unsigned id = 1; id <= count; ++id) entries.push_back(entry(id, std::to_string(id).c_str()));
        fill(entries);
        show();
    }
    string top() { return view->getLines().rowAt(view->getTopLine()).entry->message; }

    // Reads one line from the screen, numbered from the top of the view and without the edge of 2
    // pixels. Host and view both start at 0,0, so screen and view coordinates agree.
    static std::vector<std::uint32_t> pixelsOfLine(int line) {
        testdesk::settle();
        const testdesk::Picture screen = testdesk::screen();
        std::vector<std::uint32_t> pixels;
        for (int y = 0; y < LogView::lineHeight; ++y)
            for (int x = 2; x < 580; ++x) pixels.push_back(screen.at(x, 2 + line * LogView::lineHeight + y));
        return pixels;
    }

    const Reference<IWindow> host = new HostWindow({0, 0, 700, 300});
    const Reference<IComboBox> combo = createComboBox(createEnum(logNames), false);
    Reference<LogView> view;
};

TEST_F(LogViewTest, BreaksAtSpacesOrWhereAWordStopsFitting) {
    const Reference<IDC> dc = createScreenDC();
    dc->selectFont(getDefaultGUIFont());
    const struct {
        // The width is given as a text and measured, which keeps the cases independent of the
        // font. "00 00" within "00 0" breaks at the space although one more digit would fit. A
        // width of 0, from the empty text, breaks nothing.
        const char *message, *asWideAs, *lines;
    } cases[] = {{"", "0000", "|"},
                 {"0000", "0000", "0000|"},
                 {"0000000000", "0000", "0000|0000|00|"},
                 {"00 00", "00 0", "00|00|"},
                 {"0000 0000", "0000", "0000|0000|"},
                 {"0000 ", "0000", "0000|"},
                 {" 00000", " 000", " 000|00|"},
                 {"00 00", "", "00 00|"}};
    for (const auto& [message, asWideAs, expected] : cases) {
        std::string lines;
        // Every line is closed by a bar, so an empty message is seen to give one empty line and
        // not none.
        for (auto line : wrapMessage(dc, message, dc->getTextExtent(asWideAs).x)) (lines += line) += '|';
        EXPECT_EQ(lines, expected) << message;
    }
}

TEST_F(LogViewTest, TheFirstAlarmingTopicGivesTheColour) {
    // Topic 5 has no name and is passed over, so critical comes before error and gives blue. Error
    // alone gives red, and the unknown 7 gives neither.
    fill({entry(1, "HHH", {5, 2, 3}), entry(2, "HHH", {3}), entry(3, "HHH", {7})});
    show();
    const auto has = [](int line, int shift) {
        return std::ranges::any_of(pixelsOfLine(line), [=](std::uint32_t pixel) {
            // Looks for a pixel with the wanted channel full and little green. The green test
            // rules out a white background.
            return (pixel >> shift & 0xff) == 0xff && (pixel >> 8 & 0xff) < 0x80;
        });
    };
    constexpr int red = 16, blue = 0;
    EXPECT_TRUE(has(0, blue) && !has(0, red));
    EXPECT_TRUE(has(1, red) && !has(1, blue));
    EXPECT_FALSE(has(2, red) || has(2, blue));
}

TEST_F(LogViewTest, TheTooltipHasAllTopicsThatHaveNames) {
    fill({entry(1, "text", {1, 9, 4})});
    show();
    // Topic 9 has no name and is left out. The tooltip belongs to the topics alone, so other
    // places on the line, and the space beneath it, have none.
    EXPECT_EQ(Reference(view->getTooltipWindow({180, 5}))->getText(), "system info");
    EXPECT_FALSE(view->getTooltipWindow({20, 5}));
    EXPECT_FALSE(view->getTooltipWindow({400, 5}));
    EXPECT_FALSE(view->getTooltipWindow({180, 20}));
}

TEST_F(LogViewTest, ScrollsByKeysAndWheel) {
    showEntries(50);
    // Ten of 50 lines fit, so at the end the top is 41. Keys that would pass either end stop
    // there.
    EXPECT_EQ(top(), "41");
    for (auto [key, shown] : {std::pair{VK_UP, "40"},
                              {VK_PRIOR, "30"},
                              {VK_DOWN, "31"},
                              {VK_HOME, "1"},
                              {VK_UP, "1"},
                              {VK_NEXT, "11"},
                              {VK_END, "41"},
                              {VK_NEXT, "41"}}) {
        testdesk::stroke(key);
        EXPECT_EQ(top(), shown) << key;
    }
    // Half a notch of the wheel moves nothing but is remembered, and the second half completes one
    // line.
    testdesk::turnWheel(60);
    EXPECT_EQ(top(), "41");
    testdesk::turnWheel(60);
    EXPECT_EQ(top(), "40");
}

TEST_F(LogViewTest, AnEntryThatIsPartlyScrolledOutShowsItsRest) {
    string words;
    for (int i = 0; i < 200; ++i) words += " " + std::to_string(i);
    fill({entry(1, words), entry(2, words)});
    show();
    testdesk::stroke(VK_HOME);
    const auto second = pixelsOfLine(1);
    // Both entries wrap over many lines, so one step moves the second line of the first entry to
    // the top.
    testdesk::stroke(VK_DOWN);
    EXPECT_EQ(pixelsOfLine(0), second);
    const auto uncovered = pixelsOfLine(9);
    // A full repaint must give the same pixels as scrolling did, both in the moved line and in the
    // newly uncovered one.
    view->invalidate(false);
    EXPECT_EQ(pixelsOfLine(0), second);
    EXPECT_EQ(pixelsOfLine(9), uncovered);
}

TEST_F(LogViewTest, FollowsABurstWithOneRefresh) {
    showEntries(20);
    const auto before = pixelsOfLine(9);
    // Entries 2 to 19, 21 and 23 remain, 20 in all. The last ten begin with 12.
    notify({entry(21, "21"), gone(20), gone(1), entry(22, "22"), entry(23, "23"), gone(22)});
    testdesk::advance(99);
    view->invalidate(false);
    EXPECT_EQ(pixelsOfLine(9), before) << "it still has the entry that has left the store";
    testdesk::advance(1);
    EXPECT_EQ(view->getLines().size(), 20);
    EXPECT_EQ(top(), "12");
    EXPECT_EQ(view->getLines().rowAt(19).entry->message, "23");
}

TEST_F(LogViewTest, HoldsStillWhileItIsScrolledBack) {
    showEntries(20);
    // The refresh is put off by the scrolling. Entry 22 then arrives during the pause and is
    // missed, which is why the End key leads to a fetch.
    notify({entry(21, "21")}); // its refresh is due while the user reads
    testdesk::stroke(VK_UP);
    notify({entry(22, "22")});
    testdesk::advance(500);
    EXPECT_EQ(top(), "10");
    EXPECT_EQ(router.count(), 0u);

    testdesk::stroke(VK_END);
    // The reply replaces the whole list, so two lines are left and both fit.
    router.reply(takeFetch(), page({entry(21, "21"), entry(22, "22")}));
    testdesk::advance(100);
    EXPECT_EQ(view->getLines().size(), 2);
    EXPECT_EQ(top(), "21");
    testdesk::stroke(VK_UP); // where all fits, nothing is scrolled back
    notify({entry(23, "23")});
    testdesk::advance(100);
    EXPECT_EQ(view->getLines().size(), 3);
}

TEST_F(LogViewTest, ARefreshThatHadToWaitComesAtTheEnd) {
    showEntries(20);
    notify({entry(21, "21")});
    testdesk::stroke(VK_UP);
    testdesk::advance(500);
    // Entry 21 had reached the store before the pause, so nothing was missed: the refresh is made
    // up for without a fetch.
    testdesk::stroke(VK_END);
    testdesk::advance(100);
    EXPECT_EQ(top(), "12");
    EXPECT_EQ(router.count(), 0u);
}

TEST_F(LogViewTest, NoPauseOutlivesAJumpToTheEndOrTheView) {
    showEntries(20);
    host->add(combo);
    // Destroying the view has to be the last deed, as the others need it.
    const std::function<void()> deeds[] = {[&] { resize(500); }, [&] { combo->setValue(1); },
                                           [&] { view->destroy(); }};
    for (const auto& deed : deeds) {
        testdesk::stroke(VK_UP);
        notify({entry(21, "21")});
        ASSERT_EQ(router.count(), 0u);
        deed();
        // A refused fetch leaves the 20 entries in place, so the next round can scroll back and
        // pause again.
        router.refuse(takeFetch(), ERROR_FAILED);
    }
}

TEST_F(LogViewTest, ShowsTheChosenLogAlone) {
    fill({entry(1, "a"), entry(2, "b", {}, "disk"), entry(3, "c", {}, "disk2")});
    host->add(combo);
    show();
    // The name must match in full: "disk" does not take in "disk2".
    combo->setValue(2);
    EXPECT_EQ(top(), "b");
    // The disk log now has b and e. With the choice all, b, c, d and e are shown.
    notify({entry(4, "d"), entry(5, "e", {}, "disk"), gone(1)});
    testdesk::advance(100);
    EXPECT_EQ(view->getLines().size(), 2);
    combo->setValue(0);
    EXPECT_EQ(view->getLines().size(), 4);
}

TEST_F(LogViewTest, TakesAnyBytesAtAnyWidth) {
    string bytes;
    // The cast wraps round, so all 256 byte values occur, zero among them.
    for (int i = 0; i < 30000; ++i) bytes += char(i);
    nv::message late = entry(2, bytes, {0, noID});
    late.setU32(1, noID);
    fill({entry(1, string(300, '\0')), late});
    show();
    // The first widths leave little or no room for a message. The last one is wide again, and the
    // view must still stand at its end.
    for (int width : {0, 10, 240, 260, 600}) resize(width);
    EXPECT_GT(view->getLines().size(), 100);
    EXPECT_EQ(view->getTopLine(), view->getLines().size() - 10);
}

} // namespace
