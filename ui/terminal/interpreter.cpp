/*
 * Turns the bytes from a console into operations on the screen. `feed` passes them to `interpret`,
 * which goes by the current state: runs of text are printed, while the bytes of an escape sequence
 * are collected until a final byte selects the operation. The state and the collected bytes
 * outlast a call, so a sequence may be split between two of them. Answers to the console and
 * notices of changes are held back until the bytes have been interpreted, and then go to the
 * listeners.
 */
#include <algorithm>
#include <climits>
#include <cstdio>

#include "api/routing/proxy.h"
#include "base/characters.h"
#include "base/listeners.h"
#include "base/log.h"
#include "platform/desktop.h"
#include "ui/terminal/screen.h"
#include "wtk/window/events.h"

// Bytes below this are control characters in whatever state the interpreter is.
static constexpr unsigned char firstPrintable = 0x20;
static constexpr unsigned longestSequence = 128;

// A console's bytes are logged only while debugging is on, since they may show secrets.
static void logBytes(const string& bytes) {
    if (!isDebugging()) return;
    for (const char byte : bytes) {
        char escaped[16];
        std::snprintf(escaped, sizeof escaped, "\033[34m\\%02X\033[m", static_cast<unsigned char>(byte));
        // Bytes from 0x80 up fail one of these tests whether char is signed or not, and are logged
        // as hexadecimal.
        if (byte >= ' ' && byte < 0x7F)
            cout << byte;
        else
            cout << escaped;
    }
    cout << endl;
}

Rect TerminalScreen::feed(const string& bytes) {
    const Reference<TerminalScreen> kept = this; // listeners may close the terminal
    dirty = Rect();
    const int x = cursor.x, y = cursor.y;
    logBytes(bytes);
    interpret(reinterpret_cast<const unsigned char*>(bytes.begin()),
              reinterpret_cast<const unsigned char*>(bytes.end()));
    // The cursor may have moved without any text being written, so both the cell it left and the
    // cell it entered have to be painted again.
    if (cursor.x != x || cursor.y != y) {
        touch(x, y, x + 1, y + 1);
        touch(cursor.x, cursor.y, cursor.x + 1, cursor.y + 1);
    }
    // The reports are emptied before the listener runs, so that a call of `feed` from within it
    // doesn't send them twice.
    if (const std::string answers = std::exchange(reports, {}); !answers.empty())
        tell(outputListener, new TerminalDataEvent({answers.data(), unsigned(answers.size())}, true));
    if (std::exchange(changed, false)) tell(changeListener, createEvent());
    return dirty;
}

void TerminalScreen::interpret(const unsigned char* from, const unsigned char* to) {
    while (from < to) {
        // Tested before the state, so a control character inside a sequence takes effect at once.
        // In ESC [ 2 CR C the cursor first returns to column 0, and then C moves it by 2.
        if (*from < firstPrintable) {
            control(*from++);
        } else if (state == State::ground) {
            const unsigned char* end =
                std::find_if(from, to, [](unsigned char byte) { return byte < firstPrintable; });
            print(from, end);
            from = end;
        } else if (state == State::escape) {
            escape(*from++);
        } else {
            controlSequence(*from++);
        }
    }
}

void TerminalScreen::control(unsigned char byte) {
    switch (byte) {
    case '\0':
        return;
    case '\a':
        Beep(600, 50);
        return;
    case '\b':
        // Stops at the left edge and doesn't go back to the line above.
        cursor.x = std::max(cursor.x - 1, 0);
        wrapPending = false;
        return;
    case '\t':
        // Moves at least one column, so a cursor on a stop goes on to the next. With the default
        // stops and 80 columns, column 8 leads to 16, and column 75 to the last one, 79.
        do cursor.x = std::min(cursor.x + 1, columns - 1);
        while (cursor.x < columns - 1 && !isTabStop(cursor.x));
        return;
    case '\n':
    case '\v':
        index();
        return;
    case '\f':
        cursor.x = 0;
        index();
        wrapPending = false;
        return;
    case '\r':
        cursor.x = 0;
        wrapPending = false;
        return;
    case 0x0E:
        // `glyph` uses this as the index into the cursor's two character sets.
        characterSet = 1;
        return;
    case 0x0F:
        characterSet = 0;
        return;
    case 0x1B:
        state = State::escape;
        return;
    default:
        cout << "unknown ctrl " << int(byte) << endl;
    }
}

// Sequences

void TerminalScreen::escape(unsigned char byte) {
    // The bracket opens a control sequence only directly after ESC. After a collected byte it is a
    // final byte like other letters.
    if (byte == '[' && sequence.empty()) {
        state = State::controlSequence;
    } else if (byte < 0x30 || byte >= 0x7F) {
        // In ESC ( 0 the parenthesis, 0x28, is collected, and the zero, 0x30, ends the sequence.
        collect(byte);
    } else {
        state = State::ground;
        dispatchEscape(byte);
        // Cleared only now, because the dispatcher still reads the collected bytes.
        sequence.clear();
    }
}

