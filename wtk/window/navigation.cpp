/*
 * Decides where the keyboard focus goes and what Enter, Tab, the arrows, Escape and Ctrl+F4 do in
 * a top window. processNavigationKey() finds the toolkit window and the top window that a key
 * belongs to, and for a frame asks which keys the focused window wants before it acts; true means
 * that the message is used up. Moves of the focus search a held list of shown and enabled windows
 * in Tab order. Two static variables carry the last key and its top window from one press to the
 * next.
 */
#include "wtk/window/navigation.h"

#include <algorithm>

#include "wtk/window/ipageswitch.h"
#include "wtk/window/itoolbarbutton.h"
#include "wtk/window/iwindow.h"

// The windows that could take the focus. They are held, because a change of focus may destroy any of them.
using Candidates = vector<Reference<IWindow>>;

static Candidates getCandidates(IWindow* root) {
    vector<IWindow*> found;
    root->getVisibleChildren(found);
    Candidates held;
    held.reserve(found.size());
    for (IWindow* window : found) held.push_back(window);
    return held;
}

// What is typed next replaces the text of the field with the focus.
static void selectText(IWindow* window, bool alsoManyLines) {
    // requestFocus() may have been refused or may have led to a window further in, so the window
    // that has the focus now is used, if it lies inside.
    IWindow* const field = holdsFocus(window) ? IWindow::getFocusWindow() : nullptr;
    if (!field || !(field->getDialogCode(nullptr) & DLGC_HASSETSEL)) return;
    long result = 0;
    // 0 and -1 select the whole text. A field whose own onMsg handles this is done; a platform
    // control gets the message only if the caller asks for it.
    const bool isLine = field->onMsg(EM_SETSEL, 0, -1, &result);
    if (!isLine && alsoManyLines) field->sendMessage(EM_SETSEL, 0, -1);
}

bool tryFocus(IWindow* window, bool tabStops) {
    if (!window->isRealized()) return false; // destroyed since the candidates were listed
    // Tab goes to tab stops, the arrows to whatever doesn't call itself static. The final true
    // means that the window was asked, even if requestFocus() refused, and it ends the caller's
    // search.
    const bool takes = tabStops ? window->hasTabStop() : !(window->getDialogCode(nullptr) & DLGC_STATIC);
    if (!takes) return false;
    window->requestFocus();
    selectText(window, true);
    return true;
}

static bool isButton(IWindow* window) { return castTo<IToolbarButton>(window); }

bool moveFocus(IWindow* root, IWindow* current, bool forward, bool tabStops) {
    Candidates candidates = getCandidates(root);
    // The arrows pass over the buttons, unless they start on one.
    if (!tabStops && !isButton(current))
        candidates.erase(std::remove_if(candidates.begin(), candidates.end(), isButton), candidates.end());
    const unsigned count = candidates.size();
    if (!count) return false;
    unsigned start = 0;
    while (start < count && candidates[start].get() != current) ++start;
    // `current` isn't in the list, for instance because the root itself has the focus, so the
    // first window is tried before the others.
    if (start == count) {
        start = 0;
        if (tryFocus(candidates[0], tabStops)) return true;
    }
    // A step back is count - 1 forward, which keeps the unsigned index from falling below 0. With
    // 4 windows and start 1 the step is 3, and i runs through 0, 3 and 2 and ends at 1. A single
    // window is its own neighbour, so the loop doesn't run.
    const unsigned step = forward ? 1 : count - 1;
    for (unsigned i = (start + step) % count; i != start; i = (i + step) % count)
        if (tryFocus(candidates[i], tabStops)) return true;
    return false;
}

bool moveFocusFromFocused(IWindow* root, bool forward, bool tabStops) {
    const Reference<IWindow> focused = IWindow::getFocusWindow();
    return moveFocus(root, focused, forward, tabStops);
}

// A window counts as within itself. The walk goes on past top windows, so a dialog lies within the
// window that is its parent.
bool isWithin(const IWindow* window, const IWindow* around) {
    while (window && window != around) window = window->getParent();
    return window;
}

bool holdsFocus(IWindow* window) { return isWithin(IWindow::getFocusWindow(), window); }

static bool isDefaultButton(IWindow* window) {
    auto* button = castTo<IToolbarButton>(window);
    return button && button->isDefault();
}

static bool focusFirst(const Candidates& candidates, bool (*isWanted)(IWindow*)) {
    return std::any_of(candidates.begin(), candidates.end(),
                       [=](IWindow* one) { return isWanted(one) && tryFocus(one, true); });
}

