/*
 * Supplies the default font of a column and the drawing and tooltip helpers that columns share.
 * The text is measured in whatever font the context has at the time, so the caller must select the
 * font first.
 */
#include "ui/columns/icolumn.h"

#include <algorithm>

#include "base/characters.h"
#include "wtk/widget/tooltip.h"
#include "wtk/window/idc.h"

static constexpr int matchBrightness = 75;

IFont* IColumn::getFont(void*) { return getDefaultGUIFont(); }

// Darkens the background of the first match of `find`, for a text that begins at the area's left edge.
static void markMatch(IDC& dc, const string& text, const Rect& area, Color background, const string& find) {
    // Only the shown character is lowered, so a `find` with capitals would match nothing there.
    const char* match = std::search(text.begin(), text.end(), find.begin(), find.end(),
                                    [](char shown, char wanted) { return toLowerCase(shown) == wanted; });
    if (match == text.end()) return;
    const int left = area.left + dc.getTextExtent({text.begin(), match}).x;
    const Point size = dc.getTextExtent(find);
    // The mark ends at the cell's right edge even if the match runs on beyond it.
    dc.fillRect({left, area.top + 1, std::min<int>(left + size.x, area.right), area.top + size.y},
                createSolidBrush(background.brightness(matchBrightness)));
}

int drawCellText(IDC& dc, const string& text, const Rect& cell, Color background, const string& find,
                 bool leftAligned) {
    if (text.empty()) return 0;
    // A text of 70 in a cell of 100 moves right by 30. One of 130 gives 0 and is drawn from the
    // left like left-aligned text, so that its beginning stays visible.
    const int shift = leftAligned ? 0 : std::max<int>(0, cell.width() - dc.getTextExtent(text).x);
    const Rect area = Rect(cell).narrow({shift, 0, 0, 0});
    if (!find.empty()) markMatch(dc, text, area, background, find);
    if (!shift) return dc.drawTextMeasured(area.corner(), text, area.width(), true);
    dc.textOut(area.corner(), text);
    return cell.width();
}

IWindow* createTooltipIfCut(IDC& dc, const string& text, const Rect& cell) {
    return dc.getTextExtent(text).x > cell.width() ? createTooltip(text) : nullptr;
}
