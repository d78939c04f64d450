/*
 * Relates positions in the text to places in the window, scrolls and paints. arrange measures the
 * font, places the scroll bar and lays out the text, and the other methods rely on these results.
 * Rows are counted from the first visible line, and x is shifted by the sideways scroll. The
 * caret, mouse hits and painted pieces all advance through Measures::after, which keeps them in
 * agreement.
 */
#include <algorithm>

#include "platform/drawing.h"
#include "platform/edit/edit.h"

void Edit::arrange() {
    const HDC context = GetDC(0);
    SelectObject(context, font);
    TEXTMETRICA metrics{};
    GetTextMetricsA(context, &metrics);
    GetCharWidth32A(context, 0, 255, measures.widths);
    ReleaseDC(0, context);
    lineHeight = std::max<int>(1, metrics.tmHeight);
    measures.tab = std::max<int>(1, 8 * metrics.tmAveCharWidth);

    RECT client{};
    GetClientRect(window, &client);
    // Must be set before textArea is called, which subtracts the bar's width. The empty rectangle
    // makes that width 0.
    bar.place = style() & WS_VSCROLL
                    ? RECT{client.right - EditScrollBar::width, 0, client.right, client.bottom}
                    : RECT{};
    const RECT area = textArea();
    layout.arrange(text(), measures, isMultiLine() ? std::max<int>(1, area.right - area.left) : 0);
    // Fewer lines or more rows may have put the first line out of range; scrollTo clamps it.
    scrollTo(first);
    placeCaret();
    InvalidateRect(window, nullptr, false);
}

RECT Edit::textArea() const {
    RECT client{};
    GetClientRect(window, &client);
    const int barWidth = bar.place.right - bar.place.left;
    return {2, 1, std::max<int>(3, client.right - 2 - barWidth), client.bottom};
}

int Edit::rows() const {
    const RECT area = textArea();
    // A partly visible row does not count: a height of 49 with lines of 16 gives 3. The minimum of
    // 1 keeps paging and scrolling to the caret working in a very low control.
    return std::max<int>(1, (area.bottom - area.top) / lineHeight);
}

int Edit::xOf(int line, int position) const {
    int x = 0;
    // Measured from the line's start and shifted only at the end, because tab stops count from the
    // start of the line and not from the visible edge.
    for (int at = layout.line(line).start; at < position; ++at)
        x = measures.after(x, text()[std::size_t(at)]);
    return x - scrolledX;
}

int Edit::positionAt(POINT point, bool& atLineEnd) const {
    const RECT area = textArea();
    const int below = point.y - area.top;
    // Division rounds towards zero, so a point 5 pixels above the area would give row 0. The -1
    // lets a drag reach the line above.
    const int row = below >= 0 ? below / lineHeight : -1;
    const int index = std::clamp(first + row, 0, layout.count() - 1);
    const auto& line = layout.line(index);
    int x = -scrolledX;
    for (int at = line.start; at < line.end; ++at) {
        const int next = measures.after(x + scrolledX, text()[std::size_t(at)]) - scrolledX;
        // The nearer edge wins: for a character from 10 to 18, x 13 gives the position before it
        // and 14 the one after.
        if (point.x - area.left < (x + next) / 2) return at;
        x = next;
    }
    // Set only when the point is behind the last character, so callers must start with false.
    atLineEnd = line.wrapped;
    return line.end;
}

void Edit::scrollTo(int line) {
    // The last full view starts at the count less the rows: 20 lines in 8 rows scroll to 12 at
    // most, and a text that fits stays at 0.
    line = std::clamp(line, 0, std::max(0, layout.count() - rows()));
    if (line == first) return;
    const RECT area = textArea();
    const RECT seen{0, area.top, area.right + 2, area.top + rows() * lineHeight};
    const int distance = (first - line) * lineHeight;
    // Has to change before placeCaret below, which computes the caret's row from it.
    first = line;
    ScrollWindowEx(window, 0, distance, &seen, &seen, 0, nullptr, SW_INVALIDATE);
    InvalidateRect(window, &bar.place, false);
    placeCaret();
}

