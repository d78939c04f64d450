/*
 * Keeps the tree of windows and takes each window from realizing through showing to destruction.
 * create() realizes a parent before its children and shows the tree last. For destroy() the kind
 * of window matters: a heavy window goes through DestroyWindow and its messages, while lightweight
 * windows, which share their parent's handle, and alien ones, which wrap a foreign handle, have
 * the same steps done directly. `children` may contain null holes and a zOrder may be stale, so
 * remove(), setZOrder() and getChild() compare the pointer at an index before they rely on it.
 */
#include "wtk/window/iwindow.h"

#include <algorithm>

#include "base/check.h"
#include "base/eventlistener.h"
#include "base/log.h"
#include "platform/drawing.h"
#include "wtk/drawing/drawingobjects.h"
#include "wtk/window/events.h"
#include "wtk/window/navigation.h"
#include "wtk/window/notifier.h"
#include "wtk/window/nullwindow.h"
#include "wtk/window/strayclicks.h"
#include "wtk/window/timer.h"

// Life

IWindow::~IWindow() {
    check(!handle);
    leaveParent();
    getWindowNotifier()->removeListeners(this); // a window that was never realized may still have listeners
    vector<Reference<IWindow>> leaving;         // so a dying child finds nothing to remove from `children`
    leaving.swap(children);
    for (IWindow* child : leaving)
        if (child) forget(child);
}

void IWindow::create(IWindow* under) {
    shown = false; // setVisible may have set this before the window was realized
    realize(under);
    if (!handle) return;
    // Each child is realized while this window still counts as not shown, so it stays hidden with
    // everything below it. The one call after the loop then lays out and shows the complete tree.
    for (Reference<IWindow> child = getChild(nullptr); child; child = getChild(child)) {
        child->create(this);
        if (child->lightweight) noteLightweightChild();
    }
    parentVisibilityChanged(isParentShown());
}

void IWindow::destroy() {
    // A listener that calls destroy() again during destruction is turned away here.
    if (!handle || destroying) return;
    if (isHandlingNews() && isTopWindow() && holdsFocus(this)) keyboardGoesByItself();
    if (hasOwnMessages()) { // onDestroy does the work
        if (!DestroyWindow(handle)) cout << "DestroyWindow failed " << GetLastError() << endl;
        return;
    }
    // Lightweight and alien windows get no WM_DESTROY through windowProc, so the steps are done
    // here. Listeners are told while the children still exist. release() comes last, because it
    // may delete this object, and the destructor demands that the handle is 0.
    tellDestroyed();
    destroyChildren();
    destroyed();
    dropInput();
    leaveParent();
    if (!lightweight) DestroyWindow(handle);
    handle = 0;
    destroying = false;
    release();
}

// The platform destroys heavy children together with the platform window that they lie in. A lightweight pane
// has no platform window, so it must destroy its heavy children itself.
void IWindow::destroyChildren() {
    vector<Reference<IWindow>> leaving;
    // With `children` emptied first, a dying child's call of remove() finds nothing, and the list
    // can't change under the loop.
    leaving.swap(children);
    for (Reference<IWindow>& child : leaving) {
        if (!child) continue;
        if (lightweight || !child->hasOwnMessages()) child->destroy();
        forget(child);
        child = nullptr;
    }
}

void IWindow::tellDestroyed() {
    destroying = true;
    getWindowNotifier()->notify(this, WM_DESTROY, 0, createWindowEvent(this, WM_DESTROY, 0));
    getWindowNotifier()->removeListeners(this);
}

void IWindow::leaveParent() {
    // remove() needs `parent`, so it comes first. Clearing heldParent may delete the parent, so
    // the plain pointer is cleared before that.
    if (parent) parent->remove(this);
    parent = nullptr;
    heldParent = nullptr;
}

// Clears the child's pointer to this window, unless the child holds this window alive: the child may live on.
void IWindow::forget(IWindow* child) {
    if (child->parent == this && !child->heldParent) child->parent = nullptr;
}

void IWindow::addDestroyListener(EventListener* listener) {
    getWindowNotifier()->addListener(this, listener, WM_DESTROY, 0);
}

void IWindow::removeDestroyListener(EventListener* listener) {
    getWindowNotifier()->removeListener(this, listener, WM_DESTROY, 0);
}

// The tree

void IWindow::add(IWindow* child) {
    if (child->parent) cout << "ERROR: adding window to more than one parent" << endl;
    check(!child->parent);
    child->zOrder = children.size();
    child->parent = this;
    if (child->isTopWindow())
        child->heldParent = this; // a top window isn't in `children`, so forget() would never reach it
    else
        children.push_back(child);
    if (handle) child->create(this);
    if (child->lightweight) noteLightweightChild();
}

