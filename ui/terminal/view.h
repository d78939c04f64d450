#pragma once

#include "platform/drawing.h"
#include "ui/terminal/screen.h"
#include "wtk/drawing/drawingobjects.h"
#include "wtk/widget/scrollbar.h"
#include "wtk/window/iwindow.h"

// The window that shows a terminal's screen, with its history, a selection to copy, and the keyboard. It
// talks to nobody: the router's bytes come in through `feed`, and all that the terminal sends (keys, pasted
// text, answers to the router's questions) goes to the output listener as TerminalDataEvents.
//
// A cell is a Point: x is its column and y its line. Line 0 is the oldest line of the history.
class TerminalView : public IWindow {
public:
    TerminalView();

    virtual void setOutputListener(EventListener* listener) { screen->setOutputListener(listener); }
    virtual void setSizeListener(EventListener* listener) { sizeListener = listener; } // told when laid out
    virtual void feed(const string& bytes);
    virtual int getColumns() const { return screen->getColumns(); }
    virtual int getRows() const { return screen->getRows(); }

    void realize(IWindow* parent) override;
    void paint(IDC* dc) override;
    bool onLButtonDown(int, const Point& point) override;
    bool onLButtonDblClick(int keys, const Point& point) override { return onLButtonDown(keys, point); }
    bool onLButtonUp(int, const Point&) override;
    bool onRButtonUp(int, const Point& point) override;
    bool onMouseMove(int keys, const Point& point) override;
    bool onMouseWheel(int, const Point&, int distance) override;
    bool onKeyDown(int key, int) override;
    bool onChar(char character, int flags) override;
    void layout() override;
    Point computeSize(int width, int height) override;
    int getDialogCode(const MSG* message) override;

private:
    Rect getTextArea(); // all but the scroll bar
    bool measureCell();
    static IFont* getFont(int style);

    // Scrolling. The view follows new output until the user looks at the history on purpose.
    int getEnd() const { return int(screen->getHistory()); } // the top line when not scrolled back
    void updateScrollRange();
    void showEnd();
    void scrollBy(int lines);
    void onScreenChange(IEvent*);
    void onScroll(ScrollEvent* event);

    // Painting (viewpainting.cpp)
    void paintRow(IDC* dc, int row, const Rect& clip);
    void paintRun(IDC* dc, const Rect& place, CellAttr attributes, bool selected);
    IBrush* getBrush(unsigned color);
    bool isSelected(int column, int line) const;

    // The mouse and the clipboard (viewinput.cpp)
    Point findCell(const Point& point);
    void select(const Point& from, const Point& to);
    void invalidateLines(int from, int to);
    int followText();
    void copy(const Point& from, const Point& to);
    void paste();

    // Keys (viewinput.cpp)
    bool scrollWithKey(int key);
    void resumeFollowing();

    const Reference<TerminalScreen> screen = new TerminalScreen;
    const Reference<ScrollBar> scrollBar = createScrollBar(true); // its value is the first line shown
    Reference<EventListener> sizeListener;
    Reference<IBrush> brushes[16]; // by colour
    vector<char16_t> run;          // the text that is being painted

    Point cell{1, 1};    // the size of a cell, in pixels
    Point start, end;    // the selection: its first cell, and the cell after its last
    Point anchor, mouse; // where the selecting began, and where it has got to
    bool selecting = false;
    bool paused = false;  // new output doesn't scroll the view
    unsigned movedUp = 0; // the screen's getMovedUp() at the last followText
    int wheelRest = 0;    // wheel movement that doesn't yet add up to a whole line
};

TerminalView* createTerminalView();

// For the application's message filter: whether the terminal has the focus and wants this key, which the
// desktop would otherwise take as a shortcut.
bool isForTerminal(const MSG& message);
