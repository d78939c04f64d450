/*
 * Draws the part of the terminal that lies in the clip box. paint finds the rows concerned,
 * paintRow cuts each into runs of cells that look the same, and paintRun settles the colours and
 * style of a run and draws it. The text comes from the screen and the top line from the scroll
 * bar, and neither is changed here. Colours travel as small numbers that become real colours only
 * when a brush, pen or text colour is needed.
 */
#include <algorithm>

#include "base/log.h"
#include "ui/terminal/view.h"
#include "wtk/window/idc.h"

// These numbers have their special meaning only as backgrounds. Once swapped to the foreground
// they index the table below, so reversed text on the window colour gets white letters.
static constexpr unsigned cursorColor = 14, windowColor = 15;

// The dark colours, then the bright ones
static const Color colors[] = {{0, 0, 0},     {155, 0, 0},    {0, 155, 0},    {155, 155, 0},
                               {0, 0, 155},   {155, 0, 155},  {0, 155, 155},  {155, 155, 155},
                               {85, 85, 85},  {255, 85, 85},  {85, 255, 85},  {255, 255, 85},
                               {85, 85, 255}, {255, 85, 255}, {85, 255, 255}, {255, 255, 255}};

static Color backgroundOf(unsigned color) {
    if (color < 8) return colors[color];
    if (color == cursorColor) return {255, 130, 198};
    if (color == windowColor) return SysColor(COLOR_WINDOW);
    cout << "ERROR: getting bg color " << color << endl;
    return colors[0];
}

// Brushes are made on first use and kept in an array of 16, so the colour must be below 16.
IBrush* TerminalView::getBrush(unsigned color) {
    if (!brushes[color]) brushes[color] = createSolidBrush(backgroundOf(color));
    return brushes[color];
}

static bool isBefore(const Point& a, const Point& b) { return a.y != b.y ? a.y < b.y : a.x < b.x; }

// The start is included and the end is not, so equal points select nothing.
bool TerminalView::isSelected(int column, int line) const {
    const Point at(column, line);
    return !isBefore(at, start) && isBefore(at, end);
}

void TerminalView::paint(IDC* dc) {
    const Rect area = getTextArea();
    dc->intersectClip(area);
    const Rect clip = dc->getClipBox();
    dc->setBkMode(TRANSPARENT);
    if (clip.height() > 0)
        for (int row = (clip.top - area.top) / cell.y; area.top + row * cell.y < clip.bottom; ++row)
            paintRow(dc, row, clip);
    dc->resetClip();
}

// Neighbouring cells that look alike are drawn as one run. The cursor is shown as a special background
// colour.
void TerminalView::paintRow(IDC* dc, int row, const Rect& clip) {
    const Rect area = getTextArea();
    const int number = scrollBar->getValue() + row;
    const TerminalLine& line = screen->getLine(number);
    // The cursor's row counts from the first line behind the history, so it moves down or out of
    // sight as the view is scrolled back. -1 matches no column.
    const int cursor = number == getEnd() + screen->getCursorY() ? screen->getCursorX() : -1;
    const auto getLook = [&](int column) {
        CellAttr attributes = line[column].attributes;
        if (column == cursor) attributes.background = cursorColor;
        return std::pair(attributes, isSelected(column, number));
    };
    const auto getPlace = [&](int from, int to) {
        return Rect(area.corner() + Point(from * cell.x, row * cell.y), {(to - from) * cell.x, cell.y});
    };

    const int length = int(line.size());
    // Rounded up, so that a partly uncovered cell is painted whole: 20 pixels at 8 per cell reach
    // into 3 columns. The first column is rounded down for the same reason.
    const int last = std::min(length, (clip.right - area.left + cell.x - 1) / cell.x);
    for (int column = (clip.left - area.left) / cell.x; column < last;) {
        const int from = column;
        const auto look = getLook(from);
        run.clear();
        for (; column < last && getLook(column) == look; ++column) run.push_back(line[column].character);
        paintRun(dc, getPlace(from, column), look.first, look.second);
    }

    Rect rest = getPlace(length, length);
    rest.right = clip.right;
    // Behind the text there are no cells. Black shows that the selection includes this line's end.
    if (rest.width() > 0) dc->fillRect(rest, getBrush(isSelected(length, number) ? 0 : windowColor));
    // Must follow the filling of the rest, which would paint over a cursor that stands behind the
    // text.
    if (cursor >= length) dc->fillRect(getPlace(cursor, cursor + 1), getBrush(cursorColor));
}

void TerminalView::paintRun(IDC* dc, const Rect& place, CellAttr attributes, bool selected) {
    unsigned foreground = attributes.foreground, background = attributes.background;
    int style = attributes.style;
    if (attributes.reverse) std::swap(foreground, background);
    if (foreground < 8 && attributes.bright) {
        foreground += 8;
    } else if (foreground < 8 && style == CellAttr::bold && attributes.background != windowColor) {
        foreground += 8; // bold letters on a colour are hard to read
        style = CellAttr::normal;
    }
    // Comes after reversing and brightening, so that selected text swaps the colours it would
    // otherwise have.
    if (selected) std::swap(foreground, background);

    dc->fillRect(place, getBrush(background));
    dc->selectFont(getFont(style));
    dc->setTextColor(colors[foreground]);
    dc->textOut(place.corner(), std::u16string_view(run.begin(), run.size()));
    // The line is drawn by hand, in the cell's lowest pixel row, because getFont answers the
    // normal font for this style.
    if (style != CellAttr::underline) return;
    dc->selectPen(createPen(colors[foreground]));
    dc->drawLine(place.left, place.bottom - 1, place.right, place.bottom - 1);
}
