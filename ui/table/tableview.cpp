#include "ui/table/tableview.h"

#include "base/log.h"
#include "ui/table/savedlayout.h"
#include "ui/table/tablemenu.h"
#include "ui/table/tablepainting.h"
#include "ui/table/tabletooltip.h"
#include "values/convertors/numbers.h"
#include "wtk/exchange/clipboard.h"
#include "wtk/exchange/dragging.h"
#include "wtk/persist/settingsrecord.h"
#include "wtk/window/events.h"
#include "wtk/window/idc.h"
#include "wtk/window/strayclicks.h"

namespace {

constexpr unsigned lastSortCode = 255, firstDescendingCode = 128;
enum ModeBit { strictBit = 1, detailBit = 2, categoriesBit = 4, inlineCommentsBit = 8 };

void handFilters(IRowSource* source, const vector<FilterCondition>& conditions) {
    vector<IBase*> predicates;
    for (const FilterCondition& condition : conditions)
        if (condition.sourceIndex == 0) predicates.push_back(condition.predicate);
    if (source) source->setFilters(predicates);
}

class RowEvent : public IRowEvent {
public:
    RowEvent(ITable* table, IObject* item, int column, unsigned targetKey)
        : table(table), item(item), column(column), targetKey(targetKey) {}

    IObject* getItem() const override { return item; }
    int getColumn() const override { return column; }
    bool isOnComment() const override { return false; }
    unsigned getTargetKey() const override { return targetKey; }
    ITable* getTable() const override { return table; }

private:
    const Reference<ITable> table;
    const Reference<IObject> item;
    const int column;
    const unsigned targetKey;
};

} // namespace

ITable* createTable(bool strictOrdering) { return new TableView(strictOrdering); }

// Life

TableView::TableView(bool strictOrdering) : corner(createTableCorner(*this)) {
    rows.setStrict(strictOrdering);
    setTabStop(true);
    filterBar->setVisible(false);
    showAllLink->setVisible(false);
    showAllLink->setListener(bindFunction([this](IEvent*) {
        if (IRowSource* source = getSource()) source->reload();
    }));
    for (auto [bar, scroll] : {std::pair{viewport.vertical, &Viewport::scrollVertically},
                               std::pair{viewport.horizontal, &Viewport::scrollHorizontally}})
        bar->addListener(bindFunction([this, scroll = scroll](IEvent* event) {
            const auto* used = static_cast<ScrollEvent*>(event);
            if ((viewport.*scroll)(used->getCode(), used->getValue())) repaintNow();
        }));
    for (IWindow* child : std::initializer_list<IWindow*>{filterBar, viewport.vertical, viewport.horizontal,
                                                          corner, showAllLink})
        add(child);
}

TableView::~TableView() { TableView::destroyed(); } // for a table that never had a window

void* TableView::cast(unsigned id) {
    return id == ITable::castId ? static_cast<ITable*>(this) : IWindow::cast(id);
}

void TableView::realize(IWindow* parent) {
    createCanvas(parent, WS_CHILD | WS_CLIPCHILDREN, 0, true, nullptr);
    if (owner.moveListener || owner.pasteHooks) becomeDropTarget();
}

void TableView::becomeDropTarget() {
    if (isRealized() && !isDropTarget) isDropTarget = registerDropTarget(this, this);
}

void TableView::destroyed() {
    isDestroyed = true;
    follower.stop();
    rowMouse.cancel();
    if (std::exchange(isDropTarget, false)) unregisterDropTarget(this);
    setFindField(nullptr);

    changePrimary(nullptr);
    rows.filter = {};
    columns.releaseRenderers();
    selectionListeners.clear();
    keyboard.clearHandlers();
    owner = {};
}

void TableView::showingWindow(bool shown) {
    if (!shown) return follower.stop();
    follower.start();
    reload();
}

// Sources

void TableView::setSource(IBase* source) {
    if (isDestroyed) return;
    const bool wasListening = sources.isListening();
    follower.stop();
    changePrimary(castTo<IRowSource>(source));
    if (wasListening) follower.start();
    reload();
}

