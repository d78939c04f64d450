#include "wtk/bars/toolbarbutton.h"

#include <algorithm>

#include "base/listeners.h"
#include "wtk/bars/toolbar.h"
#include "wtk/edit/itextedit.h"
#include "wtk/widget/tooltip.h"
#include "wtk/window/idc.h"
#include "wtk/window/navigation.h"

static constexpr int separatorSize = 4;
static constexpr int rim = 4;        // around the picture's cell, on each side
static constexpr int arrowWidth = 8; // of a button with a menu
static constexpr int menuArrow = 304;

ToolbarButton::ToolbarButton(int id, const Face& face, int cellSize, bool framed)
    : id(id), face(face), cellSize(cellSize), framed(framed) {
    setTabStop(!isSeparator());
}

void* ToolbarButton::cast(unsigned id) {
    return id == IToolbarButton::castId ? static_cast<IToolbarButton*>(this) : IWindow::cast(id);
}

IWindow* ToolbarButton::getTooltipWindow(const Point&) {
    return face.tooltip.empty() ? nullptr : createTooltip(face.tooltip);
}

void ToolbarButton::setText(const string& text) {
    if (text == face.text) return;
    face.text = text;
    invalidate(false);
}

void ToolbarButton::setDefault(bool isDefaultButton) {
    if (defaultButton != isDefaultButton) invalidate(false);
    defaultButton = isDefaultButton;
}

void ToolbarButton::setDown(bool isDown) {
    down = isDown;
    invalidate(false);
}

void ToolbarButton::setEnabled(bool enabled) {
    IWindow::setEnabled(enabled);
    if (!enabled && hasFocus()) returnToField(this, nullptr);
}

void ToolbarButton::showFocus() {
    invalidate(false);
    invalidateDefaultButton(getTopParent());
}

void ToolbarButton::setPressed(bool isPressed) {
    pressed = isPressed;
    invalidate(false);
}

Point ToolbarButton::computeSize(int, int) {
    if (!isVisible()) return {};
    if (isSeparator()) return {separatorSize, separatorSize};
    Point size(2 * rim, cellSize + 2 * rim);
    if (face.icon) size.x += cellSize;
    if (menu) size.x += arrowWidth;
    if (!face.text.empty() && textWidth) size.x = std::max(60, size.x + textWidth + (menu ? 14 : 12));
    return size;
}

// Pressing. The listener may remove the button, so the button holds itself while it calls the listener.

bool ToolbarButton::onLButtonDown(int, const Point& point) {
    if (isSeparator()) return false;
    const Reference<ToolbarButton> kept = this;
    setPressed(true);
    if (menu) {
        dropDown(point);
        setPressed(false);
    } else {
        captureCursor();
    }
    return true;
}

bool ToolbarButton::onLButtonUp(int, const Point& point) {
    if (isSeparator()) return false;
    if (!pressed) return true;
    const Reference<ToolbarButton> kept = this;
    releaseCursor();
    if (isShown() && isEnabled() && getBounds().includes(point)) {
        if (hasTabStop()) endFieldInput();
        if (toggle) setDown(!down);
        tellListener(-1);
    }
    setPressed(false);
    return true;
}

// A click takes the focus for a moment, so that the field hears that its text is complete. Then the user goes
// on there, with the same letters selected.
void ToolbarButton::endFieldInput() {
    const Reference<IWindow> field = getFocusWindow();
    auto* edit = castTo<ITextEdit>(field);
    unsigned start = 0, end = 0;
    if (edit) edit->getSelection(&start, &end);
    requestFocus();
    if (hasFocus()) returnToField(this, field);
    if (edit && field->hasFocus()) edit->setSelection(start, end);
}

bool ToolbarButton::onKeyDown(int key, int flags) {
    if ((key == VK_RETURN || key == VK_SPACE) && !(flags & KEY_REPEATS)) click();
    return true;
}

void ToolbarButton::click() {
    const Reference<ToolbarButton> kept = this;
    if (menu)
        dropDown({getBounds().left, getBounds().bottom});
    else
        tellListener(-1);
}

// The menu opens below the button: at its left edge or, far along a wide button, near the mouse.
void ToolbarButton::dropDown(const Point& at) {
    const Rect place = getBounds();
    const int left = at.x > place.left + 100 ? at.x - 20 : place.left;
    const int choice = int(menu->track(this, toScreen({left, place.bottom})));
    if (choice) tellListener(choice);
}

// The window may have closed since the press, while the menu was open or the focus moved.
void ToolbarButton::tellListener(int choice) {
    if (isRealized()) tell(listener, new ToolbarEvent(castTo<Toolbar>(getParent()), id, choice));
}

// Painting

void ToolbarButton::paint(IDC* dc) {
    if (isSeparator()) return;
    const Rect area = getBounds();
    paintFace(dc, area);
    int x = area.left;
    if (face.icon) {
        const int offset = (cellSize - 16) / 2 + rim;
        paintIcon(dc, area.corner() + Point(offset, offset));
        x += cellSize + (menu ? 3 : 0);
    }
    if (!face.text.empty()) {
        dc->selectFont(getDefaultGUIFont());
        dc->setBkMode(TRANSPARENT);
        dc->setTextColor(SysColor(isEnabled() ? COLOR_BTNTEXT : COLOR_GRAYTEXT));
        TEXTMETRICA metrics{};
        dc->getTextMetrics(&metrics);
        const int width = dc->getTextExtent(face.text).x + (menu ? 12 : 0);
        x += (area.right - x - width - 1) / 2;
        dc->textOut(x + (menu ? 10 : 0), area.top - 1 + (area.height() - metrics.tmAscent) / 2, face.text);
    }
    if (menu) dc->drawSmallIcon(x, area.top + 3, getBitmapIcon(menuArrow));
    if (hasFocus()) dc->drawFocusRect(Rect(area).narrow({2, 2, 3, 3}));
}

void ToolbarButton::paintFace(IDC* dc, const Rect& area) {
    const Color color = SysColor(COLOR_BTNFACE);
    dc->fillRect(area, createSolidBrush(isSunken() ? color.brightness(90) : color));
    dc->drawEdge(area, isSunken() ? BDR_SUNKENOUTER : EDGE_ETCHED, BF_RECT);
    const bool enterPresses =
        (defaultButton || hasFocus()) && getTopParent() && findEnterButton(getTopParent()) == this;
    if (enterPresses || (framed && !isSunken())) {
        dc->selectPen(createPen(enterPresses ? Color() : SysColor(COLOR_BTNSHADOW).brightness(75)));
        dc->drawRect(Rect(area).narrow({0, 0, 1, 1}));
    }
    if (isSunken()) return;
    const Rect inner = Rect(area).narrow({2, 2, 2, 2});
    dc->selectPen(createPen(color.brightness(105)));
    dc->drawTopLeftLines(inner);
    dc->selectPen(createPen(color.brightness(95)));
    dc->drawBottomRightLines(inner);
}

void ToolbarButton::paintIcon(IDC* dc, const Point& at) {
    if (isEnabled())
        dc->drawSmallIcon(at, face.icon);
    else if (face.disabledIcon)
        dc->drawSmallIcon(at, face.disabledIcon);
    else
        dc->drawDisabledIcon(at.x, at.y, face.icon, 16);
}
