#include "platform/codepage.h"
#include "platform/drawing.h"
#include "wtk/drawing/drawingobjects.h"
#include "wtk/window/events.h"
#include "wtk/window/idc.h"
#include "wtk/window/itoolbarbutton.h"
#include "wtk/window/iwindow.h"
#include "wtk/window/messagering.h"
#include "wtk/window/navigation.h"
#include "wtk/window/notifier.h"
#include "wtk/window/panes.h"
#include "wtk/window/strayclicks.h"

// How the platform's messages reach windows. A handler may destroy any window, so each window is held while
// its handler runs.

MessageRecord messageRing[16];
unsigned messageRingIndex = 0;

// The process has one focused and one capturing window; either may be lightweight. A window clears these
// pointers when it is destroyed.
static IWindow* focusWindow = nullptr;
static IWindow* captureWindow = nullptr;

// Whoever opens a menu goes on in that window with the keys. So a right press gives the focus to the field or
// table there, or else to its frame, as a left press does.
static void takeFocusByPress(const Reference<IWindow>& pressed, unsigned keys) {
    const Reference<IWindow> top = pressed->getTopParent();
    if (keys & MK_LBUTTON || !top || !top->cast(frameCastId)) return;
    for (Reference<IWindow> window = pressed; window && window != top; window = window->getParent())
        if (window->isEnabled() && window->hasTabStop() && !castTo<IToolbarButton>(window)) {
            window->requestFocus();
            return;
        }
    if (!holdsFocus(top)) top->requestFocus();
}

// Whether a press there changes nothing: on a label, say, on the ground around the fields, or where it only
// begins a text.
static bool changesNothing(IWindow* window) {
    const int code = window->getDialogCode(nullptr);
    if (code & (DLGC_HASSETSEL | DLGC_WANTMISSINGLETTERS)) return true;
    return code & DLGC_STATIC && (window->getChild(nullptr) || !window->getText().empty());
}

static bool movesOnlyCaret(IWindow* focused, unsigned message, unsigned key) {
    const bool isMove = message != WM_CHAR && key >= VK_PRIOR && key <= VK_DOWN;
    return isMove && !(focused->getDialogCode(nullptr) & DLGC_WANTARROWS);
}

// What is meant for a field whose value has yet to come (IWindow::setReady) changes nothing. A press still
// gives it the focus.
static bool isTooEarly(IWindow* window, unsigned message, unsigned keys, const Point& point) {
    switch (message) {
    case WM_KEYDOWN:
    case WM_SYSKEYDOWN:
    case WM_CHAR: {
        IWindow* const focused = IWindow::getFocusWindow();
        const bool closes = message == WM_SYSKEYDOWN && keys == VK_F4;
        const bool isAlone = message != WM_CHAR && isModifier(int(keys)); // it types nothing
        IWindow* const unready = focused ? focused->findUnready() : nullptr;
        if (closes || isAlone || !unready) return false;
        if (!movesOnlyCaret(focused, message, keys)) unready->missInput();
        keyboardGoesByItself(); // or the field would get the rest of it
        return true;
    }
    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK:
    case WM_RBUTTONDOWN:
    case WM_RBUTTONUP: { // opens the field's menu
        const Reference<IWindow> there = IWindow::findWindowAt(window->toScreen(point));
        IWindow* const unready = there ? there->findUnready() : nullptr;
        if (!unready || unready == there) return false; // `there` may have tabs
        const bool isText = there->isEnabled() && there->getDialogCode(nullptr) & DLGC_HASSETSEL;
        if (isText && message != WM_RBUTTONUP) return false; // moves only the caret
        if (!changesNothing(there)) unready->missInput();
        takeFocusByPress(there, keys & ~MK_LBUTTON);
        return true;
    }
    }
    return false;
}