// The rows and the selection are dropped, since in another source the same keys name other objects. The old
// source outlives the table, so the table's filters are taken off it: the next table to show it would miss
// rows for no visible reason.
void TableView::changePrimary(IRowSource* primary) {
    const Reference<IRowSource> old = getSource();
    sources.setPrimary(primary);
    if (primary == old.get()) return;
    rowMouse.cancel();
    rows.clear();
    selection.reset();
    if (rows.filter.conditions.empty()) return;
    handFilters(old, {});
    handFilters(primary, rows.filter.conditions);
}

void TableView::addSource(IBase* source) {
    IRowSource* added = source ? castTo<IRowSource>(source) : getSource();
    if (source && !added) return;
    sources.add(added);
    if (getSource()) reload();
}

// When the source could not fetch its rows, only filters that the router applies can help, so the filter bar
// offers no others.
void TableView::offerFilters() {
    if (getSource()) filterBar->setSourceFiltersOnly(!getSource()->getStatus(nullptr).empty());
}

void TableView::catchUp() {
    if (rows.isSettled()) return;
    const Selection::Places places = selection.getPlaces();
    rows.settle();
    selection.fallBackTo(places);
    viewport.arrange();
    invalidate(false);
}

void TableView::rearrange() {
    if (rows.isSettled()) viewport.arrange(); // otherwise catchUp does it later
    invalidate(false);
}

void TableView::repaintNow() {
    invalidate(false);
    update();
}

// The owner

void TableView::selectionChanged() {
    const Reference<TableView> self = this;
    selection.takeLoss();
    invalidate(false);
    selectionListeners.tell(createEvent());
    writeStatus();
}

void TableView::setStatusText(IStatusText* text) {
    owner.statusText = text;
    writeStatus();
}

void TableView::writeStatus() {
    if (!owner.statusText) return;
    const unsigned shown = rows.getCount(), total = getSource() ? getSource()->getRowCount() : 0;
    string text = number2string(shown, 10) + (shown == 1 ? " item" : " items");
    if (total != shown) text += " out of " + number2string(total, 10);
    if (hasSelection()) text += " (" + number2string(selection.getKeys().size(), 10) + " selected)";
    owner.statusText->setText(text);
}

IRowEvent* TableView::createRowEvent(unsigned key, const Point* point, unsigned targetKey) {
    catchUp();
    const int row = rows.indexOf(key), column = point ? viewport.getColumnAt(point->x) : noColumn;
    return new RowEvent(this, row == noRow ? nullptr : rows[row].item.get(),
                        columns.isDeclared(column) ? column - firstDeclaredColumn : noColumn, targetKey);
}

// Rows that are dropped where they already stand are not moved: the move would carry them past rows that a
// filter hides. A drop at the dragged row's own edge is a click that slipped, and must not bring the other
// selected rows there.
void TableView::askToMove(unsigned draggedKey, const Point& point, int gap) {
    const int dragged = rows.indexOf(draggedKey);
    const bool isAtOwnEdge = dragged != noRow && (gap == dragged || gap == dragged + 1);
    if (isAtOwnEdge || selection.liesAt(gap)) return;
    tell(owner.moveListener, createRowEvent(draggedKey, &point, findTarget(gap)));
}

// The row that the selected rows go before. Below the last row, they go right behind the last row that stays,
// and so before the rows there that a filter hides. A row that itself moves can't be the target.
unsigned TableView::findTarget(int gap) {
    const auto nextOf = [this](int row) { return getSource()->getNextID(rows[row].item); };
    unsigned target = rows.keyAt(gap);
    if (gap == rows.size()) {
        int last = gap - 1;
        while (last >= 0 && selection.has(rows.keyAt(last))) --last;
        if (last >= 0) target = nextOf(last);
    }
    while (selection.has(target)) target = nextOf(rows.indexOf(target));
    return target;
}

void TableView::removeActivateListener(EventListener* listener) {
    if (owner.activateListener.get() == listener) owner.activateListener = nullptr;
}

void TableView::setMoveListener(EventListener* listener) {
    owner.moveListener = listener;
    if (listener) becomeDropTarget();
    rows.setStrict(true);
    rearrange();
}

void TableView::removeMoveListener(EventListener* listener) {
    if (owner.moveListener.get() == listener) owner.moveListener = nullptr;
    rows.setStrict(false);
    rearrange();
}

