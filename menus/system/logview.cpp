/*
 * Shows the log in a window and keeps it up to date. A change in the store starts a short timer;
 * when it fires, the line table catches up and the view moves to the newest line. Scrolling,
 * layout and a new filter all end in setFollowing(), which pauses or resumes the store. Painting
 * asks the line table for the rows in sight and wraps their messages again, so the font and the
 * width must be those with which the lines were counted.
 */
#include "menus/system/logview.h"

#include "values/convertors/dates.h"
#include "values/convertors/enums.h"
#include "wtk/bars/toolbar.h"
#include "wtk/panes/flowpane.h"
#include "wtk/widget/tooltip.h"
#include "wtk/window/idc.h"
#include "wtk/winmgr/mdipane.h"

static constexpr int topicWidth = 100;
// In pixels: a column's text begins `indent` from its left edge, and is `spare` narrower than the column.
static constexpr int indent = 2, spare = 5;
static constexpr unsigned refreshDelay = 100; // milliseconds: a burst of entries is shown in one go
static constexpr unsigned criticalTopic = 2, errorTopic = 3;
static constexpr const char* allLogs = "all";

IWindow* createLogWindow(LogStore& store, IEnum* topicNames, IEnum* logNames) {
    // onFilterChanged() recognizes the extra item by its text, so both places must use the same
    // constant.
    IComboBox* combo = createComboBox(extraValueEnum(logNames, 0, allLogs), false);
    combo->setTrackValueWidths(true);
    combo->setFallbackToFirst(true);
    FlowPane* top = createFlowPane(6, true);
    top->add(createToolbar(false, 16));
    top->add(combo);

    auto* view = new LogView(store, topicNames);
    MDIPane* frame = createMDIPane("Log", nullptr, 0, 0);
    frame->setMargins({0, 2, 0, 0});
    frame->setCenter(view);
    frame->setTop(top);
    view->setFilterCombo(combo);
    return frame;
}

// The view takes over the store at once, before it has a window. An older view then finds that it
// is no longer the observer, and leaves the store alone.
LogView::LogView(LogStore& store, IEnum* topicNames) : store(store), topicNames(topicNames) {
    setTabStop(true);
    scrollBar->addListener(bindMember(this, &LogView::onScroll));
    add(scrollBar);
    store.setObserver(storeListener);
}

void LogView::setFilterCombo(IComboBox* combo) {
    filterCombo = combo;
    combo->addChangeListener(filterListener);
}

void LogView::realize(IWindow* parent) {
    createLightCanvas(parent, WS_CHILD | WS_CLIPCHILDREN, WS_EX_CLIENTEDGE);
    // Measuring needs the window, so it can't be done in the constructor. The sample text stands
    // for a wide date and time.
    if (const Reference<IDC> dc = createMeasuringDC())
        timeWidth = dc->getTextExtent("Www/01/1977 00:00:00").x + indent;
    // Names of topics may arrive after the entries; the listener then has the view painted again.
    if (IEventSource* source = topicNames->getEventSource()) source->addListener(topicListener);
}

void LogView::destroyed() {
    if (IEventSource* source = topicNames->getEventSource()) source->removeListener(topicListener);
    if (filterCombo) filterCombo->removeChangeListener(filterListener);
    leaveStore();
}

// Runs from destroyed() and again from the destructor. The check keeps an old view that closes
// late from cutting off a newer one.
void LogView::leaveStore() {
    removeTimerByID(std::exchange(refreshTimer, noTimer));
    if (isObserver()) store.setObserver(nullptr);
}

// Layout

Point LogView::computeSize(int width, int height) {
    return {width == preferredSize ? 600 : width, height == preferredSize ? 400 : height};
}

Rect LogView::getTextArea() {
    Rect area = getClientAreaBounds();
    area.right = std::max(area.left, area.right - scrollBar->getBounds().width());
    return area;
}

// At least 1, so that Page Up and Page Down still move in a window lower than one line.
int LogView::getPage() { return std::max(1, getClientAreaBounds().height() / lineHeight); }

