/*
 * Runs whole drags on a simulated desktop and checks what source, targets and caller are told; a
 * last test does the same for the clipboard. DoDragDrop blocks until the drag ends, so each drag
 * test hands its mouse and key actions over beforehand as a function that runs inside the call.
 * Afterwards it compares the result, the effect and the words the targets collected. The fixture's
 * windows lie side by side, so the mouse position alone chooses the target.
 */
#include <gtest/gtest.h>

#include "platform/desktop.h"
#include "platform/exchange/data.h"
#include "platform/testing.h"
#include "tests/platform/dragdouble.h"
#include "tests/platform/windowclass.h"

namespace {

class DragTest : public testing::Test {
protected:
    DragTest() {
        testdesk::start();
        OleInitialize(nullptr);
        registerClass("dragged", DefWindowProcA);
        top = open(WS_POPUP, {0, 0, 300, 100}, 0);
        left = open(WS_CHILD, {0, 0, 100, 100}, top);
        right = open(WS_CHILD, {100, 0, 200, 100}, top);
        inner = open(WS_CHILD, {10, 10, 50, 50}, right); // takes no drops itself
        RegisterDragDrop(left, &onLeft);
        RegisterDragDrop(right, &onRight);
    }
    ~DragTest() override {
        // The targets are members and don't count references, so the windows have to let go of
        // them before they are destroyed.
        RevokeDragDrop(left);
        RevokeDragDrop(right);
        DestroyWindow(top);
        data->Release();
    }

    static HWND open(DWORD style, RECT at, HWND parent) {
        HWND window = CreateWindowExA(0, "dragged", "", style, at.left, at.top, at.right - at.left,
                                      at.bottom - at.top, parent, 0, nullptr, nullptr);
        ShowWindow(window, SW_SHOWNA);
        return window;
    }

    // A drag that begins on the left window
    HRESULT drag(std::function<void()> user) {
        testdesk::moveMouse(50, 50);
        // This has to come before DoDragDrop, which returns only when these actions have ended the
        // drag.
        testdesk::whenMenuOpens(std::move(user));
        return DoDragDrop(data, &source, DROPEFFECT_COPY | DROPEFFECT_MOVE, &effect);
    }