void TableView::setPasteHooks(IPasteHooks* hooks) {
    owner.pasteHooks = hooks;
    if (hooks) becomeDropTarget();
}

void TableView::copy() {
    if (const Reference<ICopyHooks> hooks = owner.copyHooks) copyToClipboard(Reference(this), hooks);
}

void TableView::paste() {
    if (const Reference<IPasteHooks> hooks = owner.pasteHooks) pasteFromClipboard(Reference(this), hooks);
}

// Modes

template<class Change> void TableView::keepingTopRow(Change change) {
    if (viewport.getScrollTop() == 0) { // at the top there is no position to keep, so no need to settle
        change();
        return rearrange();
    }
    catchUp();
    const unsigned top = rows.keyAt(viewport.getTopRow());
    change();
    catchUp();
    if (rows.has(top)) viewport.scrollTo(rows[rows.indexOf(top)].top);
}

void TableView::setHierarchical(bool on) {
    rows.setHierarchical(on);
    rearrange();
}

void TableView::setStrictOrdering(bool on) {
    rows.setStrict(on);
    columns[numberColumn].visible = on;
    rearrange();
}

void TableView::setShowCategories(bool on) {
    if (on != isShowCategories()) keepingTopRow([&] { rows.setShowCategories(on); });
}

void TableView::setDetailMode(bool on) {
    if (on == isDetailMode()) return;
    keepingTopRow([&] {
        columns.setDetailMode(on);
        rows.measureAgain();
    });
}

void TableView::setInlineComments(bool on) {
    if (on == isInlineComments()) return;
    keepingTopRow([&] {
        columns.setInlineComments(on);
        rows.measureAgain();
    });
}

void TableView::saveState(IMessage* record, unsigned) {
    record->set("cols", saveLayout(columns));
    const int mode = rows.isStrict() * strictBit | isDetailMode() * detailBit |
                     isShowCategories() * categoriesBit | isInlineComments() * inlineCommentsBit;
    record->set("mode", string(1, char(mode)));
}

void TableView::restoreState(IMessage* record) {
    if (const string* saved = record->get("mode"); saved && !saved->empty()) {
        const char mode = (*saved)[0];
        rows.setStrict(mode & strictBit);
        setDetailMode(mode & detailBit);
        setShowCategories(mode & categoriesBit);
        setInlineComments(mode & inlineCommentsBit && owner.hasComments);
    }
    if (const string* saved = record->get("cols")) {
        restoreLayout(columns, *saved);
        rows.sortAgain();
    }
    rearrange();
}

// Order and filters

void TableView::setSortOrder(const vector<unsigned>& codes) {
    if (rows.isStrict() || !columns.isDeclared(firstDeclaredColumn)) return;
    vector<SortKey> keys;
    for (const unsigned char code : codes) {
        const bool ascending = code < firstDescendingCode;
        keys.push_back({firstDeclaredColumn + int(ascending ? code : lastSortCode - code), ascending});
    }
    columns.setSortKeys(keys);
    rows.sortAgain();
}

void TableView::getSortOrder(vector<unsigned>& codes) {
    for (const auto [column, ascending] : columns.getSortKeys()) {
        const unsigned declared = column - firstDeclaredColumn;
        if (columns.isDeclared(column)) codes.push_back(ascending ? declared : lastSortCode - declared);
    }
}

void TableView::setRowFilter(RowTest test, void* first, void* second) {
    rows.filter.ownersTest = test;
    rows.filter.first = first;
    rows.filter.second = second;
}

void TableView::applyFilter(const vector<FilterCondition>& conditions) {
    const bool changes = !conditions.empty() || !rows.filter.conditions.empty();
    rows.filter.conditions = conditions;
    // The column of comments has values only while it is shown, but is filtered by all the same.
    const Reference<IColumn> comments = columns[columns.getCommentColumn()].renderer;
    for (FilterCondition& condition : rows.filter.conditions)
        if (condition.column.get() == comments.get()) condition.column = nullptr;
    follower.watchShownColumns();
    handFilters(getSource(), conditions);
    if (changes) reload();
}

