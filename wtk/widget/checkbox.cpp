#include "wtk/widget/checkbox.h"

#include "wtk/widget/widgets.h"
#include "wtk/window/events.h"

static constexpr int boxSize = 13; // the box as drawn; its pictures are 16 wide and high
static constexpr int captionIndent = 18, focusIndent = 16;

namespace {

struct Pictures {
    int box, pressedBox, mark, disabledMark;
};
constexpr Pictures checkPictures{306, 308, 307, 309}, radioPictures{310, 312, 311, 313};
constexpr int readOnlyBox = 324;

const Pictures& getPictures(const IRadioBand* band) { return band ? radioPictures : checkPictures; }

bool isSwitch(int key) {
    return key == VK_SPACE || key == VK_ADD || key == VK_OEM_PLUS || key == VK_SUBTRACT ||
           key == VK_OEM_MINUS;
}

} // namespace

CheckBox* createCheckBox(const string& caption) { return new CheckBox(caption, nullptr); }

CheckBox* createRadioButton(const string& caption, IRadioBand* band) { return new CheckBox(caption, band); }

CheckBox::CheckBox(const string& caption, IRadioBand* band)
    : band(band), caption(caption), foreground(SysColor(COLOR_BTNTEXT)) {
    setTabStop(true);
}

CheckBox::~CheckBox() {
    if (band) band->forget(this);
}

void* CheckBox::cast(unsigned id) {
    switch (id) {
    case castId:
        return this;
    case IStatic::castId:
        return static_cast<IStatic*>(this);
    case IEventSource::castId:
        return static_cast<IEventSource*>(this);
    }
    return IWindow::cast(id);
}

void CheckBox::setChecked(bool newChecked) {
    if (newChecked == checked) return;
    checked = newChecked;
    invalidate(false);
    notify();
}

void CheckBox::setEditable(bool newEditable) {
    if (newEditable == editable) return;
    editable = newEditable;
    setEnabled(editable);
    setTabStop(editable);
}

void CheckBox::setIcons(IIcon* newMark, IIcon* newDisabledMark) {
    mark = newMark;
    disabledMark = newDisabledMark;
    invalidate(false);
}

void CheckBox::setText(const string& newCaption) {
    if (newCaption == caption) return;
    caption = newCaption;
    measured = {};
    invalidate(false);
}

void CheckBox::setForeground(const Color& color) {
    foreground = color;
    invalidate(false);
}

Point CheckBox::computeSize(int width, int) {
    if (caption.empty()) return {boxSize, boxSize};
    if (measured == Point()) {
        measured = widgets::measureText(this, caption) + Point(captionIndent + 2, 0);
        measured.y = std::max(measured.y, boxSize);
    }
    return {std::max(width, measured.x), measured.y};
}

IIcon* CheckBox::getBox() {
    if (!editable) return getBitmapIcon(readOnlyBox);
    const bool looksPressed = !isEnabled() || (pressed && over) || !heldKeys.empty();
    const Pictures& pictures = getPictures(band);
    return getBitmapIcon(looksPressed ? pictures.pressedBox : pictures.box);
}

IIcon* CheckBox::getMark() {
    IIcon* const own = isGreyed() ? disabledMark : mark;
    const Pictures& pictures = getPictures(band);
    return own ? own : getBitmapIcon(isGreyed() ? pictures.disabledMark : pictures.mark);
}

void CheckBox::paint(IDC* dc) {
    const Rect area = getClientAreaBounds();
    const Point box(area.left, area.top + (area.height() - boxSize) / 2);
    widgets::fillFace(dc, area);
    dc->drawSmallIcon(box, getBox());
    if (checked) dc->drawSmallIcon(box, getMark());
    if (hasFocus()) { // drawn before the caption, whose descenders reach into the rectangle's lower edge
        const int right = std::min<int>(area.right, area.left + computeSize(0, 0).x);
        dc->drawFocusRect(caption.empty() ? Rect(box + Point(2, 2), {8, 8})
                                          : Rect(area.left + focusIndent, area.top, right, area.bottom));
    }

    widgets::startText(dc, isGreyed() ? SysColor(COLOR_GRAYTEXT) : foreground);
    TEXTMETRICA metrics{};
    dc->getTextMetrics(&metrics);
    const int x = area.left + captionIndent;
    dc->drawText(x, area.top + (area.height() - metrics.tmHeight) / 2, caption, area.right - x, true);
}

IWindow* CheckBox::getTooltipWindow(const Point&) { return widgets::createTooltipFor(tooltip); }

// What the user does

void CheckBox::onFocusLost() {
    heldKeys.clear();
    invalidate(false);
}

bool CheckBox::onLButtonDown(int, const Point&) {
    pressed = over = true;
    captureCursor();
    invalidate(false);
    if (hasTabStop()) requestFocus(); // the window that loses the focus may destroy this box
    return true;
}

bool CheckBox::onMouseMove(int keys, const Point& point) {
    if (!pressed || !(keys & MK_LBUTTON)) return true;
    const bool nowOver = getClientAreaBounds().includes(point);
    if (nowOver != over) invalidate(false);
    over = nowOver;
    return true;
}

bool CheckBox::onLButtonUp(int, const Point& point) {
    const bool clicked = pressed && isShown() && isEnabled() && getClientAreaBounds().includes(point);
    pressed = over = false;
    releaseCursor();
    invalidate(false);
    if (!clicked) return true;
    if (band) {
        band->select(this);
    } else {
        checked = !checked;
        notify();
    }
    return true;
}

bool CheckBox::onKeyDown(int key, int flags) {
    if (flags & KEY_REPEATS || !isSwitch(key)) return true;
    heldKeys.push_back(key);
    invalidate(false);
    return true;
}

bool CheckBox::onKeyUp(int key, int) {
    const auto held = std::find(heldKeys.begin(), heldKeys.end(), key);
    if (held == heldKeys.end()) return false;
    heldKeys.erase(held);
    invalidate(false);
    const Reference<IWindow> kept = this;
    const bool off = key == VK_SUBTRACT || key == VK_OEM_MINUS;
    if (band) {
        if (!off) band->select(this);
    } else {
        checked = key == VK_SPACE ? !checked : !off;
    }
    notify();
    return true;
}

void CheckBox::notify() {
    if (widgets::isHeld(this)) listeners.tell(createWidgetEvent(this));
}