// Marks the direct parent only. If that is lightweight, it is itself a lightweight child of its
// own parent, so the mark still gets up to the heavy window that paints.
void IWindow::noteLightweightChild() {
    hasLightweightChildren = true;
    if (isHeavy()) toolkitPaints = true;
}

static bool isThere(const Reference<IWindow>& child) { return child; }

bool IWindow::hasChildAt(unsigned index, const IWindow* child) const {
    return index < children.size() && children[index].get() == child;
}

// The removed child's zOrder is left pointing at the next child, so that a loop over getChild can go on.
void IWindow::remove(IWindow* child) {
    const unsigned index = child->zOrder;
    if (!hasChildAt(index, child)) return;
    // Keeps the child alive to the end, as the list may have held the last reference.
    const Reference<IWindow> leaving = child;
    children[index] = nullptr;
    forget(child);
    // Example: removing B from A, B, C gives B the zOrder 1, the number of windows left before it,
    // and C moves to index 1, where getChild(B) goes on. Removing A instead leaves a hole at 0,
    // and B and C keep their indexes; removing those two next then needs no compacting either.
    if (index == 0 || !children[index - 1]) return; // no compacting while children are removed from the front
    child->zOrder = std::count_if(children.begin(), children.begin() + index, isThere);
    compactChildren();
}

void IWindow::compactChildren() {
    vector<Reference<IWindow>> compact;
    for (IWindow* child : children) {
        if (!child) continue;
        child->zOrder = compact.size();
        compact.push_back(child);
    }
    children.swap(compact);
}

// `position` counts places before the move, holes included. Moving A to 2 in A, B, C inserts it
// before C and gives B, A, C; 3 or more puts it last. Only the list is reordered: the platform
// isn't told.
bool IWindow::setZOrder(unsigned position) {
    if (!parent || !parent->hasChildAt(zOrder, this)) return false;
    vector<Reference<IWindow>>& siblings = parent->children;
    const Reference<IWindow> kept = this;
    siblings[zOrder] = nullptr;
    siblings.insert(siblings.begin() + std::min(position, siblings.size()), 1, kept);
    parent->compactChildren();
    return true;
}

IWindow* IWindow::getTopParent() {
    IWindow* window = this;
    while (window && !window->isTopWindow()) window = window->parent;
    return window;
}

IWindow* IWindow::getChild(IWindow* after) {
    // A child that is still in the list is stepped over. For one that has been removed, the search
    // starts at its zOrder itself, since its successor may have moved there.
    const unsigned first = after ? after->zOrder + hasChildAt(after->zOrder, after) : 0;
    for (unsigned i = first; i < children.size(); ++i)
        if (children[i]) return children[i];
    return nullptr;
}

unsigned IWindow::getChildrenCount() const {
    return std::count_if(children.begin(), children.end(), isThere);
}

IWindow* IWindow::getLastChild() {
    for (unsigned i = children.size(); i-- > 0;)
        if (children[i]) return children[i];
    return nullptr;
}

void IWindow::getVisibleChildren(vector<IWindow*>& out) {
    for (IWindow* child : children) {
        // A hidden or disabled window takes its whole branch out, even if windows below it are
        // enabled.
        if (!child || !child->shown || !child->enabled) continue;
        out.push_back(child);
        child->getVisibleChildren(out);
    }
}

// Visibility, enablement, text

bool IWindow::isParentShown() { return !parent || isTopWindow() || parent->shown; }

bool IWindow::setVisible(bool newVisible) {
    if (visible == newVisible) return true;
    visible = newVisible;
    parentVisibilityChanged(isParentShown());
    return true;
}

// Passes a change down the tree. A child whose own `visible` is false gets the same `shown` as
// before and returns, so its branch isn't walked. A heavy window is hidden before its children and
// shown after them and after layout(), so the steps in between aren't seen.
void IWindow::parentVisibilityChanged(bool parentShown) {
    const bool nowShown = visible && parentShown;
    if (nowShown == shown) return;
    shown = nowShown;
    if (isHeavy() && !shown) ShowWindow(handle, SW_HIDE);
    for (Reference<IWindow> child = getChild(nullptr); child; child = getChild(child))
        child->parentVisibilityChanged(shown);
    if (shown) layout();
    if (isHeavy() && shown) ShowWindow(handle, SW_SHOWNA);
    if (lightweight && handle) InvalidateRect(handle, &bounds, false);
    showingWindow(shown);
    if (shown) return;
    // What the mouse is held for must not go on out of sight, such as a move of rows on a hidden page.
    if (hasCapturedCursor() || (isHeavy() && GetCapture() == handle))
        SendMessageA(handle, WM_CANCELMODE, 0, 0);
    dropFocus();
}

