#pragma once

// What a stream writes into and reads from: an area of characters read ahead, an area of characters not yet
// delivered, and the virtual operations that refill the first area and empty the second. Characters come back
// as bytes (0 to 255); EOF (-1) is the end or a failure. Nothing throws.
class streambuf {
public:
    enum Direction { fromBegin, fromCurrent, fromEnd };
    static constexpr int endOfFile = -1;

    streambuf() = default;
    streambuf(const streambuf&) = delete;
    streambuf& operator=(const streambuf&) = delete;

    virtual ~streambuf() = default;
    virtual streambuf* setbuf(char*, int) { return this; }
    virtual int seekoff(int offset, Direction, int mode); // the new position, or -1
    virtual int seekpos(int position, int mode);
    virtual int sync() { return 0; } // -1 when something could not be delivered
    virtual int showmanyc() { return 0; }
    virtual int xsgetn(char* to, int n); // returns how many characters were read
    virtual int underflow() { return endOfFile; }
    virtual int uflow();
    virtual int pbackfail(int) { return endOfFile; }
    virtual int xsputn(const char* from, int n); // returns how many characters were taken
    virtual int overflow(int) { return endOfFile; }

    int in_avail() { return getNext < getEnd ? static_cast<int>(getEnd - getNext) : showmanyc(); }
    int sgetc() { return getNext < getEnd ? byteOf(*getNext) : underflow(); }
    int sbumpc() { return getNext < getEnd ? byteOf(*getNext++) : uflow(); }
    int snextc() { return sbumpc() == endOfFile ? endOfFile : sgetc(); }
    int sungetc() { return getNext > getBegin ? byteOf(*--getNext) : pbackfail(endOfFile); }
    int sputbackc(char c) {
        return getNext > getBegin && getNext[-1] == c ? sungetc() : pbackfail(byteOf(c));
    }
    int sputc(char c) { return putNext < putEnd ? byteOf(*putNext++ = c) : overflow(byteOf(c)); }

protected:
    static int byteOf(char c) { return static_cast<unsigned char>(c); }
    void setg(char* begin, char* next, char* end);
    void setp(char* begin, char* end);

    char* getBegin = nullptr;
    char* getNext = nullptr;
    char* getEnd = nullptr;
    char* putBegin = nullptr;
    char* putNext = nullptr;
    char* putEnd = nullptr;
};
