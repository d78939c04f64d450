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
// A cell is a Point of its column and its line. Lines count from the first one of the history.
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
    int getEnd() const { return int(screen->getHistory()); } // the first line shown when nothing is scrolled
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

    Point cell{1, 1};    // its size
    Point start, end;    // the selection: the first cell of it, and the first one behind it
    Point anchor, mouse; // where the selecting began, and where it has got to
    bool selecting = false;
    bool paused = false;  // new output doesn't scroll the view
    unsigned movedUp = 0; // the screen's, when the view last heard of it
    int wheelRest = 0;    // what isn't a whole line yet
};

TerminalView* createTerminalView();

// The application's part: the keys that a terminal wants although the desktop has a use for them.
bool isForTerminal(const MSG& message);
