#include "ui/table/roworder.h"

#include "ui/table/treeorder.h"

// Changes

void RowOrder::load() {
    for (auto& [key, row] : rows) {
        row.isGone = true;
        note(row);
    }
    count = 0;
    needsSort = true;
    IRowSource* source = sources.getPrimary();
    if (!source) return;
    const Reference<IObjectIterator> items = source->iterate();
    while (IObject* item = items->next()) {
        const unsigned key = source->getID(item);
        if (filter.passes(sources, item, key)) put(item, key);
    }
}

void RowOrder::update(unsigned key) {
    IObject* item = sources.find(0, key);
    if (!item) return;
    if (filter.passes(sources, item, key))
        put(item, key);
    else
        remove(key);
}

void RowOrder::put(IObject* item, unsigned key) {
    const auto [place, isNew] = rows.try_emplace(key);
    Row& row = place->second;
    if (isNew || row.isGone) ++count;
    if (row.item.get() != item) row.item = item;
    row.key = key;
    row.isGone = false;
    note(row);
}

void RowOrder::remove(unsigned key) {
    if (hierarchical) needsSort = true; // even an object without a row may be the parent of rows
    if (!has(key)) return;
    Row& row = rows[key];
    row.isGone = true;
    --count;
    note(row);
}

void RowOrder::note(Row& row) {
    if (!std::exchange(row.isChanged, true)) changed.push_back(&row);
}

void RowOrder::clear() {
    order.clear();
    changed.clear();
    rows.clear();
    count = 0;
}

bool RowOrder::has(unsigned key) const {
    const auto found = rows.find(key);
    return found != rows.end() && !found->second.isGone;
}

// Settling

void RowOrder::settle() {
    if (isSettled()) return;
    examine();
    if (needsSort || !changed.empty()) place();
    for (Row* row : changed) {
        row->isChanged = false;
        if (row->isGone) rows.erase(unsigned(row->key));
    }
    changed.clear();
    needsSort = needsMeasuring = false;
    stack();
}

// Works out the heights and categories that are out of date.
void RowOrder::examine() {
    const bool hasCategories = getCategoryColumn();
    for (Row* row : changed) {
        if (row->isGone) continue;
        row->height = measure(*row);
        if (hasCategories) row->category = getCategory(*row);
    }
    const bool regroups = needsSort && hasCategories;
    if (!needsMeasuring && !regroups) return;
    for (Row* row : order) {
        if (row->isChanged) continue;
        if (needsMeasuring) row->height = measure(*row);
        if (regroups) row->category = getCategory(*row);
    }
}

int RowOrder::measure(const Row& row) const {
    IRowSource* source = sources.getPrimary();
    vector<string> notes;
    source->getAbout(row.item, &notes);
    int lines = 1 + notes.size();
    if (!columns.isInlineComments() && !source->getComment(row.item).empty()) ++lines;

    if (columns.isDetailMode()) {
        RowCells cells(sources, row);
        int pairs = 0;
        for (int index = firstDeclaredColumn; index < columns.size(); ++index)
            if (IObject* cell = cells.get(columns[index])) pairs += columns[index].renderer->hasValue(cell);
        if (pairs) lines += (pairs - 1) / columns.getPairsPerLine();
    }
    return lines * lineHeight;
}

bool RowOrder::measureBetween(int top, int bottom) {
    bool wasWrong = false;
    int index = findAt(top);
    for (int y = index < size() ? order[index]->top : 0; index < size() && y < bottom; ++index) {
        Row& row = *order[index];
        const int height = measure(row);
        wasWrong |= std::exchange(row.height, height) != height;
        y += row.band + height;
    }
    if (wasWrong) stack();
    return wasWrong;
}

const ColumnRecord* RowOrder::getCategoryColumn() const {
    const vector<SortKey>& keys = columns.getSortKeys();
    return showCategories && !keys.empty() ? &columns[keys[0].column] : nullptr;
}

int RowOrder::getCategory(const Row& row) const {
    const ColumnRecord& column = *getCategoryColumn();
    IObject* cell = sources.getCell(column, row);
    return cell ? column.renderer->getCategory(cell) : IColumn::noCategory;
}

