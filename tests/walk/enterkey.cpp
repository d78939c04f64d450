// The one rule of Enter: it presses the button with the black frame, and no other.
#include "tests/walk/rehearsal.h"
#include "tests/walk/walk.h"
#include "ui/table/tableview.h"
#include "ui/terminal/view.h"
#include "wtk/window/navigation.h"

using Text = std::string;

// The key press goes along with the question, so a control can answer for this very key.
// SendMessage returns after the answer, so a local MSG is enough; the cast needs a long as wide as
// a pointer.
bool wantsKey(IWindow* focused, unsigned key, long flags) {
    const MSG press{focused->getHandle(), WM_KEYDOWN, key, 1, 0, {}};
    return SendMessageA(press.hwnd, WM_GETDLGCODE, 0, reinterpret_cast<long>(&press)) & flags;
}

void Walk::checkEnterKey() {
    const Reference<IWindow> frame = front();
    const Reference<IWindow> first = IWindow::getFocusWindow();
    if (!frame || !first || !holdsFocus(frame) || !shownBelow<TerminalView>(frame).empty()) return;
    Rehearsal rehearsal({frame});
    expectKeys(); // also if a command's window has just closed by itself
    const auto check = [&](const char* after) {
        const Reference<IWindow> focused = IWindow::getFocusWindow();
        // Read before the stroke, since Enter may change the window.
        const Text framed = rehearsal.findFramed(frame);
        const bool opensRow = dynamic_cast<TableView*>(focused.get());
        // A table row or a control that wants the key itself uses Enter for its own purpose, so
        // the rule doesn't apply.
        if (opensRow || wantsKey(focused, VK_RETURN, DLGC_WANTALLKEYS)) return;
        testdesk::stroke(VK_RETURN);
        EXPECT_EQ(rehearsal.takePressed(), framed) << "Enter after " << after;
    };
    auto* button = castTo<IToolbarButton>(first);
    EXPECT_TRUE(!button || button->isDefault()) << "a button has the first focus: " << labelOf(first);
    check("opening");
    for (int key : {VK_UP, VK_DOWN}) {
        first->requestFocus();
        // Arrows that the first control uses itself, or that start on a button, prove nothing
        // about leaving the fields.
        if (castTo<IToolbarButton>(first) || wantsKey(first, key, DLGC_WANTARROWS | DLGC_WANTALLKEYS)) break;
        testdesk::stroke(key);
        EXPECT_FALSE(castTo<IToolbarButton>(IWindow::getFocusWindow())) << "an arrow has left the fields";
        check("an arrow");
    }
    for (ToolbarButton* button : shownBelow<ToolbarButton>(frame)) {
        // The label is inserted last, so a button that is disabled now can still be checked when
        // it is met enabled. The set outlives this call, and a label is checked once.
        if (!button->isEnabled() || !button->hasTabStop() || !checkedButtons.insert(labelOf(button)).second)
            continue;
        tryFocus(button, true);
        check("Tab");
    }
    first->requestFocus();
}
