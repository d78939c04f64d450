/*
 * Tests dragging from one process to another over X11, through the same calls that a Windows
 * program would use. The mouse is moved from inside the source's feedback, because DoDragDrop
 * doesn't return before the drag is over. A forked program registers the target and leaves what it
 * received in shared memory.
 */
#include <sys/mman.h>

#include <cstring>

#include "platform/desktop.h"
#include "platform/exchange/data.h"
#include "tests/platform/dragdouble.h"
#include "tests/platform/windowclass.h"
#include "tests/platform/x11/server.h"

using namespace std::string_literals;

namespace {

// Blocks until there is a message and tells which one it was, so that callers can wait for a
// certain kind. Loops that must go on without input need a timer.
UINT runOne() {
    MSG message;
    GetMessageA(&message, 0, 0, 0);
    DispatchMessageA(&message);
    return message.message;
}

HWND open(int x, int y) {
    registerClass("window", DefWindowProcA, 0, COLOR_WINDOW + 1);
    HWND window = CreateWindowExA(0, "window", "", WS_CAPTION, x, y, 200, 200, 0, 0, nullptr, nullptr);
    ShowWindow(window, SW_SHOWNORMAL);
    while (runOne() != WM_PAINT) { // it is on the screen then
    }
    return window;
}

// Owning this selection is how a compositing manager for screen 0 makes itself known. Nothing is
// blended here, the display is only led to believe that it could be.
void playCompositor(User& user) {
    const char name[] = "_NET_WM_CM_S0";
    auto* selection =
        xcb_intern_atom_reply(user.xcb, xcb_intern_atom(user.xcb, false, sizeof name - 1, name), nullptr);
    xcb_set_selection_owner(user.xcb, user.root, selection->atom, XCB_CURRENT_TIME);
    std::free(selection);
    user.getFocus(); // the server has done it then
}

// What another process writes and we read
class SharedText {
public:
    std::string get() const { return text; }
    // Text beyond 999 bytes is cut. The last byte of the mapping stays zero, and strncpy fills up
    // with zeros, so nothing of a longer earlier text remains.
    void set(const std::string& now) { std::strncpy(text, now.c_str(), 999); }

private:
    // Must be mapped before the fork, or the two processes would not have the same memory.
    char* const text =
        static_cast<char*>(mmap(nullptr, 1000, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
};

// Returns only when the program has received the press, as a drag begins with the button down.
void pressInNewWindow(User& user) {
    open(100, 100);
    user.moveTo(150, 150);
    user.press();
    while (runOne() != WM_LBUTTONDOWN) {
    }
}

// The user drags from one program and drops on the other as soon as that one would take the data. The
// image at the mouse is not in the way.
TEST(X11Drag, BringsTextAndFilesToAnotherProgram) {
    Server server;
    SharedText taken;
    OtherProgram other([&] {
        setDisplay(openX11Display());
        OleInitialize(nullptr);
        Target target;
        target.take = [&](IDataObject* data) {
            std::string files = contentOf(data, Content::files).value_or("no files");
            // c_str() ends at the first zero, which leaves the first name of a list whose names
            // end in zeros.
            taken.set(contentOf(data, Content::text).value_or("no text") + ", " + files.c_str());
        };
        RegisterDragDrop(open(400, 100), &target);
        SetTimer(0, 0, 20, nullptr);
        bool ready = false;
        for (;;) {
            runOne();
            // Reports once, after the first message, when the target is registered and the loop is
            // running.
            if (!std::exchange(ready, true)) OtherProgram::isReady();
        }
    });

    setDisplay(openX11Display());
    OleInitialize(nullptr);
    User user;
    pressInNewWindow(user);

    Source source;
    int answers = 0;
    // Each answer other than copy moves the mouse by one pixel, to 451, 452 and so on within the
    // target's window, so that there is a new position to ask about. The first copy drops.
    source.feedback = [&](DWORD effect) {
        if (effect == DROPEFFECT_COPY) return user.release();
        user.moveTo(450 + ++answers, 150);
    };
    IDataObject* data = readOnlyData({CF_TEXT, CF_HDROP}, [](UINT format) {
        return format == CF_TEXT ? blockFrom(Content::text, "caf\xE9")
                                 : blockFrom(Content::files, "/tmp/a b\0"s);
    });
    playCompositor(user);
    ASSERT_TRUE(display().canBlend());
    giveDragImage(data);
    DWORD effect = 0;
    EXPECT_EQ(DoDragDrop(data, &source, DROPEFFECT_COPY, &effect), DRAGDROP_S_DROP);
    EXPECT_EQ(effect, DROPEFFECT_COPY);
    data->Release();

    SetTimer(0, 0, 20, nullptr);
    // The text may arrive after the drag has ended. The timer wakes the loop each 20 ms, so it
    // gives up after about 4 seconds at most.
    for (int i = 0; i < 200 && taken.get().empty(); ++i) runOne();
    EXPECT_EQ(taken.get(), "caf\xE9, /tmp/a b");
}

// This desktop can't blend.
TEST(X11Drag, ShowsItsImageBelowTheMouseWithoutTheClearPart) {
    Server server;
    setDisplay(openX11Display());
    OleInitialize(nullptr);
    User user;
    pressInNewWindow(user);

    const auto data = Held<IDataObject>::adopt(readOnlyData({}, nullptr));
    giveDragImage(data.get());
    Source source;
    int moves = 0;
    std::uint32_t image = 0, stripe = 0, window = 0;
    // Looks 20 pixels below the mouse until the image is there. Going between 150 and 151 makes
    // each step a real movement, and after 5000 steps the button is released anyway, so the drag
    // ends and the test fails below.
    source.feedback = [&](DWORD) {
        if (image == dragImageColor) return;
        image = user.pixel(150, 170);
        stripe = user.pixel(157, 170);
        window = user.pixel(150, 150);
        if (image == dragImageColor || ++moves == 5000) return user.release();
        user.moveTo(150, 150 + moves % 2);
    };
    DWORD effect = 0;
    DoDragDrop(data.get(), &source, DROPEFFECT_COPY, &effect);
    EXPECT_EQ(image, dragImageColor);
    // The clear part of the image must show the window's own color, even without blending.
    EXPECT_EQ(stripe, window);
}

} // namespace
