/*
 * Shows one value of an enumeration, as painted text or in a text edit, and lets the user change
 * it by keyboard or from a drop-down list. A new value goes through setValue, which updates the
 * open list, the text edit and the painted name before it notifies the change listeners. Events of
 * the enumeration end in follow, which may fall back to the first value, then brings the widths,
 * the name and the list up to date. The list is opened and closed through setDroppedDown, and
 * hands the user's choice back through pick.
 */
#include "wtk/edit/combobox.h"

#include <cctype>
#include <limits>

#include "base/client.h"
#include "wtk/edit/choices.h"
#include "wtk/widget/widgets.h"
#include "wtk/window/boundscontext.h"
#include "wtk/window/events.h"
#include "wtk/window/notifier.h"
#include "wtk/window/panes.h"

static constexpr unsigned closeCode = 8, changeCode = 9;
static constexpr unsigned everything = 0xFFFFFFFF;
static constexpr int toStart = std::numeric_limits<int>::min(), toEnd = std::numeric_limits<int>::max();
static constexpr int pageSize = 20;
static constexpr int dropDownPicture = 323;

static int getArrowWidth() { return GetSystemMetrics(SM_CXVSCROLL) + 2; }

namespace {

// Looks pressed while the list is open.
class ComboArrow : public IWindow {
public:
    explicit ComboArrow(const ComboBox* combo) : combo(combo) {}
    void realize(IWindow* parent) override { createLightweight(parent); }

    void paint(IDC* dc) override {
        const Rect area = getClientAreaBounds();
        Rect inner = area;
        inner.narrow({1, 1, 1, 1});
        widgets::fillFace(dc, inner);
        widgets::drawSunkenFrame(dc, area);
        dc->selectPen(createPen(SysColor(COLOR_BTNHIGHLIGHT)));
        if (combo->isDroppedDown())
            dc->drawBottomRightLines(inner.extend({1, 0, 0, 0}));
        else
            dc->drawTopLeftLines(inner.narrow({0, 0, 0, 1}));

        constexpr int glyphSize = 8;
        IIcon* const glyph = getBitmapIcon(dropDownPicture);
        const int x = area.left + (area.width() - glyphSize) / 2;
        const int y = area.top + (area.height() - glyphSize) / 2;
        if (combo->isEnabled())
            dc->drawIcon({x, y}, glyph);
        else
            dc->drawDisabledIcon(x, y, glyph, 0);
    }

private:
    // A plain pointer, because the combo box already holds the arrow by Reference and a Reference
    // back would keep both alive.
    const ComboBox* const combo; // its parent
};

} // namespace

IComboBox* createComboBox(IEnum* choices, bool editable) { return new ComboBox(choices, editable); }

ComboBox::ComboBox(IEnum* choices, bool editable)
    : sourceListener(bindMember(this, &ComboBox::onEnumEvent)), arrow(new ComboArrow(this)),
      edit(editable ? new TextEdit : nullptr), foreground(SysColor(COLOR_BTNTEXT)), value(noChoice) {
    if (edit) {
        add(edit);
        edit->setOwner(this);
    }
    add(arrow);
    // With a text edit, the combo box itself is no tab stop; onFocus passes on a focus that
    // reaches it all the same.
    setTabStop(!editable);
    // Nothing is realized yet, so this just stores the enumeration and starts listening. The first
    // reload comes in realize.
    setEnum(choices);
}

ComboBox::~ComboBox() {
    // getTextEdit hands the text edit out, so it may outlive the combo box and must not keep it as
    // its owner.
    if (edit) edit->setOwner(nullptr);
    followSource(nullptr);
}

void ComboBox::realize(IWindow* parent) {
    createLightweight(parent);
    outgrown = false; // no relayout is needed: a layout follows anyway
    if (choices) reload();
}

void ComboBox::destroyed() {
    // Not setDroppedDown: here no value is taken back and no close listener is notified.
    removeList();
    followSource(nullptr);
}

