/*
 * Checks which keys a frame uses for navigation and which it leaves to the focused field. Fields,
 * buttons and tabs write to one shared string: a field its letter when it gets the focus and '!'
 * for a key press that reaches it, a button its click, the tabs their direction. One short
 * expected string thus says both where the focus went and whether the key got through. The dialog
 * code that a field returns decides how much the frame may take from it.
 */
#include "wtk/window/navigation.h"

#include "tests/wtk/windowtest.h"
#include "wtk/window/ipageswitch.h"
#include "wtk/window/itoolbarbutton.h"

namespace {

// Arrow keys stop at a field with this code, while they pass over one with DLGC_STATIC.
constexpr int takesArrows = 0; // no DLGC_STATIC

class Field : public Box {
public:
    Field(std::string& events, char name, int dialogCode)
        : events(events), name(name), dialogCode(dialogCode) {
        setTabStop(true);
    }
    int getDialogCode(const MSG*) override { return dialogCode; }
    void onFocus() override { events += name; }
    // Shift and Control are keys too, so a stroke with one of them held adds a '!' of its own.
    bool onKeyDown(int, int) override {
        events += '!';
        return true;
    }

private:
    std::string& events;
    const char name;
    const int dialogCode;
};

class Button : public Field, public IToolbarButton {
public:
    // Holds `events` and `name` a second time because those of Field are private. The static code
    // keeps the arrow keys from stopping here.
    Button(std::string& events, char name, bool isDefaultButton)
        : Field(events, name, DLGC_STATIC), events(events), name(name), isDefaultButton(isDefaultButton) {}
    // The result is an untyped pointer, so it has to be converted to the IToolbarButton part here.
    // The caller cannot adjust it, and the bases lie at different addresses.
    void* cast(unsigned id) override {
        return id == IToolbarButton::castId ? static_cast<IToolbarButton*>(this) : Field::cast(id);
    }
    bool isDefault() override { return isDefaultButton; }
    void click() override { events += std::string("click-") + name; }

private:
    std::string& events;
    const char name;
    const bool isDefaultButton;
};

class Tabs : public Box, public IPageSwitch {
public:
    explicit Tabs(std::string& events) : events(events) {}
    void* cast(unsigned id) override {
        return id == IPageSwitch::castId ? static_cast<IPageSwitch*>(this) : Box::cast(id);
    }
    void selectNextTab(bool forward) override { events += forward ? "next" : "previous"; }
    void selectPage(IWindow*) override {}

private:
    std::string& events;
};

class Navigation : public WindowTest {
protected:
    std::string events;
    // Declared after `events`, and so released before it: the fields in the frame write to that
    // string.
    const Reference<IWindow> frame = new FrameWindow;

