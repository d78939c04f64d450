#include "wtk/widget/label.h"

#include "wtk/widget/widgets.h"

Label* createLabel(const string& text) { return new Label(text); }

void* Label::cast(unsigned id) {
    return id == IStatic::castId ? static_cast<IStatic*>(this) : IWindow::cast(id);
}

void Label::setText(const string& newText) {
    if (newText == text) return;
    text = newText;
    measured = {};
    IWindow::setText({});
    invalidate(false);
}

void Label::setForeground(const Color& color) {
    foreground = color;
    invalidate(false);
}

void Label::layout() { IWindow::setText(widgets::fitText(this, text, getBounds().width())); }

Point Label::computeSize(int width, int) {
    if (measured == Point()) measured = widgets::measureText(this, text.empty() ? "X" : text);
    return {std::max(width, measured.x), measured.y};
}

void Label::paint(IDC* dc) {
    const Rect area = getClientAreaBounds();
    widgets::fillFace(dc, area);
    widgets::startText(dc, foreground);
    string shown = getText();
    if (shown.empty()) shown = dc->fitText(text, area.width(), nullptr);
    const int x = area.left + widgets::getIndent(shown);
    const int y = area.top + (area.height() - dc->getTextExtent(shown).y) / 2;
    dc->drawText(x, y, shown, area.right - x, false);
}

IWindow* Label::getTooltipWindow(const Point&) {
    return getText() == text ? nullptr : widgets::createTooltipFor(text);
}
