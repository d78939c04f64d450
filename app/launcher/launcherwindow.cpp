#include "app/launcher/launcherwindow.h"

#include <algorithm>

#include "api/routing/proxy.h"
#include "wtk/widget/widgets.h"
#include "wtk/window/boundscontext.h"
#include "wtk/window/timer.h"

static constexpr int groupArrow = 2002, banner = 2006;
static constexpr int frame = 2; // above and below the rows
static constexpr int iconSize = 16;
static constexpr unsigned restTime = 200;

// Rows

LauncherList::LauncherList(IMenuEntry* group)
    : group(group), rowHeight(std::max(18, int(widgets::measureText(this, "X").y)) + 4),
      restListener(bindMember(this, &LauncherList::openHighlighted)) {}

Point LauncherList::computeSize(int, int) {
    constexpr int narrowest = 120, besideName = 43, sides = 6;
    int width = narrowest;
    for (unsigned i = 0; i < group->count(); ++i)
        width = std::max(width, widgets::measureText(this, group->child(i)->getName()).x + besideName);
    return clientAreaToFrame({width + sides, rowHeight * int(group->count()) + 2 * frame});
}

IMenuEntry* LauncherList::findRow(const Point& point) {
    if (!getClientAreaBounds().includes(point) || point.y < frame) return nullptr;
    return group->child((point.y - frame) / rowHeight);
}

void LauncherList::highlight(IMenuEntry* entry) {
    if (entry == highlighted) return;
    highlighted = entry;
    invalidate(false);
}

// The list that lies open beside this list

void LauncherList::openNext(IMenuEntry* entry) {
    if (next && entry == opened) return;
    closeNext();
    if (!entry || !entry->count()) return;
    opened = entry;
    next = new LauncherPopup(entry);
    next->setVisible(false);
    add(next);
    next->setBounds(nullptr, findPlaceBeside(entry, next->computeSize(0, 0)), 0);
    next->setVisible(true);
    next->update();
}

// The new list goes to the right of this list, or to the left where the screen has no room. It must not cover
// this list: lying under the mouse, it would take the release of the very click that opened it.
Rect LauncherList::findPlaceBeside(IMenuEntry* entry, const Point& size) {
    unsigned row = 0;
    while (row < group->count() && group->child(row) != entry) ++row;
    const Point left = toScreen({0, frame + int(row) * rowHeight});
    const int right = left.x + getClientAreaBounds().right;
    Rect place(Point(right, left.y), size);
    fitWindowInMonitor(place, size);
    if (place.left >= right) return place;
    place.moveBy(left.x - place.right, 0);
    fitWindowInMonitor(place, size);
    return place;
}

bool LauncherList::closeNext() {
    removeTimer(restListener, nullptr);
    opened = nullptr;
    const Reference<LauncherList> closing = std::exchange(next, nullptr);
    if (closing) closing->destroy();
    return closing;
}

// The mouse

bool LauncherList::moveTo(const Point& point) {
    const Point screen = toScreen(point);
    IMenuEntry* row = nullptr;
    if (next && next->moveTo(next->fromScreen(screen)))
        row = opened;
    else if (findWindowAt(screen) == this)
        row = findRow(point);
    if (row != highlighted) {
        highlight(row ? row : opened.get());
        removeTimer(restListener, nullptr);
        if (opensLists && highlighted.get() != opened) addTimer(restTime, restListener, nullptr, false);
    }
    return row;
}

bool LauncherList::pressAt(const Point& point) {
    if (next && next->pressAt(next->fromScreen(toScreen(point)))) return true;
    IMenuEntry* row = findRow(point);
    highlight(row);
    openNext(row);
    return row;
}

bool LauncherList::releaseAt(const Point& point, Reference<IMenuEntry>& picked) {
    if (next && next->releaseAt(next->fromScreen(toScreen(point)), picked)) return true;
    IMenuEntry* row = findRow(point);
    if (row && !row->count()) picked = row;
    return picked || (highlighted && !highlighted->count());
}

// Painting

void LauncherList::paintRows(IDC* dc, int left, int right) {
    const SysColor face(COLOR_BTNFACE);
    widgets::startText(dc, SysColor(COLOR_BTNTEXT));
    int top = frame;
    for (unsigned i = 0; i < group->count(); ++i, top += rowHeight) {
        IMenuEntry* entry = group->child(i);
        const string name = entry->getName();
        const int bottom = top + rowHeight;
        dc->textOut(left + 8, bottom - dc->getTextExtent(name).y - 4, name);
        if (entry->count())
            dc->drawSmallIcon(getClientAreaBounds().right - 19, top - 1 + (rowHeight - iconSize) / 2,
                              getBitmapIcon(groupArrow));
        dc->selectPen(createPen(face.brightness(115)));
        dc->drawLine(left, bottom - 1, right, bottom - 1);
        dc->selectPen(createPen(face.brightness(92)));
        dc->drawLine(left, bottom, right, bottom);
        if (entry == highlighted)
            dc->drawEdge({left - 1, top, right + 1, bottom + opensLists},
                         opensLists ? BDR_SUNKENOUTER : BDR_RAISEDINNER, BF_RECT);
    }
}

// A popup list

