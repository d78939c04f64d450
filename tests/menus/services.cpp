/*
 * Clicks toolbar buttons in the running client and judges them by the box that opens and the
 * requests the router gets. The service has to be added before the session starts, and the main
 * window must be there before the toolbar is read.
 */
#include <algorithm>

#include "api/services.h"
#include "app/mainwindow.h"
#include "menus/menus.h"
#include "tests/app/sessiontest.h"

// Services without a window, in the running client

namespace {

class Services : public SessionTest {
protected:
    void startWith(IService* (*service)()) {
        getServiceManager()->addService(service());
        start();
        ASSERT_TRUE(waitForMainWindow());
    }
};

TEST_F(Services, UndoAndRedoStandBeforeSafeMode) {
    startWith(undoService);
    vector<Rect> buttons; // from the left
    IWindow* toolbar = getMainToolbar();
    for (IWindow* button = nullptr; (button = toolbar->getChild(button));)
        buttons.push_back(button->getBounds());
    // Clicks go by place, so the order must be that on the screen and not that of the children: 0
    // is the leftmost.
    std::sort(buttons.begin(), buttons.end(), [](auto& one, auto& other) { return one.left < other.left; });
    const auto clickButton = [&](int place) {
        const Point inside = toolbar->toScreen(buttons[place].corner() + Point(8, 8));
        testdesk::click(inside.x, inside.y);
        // Ends early once a box opens; where none is expected, the wait runs out before the box is
        // read.
        testdesk::waitUntil([] { return !readBox().empty(); }, 50);
    };
    clickButton(0);
    EXPECT_EQ(readBox(), "Kestrune Gradek Error: Could not Undo - nothing to undo (6)");
    readAndPressEnter();
    clickButton(1);
    EXPECT_EQ(readBox(), "Kestrune Gradek Error: Could not Redo - nothing to redo (6)");
    readAndPressEnter();

    router.answerNext(0x80001, {});
    clickButton(0);
    EXPECT_EQ(readBox(), "") << "the router's notifications show what has changed";
    // Counted over the whole test: the first Undo, which ended in an error, and this one make two,
    // the Redo one.
    EXPECT_EQ(router.getAsked({17}, 0x80001).size(), 2u);
    EXPECT_EQ(router.getAsked({17}, 0x80002).size(), 1u);
}

} // namespace
