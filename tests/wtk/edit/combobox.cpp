/*
 * Works a combo box by mouse and keyboard over an enumeration that can change under it. Names is
 * that enumeration: tests alter its list and tell its listeners, and the combo box must follow,
 * whether its list is open or closed. showCombo() builds the box over whatever `names` holds then,
 * so a test that wants other names sets them before. Results are read from getValue(), getText()
 * and the number of change events.
 */
#include "wtk/edit/icombobox.h"

#include "tests/wtk/widgettest.h"
#include "wtk/edit/textedit.h"

namespace {

// Named values that change.
class Names : public IEnum, public IEventSource {
public:
    explicit Names(std::vector<const char*> names) {
        for (unsigned i = 0; i < names.size(); ++i) named.push_back({i + 1, names[i]});
    }

    // Counts how often the whole list is read, which shows whether the combo box reads more than
    // it must.
    void values(vector<unsigned>& out) override {
        ++listings;
        for (const auto& [value, name] : named) out.push_back(value);
    }
    // `out` may be null; then the call only asks whether the value is known.
    bool name(unsigned value, string* out) override {
        for (const auto& [known, knownName] : named) {
            if (known != value) continue;
            if (out) *out = knownName;
            return true;
        }
        return false;
    }
    IEventSource* getEventSource() override { return this; }
    void addListener(EventListener* listener) override { listeners.add(listener); }
    void removeListener(EventListener* listener) override { listeners.remove(listener); }

    // The name goes first and the event follows, so a listener that reads the names at once no
    // longer finds it.
    void remove(unsigned value) {
        std::erase_if(named, [=](const auto& one) { return one.first == value; });
        listeners.tell(createEnumEvent(IEnumEvent::Removed, value));
    }

    std::vector<std::pair<unsigned, const char*>> named; // from 1
    Listeners listeners;
    int listings = 0;
};

class ComboBoxTest : public WidgetTest {
protected:
    Reference<Names> names = new Names({"accept", "drop", "reject", "jump", "return"});
    IComboBox* combo = nullptr;
    Rect place;