long IWindow::windowProc(HWND hwnd, unsigned message, unsigned wParam, long lParam) {
    messageRing[messageRingIndex] = {hwnd, message, wParam, static_cast<DWORD>(lParam)};
    messageRingIndex = (messageRingIndex + 1) % std::size(messageRing);

    Reference<IWindow> window;
    if (message == WM_NCCREATE) {
        window = static_cast<IWindow*>(reinterpret_cast<CREATESTRUCTA*>(lParam)->lpCreateParams);
        if (window) window->attachTo(hwnd, true);
    } else {
        window = findWindow(hwnd);
    }
    if (!window) return DefWindowProcA(hwnd, message, wParam, lParam);

    long result = 0;
    if (isTooEarly(window, message, wParam, Point(lParam))) return result;
    if (message == WM_MOUSEMOVE) window->updateCursor(wParam, lParam);
    if (!window->onMsg(message, wParam, lParam, &result))
        window->processDefaultMsg(message, wParam, lParam, &result);
    return result;
}

bool IWindow::processDefaultMsg(unsigned message, unsigned wParam, long lParam, long* result) {
    if (!handleMessage(message, wParam, lParam, result)) callPrevious(message, wParam, lParam, result);
    return true;
}

void IWindow::callPrevious(unsigned message, unsigned wParam, long lParam, long* result) {
    if (handle) *result = CallWindowProcA(previousProcedure, handle, message, wParam, lParam);
}

// Returns whether the message is handled; otherwise it goes to the previous window procedure.
bool IWindow::handleMessage(unsigned message, unsigned wParam, long lParam, long* result) {
    const auto offer = [&](bool (IWindow::*handler)(int, const Point&)) {
        return processMouseMsg(int(wParam), Point(lParam), handler);
    };
    switch (message) {
    case WM_DESTROY:
        return onDestroy(wParam, lParam, result);
    case WM_NCDESTROY:
        handle = 0;
        destroying = false;
        release(); // the reference that createWindow took for the platform window
        return true;
    case WM_ACTIVATE:
        if (LOWORD(wParam) == WA_INACTIVE && holdsFocusWindow()) loseFocus();
        return false;
    case WM_SETFOCUS:
        return onSetFocus(wParam, lParam, result);
    case WM_KILLFOCUS:
        return onKillFocus(wParam, lParam, result);
    case WM_PAINT:
        return onPaint(wParam, lParam, result);
    case WM_ERASEBKGND:
        if (toolkitPaints) *result = 1;
        return toolkitPaints;
    case WM_SYSCOLORCHANGE:
        return onSysColorChange(wParam, lParam, result);
    case WM_CANCELMODE:
        loseCursor();
        return false;
    case WM_SETCURSOR:
        return onSetCursor(lParam, result);
    case WM_GETMINMAXINFO:
        return onGetMinMaxInfo(wParam, lParam, result);
    case WM_WINDOWPOSCHANGED:
        return onWindowPosChanged(wParam, lParam, result);
    case WM_COMMAND:
        return onCommand(wParam, lParam, result);
    case WM_NOTIFY:
        return onNotify(wParam, lParam, result);
    case WM_GETDLGCODE:
    case WM_KEYDOWN:
    case WM_SYSKEYDOWN:
    case WM_KEYUP:
    case WM_CHAR:
        return onKeyMessage(message, wParam, lParam, result);
    case WM_MOUSEMOVE:
        return offer(&IWindow::onMouseMove);
    case WM_LBUTTONDOWN:
        return offer(&IWindow::onLButtonDown);
    case WM_LBUTTONUP:
        return offer(&IWindow::onLButtonUp);
    case WM_LBUTTONDBLCLK:
        return offer(&IWindow::onLButtonDblClick);
    case WM_RBUTTONDOWN: {
        const bool isHandled = offer(&IWindow::onRButtonDown);
        if (handle) takeFocusByPress(findChild(Point(lParam)), wParam);
        return isHandled;
    }
    case WM_RBUTTONUP:
        return offer(&IWindow::onRButtonUp);
    case WM_MOUSEWHEEL:
        return processMouseWheel(LOWORD(wParam), fromScreen(Point(lParam)),
                                 static_cast<std::int16_t>(HIWORD(wParam)));
    }
    if (message < WM_CTLCOLORMSGBOX || message > WM_CTLCOLORSTATIC) return false;
    callPrevious(message, wParam, lParam, result); // stores the background brush in the result
    onCtlColor(wParam, lParam, result);
    return true;
}

