#include "ui/view/focuskeeper.h"

#include <algorithm>

#include "wtk/edit/icombobox.h"
#include "wtk/window/itoolbarbutton.h"
#include "wtk/window/navigation.h"

static vector<IWindow*> listShown(IWindow* top) {
    vector<IWindow*> windows;
    top->getVisibleChildren(windows);
    return windows;
}

FocusKeeper::FocusKeeper(IWindow* part) {
    if (!holdsFocus(part)) return;
    top = part->getTopParent();
    if (!top) return;
    IWindow* const focused = IWindow::getFocusWindow();
    for (IWindow* window : listShown(top)) {
        if (window == focused) break;
        if (window->hasTabStop() || holdsFocus(window)) before.push_back(window);
    }
}

// Toolbar buttons are left out: who goes on typing must not press one.
static bool focusField(IWindow* window) {
    const Reference<IWindow> kept = window;
    return !castTo<IToolbarButton>(window) && tryFocus(window, true);
}

// The platform gives no key to a disabled window of its own, as a field of many lines is.
static bool doKeysArrive() {
    IWindow* const focused = IWindow::getFocusWindow();
    return focused && IsWindowEnabled(focused->getHandle());
}

FocusKeeper::~FocusKeeper() {
    if (!top || !top->isRealized() || doKeysArrive()) return;
    const vector<IWindow*> windows = listShown(top);
    unsigned place = 0; // behind the nearest window before the lost one that is still there
    for (unsigned i = before.size(); i-- > 0 && !place;) {
        const auto* found = std::find(windows.begin(), windows.end(), before[i].get());
        if (found != windows.end()) place = unsigned(found - windows.begin()) + 1;
    }
    for (unsigned i = place; i < windows.size(); ++i)
        if (focusField(windows[i])) return;
    for (unsigned i = place; i-- > 0;)
        if (focusField(windows[i])) return;
    focusFirstChild(top); // there are only buttons
}

bool hasOpenList(IWindow* part) {
    if (!holdsFocus(part)) return false;
    IWindow* box = IWindow::getFocusWindow(); // or the text edit in the box
    while (box && !castTo<IComboBox>(box)) box = box->getParent();
    return box && castTo<IComboBox>(box)->isDroppedDown();
}
