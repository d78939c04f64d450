/*
 * Checks which key presses count as strays after a window has gone or changed without the user's
 * doing. keyboardGoesByItself() starts that state and expectKeys() ends it; the state is shared,
 * so the fixture ends it after each test. The helper builds a key message with a chosen press time
 * and asks isStray() about it.
 */
#include "wtk/window/straykeys.h"

#include "base/eventlistener.h"
#include "tests/wtk/windowtest.h"
#include "wtk/window/nullwindow.h"
#include "wtk/window/timer.h"

namespace {

class StrayKeys : public WindowTest {
protected:
    ~StrayKeys() override { expectKeys(); }
    static bool isLost(int key, DWORD pressedAgo = 0, bool repeats = false) {
        return isStray(
            {0, WM_KEYDOWN, WPARAM(key), repeats ? KEY_REPEATS : 0, GetTickCount() - pressedAgo, {}}, true);
    }
};

TEST_F(StrayKeys, OnlyLettersRunOn) {
    EXPECT_FALSE(isLost('A'));
    keyboardGoesByItself();
    // The pauses add up. A at 499 and Space at 998 each extend the time by 500 ms, so Tab at 1497
    // is still lost. Return and Tab extend nothing, so Return at 1498 counts.
    const struct {
        int pause, key;
        bool isLost;
    } strokes[] = {
        {0, VK_RETURN, true}, {499, 'A', true},      {499, VK_SPACE, true}, {400, VK_RETURN, true},
        {99, VK_TAB, true},   {1, VK_RETURN, false}, {0, 'A', false},
    };
    for (const auto& [pause, key, expected] : strokes) {
        testdesk::advance(pause);
        EXPECT_EQ(isLost(key), expected) << key;
    }
}

// It waits until the router has answered.
TEST_F(StrayKeys, AKeyIsJudgedByTheTimeOfItsPress) {
    testdesk::advance(1000);
    keyboardGoesByItself();
    // It is now 600 ms after the start. A press 101 ms ago fell at 499 and is lost, one 100 ms ago
    // fell at 500 and counts.
    testdesk::advance(600);
    EXPECT_TRUE(isLost(VK_RETURN, 700));
    EXPECT_TRUE(isLost('A', 700));
    EXPECT_TRUE(isLost(VK_RETURN, 101));
    EXPECT_FALSE(isLost(VK_RETURN, 100));
}

TEST_F(StrayKeys, AHeldKeyKeepsTheFateOfItsPress) {
    EXPECT_FALSE(isLost('A'));
    EXPECT_FALSE(isLost('A', 0, true));
    keyboardGoesByItself();
    testdesk::advance(660);
    // At 660 ms a new press would count, but this key has been held since before the change.
    EXPECT_TRUE(isLost('A', 0, true));
    testdesk::advance(660);
    EXPECT_FALSE(isLost('A'));
    EXPECT_FALSE(isLost('A', 0, true));
}

TEST_F(StrayKeys, EndWhenTheUserKnowsWhereHeIs) {
    keyboardGoesByItself();
    expectKeys();
    EXPECT_FALSE(isLost('A'));
}

TEST_F(StrayKeys, ComeWhenAWindowWithTheFocusGoesByItself) {
    const auto closes = [](bool hasFocus, bool isNews) {
        expectKeys();
        const Reference<IWindow> window = new HostWindow, other = new HostWindow;
        (hasFocus ? window : other)->requestFocus();
        {
            // While a News object lives, a window's end counts as not caused by the user; it goes
            // with the block.
            const std::optional<News> news = isNews ? std::optional<News>(std::in_place) : std::nullopt;
            window->destroy();
        }
        other->destroy();
        return isLost('A');
    };
    EXPECT_TRUE(closes(true, true));
    EXPECT_FALSE(closes(false, true));
    EXPECT_FALSE(closes(true, false));
}

} // namespace