static bool focusFirstField(const Candidates& candidates) {
    return focusFirst(candidates, [](IWindow* one) { return !isButton(one); });
}

void focusFirstChild(IWindow* window) {
    const Candidates candidates = getCandidates(window);
    for (IWindow* one : candidates)
        if (IWindow* const unready = one->findUnready()) { // another field may yet become the first
            unready->requestFocus();
            return;
        }
    if (!focusFirstField(candidates) && !focusFirst(candidates, isDefaultButton))
        focusFirst(candidates, isButton);
}

bool focusNextChild(IWindow* root, IWindow* current) { return moveFocus(root, current, true, false); }

void revealAndFocus(IWindow* window) {
    const Reference<IWindow> kept = window;
    // Goes from the inside out: with pages inside pages, the inner page is selected before the
    // outer one.
    for (Reference<IWindow> page = window; page && !page->isTopWindow(); page = page->getParent())
        if (auto* pages = castTo<IPageSwitch>(page->getParent())) pages->selectPage(page);
    window->requestFocus();
    selectText(window, false);
}

// Buttons

static IWindow* findDefaultButton(IWindow* top) {
    vector<IWindow*> windows;
    top->getVisibleChildren(windows);
    const auto* found = std::find_if(windows.begin(), windows.end(), isDefaultButton);
    return found == windows.end() ? nullptr : *found;
}

IToolbarButton* findEnterButton(IWindow* top) {
    // A button with the focus goes before the default button, but only if it lies in `top`: the
    // focus may be in another top window.
    IWindow* focused = IWindow::getFocusWindow();
    const bool isFocused =
        focused && isButton(focused) && focused->isEnabled() && focused->getTopParent() == top;
    return castTo<IToolbarButton>(isFocused ? focused : findDefaultButton(top));
}

void invalidateDefaultButton(IWindow* top) {
    if (IWindow* button = top ? findDefaultButton(top) : nullptr) button->invalidate(false);
}

void returnToField(IWindow* button, IWindow* field) {
    const Reference<IWindow> top = button->getTopParent(), kept = field;
    if (!top) return;
    const Candidates candidates = getCandidates(top);
    // What the button did may have closed, hidden or disabled the field. The first field that
    // takes the focus then gets it.
    const bool isThere = std::find(candidates.begin(), candidates.end(), kept) != candidates.end();
    if (isThere && !isButton(kept))
        kept->requestFocus();
    else
        focusFirstField(candidates);
}

// The keys

