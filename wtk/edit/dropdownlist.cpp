/*
 * Shows a combo box's values as rows in a popup window and handles the mouse while it is open.
 * reload copies the values and names from the enumeration; later events either repaint the rows or
 * post a message that reloads them once. The selection is kept as a value, not as an index, so it
 * survives a new order of the rows. Moving the mouse shifts just this selection: the combo box
 * takes the value when a release calls its pick, and it is also the combo box that closes the
 * list.
 */
#include "wtk/edit/dropdownlist.h"

#include "wtk/edit/choices.h"
#include "wtk/edit/combobox.h"
#include "wtk/widget/widgets.h"

static constexpr unsigned mostRows = 20;
static constexpr unsigned reloadMessage = WM_APP + 1;
static constexpr Insets frame{1, 1, 2, 2};

// rowHeight is at least 1, because getVisibleRows and selectAt divide by it.
DropDownList::DropDownList(ComboBox* combo, IEnum* choices, unsigned selected, bool sorted)
    : combo(combo), choices(choices), sorted(sorted), scrollBar(createScrollBar(true)),
      rowHeight(std::max(1, widgets::measureText(this, "X").y)), selected(selected) {
    scrollBar->addListener(bindMember(this, &DropDownList::onScroll));
    add(scrollBar);
}

void DropDownList::realize(IWindow* parent) {
    createLightCanvas(parent, WS_POPUP, WS_EX_TOPMOST);
    updateRange();
}

// Places

// The list is always wider than the combo box by a scroll bar, even when the scroll bar is hidden.
Point DropDownList::computeSize(int width, int height) {
    // An empty list still gets one row. 30 values with a rowHeight of 13 get 20 rows, 260 pixels
    // plus the frame, unless `height` allows less.
    const unsigned rows = std::clamp(values.size(), 1u, mostRows);
    const int size = int(std::min(rows * rowHeight + frame.top + frame.bottom, unsigned(height)));
    return {std::max(width, 2) + scrollBar->computeSize(0, size).x, size};
}

void DropDownList::layout() {
    const Rect area = getClientAreaBounds();
    const Point size = scrollBar->computeSize(0, area.height() - 1);
    scrollBar->setBounds(nullptr, {{area.right - size.x - 1, area.top}, size}, 0);
    if (isRealized()) updateRange();
}

Rect DropDownList::getRows() {
    Rect rows = getClientAreaBounds().narrow(frame);
    // The rows end where the scroll bar begins. In an area 200 wide with a bar of 17, the frame
    // leaves 198, and 16 less is 182, which is the bar's left edge in layout.
    if (scrollBar->isVisible()) rows.right -= scrollBar->getBounds().width() - 1;
    return rows;
}

// Counts whole rows; paint also draws one that is partly cut off.
int DropDownList::getVisibleRows() { return getRows().height() / rowHeight; }

void DropDownList::updateRange() {
    const int count = int(values.size()), visible = getVisibleRows();
    if (visible < count)
        scrollBar->setRange(0, count - 1, visible, true);
    else
        scrollBar->setRange(0, 0, 0, true);
    scrollBar->setValue(scrollBar->getValue()); // there may be fewer rows now
}

// Painting

void DropDownList::paint(IDC* dc) {
    const Rect area = getClientAreaBounds(), rows = getRows();
    dc->fillRect(area, createSolidBrush(SysColor(COLOR_WINDOW)));
    dc->setBkMode(TRANSPARENT);
    Rect row(rows.left, rows.top, rows.right, rows.top + rowHeight);
    // The scroll bar's value is the index of the top row.
    for (unsigned i = scrollBar->getValue(); i < values.size() && row.top < rows.bottom; ++i) {
        paintRow(dc, row, values[i]);
        row.moveBy(0, rowHeight);
    }
    const SysColor shadow(COLOR_BTNSHADOW);
    dc->selectPen(createPen(shadow));
    dc->drawRect({area.left, area.top, area.right - 1, area.bottom - 1});
    dc->selectPen(createPen(shadow.brightness(50)));
    dc->drawBottomRightLines(area);
}

void DropDownList::paintRow(IDC* dc, const Rect& row, unsigned value) {
    const bool isSelected = value == selected;
    if (isSelected) dc->fillRect(row, createSolidBrush(SysColor(COLOR_HIGHLIGHT)));
    dc->setTextColor(SysColor(isSelected ? COLOR_HIGHLIGHTTEXT : COLOR_WINDOWTEXT));
    dc->selectFont(getChoiceFont(choices, value));
    const string name = getChoiceName(choices, value), explanation = choices->tooltip(value);
    dc->textOut(row.left + 2, row.top, name);

    const int room = row.width() - dc->getTextExtent(name).x - 10;
    // The explanation is right-aligned in the room that the name leaves. In a row of 200, a name
    // of 60 leaves 130; with 16 or less it is left out.
    if (explanation.empty() || room <= 16) return;
    const int width = std::min(room, dc->getTextExtent(explanation).x);
    dc->setTextColor(SysColor(COLOR_WINDOWTEXT).brightness(150));
    dc->drawText(row.right - width - 4, row.top, explanation, room, false);
}

// Selecting

void DropDownList::selectIndex(unsigned index) {
    // The index must be valid: callers check or clamp it first. The combo box's value isn't
    // touched here.
    if (values[index] == selected) return;
    selected = values[index];
    invalidate(false);
    showSelected();
}

void DropDownList::select(unsigned value) {
    // The value may be one that `values` lacks until the waiting reload is done.
    if (stale) reload();
    const unsigned index = findChoice(values, value);
    if (index != noChoice) selectIndex(index);
}

