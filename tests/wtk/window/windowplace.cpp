/*
 * Checks where windows lie and what follows from it: coordinates, layouts, batches, frames,
 * scrolling and saved placements. Framed takes the style under test, counts its layouts and
 * answers with fixed sizes. The fixture puts such windows into a host at (100, 100) and then
 * resets the count, so that a test sees only its own layouts.
 */
#include "tests/wtk/windowtest.h"
#include "wtk/window/boundscontext.h"

namespace {

class Framed : public IWindow {
public:
    explicit Framed(unsigned style, unsigned exStyle = 0) : style(style), exStyle(exStyle) {}
    void realize(IWindow* parent) override { createLightCanvas(parent, style, exStyle); }
    void layout() override { ++layouts; }
    // Follows from the style: without WS_CHILD the window lies on the screen and not in the host.
    bool isTopWindow() override { return !(style & WS_CHILD); }
    // A width of 0 asks for the smallest size, any other for the largest. The relayout test below
    // rests on both answers.
    Point computeSize(int width, int) override { return width ? Point(300, 300) : Point(50, 20); }
    void paint(IDC* dc) override {
        dc->fillRect(getClientAreaBounds(), createSolidBrush(Color(255, 255, 255)));
    }

    int layouts = 0;

private:
    const unsigned style, exStyle;
};

class WindowPlace : public WindowTest {
protected:
    const Reference<IWindow> host = new HostWindow({100, 100, 500, 500});