void RowOrder::place() {
    const bool isSorted = !strict && !columns.getSortKeys().empty();
    if (isSorted && !hierarchical && !needsSort && mergeChanged()) return;

    dropGoneAndAppendNew();
    if (empty()) return;
    if (!isSorted) {
        if (needsSort || !isInSourceOrder()) sortAsSource();
    } else if (hierarchical) {
        sortAsTree(order, *sources.getPrimary(), sorter);
    } else if (!std::ranges::is_sorted(order, sorter)) {
        sorter.sort(order);
    }
}

void RowOrder::dropGoneAndAppendNew() {
    order.erase(std::remove_if(order.begin(), order.end(), [](Row* row) { return row->isGone; }),
                order.end());
    for (Row* row : changed)
        if (row->index == noRow && !row->isGone) order.push_back(row);
    for (Row* row : order) row->depth = 0;
}

// Only changed rows can have moved, so the order is right if each changed row is followed by the row that
// follows it in the source.
bool RowOrder::isInSourceOrder() {
    for (int index = 0; index < size(); ++index)
        if (order[index]->isChanged &&
            sources.getPrimary()->getNextID(order[index]->item) != keyAt(index + 1))
            return false;
    return true;
}

// Sorts by the position numbers of an ordered source (getLevel), since a view of such a source doesn't
// iterate in that order. Rows without a number stand in the order in which the source iterates.
void RowOrder::sortAsSource() {
    IRowSource* source = sources.getPrimary();
    for (Row* row : order) row->index = size();
    const Reference<IObjectIterator> items = source->iterate();
    int position = 0;
    while (IObject* item = items->next())
        if (const unsigned key = source->getID(item); has(key)) rows[key].index = position++;

    struct Place {
        unsigned level;
        Row* row;
    };
    vector<Place> places;
    places.reserve(size());
    for (Row* row : order) places.push_back({unsigned(source->getLevel(row->item)), row});
    std::ranges::sort(places, {},
                      [](const Place& place) { return std::pair(place.level, place.row->index); });
    std::ranges::transform(places, order.begin(), &Place::row);
}

// Takes the changed rows out and puts each back at the place that a search finds. Answers false, and changes
// nothing, when a full sort is quicker or is needed.
//
// A full sort is needed if objects changed before their events arrived: an earlier search may then have
// placed a row beside a neighbour that was itself out of order. The mistake shows once that neighbour's event
// arrives and it is taken out. So rows that become neighbours are compared.
bool RowOrder::mergeChanged() {
    if (changed.size() > order.size() / 2) return false;

    vector<Row*> staying;
    staying.reserve(size());
    bool isAfterGap = false;
    for (Row* row : order) {
        if (!row->isChanged) {
            if (isAfterGap && !staying.empty() && sorter(row, staying.back())) return false;
            staying.push_back(row);
        }
        isAfterGap = row->isChanged;
    }

    vector<Row*> moving;
    for (Row* row : changed)
        if (!row->isGone) moving.push_back(row);
    sorter.sort(moving);

    order.resize(staying.size() + moving.size());
    Row **out = order.begin(), **next = staying.begin();
    const long stride = 1 + staying.size() / (moving.size() + 1); // the average distance between insertions
    for (Row* row : moving) {
        Row** from = next;
        while (staying.end() - from >= stride && sorter(from[stride - 1], row)) from += stride;
        Row** place = std::lower_bound(from, from + std::min(stride - 1, staying.end() - from), row, sorter);
        out = std::copy(next, place, out);
        *out++ = row;
        next = place;
    }
    std::copy(next, staying.end(), out);
    return true;
}

// Sets each row's index, top and band. The first row's category is compared with the last row's, so that a
// table whose rows are all of one category has no band at all.
void RowOrder::stack() {
    const bool hasCategories = getCategoryColumn();
    int top = 0, category = empty() ? 0 : order.back()->category;
    for (int index = 0; index < size(); ++index) {
        Row& row = *order[index];
        row.index = index;
        row.top = top;
        row.band = !hasCategories || row.category == category ? 0 : index == 0 ? firstBandHeight : bandHeight;
        category = row.category;
        top = row.bottom();
    }
}

// As last settled

int RowOrder::indexOf(unsigned key) const {
    const auto found = rows.find(key);
    return found == rows.end() ? noRow : found->second.index;
}

int RowOrder::findAt(int offset) const {
    return std::ranges::partition_point(order, [=](const Row* row) { return row->bottom() <= offset; }) -
           order.begin();
}
