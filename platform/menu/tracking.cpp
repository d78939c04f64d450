#include <cctype>
#include <cstdlib>

#include "platform/loop.h"
#include "platform/menu/popup.h"
#include "platform/testing.h"
#include "platform/windows/timers.h"
#include "platform/windows/window.h"

namespace {

constexpr UINT restTime = 250;  // until the submenu of the item under the mouse opens
constexpr UINT scrollTime = 60; // between two steps while the mouse rests on a scroll mark

// An open menu with its open submenus. It takes all mouse and key input until something is chosen; timers,
// sockets and paints go on meanwhile.
class Tracker {
public:
    Tracker(HMENU menu, HWND owner, POINT at);
    UINT run();
    void choose(UINT id);
    HMENU getMenu() const { return menu; }

private:
    struct Level { // one open popup: the menu itself, or the submenu of an item in the level before
        HWND window;
        int openedBy;
    };

    void open(HMENU menu, const RECT& anchor, int openedBy);
    void openSubmenu(std::size_t level, bool selectFirst);
    void closeFrom(std::size_t level);
    void finish(UINT id);
    bool isOwnerBlocked() const;

    void take(const MSG& message);
    void moveTo(POINT at);
    void press(POINT at);
    void release(POINT at);
    void pressKey(int key, bool repeats);
    void pressLetter(int key);
    void pickSelected();
    static void followMouse(); // this and scrollOn are timer callbacks
    static void scrollOn();

    std::size_t levelAt(POINT at) const; // levels.size() when no popup lies there
    MenuPopup& popup(std::size_t level) const { return *MenuPopup::of(levels[level].window); }
    MenuPopup& last() const { return popup(levels.size() - 1); }
    static const MenuItem* selectedOf(const MenuPopup& popup);