void TerminalScreen::controlSequence(unsigned char byte) {
    // Digits, semicolons and the question mark lie below 0x40. In ESC [ ? 7 h the bytes ?7 are
    // collected, and h, 0x68, is the final byte.
    if (byte < 0x40 || byte >= 0x7F) {
        collect(byte);
    } else {
        state = State::ground;
        readParameters();
        dispatchControlSequence(byte);
        sequence.clear();
    }
}

void TerminalScreen::collect(unsigned char byte) {
    sequence.append(static_cast<char>(byte));
    if (sequence.size() <= longestSequence) return;
    cout << "ERROR: too big ESC sequence" << endl;
    // An overlong sequence is printed as text. The state and `sequence` are reset first, so that
    // the nested call starts afresh. It can't begin another sequence, as control characters such
    // as ESC are never collected.
    state = State::ground;
    string text;
    text.swap(sequence);
    interpret(reinterpret_cast<const unsigned char*>(text.begin()),
              reinterpret_cast<const unsigned char*>(text.end()));
}

void TerminalScreen::designate(char set, char final) {
    if (set == '#') {
        if (final == '8') alignmentTest();
    } else {
        // Index 0 belongs to the left parenthesis and 1 to the right one. A final 0 selects the
        // line graphics, anything else plain characters. The choice is part of the cursor, and so
        // is saved and restored with it.
        cursor.graphics[set == ')'] = final == '0';
    }
}

void TerminalScreen::dispatchEscape(char final) {
    if (!sequence.empty() && string("()#").find(sequence[0]) != string::npos) {
        designate(sequence[0], final);
        return;
    }
    switch (final) {
    case '7':
        saved = cursor;
        return;
    case '8':
        restoreCursor();
        return;
    case 'D':
        index();
        return;
    case 'E':
        index();
        cursor.x = 0;
        wrapPending = false;
        return;
    case 'H':
        setTabStop(true);
        return;
    case 'M':
        reverseIndex();
        return;
    case 'N':
    case 'O':
        // Accepted without effect, so the next character is printed as usual.
        return;
    case 'Z':
        answer("\033[?1;2c");
        return;
    case 'c':
        reset();
        return;
    default:
        cout << "unknown ESC " << sequence << final << endl;
    }
}

void TerminalScreen::readParameters() {
    parameters.clear();
    const char* at = sequence.begin();
    const char* const end = sequence.end();
    while (true) {
        while (at < end && *at != ';' && !isDigit(*at)) ++at;
        if (at == end) return;
        // A number left out is stored as -1, so that `parameter` can tell it from a zero: 1;;3
        // gives 1, -1 and 3. Nothing is stored for an empty place after the last semicolon.
        long number = *at == ';' ? -1 : 0;
        for (; at < end && isDigit(*at); ++at) number = std::min<long>(number * 10 + (*at - '0'), INT_MAX);
        if (at < end && *at == ';') ++at;
        parameters.push_back(static_cast<int>(number));
    }
}

int TerminalScreen::parameter(unsigned index, int whenLeftOut) const {
    // A missing number and one left out both give the default, but an explicit 0 stays 0.
    return index < parameters.size() && parameters[index] >= 0 ? parameters[index] : whenLeftOut;
}