// The enumeration

void ComboBox::followSource(IEventSource* newSource) {
    // sourceListener is bound to this object, so it has to leave the source before the object
    // goes. A null newSource just stops the listening.
    if (source) source->removeListener(sourceListener);
    source = newSource;
    if (source) source->addListener(sourceListener);
}

void ComboBox::setEnum(IEnum* newChoices) {
    if (list) closeUnchosen(); // the list shows the old choices
    // Comes before `choices` changes, so that no event of the old source is applied to the new
    // enumeration.
    followSource(nullptr);
    choices = newChoices;
    // Without an enumeration, the value and the painted name stay as they were.
    if (!choices) return;
    // The new names may be wider. followWidths turns this mark into a relayout during the reload.
    outgrown = true;
    if (isRealized()) reload();
    followSource(choices->getEventSource());
}

// Acts as if the enumeration had just settled: a missing value may give way to the first one, the
// measured width is forgotten and an open list reloads.
void ComboBox::reload() { follow(IEnumEvent::Settled, noChoice, false); }

void ComboBox::onEnumEvent(IEnumEvent* event) {
    follow(event->getType(), event->getValue(), event->isMore());
}

void ComboBox::follow(IEnumEvent::EventType type, unsigned changed, bool more) {
    if (type == IEnumEvent::Failed) return;
    // Before it is realized, nobody may hold the combo box yet, and dropping `kept` would then delete it.
    const Reference<IWindow> kept = isRealized() ? this : nullptr;
    // Text in the text edit may be the user's own, so the fallback below must not replace it.
    const bool typed = edit && !edit->getText().empty();
    const bool valueWent = !choices || !choices->name(value, nullptr);
    // While more events are announced the value may still turn up, so the fallback waits for the
    // last one. In an empty enumeration selectFirst changes nothing.
    if (valueWent && !more && fallbackToFirst && !typed) selectFirst();
    if (isRealized()) {
        followWidths(type, changed);
        // With a text edit, the text stays as it is even when the value's name has changed.
        if (!edit && (type == IEnumEvent::Settled || changed == value)) showName(getName());
    }
    // A changed value concerns one row, and the list decides whether that needs a reload. Other
    // events may add or remove rows.
    if (list) type == IEnumEvent::Changed ? list->valueChanged(changed) : list->reloadSoon();
}

void ComboBox::followWidths(IEnumEvent::EventType type, unsigned changed) {
    // An empty widestName makes the next computeSize measure all names again. By itself this
    // starts no relayout; that takes `outgrown`.
    if (type == IEnumEvent::Settled) widestName = {};
    // Just the new name is measured. If it is 80 wide and widestName 60, all names are measured
    // again and the combo box is laid out anew; if it is 50 wide, nothing happens.
    if (type == IEnumEvent::Added && trackValueWidths &&
        widgets::measureText(this, getChoiceName(choices, changed)).x > widestName.x) {
        widestName = {};
        outgrown = true;
    }
    if (std::exchange(outgrown, false)) relayout();
}

// The value

string ComboBox::getName() {
    string name = "unknown";
    if (choices) choices->name(value, &name);
    return name;
}

void ComboBox::showName(const string& name) {
    if (name == text) return;
    text = name;
    invalidate(false);
}

void ComboBox::setValue(unsigned newValue) {
    // The list ignores a value that it doesn't hold and keeps its selection.
    if (list) list->select(newValue);
    value = newValue;
    const string name = getName();
    // A value without a name leaves the text edit's text alone.
    if (edit && choices && choices->name(value, nullptr)) {
        edit->setText(name);
        // With the whole text selected, the next typed letter replaces it.
        if (edit->hasFocus()) edit->setSelection(0, everything);
    }
    showName(name);
    // Comes last, so that a listener that asks for the value or the text gets the new ones.
    if (widgets::isHeld(this))
        getWindowNotifier()->notify(this, WM_COMMAND, changeCode, createWidgetEvent(this));
}