void IWindow::setEnabled(bool newEnabled) {
    enabled = newEnabled;
    if (isHeavy()) EnableWindow(handle, enabled);
    if (handle) invalidate(false);
}

void IWindow::setReady(bool isReady) {
    // Only the change from not ready to ready goes on. This window may have had the focus in place
    // of its fields, so the search starts inside it and widens outwards until the focus has moved.
    // If a window further out is still unready, focusFirstChild() requests the focus for that one.
    if (std::exchange(ready, isReady) || !ready) return;
    for (Reference<IWindow> around = this; around && hasFocus(); around = around->parent)
        focusFirstChild(around);
}

IWindow* IWindow::findUnready() {
    IWindow* window = this;
    while (window && window->ready) window = window->parent;
    return window;
}

string IWindow::getText() {
    if (!isHeavy()) return text;
    const int length = GetWindowTextLengthA(handle);
    if (!length) return {};
    string result(length, ' ');
    // GetWindowTextLengthA may give more than the text has, so the count that was really copied
    // sets the final size. The copy also writes a closing zero, hence length + 1.
    result.resize(GetWindowTextA(handle, result.begin(), length + 1));
    return result;
}

void IWindow::setText(const string& newText) {
    if (isHeavy())
        SetWindowTextA(handle, newText.c_str());
    else
        text = newText;
}

string IWindow::getTrimmedText() {
    const string full = getText();
    const unsigned first = full.find_first_not_of(" \t");
    if (first == string::npos) return {};
    return full.substr(first, full.find_last_not_of(" \t") - first + 1);
}

Color IWindow::getBackground() { return SysColor(COLOR_BTNFACE); }

Color IWindow::getForeground() { return SysColor(COLOR_BTNTEXT); }

int IWindow::getDialogCode(const MSG* message) {
    if (isHeavy()) return int(SendMessageA(handle, WM_GETDLGCODE, 0, reinterpret_cast<long>(message)));
    return tabStop ? 0 : DLGC_STATIC;
}

// The platform gives its focus to heavy windows only, so one with lightweight children passes it
// on to a field inside.
void IWindow::onFocus() {
    if (hasLightweightChildren) focusFirstChild(this);
}

ICursor* IWindow::getCursor(const Point&) { return getSystemCursor(IDC_ARROW); }

// Realizing

bool IWindow::createLightweight(IWindow* host) {
    if (!host) return false;
    heldParent = host;
    addReference(); // until destroy()
    lightweight = true;
    handle = host->getHandle();
    parent = host;
    return true;
}

bool IWindow::createWindow(IWindow* under, const string& className, unsigned style, unsigned exStyle,
                           void* parameter) {
    addReference(); // held for the platform window, until WM_NCDESTROY
    // WS_VISIBLE is left out because parentVisibilityChanged() shows the window later, after its
    // layout.
    const HWND created =
        CreateWindowExA(exStyle, className.c_str(), text.c_str(), style & ~WS_VISIBLE, bounds.left,
                        bounds.top, bounds.width(), bounds.height(), under ? under->getHandle() : 0, 0,
                        getModule(), parameter ? parameter : this);
    if (!created) {
        cout << "ERROR: createWindow failed error=" << GetLastError() << endl;
        handle = 0;
        releaseNew();
        return false;
    }
    attachTo(created, true);
    heldParent = under;
    const auto procedure = reinterpret_cast<WNDPROC>(getLong(GWL_WNDPROC));
    // A class from createWindowClass() has windowProc already, and previousProcedure stays
    // DefWindowProcA. A platform control brings its own procedure, which is kept so that the
    // control goes on working behind windowProc.
    if (procedure != windowProc) {
        previousProcedure = procedure;
        setLong(GWL_WNDPROC, reinterpret_cast<long>(windowProc));
    }
    // The platform window has its copy now, and getText() reads that one.
    text.clear();
    if (!enabled) setEnabled(false);
    return true;
}

bool IWindow::createPane(IWindow* under) {
    static const bool registered = createWindowClass("kestrune_pane", CS_VREDRAW | CS_HREDRAW | CS_DBLCLKS,
                                                     COLOR_BTNFACE + 1, nullptr, 0, 0);
    static_cast<void>(registered);
    return createWindow(under, "kestrune_pane", WS_CHILD | WS_CLIPCHILDREN, WS_EX_CONTROLPARENT, nullptr);
}