void Edit::showCaret() {
    const int line = caretLine();
    if (line < first) scrollTo(line);
    if (line >= first + rows()) scrollTo(line - rows() + 1);
    if (!isMultiLine()) {
        const RECT area = textArea();
        const int width = area.right - area.left, x = xOf(line, caret);
        // Leaves a quarter of the width beyond the caret, so that typing does not scroll at each
        // character. With width 100, a caret at 120 scrolls by 45 and lands at 75; one at -10
        // scrolls by -35 and lands at 25, unless the text's start is reached first.
        const int step = x < 0 ? x - width / 4 : x >= width ? x - width + width / 4 : 0;
        if (step) InvalidateRect(window, nullptr, false);
        scrolledX = std::max(0, scrolledX + step);
    }
    placeCaret();
}

void Edit::placeCaret() {
    // The caret is shared by the thread's windows, so without the focus this would move another
    // window's caret.
    if (GetFocus() != window) return;
    const RECT area = textArea();
    const int row = caretLine() - first;
    const bool seen = row >= 0 && row < rows();
    // A caret out of view is parked above the window instead of being hidden, which leaves the
    // balance of ShowCaret and HideCaret alone.
    SetCaretPos(seen ? area.left + xOf(caretLine(), caret) : -1,
                seen ? area.top + row * lineHeight : -lineHeight);
}

void Edit::invalidateLines(int from, int to) {
    const RECT area = textArea();
    const RECT changed{0, area.top + (from - first) * lineHeight, area.right + 2,
                       area.top + (to + 1 - first) * lineHeight};
    InvalidateRect(window, &changed, false);
}

void Edit::paint() {
    PAINTSTRUCT paint;
    const HDC context = BeginPaint(window, &paint);
    if (!context) return;
    const bool isField = IsWindowEnabled(window) && !readOnly;
    const UINT question = isField ? WM_CTLCOLOREDIT : WM_CTLCOLORSTATIC;
    // The parent may set colors in the context and return a brush, so it is asked before anything
    // is drawn. A result of 0 selects the system's window color.
    const auto brush = SendMessageA(GetParent(window), question, context, static_cast<LPARAM>(window));
    FillRect(context, &paint.rcPaint, brush ? static_cast<HBRUSH>(brush) : COLOR_WINDOW + 1);

    if (style() & WS_VSCROLL) {
        bar.first = first;
        bar.page = rows();
        bar.total = layout.count();
        bar.paint(context);
    }
    SelectObject(context, font);
    const RECT area = textArea();
    // Comes after the background and the bar, which reach beyond the text area.
    IntersectClipRect(context, area.left, area.top, area.right + 1, area.top + rows() * lineHeight);
    const bool showSelection = GetFocus() == window;
    for (int line = first; line < std::min(layout.count(), first + rows()); ++line) {
        const int y = area.top + (line - first) * lineHeight;
        const RECT row{area.left, y, area.right, y + lineHeight};
        if (RectVisible(context, &row)) paintLine(context, line, y, showSelection);
    }
    EndPaint(window, &paint);
}

// Paints the line in pieces: each is a tab, or a run of characters that are all selected or all unselected.
void Edit::paintLine(HDC context, int index, int y, bool showSelection) const {
    const auto& line = layout.line(index);
    const std::string& all = text();
    auto isSelected = [&](int at) { return showSelection && at >= selectionStart() && at < selectionEnd(); };
    int x = 0;
    for (int at = line.start, next; at < line.end; at = next) {
        const int from = x;
        std::string piece;
        for (next = at; next < line.end && isSelected(next) == isSelected(at); ++next) {
            const char character = all[std::size_t(next)];
            const bool tab = character == '\t' && !measures.mask;
            // A tab forms a piece of its own: "ab", tab and "c" are three. Its piece has no
            // characters, but its width still gets the highlight.
            if (tab && next > at) break;
            x = measures.after(x, character);
            if (!tab)
                piece += measures.mask ? measures.mask : character;
            else {
                // The break skips the loop's own increment; without this step the outer loop would
                // stay at the tab forever.
                ++next;
                break;
            }
        }
        const int left = textArea().left - scrolledX + from;
        if (!isSelected(at)) {
            TextOutA(context, left, y, piece.data(), static_cast<int>(piece.size()));
            continue;
        }
        const RECT cell{left, y, textArea().left - scrolledX + x, y + lineHeight};
        FillRect(context, &cell, COLOR_HIGHLIGHT + 1);
        const COLORREF color = SetTextColor(context, GetSysColor(COLOR_HIGHLIGHTTEXT));
        const int mode = SetBkMode(context, TRANSPARENT);
        TextOutA(context, left, y, piece.data(), static_cast<int>(piece.size()));
        // Restored so that the next unselected piece is drawn with the parent's settings again.
        SetBkMode(context, mode);
        SetTextColor(context, color);
    }
}