    // Starts from value 2, "drop", which has neighbours on both sides. The events of setting it
    // are taken away, so that tests count from zero.
    void showCombo(bool editable = false, int y = 10) {
        combo = createComboBox(names, editable);
        place = {10, y, 160, y + 19};
        show(combo, place);
        combo->addChangeListener(countEvents());
        combo->setValue(2);
        takeEvents();
    }
    // 0 stands for no value, which works because the names are numbered from 1.
    unsigned getValue() {
        unsigned value = 0;
        return combo->getValue(&value) ? value : 0;
    }
    // The middle of a row of the open list, which lies below.
    Point rowPlace(int row) { return {50, place.bottom + 6 + row * 13}; }
    void clickAt(const Point& point) { testdesk::click(point.x, point.y); }
};

TEST_F(ComboBoxTest, AnEntryMayHaveTheNumberOfNoChoice) {
    // 0xFFFFFFFF is an ordinary value here, and mouse, arrow key and letter must all be able to
    // choose it. Each way starts from 2, whose left neighbour is this entry.
    names->named[0] = {0xFFFFFFFF, "none"};
    showCombo();
    const std::function<void()> ways[] = {[&] {
                                              clickAt({150, 20}), clickAt(rowPlace(0));
                                          },
                                          [] { testdesk::stroke(VK_LEFT); }, [] { testdesk::type("n"); }};
    for (const auto& pickIt : ways) {
        combo->setValue(2);
        pickIt();
        EXPECT_EQ(getValue(), 0xFFFFFFFF);
    }
}

TEST_F(ComboBoxTest, TheMousePicksFromTheList) {
    showCombo();
    clickAt({150, 20});
    EXPECT_TRUE(combo->isDroppedDown());
    EXPECT_TRUE(combo->hasFocus());
    testdesk::moveMouse(rowPlace(3).x, rowPlace(3).y);
    EXPECT_EQ(getValue(), 2u); // only looking
    clickAt(rowPlace(3));
    EXPECT_FALSE(combo->isDroppedDown());
    EXPECT_EQ(combo->getText(), "jump");
    EXPECT_EQ(takeEvents(), 1);
}

TEST_F(ComboBoxTest, TheListClosesWithoutAChange) {
    showCombo();
    // A click elsewhere, a click on the box itself, Escape, Enter, disabling the box and losing
    // the focus: none of them may alter the value or tell a change.
    const std::function<void()> ways[] = {[&] {
                                              clickAt({300, 250});
                                          },
                                          [&] {
                                              clickAt({50, 20});
                                          },
                                          [&] { testdesk::stroke(VK_ESCAPE); },
                                          [&] { testdesk::stroke(VK_RETURN); },
                                          [&] {
                                              combo->setEnabled(false);
                                              combo->setEnabled(true);
                                          },
                                          [&] {
                                              show(new TextEdit, {10, 200, 60, 219})->requestFocus();
                                          }};
    for (const auto& close : ways) {
        clickAt({50, 20});
        EXPECT_TRUE(combo->isDroppedDown());
        close();
        EXPECT_FALSE(combo->isDroppedDown());
        EXPECT_EQ(getValue(), 2u);
        EXPECT_EQ(takeEvents(), 0);
        // Time passes so that the next round's click does not come straight after this round's at
        // the same spot.
        testdesk::advance(1000);
    }
    clickAt({50, 20});
    // The box goes while its list is open; the mouse capture must not stay behind, or no other
    // window would get the mouse.
    combo->destroy();
    EXPECT_EQ(GetCapture(), 0u);
}

TEST_F(ComboBoxTest, KeysMoveThroughTheValues) {
    // There have to be more names than a page has rows, or the page keys could not be told from
    // Home and End.
    names = new Names({"n1",  "n2",  "n3",  "n4",  "n5",  "n6",  "n7",  "n8",  "n9",  "n10", "n11", "n12",
                       "n13", "n14", "n15", "n16", "n17", "n18", "n19", "n20", "n21", "n22", "n23", "n24"});
    showCombo();
    combo->requestFocus();
    // A page is 20 rows: from 2 to 22, then held at the last, 24, and back to 4. Down only opens
    // the list and leaves 24 as it is; with the list open, Up changes the value at once.
    for (auto [key, value] : {std::pair{VK_RIGHT, 3u},
                              {VK_LEFT, 2u},
                              {VK_NEXT, 22u},
                              {VK_NEXT, 24u},
                              {VK_RIGHT, 24u},
                              {VK_PRIOR, 4u},
                              {VK_HOME, 1u},
                              {VK_END, 24u},
                              {VK_DOWN, 24u}, // opens the list
                              {VK_UP, 23u}}) {
        testdesk::stroke(key);
        EXPECT_EQ(getValue(), value) << key;
    }
    EXPECT_TRUE(combo->isDroppedDown());
    // Without the fallback the box keeps a value that no name has, such as 77, instead of going to
    // the first.
    combo->setFallbackToFirst(false);
    combo->setValue(77);
    testdesk::stroke(VK_ESCAPE);
    testdesk::stroke(VK_RIGHT); // not from the list, so it starts at the first
    EXPECT_EQ(getValue(), 1u);
}

TEST_F(ComboBoxTest, LettersFindTheNextName) {
    showCombo();
    combo->requestFocus();
    // From "drop", r finds "reject", then "return", and then comes round to "reject". The capital
    // R finds "reject" as well and stays there.
    for (auto [typed, value] : {std::pair{"r", 3u}, {"r", 5u}, {"r", 3u}, {"R", 3u}, {"a", 1u}}) {
        testdesk::type(typed);
        EXPECT_TRUE(combo->isDroppedDown());
        EXPECT_EQ(getValue(), value) << typed;
    }
}

TEST_F(ComboBoxTest, LettersThatFollowQuicklySpellAName) {
    showCombo();
    combo->requestFocus();
    // The letters of one word are taken together: r alone would stop at "reject", while "ret"
    // reaches "return".
    for (auto [typed, value] : {std::pair{"jump", 4u}, {"ret", 5u}, {"rej", 3u}}) {
        testdesk::type(typed);
        EXPECT_EQ(getValue(), value) << typed;
        // After this pause a new word begins; otherwise "ret" would be looked up as a continuation
        // of "jump".
        testdesk::advance(1500);
    }
}

TEST_F(ComboBoxTest, SortsNumbersByTheirValue) {
    names = new Names({"ether10", "wlan1", "ether2"});
    showCombo();
    combo->setSorted(true);
    combo->requestFocus();
    std::vector<unsigned> seen;
    for (int key : {VK_HOME, VK_RIGHT, VK_RIGHT}) {
        testdesk::stroke(key);
        seen.push_back(getValue());
    }
    // The order is ether2, ether10, wlan1. Compared letter by letter, ether10 would come before
    // ether2.
    EXPECT_EQ(seen, (std::vector{3u, 1u, 2u}));
}

TEST_F(ComboBoxTest, FollowsItsEnumeration) {
    showCombo();
    combo->setFallbackToFirst(false);
    names->remove(2);
    // The value 2 is kept although its name is gone, so the box has no name to show for it.
    EXPECT_EQ(combo->getText(), "unknown");
    combo->setFallbackToFirst(true);
    names->remove(4);
    // With the fallback on, a value without a name gives way to the first one.
    EXPECT_EQ(combo->getText(), "accept");

    // The names left are accept, reject and return. When reject goes while the list is open,
    // return moves up into row 1, and the click must find it there.
    combo->setValue(3);
    clickAt({50, 20});
    names->remove(3); // its neighbour takes its place in the list
    clickAt(rowPlace(1));
    EXPECT_EQ(combo->getText(), "return");

    // This is the name now shown. The event that follows names no single value, so the box has to
    // look up its text and its width again by itself.
    names->named[1].second = "a much longer name than there was";
    names->listeners.tell(createEnumEvent(IEnumEvent::Settled, 0xFFFFFFFF));
    EXPECT_EQ(combo->getText(), names->named[1].second);
    EXPECT_GT(combo->computeSize(0, 0).x, 180);
    combo->setEnum(nullptr);
    // The box must take its listener away, since the enumeration can live on after it.
    EXPECT_TRUE(names->listeners.empty());
}

TEST_F(ComboBoxTest, TypedTextIsAValueWhenItIsAName) {
    showCombo(true);
    combo->getTextEdit()->requestFocus();
    // The start of a name is not yet a value: getValue() fails until the fourth letter completes
    // "jump".
    testdesk::type("jum");
    EXPECT_EQ(getValue(), 0u);
    testdesk::type("p");
    EXPECT_EQ(getValue(), 4u);
    testdesk::stroke(VK_LEFT); // the caret
    EXPECT_EQ(combo->getText(), "jump");
    // The first Down only opens the list, the second moves on from "jump" to "return".
    testdesk::stroke(VK_DOWN);
    EXPECT_TRUE(combo->isDroppedDown());
    testdesk::stroke(VK_DOWN);
    EXPECT_EQ(combo->getText(), "return");
    testdesk::type("x"); // in place of the whole name
    EXPECT_EQ(combo->getText(), "x");
    // A change in the enumeration must not overwrite what the user is typing.
    names->remove(4);
    EXPECT_EQ(combo->getText(), "x");
}

TEST_F(ComboBoxTest, TheTypedTextKeepsItsKeysAlsoWithCtrl) {
    showCombo(true);
    combo->getTextEdit()->requestFocus();
    testdesk::type("my list");
    for (int key : {VK_LEFT, VK_RIGHT, VK_HOME, VK_END}) {
        testdesk::stroke(key, false, true);
        EXPECT_EQ(combo->getText(), "my list") << key;
    }
    // The count includes the typing before: a text that is no name tells no change of value.
    EXPECT_EQ(takeEvents(), 0);
}

TEST_F(ComboBoxTest, TheFrameOfTheListCoversNoLetter) {
    // The last two rows have the same name, so they must look the same pixel by pixel. The last
    // one borders on the frame, and any letter that the frame covered would make a difference.
    names = new Names({"all", "guests", "guests"});
    showCombo();
    // Puts the choice on the first row, so that neither of the compared rows is highlighted.
    combo->setValue(1);
    clickAt({50, 20});
    const testdesk::Picture shown = testdesk::screen();
    const int top = place.bottom - 1, height = 13;
    for (int y = 0; y < height; ++y)
        for (int x = 12; x < 60; ++x)
            ASSERT_EQ(shown.at(x, top + 2 * height + y), shown.at(x, top + height + y)) << x << ',' << y;
}

TEST_F(ComboBoxTest, ALongListScrolls) {
    std::vector<std::string> texts;
    for (int i = 1; i <= 60; ++i) texts.push_back("name" + std::to_string(i));
    // The pointers are taken once `texts` is complete, since its growth would move the strings.
    // `texts` must also live as long as the names are read.
    std::vector<const char*> pointers;
    for (const auto& text : texts) pointers.push_back(text.c_str());
    names = new Names(pointers);
    showCombo();
    combo->setValue(40);
    clickAt({50, 20});
    // Twenty rows are in sight, so 40 is the lowest of 21 to 40 and lies in row 19.
    clickAt(rowPlace(19)); // the value was scrolled into sight
    EXPECT_EQ(getValue(), 40u);

    combo->setValue(1);
    clickAt({50, 20});
    testdesk::moveMouse(50, rowPlace(0).y);
    // One notch of 120 scrolls one row. Twice one and a half notches make three rows, from 1 to 4;
    // if the halves were dropped it would be only two.
    testdesk::turnWheel(-180);
    testdesk::turnWheel(-180);
    clickAt(rowPlace(0));
    EXPECT_EQ(getValue(), 4u);

    clickAt({50, 20});
    testdesk::moveMouse(50, rowPlace(0).y);
    // Far more than there is to scroll, so the list stops with 41 to 60 in sight.
    testdesk::turnWheel(-120 * 60);
    // With 25 names left the last full page is 6 to 25, so the list has to scroll back and row 0
    // is 6.
    names->named.resize(25); // so the first row that was to be seen is gone
    combo->reload();
    clickAt(rowPlace(0));
    EXPECT_EQ(getValue(), 6u);
}

TEST_F(ComboBoxTest, AnOpenListGrowsWhileNamesArrive) {
    // The list is opened while it has no names at all, so it has to grow to five rows when they
    // come.
    const auto arriving = std::exchange(names->named, {});
    showCombo();
    clickAt({50, 20});
    names->named = arriving;
    combo->reload();
    clickAt(rowPlace(4));
    EXPECT_EQ(combo->getText(), "return");
}

// A burst's events may all say that they are the last, or none of them: a filter can have dropped that one.
TEST_F(ComboBoxTest, AnOpenListReadsItsNamesOnceForABurstOfChanges) {
    showCombo();
    for (bool more : {false, true}) {
        clickAt({50, 20});
        // Set to zero after the list was opened, so that only the readings caused by the burst
        // count.
        names->listings = 0;
        const unsigned added = names->named.size() + 1;
        names->named.push_back({added, "new"});
        // Six events in the first round and seven in the second, one for each value, all told
        // before the messages are handled. The box may thus put its reading off and do it once for
        // all of them, whatever `more` says.
        for (unsigned value = 1; value <= added; ++value)
            names->listeners.tell(createEnumEvent(IEnumEvent::Changed, value, more));
        testdesk::settle();
        EXPECT_EQ(names->listings, 1);
        // The new name must be in the list after that one reading: value 6 in row 5, then 7 in row
        // 6.
        clickAt(rowPlace(added - 1));
        EXPECT_EQ(getValue(), added);
    }
}

TEST_F(ComboBoxTest, AnOpenListReadsItsNamesOnlyWhenOneHasChanged) {
    showCombo();
    clickAt({50, 20});
    names->listings = 0;
    // Settles after each event, so that several cannot share one reading and hide it from the
    // count.
    const auto tellChange = [&](unsigned value) {
        names->listeners.tell(createEnumEvent(IEnumEvent::Changed, value));
        testdesk::settle();
    };
    // The events claim a change but the names are as before, so the list needs no reading.
    for (unsigned value = 1; value <= 5; ++value) tellChange(value);
    EXPECT_EQ(names->listings, 0);
    names->named[3].second = "jump far";
    tellChange(4);
    EXPECT_EQ(names->listings, 1);
    // The same event again: the new name is already known by now.
    tellChange(4);
    EXPECT_EQ(names->listings, 1);
}

TEST_F(ComboBoxTest, TheListStaysOnTheScreen) {
    host->setBounds(nullptr, {0, 0, 1024, 768}, 0);
    combo = createComboBox(names, false);
    show(combo, {900, 10, 1020, 29});
    clickAt({950, 20});
    IWindow* list = IWindow::findWindowAt({950, 50});
    // The window just below the box must be the list; if it were the host, the list would not be
    // open there.
    ASSERT_NE(list, host.get());
    EXPECT_EQ(list->getBounds().right, 1024);
}

TEST_F(ComboBoxTest, TheListOpensWhereThereIsRoom) {
    host->setBounds(nullptr, {0, 0, 1024, 768}, 0);
    // The box ends at 759, and the 9 pixels below it cannot hold five rows of 13, so the list goes
    // above.
    showCombo(false, 740);
    clickAt({50, 750});
    clickAt({50, 740 - 6}); // the last row, above the box
    EXPECT_EQ(getValue(), 5u);
}

} // namespace