// Equals the width that paintEntry() gives to the message. In a text area of 600 pixels with a
// first column of 120, that is 600 - 120 - 100 - 5 = 375.
int LogView::getWrapWidth() { return getTextArea().width() - timeWidth - topicWidth - spare; }

// May return null, which callers check. The font must be the one that paint() selects, or the
// counted lines won't match the drawn ones.
IDC* LogView::createMeasuringDC() {
    IDC* dc = createWindowDC(this);
    if (dc) dc->selectFont(getDefaultGUIFont());
    return dc;
}

void LogView::layout() {
    const Rect area = getClientAreaBounds();
    const int barWidth = scrollBar->computeSize(0, area.height()).x;
    scrollBar->setBounds(nullptr, {area.right - barWidth, area.top, area.right, area.bottom}, 0);
    if (!isRealized() || area.size() == Point()) return;
    // Every message is measured again only if the width has changed, because that takes long for a
    // big log.
    if (const int width = getWrapWidth(); width != 0 && width != lines.getWidth()) rebuildLines(width);
    showEnd();
}

// The lines

void LogView::rebuildLines(int wrapWidth) {
    if (const Reference<IDC> dc = createMeasuringDC()) lines.rebuild(store, filter, dc, wrapWidth);
}

void LogView::onFilterChanged(IEvent*) {
    const string chosen = filterCombo->getText() == allLogs ? string() : filterCombo->getText();
    // Before the window exists the choice is just stored; the first layout builds the lines with
    // it.
    if (std::exchange(filter, chosen) == chosen || !isRealized()) return;
    rebuildLines(lines.getWidth());
    showEnd();
}

void LogView::onStoreChanged(IEvent*) {
    isBehind = true;
    // Changes that come while a timer is running share its refresh. The event isn't used, and
    // setFollowing() passes null.
    if (refreshTimer == noTimer)
        refreshTimer = addTimer(refreshDelay, bindMember(this, &LogView::onRefresh), nullptr, false);
}

// If the user has scrolled back since the change came, the view stays where it is: otherwise a busy log could
// never be read.
void LogView::onRefresh(IEvent*) {
    refreshTimer = noTimer;
    // An early return leaves `isBehind` set, so that setFollowing() can start the refresh later.
    // Only the observer may go on, because follow() takes the list of dropped entries out of the
    // store.
    if (!following || !isRealized() || !isObserver()) return;
    isBehind = false;
    if (const Reference<IDC> dc = createMeasuringDC()) lines.follow(store, dc);
    showEnd();
}

// Scrolling

void LogView::showEnd() {
    // With 100 lines and a page of 20, the range is 0 to 99 and the top line becomes 80. If the
    // lines don't fill a page, the range is empty and the top line is 0.
    const int page = getPage();
    if (lines.size() >= page)
        scrollBar->setRange(0, lines.size() - 1, page, false);
    else
        scrollBar->setRange(0, 0, 0, false);
    scrollBar->setValue(getLastTopLine());
    invalidate(false);
    setFollowing(true);
}

void LogView::setFollowing(bool follow) {
    following = follow;
    if (!isObserver()) return;
    store.setPaused(!follow);
    // Covers changes that came before the pause but were not shown yet; what was missed during the
    // pause is the store's task.
    if (follow && isBehind) onStoreChanged(nullptr);
}

void LogView::scrollBy(int wanted) {
    const int top = getTopLine();
    const int distance = std::max(std::min(wanted, getLastTopLine() - top), -top);
    setFollowing(top + distance == getLastTopLine());
    if (!distance) return;
    scrollBar->setValue(top + distance);
    // A short move shifts the pixels and repaints the uncovered strip. From half a page on, the
    // whole view is repainted.
    if (std::abs(distance) < getPage() / 2)
        vScroll(-distance * lineHeight, getTextArea(), SW_INVALIDATE);
    else
        invalidate(false);
    update();
}

void LogView::onScroll(ScrollEvent* event) { scrollBy(scrollBar->getTarget(event) - getTopLine()); }

