#include "wtk/panes/framedpane.h"

#include "wtk/window/idc.h"
#include "wtk/window/panes.h"

using namespace panes;

static constexpr int titleIndent = 6; // of the title, or of the gap in the line where the top child stands
static constexpr int topIndent = 8;
static constexpr int topGap = 3;     // between the top child and the title
static constexpr int frameWidth = 2; // added to the left margin when labels are lined up with an outer pane

IFramedPane* createFramedPane(const string& title) { return new IFramedPane(title); }

void* IFramedPane::cast(unsigned id) {
    if (id == castId) return this;
    if (id == IStatic::castId) return static_cast<IStatic*>(this);
    if (id == IFieldTable::castId) return centreTable ? static_cast<IFieldTable*>(this) : nullptr;
    return IWindow::cast(id);
}

void IFramedPane::setText(const string& title) {
    if (title == getText()) return;
    IWindow::setText(title);
    invalidate(false);
}

void IFramedPane::setForeground(const Color& color) {
    titleColor = color;
    invalidate(false);
}

void IFramedPane::setCenter(IWindow* window) {
    if (!window) return;
    centre = window;
    add(window);
    centreTable = castTo<IFieldTable>(window);
}

void IFramedPane::setTop(IWindow* window) {
    if (!window) return;
    top = window;
    add(window);
}

string IFramedPane::getHeading() { return " " + getText() + ' '; }

Point IFramedPane::getHeadingSize() {
    const Reference<IDC> dc = createWindowDC(this);
    if (!dc) return {};
    dc->selectFont(getDefaultGUIFont());
    TEXTMETRICA metrics{};
    dc->getTextMetrics(&metrics);
    return {dc->getTextExtent(getHeading()).x + 8, std::max(12, metrics.tmAscent)};
}

Rect IFramedPane::getFrameRect() {
    Rect frame = getClientAreaBounds();
    frame.top += std::max(getHeadingSize().y, topSize.y) / 2;
    return frame;
}

void IFramedPane::layout() {
    const Rect area = getClientAreaBounds();
    int heading = getHeadingSize().y;
    if (top) {
        top->setVisible(centre && centre->isVisible());
        if (top->isVisible()) {
            topSize = natural(top);
            heading = std::max(heading, topSize.y);
            const Point corner(area.left + topIndent, area.top + (heading - topSize.y) / 2);
            top->setBounds(nullptr, {corner, topSize}, 0);
        }
    }
    if (!centre) return;
    Rect place = area;
    place.narrow(margins);
    place.top += heading;
    centre->setBounds(nullptr, place, 0);
}

Point IFramedPane::computeSize(int width, int height) {
    const Point title = getHeadingSize();
    Point heading = title;
    if (top) {
        topSize = natural(top);
        heading = {topSize.x + topGap + title.x, std::max(topSize.y, title.y)};
    }
    const Point border(margins.left + margins.right, margins.top + margins.bottom + heading.y);
    const Point offer(inside(width, border.x), inside(height, border.y));
    if (centre && centre->isVisible()) {
        const Point size = centre->computeSize(offer.x, offer.y);
        if (size.y) return larger({offer.x, 0}, smaller({largest, largest}, larger(heading, border + size)));
    }
    return larger(offer, title + Point(8, 0));
}

// The title is opaque and hides the line behind it.
void IFramedPane::paint(IDC* dc) {
    const Rect area = getClientAreaBounds();
    const Rect frame = getFrameRect();
    const Reference<IBrush> face = createSolidBrush(SysColor(COLOR_BTNFACE));
    dc->fillRect(area, face);
    dc->drawEdge(frame, EDGE_ETCHED, BF_TOP);
    int x = area.left + titleIndent;
    if (top && top->isVisible()) {
        const Point covered(topSize.x + topGap, 2);
        dc->fillRect({{frame.left + titleIndent, frame.top}, covered}, face);
        x += covered.x;
    }
    dc->setBkMode(OPAQUE);
    dc->setBkColor(SysColor(COLOR_BTNFACE));
    dc->setTextColor(titleColor);
    dc->selectFont(getDefaultGUIFont());
    dc->drawText(x, area.top - 1, getHeading(), area.right - x, true);
}

unsigned IFramedPane::minimumColumnWidth() {
    return centreTable ? centreTable->minimumColumnWidth() + margins.left + frameWidth : 0;
}

void IFramedPane::setColumnWidth(unsigned width) {
    if (centreTable) centreTable->setColumnWidth(std::max(0, int(width) - margins.left - frameWidth));
}
