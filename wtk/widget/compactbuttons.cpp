#include "wtk/widget/compactbuttons.h"

#include "wtk/widget/widgets.h"
#include "wtk/window/events.h"

CompactButtons* createCompactButtons(IIcon* image, IIcon* disabledImage, unsigned count, int width,
                                     int height) {
    return new CompactButtons(image, disabledImage, count, {width, height});
}

CompactButtons::CompactButtons(IIcon* image, IIcon* disabledImage, unsigned count, const Point& size)
    : image(image), disabledImage(disabledImage ? disabledImage : image), size(size),
      buttons(std::max(1u, count)) {}

void CompactButtons::setImage(IIcon* newImage) {
    image = newImage;
    invalidate(false);
}

void CompactButtons::setButtonEnabled(unsigned index, bool enabled) {
    if (index < buttons.size()) buttons[index].enabled = enabled;
}

void CompactButtons::setButtonTooltip(unsigned index, const string& text) {
    if (index < buttons.size()) buttons[index].tooltip = text;
}

void CompactButtons::addButtonListener(unsigned index, EventListener* listener) {
    if (index < buttons.size()) buttons[index].listeners.add(listener);
}

void CompactButtons::removeButtonListener(unsigned index, EventListener* listener) {
    if (index < buttons.size()) buttons[index].listeners.remove(listener);
}

int CompactButtons::findButton(const Point& point) {
    const Point corner = getClientAreaBounds().corner();
    if (!Rect(corner, size).includes(point)) return none;
    const unsigned index = (point.y - corner.y) / std::max(1, getButtonHeight());
    return index < buttons.size() && buttons[index].enabled ? int(index) : none;
}

// The frames of neighbouring buttons overlap by one row of pixels.
Rect CompactButtons::getFrame(int index) {
    const Point corner = getClientAreaBounds().corner();
    if (buttons.size() == 1) return {corner, size};
    const int height = getButtonHeight();
    return {corner + Point(0, std::max(0, height * index - 1)), {size.x, height + 1}};
}

void CompactButtons::paint(IDC* dc) {
    const Rect area = getClientAreaBounds();
    widgets::fillFace(dc, area);
    dc->drawIcon(area.corner(), isEnabled() ? image : disabledImage);
    const SysColor shadow(COLOR_BTNSHADOW), highlight(COLOR_BTNHIGHLIGHT);
    if (pressed != none && hover == pressed)
        widgets::drawBevel(dc, getFrame(pressed), shadow, highlight);
    else if (pressed != none || hover != none)
        widgets::drawBevel(dc, getFrame(pressed != none ? pressed : hover), highlight, shadow);
}

IWindow* CompactButtons::getTooltipWindow(const Point& point) {
    const int index = findButton(point);
    return index == none ? nullptr : widgets::createTooltipFor(buttons[index].tooltip);
}

void CompactButtons::hoverOver(int index) {
    if (index == hover) return;
    if (pressed == none && hover == none) captureCursor();
    if (pressed == none && index == none) releaseCursor();
    hover = index;
    invalidate(false);
}

// For a mouse that rests where the stack has appeared.
void CompactButtons::findMouse() {
    Point mouse;
    if (GetCursorPos(&mouse) && findWindowAt(mouse) == this) hoverOver(findButton(fromScreen(mouse)));
}

void CompactButtons::forgetMouse() {
    hover = pressed = none;
    releaseCursor();
    invalidate(false);
}

void CompactButtons::showingWindow(bool shows) {
    if (shows)
        findMouse();
    else
        forgetMouse();
}

bool CompactButtons::onMouseMove(int, const Point& point) {
    hoverOver(findButton(point));
    return true;
}

bool CompactButtons::onLButtonDown(int, const Point& point) {
    hoverOver(findButton(point));
    pressed = hover;
    invalidate(false);
    return true;
}

bool CompactButtons::onLButtonUp(int, const Point& point) {
    const Reference<IWindow> kept = this;
    const int released = findButton(point);
    const int clicked = released == pressed && isEnabled() ? pressed : none;
    pressed = none;
    invalidate(false);
    if (released == none) releaseCursor();
    if (clicked == none) return true;
    forgetMouse(); // the listener may open a window over the buttons
    buttons[clicked].listeners.tell(createWidgetEvent(this));
    findMouse();
    return true;
}
