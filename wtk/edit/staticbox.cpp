/*
 * Draws one line of text in a lightweight window and lets the user select and copy it. The full
 * text is cut to the width in layout; painting, hit tests and the selection work with that shown
 * text, and copy maps the selection back to the full text. A press starts a selection, moves
 * extend it while the mouse is captured, and the release ends it. With a click listener a press
 * only calls that listener. The selection changes through select alone, which also repaints.
 */
#include "wtk/edit/staticbox.h"

#include "base/listeners.h"
#include "wtk/exchange/clipboardtext.h"
#include "wtk/widget/imenu.h"
#include "wtk/widget/widgets.h"
#include "wtk/window/events.h"

static constexpr int margin = 3;                  // on the left and the right of the text
static constexpr int aroundText = 2 * margin + 1; // a "W" at the start stands one pixel further in
static constexpr int widestOpening = 480;
// Added to the size of the text: 50 by 13 pixels of text make a box of 57 by 19.
static const Point border(aroundText, 6);

StaticBox* createStaticBox(const string& text, unsigned widthInChars) {
    return new StaticBox(text, widthInChars);
}

StaticBox::StaticBox(const string& text, unsigned widthInChars)
    : text(text), widthInChars(widthInChars), foreground(SysColor(COLOR_BTNTEXT)) {}

void* StaticBox::cast(unsigned id) {
    return id == IStatic::castId ? static_cast<IStatic*>(this) : IWindow::cast(id);
}

void StaticBox::setCharListener(EventListener* listener) {
    charListener = listener;
    setTabStop(true);
}

void StaticBox::setKeyListener(EventListener* listener) {
    keyListener = listener;
    setTabStop(true);
}

void StaticBox::setText(const string& newText) {
    if (newText == text) return;
    text = newText;
    // Empty makes the next paint cut the new text, if no layout comes first. The selection is
    // limited to the new full text here and to the shown text when it is painted.
    shownText.clear();
    measured = {};
    select(selection.within(text.size()));
}

void StaticBox::setForeground(const Color& color) {
    foreground = color;
    invalidate(false);
}

// Size and looks

void StaticBox::layout() {
    shownText = widgets::fitText(this, text, getClientAreaBounds().width() - aroundText);
}

// In a newly opened window the box asks for room for its whole text, up to widestOpening.
Point StaticBox::computeSize(int width, int) {
    if (width == preferredSize)
        width = std::min(widgets::measureText(this, text).x + border.x, widestOpening);
    // Kept until the text changes. An empty text is measured as "X", so that the box still has the
    // height of a line.
    if (measured == Point()) {
        const Point letter = widgets::measureText(this, "W");
        measured = widthInChars ? Point(letter.x * int(widthInChars), letter.y)
                                : widgets::measureText(this, text.empty() ? "X" : text);
        measured = measured + border;
    }
    return {std::max(width, measured.x), measured.y};
}

int StaticBox::getTextLeft() { return getClientAreaBounds().left + margin + widgets::getIndent(shownText); }

void StaticBox::paint(IDC* dc) {
    // After setText there may have been no layout, so the text is cut here.
    if (shownText.empty()) layout();
    Rect area = getClientAreaBounds();
    widgets::fillFace(dc, area);
    widgets::startText(dc, foreground);
    const int height = dc->getTextExtent(shownText).y;
    const Point corner(getTextLeft(), area.top + (area.height() - height) / 2);
    dc->drawText(corner, shownText, area.width() - 2 * margin, true);
    if (!selection.empty()) paintSelection(dc, corner, area.width() - 2 * margin);
    if (hasFocus()) dc->drawFocusRect(area.narrow({2, 2, 3, 3}));
}

// Draws the selected part again over the finished line. The text before it is measured as one
// string to find where it starts: with 7 to 12 selected in "Router ready", the width of "Router "
// is the offset of "ready".
void StaticBox::paintSelection(IDC* dc, const Point& textCorner, int width) {
    const TextSelection selected = selection.within(shownText.size());
    const string before = shownText.substr(0, selected.first());
    const string part = shownText.substr(selected.first(), selected.length());
    // The opaque background paints the highlight behind the letters, so no rectangle has to be
    // filled.
    dc->setBkMode(OPAQUE);
    dc->setTextColor(SysColor(COLOR_HIGHLIGHTTEXT));
    dc->setBkColor(SysColor(COLOR_HIGHLIGHT));
    const int offset = dc->getTextExtent(before).x;
    dc->drawText(textCorner + Point(offset, 0), part, width - offset, false);
}

