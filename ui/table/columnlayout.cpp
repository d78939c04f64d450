/*
 * Keeps a table's columns in one vector, the built-in ones at fixed indexes in front and the
 * comment column at the end, and works out positions and sort order from it. Positions are sums of
 * getRoom, so a column that isn't in the header counts as width 0. Sort keys hold indexes into the
 * same vector, so an insertion must also correct them.
 */
#include "ui/table/columnlayout.h"

#include "ui/table/builtincolumns.h"
#include "ui/table/metrics.h"
#include "ui/table/textfilter.h"
#include "wtk/widget/widgets.h"

static int measure(const string& text) { return widgets::measureText(nullptr, text).x; }

static ColumnRecord builtIn(const char* name, IColumn* renderer, int width, bool visible) {
    ColumnRecord column;
    column.name = name;
    column.renderer = renderer;
    column.defaultWidth = column.width = width;
    column.defaultVisible = true;
    column.visible = visible;
    return column;
}

// The order must match BuiltInColumn. The name and value columns have no renderer, so they can't
// become sort keys.
ColumnLayout::ColumnLayout(const RowSources& sources)
    : columns{builtIn("#", createRowNumberColumn(sources), 24, false),
              builtIn("", createFlagsColumn(sources), 4 * measure("X"), true),
              builtIn("_name", nullptr, 0, false), builtIn("_value", nullptr, 120, false)} {
    columns.push_back(builtIn("Comment", createCommentColumn(sources, inlineComments), 100, false));
    columns.back().filter = createTextFilter(columns.back().renderer);
}

int ColumnLayout::findDeclared(const string& name) const {
    for (int index = firstDeclaredColumn; isDeclared(index); ++index)
        if (columns[index].name == name) return index;
    return noColumn;
}

void ColumnLayout::add(const ColumnRecord& column) {
    const int index = getCommentColumn();
    columns.insert(columns.begin() + index, 1, column);
    // The insertion moves only the comment column, from 4 to 5 for the first declared one, and a
    // key on it must follow.
    for (SortKey& key : sortKeys)
        if (key.column == index) ++key.column;
    if (sortKeys.empty()) sortBy(index);
}

void ColumnLayout::releaseRenderers() {
    for (ColumnRecord& column : columns) {
        column.renderer = nullptr;
        column.filter = nullptr;
        column.changeSource = nullptr;
    }
}

// Modes

void ColumnLayout::setDetailMode(bool on) {
    detailMode = columns[nameColumn].visible = columns[valueColumn].visible = on;
    if (on && columns[nameColumn].width == 0) fitNameColumn();
}

void ColumnLayout::fitNameColumn() {
    int widest = 0;
    for (int index = firstDeclaredColumn; index < size(); ++index)
        if (isDeclared(index) || inlineComments)
            widest = std::max(widest, measure(columns[index].name + ':') +
                                          (index == firstDeclaredColumn ? rowIconSize : 0));
    columns[nameColumn].defaultWidth = columns[nameColumn].width = widest + pairNameGap;
}

bool ColumnLayout::fitPairs(int viewWidth) {
    const int pairWidth = getRoom(nameColumn) + getRoom(valueColumn);
    // The scroll range already holds one pair. With a view of 700, a range of 240 and pairs of
    // 200, 460 are spare, so 1 + 2 pairs fit. If the columns don't fit, nothing is spare and the
    // result is 1.
    const int spare = viewWidth - getScrollRange(viewWidth);
    const int pairs = pairWidth > 0 && spare > 0 ? 1 + spare / pairWidth : 1;
    return std::exchange(pairsPerLine, pairs) != pairs;
}

void ColumnLayout::setInlineComments(bool on) { inlineComments = columns.back().visible = on; }

// Places

int ColumnLayout::getLeft(int index) const {
    int left = 0;
    while (index-- > 0) left += getRoom(index);
    return left;
}

int ColumnLayout::findAt(int x) const {
    // A hidden column takes nothing from x and so is never found. A negative x ends the loop at
    // once.
    for (int index = 0; index < size() && x >= 0; ++index) {
        x -= getRoom(index);
        if (x < 0) return index;
    }
    return noColumn;
}

int ColumnLayout::findEdgeAt(int x) const {
    constexpr int reachLeft = 3, reachRight = 2;
    for (int index = 0, edge = 0; index < size(); ++index) {
        edge += getRoom(index);
        if (isInHeader(index) && x >= edge - reachLeft && x <= edge + reachRight) return index;
    }
    return noColumn;
}

int ColumnLayout::getScrollRange(int viewWidth) const {
    int trailing = 0;
    for (int index = size(); index-- > 0;) {
        trailing += getRoom(index);
        // The columns after this one fit together. Three of 100 in a view of 250 give 100 + 250 =
        // 350, so the greatest scroll offset is 100, where the second column begins.
        if (trailing > viewWidth) return getLeft(index + 1) + viewWidth;
    }
    return trailing;
}

// Sorting

const SortKey* ColumnLayout::findMarkedKey(int index) const {
    for (unsigned rank = 0; rank < std::min(sortKeys.size(), 2u); ++rank)
        if (sortKeys[rank].column == index) return &sortKeys[rank];
    return nullptr;
}

void ColumnLayout::setSortKeys(const vector<SortKey>& keys) {
    sortKeys.clear();
    for (const SortKey& key : keys)
        if (key.column >= 0 && key.column < size() && columns[key.column].renderer &&
            std::ranges::find(sortKeys, key.column, &SortKey::column) == sortKeys.end())
            sortKeys.push_back(key);
    // sortBy skips a column without a renderer, and the first key it makes ends the loop.
    for (int index = firstDeclaredColumn; sortKeys.empty() && isDeclared(index); ++index) sortBy(index);
}

void ColumnLayout::sortBy(int index) {
    if (!columns[index].renderer) return;
    SortKey* old = std::ranges::find(sortKeys, index, &SortKey::column);
    if (old != sortKeys.end()) {
        if (old == sortKeys.begin()) {
            old->ascending = !old->ascending;
            return;
        }
        // Removing the old key keeps the column in the list only once. Keys on 5 and 4 become 4
        // and 5, with 4 ascending whatever it was before.
        sortKeys.erase(old);
    }
    sortKeys.insert(sortKeys.begin(), 1, {index, true});
}