void TableView::setFilterBarVisible(bool visible) {
    if (visible == isFilterBarVisible()) return;
    const Reference<TableView> self = this;
    filterBar->setVisible(visible);
    if (visible) {
        filterBar->appendRow();
        filterBarResized();
        filterBar->focusFirstRow();
        return;
    }
    filterBar->clearRows();
    if (!rows.filter.conditions.empty()) applyFilter({});
    filterBarResized();
    requestFocus();
}

void TableView::filterBarResized() {
    if (!isRealized()) return;
    relayout();
    layout();
}

// Columns

void TableView::addColumn(IColumn* renderer, const string& name, int width, const string& qualifier,
                          bool visible, IFilter* filter) {
    const bool hadSortKey = !columns.getSortKeys().empty();
    columns.add(
        {sources.getLastIndex(), renderer, name, qualifier, width, width, visible, visible, filter, {}});
    if (!hadSortKey) rows.sortAgain();
    if (isDetailMode()) rows.measureAgain();
    rearrange();
}

void TableView::setColumnVisible(int index, bool visible) {
    if (index < 0 || index >= columns.getCommentColumn() - firstDeclaredColumn) return;
    columns[firstDeclaredColumn + index].visible = visible;
    rearrange();
}

// Rows by key

bool TableView::scrollToKey(unsigned key) {
    catchUp();
    if (!viewport.ensureRowVisible(rows.indexOf(key))) return false;
    invalidate(false);
    return true;
}

unsigned TableView::keyAt(const Point& point, bool) {
    catchUp();
    return rows.keyAt(viewport.getRowAt(point));
}

void TableView::selectAll() {
    catchUp();
    if (selection.selectAll()) selectionChanged();
}

unsigned TableView::getSelection(vector<unsigned>& keys) {
    keys.clear();
    keys.reserve(selection.getKeys().size());
    for (unsigned key : selection.getKeys()) keys.push_back(key);
    return keys.size();
}

unsigned TableView::getSelectedComments(vector<unsigned>& keys) {
    keys.clear();
    return 0;
}

unsigned TableView::getSelectionInRowOrder(vector<unsigned>& keys) {
    catchUp();
    vector<int> selected;
    for (unsigned key : selection.getKeys()) selected.push_back(rows.indexOf(key));
    std::ranges::sort(selected);
    for (int row : selected) keys.push_back(rows.keyAt(row));
    return keys.size();
}

// Finding

void TableView::setFindField(IWindow* field) {
    const Reference<ITextEdit> old = std::exchange(owner.findField, castTo<ITextEdit>(field));
    if (old) {
        old->removeChangeListener(findListener);
        old->setOwner(nullptr);
    }
    if (!owner.findField) return;
    owner.findField->addChangeListener(findListener);
    owner.findField->setOwner(this);
    owner.findField->setHint("Find");
}

void TableView::onFindTextChanged(IEvent*) {
    catchUp();
    const string text = owner.findField ? owner.findField->getText() : string();
    showFound(finder.find(text, selection.getFocusRow(), viewport.getTopRow()));
}

void TableView::findNext() {
    catchUp();
    showFound(finder.findNext(selection.getFocusRow(), viewport.getTopRow()));
}

void TableView::clearFind() {
    if (owner.findField) owner.findField->setText({});
    onFindTextChanged(nullptr);
}

void TableView::showFound(int row) {
    if (row != noRow) selection.setFocusRow(row);
    viewport.ensureRowVisible(row);
    invalidate(false);
}

// The window

void TableView::layout() {
    if (!isRealized()) return;
    const Point size = getClientAreaBounds().size();
    Point bar;
    if (isFilterBarVisible()) {
        bar = filterBar->computeSize(size.x, 0);
        filterBar->setBounds(nullptr, {{0, 0}, bar}, 0);
    }
    viewport.setSize(size, bar.y);
    corner->setBounds(nullptr, viewport.getCornerRect(), 0);
    rearrange();
}

Point TableView::computeSize(int width, int height) {
    constexpr int frameAndBar = 20, frame = 2;
    Point size(frameAndBar, viewport.getHeaderBottom() + frame + preferredRows * lineHeight);
    for (int index = 0; index < (width == preferredSize ? columns.size() : firstDeclaredColumn); ++index)
        if (columns[index].visible) size.x += columns[index].width;
    if (isFilterBarVisible()) size.x = std::max<int>(size.x, filterBar->computeSize(0, 0).x);
    return {std::max<int>(width, size.x), std::max<int>(height, size.y)};
}