IWindow* StaticBox::getTooltipWindow(const Point&) {
    string lines = shownText == text ? string() : text;
    const string added = tooltipSource ? tooltipSource->getTooltip() : string();
    if (!lines.empty() && !added.empty()) lines += '\n';
    return widgets::createTooltipFor(lines + added);
}

// Selecting and copying

void StaticBox::select(const TextSelection& newSelection) {
    selection = newSelection;
    invalidate(false);
}

// Gives the position before the character under the point, going back from the end while the point
// is left of a character's right edge. With right edges at 8, 16 and 24, a point 10 pixels into
// the text gives 1.
unsigned StaticBox::findPosition(const Point& point) {
    const Reference<IDC> dc = createWindowDC(this);
    if (!dc) return 0;
    dc->selectFont(getDefaultGUIFont());
    vector<int> extents;
    dc->getCharExtents(shownText, extents);
    unsigned position = shownText.size();
    while (position > 0 && point.x < getTextLeft() + extents[position - 1]) --position;
    // The dots stand for the hidden rest, so a point on them counts as the end. In "Rou..." the
    // positions 3 to 6 all become 6, and copy then takes the rest too. Position 0 stays, so that a
    // selection can still start there when only dots are shown.
    const bool inEllipsis = shownText != text && position && position + 3 >= shownText.size();
    return inEllipsis ? shownText.size() : position;
}

// A selection that reaches the end of a cut text also copies the hidden rest.
void StaticBox::copy() {
    // For "Router ready" shown as "Rou...", a selection from 1 to 6 copies "outer ready", and one
    // from 1 to 2 copies "o".
    const bool toEnd = selection.last() >= shownText.size();
    const unsigned first = std::min(selection.first(), text.size());
    if (!selection.empty()) copyText(this, text.substr(first, toEnd ? string::npos : selection.length()));
}

void StaticBox::showMenu(const Point& point) {
    enum { none, copySelection, copyAll };
    // The box may be destroyed while the menu is open. The reference keeps the object alive, so
    // that isRealized can be asked afterwards.
    const Reference<IWindow> kept = this;
    const Reference<IMenu> menu = createPopupMenu();
    menu->addItem(copySelection, "Copy", false);
    menu->addItem(copyAll, "Copy All", false);
    menu->enableItem(copySelection, !selection.empty());
    const unsigned chosen = menu->track(this, toScreen(point));
    if (chosen == none || !isRealized()) return;
    // Selecting up to the end of the shown text makes copy take the full text, even when it is
    // cut.
    if (chosen == copyAll) select({0, shownText.size()});
    copy();
    select({});
}

// What the user does

bool StaticBox::onKeyDown(int key, int flags) {
    tell(keyListener, createMsgEvent(this, key, flags));
    return true;
}

bool StaticBox::onChar(char c, int flags) {
    tell(charListener, createMsgEvent(this, c, flags));
    return true;
}

bool StaticBox::onLButtonDown(int, const Point& point) {
    if (clickListener) {
        tell(clickListener, createWidgetEvent(this));
        return true;
    }
    // The anchor stays where the button went down. The capture brings the moves and the release
    // here even when the mouse has left the box.
    selecting = true;
    const unsigned position = findPosition(point);
    select({position, position});
    captureCursor();
    return true;
}

bool StaticBox::onMouseMove(int, const Point& point) {
    if (selecting) select({selection.anchor, findPosition(point)});
    return true;
}

bool StaticBox::onLButtonUp(int, const Point&) {
    selecting = false;
    releaseCursor();
    return true;
}

bool StaticBox::onLButtonDblClick(int keys, const Point& point) {
    // A double click takes the place of the second press, so a button has to count it as a click.
    if (clickListener) return onLButtonDown(keys, point);
    select({0, shownText.size()});
    copy();
    return true;
}

bool StaticBox::onRButtonUp(int keys, const Point& point) {
    // Ends a running drag and releases the mouse before the menu opens.
    if (selecting) onLButtonUp(keys, point);
    showMenu(point);
    return true;
}