void ComboBox::selectFirst() {
    // This is the first value in the enumeration's own order, even when the list is sorted by
    // name.
    const vector<unsigned> values = getChoices(choices, false);
    if (!values.empty()) setValue(values[0]);
}

bool ComboBox::getValue(unsigned* out) {
    if (!choices) return false;
    const string shown = getText();
    const auto isShown = [&](unsigned candidate) {
        string name;
        return choices->name(candidate, &name) && name == shown;
    };
    // The current value is asked first, so it also wins when two values share a name. With a text
    // edit its name must still be the shown text, because the user may have typed over it.
    // noChoice always goes to the search by name.
    const bool isCurrent = value != noChoice && (edit ? isShown(value) : choices->name(value, nullptr));
    const vector<unsigned> values = isCurrent ? vector<unsigned>{value} : getChoices(choices, false);
    const auto* found = isCurrent ? values.begin() : std::find_if(values.begin(), values.end(), isShown);
    // `out` stays untouched when no name equals the shown text.
    if (found == values.end()) return false;
    *out = *found;
    return true;
}

void ComboBox::setText(const string& newText) {
    // The same text keeps the value. Another text drops it, and getValue then looks for a value
    // with that name.
    if (!(newText == text)) value = noChoice;
    showName(newText);
    if (edit) edit->setText(newText);
}

void ComboBox::addChangeListener(EventListener* listener) {
    getWindowNotifier()->addListener(this, listener, WM_COMMAND, changeCode);
}

void ComboBox::removeChangeListener(EventListener* listener) {
    getWindowNotifier()->removeListener(this, listener, WM_COMMAND, changeCode);
}

void ComboBox::addKeyListener(EventListener* listener) {
    getWindowNotifier()->addListener(this, listener, WM_KEYDOWN, 0);
}

void ComboBox::removeKeyListener(EventListener* listener) {
    getWindowNotifier()->removeListener(this, listener, WM_KEYDOWN, 0);
}

void ComboBox::addCloseListener(EventListener* listener) {
    getWindowNotifier()->addListener(this, listener, WM_COMMAND, closeCode);
}

// Operations that are passed on to the text edit and the arrow

void ComboBox::setHint(const string& hint) {
    if (edit) edit->setHint(hint);
}

void ComboBox::getSelection(unsigned* start, unsigned* end) {
    *start = everything;
    *end = 0;
    // Without a text edit the results stay at start 0xFFFFFFFF and end 0.
    if (edit) edit->getSelection(start, end);
}

void ComboBox::setSelection(unsigned start, unsigned end) {
    if (edit) edit->setSelection(start, end);
}

void ComboBox::setBackground(const Color& color) {
    if (edit) edit->setBackground(color);
}

void ComboBox::setForeground(const Color& color) {
    foreground = color;
    if (edit) edit->setForeground(color);
    invalidate(false);
}

void ComboBox::setEnabled(bool enabled) {
    // Under choiceFinal this also gives back a value that the keys have set since the list was
    // opened.
    if (list && !enabled) closeUnchosen();
    arrow->setEnabled(enabled);
    if (edit) edit->setEnabled(enabled);
    IWindow::setEnabled(enabled);
}

// Size and looks

void ComboBox::setColumns(int newColumns) {
    columns = newColumns;
    // Forces a new measurement, but starts no layout: the columns count from the next computeSize
    // on.
    widestName = {};
}