    HWND top, left, right, inner;
    Source source;
    Target onLeft, onRight{DROPEFFECT_MOVE};
    IDataObject* data = readOnlyData({CF_TEXT}, [](UINT) { return blockFrom(Content::text, "carried"); });
    // No target answers 99, so an effect that was left unwritten shows.
    DWORD effect = 99;
};

TEST_F(DragTest, DropsOnTheWindowBelowOrItsParent) {
    std::string taken;
    onRight.take = [&](IDataObject* dropped) { taken = contentOf(dropped, Content::text).value(); };
    EXPECT_EQ(drag([] {
                  testdesk::press();
                  // The inner window covers x 110 to 149 and y 10 to 49 of the desktop, so this
                  // point lies in it. Having no target of its own, it passes the drag to its
                  // parent on the right.
                  testdesk::moveMouse(120, 20);
                  testdesk::release();
              }),
              DRAGDROP_S_DROP);
    EXPECT_EQ(effect, DROPEFFECT_MOVE);
    // The start gives "enter", the press "over" and the move to the other window "leave".
    EXPECT_EQ(onLeft.told, "enter over leave ");
    EXPECT_EQ(onRight.told, "enter drop ");
    EXPECT_EQ(taken, "carried");
    EXPECT_EQ(GetCapture(), 0u);
}

TEST_F(DragTest, ItsImageFollowsTheMouseAndHidesNoTarget) {
    testdesk::settle();
    const testdesk::Picture before = testdesk::screen();
    giveDragImage(data);
    source.complete = [&] {
        EXPECT_TRUE(testdesk::screen().pixels == before.pixels) << "gone before the source's long work";
        return DRAGDROP_S_DROP;
    };
    drag([&] {
        testdesk::press();
        testdesk::moveMouse(120, 20);
        // The second move, by one pixel, also checks that the old image is wiped: with the mouse
        // at 120 it began at x = 115, which must look untouched again.
        testdesk::moveMouse(121, 20);
        const testdesk::Picture shown = testdesk::screen();
        // Held at (5, 5) with the mouse at (121, 20), the image spans x 116 to 135 and its top row
        // is y = 15. Its clear stripe covers 126 to 130, so these are the outermost red pixels,
        // and the next line takes their neighbours.
        for (int x : {116, 125, 131, 135}) EXPECT_EQ(shown.at(x, 15), dragImageColor) << x;
        for (int x : {115, 126, 130, 136}) EXPECT_EQ(shown.at(x, 15), before.at(x, 15)) << x;
        EXPECT_EQ(shown.at(50, 50), before.at(50, 50));
        testdesk::release();
    });
    EXPECT_EQ(onRight.told, "enter over drop ");
}

TEST_F(DragTest, EndsWithoutADrop) {
    struct {
        const char* how;
        std::function<void()> user;
        HRESULT result;
        const char* told;
    } cases[] = {
        {"Escape", [] { testdesk::stroke(VK_ESCAPE); }, DRAGDROP_S_CANCEL, "enter leave "},
        {"a message box",
         [] {
             testdesk::press();
             cancelMouse();
             testdesk::release();
         },
         DRAGDROP_S_CANCEL, "enter over leave "},
        {"nowhere",
         [] {
             testdesk::press();
             // Right of x = 200 there is just the top window, which has no target. The source
             // still agrees to the drop, so the result is a drop with no effect.
             testdesk::moveMouse(250, 50);
             testdesk::release();
         },
         DRAGDROP_S_DROP, "enter over leave "},
        {"refused",
         [this] {
             // The "over" that follows the press then answers with no effect, and the release
             // brings "leave" instead of "drop".
             onLeft.effect = DROPEFFECT_NONE;
             testdesk::press();
             testdesk::release();
         },
         DRAGDROP_S_DROP, "enter over leave "},
        {"source not ready",
         [this] {
             // The loop doesn't restore this callback, so this case has to stay the last one.
             source.complete = [] { return DRAGDROP_S_CANCEL; };
             testdesk::press();
             testdesk::release();
         },
         DRAGDROP_S_CANCEL, "enter over leave "},
    };
    for (auto& [how, user, result, told] : cases) {
        onLeft.told.clear();
        onLeft.effect = DROPEFFECT_COPY;
        EXPECT_EQ(drag(user), result) << how;
        EXPECT_EQ(effect, DROPEFFECT_NONE) << how;
        EXPECT_EQ(onLeft.told, told) << how;
    }
}

// So a target can scroll on while the mouse rests at its edge.
TEST_F(DragTest, AsksAgainForAMoveSentToTheCapturingWindow) {
    drag([] {
        testdesk::press();
        // The mouse hasn't moved, yet the message must bring a second "over" after the one from
        // the press.
        SendMessageA(GetCapture(), WM_MOUSEMOVE, 0, 0);
        testdesk::stroke(VK_ESCAPE);
    });
    EXPECT_EQ(onLeft.told, "enter over over leave ");
}

// Files may have to be fetched first: the client works on while the source thinks.
TEST_F(DragTest, GivesTheInputBackWhileTheSourceDecides) {
    source.complete = [this] {
        // The outcome is settled once the button is up: losing the capture, moving to the other
        // window or pressing Escape no longer cancels or redirects the drop, which still goes to
        // the left window.
        ReleaseCapture();
        testdesk::moveMouse(120, 20);
        testdesk::stroke(VK_ESCAPE);
        return DRAGDROP_S_DROP;
    };
    EXPECT_EQ(drag([] {
                  testdesk::press();
                  testdesk::release();
              }),
              DRAGDROP_S_DROP);
    EXPECT_EQ(onLeft.told, "enter over drop ");
    EXPECT_EQ(onRight.told, "");
}

TEST_F(DragTest, RegistersAWindowOnce) {
    EXPECT_EQ(RegisterDragDrop(left, &onRight), DRAGDROP_E_ALREADYREGISTERED);
    EXPECT_EQ(RegisterDragDrop(0x12345, &onRight), DRAGDROP_E_INVALIDHWND);
    // Its parent is registered, but revoking doesn't climb to it as a drop does.
    EXPECT_EQ(RevokeDragDrop(inner), DRAGDROP_E_NOTREGISTERED);
}

TEST(ClipboardInMemory, KeepsWhatItWasGiven) {
    testdesk::start();
    EXPECT_FALSE(IsClipboardFormatAvailable(CF_TEXT));
    EXPECT_EQ(SetClipboardData(CF_TEXT, 1), 0u); // not open
    IDataObject* data =
        readOnlyData({CF_TEXT, 0xC123}, [](UINT) { return blockFrom(Content::text, "from an object"); });
    OleSetClipboard(data);
    // The one reference left is the clipboard's, which keeps the object alive from here on.
    EXPECT_EQ(data->Release(), 1u);

    OpenClipboard(1);
    EXPECT_FALSE(OpenClipboard(2));
    EXPECT_STREQ(static_cast<char*>(GlobalLock(GetClipboardData(0xC123))), "from an object");
    EXPECT_EQ(GetClipboardData(CF_HDROP), 0u);
    EmptyClipboard();
    // Emptying also withdraws what the object offered, not just plain blocks.
    EXPECT_EQ(GetClipboardData(CF_TEXT), 0u);
    HGLOBAL block = blockFrom(Content::text, "a block");
    // On success the clipboard owns the block, so the test doesn't free it.
    EXPECT_EQ(SetClipboardData(CF_TEXT, block), block);
    CloseClipboard();

    // The block was set without an object, yet it has to be readable through one.
    OleGetClipboard(&data);
    EXPECT_EQ(contentOf(data, Content::text), "a block");
    data->Release();
    OleSetClipboard(nullptr);
    EXPECT_FALSE(IsClipboardFormatAvailable(CF_TEXT));
}

} // namespace