bool IWindow::onDestroy(unsigned wParam, long lParam, long* result) {
    tellDestroyed();
    callPrevious(WM_DESTROY, wParam, lParam, result);
    dropInput();
    destroyChildren();
    destroyed();
    leaveParent();
    return true;
}

// Focus

IWindow* IWindow::getFocusWindow() {
    if (focusWindow) return focusWindow;
    for (HWND window = GetFocus(); window; window = GetParent(window))
        if (IWindow* found = findWindow(window)) return found;
    return nullptr;
}

bool IWindow::hasFocus() const { return focusWindow == this; }

// The focused window, if that is this window or a lightweight window inside it; otherwise null.
IWindow* IWindow::getFocusWindowHere() const {
    return focusWindow && focusWindow->handle == handle ? focusWindow : nullptr;
}

// Whether the focused window lies in this top-level window. When this window is deactivated, the focus may
// already have moved into the window that is activated next.
bool IWindow::holdsFocusWindow() const {
    HWND inside = focusWindow ? focusWindow->handle : 0;
    while (inside != handle && GetWindowLongA(inside, GWL_STYLE) & WS_CHILD) inside = GetParent(inside);
    return inside == handle;
}

// The window that had the focus is told at once. Its handler may destroy `next` or move the focus elsewhere.
static void giveFocusTo(IWindow* next) {
    const Reference<IWindow> previous = std::exchange(focusWindow, next);
    if (previous) previous->onFocusLost();
}

void IWindow::loseFocus() { giveFocusTo(nullptr); }

void IWindow::tellFocused() {
    const Reference<IWindow> focused = focusWindow;
    if (!focused) return;
    focused->activateTopParent();
    if (focused.get() == focusWindow) focused->onFocus();
}

// The platform refuses the keys to a window behind a message box. If the toolkit moved its own focus there
// all the same, the box would be left without a focused button.
static bool isInDisabledTop(HWND window) {
    while (GetWindowLongA(window, GWL_STYLE) & WS_CHILD) window = GetParent(window);
    return !IsWindowEnabled(window);
}

bool IWindow::requestFocus() {
    if (hasFocus() || !handle) return true;
    if (!enabled || destroying || isInDisabledTop(handle)) return false;
    const Reference<IWindow> kept = this;
    giveFocusTo(this);
    if (!hasFocus()) return false;
    if (GetFocus() != handle)
        SetFocus(handle); // WM_SETFOCUS does the rest
    else
        tellFocused();
    return true;
}

bool IWindow::onSetFocus(unsigned, long, long*) {
    if (destroying) return false;
    if (!getFocusWindowHere()) giveFocusTo(this);
    tellFocused();
    return false;
}

bool IWindow::onKillFocus(unsigned, long, long*) {
    if (destroying || !getFocusWindowHere()) return false;
    loseFocus();
    return !handle;
}

void IWindow::activateTopParent() {
    const Reference<IWindow> top = getTopParent();
    if (top) top->activate();
}

bool IWindow::isActive() const { return isHeavy() && GetActiveWindow() == handle; }

void IWindow::dropFocus() {
    if (!hasFocus()) return;
    focusWindow = nullptr;
    SetFocus(0);
    onFocusLost();
}

void IWindow::dropInput() {
    forgetPressed(this);
    if (captureWindow == this) releaseCursor();
    dropFocus();
}