void ComboBox::measureNames() {
    const Reference<IDC> dc = createWindowDC(this);
    // widestName then stays 0, 0, and the next computeSize tries again.
    if (!dc) return;
    dc->selectFont(getDefaultGUIFont());
    const vector<unsigned> values = getChoices(choices, false);
    // An empty enumeration is measured by the word "unknown", so that the combo box still gets the
    // height of a line.
    if (values.empty()) widestName = dc->getTextExtent(getChoiceName(nullptr, noChoice));
    for (unsigned one : values)
        widestName = panes::larger(widestName, dc->getTextExtent(getChoiceName(choices, one)));
    // The columns are a lower limit: 10 columns with a W of 11 pixels give at least 110, and
    // longer names still widen it.
    widestName.x = std::max(widestName.x, dc->getCharWidth('W') * columns);
}

Point ComboBox::computeSize(int width, int) {
    if (widestName == Point()) measureNames();
    // The size below already has room for the measured names, so a relayout is no longer due.
    outgrown = false;
    // Names of 100 by 13 and an arrow of 19 give 130 by 19, or more width if the caller asks for
    // it.
    return {std::max(width, widestName.x + getArrowWidth() + 11), widestName.y + 6};
}

void ComboBox::layout() {
    const Rect area = getBounds();
    const int arrowLeft = area.right - getArrowWidth();
    arrow->setBounds(nullptr, {arrowLeft, area.top, area.right, area.bottom}, 0);
    // With overlapArrow the text edit reaches 2 pixels under the arrow; paint widens its own area
    // likewise.
    if (edit)
        edit->setBounds(nullptr, {area.left, area.top, arrowLeft + (overlapArrow ? 2 : 0), area.bottom}, 0);
    if (list) placeList();
}

// The list opens below the combo box, or above it when it doesn't fit below and there is more room above.
void ComboBox::placeList() {
    const Rect area = getBounds();
    const Point above = toScreen(area.corner()), below = toScreen({area.left - 1, area.bottom - 2});
    const Rect work = getWorkArea({above, area.size()});
    // The height is limited to the larger of the two rooms, so a list that doesn't fit below does
    // fit above. In a work area from 0 to 768, a combo box from 680 to 700 has 680 above and 70
    // below; a list 260 high then goes above, with its top at 420.
    const Point size = list->computeSize(area.width(), std::max(above.y - work.top, work.bottom - below.y));
    const bool fits = below.y + size.y <= work.bottom;
    Rect place(fits ? below : above - Point(0, size.y), size);
    fitWindowInTheRect(place, {0, 0}, work);
    list->setBounds(nullptr, place, 0);
}

void ComboBox::paint(IDC* dc) {
    if (edit) return;
    Rect area = getClientAreaBounds();
    area.right -= getArrowWidth() - (overlapArrow ? 2 : 0);
    Color textColor = foreground;
    dc->fillRect(area, createSolidBrush(SysColor(isEnabled() ? COLOR_WINDOW : COLOR_BTNFACE)));
    // While the list is open, the highlight is on its selected row instead.
    if (hasFocus() && !list) {
        Rect focus = area;
        dc->fillRect(focus.narrow({2, 2, 3, 3}), createSolidBrush(SysColor(COLOR_HIGHLIGHT)));
        textColor = SysColor(COLOR_HIGHLIGHTTEXT);
    }
    widgets::drawSunkenFrame(dc, area);
    widgets::startText(dc, textColor);
    dc->selectFont(getChoiceFont(choices, value));
    const int y = area.top + (area.height() - dc->getTextExtent("X").y) / 2;
    dc->drawText(area.left + 3, y, text, area.width() - 6, false);
}

// The open list

void ComboBox::removeList() {
    // `list` is cleared first, because losing the capture makes the list call
    // setDroppedDown(false), which must then find nothing left to close. `closing` keeps the list
    // alive until it is destroyed.
    if (const Reference<DropDownList> closing = std::exchange(list, nullptr)) {
        closing->releaseCursor();
        closing->destroy();
    }
}

// The main window is disabled meanwhile.
bool isBoxWaiting() {
    IWindow* const main = getMainWindow();
    return main && !IsWindowEnabled(main->getHandle());
}