bool LogView::onKeyDown(int key, int) {
    // Home and End ask for the full number of lines, and scrollBy() cuts that down to what is
    // possible.
    const std::pair<int, int> distances[] = {{VK_UP, -1},
                                             {VK_DOWN, 1},
                                             {VK_PRIOR, -getPage()},
                                             {VK_NEXT, getPage()},
                                             {VK_HOME, -lines.size()},
                                             {VK_END, lines.size()}};
    const auto* found = std::ranges::find(distances, key, &std::pair<int, int>::first);
    if (found == std::end(distances)) return false;
    scrollBy(found->second);
    return true;
}

bool LogView::onLButtonDown(int, const Point&) {
    requestFocus();
    return true;
}

bool LogView::onMouseWheel(int, const Point&, int distance) {
    // Collects turns smaller than a notch. With a notch of 120, three turns of 50 add up to 150:
    // the view goes back one line and 30 is kept.
    wheelRest += distance;
    scrollBy(-(wheelRest / WHEEL_DELTA));
    wheelRest %= WHEEL_DELTA;
    return true;
}

// Painting

string LogView::getTopicText(const LogEntry& entry) {
    string text;
    for (const unsigned topic : entry.topics) {
        string name;
        // A topic whose name isn't known is left out of the text.
        if (!findName(topicNames, topic, &name)) continue;
        if (!text.empty()) text += ' ';
        text += name;
    }
    return text;
}

IWindow* LogView::getTooltipWindow(const Point& point) {
    const int line = getTopLine() + point.y / lineHeight;
    // A negative y needs its own test, since -5 / 15 rounds to 0 and would pass for the top line.
    // The test of `line` must come before rowAt(), which needs an existing line.
    if (point.x <= timeWidth || point.x >= timeWidth + topicWidth - 1 || point.y < 0 || line >= lines.size())
        return nullptr;
    const string text = getTopicText(*lines.rowAt(line).entry);
    return text.empty() ? nullptr : createTooltip(text);
}

static Color colorOf(const LogEntry& entry) {
    // The first match in the entry's own order decides: topics 2, 3 give blue, and 3, 2 give red.
    for (const unsigned topic : entry.topics) {
        if (topic == errorTopic) return Color(255, 0, 0);
        if (topic == criticalTopic) return Color(0, 0, 255);
    }
    return SysColor(COLOR_WINDOWTEXT);
}

void LogView::paint(IDC* dc) {
    const Rect area = getTextArea();
    dc->fillRect(area, createSolidBrush(SysColor(COLOR_WINDOW)));
    dc->selectFont(getDefaultGUIFont());
    dc->selectPen(createPen(SysColor(COLOR_BTNFACE)));
    dc->setBkMode(TRANSPARENT);
    // The extra line is the one that the lower edge cuts: 400 / 15 gives 26 whole lines, and a
    // 27th is partly seen.
    const int top = getTopLine(), end = std::min(lines.size(), top + area.height() / lineHeight + 1);
    for (int line = top; line < end;) {
        const LogLines::Row row = lines.rowAt(line);
        line = row.firstLine + row.lineCount;
        const Rect place(area.left, (row.firstLine - top) * lineHeight, area.right,
                         (line - top) * lineHeight);
        if (dc->isWanted(place)) paintEntry(dc, place, *row.entry);
    }
}

void LogView::paintEntry(IDC* dc, const Rect& row, const LogEntry& entry) {
    const int topicsLeft = row.left + timeWidth, messageLeft = topicsLeft + topicWidth;
    dc->setTextColor(colorOf(entry));
    dc->drawText(row.left + indent, row.top, date2string(entry.time, true), timeWidth - spare, true);
    dc->drawText(topicsLeft + indent, row.top, getTopicText(entry), topicWidth - indent - 1, true);
    int y = row.top;
    for (const std::string_view line : wrapMessage(dc, entry.message, lines.getWidth())) {
        if (dc->isWanted({messageLeft, y, row.right, y + lineHeight}))
            dc->drawText(messageLeft + indent, y, line, row.right - messageLeft - spare, true);
        // Moves on for skipped lines too, so that the others keep their places.
        y += lineHeight;
    }
    dc->drawLine(row.left, row.bottom - 1, row.right, row.bottom - 1);
    for (const int edge : {topicsLeft, messageLeft, row.right})
        dc->drawLine(edge - 1, row.top, edge - 1, row.bottom - 1);
}
