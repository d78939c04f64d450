#include "wtk/widget/lightbox.h"

#include "wtk/widget/widgets.h"

static constexpr int offPicture = 201, onPicture = 202, iconSize = 16;
static constexpr int captionIndent = 18;

LightBox* createLightBox(const string& caption) { return new LightBox(caption); }

void LightBox::setIcon(IIcon* icon) {
    onIcon = icon;
    invalidate(false);
}

void LightBox::setOn(bool newOn) {
    if (newOn == on) return;
    on = newOn;
    invalidate(false);
}

Point LightBox::computeSize(int, int) {
    if (measured == Point() && !caption.empty())
        measured = widgets::measureText(this, caption) + Point(captionIndent, 0);
    return {std::max(measured.x, iconSize), std::max(measured.y, iconSize)};
}

void LightBox::paint(IDC* dc) {
    static const Reference<IIcon> offLight = loadIcon(getModule(), offPicture);
    static const Reference<IIcon> onLight = loadIcon(getModule(), onPicture);
    const Rect area = getClientAreaBounds();
    const Point corner(area.left, area.top + (area.height() - iconSize) / 2);
    widgets::fillFace(dc, area);
    dc->drawSmallIcon(corner, !on ? offLight : onIcon ? onIcon : onLight);

    widgets::startText(dc, SysColor(COLOR_BTNTEXT));
    TEXTMETRICA metrics{};
    dc->getTextMetrics(&metrics);
    dc->textOut(corner + Point(captionIndent, iconSize - 1 - metrics.tmHeight), caption);
}

IWindow* LightBox::getTooltipWindow(const Point&) { return widgets::createTooltipFor(tooltip); }