void ComboBox::setDroppedDown(bool open) {
    // setValue and the notification below run listeners, which may drop the last other reference
    // to the combo box.
    const Reference<IWindow> kept = this;
    // Worked out before removeList clears `list`. Opening while a list is open replaces the list
    // and notifies no close listener.
    const bool closes = list && !open;
    if (closes && (isBoxWaiting() || !isShown())) takeBack(); // the user hasn't left by himself
    removeList();
    typed = {};
    if (open && isRealized()) {
        valueBefore = value;
        unsigned selected = noChoice;
        // getValue goes by the shown text, so a name typed in full is selected in the new list.
        // Without a match `selected` stays noChoice.
        getValue(&selected);
        list = new DropDownList(this, choices, selected, sorted);
        add(list);
        // The order matters: the rows must be there before layout computes the list's height from
        // them, and showSelected needs that height to know which rows are visible.
        list->reload();
        layout();
        list->showSelected();
        // With the capture, the list also gets the presses outside its window and can close on
        // them.
        list->captureCursor();
        (edit ? edit.get() : static_cast<IWindow*>(this))->requestFocus();
    }
    arrow->invalidate(false);
    invalidate(false);
    // The list is gone by now, so a close listener sees the combo box closed and can open it
    // again.
    if (closes) getWindowNotifier()->notify(this, WM_COMMAND, closeCode, createWidgetEvent(this));
}

// noChoice is also the real value of "none" or "all" in many enumerations, and can then be picked.
void ComboBox::pick(unsigned picked) {
    const Reference<IWindow> kept = this;
    const bool isChoice = picked != noChoice || (choices && choices->offers(picked));
    // Under choiceFinal the value is set before the close, so that close listeners already find
    // it. Otherwise it is set afterwards, and change listeners find the list closed.
    if (isChoice && choiceFinal) setValue(picked);
    setDroppedDown(false);
    if (isChoice && !choiceFinal) setValue(picked);
}

void ComboBox::takeBack() {
    // Without choiceFinal, a value reached by the keys stays, even after Escape.
    if (choiceFinal && value != valueBefore) setValue(valueBefore);
}

void ComboBox::closeUnchosen() {
    takeBack();
    setDroppedDown(false);
}

// An editable combo box hands the focus to its text edit, whose onFocus then calls this function again.
void ComboBox::onFocus() {
    if (edit && hasFocus()) edit->requestFocus();
    invalidate(false);
}

bool ComboBox::onLButtonDown(int, const Point&) {
    setDroppedDown(true);
    return true;
}

// Keys. The text edit of an editable combo box passes on the keys that it has no use for.

int ComboBox::getDialogCode(const MSG* message) {
    // Return and Escape are claimed just while the list is open. Otherwise the dialog keeps them
    // for its default and cancel buttons.
    const bool closes = list && message && message->message == WM_KEYDOWN &&
                        (message->wParam == VK_RETURN || message->wParam == VK_ESCAPE);
    return DLGC_WANTARROWS | DLGC_WANTCHARS | (closes ? DLGC_WANTALLKEYS : 0);
}

