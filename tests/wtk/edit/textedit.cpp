#include "wtk/edit/textedit.h"

#include "platform/exchange.h"
#include "tests/wtk/widgettest.h"
#include "wtk/exchange/clipboardtext.h"
#include "wtk/widget/widgets.h"
#include "wtk/window/events.h"

namespace {

class TextEditTest : public WidgetTest {
protected:
    TextEdit* const edit = show(new TextEdit, {10, 10, 210, 29});

    void setState(const string& text, unsigned anchor, unsigned end) {
        edit->setText(text);
        edit->requestFocus();
        edit->setSelection(anchor, end);
    }
    TextSelection getSelection() {
        TextSelection selection;
        edit->getSelection(&selection.anchor, &selection.end);
        return selection;
    }
    // Behind the first n characters, in a field that isn't scrolled.
    Point placeOf(unsigned n) {
        return {13 + widgets::measureText(edit, edit->getText().substr(0, n)).x, 20};
    }
    void click(const Point& point) {
        testdesk::advance(1000); // no double click
        testdesk::click(point.x, point.y);
    }
};

TEST_F(TextEditTest, KeysMoveTheCaretAndSelect) {
    const struct {
        TextSelection from;
        int key;
        bool shift;
        TextSelection to;
    } cases[] = {
        {{3, 3}, VK_END, true, {3, 8}},    {{3, 3}, VK_HOME, true, {3, 0}},
        {{3, 3}, VK_LEFT, false, {2, 2}},  {{3, 5}, VK_LEFT, true, {3, 4}},
        {{3, 5}, VK_RIGHT, false, {6, 6}}, {{0, 8}, VK_RIGHT, false, {8, 8}},
        {{8, 0}, VK_LEFT, false, {0, 0}},  {{0, 8}, VK_RIGHT, true, {0, 8}},
        {{0, 8}, VK_END, false, {8, 8}},
    };
    for (const auto& [from, key, shift, to] : cases) {
        setState("10.0.0.1", from.anchor, from.end);
        testdesk::stroke(key, shift);
        EXPECT_EQ(getSelection(), to) << key;
    }
}

TEST_F(TextEditTest, KeysChangeTheText) {
    edit->addChangeListener(countEvents());
    const struct {
        TextSelection selected;
        int key;
        const char* text;
        unsigned caret;
        int changes;
    } cases[] = {
        {{3, 3}, VK_BACK, "abdef", 2, 1},   {{0, 0}, VK_BACK, "abcdef", 0, 0},
        {{3, 3}, VK_DELETE, "abcef", 3, 1}, {{6, 6}, VK_DELETE, "abcdef", 6, 0},
        {{4, 1}, VK_BACK, "aef", 1, 1},     {{1, 4}, VK_DELETE, "aef", 1, 1},
        {{1, 4}, 'X', "axef", 2, 1},        {{6, 6}, VK_RETURN, "abcdef", 6, 0},
    };
    for (const auto& [selected, key, text, caret, changes] : cases) {
        setState("abcdef", selected.anchor, selected.end);
        testdesk::stroke(key);
        EXPECT_EQ(edit->getText(), text) << key;
        EXPECT_EQ(getSelection(), (TextSelection{caret, caret})) << key;
        EXPECT_EQ(takeEvents(), changes) << key;
        edit->setEditable(false);
        setState("abcdef", selected.anchor, selected.end);
        testdesk::stroke(key);
        EXPECT_EQ(edit->getText(), "abcdef") << key;
        edit->setEditable(true);
        takeEvents();
    }
}

TEST_F(TextEditTest, CtrlBackspaceDeletesTheWordBeforeTheCaret) {
    edit->addChangeListener(countEvents());
    const struct {
        TextSelection selected;
        const char* text;
        unsigned caret;
        int changes;
    } cases[] = {
        {{16, 16}, "office le ", 10, 1},    {{10, 10}, "office router", 7, 1},
        {{8, 8}, "office e router", 7, 1},  {{7, 7}, "le router", 0, 1},
        {{0, 0}, "office le router", 0, 0}, {{1, 4}, "oce le router", 1, 1},
    };
    for (const auto& [selected, text, caret, changes] : cases) {
        setState("office le router", selected.anchor, selected.end);
        testdesk::stroke(VK_BACK, false, true);
        EXPECT_EQ(edit->getText(), text) << selected.end;
        EXPECT_EQ(getSelection(), (TextSelection{caret, caret})) << selected.end;
        EXPECT_EQ(takeEvents(), changes) << selected.end;
    }
    edit->setPasswordChar('*'); // nobody sees where a word begins
    setState("two words", 8, 8);
    testdesk::stroke(VK_BACK, false, true);
    EXPECT_EQ(edit->getText(), "s");
}

TEST_F(TextEditTest, TakesNoKeysOnceItIsDisabled) {
    setState("a", 1, 1);
    edit->setEnabled(false);
    testdesk::type("b");
    EXPECT_EQ(edit->getText(), "a");
}

TEST_F(TextEditTest, TypingEndsAt4096Characters) {
    setState(string(4095, 'a'), 0, 0);
    testdesk::type("bc");
    EXPECT_EQ(edit->getText().size(), 4096u);
    EXPECT_EQ(edit->getText()[0], 'b');
}

TEST_F(TextEditTest, CopiesCutsAndPastes) {
    const auto control = [](int key) { testdesk::stroke(key, false, true); };
    copyText(host, "old");
    setState("Administrator", 5, 5);
    control('C');
    control('X');
    EXPECT_EQ(getCopied(), "old"); // nothing was selected
    setState("Administrator", 9, 5);
    control('C');
    EXPECT_EQ(getCopied(), "istr");
    control('X');
    EXPECT_EQ(edit->getText(), "Adminator");
    control('V');
    EXPECT_EQ(edit->getText(), "Administrator");
    EXPECT_EQ(getSelection(), (TextSelection{9, 9}));

    edit->setPasswordChar('*');
    setState("secret", 0, 6);
    control('C');
    EXPECT_EQ(getCopied(), "istr");
    control('X');
    EXPECT_EQ(edit->getText(), "");
}

TEST_F(TextEditTest, PastesTheFirstLineOfAnything) {
    for (auto [copied, text] :
         {std::pair{"b\xFCro\r\nroof", "<b\xFCro>"}, {"\ttabbed", "<selected>"}, {"plain", "<plain>"}}) {
        copyText(host, copied);
        setState("<selected>", 1, 9);
        edit->paste();
        EXPECT_EQ(edit->getText(), text);
    }
    OpenClipboard(host->getHandle());
    EmptyClipboard();
    CloseClipboard();
    setState("<selected>", 1, 9);
    edit->paste();
    EXPECT_EQ(edit->getText(), "<selected>");
    EXPECT_EQ(getSelection(), (TextSelection{1, 9}));
}

TEST_F(TextEditTest, TheMouseSetsTheCaretAndSelects) {
    edit->setText("Administrator");
    for (unsigned position : {0u, 3u, 13u}) {
        click(placeOf(position));
        EXPECT_EQ(getSelection(), (TextSelection{position, position}));
    }
    click({200, 20});
    EXPECT_EQ(getSelection().end, 13u);
    EXPECT_TRUE(edit->hasFocus());

    testdesk::moveMouse(placeOf(9).x, 20);
    testdesk::advance(1000);
    testdesk::press();
    testdesk::moveMouse(placeOf(5).x, 20);
    testdesk::release();
    testdesk::moveMouse(100, 20);
    EXPECT_EQ(getSelection(), (TextSelection{9, 5}));
    testdesk::doubleClick(50, 20);
    EXPECT_EQ(getSelection(), (TextSelection{0, 13}));
}

TEST_F(TextEditTest, WhatWasAllSelectedStaysSoWithALongerText) {
    setState("0.0.0.0", 0, 7);
    edit->setText("192.0.2.25");
    EXPECT_EQ(getSelection(), (TextSelection{0, 10}));
    setState("", 0, 0);
    edit->setText("Demo");
    EXPECT_EQ(getSelection(), (TextSelection{0, 4}));
    setState("0.0.0.0", 0, 3);
    edit->setText("192.0.2.25");
    EXPECT_EQ(getSelection(), (TextSelection{0, 3}));
}

TEST_F(TextEditTest, TheKeyboardsFocusSelectsEverything) {
    edit->addFocusListener(countEvents());
    edit->addFocusLostListener(countEvents());
    edit->setText("10.0.0.1");
    edit->requestFocus();
    EXPECT_EQ(getSelection(), (TextSelection{0, 8}));
    EXPECT_GT(countPixels(edit->getBounds(), 0x0A246A), 100);
    show(new TextEdit, {10, 50, 210, 69})->requestFocus();
    EXPECT_EQ(countPixels(edit->getBounds(), 0x0A246A), 0);
    EXPECT_EQ(takeEvents(), 2);
}

TEST_F(TextEditTest, TheCaretStaysInSight) {
    // The position under a point says how far the text is scrolled.
    const auto positionAt = [&](int x) {
        click({x, 20});
        return getSelection().end;
    };
    for (int width : {200, 30}) {
        edit->setBounds(nullptr, {10, 10, 10 + width, 29}, 0);
        setState("The quick brown fox jumps over the lazy dog again and again", 0, 0);
        testdesk::stroke(VK_END);
        EXPECT_EQ(positionAt(10 + width - 2), edit->getText().size());
        EXPECT_GT(positionAt(11), 20u);
        for (int i = 0; i < 25; ++i) testdesk::stroke(VK_LEFT);
        for (int i = 0; i < 15; ++i) testdesk::stroke(VK_RIGHT);
        const unsigned caret = getSelection().end;
        EXPECT_LE(positionAt(11), caret) << width;
        EXPECT_GE(positionAt(10 + width - 2), caret) << width;
    }
    show(new TextEdit, {10, 50, 210, 69})->requestFocus();
    EXPECT_GT(positionAt(11), 0u); // one that is left stays as it is
    show(new TextEdit, {10, 90, 210, 109})->requestFocus();
    edit->setText("Another text that is much too long for such a small field");
    EXPECT_EQ(positionAt(11), 0u); // and shows a new text from its beginning
}

// A form may get the focus before it gets its size.
TEST_F(TextEditTest, AFieldThatGrowsShowsAllThatFits) {
    edit->setBounds(nullptr, {10, 10, 40, 29}, 0);
    setState("Demo Office", 0, 11);
    edit->setBounds(nullptr, {10, 10, 210, 29}, 0);
    click(placeOf(2));
    EXPECT_EQ(getSelection().end, 2u);
}

TEST_F(TextEditTest, ShowsAHintUntilThereIsText) {
    const auto countGrey = [&] { return countPixels(edit->getBounds().narrow({2, 2, 2, 2}), 0x808080); };
    EXPECT_EQ(countGrey(), 0);
    edit->setHint("Find");
    edit->invalidate(false);
    EXPECT_GT(countGrey(), 0);
    setState("", 0, 0);
    testdesk::type(" ");
    EXPECT_EQ(countGrey(), 0);
}

class Owner : public Box {
public:
    bool onKeyDown(int key, int) override {
        keys.push_back(key);
        return true;
    }
    std::vector<int> keys;
};

TEST_F(TextEditTest, LeavesOtherKeysToItsOwner) {
    const Reference<Owner> owner = new Owner;
    edit->addKeyListener(countEvents());
    setState("abc", 1, 1);
    EXPECT_FALSE(edit->onKeyDown(VK_UP, 0));
    edit->setOwner(owner);
    for (int key : {VK_UP, VK_LEFT, VK_RETURN}) testdesk::stroke(key);
    testdesk::stroke(VK_LEFT, false, true);
    EXPECT_EQ(owner->keys, (std::vector{VK_UP, VK_RETURN, VK_CONTROL, VK_LEFT}));
    EXPECT_EQ(takeEvents(), 6);
    edit->setOwner(nullptr);
}

TEST_F(TextEditTest, HasAMenu) {
    const auto choose = [](int item) {
        testdesk::whenMenuOpens([=] { testdesk::chooseMenuItem(item); });
        testdesk::click(50, 20, MK_RBUTTON);
    };
    setState("abcdef", 2, 4);
    choose(1);
    EXPECT_EQ(edit->getText(), "abef");
    choose(2); // greyed
    EXPECT_EQ(getCopied(), "cd");
    choose(3);
    EXPECT_EQ(edit->getText(), "abcdef");
    choose(6);
    EXPECT_EQ(getSelection(), (TextSelection{0, 6}));
    choose(4);
    EXPECT_EQ(edit->getText(), "");
}

} // namespace