void TerminalScreen::dispatchControlSequence(char final) {
    const int count = parameter(0, 1);
    switch (final) {
    case 'A':
        moveTo(cursor.x, cursor.y - count);
        return;
    case 'B':
        // The count can be as large as INT_MAX. Limiting it to the height keeps the sum from
        // overflowing, and `moveTo` does the rest.
        moveTo(cursor.x, cursor.y + std::min(count, rows));
        return;
    case 'C':
        moveTo(cursor.x + std::min(count, columns), cursor.y);
        // `moveTo` leaves a pending wrap alone, so sideways moves cancel it here.
        wrapPending = false;
        return;
    case 'D':
        moveTo(cursor.x - count, cursor.y);
        wrapPending = false;
        return;
    case 'H':
    case 'f':
        // The sequence gives the row first and counts from 1, while `goTo` takes the column first
        // and counts from 0: 5;10 becomes column 9, row 4.
        goTo(parameter(1, 1) - 1, parameter(0, 1) - 1);
        return;
    case 'J':
        eraseDisplay(parameter(0, 0));
        return;
    case 'K':
        eraseLine(parameter(0, 0));
        return;
    case 'L':
    case 'M':
        // `insertLines` and `deleteLines` expect a row inside the scrolling region.
        if (cursor.y < scrollTop || cursor.y > scrollBottom) return;
        final == 'L' ? insertLines(cursor.y, count) : deleteLines(cursor.y, count);
        cursor.x = 0;
        wrapPending = false;
        return;
    case 'P':
        deleteCharacters(count);
        return;
    case '@':
        insertCells(count, {});
        wrapPending = false;
        return;
    case 'c':
        // An answer that is echoed back has two parameters, and so isn't answered again.
        if (parameters.size() < 2 && parameter(0, 0) == 0) answer("\033[?1;2c");
        return;
    case 'g':
        if (parameter(0, 0) == 0) setTabStop(false);
        // The entries must be there and be false: an empty list would bring back the stops at
        // every eighth column.
        if (parameter(0, 0) == 3) tabStops = vector<bool>(columns, false);
        return;
    case 'h':
        setModes(true);
        return;
    case 'l':
        setModes(false);
        return;
    case 'm':
        selectRendition();
        return;
    case 'n':
        if (sequence.find('?') == 0) {
            if (parameter(0, 0) == 6) reportPosition("?");
        } else if (parameter(0, 0) == 5) {
            answer("\033[0n");
        } else if (parameter(0, 0) == 6) {
            reportPosition("");
        }
        return;
    case 'r':
        // A bottom that is left out becomes huge and is cut to the last row by `setRegion`; an
        // explicit 0 becomes -1, which means the last row there.
        setRegion(std::max(parameter(0, 1), 1) - 1, parameter(1, INT_MAX) - 1);
        return;
    default:
        cout << "unknown ESC[ " << sequence << final << endl;
    }
}

void TerminalScreen::reportPosition(const char* prefix) {
    char report[40];
    // Counted as `goTo` counts, so that a program can send the position back and arrive at the
    // same place. With the region starting at row 4 and the cursor in row 6, the report says 3.
    const int row = cursor.y - (cursor.inRegion ? scrollTop : 0);
    std::snprintf(report, sizeof report, "\033[%s%d;%dR", prefix, row + 1, cursor.x + 1);
    answer(report);
}

// Modes and colours

void TerminalScreen::setModes(bool set) {
    for (const int mode : parameters) {
        if (sequence.find('?') == 0)
            setPrivateMode(mode, set);
        else if (mode == 4)
            insertMode = set;
        else
            cout << "don't know how to " << (set ? "enable" : "disable") << " mode " << mode << endl;
    }
}

void TerminalScreen::setPrivateMode(int mode, bool set) {
    // These say how keys and pastes are sent: a program begins or ends to read them. What then follows in a
    // blank row is none of the text above it.
    if ((mode == 1 || mode == 2004) && isBlank(current->ensure(cursor.y, 0)))
        current->setWrapped(cursor.y, false);
    switch (mode) {
    case 1:
        cursorKeyMode = set;
        return;
    case 3:
        if (set) cout << "WARNING: 132 mode is not implemented" << endl;
        return;
    case 6:
        cursor.inRegion = set;
        // Follows the change of the flag, which decides whether home is the top of the region or
        // of the screen.
        goTo(0, 0);
        return;
    case 7:
        autoWrap = set;
        return;
    case 47:
    case 1047:
        // The cursor is shared by both buffers and keeps its position, and neither buffer is
        // cleared.
        switchTo(set ? alternate : main);
        return;
    default:
        cout << "don't know how to " << (set ? "enable" : "disable") << " private mode " << mode << endl;
    }
}

void TerminalScreen::selectRendition() {
    if (parameters.empty()) selectRendition(0);
    // A number left out counts as 0: ;1 first resets the attributes and then sets bold.
    for (const int value : parameters) selectRendition(std::max(value, 0));
}

// The router's console may rely on 22 as bold and on 38 as underlined. Other terminals end bold at 22, and
// take 38 for one of 256 colours.
void TerminalScreen::selectRendition(int value) {
    CellAttr& attributes = cursor.attributes;
    if (value >= 30 && value <= 37) attributes.foreground = value - 30;
    if (value >= 40 && value <= 47) attributes.background = value - 40;
    switch (value) {
    case 0:
        attributes = {};
        return;
    case 1:
    case 22:
        attributes.style = CellAttr::bold;
        return;
    case 2:
        attributes.style = CellAttr::normal;
        attributes.bright = 0;
        return;
    case 4:
        attributes.style = CellAttr::underline;
        return;
    case 5:
    case 7:
        // Blinking text is shown in reverse.
        attributes.reverse = 1;
        return;
    case 21:
        attributes.bright = 1;
        return;
    case 24:
        attributes.style = CellAttr::normal;
        return;
    case 25:
    case 27:
        attributes.reverse = 0;
        return;
    case 38:
        attributes.foreground = 0;
        attributes.style = CellAttr::underline;
        return;
    case 39:
        attributes.foreground = 0;
        attributes.style = CellAttr::normal;
        return;
    case 49:
        attributes.background = CellAttr::defaultBackground;
        return;
    }
}
