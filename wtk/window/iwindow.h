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

// The base of every window, pane and widget. A heavy window owns a platform window. A lightweight window
// shares the platform window of its parent: its bounds and every point that it is given lie in the client
// space of the shared window, and the heavy window paints it and hands it the mouse and the keys.
//
// A parent holds a reference to each child, and a realized window holds a reference to its parent. A realized
// window stays alive until destroy().
class IWindow : public virtual IBase {
public:
    static constexpr unsigned castId = 1;

    IWindow() = default;

    // The window's life, for subclasses to override. `realize` makes the window exist on the screen, by
    // calling one of the create... operations below.
    virtual void realize(IWindow*) {}
    virtual void destroyed() {} // called once, after the window has let go of its children
    virtual void sysColorsChanged() {}
    virtual void showingWindow(bool) {} // called when isShown() has changed
    virtual void paint(IDC*) {}         // not clipped to the bounds

    // Input. Mouse handlers get the MK_ bits, the mouse's position and, for the wheel, the distance (120 a
    // notch); key handlers get the VK_ number and the message's flags. True means handled; after false a
    // lightweight window's parent is offered the mouse event.
    virtual bool onLButtonDown(int, const Point&) { return false; }
    virtual bool onLButtonUp(int, const Point&) { return false; }
    virtual bool onLButtonDblClick(int, const Point&) { return false; }
    virtual bool onRButtonDown(int, const Point&) { return false; }
    virtual bool onRButtonUp(int, const Point&) { return false; }
    virtual bool onMouseMove(int, const Point&) { return false; }
    virtual bool onMouseWheel(int, const Point&, int) { return false; }
    virtual ICursor* getCursor(const Point&); // null: the platform's control sets its own cursor
    virtual void activate() {} // called on a top window when it or a window inside it gets the focus
    virtual void onFocus();
    virtual void onFocusLost() {}
    virtual bool onKeyDown(int, int) { return false; }
    virtual bool onKeyUp(int, int) { return false; }
    virtual bool onChar(char, int) { return false; }

    ~IWindow() override;

    virtual void doRelayout(); // sizes the window within its limits and lays it out
    void* cast(unsigned id) override { return id == castId ? this : nullptr; }
    // A heavy window sees each of its messages here first. True: the message is handled, and the last
    // parameter holds its result.
    virtual bool onMsg(unsigned, unsigned, long, long*) { return false; }
    virtual void add(IWindow* child);
    virtual void remove(IWindow* child);
    // A top window stands alone, like a frame or a tooltip: it has a parent, but is not among that parent's
    // children.
    virtual bool isTopWindow() { return false; }
    virtual IWindow* getTooltipWindow(const Point&) { return nullptr; }
    virtual bool createDragImage(IDragContext*, const Point&) { return false; }

    // Layout. computeSize is offered a width and a height, and returns the size that the window wants. An
    // offer from 1 to 16383 is the room there is; 0 asks for the natural size, 16384 for the largest size
    // that the window can use, and preferredSize for the size in which it would like to open.
    static constexpr int preferredSize = -1;
    virtual void layout() {}
    virtual Point computeSize(int, int) { return {}; }
    virtual void setEnabled(bool enabled);
    // Without a batch the window moves at once. `flags` are SWP_ flags.
    virtual bool setBounds(IBoundsContext* batch, const Rect& bounds, int flags);
    virtual bool isMaximized() { return false; }
    virtual void maximize(bool) {}
    virtual Rect getRestoreBounds() { return getBounds(); }

    virtual string getText();
    virtual void setText(const string& text);
    virtual Color getBackground();
    virtual Color getForeground();
    virtual void setBackground(const Color&) {}
    virtual void setForeground(const Color&) {}
    virtual int getDialogCode(const MSG* message); // DLGC_ bits: the keys that the window wants for itself

    // The mouse was taken away while this window had captured it: a message box has opened, another frame has
    // come to the front, or this window is hidden. What the mouse was held for must end without effect. By
    // default the window is told that the button was released far outside.
    virtual void onCursorLost();

    // Realizing, for overrides of `realize`: each answers whether it worked.
    bool createLightweight(IWindow* parent);
    bool createWindow(IWindow* parent, const string& className, unsigned style, unsigned exStyle,
                      void* parameter);
    bool createPane(IWindow* parent); // a plain child window in the face colour
    // A canvas paints itself in its onMsg. Only a double-buffered canvas gets double clicks.
    bool createCanvas(IWindow* parent, unsigned style, unsigned exStyle, bool doubleBuffered,
                      void* parameter);
    bool createLightCanvas(IWindow* parent, unsigned style, unsigned exStyle); // painted through `paint`
    bool createAlienWindow(IWindow* parent, HWND window); // wraps a window whose messages its maker handles
    void attachTo(HWND window, bool setUserData);
    void detach();

