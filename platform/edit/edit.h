#pragma once

#include <string>
#include <vector>

#include "platform/edit/layout.h"
#include "platform/edit/scrollbar.h"
#include "platform/windows/window.h"

// The "EDIT" control: text that a user writes, in one line or many. The text is stored as the window's text.
// After each change by the user, and never after a change by the program, the parent gets WM_COMMAND with
// EN_CHANGE: always as the last step, because the parent may destroy the control.
class Edit : public Control {
public:
    static WNDCLASSA windowClass();
    static Edit* of(HWND window);
    explicit Edit(HWND window);

    int firstLine() const { return first; }

private:
    static LRESULT handle(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
    LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam);
    LRESULT dialogCode() const;

    // Editing (editing.cpp)
    // A change by the user, which can be undone. Characters typed one after the other are undone together.
    void replaceSelection(const std::string& with, bool typed = false);
    void replace(int from, int to, const std::string& with);
    void erase(int from, int to);
    void undo();
    void copy() const;
    void paste();
    void tellChange();
    void setText(const char* newText);

    // Caret and selection (selecting.cpp)
    void select(int newAnchor, int newCaret);
    void moveCaret(int position, bool extend, bool atLineEnd = false);
    void moveByLines(int lines, bool extend);
    int before(int position) const; // the previous position; a line break is one step
    int after(int position) const;
    int wordBefore(int position) const;
    int wordAfter(int position) const;
    int caretLine() const;
    int selectionStart() const { return std::min(anchor, caret); }
    int selectionEnd() const { return std::max(anchor, caret); }

    // Input (input.cpp)
    bool pressKey(int key);
    void type(char character);
    void pressMouse(POINT at, bool twice);
    void moveMouse(POINT at);
    void releaseMouse();
    void repeat(); // called by the timer while the mouse button is held
    void openMenu(POINT at);
    void turnWheel(WPARAM wParam, LPARAM lParam);
    void useScrollBar();

    // Places and painting (painting.cpp)
    void arrange(); // after the text, the font or the size changed
    RECT textArea() const;
    int rows() const; // how many lines are wholly visible
    int xOf(int line, int position) const;
    int positionAt(POINT point, bool& atLineEnd) const;
    void scrollTo(int line);
    void showCaret(); // scrolls until the caret is visible
    void placeCaret();
    void invalidateLines(int from, int to);
    void paint();
    void paintLine(HDC context, int line, int y, bool showSelection) const;

    std::string& text() const { return findWindow(window)->text; }
    DWORD style() const { return findWindow(window)->style; }
    bool isMultiLine() const { return style() & ES_MULTILINE; }

    const HWND window;
    HFONT font;
    EditLayout::Measures measures;
    int lineHeight = 1;
    EditLayout layout;
    EditScrollBar bar;

    int anchor = 0, caret = 0;   // the ends of the selection
    bool caretAtLineEnd = false; // at a wrap, the caret shows at the upper line's end, not the next's start
    int wantedX = -1;            // the x that the caret keeps while it moves up and down; -1: none
    int first = 0;               // the first visible line
    int scrolledX = 0;           // how far a single-line control is scrolled sideways, in pixels
    bool readOnly = false;

    struct Change {
        int at;
        std::string removed, inserted;
    };
    std::vector<Change> changes; // the undo history, oldest first
    bool typing = false;         // the next typed character joins the last change

    bool selecting = false; // the user is dragging out a selection with the mouse
    POINT mouse{};
    int grabbed = 0;   // how far below its top the scroll bar's thumb was grabbed
    int wheelRest = 0; // wheel movement that has not yet added up to a whole line
};
