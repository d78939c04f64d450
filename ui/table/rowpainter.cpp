/*
 * Paints a row from top to bottom: the band if it has one, the background, then text lines and
 * cells in an order that depends on detail mode. `paint` stores the background and the source's
 * look first, and the other methods read them, so it has to run before any of them. Nothing is
 * measured here: the rows were stacked by heights from `RowOrder::measure`, so the lines painted
 * must be counted by the same rules as there. A change to one side makes rows overlap or leaves
 * gaps.
 */
#include "ui/table/rowpainter.h"

// Created at the first use. The reference lives on the heap and is never deleted, so the font
// isn't released while static objects are destroyed at exit.
static IFont* getCategoryFont() {
    static const auto& font = *new Reference<IFont>(createFont(12, true, false, false, 0));
    return font;
}

// `top` is the top of the band, if there is one. The band goes first because it leaves the text
// mode opaque and its own font and colours selected; the settings below replace what the row
// depends on.
void RowPainter::paint(const Row& row, int top, const Color& newBackground) {
    if (row.band) paintBand(row, top);
    top += row.band;
    const int bottom = top + row.height;

    background = newBackground;
    // Starts from the defaults, so that nothing of the previously painted row remains where the
    // source sets no value.
    look = {};
    sources.getPrimary()->describeRow(row.item, look);
    // Reaches to the end of the view rather than of the columns, so the space to the right of the
    // last column is filled too.
    dc.fillRect({span.left, top, span.viewRight, bottom}, createSolidBrush(background));
    dc.selectPen(gridPen);
    dc.setTextColor(look.color);
    dc.setBkMode(TRANSPARENT);

    // In detail mode the cells share the row's first line with the text, which begins at the name
    // column, and the pairs follow below the text. Otherwise the text lines take the full width
    // and the cells come below them.
    if (columns.isDetailMode()) {
        const int left = span.left + columns.getLeft(nameColumn) + cellLeftMargin;
        paintCells(row, top);
        paintPairs(row, left, paintTextLines(row, left, top));
        paintGrid(top, bottom, nameColumn);
    } else {
        constexpr int textIndent = 16;
        top = paintTextLines(row, span.left + textIndent, top);
        paintCells(row, top);
        paintGrid(top, bottom, columns.size());
    }
}

// Draws a double horizontal line, with the category's title on top of it.
void RowPainter::paintBand(const Row& row, int top) {
    constexpr int titleIndent = 16, ruleHeight = 8;
    const int bottom = top + row.band;
    const Color shadow = SysColor(COLOR_BTNSHADOW), window = SysColor(COLOR_WINDOW);
    dc.fillRect({span.left, top, span.viewRight, bottom}, createSolidBrush(window));
    // With a bottom of 100 the two lines are at 92 and 93, the darker or lighter variant first and
    // the plain shadow colour below it.
    int y = bottom - ruleHeight;
    for (const Color& color : {shadow.brightness(70), shadow}) {
        dc.selectPen(createPen(color));
        dc.drawLine(span.left + 2, y, span.right - 4, y);
        ++y;
    }

    // The pointer isn't checked: `RowOrder::stack` gives a band only while there is a category
    // column. The rows must therefore be settled before they are painted.
    const ColumnRecord& column = *rows.getCategoryColumn();
    IObject* object = sources.getCell(column, row);
    if (const string title = object ? column.renderer->getCategoryName(object) : string(); !title.empty()) {
        dc.selectFont(getCategoryFont());
        dc.setTextColor(Color(0, 0, 0));
        dc.setBkColor(window);
        // The title's opaque background interrupts the double line, and the spaces around the
        // title widen that gap.
        dc.setBkMode(OPAQUE);
        dc.drawText(span.left + titleIndent, bottom - lineHeight, " " + title + " ",
                    span.right - span.left - 2 * titleIndent, true);
    }
    dc.selectPen(gridPen);
    dc.drawLine(span.left, bottom - 1, span.right, bottom - 1);
}

// The comment and the notes. Answers the top of the line after them.
int RowPainter::paintTextLines(const Row& row, int left, int top) {
    // Moves `top` on by a line at each call, which is how the method knows what to return. The
    // separator is drawn with the pen that `paint` selected.
    const auto paintLine = [&](const string& text, const string& highlighted) {
        dc.selectFont(getDefaultGUIFont());
        drawCellText(dc, text, {left, top, span.viewRight - 2, top + lineHeight}, background, highlighted,
                     true);
        top += lineHeight;
        if (!columns.isDetailMode()) dc.drawLine(span.left, top - 1, span.viewRight, top - 1);
    };
    IRowSource* source = sources.getPrimary();
    if (!columns.isInlineComments())
        if (const string comment = source->getComment(row.item); !comment.empty())
            paintLine(";;; " + comment, find);

    vector<string> notes;
    source->getAbout(row.item, &notes);
    if (notes.empty()) return top;
    dc.setTextColor(Color(255, 0, 0));
    for (const string& note : notes) paintLine("--- " + note, {});
    // The cells or pairs that follow expect the row's own text colour.
    dc.setTextColor(look.color);
    return top;
}

