// The one rule of Enter: it presses the button with the black frame, and no other.
#include "tests/walk/walk.h"
#include "ui/table/tableview.h"
#include "ui/terminal/view.h"
#include "wtk/bars/toolbarbutton.h"
#include "wtk/window/navigation.h"

using Text = std::string;

static bool hasBlackFrame(ToolbarButton* button, const testdesk::Picture& window) {
    const Rect area = button->getBounds();
    const auto isBlack = [&](int x, int y) {
        return x >= 0 && y >= 0 && x < window.width && y < window.height && !window.at(x, y);
    };
    return isBlack(area.left + area.width() / 2, area.top) && isBlack(area.left, area.top + 4);
}

// Whether the field has a use of its own for the key.
static bool wantsKey(IWindow* focused, unsigned key, long flags) {
    const MSG press{focused->getHandle(), WM_KEYDOWN, key, 1, 0, {}};
    return SendMessageA(press.hwnd, WM_GETDLGCODE, 0, reinterpret_cast<long>(&press)) & flags;
}

namespace {

// While it lives, the buttons of a window only note that they were pressed.
class Rehearsal {
public:
    explicit Rehearsal(IWindow* frame) : buttons(shownBelow<ToolbarButton>(frame)) {
        for (ToolbarButton* button : buttons) {
            parts.push_back(
                {button, std::exchange(button->listener, nullptr), std::exchange(button->menu, nullptr)});
            button->listener =
                bindFunction([this, button](IEvent*) { pressed += labelOf(button) + " pressed"; });
        }
    }
    ~Rehearsal() {
        for (const Part& part : parts) {
            part.button->listener = part.listener;
            part.button->menu = part.menu;
        }
    }

    Text pressEnter() {
        pressed.clear();
        testdesk::stroke(VK_RETURN);
        return pressed;
    }
    Text framed() const {
        testdesk::settle();
        std::map<HWND, testdesk::Picture> windows;
        Text all;
        for (ToolbarButton* button : buttons) {
            const HWND window = button->getHandle();
            if (!windows.count(window)) windows[window] = testdesk::window(window);
            if (hasBlackFrame(button, windows[window])) all += labelOf(button) + " pressed";
        }
        return all;
    }

private:
    struct Part {
        Reference<ToolbarButton> button;
        Reference<EventListener> listener;
        Reference<IMenu> menu;
    };
    const std::vector<ToolbarButton*> buttons;
    std::vector<Part> parts;
    Text pressed;
};

} // namespace

void Walk::checkEnterKey() {
    const Reference<IWindow> frame = front();
    const Reference<IWindow> first = IWindow::getFocusWindow();
    if (!frame || !first || !holdsFocus(frame) || !shownBelow<TerminalView>(frame).empty()) return;
    Rehearsal rehearsal(frame);
    const auto check = [&](const char* after) {
        const Reference<IWindow> focused = IWindow::getFocusWindow();
        const Text framed = rehearsal.framed();
        const bool opensRow = dynamic_cast<TableView*>(focused.get());
        if (opensRow || wantsKey(focused, VK_RETURN, DLGC_WANTALLKEYS)) return;
        EXPECT_EQ(rehearsal.pressEnter(), framed) << "Enter after " << after;
    };
    auto* button = castTo<IToolbarButton>(first);
    EXPECT_TRUE(!button || button->isDefault()) << "a button has the first focus: " << labelOf(first);
    check("opening");
    for (int key : {VK_UP, VK_DOWN}) {
        first->requestFocus();
        if (castTo<IToolbarButton>(first) || wantsKey(first, key, DLGC_WANTARROWS | DLGC_WANTALLKEYS)) break;
        testdesk::stroke(key);
        EXPECT_FALSE(castTo<IToolbarButton>(IWindow::getFocusWindow())) << "an arrow has left the fields";
        check("an arrow");
    }
    for (ToolbarButton* button : shownBelow<ToolbarButton>(frame)) {
        if (!button->isEnabled() || !button->hasTabStop() || !checkedButtons.insert(labelOf(button)).second)
            continue;
        tryFocus(button, true);
        check("Tab");
    }
    first->requestFocus();
}
