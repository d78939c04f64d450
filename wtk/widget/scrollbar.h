#pragma once

#include "base/listeners.h"
#include "wtk/drawing/drawingobjects.h"
#include "wtk/window/iwindow.h"
#include "wtk/window/timer.h"

class TimerEvent;

// What the user does with a scroll bar. The value is the thumb's when that is moved or released, else 0.
// The bar itself has no part that goes to the start or the end.
class ScrollEvent : public IEvent {
public:
    enum Code { lineBack, lineForward, pageBack, pageForward, thumbReleased, thumbMoved, toStart, toEnd };

    ScrollEvent(Code code, int value) : code(code), value(value) {}

    virtual int getCode() const { return code; }
    virtual int getValue() const { return value; }

private:
    const Code code;
    const int value;
};

// A scroll bar that its owner moves. It never scrolls anything itself: it tells its listeners with
// ScrollEvents which part was used, and the owner answers with setValue. A held arrow or track repeats.
class ScrollBar : public IWindow {
public:
    explicit ScrollBar(bool vertical);

    virtual void addListener(EventListener* listener) { listeners.add(listener); }
    virtual void removeListener(EventListener* listener) { listeners.remove(listener); }
    virtual int getValue() const { return value; } // the first position to be seen
    virtual int getMinimum() const { return minimum; }
    virtual int getMaximum() const { return last + page - 1; }
    virtual int getPage() const { return page; }
    virtual void setValue(int newValue);
    int getTarget(ScrollEvent* event) const; // the value that the user wants, perhaps beyond the ends
    // A page of 0 leaves nothing to scroll, and hides the bar when it should hide itself.
    virtual void setRange(int newMinimum, int maximum, int newPage, bool hideWhenEmpty);

    // Everything is computed as for a vertical bar: this turns a point or a size into its terms, and back.
    virtual Point orient(const Point& point) const { return vertical ? point : Point(point.y, point.x); }
    virtual IIcon* getFirstArrowIcon() const { return getBitmapIcon(vertical ? 334 : 336); }
    virtual IIcon* getSecondArrowIcon() const { return getBitmapIcon(vertical ? 335 : 337); }

    void realize(IWindow* parent) override { createLightweight(parent); }
    void destroyed() override { stopTimer(); }
    Point computeSize(int width, int height) override;
    void paint(IDC* dc) override;
    bool onLButtonDown(int, const Point& point) override;
    bool onLButtonDblClick(int keys, const Point& point) override { return onLButtonDown(keys, point); }
    bool onLButtonUp(int, const Point& point) override;
    bool onMouseMove(int, const Point& point) override;

private:
    enum Part { none, firstArrow, secondArrow, trackBefore, trackAfter, thumb }; // in the order of the codes
    struct Span {
        int from, to; // along the bar, from its start
        int length() const { return to - from; }
    };

    int getLength() { return orient(getClientAreaBounds().size()).y; }
    int getMousePosition() { return orient(mouse - getClientAreaBounds().corner()).y; }
    bool isMouseOn(Part part) { return getRect(part).includes(mouse); }
    Span getThumb();
    Span getSpan(Part part);
    Rect getRect(Part part);
    void paintPart(IDC* dc, Part part, bool sunken);

    void drag();
    void startTimer(int milliseconds, bool repeat);
    void stopTimer();
    void onTimer(TimerEvent* event);
    void sendStep(Part part);
    void send(ScrollEvent::Code code, int sentValue);

    const bool vertical;
    int value = 0, minimum = 0, last = 0, page = 0;
    bool autoHide = false;
    Point mouse;        // where it was last
    Part active = none; // what it pressed
    int grabOffset = 0; // from the start of the active part to where it was pressed
    unsigned timer = noTimer;
    const Reference<EventListener> timerListener;
    Listeners listeners;
};

ScrollBar* createScrollBar(bool vertical);
