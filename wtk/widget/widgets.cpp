/*
 * Measures text and draws the faces, bevels and frames that widgets have in common. Measuring
 * borrows a context of the window until the function returns. Drawing uses the caller's context
 * and leaves its pens, font and colours selected there.
 */
#include "wtk/widget/widgets.h"

#include "wtk/widget/tooltip.h"

// The font is selected before measuring, since sizes depend on it. Without a context the callers
// return a zero size or the uncut text.
static Reference<IDC> createMeasuringDC(IWindow* window) {
    const Reference<IDC> dc = createWindowDC(window);
    if (dc) dc->selectFont(getDefaultGUIFont());
    return dc;
}

Point widgets::measureText(IWindow* window, const string& text) {
    const Reference<IDC> dc = createMeasuringDC(window);
    return dc ? dc->getTextExtent(text) : Point();
}

string widgets::fitText(IWindow* window, const string& text, int width) {
    const Reference<IDC> dc = createMeasuringDC(window);
    return dc ? dc->fitText(text, width, nullptr) : text;
}

int widgets::getIndent(const string& text) { return !text.empty() && text[0] == 'W'; }

void widgets::fillFace(IDC* dc, const Rect& area) {
    dc->fillRect(area, createSolidBrush(SysColor(COLOR_BTNFACE)));
}

void widgets::drawBevel(IDC* dc, const Rect& rect, const Color& topLeft, const Color& bottomRight) {
    dc->selectPen(createPen(topLeft));
    dc->drawTopLeftLines(rect);
    dc->selectPen(createPen(bottomRight));
    dc->drawBottomRightLines(rect);
}

void widgets::drawSunkenFrame(IDC* dc, const Rect& rect) {
    dc->selectPen(createPen(SysColor(COLOR_BTNHIGHLIGHT)));
    dc->drawBottomRightLines(rect);
    dc->selectPen(createPen(SysColor(COLOR_BTNSHADOW)));
    // For 0, 0 to 10, 10 the highlight lies on 9 and this outline on 0 and 8.
    dc->drawRect({rect.left, rect.top, rect.right - 1, rect.bottom - 1});
}

void widgets::startText(IDC* dc, const Color& color) {
    dc->selectFont(getDefaultGUIFont());
    dc->setBkMode(TRANSPARENT);
    dc->setTextColor(color);
}

IWindow* widgets::createTooltipFor(const string& text) {
    return text.empty() ? nullptr : createTooltip(text);
}