void LauncherPopup::realize(IWindow* parent) { createLightCanvas(parent, WS_POPUP, WS_EX_TOPMOST); }

void LauncherPopup::paint(IDC* dc) {
    const Rect area = getClientAreaBounds();
    widgets::fillFace(dc, area);
    paintRows(dc, 4, area.right - 4);
    dc->drawEdge(area, EDGE_RAISED, BF_RECT);
}

// The launcher

LauncherWindow::LauncherWindow(IMenuEntry* root) : LauncherList(root) { opensLists = false; }

void LauncherWindow::realize(IWindow* parent) { createLightCanvas(parent, WS_CHILD, 0); }

void LauncherWindow::entriesChanged() {
    if (!isShown()) return;
    const Point needed = computeSize(0, 0), size = getBounds().size();
    if (needed.x > size.x || needed.y > size.y) relayout();
    invalidate(false);
}

void LauncherWindow::paint(IDC* dc) {
    static const Reference<IBitmap> picture = loadBitmap(getModule(), banner);
    const Rect area = getClientAreaBounds();
    widgets::fillFace(dc, area);
    const Point size = dc->getBitmapSize(picture);
    const Rect place(Point(2, area.bottom - size.y), size);
    dc->drawBitmap(place, picture);
    vector<Color> colors;
    if (place.top > 2 && dc->getBitmapPixels(picture, {{0, 0}}, colors))
        dc->fillRect({place.left, 2, place.right, place.top}, createSolidBrush(colors[0]));
    paintRows(dc, place.right + 2, area.right - 2);

    const SysColor face(COLOR_BTNFACE);
    dc->selectPen(createPen(face.brightness(73)));
    dc->drawLine(0, 0, area.right, 0);
    dc->selectPen(createPen(face.brightness(112)));
    dc->drawLine(0, 1, area.right, 1);
}

bool LauncherWindow::onMsg(unsigned message, unsigned wParam, long lParam, long* result) {
    switch (message) {
    case WM_MOUSEMOVE:
        onMove(Point(lParam));
        return true;
    case WM_LBUTTONDOWN:
    case WM_RBUTTONDOWN:
    case WM_MBUTTONDOWN:
        onPress(message, wParam, Point(lParam));
        return true;
    case WM_LBUTTONDBLCLK:
    case WM_RBUTTONDBLCLK:
    case WM_MBUTTONDBLCLK:
        onPress(message - WM_LBUTTONDBLCLK + WM_LBUTTONDOWN, wParam, Point(lParam));
        return true;
    case WM_LBUTTONUP:
    case WM_RBUTTONUP:
    case WM_MBUTTONUP:
        onRelease(Point(lParam));
        return true;
    case WM_GETDLGCODE: {
        const auto* key = reinterpret_cast<const MSG*>(lParam);
        if (!key || key->message != WM_KEYDOWN || key->wParam != VK_ESCAPE) return false;
        *result = DLGC_WANTALLKEYS;
        return true;
    }
    default:
        return false;
    }
}

bool LauncherWindow::onKeyDown(int key, int) {
    if (key != VK_ESCAPE) return false;
    if (!closeNext()) endChoice();
    return true;
}

void LauncherWindow::onMove(const Point& point) {
    const bool inside = moveTo(point);
    if (opensLists) return; // during a choice the mouse stays captured
    if (inside)
        captureCursor();
    else
        releaseCursor();
}

// A press outside the lists ends the choice, and is then posted to the window under the mouse.
static void passOn(unsigned message, unsigned keys, const Point& screen) {
    const HWND window = WindowFromPoint(screen);
    if (!window) return;
    const long part = SendMessageA(window, WM_NCHITTEST, 0, screen.packed());
    Point inside = screen;
    ScreenToClient(window, &inside);
    if (part == HTCLIENT)
        PostMessageA(window, message, keys, inside.packed());
    else
        PostMessageA(window, message - WM_LBUTTONDOWN + WM_NCLBUTTONDOWN, part, screen.packed());
}

void LauncherWindow::onPress(unsigned message, unsigned keys, const Point& point) {
    constexpr unsigned dumpKeys = MK_SHIFT | MK_CONTROL;
    if (message == WM_LBUTTONDOWN && (keys & dumpKeys) == dumpKeys) {
        enableDebug(!isDebugging());
    } else if (pressAt(point)) {
        if (!hasFocus()) focusBefore = getFocusWindow();
        requestFocus(); // for Escape
        opensLists = true;
        captureCursor();
        invalidate(false);
    } else if (opensLists) {
        const Point screen = toScreen(point);
        endChoice();
        if (findWindowAt(screen) != this) passOn(message, keys, screen);
    }
}

void LauncherWindow::onRelease(const Point& point) {
    Reference<IMenuEntry> picked;
    if (!opensLists || !releaseAt(point, picked)) return;
    endChoice();
    if (picked) picked->activate(); // comes last, because the entry may destroy this window
}

void LauncherWindow::onCursorLost() {
    endChoice();
    highlight(nullptr);
}

void LauncherWindow::endChoice() {
    if (!opensLists) return;
    opensLists = false;
    highlight(nullptr);
    closeNext();
    releaseCursor();
    const Reference<IWindow> before = std::exchange(focusBefore, nullptr);
    if (before && hasFocus()) before->requestFocus();
}
