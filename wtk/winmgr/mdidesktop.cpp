#include "wtk/winmgr/mdidesktop.h"

#include <algorithm>

#include "wtk/window/idc.h"
#include "wtk/window/navigation.h"
#include "wtk/winmgr/mdipane.h"

static MDIDesktop* desktop = nullptr; // the desktop's destructor clears this

MDIDesktop* createMDIDesktop() { return new MDIDesktop; }

MDIDesktop::MDIDesktop() { desktop = this; }

MDIDesktop::~MDIDesktop() {
    if (desktop == this) desktop = nullptr;
}

void MDIDesktop::realize(IWindow* parent) {
    createCanvas(parent, WS_CHILD | WS_CLIPCHILDREN, 0, true, nullptr);
}

// The frames are destroyed next. With the list empty, a closing frame activates no other frame.
void MDIDesktop::destroyed() {
    panes.clear();
    active = nullptr;
}

void MDIDesktop::add(IWindow* child) {
    if (auto* pane = castTo<MDIPane>(child)) panes.insert(panes.begin(), 1, pane);
    IWindow::add(child);
}

void MDIDesktop::remove(IWindow* child) {
    IWindow::remove(child);
    removePane(child);
}

void MDIDesktop::removePane(IWindow* pane) {
    const auto found = std::find(panes.begin(), panes.end(), pane);
    if (found == panes.end()) return;
    panes.erase(found);
    if (pane != active) return;
    active = nullptr;
    if (!panes.empty()) activatePane(panes[0]);
}

// Activation

IWindow* MDIDesktop::getActivePane() const { return active; }

void MDIDesktop::activatePane(IWindow* pane) {
    const Reference<IWindow> kept = pane;
    IWindow* focused = getFocusWindow();
    if (!focused || focused->getTopParent() != pane) pane->requestFocus();
    bringToFront(pane);
}

static void raise(IWindow* pane) {
    if (pane->isRealized()) SetWindowPos(pane->getHandle(), HWND_TOP, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE);
}

// What another frame held the mouse for ends, be it only a highlighted button: the user no longer sees it,
// and must not click it.
static void takeMouseFromOthers(IWindow* pane) {
    const HWND holder = GetCapture();
    IWindow* window = IWindow::findWindow(holder);
    IWindow* top = window ? window->getTopParent() : nullptr;
    if (top && top != pane && castTo<MDIPane>(top)) SendMessageA(holder, WM_CANCELMODE, 0, 0);
}

void MDIDesktop::bringToFront(IWindow* pane) {
    takeMouseFromOthers(pane);
    const auto found = std::find(panes.begin(), panes.end(), pane);
    if (found != panes.end()) {
        std::rotate(panes.begin(), found, found + 1);
        if (active) active->invalidateCaption();
        active = panes[0];
        active->invalidateCaption();
    }
    raise(pane);
}

// A platform window can only rise to the front, so the frames that are to lie above it rise after it.
void MDIDesktop::placeBelow(IWindow* pane, IWindow* above) {
    const auto placed = std::find(panes.begin(), panes.end(), pane);
    const auto upper = std::find(placed, panes.end(), above);
    if (upper == panes.end()) return;
    std::rotate(placed, placed + 1, upper + 1);
    for (auto each = upper + 1; each != panes.begin();) raise(*--each);
}

void MDIDesktop::onFocus() {
    if (active) active->requestFocus();
}

void MDIDesktop::closeActivePane() {
    if (active) active->destroy();
}

// Going forward, the top frame moves below all others. A lone frame is activated all the same, since the
// focus may have been outside it.
void MDIDesktop::cyclePanes(bool forward) {
    if (panes.empty()) return;
    if (forward) {
        std::rotate(panes.begin(), panes.begin() + 1, panes.end());
        for (unsigned i = panes.size() - 1; i-- > 0;) raise(panes[i]);
    }
    activatePane(forward ? panes[0] : panes.back());
}

// Places and painting

Point MDIDesktop::computeSize(int width, int height) {
    return {std::max(smallestSide, width == preferredSize ? 600 : width),
            std::max(smallestSide, height == preferredSize ? 450 : height)};
}

void MDIDesktop::layout() {
    const Rect area = getClientAreaBounds();
    for (MDIPane* pane : panes) pane->fitIntoDesktop(area);
}

bool MDIDesktop::onMsg(unsigned message, unsigned, long, long*) {
    if (message != WM_PAINT) return false;
    paintEmptyArea();
    return true;
}

void MDIDesktop::paintEmptyArea() {
    const Reference<IDC> dc = createPaintDC(this);
    if (!dc) return;
    Rect area = getClientAreaBounds();
    const SysColor color(COLOR_BTNSHADOW);
    dc->selectPen(createPen(color.brightness(70)));
    dc->drawTopLeftLines(area);
    dc->selectPen(createPen(color.brightness(130)));
    dc->drawBottomRightLines(area);
    dc->fillRect(area.narrow({1, 1, 1, 1}), createSolidBrush(color));
}

// The application's messages

static bool holdMouseOnBorder(const MSG& message) {
    if (GetCapture()) return false;
    IWindow* window = IWindow::findWindow(message.hwnd);
    auto* pane = window ? castTo<MDIPane>(window->getTopParent()) : nullptr;
    return pane && pane->holdMouse(window->toScreen(Point(message.lParam)));
}

static bool isMessageBoxActive() {
    return dynamic_cast<IButtonRing*>(IWindow::findWindow(GetActiveWindow()));
}

static bool processKey(int key, bool repeats) {
    if (!desktop || isHeld(VK_MENU) || isMessageBoxActive()) return false;
    if (key == VK_F6 || (key == VK_TAB && isHeld(VK_CONTROL)))
        desktop->cyclePanes(!isHeld(VK_SHIFT));
    else if (key == VK_F4 && !repeats)
        desktop->closeActivePane();
    else
        return false;
    return true;
}

bool processMDIKey(const MSG& message) {
    switch (message.message) {
    case WM_MOUSEMOVE:
        return holdMouseOnBorder(message);
    case WM_KEYDOWN:
    case WM_SYSKEYDOWN:
        return processKey(int(message.wParam), message.lParam & KEY_REPEATS);
    }
    return false;
}
