#include <algorithm>
#include <utility>

#include "base/eventlistener.h"
#include "wtk/drawing/drawingobjects.h"
#include "wtk/winmgr/mdidesktop.h"
#include "wtk/winmgr/mdipane.h"

// How the mouse moves, sizes, maximises and closes a frame.

bool MDIPane::onMsg(unsigned message, unsigned wParam, long lParam, long*) {
    const Point point(lParam);
    switch (message) {
    case WM_LBUTTONDOWN:
        return onPress(point);
    case WM_LBUTTONDBLCLK:
        return onDoubleClick(point);
    case WM_MOUSEMOVE:
        if (!(wParam & MK_LBUTTON)) end(); // the button was released over another window
        return onMove(point);
    case WM_LBUTTONUP:
        return onRelease(point);
    case WM_PAINT:
        paintFrame();
        return true;
    }
    return false;
}

static bool any(const Point& edges) { return edges.x || edges.y; }

// The border is a band along each edge. The bands are thinner where the caption needs the room. A point in a
// band that lies within 16 pixels of a corner counts for both edges of that corner.
Point MDIPane::hitTestBorder(const Point& point) {
    const Rect area = getClientAreaBounds();
    if (maximized || !area.includes(point)) return {};
    const auto find = [&](int across, int down) {
        const auto side = [](int position, int length, int band) {
            return position < band ? -1 : position >= length - band ? 1 : 0;
        };
        return Point(side(point.x, area.right, across), side(point.y, area.bottom, down));
    };
    const Caption caption = getCaption();
    const bool onCaption = caption.area.includes(point);
    const bool wide = onCaption && !caption.closeButton.includes(point);
    return any(find(wide ? 8 : 6, onCaption ? 6 : 8)) ? find(16, 16) : Point();
}

bool MDIPane::holdMouse(const Point& screen) {
    const Point point = fromScreen(screen);
    if (!any(hitTestBorder(point))) return false;
    captureCursor();
    SetCursor(getCursor(point)->getHandle());
    return true;
}

ICursor* MDIPane::getCursor(const Point& point) {
    if (action == Action::moving) return getSystemCursor(IDC_SIZEALL);
    if (action == Action::closing) return getSystemCursor(IDC_ARROW);
    const Point shown = action == Action::sizing ? edges : hitTestBorder(point);
    if (!any(shown)) return getSystemCursor(IDC_ARROW);
    if (!shown.y) return getSystemCursor(IDC_SIZEWE);
    if (!shown.x) return getSystemCursor(IDC_SIZENS);
    return getSystemCursor(shown.x == shown.y ? IDC_SIZENWSE : IDC_SIZENESW);
}

// From the press to the release

bool MDIPane::onPress(const Point& point) {
    if (auto* desktop = castTo<MDIDesktop>(getParent())) desktop->activatePane(this);
    if (!isRealized()) return true; // the window that lost the focus has closed this frame
    edges = hitTestBorder(point);
    if (any(edges)) return begin(Action::sizing, point);
    const Caption caption = getCaption();
    if (!caption.area.includes(point) || isOnCaptionWidget(point)) return false;
    if (caption.closeButton.includes(point)) return begin(Action::closing, point);
    if (caption.maximizeButton.includes(point)) return begin(Action::maximizing, point);
    return maximized || begin(Action::moving, point);
}

bool MDIPane::isOnCaptionWidget(const Point& point) {
    return captionWidget && captionWidget->getBounds().includes(point);
}

bool MDIPane::begin(Action begun, const Point& point) {
    end();
    action = begun;
    anchor = toScreen(point);
    startBounds = getBounds();
    captureCursor();
    if (action == Action::moving)
        moveCursorTimer =
            addTimer(GetDoubleClickTime(), bindMember(this, &MDIPane::showMoveCursor), nullptr, false);
    else if (action != Action::sizing)
        invalidateCaption();
    return true;
}

void MDIPane::end() {
    removeTimerByID(std::exchange(moveCursorTimer, noTimer));
    if (action == Action::none) return;
    action = Action::none;
    releaseCursor();
    invalidateCaption();
}