    Field* add(char name, int dialogCode = takesArrows) {
        auto* field = new Field(events, name, dialogCode);
        frame->add(field);
        return field;
    }
    // Clears first, so that the letters written by an earlier requestFocus() do not count.
    std::string stroke(int key, bool shift = false, bool control = false) {
        events.clear();
        testdesk::stroke(key, shift, control);
        return events;
    }
    ~Navigation() override { frame->destroy(); }
};

// From a, Tab passes b, which is no tab stop, and c, which is disabled, and reaches d; the next
// one wraps around to a. Shift+Tab wraps the other way. At the end d is the only stop left, and it
// is not told of the focus again.
TEST_F(Navigation, TabGoesAroundThroughTheTabStops) {
    Field* a = add('a');
    add('b')->setTabStop(false);
    add('c')->setEnabled(false);
    add('d');
    a->requestFocus();
    EXPECT_EQ(stroke(VK_TAB), "d");
    EXPECT_EQ(stroke(VK_TAB), "a");
    EXPECT_EQ(stroke(VK_TAB, true), "!d"); // Shift itself goes to the field
    a->setTabStop(false);
    EXPECT_EQ(stroke(VK_TAB), ""); // stays, as there is nowhere else to go
}

// Right goes from a over the static s to b, and Up goes back. There is no '!', as the frame keeps
// the arrows for itself, until t asks for them by its code.
TEST_F(Navigation, ArrowsMoveTheFocusAndDoNothingElse) {
    add('a')->requestFocus();
    add('s', DLGC_STATIC);
    add('b');
    EXPECT_EQ(stroke(VK_RIGHT), "b");
    EXPECT_EQ(stroke(VK_UP), "a");
    add('t', DLGC_WANTARROWS)->requestFocus();
    EXPECT_EQ(stroke(VK_LEFT), "!");
}

// With the focus on a plain field, Enter finds the default button d although c comes before it. A
// focused button wins over the default one.
TEST_F(Navigation, EnterPressesTheFocusedButtonOrElseTheDefaultOne) {
    add('a')->requestFocus();
    auto* cancel = new Button(events, 'c', false);
    frame->add(cancel);
    frame->add(new Button(events, 'd', true));
    EXPECT_EQ(stroke(VK_RETURN), "click-d");
    cancel->requestFocus();
    EXPECT_EQ(stroke(VK_RETURN), "click-c");
}

// Without that code these keys would click d, move the focus or close the frame. Here they all
// arrive as a plain '!', and the frame must still be there afterwards.
TEST_F(Navigation, AFieldMayWantAllKeys) {
    frame->add(new Button(events, 'd', true));
    frame->add(new Tabs(events));
    add('a', DLGC_WANTALLKEYS)->requestFocus();
    for (int key : {VK_RETURN, VK_TAB, VK_ESCAPE, VK_DOWN}) EXPECT_EQ(stroke(key), "!");
    EXPECT_TRUE(frame->isRealized());
}

TEST_F(Navigation, ControlAndTabSwitchPages) {
    add('a')->requestFocus();
    frame->add(new Tabs(events));
    EXPECT_EQ(stroke(VK_TAB, false, true), "!next"); // Control itself goes to the field
    EXPECT_EQ(stroke(VK_TAB, true, true), "!!previous");
}

TEST_F(Navigation, EscapeAndControlF4CloseTheFrame) {
    for (bool control : {false, true}) {
        // A new frame for both rounds, as the key closes it.
        const Reference<IWindow> other = new FrameWindow;
        auto* field = new Field(events, 'a', takesArrows);
        other->add(field);
        field->requestFocus();
        testdesk::stroke(control ? VK_F4 : VK_ESCAPE, false, control);
        EXPECT_FALSE(other->isRealized());
    }
}

// The first two presses go to the greedy field and give "!!", the focus change gives "a". The
// third is still a repeat, since no release came between, so the plain field's frame must neither
// click d nor close.
TEST_F(Navigation, TheRepeatOfAKeyPressesAndClosesNothingButReachesAFieldThatWantsIt) {
    frame->add(new Button(events, 'd', true));
    Field *const plain = add('a'), *const greedy = add('b', DLGC_WANTALLKEYS);
    for (int key : {VK_RETURN, VK_ESCAPE}) {
        greedy->requestFocus();
        events.clear();
        testdesk::keyDown(key);
        testdesk::keyDown(key);
        plain->requestFocus();
        testdesk::keyDown(key);
        testdesk::keyUp(key);
        EXPECT_EQ(events, "!!a");
        EXPECT_TRUE(frame->isRealized());
    }
}

// In the first round X is pressed in a frame that is then destroyed, and its repeat reaches nobody
// in the other frame. In the second round only the field goes, so the repeat passes to the next
// field of the same frame. A release ends both cases, after which X counts as new.
TEST_F(Navigation, AHeldKeyEndsWithTheFrameThatGotItsPressButNotWithAField) {
    for (const bool wholeFrame : {true, false}) {
        const Reference<IWindow> other = new FrameWindow, pressed = new Field(events, 'p', DLGC_WANTALLKEYS);
        (wholeFrame ? other : frame)->add(pressed);
        pressed->requestFocus();
        testdesk::keyDown('X');
        (wholeFrame ? other : pressed)->destroy();
        add('a', DLGC_WANTALLKEYS)->requestFocus();
        EXPECT_EQ(stroke(VK_SHIFT), "!"); // no new press of the held key
        events.clear();
        testdesk::keyDown('X');
        EXPECT_EQ(events, wholeFrame ? "" : "!");
        testdesk::keyUp('X');
        EXPECT_EQ(stroke('X'), "!");
        if (!wholeFrame) other->destroy();
    }
}

// The list opens with Alt, which he lets go of first.
TEST_F(Navigation, AKeyPressedWithAltIsANewPress) {
    // The test starts from a key press whose frame went with it; if the frame did not close, the
    // rest would prove nothing.
    const Reference<IWindow> other = new FrameWindow;
    other->requestFocus();
    testdesk::stroke(VK_ESCAPE);
    ASSERT_FALSE(other->isRealized());
    add('a', DLGC_WANTALLKEYS)->requestFocus();
    testdesk::keyDown(VK_MENU);
    testdesk::keyDown(VK_DOWN);
    testdesk::keyUp(VK_MENU);
    // Drops what Alt and the first Down wrote, so the expected '!' belongs to the Down that comes
    // after Alt was released.
    events.clear();
    testdesk::keyDown(VK_DOWN);
    testdesk::keyUp(VK_DOWN);
    EXPECT_EQ(events, "!");
}

TEST_F(Navigation, ReleasesAreToldOnceAndBeforeTheNextPressActs) {
    struct Listening : Field {
        using Field::Field;
        bool onKeyUp(int key, int) override {
            released += char(key);
            return true;
        }
        std::string released;
    };
    auto* field = new Listening(events, 'a', DLGC_WANTALLKEYS);
    frame->add(field);
    field->requestFocus();
    for (const int key : {'X', 'Y'}) testdesk::stroke(key);
    EXPECT_EQ(field->released, "XY");
    // Two presses without a release. When Y goes down, the field is told that X is up, which makes
    // "XYX"; Y is still held and not told yet.
    for (const int key : {'X', 'Y'}) testdesk::keyDown(key);
    EXPECT_EQ(field->released, "XYX");
}

// A HostWindow is no frame, so Escape is an ordinary key for its field and closes nothing.
TEST_F(Navigation, KeysOutsideOfFramesAreNoNavigation) {
    const Reference<IWindow> host = new HostWindow;
    auto* field = new Field(events, 'a', takesArrows);
    host->add(field);
    field->requestFocus();
    EXPECT_EQ(stroke(VK_ESCAPE), "!");
    EXPECT_TRUE(host->isRealized());
    host->destroy();
}

TEST_F(Navigation, AWindowHandsItsFocusToItsFirstField) {
    add('a')->setTabStop(false);
    add('b');
    frame->requestFocus();
    EXPECT_EQ(events, "b");
}

// The field that would be next goes while the focus moves.
TEST_F(Navigation, SurvivesFieldsThatDestroyEachOther) {
    // Tab has picked b as its goal when the loss of a's focus destroys it. The move must cope with
    // a goal that is gone, and a remains as the only child.
    struct Fragile : Field {
        using Field::Field;
        void onFocusLost() override { victim->destroy(); }
        IWindow* victim = nullptr;
    };
    auto* first = new Fragile(events, 'a', takesArrows);
    frame->add(first);
    first->victim = add('b');
    first->requestFocus();
    testdesk::stroke(VK_TAB);
    EXPECT_EQ(frame->getChildrenCount(), 1u);
}

} // namespace