void DropDownList::showSelected() {
    const int index = int(findChoice(values, selected)), top = scrollBar->getValue();
    // noChoice has become -1 here and means that there is no row to show.
    if (index < 0 || !isRealized()) return;
    if (index < top)
        scrollBar->setValue(index);
    else if (index >= top + getVisibleRows())
        scrollBar->setValue(index - getVisibleRows() + 1);
    invalidate(false);
}

void DropDownList::selectAt(const Point& point) {
    if (values.empty()) return;
    const int y = point.y - getRows().top;
    // Division rounds toward zero, so a point just above the rows needs the shift: with a
    // rowHeight of 13, a y of -1 becomes -14 and gives row -1, not 0.
    const int row = (y < 0 ? y - rowHeight : y) / rowHeight;
    selectIndex(std::clamp(scrollBar->getValue() + row, 0, int(values.size()) - 1));
}

void DropDownList::reloadSoon() {
    // `stale` also tells that the message is on its way, so a burst of events leads to one reload.
    if (!std::exchange(stale, true)) postMessage(reloadMessage, 0, 0);
}

void DropDownList::valueChanged(unsigned value) {
    const auto known = names.find(value);
    // A new name may belong in another place of a sorted list, so it takes a reload. `names` holds
    // the names as of the last one.
    if (known == names.end() || !(known->value == getChoiceName(choices, value)))
        reloadSoon();
    else
        invalidate(false); // its look or its explanation may be new
}

bool DropDownList::onMsg(unsigned message, unsigned, long, long*) {
    if (message != reloadMessage) return false;
    // select may have reloaded already. The list is placed in either case, since its number of
    // rows may have changed.
    if (stale) reload();
    combo->placeList();
    return true;
}

void DropDownList::reload() {
    stale = false;
    const vector<unsigned> before = std::exchange(values, getChoices(choices, sorted));
    names.clear();
    for (const unsigned value : values) names.insertUnique(value, getChoiceName(choices, value));
    unsigned index = findChoice(values, selected);
    // When the selected value is gone, the selection stays at its old place: if the last of 5 rows
    // disappears, index 4 is cut to 3, the new last row.
    if (index == noChoice) index = findChoice(before, selected);
    // Comes before selectIndex, which may scroll and needs the new range for that.
    if (isRealized() && values.size() != before.size()) updateRange();
    invalidate(false);
    if (index == noChoice || values.empty())
        selected = noChoice;
    else
        selectIndex(std::min(index, values.size() - 1));
}

// Scrolling

void DropDownList::scrollBy(int rows) {
    const int top = scrollBar->getValue(), last = std::max(0, int(values.size()) - getVisibleRows());
    // Keeps the top row between 0 and `last`: with 30 values, 20 visible rows and top 5, a request
    // for 8 rows becomes 5.
    rows = std::clamp(rows, -top, std::max(-top, last - top));
    if (!rows) return;
    scrollBar->setValue(top + rows);
    // A short way moves the pixels and repaints what they uncover; a longer one repaints the whole
    // list.
    if (std::abs(rows) < getVisibleRows() / 2)
        vScroll(-rows * rowHeight, getRows(), SW_INVALIDATE);
    else
        invalidate(false);
}

void DropDownList::onScroll(ScrollEvent* event) {
    scrollBy(scrollBar->getTarget(event) - scrollBar->getValue());
}

bool DropDownList::onMouseWheel(int, const Point&, int delta) {
    wheelRest += delta;
    const int notches = wheelRest / WHEEL_DELTA;
    // Keeps the part of a notch that is left over: two turns of 80 scroll nothing at first, then
    // one row, and leave 40.
    wheelRest -= notches * WHEEL_DELTA;
    // A turn away from the user counts as positive and moves toward the first row.
    scrollBy(-notches);
    return true;
}

// The mouse. Closing the list may delete it, so a handler touches nothing after closing it.

bool DropDownList::isOnCombo(const Point& point) {
    return combo->getBounds().includes(combo->fromScreen(toScreen(point)));
}

bool DropDownList::onLButtonDown(int keys, const Point& point) {
    if (isOnCombo(point)) {
        combo->setDroppedDown(false);
    } else if (scrollBar->isVisible() && scrollBar->getBounds().includes(point)) {
        scrolling = true;
        scrollBar->onLButtonDown(keys, point);
        captureCursor(); // takes the capture back from the scroll bar
    } else {
        // A press on a row just sets this mark; the choice is made on release, so the user can
        // still drag to another row.
        pressed = true;
    }
    return true;
}

bool DropDownList::onMouseMove(int keys, const Point& point) {
    if (scrolling)
        scrollBar->onMouseMove(keys, point);
    else if (getRows().includes(point))
        selectAt(point);
    return true;
}

bool DropDownList::onLButtonUp(int keys, const Point& point) {
    // The end of a scroll bar drag picks nothing, wherever the mouse is.
    if (std::exchange(scrolling, false)) return scrollBar->onLButtonUp(keys, point);
    if (!std::exchange(pressed, false)) return false; // this release ends the press that opened the list
    if (Rect({0, 0}, getRows().size() + Point(0, 2)).includes(point)) { // the frame counts as rows
        // Needed for a click without a mouse move before it, which has selected nothing yet.
        selectAt(point);
        combo->pick(selected);
    } else if (!isOnCombo(point)) {
        combo->setDroppedDown(false);
    }
    return true;
}

// When removeList causes the loss itself, the combo box has already let go of the list and this
// call closes nothing.
void DropDownList::onCursorLost() { combo->setDroppedDown(false); }