void MDIPane::onCursorLost() {
    const Action ended = action;
    end();
    if (ended == Action::moving || ended == Action::sizing) place(startBounds);
    closeHot = maximizeHot = false;
    invalidateCaption();
}

// Shows the move cursor when the caption is held without moving; a move shows that cursor at once.
void MDIPane::showMoveCursor(IEvent*) {
    moveCursorTimer = noTimer;
    SetCursor(getSystemCursor(IDC_SIZEALL)->getHandle());
}

bool MDIPane::onRelease(const Point& point) {
    const Action ended = action;
    end();
    if (ended == Action::closing && getCaption().closeButton.includes(point)) destroy();
    if (ended == Action::maximizing) maximize(!maximized);
    return ended != Action::none;
}

bool MDIPane::onDoubleClick(const Point& point) {
    const Caption caption = getCaption();
    if (!caption.area.includes(point) || isOnCaptionWidget(point) || caption.closeButton.includes(point) ||
        caption.maximizeButton.includes(point))
        return false;
    maximize(!maximized);
    return true;
}

bool MDIPane::onMove(const Point& point) {
    if (action == Action::moving)
        moveTo(toScreen(point));
    else if (action == Action::sizing)
        sizeTo(toScreen(point));
    else if (action != Action::closing)
        updateHot(point);
    return action != Action::none;
}

// The frame captures the mouse while a button is highlighted or the sizing cursor shows, so that it notices
// when the mouse leaves.
void MDIPane::updateHot(const Point& point) {
    const Caption caption = getCaption();
    const auto update = [&](bool& hot, const Rect& button) {
        if (hot != button.includes(point)) invalidate(button, false);
        hot = button.includes(point);
    };
    update(closeHot, caption.closeButton);
    update(maximizeHot, caption.maximizeButton);
    if (action == Action::none && !closeHot && !maximizeHot && !any(hitTestBorder(point)))
        releaseCursor();
    else if (!GetCapture())
        captureCursor();
}

// The frame stops where its caption would get out of reach, and follows again when the mouse comes back.
void MDIPane::moveTo(const Point& screen) {
    const Point desktop = getParent()->getClientAreaBounds().size();
    Rect bounds = getBounds();
    Point distance = screen - anchor;
    distance.x =
        std::min(std::max(distance.x, reachLeft - bounds.right), desktop.x - bounds.left - reachRight);
    distance.y = std::min(std::max(distance.y, -bounds.top), desktop.y - bounds.top - getCaptionHeight());
    anchor = anchor + distance;
    bounds.moveBy(distance.x, distance.y);
    place(bounds);
}

// Only the dragged edges move: not beyond the desktop, not so far that the frame falls below its smallest
// size, and not so far that its caption gets out of reach, which comes first.
void MDIPane::sizeTo(const Point& screen) {
    const Rect area = getParent()->getClientAreaBounds();
    const Point smallest = computeSize(0, 0);
    const Point distance = screen - anchor;
    Rect bounds = startBounds;
    if (edges.x < 0)
        bounds.left = std::min({std::max(bounds.left + distance.x, area.left), bounds.right - smallest.x,
                                area.right - reachRight});
    if (edges.x > 0)
        bounds.right = std::max({std::min(bounds.right + distance.x, area.right), bounds.left + smallest.x,
                                 area.left + reachLeft});
    if (edges.y < 0)
        bounds.top = std::max(area.top, std::min({bounds.top + distance.y, bounds.bottom - smallest.y,
                                                  area.bottom - getCaptionHeight()}));
    if (edges.y > 0)
        bounds.bottom = std::max(std::min(bounds.bottom + distance.y, area.bottom), bounds.top + smallest.y);
    place(bounds);
}

void MDIPane::place(const Rect& bounds) {
    if (bounds == getBounds()) return;
    setBounds(nullptr, bounds, SWP_DEFERERASE);
    restoreBounds = bounds;
    staysWhole = false;
    getParent()->update();
}
