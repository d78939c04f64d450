#include "wtk/widget/scrollbar.h"

#include <cstdint>

#include "wtk/widget/widgets.h"
#include "wtk/window/events.h"

static constexpr int thickness = 17; // also the length of an arrow
static constexpr int smallestThumb = 12;
static constexpr int thumbStart = thickness - 1; // the thumb may overlap each arrow by one pixel
static constexpr int delay = 200, interval = 50; // before the first repeat and between repeats, in ms

ScrollBar* createScrollBar(bool vertical) { return new ScrollBar(vertical); }

ScrollBar::ScrollBar(bool vertical)
    : vertical(vertical), timerListener(bindMember(this, &ScrollBar::onTimer)) {}

void ScrollBar::setValue(int newValue) {
    newValue = std::max(minimum, std::min(last, newValue));
    if (newValue == value) return;
    invalidate(getRect(thumb), false);
    value = newValue;
    invalidate(getRect(thumb), false);
}

int ScrollBar::getTarget(ScrollEvent* event) const {
    switch (event->getCode()) {
    case ScrollEvent::lineBack:
        return value - 1;
    case ScrollEvent::lineForward:
        return value + 1;
    case ScrollEvent::pageBack:
        return value - page;
    case ScrollEvent::pageForward:
        return value + page;
    case ScrollEvent::toStart:
        return minimum;
    case ScrollEvent::toEnd:
        return last;
    default:
        return event->getValue();
    }
}

void ScrollBar::setRange(int newMinimum, int maximum, int newPage, bool hideWhenEmpty) {
    invalidate(false);
    minimum = newMinimum;
    page = newPage;
    last = page > 0 ? maximum - page + 1 : 0;
    if (page == 0) value = 0;
    if (autoHide && page > 0) setVisible(true);
    autoHide = hideWhenEmpty;
    if (autoHide && page == 0) setVisible(false);
}

Point ScrollBar::computeSize(int width, int height) {
    return orient({thickness, std::max(2 * thickness, orient({width, height}).y)});
}

// Its parts

// The products need 64 bits, since a list may have very many rows.
ScrollBar::Span ScrollBar::getThumb() {
    const std::int64_t run = getLength() - 2 * thumbStart;
    const std::int64_t total = std::int64_t(last) + page - 1;
    std::int64_t length = run, offset = 0;
    if (last > 0) {
        if (total > 0) length = std::max<std::int64_t>(smallestThumb, (run * page + total / 2) / total);
        offset = std::max<std::int64_t>(0, run - length) * std::clamp(value, 0, last) / last;
    }
    const int from = thumbStart + int(offset);
    return {from, from + int(std::min(length, run - offset))};
}

ScrollBar::Span ScrollBar::getSpan(Part part) {
    switch (part) {
    case firstArrow:
        return {0, thickness};
    case secondArrow:
        return {getLength() - thickness, getLength()};
    case trackBefore:
        return {thickness, getThumb().from};
    case trackAfter:
        return {getThumb().to, getLength() - thickness};
    case thumb:
        return getThumb();
    case none:
        break;
    }
    return {};
}

Rect ScrollBar::getRect(Part part) {
    const Rect area = getClientAreaBounds();
    const Span span = getSpan(part);
    return {area.corner() + orient({0, span.from}), orient({orient(area.size()).x, span.length()})};
}

void ScrollBar::paint(IDC* dc) {
    const Rect area = getClientAreaBounds();
    widgets::fillFace(dc, area);
    dc->selectPen(createPen(SysColor(COLOR_BTNSHADOW)));
    dc->drawRect(area);

    const Point side = orient({1, 0}), ends = orient({0, thickness});
    Rect track = area;
    track.narrow({ends.x + side.x, ends.y + side.y, ends.x + 2 * side.x, ends.y + side.y});
    dc->fillRect(track, createSolidBrush(SysColor(COLOR_BTNFACE).brightness(90)));

    const Point iconPlace(2, 2);
    paintPart(dc, firstArrow, active == firstArrow);
    dc->drawIcon(getRect(firstArrow).corner() + iconPlace, getFirstArrowIcon());
    paintPart(dc, secondArrow, active == secondArrow);
    dc->drawIcon(getRect(secondArrow).corner() + iconPlace, getSecondArrowIcon());
    paintPart(dc, thumb, false);
}

void ScrollBar::paintPart(IDC* dc, Part part, bool sunken) {
    Rect rect = getRect(part);
    const SysColor face(COLOR_BTNFACE), highlight(COLOR_BTNHIGHLIGHT);
    const Color dark = face.brightness(90);
    widgets::fillFace(dc, rect);
    dc->selectPen(createPen(SysColor(COLOR_BTNSHADOW)));
    dc->drawRect(rect);
    if (part == thumb && active == thumb) return; // flat while it is dragged
    rect.narrow({1, 1, 1, 1});
    widgets::drawBevel(dc, rect, sunken ? dark : highlight, sunken ? highlight : dark);
}

// What the user does

bool ScrollBar::onLButtonDown(int, const Point& point) {
    mouse = point;
    active = none;
    for (Part part : {firstArrow, secondArrow, trackBefore, trackAfter, thumb})
        if (isMouseOn(part)) active = part;
    if (active == none) return false;
    grabOffset = getMousePosition() - getSpan(active).from;
    invalidate(false);
    captureCursor();
    if (active != thumb) startTimer(delay, false);
    return false;
}

// The repeat pauses while the mouse is off the pressed part.
bool ScrollBar::onMouseMove(int, const Point& point) {
    mouse = point;
    if (active == thumb)
        drag();
    else if (active != none && !isMouseOn(active))
        stopTimer();
    else if (active != none && timer == noTimer)
        startTimer(delay, false);
    return true;
}

bool ScrollBar::onLButtonUp(int, const Point& point) {
    mouse = point;
    stopTimer();
    const Part released = std::exchange(active, none);
    if (released == none) return true;
    invalidate(false);
    releaseCursor();
    if (released == thumb)
        send(ScrollEvent::thumbReleased, value);
    else
        sendStep(released);
    return true;
}

void ScrollBar::drag() {
    const std::int64_t room = getLength() - 2 * thickness - getThumb().length();
    if (room <= 0) return;
    const std::int64_t offset = getMousePosition() - grabOffset - thickness;
    const std::int64_t wanted = (offset * last + room / 2) / room;
    send(ScrollEvent::thumbMoved, int(std::max<std::int64_t>(minimum, std::min<std::int64_t>(last, wanted))));
}

void ScrollBar::startTimer(int milliseconds, bool repeat) {
    stopTimer();
    timer = addTimer(milliseconds, timerListener, repeat ? this : nullptr, repeat);
}

void ScrollBar::stopTimer() {
    if (timer != noTimer) removeTimerByID(timer);
    timer = noTimer;
}

void ScrollBar::onTimer(TimerEvent* event) {
    if (!event->getData()) startTimer(interval, true); // the delay is over
    sendStep(active);
}

// A step is sent only while the mouse is on the part, so paging stops when the thumb reaches the mouse.
void ScrollBar::sendStep(Part part) {
    if (part != none && isMouseOn(part)) send(ScrollEvent::Code(part - 1), 0);
}

void ScrollBar::send(ScrollEvent::Code code, int sentValue) {
    const Reference<IWindow> kept = this;
    listeners.tell(new ScrollEvent(code, sentValue));
}
