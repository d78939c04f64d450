#include "platform/exchange.h"
#include "base/eventlistener.h"
#include "tests/wtk/windowtest.h"
#include "wtk/exchange/clipboard.h"
#include "wtk/exchange/dataobject.h"
#include "wtk/exchange/dragging.h"
#include "wtk/exchange/icopyhooks.h"
#include "wtk/exchange/ipastehooks.h"

// Data that goes from window to window, through the clipboard or with the mouse.

namespace {

struct Giver : ICopyHooks {
    bool fill(IBase*, IDataObject* data) override { return !text.empty() && write(data); }
    bool complete(IDataObject*) override {
        ++completed;
        return ready;
    }
    void dataReleased(IDataObject* data) override { released += read(data); }

    bool write(IDataObject* data) const {
        return setData(data, CF_TEXT, text.c_str(), unsigned(text.size() + 1));
    }
    static std::string read(IDataObject* data) {
        char bytes[4] = "";
        return getData(data, CF_TEXT, bytes, sizeof bytes) ? bytes : "?";
    }

    std::string text = "one", released;
    bool ready = true;
    int completed = 0;
};

struct Taker : IPasteHooks {
    unsigned canPaste(IBase*, IDataObject*, const Point& position) override {
        asked.push_back(position);
        return answer;
    }
    bool paste(IBase*, IDataObject* data, const Point&) override {
        taken = Giver::read(data) + (isLocalCopy(data) ? " locally" : "");
        return true;
    }
    void leave(IBase*, IDataObject*) override { taken += "left "; }

    unsigned answer = copies;
    std::vector<Point> asked;
    std::string taken;
};

class Exchange : public WindowTest {
protected:
    const Reference<IWindow> left = new HostWindow({0, 0, 100, 100});
    const Reference<IWindow> right = new HostWindow({100, 0, 200, 100});
    const Reference<Giver> giver = new Giver;
    const Reference<Taker> taker = new Taker;

    Exchange() {
        OleInitialize(nullptr);
        testdesk::settle();
    }
    ~Exchange() override {
        OleSetClipboard(nullptr);
        for (IWindow* window : {left.get(), right.get()}) {
            unregisterDropTarget(window);
            window->destroy();
        }
    }

    bool paste(IWindow* target) {
        taker->taken.clear();
        return pasteFromClipboard(target, taker);
    }