bool TableView::onMsg(unsigned message, unsigned, long lParam, long* result) {
    if (message == WM_PAINT) {
        paintWindow();
        return true;
    }
    // The controls of the filter bar share this window; when they have the focus, they answer WM_GETDLGCODE.
    if (message != WM_GETDLGCODE || !hasFocus()) return false;
    *result = getDialogCode(reinterpret_cast<const MSG*>(lParam));
    return true;
}

// Every step that may invalidate the window comes before the paint begins.
void TableView::paintWindow() {
    catchUp();
    const int top = viewport.getScrollTop();
    if (rows.measureBetween(top, top + viewport.getContentRect().height())) rearrange();
    follower.watchShownColumns();
    const string status = placeStatus(*this, *showAllLink);

    IDC* window = createPaintDC(this);
    if (!window) return;
    const Reference<IDC> dc = createBitmapDC(window, getClientAreaBounds());
    paintTable(
        *dc, *this,
        {status, headerMouse.getPressedColumn(), drop.getTargetRow(), drop.getGap(), rowMouse.getGap()});
}

bool TableView::createDragImage(IDragContext* context, const Point& at) {
    catchUp();
    return paintDragImage(*context, *this, at);
}

IWindow* TableView::getTooltipWindow(const Point& point) {
    catchUp();
    return createTableTooltip(*this, point);
}

void TableView::onFocus() {
    catchUp();
    if (selection.getFocusRow() == noRow) selection.setFocusRow(0);
    invalidate(false);
}

// The mouse

bool TableView::onLButtonDown(int keys, const Point& point) {
    requestFocus();
    if (!isRealized() || !viewport.getContentRect().includes(point)) return false;
    clearFind();
    if (keys & MK_SHIFT && keys & MK_CONTROL)
        for (const ColumnRecord& column : columns.getAll())
            cout << column.name << "=" << column.width << endl;

    headerMouse.cancel(); // in case the release of an earlier press never came
    rowMouse.cancel();
    captureCursor();
    if (viewport.isInHeader(point))
        headerMouse.press(point);
    else
        rowMouse.press(keys, point);
    return true;
}

bool TableView::onMouseMove(int keys, const Point& point) {
    if (!(keys & MK_LBUTTON)) {
        if (isMovingRows() && releaseCursor()) rowMouse.cancel(); // the release never came
        return true;
    }
    headerMouse.drag(point);
    rowMouse.drag(point);
    return true;
}

bool TableView::onLButtonUp(int, const Point& point) {
    releaseCursor();
    headerMouse.release(point);
    rowMouse.release(point);
    return true;
}

void TableView::onCursorLost() {
    headerMouse.callOff();
    rowMouse.cancel();
    invalidate(false);
}

bool TableView::onLButtonDblClick(int, const Point& point) {
    if (!viewport.getContentRect().includes(point)) return false;
    if (viewport.isInHeader(point))
        headerMouse.doubleClick(point);
    else if (const unsigned key = keyAt(point, false); key != noID) {
        forgetPressed(this);
        tell(owner.activateListener, createRowEvent(key, &point));
    }
    return true;
}

bool TableView::onRButtonUp(int, const Point& point) {
    if (point.y < viewport.getHeaderBottom() || !owner.menuHooks || hasCapturedCursor()) return true;
    const unsigned key = keyAt(point, false);
    if (key != noID) {
        selection.setFocusRow(rows.indexOf(key));
        invalidate(false);
        if (!selection.has(key)) {
            selection.selectOnly(key);
            selectionChanged();
        }
    }
    if (isRealized()) showTableMenu(*this, key, point);
    return true;
}

bool TableView::onMouseWheel(int, const Point&, int delta) {
    catchUp();
    if (!viewport.turnWheel(delta)) return true;
    rowMouse.onScrolled();
    invalidate(false);
    return true;
}

ICursor* TableView::getCursor(const Point& point) {
    if (ICursor* dragging = rowMouse.getCursor()) return dragging;
    return getSystemCursor(headerMouse.isAtEdge(point) ? IDC_SIZEWE : IDC_ARROW);
}
