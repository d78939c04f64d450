/*
 * Keeps one table of system colours for the whole process, which GetSysColor reads and
 * changeSysColor overwrites. Both test the index first, so an index outside 0 to 24 reads as black
 * and a write to it is ignored.
 */
#include <algorithm>
#include <array>

#include "platform/canvas.h"

// Red takes the lowest byte, so rgb(10, 36, 106) gives 0x6A240A. Each part must lie within 0 to
// 255, or it spills into its neighbour.
constexpr COLORREF rgb(int red, int green, int blue) {
    return static_cast<COLORREF>(red | green << 8 | blue << 16);
}

// The system colours: a scheme in warm grey. Every colour that is not set here is black.
static std::array<COLORREF, 25>& scheme() {
    static std::array<COLORREF, 25> colors = [] {
        std::array<COLORREF, 25> warm{};
        for (int index : {COLOR_WINDOW, COLOR_HIGHLIGHTTEXT, COLOR_BTNHIGHLIGHT})
            warm[index] = rgb(255, 255, 255);
        for (int index : {COLOR_BTNFACE, COLOR_3DLIGHT}) warm[index] = rgb(212, 208, 200);
        for (int index : {COLOR_BTNSHADOW, COLOR_GRAYTEXT}) warm[index] = rgb(128, 128, 128);
        warm[COLOR_3DDKSHADOW] = rgb(64, 64, 64);
        warm[COLOR_HIGHLIGHT] = rgb(10, 36, 106);
        warm[COLOR_INFOBK] = rgb(255, 255, 225);
        return warm;
    }();
    return colors;
}

static bool isColor(int index) { return index >= 0 && index < int(scheme().size()); }

COLORREF GetSysColor(int index) { return isColor(index) ? scheme()[index] : 0; }

void changeSysColor(int index, COLORREF color) {
    if (isColor(index)) scheme()[index] = color;
}
