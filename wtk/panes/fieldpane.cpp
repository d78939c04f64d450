#include "wtk/panes/fieldpane.h"

#include "wtk/window/panes.h"

using namespace panes;

static constexpr int gap = 6;      // between rows, and between the labels and the fields
static constexpr int extraGap = 3; // between a field and its extra window

FieldPane* createFieldPane() { return new FieldPane; }

void* FieldPane::cast(unsigned id) {
    if (id == castId) return this;
    if (id == IFieldTable::castId) return static_cast<IFieldTable*>(this);
    return IWindow::cast(id);
}

// Rows

unsigned FieldPane::findRow(IWindow* window) {
    unsigned i = 0;
    while (i < rows.size() && !(window && (rows[i].field.get() == window || rows[i].extra.get() == window)))
        ++i;
    return i;
}

// The Tab order follows the rows, so the new windows are moved before the windows of the next row.
void FieldPane::insertRow(unsigned index, IWindow* label, IWindow* field, IWindow* extra) {
    if (!label && !field && !extra) return;
    for (IWindow* window : {label, field, extra})
        if (window) add(window);
    if (index < rows.size()) {
        IWindow* following = rows[index].field ? rows[index].field : rows[index].extra;
        for (IWindow* window : {field, extra})
            if (window && following) window->setZOrder(following->getZOrder());
    }
    rows.insert(rows.begin() + index, 1, Row{label, field, extra});
}

void FieldPane::insertWideRow(unsigned index, IWindow* window) {
    if (!window) return;
    rows.insert(rows.begin() + index, 1, Row{nullptr, nullptr, window});
    add(window);
}

void FieldPane::addRowAfter(IWindow* label, IWindow* field, IWindow* extra, IWindow* reference) {
    insertRow(std::min(findRow(reference) + 1, rows.size()), label, field, extra);
}

void FieldPane::addWideRowAfter(IWindow* window, IWindow* reference) {
    insertWideRow(std::min(findRow(reference) + 1, rows.size()), window);
}

void FieldPane::addRowBefore(IWindow* label, IWindow* field, IWindow* extra, IWindow* reference) {
    insertRow(findRow(reference), label, field, extra);
}

void FieldPane::addWideRowBefore(IWindow* window, IWindow* reference) {
    insertWideRow(findRow(reference), window);
}

void FieldPane::setLabel(IWindow* field, IWindow* label) {
    for (Row& row : rows) {
        if (row.field.get() != field) continue;
        row.label = label;
        return;
    }
}

void FieldPane::remove(IWindow* window) {
    if (!getChild(nullptr)) {
        rows.clear();
        return;
    }
    const Reference<IWindow> kept = window;
    IWindow::remove(window);
    for (Row& row : rows) {
        for (Reference<IWindow>* part : {&row.label, &row.field, &row.extra}) {
            if (part->get() != window) continue;
            *part = nullptr;
            if (!row.label && !row.field && !row.extra) rows.erase(&row);
            return;
        }
    }
}

// The column of labels

unsigned FieldPane::minimumColumnWidth() {
    unsigned width = 0;
    for (const Row& row : rows) {
        if (row.label) width = std::max(width, unsigned(natural(row.label).x));
        if (!row.isWide() || !row.extra->isVisible()) continue;
        if (auto* table = castTo<IFieldTable>(row.extra))
            width = std::max(width, table->minimumColumnWidth());
    }
    return width + margins.left;
}

int FieldPane::alignLabels() {
    const unsigned width = std::max(minimumColumnWidth() - margins.left, columnWidth);
    for (const Row& row : rows)
        if (auto* table = castTo<IFieldTable>(row.isWide() ? row.extra : nullptr))
            table->setColumnWidth(width);
    return int(width);
}

// Layout

// The window that decides whether the row is seen.
IWindow* FieldPane::Row::main() const { return isWide() ? extra : field; }

FieldPane::Sizes FieldPane::measure(const Row& row) {
    Sizes sizes{natural(row.label), {}};
    if (row.extra) sizes.extra = row.extra->computeSize(extraWidth, 0);
    return sizes;
}

void FieldPane::layout() {
    if (!isVisible()) return;
    const Reference<IBoundsContext> batch = createBoundsContext();
    const int labels = alignLabels();
    Rect area = getClientAreaBounds();
    area.narrow(margins);
    for (const Row& row : rows) {
        const IWindow* main = row.main();
        if (main && !main->isVisible()) {
            for (IWindow* window : {row.label.get(), row.field.get(), row.extra.get()})
                if (window) window->setBounds(batch, {}, 0);
            continue;
        }
        const int height = row.isWide() ? placeWide(row.extra, area, &row == &rows.back(), batch)
                                        : placeRow(row, area, labels, batch);
        area.top += height + gap;
    }
}

// The last row may take all the height that is left.
int FieldPane::placeWide(IWindow* window, const Rect& area, bool isLast, IBoundsContext* batch) {
    const Point size = smaller(window->computeSize(largest, isLast ? largest : 0), area.size());
    window->setBounds(batch, {area.corner(), size}, 0);
    return size.y;
}

int FieldPane::placeRow(const Row& row, const Rect& area, int labels, IBoundsContext* batch) {
    const Sizes sizes = measure(row);
    const int fieldHeight = natural(row.field).y;
    const int height = std::max(int(std::max(sizes.label.y, sizes.extra.y)), fieldHeight);
    const auto place = [&](IWindow* window, int x, int ownHeight, const Point& size) {
        window->setBounds(batch, {{x, area.top + (height - ownHeight) / 2}, size}, 0);
    };
    if (row.label) place(row.label, area.left + labels - sizes.label.x, sizes.label.y, sizes.label);
    if (!row.field) return height;

    const int left = area.left + labels + (labels ? gap : 0);
    const int offer = area.right - left - (row.extra ? sizes.extra.x + gap : 0);
    const Point size = row.field->computeSize(offer, fieldHeight);
    place(row.field, left, fieldHeight, size);
    if (row.extra) place(row.extra, left + size.x + extraGap, sizes.extra.y, sizes.extra);
    return height;
}

Point FieldPane::computeSize(int width, int height) {
    const int labels = alignLabels();
    extraWidth = 0;
    for (const Row& row : rows)
        if (row.field) extraWidth = std::max(extraWidth, natural(row.extra).x);

    const Point border(margins.left + margins.right, margins.top + margins.bottom);
    const int column = labels ? labels + gap : 0;
    Point size(0, -gap);
    for (const Row& row : rows) {
        const IWindow* main = row.main();
        if (main && !main->isVisible()) continue;
        Point taken;
        if (row.isWide()) {
            taken = row.extra->computeSize(inside(width, border.x), 0);
        } else if (row.field) {
            const Sizes sizes = measure(row);
            const int extra = row.extra ? sizes.extra.x + extraGap : 0;
            const Point field = row.field->computeSize(inside(inside(width, column + border.x), extra), 0);
            taken = {column + extra + field.x, std::max({sizes.label.y, sizes.extra.y, field.y})};
        } else {
            taken = {column, natural(row.label).y};
        }
        size = {std::max(size.x, taken.x), size.y + taken.y + gap};
    }
    size = larger(size, {column + (labels ? leastFieldWidth : 0), 0}) + border;
    return fill ? larger(size, {width, height}) : size;
}