// Keys go to the focused window, if that is this window or a lightweight window inside it. When a key's
// handler has moved the focus, the key's character is dropped, so that it isn't typed into the newly focused
// window.
bool IWindow::onKeyMessage(unsigned message, unsigned wParam, long lParam, long* result) {
    static bool characterIsSpent = false;
    if (message == WM_KEYDOWN || message == WM_KEYUP) characterIsSpent = false;
    const Reference<IWindow> focused = getFocusWindowHere();
    if (!focused) return false;
    if (!focused->enabled && message != WM_GETDLGCODE) return true;
    switch (message) {
    case WM_GETDLGCODE:
        if (focused->lightweight) *result = focused->getDialogCode(reinterpret_cast<const MSG*>(lParam));
        return focused->lightweight;
    case WM_KEYUP:
        return focused->onKeyUp(int(wParam), int(lParam));
    case WM_CHAR:
        if (std::exchange(characterIsSpent, false)) return true;
        return focused->onChar(static_cast<char>(wParam), int(lParam));
    default:
        if (!focused->onKeyDown(int(wParam), int(lParam))) return false;
        characterIsSpent = focusWindow != focused.get();
        return true;
    }
}

// Mouse

bool IWindow::captureCursor() {
    if (destroying || isInDisabledTop(getHandle())) return false;
    captureWindow = this;
    return SetCapture(getHandle());
}

bool IWindow::releaseCursor() {
    if (captureWindow != this) return false;
    captureWindow = nullptr;
    return ReleaseCapture();
}

void IWindow::loseCursor() {
    const Reference<IWindow> holder = captureWindow;
    if (!holder || holder->handle != handle) return;
    holder->releaseCursor();
    holder->onCursorLost();
}

void IWindow::onCursorLost() { onLButtonUp(0, {-0x8000, -0x8000}); }

bool IWindow::hasCapturedCursor() const { return captureWindow == this && GetCapture() == handle; }

bool IWindow::showCursor(bool show) { return ShowCursor(show) != 0; }

IWindow* IWindow::findChild(const Point& point) {
    IWindow* found = this;
    for (IWindow* inside = this; inside;) {
        found = inside;
        inside = nullptr;
        if (!found->hasLightweightChildren) break;
        for (IWindow* child : found->children) {
            if (!child || !child->shown || !child->lightweight || !child->bounds.includes(point)) continue;
            inside = child;
            break;
        }
    }
    return found;
}

IWindow* IWindow::findMouseWindow(const Point& point) {
    return captureWindow && captureWindow->handle == handle ? captureWindow : findChild(point);
}

IWindow* IWindow::findWindowAt(const Point& screen) {
    IWindow* window = findWindow(WindowFromPoint(screen));
    return window && window->handle ? window->findChild(screen - window->toScreen({0, 0})) : nullptr;
}

// Offers a mouse event to the window that holds the capture, and to no other. Without a capture, offers it to
// the window under the mouse and then to its parents, up to the first heavy window. Returns whether a window
// handled the event.
template<class Handler> bool IWindow::offerMouse(const Point& point, Handler handler) {
    if (captureWindow) return handler(Reference<IWindow>(captureWindow));
    for (Reference<IWindow> window = findMouseWindow(point); window; window = window->parent) {
        if (window->enabled && handler(window)) return true;
        if (!window->lightweight) break;
    }
    return false;
}

bool IWindow::processMouseMsg(int keys, const Point& point, bool (IWindow::*handler)(int, const Point&)) {
    return offerMouse(point, [&](IWindow* to) { return (to->*handler)(keys, point); });
}

bool IWindow::processMouseWheel(int keys, const Point& point, int delta) {
    return offerMouse(point, [&](IWindow* to) { return to->onMouseWheel(keys, point, delta); });
}

ICursor* IWindow::findCursor(const Point& point) {
    const Reference<IWindow> window = captureWindow ? captureWindow : findChild(point);
    return window->getCursor(point);
}

void IWindow::updateCursor(unsigned, long lParam) {
    const Reference<ICursor> cursor = findCursor(Point(lParam));
    if (cursor) SetCursor(cursor->getHandle());
}

