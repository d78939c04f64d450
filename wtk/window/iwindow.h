#pragma once

#include "base/reference.h"
#include "base/string.h"
#include "base/vector.h"
#include "platform/desktop.h"
#include "wtk/drawing/geometry.h"

class EventListener;
class IBoundsContext;
class ICursor;
class IDC;
class IDragContext;
class IIcon;

// The base of every window, pane and widget. A heavy window owns a platform window. A lightweight one shares
// that of its parent: its bounds and every point it is told lie in the client space of the shared window, and
// the heavy window paints it and hands it the mouse and the keys.
//
// A parent counts its children, and a realized window counts its parent. A window stays alive until
// destroy().
class IWindow : public virtual IBase {
public:
    static constexpr unsigned castId = 1;

    IWindow() = default;

    // What a window is made of, and what happens to it. `realize` calls one of the create... operations
    // below.
    virtual void realize(IWindow*) {}
    virtual void destroyed() {} // once, after its children
    virtual void sysColorsChanged() {}
    virtual void showingWindow(bool) {}
    virtual void paint(IDC*) {} // not clipped to the bounds

    // Input. The mouse comes with its MK_ bits, its place and, for the wheel, the distance (120 a notch); a
    // key with its VK_ number and the message's flags. True: handled; false hands the mouse on to the parent.
    virtual bool onLButtonDown(int, const Point&) { return false; }
    virtual bool onLButtonUp(int, const Point&) { return false; }
    virtual bool onLButtonDblClick(int, const Point&) { return false; }
    virtual bool onRButtonDown(int, const Point&) { return false; }
    virtual bool onRButtonUp(int, const Point&) { return false; }
    virtual bool onMouseMove(int, const Point&) { return false; }
    virtual bool onMouseWheel(int, const Point&, int) { return false; }
    virtual ICursor* getCursor(const Point&); // null: the platform's window shows its own
    virtual void activate() {}                // for a top window: one of its windows got the focus
    virtual void onFocus();
    virtual void onFocusLost() {}
    virtual bool onKeyDown(int, int) { return false; }
    virtual bool onKeyUp(int, int) { return false; }
    virtual bool onChar(char, int) { return false; }

    ~IWindow() override;

    virtual void doRelayout(); // sizes the window within its limits and lays it out
    void* cast(unsigned id) override { return id == castId ? this : nullptr; }
    // Sees every message of a heavy window first; true: answered, with the result stored.
    virtual bool onMsg(unsigned, unsigned, long, long*) { return false; }
    virtual void add(IWindow* child);
    virtual void remove(IWindow* child);
    virtual bool isTopWindow() { return false; } // stands alone on the desktop, so it is no listed child
    virtual IWindow* getTooltipWindow(const Point&) { return nullptr; }
    virtual bool createDragImage(IDragContext*, const Point&) { return false; }

    // Layout. An offer from 1 to 16383 is the room there is, 0 asks for the natural size, 16384 for the
    // largest that the window can use, and preferredSize for the size in which it would like to open.
    static constexpr int preferredSize = -1;
    virtual void layout() {}
    virtual Point computeSize(int, int) { return {}; }
    virtual void setEnabled(bool enabled);
    virtual bool setBounds(IBoundsContext* batch, const Rect& bounds, int flags); // null: at once; SWP_ flags
    virtual bool isMaximized() { return false; }
    virtual void maximize(bool) {}
    virtual Rect getRestoreBounds() { return getBounds(); }

    virtual string getText();
    virtual void setText(const string& text);
    virtual Color getBackground();
    virtual Color getForeground();
    virtual void setBackground(const Color&) {}
    virtual void setForeground(const Color&) {}
    virtual int getDialogCode(const MSG* message); // DLGC_ bits: the keys that it wants for itself

    // Realizing, for overrides of `realize`: each answers whether it worked.
    bool createLightweight(IWindow* parent);
    bool createWindow(IWindow* parent, const string& className, unsigned style, unsigned exStyle,
                      void* parameter);
    bool createPane(IWindow* parent); // a plain child window in the face colour
    // Painted by its own onMsg. Only a double-buffered one gets double clicks.
    bool createCanvas(IWindow* parent, unsigned style, unsigned exStyle, bool doubleBuffered,
                      void* parameter);
    bool createLightCanvas(IWindow* parent, unsigned style, unsigned exStyle); // painted through `paint`
    bool createAlienWindow(IWindow* parent, HWND window); // one whose messages stay with its maker
    void attachTo(HWND window, bool setUserData);
    void detach();

    void create(IWindow* parent); // realizes the window and all below it
    void destroy();
    void destroyChildren();
    bool isRealized() const { return handle != 0; }
    void addDestroyListener(EventListener* listener);
    void removeDestroyListener(EventListener* listener);

    // The tree. A walk with getChild may remove the child it stands on.
    IWindow* getParent() const { return parent; }
    IWindow* getTopParent();
    IWindow* getChild(IWindow* after); // null: the first
    unsigned getChildrenCount() const;
    IWindow* getLastChild();
    void getVisibleChildren(vector<IWindow*>& out); // all shown and enabled below it, in the order of Tab
    unsigned getZOrder() const { return zOrder; }
    bool setZOrder(unsigned position);
    void compactChildren();

    // `visible` is the window's own wish; `shown` needs all its parents too.
    bool isVisible() const { return visible; }
    bool setVisible(bool visible);
    bool isShown() const { return shown; }
    void parentVisibilityChanged(bool parentShown);
    bool isEnabled() const { return enabled; }
    bool hasTabStop() const { return tabStop; }
    void setTabStop(bool stop) { tabStop = stop; }
    string getTrimmedText();

