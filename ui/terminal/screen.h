#pragma once

#include <string>

#include "base/eventlistener.h"
#include "base/string.h"
#include "ui/terminal/grid.h"
#include "wtk/drawing/geometry.h"

// The model behind a terminal window: the characters, the cursor, and the interpreter that applies a
// console's bytes to them (a subset of VT102). It draws nothing: the caller of `feed` paints the cells that
// changed. It is safe to feed it any bytes.

// What the terminal sends to the router: its own reports, and the user's keys.
class TerminalDataEvent : public IEvent {
public:
    explicit TerminalDataEvent(const string& data, bool report = false) : data(data), report(report) {}
    virtual string getData() const { return data; }
    virtual bool isReport() const { return report; }

private:
    string data;
    bool report;
};

struct CursorState {
    int x = 0, y = 0; // from 0, within the screen
    CellAttr attributes;
    bool graphics[2] = {false, true}; // G0 and G1: whether letters draw lines and signs
    bool inRegion = false; // programs count rows from the top of the scrolling region, and can't leave it
};

class TerminalScreen : public virtual IBase {
public:
    TerminalScreen() = default;

    Rect feed(const string& bytes); // answers the rectangle of the cells that changed
    void send(const string& bytes); // to the output listener

    // A count below 1 is taken as 1.
    void setRows(int count);
    void setColumns(int count);

    int getRows() const { return rows; }
    int getColumns() const { return columns; }
    int getCursorX() const { return cursor.x; }
    int getCursorY() const { return cursor.y; }
    bool hasCursorKeyMode() const { return cursorKeyMode; }
    unsigned getHistory() const { return current->history; }
    unsigned getLineCount() const { return current->size(); }
    // By how much the getLine index of a piece of text has decreased, summed over the terminal's life.
    unsigned getMovedUp() const { return movedUp; }
    const TerminalLine& getLine(int index) const; // the history comes first; empty for an index out of range

    void setOutputListener(EventListener* listener) { outputListener = listener; }
    // Told after a feed in which lines scrolled, the buffers were switched, or the screen was reset.
    void setChangeListener(EventListener* listener) { changeListener = listener; }

private:
    enum class State { ground, escape, controlSequence };

    // Bytes (interpreter.cpp)
    void interpret(const unsigned char* from, const unsigned char* to);
    void control(unsigned char byte);
    void escape(unsigned char byte);
    void controlSequence(unsigned char byte);
    void collect(unsigned char byte);
    void dispatchEscape(char final);
    void dispatchControlSequence(char final);
    void designate(char set, char final);
    void reportPosition(const char* prefix);
    void answer(const char* report) { reports += report; }
    void setModes(bool set);
    void setPrivateMode(int mode, bool set);
    void selectRendition();
    void selectRendition(int parameter);
    void readParameters();
    int parameter(unsigned index, int whenLeftOut) const;

    // The grid (screen.cpp)
    void print(const unsigned char* from, const unsigned char* to);
    void wrap();
    void insertCells(int count, TerminalCell cell);
    char16_t glyph(unsigned char byte) const;
    void index();
    void reverseIndex();
    void insertLines(int row, int count); // the rows from there on move down within the scrolling region
    void deleteLines(int row, int count);
    void alignmentTest();
    void reset();
    void switchTo(ScreenBuffer& buffer);
    void eraseDisplay(int mode);
    void eraseLine(int mode);
    void deleteCharacters(int count);
    void moveTo(int x, int y);
    void goTo(int x, int y); // where a program wants it
    bool isTabStop(int column) const;
    void setTabStop(bool set);
    void restoreCursor();
    void setRegion(int top, int bottom);
    void touch(int left, int top, int right, int bottom) {
        dirty = dirty.join(Rect(left, top, right, bottom));
    }
    void touchRows(int first, int last) { touch(0, first, columns, last + 1); }
    void touchAll() { touchRows(0, rows - 1); }

    ScreenBuffer main{1000};
    ScreenBuffer alternate{0};
    ScreenBuffer* current = &main;

    int columns = 80, rows = 24;
    CursorState cursor, saved;
    int scrollTop = 0, scrollBottom = 23;
    int characterSet = 0;     // the set in use: 0 for G0, 1 for G1
    bool wrapPending = false; // the last column is written: the next character begins a new row
    bool cursorKeyMode = false;
    bool insertMode = false;
    bool autoWrap = true;
    vector<bool> tabStops; // every 8 columns where it is too short

    State state = State::ground;
    string sequence; // the bytes so far of the escape sequence being read
    vector<int> parameters;
    Rect dirty;
    bool changed = false; // the change listener is to be told when this feed ends
    std::string reports;  // the answers to this feed's questions, perhaps very many; they go when it ends
    unsigned movedUp = 0;

    Reference<EventListener> outputListener;
    Reference<EventListener> changeListener;
};
