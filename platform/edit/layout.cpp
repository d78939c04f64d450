/*
 * Splits a text into the lines shown and finds the line of a position. arrange adds up widths
 * through Measures::after and closes a line at a break or where the width is exceeded. It leaves
 * at least one line, even for empty text.
 */
#include "platform/edit/layout.h"

#include <algorithm>

int EditLayout::Measures::after(int x, char character) const {
    if (mask) return x + widths[static_cast<unsigned char>(mask)];
    // A tab moves to the next stop beyond x: with stops 40 apart, 39 gives 40 and 40 gives 80.
    return character == '\t' ? (x / tab + 1) * tab : x + widths[static_cast<unsigned char>(character)];
}

// How long the line break at a position is; 0 when there is none.
static int breakAt(const std::string& text, std::size_t at) {
    if (text[at] == '\n') return 1;
    return text[at] == '\r' && at + 1 < text.size() && text[at + 1] == '\n' ? 2 : 0;
}

void EditLayout::arrange(const std::string& text, const Measures& measures, int width) {
    all.clear();
    std::size_t start = 0, afterBlank = 0;
    int x = 0;
    auto endLine = [&](std::size_t end, std::size_t next, bool wrapped) {
        all.push_back({static_cast<int>(start), static_cast<int>(end), wrapped});
        start = afterBlank = next;
        x = 0;
    };
    for (std::size_t at = 0; at < text.size();) {
        if (const int length = breakAt(text, at)) {
            endLine(at, at + static_cast<std::size_t>(length), false);
            at = start;
            continue;
        }
        const bool blank = text[at] == ' ' || text[at] == '\t';
        x = measures.after(x, text[at]);
        // Blanks may hang over the edge. A line takes at least one character, or a narrow width
        // would loop forever.
        if (width && x > width && !blank && at > start) {
            // With width 50 and characters of 10, "aaa bbbb" overflows at 5 and wraps at 4; the
            // bytes from 4 are measured again.
            const std::size_t next = afterBlank > start ? afterBlank : at;
            endLine(next, next, true);
            at = start;
            continue;
        }
        ++at;
        if (blank) afterBlank = at;
    }
    endLine(text.size(), text.size(), false);
}

int EditLayout::lineOf(int position) const {
    auto after = std::upper_bound(all.begin(), all.end(), position,
                                  [](int wanted, const Line& line) { return wanted < line.start; });
    return static_cast<int>(after - all.begin()) - 1;
}
