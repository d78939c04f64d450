#include "wtk/widget/tooltip.h"

#include <algorithm>

#include "base/eventlistener.h"
#include "base/log.h"
#include "wtk/window/boundscontext.h"
#include "wtk/window/idc.h"
#include "wtk/window/timer.h"

// The window

// A long text may need more than the screen has, so its end is cut.
static Rect fitOnScreen(IWindow* tooltip, const Point& corner) {
    Rect place(corner, tooltip->computeSize(IWindow::preferredSize, IWindow::preferredSize));
    fitWindowInTheRect(place, {0, 0}, getWorkArea(Rect(corner, Point(1, 1))));
    return place;
}

Tooltip::Tooltip() { setVisible(false); }

Tooltip* createTooltip(const string& text) {
    auto* tooltip = new Tooltip;
    tooltip->addLines(text);
    return tooltip;
}

void Tooltip::addLines(const string& text) {
    for (unsigned start = 0; start < text.size();) {
        const unsigned end = std::min(text.find('\n', start), text.size());
        lines.push_back(text.substr(start, end - start));
        start = end + 1;
    }
    if (text.empty() || !isRealized()) return;
    const Rect place = fitOnScreen(this, getBounds().corner());
    SetWindowPos(getHandle(), HWND_TOP, place.left, place.top, place.width(), place.height(),
                 SWP_NOACTIVATE | SWP_SHOWWINDOW);
    invalidate(false);
}

string Tooltip::getText() {
    string all;
    for (const string& line : lines) all += &line == lines.begin() ? line : "\n" + line;
    return all;
}

void Tooltip::realize(IWindow* owner) {
    if (!createCanvas(owner, WS_POPUP | WS_CLIPSIBLINGS | WS_BORDER, WS_EX_TOPMOST | WS_EX_TOOLWINDOW, false,
                      nullptr))
        cout << "ERROR: could not create tooltip window" << endl;
}

Point Tooltip::computeSize(int, int) {
    const Reference<IDC> dc = createWindowDC(this);
    if (!dc) return {};
    dc->selectFont(getDefaultGUIFont());
    int width = 0;
    lineHeight = 0;
    for (const string& line : lines) {
        const Point extent = dc->getTextExtent(line);
        width = std::max(width, extent.x);
        lineHeight = std::max(lineHeight, extent.y);
    }
    return clientAreaToFrame({width + 8, lineHeight * int(lines.size()) + 6});
}

bool Tooltip::onMsg(unsigned message, unsigned, long, long*) {
    if (message != WM_PAINT) return false;
    paintLines();
    return true;
}

void Tooltip::paintLines() {
    const Reference<IDC> dc = createPaintDC(this);
    if (!dc) return;
    const Rect area = getClientAreaBounds();
    dc->fillRect(area, createSolidBrush(SysColor(COLOR_INFOBK)));
    dc->setBkColor(SysColor(COLOR_INFOBK));
    dc->setTextColor(SysColor(COLOR_INFOTEXT));
    dc->selectFont(getDefaultGUIFont());
    for (unsigned i = 0; i < lines.size(); ++i)
        dc->textOut(area.left + 2, area.top + 2 + int(i) * lineHeight, lines[i]);
}

// The tracker: a mouse that rests arms a timer, which shows the tooltip.

namespace {

constexpr unsigned delay = 1000;

struct Tracker {
    IWindow* armedWindow = nullptr; // only compared, never used: the window may be gone
    Reference<EventListener> armedListener;
    Reference<IWindow> shown;
    Point shownPosition; // where the mouse was on the screen when the tooltip appeared

    void arm(IWindow* window);
    void show();
    void hide();
};

// Never destroyed: a tooltip may be open when the process ends.
Tracker& tracker = *new Tracker;

void Tracker::arm(IWindow* window) {
    armedWindow = window;
    if (!window) return;
    armedListener = bindFunction([](IEvent*) { tracker.show(); });
    addTimer(delay, armedListener, nullptr, false);
}

void Tracker::hide() {
    const Reference<IWindow> leaving = std::exchange(shown, nullptr);
    if (leaving) leaving->destroy();
}

void Tracker::show() {
    Point mouse;
    GetCursorPos(&mouse);
    armedListener = nullptr;
    Reference<IWindow> owner = IWindow::findWindowAt(mouse);
    if (!owner || owner.get() != armedWindow) return;
    while (owner && !(shown = owner->getTooltipWindow(owner->fromScreen(mouse)))) owner = owner->getParent();
    if (!shown) return;

    const bool overText = GetCursor() == HCURSOR(getSystemCursor(IDC_IBEAM)->getHandle());
    const Rect place = fitOnScreen(shown, mouse + (overText ? Point(-1, 4) : Point(3, 16)));
    shownPosition = mouse;
    shown->setBounds(nullptr, place, 0);
    owner->add(shown);
    shown->setVisible(true);
}

bool isTracked(unsigned message) {
    switch (message) {
    case WM_KEYDOWN:
    case WM_KEYUP:
    case WM_CHAR:
    case WM_MOUSEMOVE:
    case WM_MOUSELEAVE:
    case WM_LBUTTONDOWN:
    case WM_LBUTTONUP:
    case WM_RBUTTONDOWN:
    case WM_RBUTTONUP:
    case WM_MBUTTONDOWN:
    case WM_MBUTTONUP:
        return true;
    }
    return false;
}

} // namespace

bool trackTooltip(const MSG& message) {
    if (!isTracked(message.message)) return false;
    if (tracker.armedListener) removeTimer(tracker.armedListener, nullptr);
    const IWindow* shown = tracker.shown;
    const bool isMove = message.message == WM_MOUSEMOVE;
    // Showing the tooltip causes a move message although the mouse rests; that must not hide the tooltip.
    if (isMove && shown && tracker.shownPosition == Point(message.pt)) return false;

    bool consumed = false;
    if (isMove && !(message.wParam & (MK_LBUTTON | MK_RBUTTON | MK_MBUTTON))) {
        consumed = shown && shown->isRealized() && shown->getHandle() == message.hwnd;
        tracker.arm(consumed ? nullptr : IWindow::findWindowAt(Point(message.pt)));
    }
    tracker.hide();
    return consumed;
}
