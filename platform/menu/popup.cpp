/*
 * Shows one menu as a popup window that draws itself. open copies the items, measures them,
 * chooses a place and gives the MenuPopup to its window, where handle finds it again through of
 * when a paint message comes. view and areaOf turn the scroll offset into positions; painting, hit
 * tests and scrolling share them, so what is drawn and what the mouse meets agree. Selecting and
 * scrolling just mark areas for repainting.
 */
#include "platform/menu/popup.h"

#include <algorithm>
#include <cstdlib>

#include "platform/drawing.h"

namespace {

constexpr int edge = 3;         // the border: two lines and a gap
constexpr int markWidth = 20;   // before the text, for the check mark
constexpr int arrowWidth = 18;  // after the text, for the arrow of a submenu
constexpr int shortcutGap = 14; // between text and shortcut
constexpr int lineHeight = 19, separatorHeight = 7, scrollMarkHeight = 13;

int heightOf(const MenuItem& item) { return item.separator ? separatorHeight : lineHeight; }

int widthOf(HDC context, const std::string& text) {
    SIZE size{};
    GetTextExtentPoint32A(context, text.data(), static_cast<int>(text.size()), &size);
    return size.cx;
}

// `color` is a COLOR_ index, not an RGB value. FillRect accepts such an index plus one in place of
// a brush; the one keeps index 0 from looking like a null handle.
void fill(HDC context, int x, int y, int width, int height, int color) {
    const RECT area{x, y, x + width, y + height};
    FillRect(context, &area, static_cast<HBRUSH>(color + 1));
}

void drawCheckMark(HDC context, int x, int y, int color) {
    // Each column is three pixels high. The offsets from y are 2, 3, 4, 3, 2, 1, 0: a short stroke
    // down to column 2, then a long one up to the right.
    for (int column = 0; column < 7; ++column)
        fill(context, x + column, y + 4 - std::abs(column - 2), 1, 3, color);
}

// A triangle that points to the right, or up or down.
void drawArrow(HDC context, int x, int y, int dx, int dy, int color) {
    // Four lines of 7, 5, 3 and 1 pixels make the triangle. Upwards, the longest is drawn at y + 3
    // and the tip at y.
    for (int step = 0; step < 4; ++step) {
        const int length = 7 - 2 * step;
        if (dx)
            fill(context, x + step, y + step, 1, length, color);
        else
            fill(context, x + step, dy > 0 ? y + step : y + 3 - step, length, 1, color);
    }
}

// Places a menu below the anchor, or a submenu to its right. When there is no room there, the menu goes to
// the anchor's other side, or overlaps the anchor.
RECT placeBeside(const RECT& anchor, bool atSide, int width, int height) {
    const RECT room = workAreaAt(anchor);
    // The cut height goes into the result, and so into the window; scrolls later notices that the
    // content is higher.
    height = std::min<int>(height, room.bottom - room.top);
    int x = atSide ? anchor.right - edge : anchor.left;
    if (x + width > room.right) x = atSide ? anchor.left + edge - width : room.right - width;
    // Raised by the border, so that the first item of a submenu is level with the item that opened
    // it.
    int y = atSide ? anchor.top - edge : anchor.bottom;
    // With a work area from 0 to 600, a menu 200 high at a point with y = 500 would end at 700, so
    // it goes above, to 300. If that had no room either, it would end at the lower edge, 600.
    if (y + height > room.bottom)
        y = !atSide && anchor.top - height >= room.top ? anchor.top - height : room.bottom - height;
    // Left and top win: a menu wider than the work area runs out at the right.
    x = std::max<int>(x, room.left);
    y = std::max<int>(y, room.top);
    return {x, y, x + width, y + height};
}

} // namespace

HWND MenuPopup::open(HMENU handle, HWND owner, const RECT& anchor, bool atSide) {
    static const WORD registered = [] {
        WNDCLASSA kind{};
        kind.lpfnWndProc = MenuPopup::handle;
        kind.lpszClassName = "menu popup";
        return RegisterClassA(&kind);
    }();
    const Menu* menu = findMenu(handle);
    if (!registered || !menu) return 0;
    auto made = std::make_unique<MenuPopup>();
    MenuPopup& popup = *made;
    popup.items = menu->items;
    popup.measure();

    const RECT place = placeBeside(anchor, atSide, popup.width, popup.contentHeight + 2 * edge);
    // Messages sent during creation find no control yet; handle leaves them to the default
    // procedure.
    popup.window =
        CreateWindowExA(WS_EX_TOPMOST | WS_EX_TOOLWINDOW, "menu popup", "", WS_POPUP, place.left, place.top,
                        popup.width, place.bottom - place.top, owner, 0, nullptr, nullptr);
    if (!popup.window) return 0;
    // From here the window owns the popup. The reference stays valid, because moving the pointer
    // doesn't move the object. This must come before the window is shown, or a paint would find no
    // popup.
    findWindow(popup.window)->control = std::move(made);
    // Shown without being activated, so the owner stays the active window.
    ShowWindow(popup.window, SW_SHOWNA);
    return popup.window;
}