    const HMENU menu;
    const HWND owner;
    std::vector<Level> levels;
    const POINT start = lastMousePosition();
    bool mayPick = false;   // releasing the click that opened the menu picks nothing, unless the mouse moved
    bool dismissed = false; // clicked outside: the menu is hidden, and waits for the button's release
    bool finished = false;
    UINT chosen = 0;
};

Tracker* current = nullptr;

Tracker::Tracker(HMENU menu, HWND owner, POINT at) : menu(menu), owner(owner) {
    open(menu, {at.x, at.y, at.x, at.y}, MenuPopup::none);
}

UINT Tracker::run() {
    if (levels.empty()) return 0;
    const HWND first = levels.front().window;
    InnerLoop inner;
    takeAllInput([this](const MSG& message) { take(message); });
    display().grabMouse(first);
    SetCursor(LoadCursorA(nullptr, IDC_ARROW));
    while (!finished && IsWindow(first) && !isOwnerBlocked()) { // the popup dies with its owner
        MSG message;
        if (!GetMessageA(&message, 0, 0, 0)) {
            PostQuitMessage(static_cast<int>(message.wParam)); // pass the quit on to the outer loops
            break;
        }
        DispatchMessageA(&message);
    }
    stopCallbackTimer(followMouse);
    stopCallbackTimer(scrollOn);
    takeAllInput(nullptr);
    display().grabMouse(0);
    closeFrom(0);
    // A mouse move for the window that is under the mouse now.
    inputQueue().mouseMoved(display().mousePosition(), GetTickCount());
    return chosen;
}

void Tracker::choose(UINT id) {
    const MenuItem* item = findMenuItem(menu, id, false);
    if (!id || (item && item->canBeChosen())) finish(id);
}

void Tracker::finish(UINT id) {
    chosen = id;
    finished = true;
    PostMessageA(0, WM_NULL, 0, 0); // wakes the loop
}

// Whether a message box has disabled the menu's owner meanwhile. The menu must then close: the input belongs
// to the box.
bool Tracker::isOwnerBlocked() const {
    Window* window = findWindow(owner);
    return window && !topOf(*window).isEnabled();
}

void Tracker::open(HMENU opened, const RECT& anchor, int openedBy) {
    const HWND window = MenuPopup::open(opened, owner, anchor, openedBy != MenuPopup::none);
    if (window) levels.push_back({window, openedBy});
}

void Tracker::closeFrom(std::size_t level) {
    while (levels.size() > level) {
        DestroyWindow(levels.back().window);
        levels.pop_back();
    }
}

const MenuItem* Tracker::selectedOf(const MenuPopup& popup) {
    return popup.selected() == MenuPopup::none ? nullptr : &popup.items[std::size_t(popup.selected())];
}

void Tracker::openSubmenu(std::size_t level, bool selectFirst) {
    const int item = popup(level).selected();
    const bool isOpen = level + 1 < levels.size() && levels[level + 1].openedBy == item;
    if (!isOpen) {
        closeFrom(level + 1);
        const MenuItem* selected = selectedOf(popup(level));
        if (selected && selected->submenu) open(selected->submenu, popup(level).placeOf(item), item);
    }
    if (selectFirst && level + 1 < levels.size())
        popup(level + 1).select(popup(level + 1).next(MenuPopup::none, 1));
}

std::size_t Tracker::levelAt(POINT at) const {
    const HWND window = WindowFromPoint(at);
    for (std::size_t level = 0; level < levels.size(); ++level)
        if (levels[level].window == window) return level;
    return levels.size();
}

void Tracker::take(const MSG& message) {
    if (finished || !IsWindow(levels.front().window)) return;
    if (dismissed) {
        if (!(message.wParam & (MK_LBUTTON | MK_RBUTTON | MK_MBUTTON))) finish(0);
        return;
    }
    switch (message.message) {
    case WM_MOUSEMOVE:
        return moveTo(message.pt);
    case WM_LBUTTONDOWN:
    case WM_MBUTTONDOWN:
    case WM_RBUTTONDOWN:
        return press(message.pt);
    case WM_LBUTTONUP:
    case WM_RBUTTONUP:
        return release(message.pt);
    case WM_MOUSEWHEEL:
        return last().scroll(static_cast<short>(HIWORD(message.wParam)) > 0 ? -1 : 1);
    case WM_KEYDOWN:
    case WM_SYSKEYDOWN:
        return pressKey(static_cast<int>(message.wParam), message.lParam & KEY_REPEATS);
    case WM_ACTIVATE:
        if (!message.wParam) finish(0); // the user went to another program
        return;
    case WM_CANCELMODE:
        finish(0);
    }
}

void Tracker::moveTo(POINT at) {
    if (std::abs(at.x - start.x) > 2 || std::abs(at.y - start.y) > 2) mayPick = true;
    const std::size_t level = levelAt(at);
    if (level == levels.size()) {
        last().select(MenuPopup::none);
        return;
    }
    for (std::size_t above = 0; above < level; ++above) popup(above).select(levels[above + 1].openedBy);
    const int item = popup(level).itemAt(at);
    const bool choosable = item != MenuPopup::none && popup(level).items[std::size_t(item)].canBeChosen();
    popup(level).select(choosable ? item : MenuPopup::none);
    startCallbackTimer(followMouse, restTime);
    if (popup(level).scrollMarkAt(at)) startCallbackTimer(scrollOn, scrollTime);
}

void Tracker::followMouse() {
    stopCallbackTimer(followMouse);
    const std::size_t level = current->levelAt(lastMousePosition());
    if (level < current->levels.size() && selectedOf(current->popup(level)))
        current->openSubmenu(level, false);
}

void Tracker::scrollOn() {
    const std::size_t level = current->levelAt(lastMousePosition());
    const int direction =
        level < current->levels.size() ? current->popup(level).scrollMarkAt(lastMousePosition()) : 0;
    if (direction)
        current->popup(level).scroll(direction);
    else
        stopCallbackTimer(scrollOn);
}

void Tracker::press(POINT at) {
    const std::size_t level = levelAt(at);
    if (level < levels.size()) {
        mayPick = true;
        moveTo(at);
        openSubmenu(level, false);
        return;
    }
    // A press outside the menu only closes it: neither the press nor its release reaches a window.
    dismissed = true;
    for (const Level& open : levels) ShowWindow(open.window, SW_HIDE);
}

void Tracker::release(POINT at) {
    const std::size_t level = levelAt(at);
    if (!mayPick || level == levels.size()) return;
    const MenuItem* item = selectedOf(popup(level));
    if (item && !item->submenu) finish(item->id);
}

void Tracker::pickSelected() {
    const MenuItem* item = selectedOf(last());
    if (item && item->submenu)
        openSubmenu(levels.size() - 1, true);
    else if (item)
        finish(item->id);
}

void Tracker::pressKey(int key, bool repeats) {
    MenuPopup& popup = last();
    switch (key) {
    case VK_UP:
        return popup.select(popup.next(popup.selected(), -1));
    case VK_DOWN:
        return popup.select(popup.next(popup.selected(), 1));
    case VK_HOME:
        return popup.select(popup.next(MenuPopup::none, 1));
    case VK_END:
        return popup.select(popup.next(MenuPopup::none, -1));
    case VK_RETURN:
        if (!repeats) pickSelected();
        return;
    case VK_RIGHT:
        if (selectedOf(popup) && selectedOf(popup)->submenu) pickSelected();
        return;
    case VK_LEFT:
        if (levels.size() > 1) closeFrom(levels.size() - 1);
        return;
    case VK_ESCAPE:
        return levels.size() > 1 ? closeFrom(levels.size() - 1) : finish(0);
    case VK_MENU:
    case VK_F10:
        return finish(0);
    default:
        if (!repeats) pressLetter(key);
    }
}

// Selects the next item whose marked letter (or first letter, if none is marked) is this key. When only one
// item matches, it is picked at once.
void Tracker::pressLetter(int key) {
    MenuPopup& popup = last();
    auto answers = [&](const MenuItem& item) {
        const std::size_t letter = item.mnemonic == std::string::npos ? 0 : item.mnemonic;
        return item.canBeChosen() && letter < item.text.size() &&
               std::toupper(static_cast<BYTE>(item.text[letter])) == key;
    };
    int count = 0;
    for (const MenuItem& item : popup.items) count += answers(item);
    if (!count) return;
    int item = popup.next(popup.selected(), 1);
    while (!answers(popup.items[std::size_t(item)])) item = popup.next(item, 1);
    popup.select(item);
    if (count == 1) pickSelected();
}

} // namespace

const Menu* getOpenMenu() { return current ? findMenu(current->getMenu()) : nullptr; }

void chooseFromOpenMenu(UINT id) {
    if (current) current->choose(id);
}

BOOL TrackPopupMenuEx(HMENU menu, UINT, int x, int y, HWND owner, void*) {
    if (current || !findMenu(menu) || !findWindow(owner)) return 0;
    Tracker tracker(menu, owner, {x, y});
    current = &tracker;
    const UINT chosen = tracker.run();
    current = nullptr;
    return static_cast<BOOL>(chosen);
}
