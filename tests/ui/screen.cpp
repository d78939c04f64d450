/*
 * Turns windows into texts and pointers that a test can compare, and types into the focused line.
 * The searches go through shownBelow, which lists a parent before its children; where one window
 * is wanted, the first in that order wins. The message box functions start from the active window
 * instead.
 */
#include "tests/ui/screen.h"

#include <algorithm>

#include "platform/testing.h"
#include "wtk/bars/statusbar.h"
#include "wtk/tabs/tabpane.h"
#include "wtk/widget/label.h"
#include "wtk/window/itoolbarbutton.h"
#include "wtk/winmgr/messagebox.h"

static void collectShown(IWindow* root, std::vector<IWindow*>& found) {
    for (IWindow* child = root->getChild(nullptr); child; child = root->getChild(child)) {
        // What is inside a hidden window can't be seen either, so the walk doesn't enter it.
        if (!child->isShown()) continue;
        found.push_back(child);
        collectShown(child, found);
    }
}

std::vector<IWindow*> shownBelow(IWindow* root) {
    std::vector<IWindow*> found;
    if (root) collectShown(root, found);
    return found;
}

std::string labelOf(IWindow* window) {
    const string text = window->getText();
    const bool tooltipTells =
        dynamic_cast<Label*>(window) || (text.empty() && castTo<IToolbarButton>(window));
    const Reference<IWindow> tooltip = tooltipTells ? window->getTooltipWindow({}) : nullptr;
    return (tooltip ? tooltip->getText() : text).c_str();
}

IWindow* findBelow(IWindow* root, const string& text) {
    for (IWindow* window : shownBelow(root))
        if (window->getText() == text && !castTo<IStatusBar>(window) && !castTo<ITabPane>(window))
            return window;
    return nullptr;
}

std::string listButtons(IWindow* root) {
    std::vector<IWindow*> all = shownBelow(root);
    std::erase_if(all, [](IWindow* one) { return !castTo<IToolbarButton>(one) || one->getText().empty(); });
    // Stable, so that buttons at the same height keep the order of the walk.
    std::ranges::stable_sort(all, {}, [](IWindow* one) { return one->getBounds().top; });
    std::string texts;
    for (IWindow* button : all) {
        const std::string text = button->getText().c_str();
        // An enabled default OK before a disabled Apply gives "OK* (Apply)".
        texts += (texts.empty() ? "" : " ") + (button->isEnabled() ? text : "(" + text + ")");
        if (castTo<IToolbarButton>(button)->isDefault()) texts += '*';
    }
    return texts;
}

std::string readStatusBar(IWindow* root) {
    for (IWindow* window : shownBelow(root)) {
        if (!castTo<IStatusBar>(window)) continue;
        std::string text = window->getText().c_str();
        std::ranges::replace(text, '\t', '|');
        return text;
    }
    return "(no status bar)";
}

IWindow* findMessageBox() {
    // A box that is open but not active isn't found.
    IWindow* active = IWindow::findWindow(GetActiveWindow());
    return dynamic_cast<IMessageBox*>(active) ? active : nullptr;
}

std::string readMessageBox() {
    IWindow* shown = findMessageBox();
    // The joined text is a temporary, but it lives until the returned string has been made from
    // it.
    return shown ? (shown->getText() + "|" + shown->getChild(nullptr)->getText()).c_str() : "";
}

Point placeIn(IWindow* window, const Point& offset) {
    return window->toScreen(window->getClientAreaBounds().corner() + offset);
}

void typeOver(const std::string& text) {
    // Shift+End selects the line from its start, so Backspace empties it even if nothing is typed
    // afterwards.
    testdesk::stroke(VK_HOME);
    testdesk::stroke(VK_END, true);
    testdesk::stroke(VK_BACK);
    testdesk::type(text);
}