bool IWindow::createCanvas(IWindow* under, unsigned style, unsigned exStyle, bool doubleBuffered,
                           void* parameter) {
    constexpr unsigned redraw = CS_VREDRAW | CS_HREDRAW;
    // Double clicks are a setting of the class, not of the window, so each kind has a class of its
    // own. Neither has a background brush: the platform erases nothing before the canvas paints.
    if (doubleBuffered) {
        static const bool registered =
            createWindowClass("kestrune_dbl_canvas", redraw | CS_DBLCLKS, 0, nullptr, 0, 0);
        static_cast<void>(registered);
        return createWindow(under, "kestrune_dbl_canvas", style, exStyle, parameter);
    }
    static const bool registered = createWindowClass("kestrune_canvas", redraw, 0, nullptr, 0, 0);
    static_cast<void>(registered);
    return createWindow(under, "kestrune_canvas", style, exStyle, parameter);
}

bool IWindow::createLightCanvas(IWindow* under, unsigned style, unsigned exStyle) {
    toolkitPaints = true;
    return createCanvas(under, style, exStyle, true, nullptr);
}

bool IWindow::createAlienWindow(IWindow* under, HWND window) {
    // The user data stays the maker's. As windowProc isn't installed either, hasOwnMessages() is
    // false, and destroy() does the work itself.
    attachTo(window, false);
    heldParent = under;
    addReference(); // until destroy()
    return true;
}

void IWindow::attachTo(HWND window, bool setUserData) {
    if (handle == window) return;
    detach();
    handle = window;
    if (handle && setUserData) setLong(GWL_USERDATA, reinterpret_cast<long>(this));
}

void IWindow::detach() {
    // Only a window that runs windowProc has this object in its user data. An alien window keeps
    // both its data and its handle.
    if (!handle || getLong(GWL_WNDPROC) != reinterpret_cast<long>(windowProc)) return;
    setLong(GWL_USERDATA, 0);
    handle = 0;
}

bool createWindowClass(const string& name, unsigned style, HBRUSH background, IIcon* icon,
                       int windowExtraBytes, int classExtraBytes) {
    cout << "creating Window Class " << name << endl;
    judgeClicks();                  // from the first window on
    if (icon) icon->addReference(); // the class lives as long as the process
    WNDCLASSA description{};
    description.style = style;
    description.lpfnWndProc = IWindow::windowProc;
    description.cbClsExtra = classExtraBytes;
    description.cbWndExtra = windowExtraBytes;
    description.hInstance = getModule();
    description.hIcon = icon ? icon->getHandle() : 0;
    description.hbrBackground = background;
    description.lpszClassName = name.c_str();
    return RegisterClassA(&description);
}

// The platform's window

HWND IWindow::getHandle() const {
    check(handle);
    return handle;
}

IWindow* IWindow::findWindow(HWND window) {
    // The procedure is compared first, because other windows may keep any value in their user
    // data. The cast back relies on attachTo() having stored an IWindow pointer, not one to a
    // subclass.
    if (!window || GetWindowLongA(window, GWL_WNDPROC) != reinterpret_cast<long>(windowProc)) return nullptr;
    return reinterpret_cast<IWindow*>(GetWindowLongA(window, GWL_USERDATA));
}

// Whether the platform's messages reach this window: they don't reach lightweight and alien windows.
bool IWindow::hasOwnMessages() const { return isHeavy() && findWindow(handle) == this; }

long IWindow::getLong(int index) const { return GetWindowLongA(handle, index); }

long IWindow::setLong(int index, long value) { return SetWindowLongA(handle, index, value); }

int IWindow::getStyle() const { return int(getLong(GWL_STYLE)); }

int IWindow::setStyle(int style) { return int(setLong(GWL_STYLE, style)); }

int IWindow::getExStyle() const { return int(getLong(GWL_EXSTYLE)); }

string IWindow::getClass() const {
    char name[256] = "";
    GetClassNameA(handle, name, sizeof name);
    return name;
}

long IWindow::sendMessage(unsigned message, unsigned wParam, long lParam) {
    // For a lightweight window the message goes to the heavy window whose handle it shares.
    return SendMessageA(handle, message, wParam, lParam);
}

bool IWindow::postMessage(unsigned message, unsigned wParam, long lParam) {
    return PostMessageA(handle, message, wParam, lParam);
}
