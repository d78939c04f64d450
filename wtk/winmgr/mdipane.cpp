#include "wtk/winmgr/mdipane.h"

#include <algorithm>

#include "base/eventlistener.h"
#include "wtk/window/idc.h"
#include "wtk/window/navigation.h"
#include "wtk/window/panes.h"
#include "wtk/winmgr/mdidesktop.h"

using namespace panes;

static constexpr Insets border{3, 3, 4, 4}; // around caption and content

MDIPane* createMDIPane(const string& title, IIcon*, int horizontalGap, int verticalGap) {
    return new MDIPane(title, horizontalGap, verticalGap);
}

MDIPane::MDIPane(const string& title, int horizontalGap, int verticalGap)
    : content(createSurroundedPane(horizontalGap, verticalGap)) {
    IWindow::setText(title);
    setVisible(false);
    add(content);
}

void* MDIPane::cast(unsigned id) {
    if (id == castId) return this;
    if (id == ISurroundedPane::castId) return static_cast<ISurroundedPane*>(this);
    return id == IWindow::castId ? IWindow::cast(id) : content->cast(id);
}

void MDIPane::realize(IWindow* parent) {
    createCanvas(parent, WS_CHILD | WS_CLIPSIBLINGS | WS_CLIPCHILDREN, 0, true, nullptr);
}

void MDIPane::destroyed() {
    removeTimerByID(moveCursorTimer);
    lastFocused = nullptr;
}

void MDIPane::activate() {
    if (!hasFocus()) lastFocused = getFocusWindow();
    if (auto* desktop = castTo<MDIDesktop>(getParent())) desktop->bringToFront(this);
}

void MDIPane::onFocus() {
    if (lastFocused && lastFocused->isRealized() && lastFocused->isShown()) lastFocused->requestFocus();
    if (hasFocus()) focusFirstChild(content);
}

// The caption. A title that is too long for the frame is cut, so that the buttons stay within reach.

int MDIPane::getCaptionHeight() {
    const Reference<IDC> dc = createWindowDC(this);
    if (!dc) return 0;
    dc->selectFont(getDefaultGUIFont());
    const int title = dc->getTextExtent(getText()).y + 8;
    return captionWidget ? std::max<int>(title, natural(captionWidget).y + 4) : title;
}

MDIPane::Caption MDIPane::getCaption() {
    const Rect area({2, 2}, {getClientAreaBounds().width() - 4, getCaptionHeight()});
    const auto button = [&](int fromRight) {
        return Rect({area.right - fromRight, area.top - 1 + (area.height() - 13) / 2}, {15, 15});
    };
    return {area, button(18), button(35)};
}

void MDIPane::invalidateCaption() { invalidate(getCaption().area.extend({1, 1, 1, 0}), false); }

void MDIPane::setText(const string& text) {
    IWindow::setText(text);
    invalidate(getCaption().area, false);
}

void MDIPane::setCaptionWidget(IWindow* widget) {
    captionWidget = widget;
    if (widget) add(widget);
    layout();
}

// Sizes

void MDIPane::layout() {
    if (restoreBounds.size() == Point()) restoreBounds = getBounds();
    Rect inner = getClientAreaBounds();
    inner.narrow(border);
    if (captionWidget)
        captionWidget->setBounds(nullptr, {inner.corner() + Point(1, 1), natural(captionWidget)}, 0);
    inner.top += getCaptionHeight();
    content->setBounds(nullptr, inner, 0);
}

Point MDIPane::computeSize(int width, int height) {
    const Point around(border.left + border.right, border.top + border.bottom + getCaptionHeight());
    const Point size = content->computeSize(inside(width, around.x), inside(height, around.y));
    return smaller(size + around, {getMostWidth(width), largest});
}

// A form that shows a long text from outside would ask for more than the desktop has, and its buttons would
// be out of reach. Only the user may make a frame wider than the desktop.
int MDIPane::getMostWidth(int offered) {
    const int room = castTo<MDIDesktop>(getParent()) ? getParent()->getClientAreaBounds().width() : 0;
    const bool isLaidOut = room >= MDIDesktop::smallestSide;
    return offered == largest || !isLaidOut ? largest : std::max(room, offered);
}

void MDIPane::doRelayout() {
    if (!relayoutWaits) addTimer(1, bindCounted(this, &MDIPane::relayoutNow), nullptr, false);
    relayoutWaits = true;
}

// A form may get its tables only with the router's first answer, and then grows to its least size. If the
// frame is still centred, as it was opened, it gets the size and the place that it would have had if the
// tables had been there from the start.
static void openAsFilled(IWindow* frame, const Rect& before) {
    if (frame->getBounds().width() <= before.width()) return;
    const Point area = frame->getParent()->getClientAreaBounds().size();
    const auto inTheMiddle = [&](const Point& size) {
        return Rect(larger({(area.x - size.x) / 2, (area.y - size.y) / 2}, {0, 0}), size);
    };
    if (before != inTheMiddle(before.size())) return;
    const Point offer = smaller(frame->computeSize(IWindow::preferredSize, IWindow::preferredSize), area);
    const Point least = frame->getBounds().size(), wanted = frame->computeSize(offer.x, offer.y);
    if (wanted.x > least.x) frame->setBounds(nullptr, inTheMiddle(larger(wanted, least)), 0);
}

