#pragma once

#include <optional>

#include "platform/menu/menu.h"
#include "platform/windows/window.h"

// One open menu: a window with the items, one of them selected. It lives as long as its window, and keeps its
// own copy of the items, so that the menu may be destroyed while it is open. A menu higher than the screen
// scrolls.
class MenuPopup : public Control {
public:
    static constexpr int none = -1;

    // Opens beside `anchor`: below it, or at its side for a submenu.
    static HWND open(HMENU menu, HWND owner, const RECT& anchor, bool atSide);
    static MenuPopup* of(HWND window); // null when the window is gone

    std::vector<MenuItem> items;
    int selected() const { return selection; }
    void select(int item);                   // and scrolls the item into view
    int next(int from, int direction) const; // the next item that can be chosen; wraps around

    int itemAt(POINT screen) const;
    int scrollMarkAt(POINT screen) const; // -1: at the top, 1: at the bottom, 0: none
    void scroll(int direction);
    RECT placeOf(int item) const; // on the screen

private:
    void measure();
    RECT areaOf(int item) const; // in the window
    RECT view() const;           // the part of the window that shows items
    bool scrolls() const;
    void paint();
    void paintItem(HDC context, const MenuItem& item, RECT area, bool isSelected) const;
    static LRESULT handle(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

    HWND window = 0;
    int selection = none;
    int width = 0, contentHeight = 0;
    int offset = 0; // how far the items are scrolled, in pixels
    int shortcutsWidth = 0;
};