bool ComboBox::onKeyDown(int key, int flags) {
    static constexpr struct {
        int key, delta;
    } moves[] = {{VK_PRIOR, -pageSize}, {VK_NEXT, pageSize}, {VK_HOME, toStart}, {VK_END, toEnd},
                 {VK_LEFT, -1},         {VK_RIGHT, 1},       {VK_UP, -1},        {VK_DOWN, 1}};
    const Reference<IWindow> kept = this;
    if (list && (key == VK_RETURN || key == VK_ESCAPE)) {
        // Return keeps the value that the keys have already set.
        key == VK_ESCAPE ? closeUnchosen() : setDroppedDown(false);
        return true;
    }
    // Key listeners hear of a key before it moves the value, but not of the Return or Escape that
    // closes the list.
    getWindowNotifier()->notify(this, WM_KEYDOWN, 0, createMsgEvent(this, key, flags));
    // A typed text passes these on while Ctrl is held, but they are the text's and choose nothing.
    const bool isOfText = key == VK_LEFT || key == VK_RIGHT || key == VK_HOME || key == VK_END;
    if (edit && isOfText && isHeld(VK_CONTROL)) return false;
    for (const auto& known : moves) {
        if (known.key != key) continue;
        // On a closed combo box, Up and Down just open the list. The other keys change the value
        // at once, or under choiceFinal open the list first, so that the change can still be taken
        // back.
        const bool onlyOpens = !list && (key == VK_UP || key == VK_DOWN);
        if (onlyOpens || (!list && choiceFinal)) setDroppedDown(true);
        if (onlyOpens) return true;
        if (const std::optional<unsigned> next = neighbourValue(known.delta)) setValue(*next);
        return true;
    }
    return false;
}

// The value `delta` rows away from the selected value, in the order that the list shows. When no value is
// selected, the first value.
std::optional<unsigned> ComboBox::neighbourValue(int delta) {
    const vector<unsigned> values = getChoices(choices, sorted);
    if (values.empty()) return {};
    // The open list's selection counts, since mouse moves shift it without setting the value.
    const unsigned index = findChoice(values, list ? list->getSelected() : value);
    // The clamp stops at the ends: in 30 rows, index 25 and a page of 20 give 45, which becomes
    // row 29. It also lets toStart and toEnd work for a list of any length.
    return values[index == noChoice ? 0 : std::clamp(index + long(delta), 0L, long(values.size()) - 1)];
}

bool ComboBox::onChar(char c, int) {
    if (!std::isprint(static_cast<unsigned char>(c))) return false;
    const Reference<IWindow> kept = this;
    // Must come before findTyped, because opening the list clears `typed`.
    if (!list) setDroppedDown(true);
    if (const std::optional<unsigned> found = findTyped(c)) setValue(*found);
    return true;
}

// Letters that follow each other quickly spell a name. Where no name begins with all of them, the last one
// counts alone.
std::optional<unsigned> ComboBox::findTyped(char c) {
    constexpr DWORD longestPause = 1000;
    const DWORD now = GetTickCount();
    // The unsigned difference stays right when the tick count wraps: from 0xFFFFFF00 to 0x100 it
    // is 0x200, or 512 ms, and the letters still belong together.
    if (now - lastTyped > longestPause) typed = {};
    lastTyped = now;
    typed.append(c);
    if (typed.size() > 1) {
        // The search starts at the first row and may find the selected value again, so spelling on
        // doesn't leave a name that still matches.
        const vector<unsigned> values = getChoices(choices, sorted);
        for (unsigned candidate : values)
            if (getChoiceName(choices, candidate).find(typed) == 0) return candidate;
        // With the names alpha and beta, "a" and then "b" finds no "ab", so "b" starts a new word
        // and leads to beta.
        typed = string(1, c);
    }
    return findByFirstChar(c);
}

// The next value after the selected value whose name begins with `c`, wrapping around at the end.
std::optional<unsigned> ComboBox::findByFirstChar(char c) {
    const vector<unsigned> values = getChoices(choices, sorted);
    const unsigned count = values.size(), index = findChoice(values, list ? list->getSelected() : value);
    const unsigned first = index == noChoice ? 0 : index + 1;
    // With 4 values and index 2, i runs from 3 to 6 and visits rows 3, 0, 1 and 2, the last of
    // which is skipped as the selected one. Without values the loop doesn't run, so nothing is
    // divided by zero.
    for (unsigned i = first; i < first + count; ++i) {
        const unsigned candidate = values[i % count];
        // getChoiceName gives "unknown" in place of an empty name, so there is a first character.
        if (i % count != index && getChoiceName(choices, candidate)[0] == c) return candidate;
    }
    return {};
}