void MDIPane::relayoutNow(IEvent*) {
    relayoutWaits = false;
    if (!isRealized()) return;
    const Rect before = getBounds();
    IWindow::doRelayout();
    if (maximized) return;
    if (castTo<MDIDesktop>(getParent())) {
        openAsFilled(this, before);
        makeRoomAfterGrowing(before);
    }
    restoreBounds = getBounds();
}

// A form that grows must not push its buttons off the desktop, so the frame moves left or up. It doesn't move
// for an edge that was beyond the desktop already.
void MDIPane::makeRoomAfterGrowing(const Rect& before) {
    const Rect area = getParent()->getClientAreaBounds(), now = getBounds();
    const auto wayBack = [](int endBefore, int end, int limit, int room) {
        return endBefore > limit ? 0 : std::max(0, std::min(end - limit, room));
    };
    const Point back(wayBack(before.right, now.right, area.right, now.left - area.left),
                     wayBack(before.bottom, now.bottom, area.bottom, now.top - area.top));
    if (back.x || back.y) setBounds(nullptr, {now.corner() - back, now.size()}, 0);
}

// Keeps as much of the caption within reach as a user can leave there. A maximised frame fills the area, with
// its border just outside.
void MDIPane::fitIntoDesktop(const Rect& area) {
    if (maximized) {
        const Rect around = Rect(area).extend({2, 4, 3, 4});
        const Point size = larger(around.size(), computeSize(around.width(), around.height()));
        setBounds(nullptr, {{-2, -3}, size}, SWP_DEFERERASE);
        return;
    }
    const Point farthest(area.right - reachRight, area.bottom - getCaptionHeight());
    const Point corner = smaller(restoreBounds.corner(), farthest);
    // The right and bottom edges don't move with the corner, so they may stay beyond the desktop.
    const Point end =
        larger(restoreBounds.corner() + smaller(restoreBounds.size(), area.size()), {reachLeft, 0});
    Rect bounds(corner, end - corner);
    if (staysWhole) {
        bounds = restoreBounds;
        fitWindowInTheRect(bounds, natural(this), area);
    }
    if (!(bounds == getBounds())) setBounds(nullptr, bounds, 0);
}

void MDIPane::maximize(bool on) {
    if (on == maximized) return;
    maximized = on;
    closeHot = maximizeHot = false; // the buttons move away from under the mouse
    if (castTo<MDIDesktop>(getParent())) fitIntoDesktop(getParent()->getClientAreaBounds());
    const Point size = restoreBounds.size();
    if (!maximized && !(withinLimits(this, size) == size)) relayoutNow(nullptr); // the form has grown since
    invalidateCaption();
}

// Painting

void MDIPane::paintFrame() {
    IDC* paint = createPaintDC(this);
    if (!paint) return;
    Rect area = getClientAreaBounds();
    if (maximized) area.narrow({2, 2, 2, 2});
    const Reference<IDC> dc = createBitmapDC(paint, area);
    const Color face = SysColor(COLOR_BTNFACE), shadow = SysColor(COLOR_BTNSHADOW);
    const Caption caption = getCaption();

    dc->selectPen(createPen(maximized ? shadow : Color()));
    dc->drawRect(area);
    area.narrow({1, 1, 1, 1});
    if (!maximized) {
        dc->selectPen(createPen(face.brightness(120)));
        dc->drawLine(area.left + 1, caption.area.bottom, area.left + 1, area.bottom);
        dc->drawTopLeftLines(area);
        dc->selectPen(createPen(shadow));
        dc->drawBottomRightLines(area);
        area.narrow({1, 1, 1, 1});
    }
    paintCaption(dc, caption);
    area.top = caption.area.bottom;
    dc->fillRect(area, createSolidBrush(face));
    paintAll(dc);
}

void MDIPane::paintCaption(IDC* dc, const Caption& caption) {
    const auto* desktop = castTo<MDIDesktop>(getParent());
    const bool active = desktop && desktop->getActivePane() == this;
    const Color color = active ? Color(57, 60, 198).brightness(110) : SysColor(COLOR_BTNFACE).brightness(80);
    dc->fillRect(caption.area, createSolidBrush(color));
    dc->selectPen(createPen(color.brightness(130)));
    dc->drawTopLeftLines(Rect(caption.area).extend({1, 1, 1, 0}));

    dc->selectFont(getDefaultGUIFont());
    dc->setBkMode(TRANSPARENT);
    dc->setTextColor(SysColor(COLOR_WINDOW));
    const int indent = captionWidget ? 8 + natural(captionWidget).x : 4;
    const Point start = caption.area.corner() + Point(indent, 5);
    if (const int room = caption.maximizeButton.left - 2 - start.x; room > 0)
        dc->drawText(start, getText(), room, true);

    static constexpr int close[] = {331, 333, 332}, maximize[] = {338, 339, 340}, restore[] = {341, 342, 343};
    const auto state = [&](Action press, bool hot) { return action == press ? 2 : hot ? 1 : 0; };
    const int* sizeButton = maximized ? restore : maximize;
    dc->drawSmallIcon(caption.closeButton.corner(), getBitmapIcon(close[state(Action::closing, closeHot)]));
    dc->drawSmallIcon(caption.maximizeButton.corner(),
                      getBitmapIcon(sizeButton[state(Action::maximizing, maximizeHot)]));
}