    // Places. Bounds lie in the parent's client space, those of windows without WS_CHILD on the screen.
    Rect getBounds();
    Rect getClientAreaBounds();
    Point clientAreaToFrame(const Point& size);
    Point frameToClientArea(const Point& size);
    Point toScreen(const Point& point);
    Point fromScreen(const Point& point);
    void relayout(); // of the whole top window, after a change of sizes
    bool getWindowPlacement(WINDOWPLACEMENT* placement);
    bool setWindowPlacement(const WINDOWPLACEMENT* placement);

    // Painting
    bool invalidate(const Rect& area, bool erase);
    bool invalidate(bool erase);
    bool update(); // paints now what is invalid
    bool lockUpdate();
    bool unlockUpdate();
    bool vScroll(int dy, const Rect& area, int flags);
    bool hScroll(int dx, const Rect& area, int flags);
    void paintAll(IDC* dc); // with those of its lightweight children that the invalid area touches

    // Focus and mouse
    static IWindow* getFocusWindow();
    bool hasFocus() const;
    bool requestFocus();
    void activateTopParent();
    bool isActive() const;
    bool captureCursor();
    bool releaseCursor();
    bool hasCapturedCursor() const;
    bool showCursor(bool show);
    IWindow* findChild(const Point& point); // the lightweight window there, or this one
    IWindow* findMouseWindow(const Point& point);
    static IWindow* findWindowAt(const Point& screen);

    // The platform's window
    HWND getHandle() const;
    static IWindow* findWindow(HWND window); // null for one that isn't the toolkit's
    long getLong(int index) const;
    long setLong(int index, long value);
    int getStyle() const;
    int setStyle(int style);
    int getExStyle() const;
    string getClass() const;
    long sendMessage(unsigned message, unsigned wParam, long lParam);
    bool postMessage(unsigned message, unsigned wParam, long lParam);
    static long windowProc(HWND window, unsigned message, unsigned wParam, long lParam);
    bool processDefaultMsg(unsigned message, unsigned wParam, long lParam, long* result);

    // Its parts, for a message each. True: done with, and the previous procedure doesn't get it.
    bool onDestroy(unsigned wParam, long lParam, long* result);
    bool onPaint(unsigned wParam, long lParam, long* result);
    bool onSetFocus(unsigned wParam, long lParam, long* result);
    bool onKillFocus(unsigned wParam, long lParam, long* result);
    bool onGetMinMaxInfo(unsigned wParam, long lParam, long* result);
    bool onWindowPosChanged(unsigned wParam, long lParam, long* result);
    bool onSysColorChange(unsigned wParam, long lParam, long* result);
    bool onCommand(unsigned wParam, long lParam, long* result);
    bool onNotify(unsigned wParam, long lParam, long* result);
    bool onCtlColor(unsigned wParam, long lParam, long* result);
    bool processMouseMsg(int keys, const Point& point, bool (IWindow::*handler)(int, const Point&));
    bool processMouseWheel(int keys, const Point& point, int delta);
    void updateCursor(unsigned wParam, long lParam); // those of WM_MOUSEMOVE

private:
    bool isHeavy() const { return handle && !lightweight; }
    bool hasOwnMessages() const;
    bool hasChildAt(unsigned index, const IWindow* child) const;
    bool isParentShown();
    void paintIfTouched(IDC* dc);
    void noteLightweightChild();
    void leaveParent();
    void forget(IWindow* child);
    void tellDestroyed();

    bool handleMessage(unsigned message, unsigned wParam, long lParam, long* result);
    void callPrevious(unsigned message, unsigned wParam, long lParam, long* result);
    bool onSetCursor(long lParam, long* result);

    IWindow* getFocusWindowHere() const;
    bool holdsFocusWindow() const;
    static void loseFocus();
    static void tellFocused();
    void dropFocus();
    void dropInput(); // the focus and the capture, when this window has them
    bool onKeyMessage(unsigned message, unsigned wParam, long lParam, long* result);
    template<class Handler> bool offerMouse(const Point& point, Handler handler);
    ICursor* findCursor(const Point& point);

    bool destroying = false;
    bool visible = true;
    bool shown = false;
    bool enabled = true;
    bool lightweight = false;
    bool hasLightweightChildren = false;
    bool toolkitPaints = false; // WM_PAINT goes through `paint`, double-buffered
    bool tabStop = false;
    HWND handle = 0;                            // the shared one of a lightweight window
    WNDPROC previousProcedure = DefWindowProcA; // gets what the toolkit doesn't handle
    string text;                                // heavy windows keep it in the platform's window
    Rect bounds;
    // Nothing clips a lightweight window: all that it drew the last time, with its bounds. Empty when it has
    // changed since.
    Rect reach;
    IWindow* parent = nullptr;           // takes its children's fields back when it goes
    Reference<IWindow> heldParent;       // the same, from realizing to destruction
    unsigned zOrder = 0;                 // the index among the parent's children
    vector<Reference<IWindow>> children; // with holes
};

// Registers a class of platform windows that the toolkit handles. `background` is a brush or a system
// colour's index + 1, 0 for none.
bool createWindowClass(const string& name, unsigned style, HBRUSH background, IIcon* icon,
                       int windowExtraBytes, int classExtraBytes);
