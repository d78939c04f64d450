#pragma once

#include "wtk/panes/surroundedpane.h"
#include "wtk/window/navigation.h"
#include "wtk/window/timer.h"

class IDC;
class IEvent;

// A frame: a window inside the desktop (mdidesktop.h), with a caption, a border to size it, and buttons to
// close and to maximise it. It is filled like a SurroundedPane. A new frame is hidden: whoever opens it adds
// it to the desktop, places it, shows it and requests the focus for it, which makes it the active frame.
class MDIPane : public ISurroundedPane {
public:
    static constexpr unsigned castId = frameCastId;

    MDIPane(const string& title, int horizontalGap, int verticalGap);

    void setMargins(const Insets& margins) override { content->setMargins(margins); }
    void setGaps(int horizontal, int vertical) override { content->setGaps(horizontal, vertical); }
    void setCenter(IWindow* window) override { content->setCenter(window); }
    void setTop(IWindow* window) override { content->setTop(window); }
    void setBottom(IWindow* window) override { content->setBottom(window); }
    void setLeft(IWindow* window) override { content->setLeft(window); }
    void setRight(IWindow* window) override { content->setRight(window); }
    virtual void setCaptionWidget(IWindow* widget); // left of the title

    void maximize(bool on) override;
    bool isMaximized() override { return maximized; }
    Rect getRestoreBounds() override { return restoreBounds; }

    // What its desktop needs
    void fitIntoDesktop(const Rect& area);
    // Keeps the frame wholly in the desktop, as far as there is room, until the user moves or sizes it: a
    // frame may be restored before the main window has its final size.
    void stayWhole() { staysWhole = true; }
    void invalidateCaption();
    // Captures the mouse if it is on the border, and shows the sizing cursor; the frame releases the capture
    // when the mouse leaves the border. Returns whether the mouse is on the border.
    bool holdMouse(const Point& screen);

    void realize(IWindow* parent) override;
    void destroyed() override;
    ICursor* getCursor(const Point& point) override;
    void onCursorLost() override;
    void activate() override;
    void onFocus() override;
    void doRelayout() override; // deferred to a timer, so that many calls cause one layout
    void* cast(unsigned id) override;
    bool onMsg(unsigned message, unsigned wParam, long lParam, long* result) override;
    bool isTopWindow() override { return true; }
    void layout() override;
    Point computeSize(int width, int height) override;
    void setText(const string& text) override;

private:
    // How much of the caption stays in the desktop when the frame leaves it at the left, where both buttons
    // must be seen, and at the right
    static constexpr int reachLeft = 44, reachRight = 16;

    enum class Action { none, moving, sizing, closing, maximizing }; // what the pressed mouse button does
    struct Caption {
        Rect area, closeButton, maximizeButton;
    };

    Caption getCaption();
    int getCaptionHeight();
    int getMostWidth(int offered);
    Point hitTestBorder(const Point& point); // on each axis -1: left or top edge, 1: right or bottom, 0: none
    void relayoutNow(IEvent*);
    void makeRoomAfterGrowing(const Rect& before);

    bool onPress(const Point& point);
    bool onDoubleClick(const Point& point);
    bool onMove(const Point& point);
    bool onRelease(const Point& point);
    bool isOnCaptionWidget(const Point& point);
    bool begin(Action begun, const Point& point); // always returns true, for the handler to pass on
    void end();
    void moveTo(const Point& screen);
    void sizeTo(const Point& screen);
    void place(const Rect& bounds);
    void updateHot(const Point& point);
    void showMoveCursor(IEvent*);

    void paintFrame();
    void paintCaption(IDC* dc, const Caption& caption);

    const Reference<SurroundedPane> content;
    Reference<IWindow> lastFocused; // the window inside that gets the focus when the frame does
    Reference<IWindow> captionWidget;
    Rect restoreBounds; // where the user put the frame; all 0 before the first layout
    bool maximized = false, staysWhole = false;
    bool relayoutWaits = false;

    Action action = Action::none;
    Point edges;  // the edges being dragged, as hitTestBorder returns them
    Point anchor; // the mouse's screen position that matches the bounds (moving) or startBounds (sizing)
    Rect startBounds;
    bool closeHot = false, maximizeHot = false; // the mouse is over the button
    unsigned moveCursorTimer = noTimer;
};

MDIPane* createMDIPane(const string& title, IIcon* icon, int horizontalGap, int verticalGap);
