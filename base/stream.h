#pragma once

#include <string_view>

#include "base/streambuf.h"
#include "base/string.h"
#include "base/vector.h"

// Texts and numbers written one after the other: `cout << "received " << count << " bytes" << endl`. A
// failure sets a bit in the stream's state, and a stream whose state is not good writes nothing more.

// The state of a stream: its number format, its buffer, and whether writing has failed.
class ios {
public:
    enum Flags : unsigned {
        boolalpha = 0x1,
        dec = 0x2,
        hex = 0x4,
        oct = 0x8, // wins over hex
        basefield = dec | hex | oct,
        left = 0x10,     // the padding goes after the text; holds for one output
        adjusted = 0x40, // replaces `left` after each output
        adjustfield = 0x70,
        showbase = 0x80,
        scientific = 0x200,
    };
    enum State : unsigned { good = 0, bad = 1, fail = 4 };

    ios() = default;
    ios(const ios&) = delete;
    ios& operator=(const ios&) = delete;
    virtual ~ios() = default;

    void init(streambuf* newBuffer) { rdbuf(newBuffer); }
    streambuf* rdbuf(streambuf* newBuffer);
    void clear(unsigned newState = good) { state = newState | (buffer ? good : bad); }
    unsigned rdstate() const { return state; }

    // Each of these setters returns the old value.
    unsigned setf(unsigned set) { return std::exchange(format, format | set); }
    unsigned setf(unsigned set, unsigned mask) {
        return std::exchange(format, (format & ~mask) | (set & mask));
    }
    unsigned flags(unsigned newFlags) { return std::exchange(format, newFlags); }
    int precision(int digits) { return std::exchange(digitsAfterPoint, digits); }
    unsigned width(unsigned columns) { return std::exchange(minimumWidth, columns); } // for one output
    char fill(char c) { return std::exchange(fillCharacter, c); }

    // A number or pointer that a user of the stream keeps with it, at an index from xalloc.
    static int xalloc();
    long& iword(int index) { return word(index).number; }
    void*& pword(int index) { return word(index).pointer; }

protected:
    unsigned format = dec;
    int digitsAfterPoint = 6;
    unsigned minimumWidth = 0;
    char fillCharacter = ' ';
    unsigned state = good;
    streambuf* buffer = nullptr; // outlives the stream

private:
    union Word {
        long number;
        void* pointer;
    };
    Word& word(int index);
    vector<Word> words;
};

class ostream : public virtual ios {
public:
    explicit ostream(streambuf* buffer) { init(buffer); }

    ostream& operator<<(std::string_view text);
    ostream& operator<<(const char* text) { return *this << std::string_view(text); }
    ostream& operator<<(const string& text) { return *this << std::string_view(text); }
    ostream& operator<<(char c) { return *this << std::string_view(&c, 1); }
    ostream& operator<<(bool value);
    ostream& operator<<(int value) { return isDecimal() ? writeSigned(value) : *this << unsigned(value); }
    ostream& operator<<(unsigned value) { return writeDigits(value, false); }
    ostream& operator<<(long value) { return isDecimal() ? writeSigned(value) : writeDigits(value, false); }
    ostream& operator<<(unsigned long value) { return writeDigits(value, false); }
    ostream& operator<<(long long value) { return *this << long(value); }
    ostream& operator<<(unsigned long long value) { return writeDigits(value, false); }
    ostream& operator<<(double value);
    ostream& operator<<(const void* address);
    ostream& operator<<(streambuf* source); // copies all that the source holds
    ostream& operator<<(ios& (*manipulator)(ios&)) { return manipulator(*this), *this; }
    ostream& operator<<(ostream& (*manipulator)(ostream&)) { return manipulator(*this); }

    ostream& write(const char* bytes, unsigned n);
    ostream& put(char c);
    ostream& flush();
    ostream& seekp(int position);
    ostream& seekp(int offset, streambuf::Direction direction);
    int tellp();

private:
    bool canSeek() const { return !(state & (bad | fail)); }
    bool isDecimal() const { return !(format & (hex | oct)); }
    ostream& writeSigned(long value) {
        return writeDigits(value < 0 ? 0 - static_cast<unsigned long>(value) : value, value < 0);
    }
    ostream& writeDigits(unsigned long value, bool negative);
};

class istream : public virtual ios {
public:
    explicit istream(streambuf* buffer) { init(buffer); }
};

class iostream : public istream, public ostream {
public:
    explicit iostream(streambuf* buffer) : istream(buffer), ostream(buffer) {}
};

// Manipulators, which are written into a stream like texts: `cout << hex << number << endl`.
ostream& endl(ostream& stream); // a new line, delivered at once
ios& dec(ios& stream);
ios& hex(ios& stream);
ios& showbase(ios& stream);