// Paints the cells of the columns that are in the header.
void RowPainter::paintCells(const Row& row, int top) {
    RowCells cells(sources, row);
    // `span.left` is negative when the table is scrolled sideways. With -150 and columns of 100
    // and 80, the first ends at -50 and is skipped, and the second ends at 30 and is painted.
    for (int index = 0, x = span.left; index < columns.size() && x < span.viewRight; ++index) {
        const int width = columns.getRoom(index);
        Rect cell = getCellRect(x, top, width);
        x += width;
        // By now `x` is the column's right edge, so this skips columns that end before the view
        // begins.
        if (width == 0 || x <= 0) continue;
        if (index == firstDeclaredColumn) {
            const int indent = row.depth * treeIndent;
            cell.left += indent;
            // Without room for the whole icon it is left out, and the text keeps the space. If the
            // indent alone exceeds the column, the rectangle has no width and `paintCell` draws
            // nothing.
            if (look.icon && width - indent >= rowIconSize) {
                paintIcon(cell.left, top);
                cell.left += rowIconSize;
            }
        }
        paintCell(columns[index], cells.get(columns[index]), cell, false);
    }
}

// Paints name and value of every column that has a value, even of hidden columns. The icon takes its room
// from the first name.
void RowPainter::paintPairs(const Row& row, int left, int top) {
    constexpr int valueGap = 8, nameBrightness = 130;
    const int nameWidth = columns[nameColumn].width, valueWidth = columns[valueColumn].width;
    const bool hasIcon = look.icon && nameWidth > rowIconSize;
    if (hasIcon) paintIcon(left, top);

    RowCells cells(sources, row);
    int pair = 0;
    for (int index = firstDeclaredColumn; index < columns.size(); ++index) {
        const ColumnRecord& column = columns[index];
        IObject* object = cells.get(column);
        // The same test as in `RowOrder::measure`, which reserves lines for exactly these pairs.
        if (!object || !column.renderer->hasValue(object)) continue;
        const int x = left + pair % columns.getPairsPerLine() * (nameWidth + valueWidth);
        const int y = top + pair / columns.getPairsPerLine() * lineHeight;
        const int indent = hasIcon && pair == 0 ? rowIconSize : 0;
        ++pair;

        dc.selectFont(getDefaultGUIFont());
        dc.setTextColor(look.color.brightness(nameBrightness));
        // The lower bound keeps the width positive when the name column is very narrow.
        dc.drawText(x + indent, y, column.name + ':', std::max(1, nameWidth - indent - pairNameGap), true);
        dc.setTextColor(look.color);
        paintCell(column, object, {{x + nameWidth, y}, {valueWidth - valueGap, lineHeight - 1}}, true);
    }
}

void RowPainter::paintCell(const ColumnRecord& column, IObject* object, const Rect& cell, bool leftAligned) {
    // `RowCells` also answers null for a column without a renderer, so this check must come before
    // the renderer is used.
    if (!object || cell.width() <= 0) return;
    dc.selectFont(getDefaultGUIFont());
    column.renderer->paint(dc, object, cell, background, find, leftAligned);
}

// The icon starts a pixel inside the cell's margin, so that an icon that fills its square doesn't touch the
// text.
void RowPainter::paintIcon(int left, int top) {
    const int x = left - 1;
    if (look.enabled)
        dc.drawIcon(x, top - 2, look.icon, rowIconSize);
    else
        dc.drawDisabledIcon(x, top - 2, look.icon, rowIconSize);
}

// Draws the right edges of the first `columnCount` columns, and the row's bottom line.
void RowPainter::paintGrid(int top, int bottom, int columnCount) {
    dc.selectPen(gridPen);
    // Starting one pixel to the left makes `x` the last pixel of a column: with a left end of 0
    // and a width of 100 the line is at 99, and the next column starts at 100.
    for (int index = 0, x = span.left - 1; index < columnCount && x < span.viewRight; ++index) {
        x += columns.getRoom(index);
        if (columns.getRoom(index)) dc.drawLine(x, top, x, bottom - 1);
    }
    dc.drawLine(span.left, bottom - 1, span.viewRight, bottom - 1);
}