MenuPopup* MenuPopup::of(HWND window) {
    const Window* found = window ? findWindow(window) : nullptr;
    return found ? static_cast<MenuPopup*>(found->control.get()) : nullptr;
}

// Runs once, before the window exists: it adds to members that start at 0, and uses the screen's
// context. The font must be the one that paint selects. For texts up to 80 wide and shortcuts up
// to 40, the width is 6 + 20 + 80 + (40 + 14) + 18 = 178.
void MenuPopup::measure() {
    const HDC context = GetDC(0);
    SelectObject(context, GetStockObject(DEFAULT_GUI_FONT));
    int textsWidth = 0;
    for (const MenuItem& item : items) {
        textsWidth = std::max(textsWidth, widthOf(context, item.text));
        if (!item.shortcut.empty())
            shortcutsWidth = std::max(shortcutsWidth, widthOf(context, item.shortcut) + shortcutGap);
        contentHeight += heightOf(item);
    }
    ReleaseDC(0, context);
    width = 2 * edge + markWidth + textsWidth + shortcutsWidth + arrowWidth;
}

bool MenuPopup::scrolls() const {
    RECT client;
    return GetClientRect(window, &client) && client.bottom < contentHeight + 2 * edge;
}

RECT MenuPopup::view() const {
    RECT client{};
    GetClientRect(window, &client);
    // Both ends give up room for a scroll mark, even when one end is reached, so the view's height
    // doesn't depend on the offset. A client area 600 high that scrolls shows items from 16 to
    // 584.
    const int margin = edge + (scrolls() ? scrollMarkHeight : 0);
    return {edge, margin, client.right - edge, client.bottom - margin};
}

// The item must be a valid index, not `none`. The area may lie partly or wholly outside the view.
// With no scrolling, an item after one line and one separator spans 3 + 19 + 7 = 29 to 48.
RECT MenuPopup::areaOf(int item) const {
    RECT area = view();
    area.top -= offset;
    for (int i = 0; i < item; ++i) area.top += heightOf(items[static_cast<std::size_t>(i)]);
    area.bottom = area.top + heightOf(items[static_cast<std::size_t>(item)]);
    return area;
}

RECT MenuPopup::placeOf(int item) const {
    const RECT area = areaOf(item);
    POINT corner{area.left, area.top};
    ClientToScreen(window, &corner);
    return {corner.x, corner.y, corner.x + area.right - area.left, corner.y + area.bottom - area.top};
}

int MenuPopup::itemAt(POINT screen) const {
    ScreenToClient(window, &screen);
    const RECT seen = view();
    // Sideways the border counts as part of the item, but above and below the view nothing is hit,
    // though scrolled items have areas there.
    if (screen.x < 0 || screen.x >= width || screen.y < seen.top || screen.y >= seen.bottom) return none;
    // Items scrolled out above end before the point, so the first one that ends below it is the
    // right one. It may be a separator or greyed; the caller must check.
    for (int item = 0; item < static_cast<int>(items.size()); ++item)
        if (screen.y < areaOf(item).bottom) return item;
    return none;
}

int MenuPopup::scrollMarkAt(POINT screen) const {
    ScreenToClient(window, &screen);
    const RECT seen = view();
    // A mark is reported even when its end is reached; scroll then changes nothing.
    if (!scrolls() || screen.x < 0 || screen.x >= width) return 0;
    if (screen.y >= 0 && screen.y < seen.top) return -1;
    return screen.y >= seen.bottom && screen.y < seen.bottom + scrollMarkHeight + edge ? 1 : 0;
}

void MenuPopup::scroll(int direction) {
    const RECT seen = view();
    // The furthest offset puts the end of the content at the view's lower edge. For 760 pixels of
    // content in a view of 568 it is 192: ten steps reach 190, and the eleventh adds 2.
    const int last = std::max<int>(0, contentHeight - (seen.bottom - seen.top));
    const int wanted = std::clamp(offset + direction * lineHeight, 0, last);
    if (wanted == offset) return;
    offset = wanted;
    InvalidateRect(window, nullptr, false);
}