namespace {

bool pressButton(IWindow* top, bool repeats) {
    const Reference<IToolbarButton> pressed = findEnterButton(top);
    // Repeats of a held Enter count as handled but don't click again. The reference keeps the
    // button alive during click(), which may close its form.
    if (pressed && !repeats) pressed->click();
    return pressed;
}

bool switchPage(IWindow* top) {
    for (IWindow* window : getCandidates(top)) {
        if (auto* pages = castTo<IPageSwitch>(window)) {
            pages->selectNextTab(!isHeld(VK_SHIFT));
            return true;
        }
    }
    return false;
}

// When there is no other tab stop, the focus stays where it is, and Tab still counts as handled.
bool moveToTabStop(IWindow* top) {
    if (moveFocusFromFocused(top, !isHeld(VK_SHIFT), true)) return true;
    const IWindow* focused = IWindow::getFocusWindow();
    return focused && focused->hasTabStop();
}

// The toolkit's window that a key goes to. For a control that isn't the toolkit's, that is the nearest
// toolkit window around the control.
IWindow* findKeyWindow(HWND handle) {
    for (; handle; handle = GetParent(handle)) {
        if (IWindow* window = IWindow::findWindow(handle)) return window;
        // GetParent() gives a popup's owner, so without this stop the keys of a foreign dialog
        // would act on the window behind it.
        if (!(GetWindowLongA(handle, GWL_STYLE) & WS_CHILD)) return nullptr;
    }
    return nullptr;
}

// The platform would answer for a heavy window itself.
long askDialogCode(const MSG& message) {
    IWindow* focused = IWindow::getFocusWindow();
    if (focused && focused->isRealized() && focused->getHandle() == message.hwnd)
        return focused->getDialogCode(&message);
    return SendMessageA(message.hwnd, WM_GETDLGCODE, 0, reinterpret_cast<long>(&message));
}

bool giveToMouseHolder(const MSG& message) {
    if (message.message < WM_KEYFIRST || message.message > WM_KEYLAST) return false;
    const Reference<IWindow> holder = IWindow::findWindow(GetCapture());
    // While such a window holds the mouse, no key gets past it. It hears of WM_KEYDOWN only;
    // releases, characters and Alt combinations are swallowed.
    if (!holder || !(holder->getDialogCode(&message) & DLGC_WANTEVERYKEY)) return false;
    if (message.message == WM_KEYDOWN) holder->onKeyDown(int(message.wParam), int(message.lParam));
    return true;
}

bool processRingKey(IButtonRing* ring, const MSG& message) {
    const int key = int(message.wParam);
    const bool isArrow = key >= VK_LEFT && key <= VK_DOWN;
    if (key == VK_TAB)
        ring->focusNextButton(!isHeld(VK_SHIFT));
    else if (isArrow && !(askDialogCode(message) & (DLGC_WANTALLKEYS | DLGC_WANTARROWS)))
        ring->focusNextButton(key == VK_RIGHT || key == VK_DOWN);
    else
        return false;
    return true;
}

// Whether the top window that got a held key's press has gone: the repeats are meant for no other.
bool outlivesItsWindow(const MSG& keyPress, IWindow* top) {
    static HWND pressedIn = 0;
    if (isModifier(int(keyPress.wParam))) return false;
    // Example: a key closes a dialog and stays down. Its repeats now reach the window behind, but
    // pressedIn still names the closed dialog, so they are dropped. The next new press sets
    // pressedIn afresh.
    if (keyPress.lParam & KEY_REPEATS) return pressedIn && !IsWindow(pressedIn);
    pressedIn = top ? top->getHandle() : 0;
    return false;
}

// A quick typist presses a key before he lets go of the last one, which a check box awaits to switch. But the
// new key may already close its form.
void endLastPress(const MSG& keyPress) {
    static int lastKey = 0;
    const int key = int(keyPress.wParam);
    if (keyPress.lParam & KEY_REPEATS || isModifier(key)) return;
    const int ended = std::exchange(lastKey, key);
    const Reference<IWindow> focused = IWindow::getFocusWindow();
    // Example: Space is still down on a check box when Enter is pressed. The box is told of the
    // release first, so Enter finds it switched.
    if (focused && isHeld(ended)) focused->onKeyUp(ended, 0);
}

} // namespace

bool processNavigationKey(const MSG& message) {
    if (giveToMouseHolder(message)) return true;
    if (message.message == WM_LBUTTONDOWN) expectKeys();
    const bool isSystem = message.message == WM_SYSKEYDOWN;
    if (message.message != WM_KEYDOWN && !isSystem) return false;
    // Comes before the windows are looked up, because this release may close the form;
    // findKeyWindow() then gives null for the dead handle.
    endLastPress(message);
    IWindow* window = findKeyWindow(message.hwnd);
    const Reference<IWindow> top = window ? window->getTopParent() : nullptr;
    // Asked before the returns below, because it also records the window of a new press.
    const bool isLeftOver = outlivesItsWindow(message, top);
    if (isSystem) return isLeftOver;
    auto* ring = dynamic_cast<IButtonRing*>(top.get());
    if (isStray(message, ring) || isLeftOver) return true;
    if (ring) return processRingKey(ring, message);
    if (!top || !top->cast(frameCastId)) return false;

    const long code = askDialogCode(message);
    const bool wantsAll = code & DLGC_WANTALLKEYS, repeats = message.lParam & KEY_REPEATS;
    const int key = int(message.wParam);
    switch (key) {
    case VK_RETURN:
        return !wantsAll && pressButton(top, repeats);
    case VK_TAB:
        if (wantsAll || code & DLGC_WANTTAB) return false;
        return isHeld(VK_CONTROL) ? switchPage(top) : moveToTabStop(top);
    case VK_LEFT:
    case VK_UP:
    case VK_RIGHT:
    case VK_DOWN:
        if (wantsAll || code & DLGC_WANTARROWS) return false;
        return moveFocusFromFocused(top, key == VK_RIGHT || key == VK_DOWN, false);
    case VK_ESCAPE:
        // A held Escape closes one frame only: its repeats are used up without effect.
        if (!wantsAll && !repeats) top->destroy();
        return !wantsAll;
    case VK_F4:
        // Plain F4 is left to the window. With Ctrl it closes the frame even if the window wants
        // all keys.
        if (!isHeld(VK_CONTROL)) return false;
        if (!repeats) top->destroy();
        return true;
    }
    return false;
}