    template<class Window> Window* add(Window* window) {
        host->add(window);
        window->layouts = 0;
        return window;
    }
    ~WindowPlace() override { host->destroy(); }
};

TEST_F(WindowPlace, ChildrenLieInTheirParentAndPopupsOnTheScreen) {
    // The bounds read the same for both, but on the screen the child lies at 100 + 10 and 100 +
    // 20, the popup at (10, 20) itself.
    for (auto [style, corner] : {std::pair{WS_CHILD, Point(110, 120)}, std::pair{WS_POPUP, Point(10, 20)}}) {
        auto* window = add(new Framed(style));
        window->setBounds(nullptr, {10, 20, 30, 40}, 0);
        EXPECT_EQ(window->getBounds(), Rect(10, 20, 30, 40));
        EXPECT_EQ(window->toScreen({0, 0}), corner);
        EXPECT_EQ(window->getClientAreaBounds(), Rect(0, 0, 20, 20));
    }
}

TEST_F(WindowPlace, LaysOutOnceForEachNewPlace) {
    auto* window = add(new Framed(WS_CHILD));
    window->setBounds(nullptr, {0, 0, 30, 30}, 0);
    EXPECT_EQ(window->layouts, 1);
    // A mere move lays out too, although the size stays 30 by 30.
    window->setBounds(nullptr, {5, 5, 35, 35}, 0); // the same size
    EXPECT_EQ(window->layouts, 2);
}

TEST_F(WindowPlace, ABatchMovesItsWindowsTogether) {
    auto* a = add(new Framed(WS_CHILD));
    auto* b = add(new Framed(WS_CHILD));
    {
        const Reference<IBoundsContext> batch = createBoundsContext();
        a->setBounds(batch, {0, 0, 10, 10}, 0);
        b->setBounds(batch, {10, 0, 20, 10}, 0);
        // Nothing has moved yet; the batch takes effect when its last reference goes at the end of
        // the block.
        EXPECT_EQ(a->getBounds().width(), 0);
    }
    EXPECT_EQ(a->getBounds(), Rect(0, 0, 10, 10));
    EXPECT_EQ(b->getBounds(), Rect(10, 0, 20, 10));
    const Reference<IBoundsContext> batch = createBoundsContext();
    // Ends the platform's batch before its handle is dropped. With a handle of 0, setBounds() has
    // to move the window at once.
    EndDeferWindowPos(batch->getHandle());
    batch->setHandle(0); // as after a failure
    a->setBounds(batch, {0, 0, 15, 10}, 0);
    EXPECT_EQ(a->getBounds().width(), 15); // one by one
}

TEST_F(WindowPlace, FramesAddWhatTheirStyleSays) {
    auto* window = add(new Framed(WS_CHILD | WS_VSCROLL, WS_EX_CLIENTEDGE));
    const int bar = GetSystemMetrics(SM_CXVSCROLL);
    // The edge adds 2 on each side, so 100 becomes 104 plus the scroll bar and 50 becomes 54.
    EXPECT_EQ(window->clientAreaToFrame({100, 50}), Point(104 + bar, 54));
    EXPECT_EQ(window->frameToClientArea({104 + bar, 54}), Point(100, 50));
    // Smaller than its own frame, which gives 0 and not a negative size.
    EXPECT_EQ(window->frameToClientArea({2, 2}), Point(0, 0));
    EXPECT_EQ(window->clientAreaToFrame({16384, 16384}), Point(16384, 16384));
}

TEST_F(WindowPlace, ARelayoutKeepsTheTopWindowWithinItsLimits) {
    auto* top = add(new Framed(WS_POPUP));
    // 10 by 500 breaks both limits: the relayout of the child raises the width to 50 and cuts the
    // height to 300.
    top->setBounds(nullptr, {0, 0, 10, 500}, 0);
    auto* inside = new Box;
    top->add(inside);
    inside->relayout();
    EXPECT_EQ(top->getBounds(), Rect(0, 0, 50, 300));
}

TEST_F(WindowPlace, ScrollsAndPaintsTheUncoveredStrip) {
    auto* window = add(new Framed(WS_CHILD));
    window->setBounds(nullptr, {0, 0, 100, 100}, 0);
    // Lets pending painting finish, which would otherwise wipe out the strips drawn below.
    testdesk::settle();
    {
        const Reference<IDC> dc = createWindowDC(window);
        dc->fillRect({0, 50, 100, 60}, createSolidBrush(Color(255, 0, 0)));
        dc->fillRect({0, 90, 100, 100}, createSolidBrush(Color(0, 0, 255)));
    }
    // Moves everything up by 10: red from 50-60 to 40-50, blue from 90-100 to 80-90. The strip
    // from 90 on is uncovered, and paint() fills it with white.
    window->vScroll(-10, {0, 0, 100, 100}, SW_INVALIDATE);
    testdesk::settle();
    const auto picture = testdesk::window(window->getHandle());
    EXPECT_EQ(picture.at(5, 45), 0xFF0000u);
    EXPECT_EQ(picture.at(5, 85), 0x0000FFu);
    EXPECT_EQ(picture.at(5, 95), 0xFFFFFFu); // painted anew
}

// A window that sticks out is moved first: 1100 is 76 too far, so 900 becomes 824. One that is too
// wide is cut to 1024, unless its smallest size is larger, in which case it sticks out on the
// right. The last one grows to 100 by 100 and moves up to 668 to fit.
TEST(Placement, FitsWindowsIntoAnAreaButNotBelowTheirSmallestSize) {
    const Rect area(0, 0, 1024, 768);
    struct {
        Rect window;
        Point smallest;
        Rect fitted;
    } cases[] = {
        {{900, 100, 1100, 200}, {0, 0}, {824, 100, 1024, 200}},
        {{-50, 0, 100, 50}, {0, 0}, {0, 0, 150, 50}},
        {{10, 10, 2010, 50}, {0, 0}, {0, 10, 1024, 50}},
        {{10, 10, 2010, 50}, {1100, 0}, {0, 10, 1100, 50}},
        {{10, 760, 20, 765}, {100, 100}, {10, 668, 110, 768}},
    };
    for (auto& [window, smallest, fitted] : cases) {
        fitWindowInTheRect(window, smallest, area);
        EXPECT_EQ(window, fitted);
    }
}

TEST_F(WindowPlace, PlacementsShowTheWindowWhereItWas) {
    struct Main : Framed {
        // Hidden from the start, so only the placement can show the window and its child.
        Main() : Framed(WS_CAPTION | WS_SYSMENU) { setVisible(false); }
    };
    const Reference<Main> window = new Main;
    window->create(nullptr);
    auto* inside = new Box;
    window->add(inside);
    WINDOWPLACEMENT placement{};
    placement.length = sizeof placement;
    placement.rcNormalPosition = Rect(20, 30, 220, 130);
    // The normal place is given together with the maximized state. The window fills the screen,
    // yet must remember that place, both for saving and for SW_SHOWNORMAL.
    placement.showCmd = SW_SHOWMAXIMIZED;
    EXPECT_TRUE(window->setWindowPlacement(&placement));
    EXPECT_TRUE(inside->isShown());
    EXPECT_EQ(window->getBounds(), Rect(0, 0, 1024, 768));
    WINDOWPLACEMENT saved{};
    EXPECT_TRUE(window->getWindowPlacement(&saved));
    EXPECT_EQ(Rect(saved.rcNormalPosition), Rect(20, 30, 220, 130));
    placement.showCmd = SW_SHOWNORMAL;
    window->setWindowPlacement(&placement);
    EXPECT_EQ(window->getBounds(), Rect(20, 30, 220, 130));
    window->destroy();
}

} // namespace