    // The user drags from the left window, or another; `drive` has the mouse with its button down.
    bool drag(std::function<void()> drive, IWindow* source = nullptr) {
        testdesk::moveMouse(50, 50);
        testdesk::press();
        testdesk::whenMenuOpens(std::move(drive));
        const bool dropped = doDragging(source ? source : left.get(), giver, {50, 50});
        testdesk::release();
        return dropped;
    }
};

TEST_F(Exchange, ACopyIsPastedAndKnowsWhetherItStaysInItsWindow) {
    ASSERT_TRUE(copyToClipboard(left, giver));
    EXPECT_TRUE(paste(right));
    EXPECT_EQ(taker->taken, "one");
    EXPECT_TRUE(paste(left));
    EXPECT_EQ(taker->taken, "one locally");
    EXPECT_EQ(taker->asked.back(), Point(-1, -1));
    taker->answer = 0;
    EXPECT_FALSE(paste(left));
    EXPECT_EQ(taker->taken, "");
}

TEST_F(Exchange, AFailedCopyLeavesTheClipboardAndTheDataOfTheLastOne) {
    copyToClipboard(left, giver);
    giver->text = "";
    EXPECT_FALSE(copyToClipboard(left, giver));
    EXPECT_EQ(giver->released, "");
    giver->text = "two";
    giver->ready = false;
    EXPECT_FALSE(copyToClipboard(left, giver));
    EXPECT_EQ(giver->released, "two");
    EXPECT_TRUE(paste(right));
    EXPECT_EQ(taker->taken, "one");
    OleSetClipboard(nullptr);
    EXPECT_EQ(giver->released, "twoone");
}

TEST_F(Exchange, ACopyThatTakesLongReplacesNothingThatWasCopiedMeanwhile) {
    struct Slow : Giver {
        bool complete(IDataObject*) override { return copyToClipboard(nullptr, quick); }
        Reference<Giver> quick = new Giver;
    };
    const Reference<Slow> slow = new Slow;
    slow->text = "two";
    EXPECT_FALSE(copyToClipboard(left, slow));
    EXPECT_EQ(slow->released, "two");
    paste(right);
    EXPECT_EQ(taker->taken, "one");
}

TEST_F(Exchange, ADragEndsInADropWhereTheTargetTakesIt) {
    registerDropTarget(right, taker);
    const auto dropAt = [](int x, int y) {
        return [=] {
            testdesk::moveMouse(x, y);
            testdesk::release();
        };
    };
    EXPECT_TRUE(drag(dropAt(120, 30)));
    EXPECT_EQ(taker->taken, "one");
    EXPECT_EQ(taker->asked.back(), Point(20, 30));
    EXPECT_EQ(giver->released, "one");

    taker->taken.clear();
    giver->ready = false;
    EXPECT_FALSE(drag(dropAt(120, 30)));
    EXPECT_EQ(taker->taken, "left ");

    giver->completed = 0;
    taker->answer = 0x40; // of its own meaning: takes nothing
    EXPECT_TRUE(drag(dropAt(120, 30)));
    EXPECT_EQ(giver->completed, 0);

    giver->text = "";
    EXPECT_FALSE(drag(dropAt(120, 30)));
}

TEST_F(Exchange, EscapeAndTheRightButtonEndADrag) {
    registerDropTarget(right, taker);
    for (bool escape : {true, false}) {
        taker->taken.clear();
        EXPECT_FALSE(drag([=] {
            testdesk::moveMouse(120, 30);
            escape ? testdesk::stroke(VK_ESCAPE) : testdesk::press(MK_RBUTTON);
        }));
        EXPECT_EQ(taker->taken, "left ");
        testdesk::release(MK_RBUTTON);
    }
}

// So that a table under resting data scrolls on.
TEST_F(Exchange, ATargetIsAskedAgainWhileTheMouseRests) {
    registerDropTarget(right, taker);
    drag([this] {
        testdesk::moveMouse(120, 30);
        taker->asked.clear();
        testdesk::advance(350);
        EXPECT_EQ(taker->asked.size(), 3u);
        testdesk::stroke(VK_ESCAPE);
    });
    taker->asked.clear();
    testdesk::advance(1000);
    EXPECT_TRUE(taker->asked.empty());
}

// Where the desktop can show a picture beside the mouse.
TEST_F(Exchange, ADragHasThePictureThatItsWindowPaints) {
    struct Window : HostWindow {
        bool createDragImage(IDragContext* context, const Point& mouse) override {
            const Rect area(40, 30, 60, 80);
            const Reference<IDC> dc = context->createDC(area, mouse - area.corner(), Color());
            return dc->fillRect({41, 30, 60, 80}, createSolidBrush(Color(255, 0, 0)));
        }
    };
    static Point mouse;
    static vector<Color> colors;
    struct Helper final : ComObject<IDragSourceHelper> {
        Helper() : ComObject(IID_IDragSourceHelper) {}
        HRESULT InitializeFromBitmap(SHDRAGIMAGE* image, IDataObject*) override {
            mouse = Point(image->ptOffset);
            const Reference<IDC> screen = createScreenDC();
            screen->getBitmapPixels(createBitmap(image->hbmpDragImage), {Point(0, 0), Point(1, 0)}, colors);
            return S_OK;
        }
    };
    const Reference<IWindow> source = new Window;
    provideClass(CLSID_DragDropHelper, [] { return new Helper; });
    drag([] { testdesk::stroke(VK_ESCAPE); }, source);
    provideClass(CLSID_DragDropHelper, nullptr);
    source->destroy();
    EXPECT_EQ(mouse, Point(10, 20));
    ASSERT_EQ(colors.size(), 2u);
    EXPECT_NE(colors[0], Color(255, 0, 0));
    EXPECT_EQ(colors[1], Color(255, 0, 0));
}

} // namespace