// updateCursor has set the cursor at the last mouse move, so the platform must not set it again, unless the
// window leaves its cursor to the platform's control (getCursor returns null).
bool IWindow::onSetCursor(long lParam, long* result) {
    Point mouse;
    if (LOWORD(lParam) != HTCLIENT || !GetCursorPos(&mouse)) return false;
    const Reference<ICursor> cursor = findCursor(fromScreen(mouse));
    if (cursor) *result = 1;
    return cursor;
}

// Painting

bool IWindow::onPaint(unsigned, long, long* result) {
    if (!toolkitPaints) return false;
    const Rect area = getClientAreaBounds();
    IDC* paint = createPaintDC(this);
    if (!paint) return false;
    const Reference<IDC> dc = createBitmapDC(paint, area);
    FillRect(dc->getHandle(), &area, HBRUSH(GetClassLongA(handle, GCL_HBRBACKGROUND)));
    paintAll(dc);
    *result = 0;
    return true;
}

void IWindow::paintAll(IDC* dc) {
    const Rect place = getBounds();
    if (!place.width() && !place.height()) return;
    if (lightweight)
        paintIfTouched(dc);
    else
        paint(dc);
    for (IWindow* child = getChild(nullptr); child; child = getChild(child))
        if (child->shown && child->lightweight) child->paintAll(dc);
}

void IWindow::paintIfTouched(IDC* dc) {
    if (!(reach == Rect()) && !dc->isWanted(reach)) return;
    dc->takeDrawnArea();
    paint(dc);
    reach = bounds.join(dc->takeDrawnArea());
}

// The platform's questions and notifications

bool IWindow::onGetMinMaxInfo(unsigned, long lParam, long*) {
    if (!isTopWindow()) return false;
    POINT& smallest = reinterpret_cast<MINMAXINFO*>(lParam)->ptMinTrackSize;
    smallest = panes::withinLimits(this, smallest);
    return false;
}

bool IWindow::onWindowPosChanged(unsigned, long, long*) {
    const Point oldSize = bounds.size();
    GetWindowRect(handle, &bounds);
    if (!(bounds.size() == oldSize)) layout();
    return false;
}

bool IWindow::onSysColorChange(unsigned wParam, long lParam, long*) {
    sysColorsChanged();
    invalidate(false);
    for (Reference<IWindow> child = getChild(nullptr); child; child = getChild(child))
        if (child->shown && child->isHeavy()) child->sendMessage(WM_SYSCOLORCHANGE, wParam, lParam);
    return false;
}

bool IWindow::onCommand(unsigned wParam, long lParam, long* result) {
    IWindow* control = findWindow(HWND(lParam));
    if (!control) return false;
    const int code = HIWORD(wParam);
    const Reference<WindowEvent> event = createWindowEvent(control, WM_COMMAND, code);
    event->setControlID(LOWORD(wParam));
    getWindowNotifier()->notify(control, WM_COMMAND, code, event);
    *result = event->getResult();
    return true;
}

bool IWindow::onNotify(unsigned, long lParam, long* result) {
    constexpr int processByDefault = 4;
    auto* header = reinterpret_cast<NMHDR*>(lParam);
    IWindow* control = findWindow(header->hwndFrom);
    if (!control) return false;
    const Reference<WindowEvent> event = createWindowEvent(control, WM_NOTIFY, int(header->code));
    event->setNotifyHeader(header);
    getWindowNotifier()->notify(control, WM_NOTIFY, header->code, event);
    *result = event->getResult();
    return *result != processByDefault;
}

bool IWindow::onCtlColor(unsigned wParam, long lParam, long*) {
    IWindow* control = findWindow(HWND(lParam));
    if (!control) return false;
    const Reference<IDC> dc = createCtlColorDC(control, wParam);
    dc->setBkColor(control->getBackground());
    dc->setTextColor(control->getForeground());
    return true;
}
