/*
 * Draws a cell's text in a font fitted to the cell's width, and offers the whole text as a tooltip
 * if it is too wide in the column's own font.
 */
#include "ui/columns/textcolumn.h"

#include "wtk/window/fittingfont.h"
#include "wtk/window/idc.h"

int TextColumn::paint(IDC& dc, void* row, const Rect& cell, Color background, const string& find,
                      bool leftAligned) {
    const string text = getText(row);
    selectFontToFit(dc, getFont(row), text, cell.width());
    return drawCellText(dc, text, cell, background, find, alwaysLeftAligned || leftAligned);
}

IWindow* TextColumn::createCellTooltip(IBase*, IDC& dc, void* row, const Point&, const Rect& cell) {
    // The width is measured in the context's font, so this must come before the check.
    dc.selectFont(getFont(row));
    return createTooltipIfCut(dc, getText(row), cell);
}

int TextColumn::find(void* row, const string& needle) { return int(getText(row).find(needle)); }