    void create(IWindow* parent); // realizes the window and all below it
    void destroy();
    void destroyChildren();
    bool isRealized() const { return handle != 0; }
    void addDestroyListener(EventListener* listener);
    void removeDestroyListener(EventListener* listener);

    // The tree. A loop over getChild may remove the child that it has just got.
    IWindow* getParent() const { return parent; }
    IWindow* getTopParent();
    IWindow* getChild(IWindow* after); // null: the first
    unsigned getChildrenCount() const;
    IWindow* getLastChild();
    void getVisibleChildren(vector<IWindow*>& out); // all shown and enabled descendants, in Tab order
    unsigned getZOrder() const { return zOrder; }
    bool setZOrder(unsigned position);
    void compactChildren(); // closes the holes that removed children have left

    // `visible` is the window's own setting; `shown` is true only while all its parents are visible too.
    bool isVisible() const { return visible; }
    bool setVisible(bool visible);
    bool isShown() const { return shown; }
    void parentVisibilityChanged(bool parentShown);
    bool isEnabled() const { return enabled; }
    // Until a window is ready, the user can go to the fields inside it, but not change them: what they show
    // has yet to come. It looks as usual, and has the focus itself if its first field would have it.
    void setReady(bool isReady);
    IWindow* findUnready(); // this window, or else the nearest one around it, that isn't ready; or null
    void missInput() { missesInput = true; }
    void forgetMissedInput() { missesInput = false; }
    bool hasMissedInput() const { return missesInput; }
    bool hasTabStop() const { return tabStop; }
    void setTabStop(bool stop) { tabStop = stop; }
    string getTrimmedText();

    // Positions. Bounds lie in the parent's client space; the bounds of a window without WS_CHILD lie on the
    // screen.
    Rect getBounds();
    Rect getClientAreaBounds();
    Point clientAreaToFrame(const Point& size);
    Point frameToClientArea(const Point& size);
    Point toScreen(const Point& point);
    Point fromScreen(const Point& point);
    void relayout(); // lays out the whole top window again, after sizes have changed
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
    void paintAll(IDC* dc); // paints the window and the lightweight children that the invalid area touches

    // Focus and mouse
    static IWindow* getFocusWindow();
    bool hasFocus() const;
    bool requestFocus(); // refused to a window that is disabled, behind a message box or being destroyed
    void activateTopParent();
    bool isActive() const;
    bool captureCursor(); // refused behind a message box, and to a window that is being destroyed
    bool releaseCursor();
    bool hasCapturedCursor() const;
    bool showCursor(bool show);
    IWindow* findChild(const Point& point); // the innermost lightweight window there, or else this window
    IWindow* findMouseWindow(const Point& point);
    static IWindow* findWindowAt(const Point& screen);

    // The platform's window
    HWND getHandle() const;
    static IWindow* findWindow(HWND window); // null for a window that isn't the toolkit's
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

    // The default handlers of single messages. True: the message is handled, and the previous window
    // procedure doesn't get it.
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
    void updateCursor(unsigned wParam, long lParam); // takes the parameters of WM_MOUSEMOVE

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
    void dropInput(); // gives up the focus and the mouse capture, if this window has them
    void loseCursor();
    bool onKeyMessage(unsigned message, unsigned wParam, long lParam, long* result);
    template<class Handler> bool offerMouse(const Point& point, Handler handler);
    ICursor* findCursor(const Point& point);

    bool destroying = false; // until the window is gone: it may be created again
    bool visible = true;
    bool shown = false;
    bool enabled = true;
    bool lightweight = false;
    bool hasLightweightChildren = false;
    bool toolkitPaints = false; // WM_PAINT goes through `paint`, double-buffered
    bool tabStop = false;
    HWND handle = 0; // for a lightweight window, the handle that it shares
    bool ready = true, missesInput = false;
    WNDPROC previousProcedure = DefWindowProcA; // gets what the toolkit doesn't handle
    string text; // unused by a heavy window, whose platform window keeps the text
    Rect bounds;
    // Nothing clips a lightweight window, so it may draw outside its bounds. This is the box around its
    // bounds and all that it drew in its last paint; empty once the window has been invalidated since.
    Rect reach;
    IWindow* parent = nullptr;           // unless heldParent holds it, the parent clears this when it dies
    Reference<IWindow> heldParent;       // keeps the parent alive from realizing to destruction
    unsigned zOrder = 0;                 // the index among the parent's children
    vector<Reference<IWindow>> children; // a removed child may leave a null entry
};

// Registers a class of platform windows that the toolkit handles. `background` is a brush or a system
// colour's index + 1, 0 for none.
bool createWindowClass(const string& name, unsigned style, HBRUSH background, IIcon* icon,
                       int windowExtraBytes, int classExtraBytes);
