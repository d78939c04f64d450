#pragma once

#include "base/listeners.h"
#include "wtk/drawing/drawingobjects.h"
#include "wtk/window/iwindow.h"
#include "wtk/window/timer.h"

class TimerEvent;

// What the user does with a scroll bar. For thumbMoved and thumbReleased the value is the thumb's position,
// otherwise it is 0. The bar itself never sends toStart or toEnd.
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
    // A page of 0 leaves nothing to scroll; with `hideWhenEmpty` the bar is then hidden.
    virtual void setRange(int newMinimum, int maximum, int newPage, bool hideWhenEmpty);

    // Everything is computed as for a vertical bar. For a horizontal bar this swaps x and y of a point or a
    // size, which converts in both directions.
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
    // The parts from firstArrow to trackAfter are in the order of ScrollEvent's codes: sendStep relies on
    // that.
    enum Part { none, firstArrow, secondArrow, trackBefore, trackAfter, thumb };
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
    Point mouse;        // the mouse's last position
    Part active = none; // the part that the mouse is holding down
    int grabOffset = 0; // from the start of the active part to where it was pressed
    unsigned timer = noTimer;
    const Reference<EventListener> timerListener;
    Listeners listeners;
};

ScrollBar* createScrollBar(bool vertical);