void MenuPopup::select(int item) {
    if (item == selection) return;
    // The old and the new row are both repainted, to remove one highlight and draw the other.
    for (int changed : {selection, item})
        if (changed != none) {
            const RECT area = areaOf(changed);
            InvalidateRect(window, &area, false);
        }
    selection = item;
    // `none` has no area to scroll to. Below, the downward loop also stops once the item's top
    // reaches the view's top, so a view lower than one item can't keep it running.
    if (item == none) return;
    while (areaOf(item).top < view().top && offset > 0) scroll(-1);
    while (areaOf(item).bottom > view().bottom && areaOf(item).top > view().top) scroll(1);
}

int MenuPopup::next(int from, int direction) const {
    const int count = static_cast<int>(items.size());
    // As many steps as items, so the last one returns to `from`: a sole choosable item follows
    // itself. An empty menu skips the loop and its division by zero.
    for (int step = 1; step <= count; ++step) {
        // Going back from `none` must begin behind the last item. With five items, -1 would lead
        // to index 3 instead of 4.
        const int start = from == none && direction < 0 ? count : from;
        // The remainder can be negative: from 0 back in five items gives -1, and adding the count
        // makes it 4.
        const int item = ((start + direction * step) % count + count) % count;
        if (items[static_cast<std::size_t>(item)].canBeChosen()) return item;
    }
    return none;
}

void MenuPopup::paintItem(HDC context, const MenuItem& item, RECT area, bool isSelected) const {
    if (item.separator) {
        // A dark line above a light one looks engraved. A separator from 29 to 36 has them at 31
        // and 32.
        const int y = (area.top + area.bottom) / 2 - 1;
        fill(context, area.left + 1, y, area.right - area.left - 2, 1, COLOR_BTNSHADOW);
        fill(context, area.left + 1, y + 1, area.right - area.left - 2, 1, COLOR_BTNHIGHLIGHT);
        return;
    }
    const int color = item.greyed ? COLOR_GRAYTEXT : isSelected ? COLOR_HIGHLIGHTTEXT : COLOR_BTNTEXT;
    if (isSelected) FillRect(context, &area, COLOR_HIGHLIGHT + 1);
    SetTextColor(context, GetSysColor(color));

    const int x = area.left + markWidth, y = area.top + 3;
    TextOutA(context, x, y, item.text.data(), static_cast<int>(item.text.size()));
    // Underlines the letter: the width of the text before it tells where the line starts.
    if (item.mnemonic != std::string::npos)
        fill(context, x + widthOf(context, item.text.substr(0, item.mnemonic)), y + 12,
             widthOf(context, item.text.substr(item.mnemonic, 1)), 1, color);
    // Shortcuts end at a common right edge. The room kept for the arrow stays free even in items
    // without a submenu.
    const int end = area.right - arrowWidth;
    TextOutA(context, end - widthOf(context, item.shortcut), y, item.shortcut.data(),
             static_cast<int>(item.shortcut.size()));
    if (item.checked) drawCheckMark(context, area.left + 6, area.top + 6, color);
    if (item.submenu) drawArrow(context, area.right - 9, area.top + 6, 1, 0, color);
}

void MenuPopup::paint() {
    PAINTSTRUCT paint;
    const HDC context = BeginPaint(window, &paint);
    RECT client;
    GetClientRect(window, &client);
    // Covers the whole background, which is why the invalidating calls need no erasing.
    FillRect(context, &client, COLOR_BTNFACE + 1);
    DrawEdge(context, &client, EDGE_RAISED, BF_RECT);
    SelectObject(context, GetStockObject(DEFAULT_GUI_FONT));
    SetBkMode(context, TRANSPARENT);

    const RECT seen = view();
    // The marks lie outside the view, so they must be drawn before the clipping below.
    if (scrolls()) {
        const int middle = client.right / 2 - 3;
        const bool atStart = offset == 0, atEnd = offset + seen.bottom - seen.top >= contentHeight;
        drawArrow(context, middle, edge + 4, 0, -1, atStart ? COLOR_GRAYTEXT : COLOR_BTNTEXT);
        drawArrow(context, middle, seen.bottom + 4, 0, 1, atEnd ? COLOR_GRAYTEXT : COLOR_BTNTEXT);
    }
    // Keeps half-scrolled items off the border and the scroll marks.
    IntersectClipRect(context, seen.left, seen.top, seen.right, seen.bottom);
    for (int item = 0; item < static_cast<int>(items.size()); ++item) {
        const RECT area = areaOf(item);
        // Skips items scrolled out of view, and those outside the area being repainted, such as
        // the rows that a change of selection leaves alone.
        if (RectVisible(context, &area))
            paintItem(context, items[static_cast<std::size_t>(item)], area, item == selection);
    }
    EndPaint(window, &paint);
}

LRESULT MenuPopup::handle(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
    if (message == WM_PAINT && of(window)) {
        of(window)->paint();
        return 0;
    }
    return DefWindowProcA(window, message, wParam, lParam);
}
