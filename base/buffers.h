#pragma once

#include "base/streambuf.h"
#include "platform/types.h"

// Collects output, and sends it when it is told to or when more than 255 characters have come together. What
// could not be sent waits for the next time.
class OutputBuffer : public streambuf {
public:
    OutputBuffer() { setp(area, area + sizeof area - 1); }
    int sync() override { return deliver() ? 0 : -1; }
    int overflow(int c) override;

protected:
    virtual int send(const char* bytes, int n) = 0; // answers how many went
    bool deliver();

private:
    char area[256]; // the last one is for the character that finds the others taken
};

// The process's own output, by STD_OUTPUT_HANDLE or STD_ERROR_HANDLE.
class consolebuf : public OutputBuffer {
public:
    explicit consolebuf(int which);
    ~consolebuf() override { deliver(); }

protected:
    int send(const char* bytes, int n) override;

private:
    HANDLE console;
};

// The two below use a file descriptor that somebody else closes. Large blocks go past their areas.

class filebuf_out : public OutputBuffer {
public:
    explicit filebuf_out(int file) : file(file) {}
    ~filebuf_out() override { deliver(); }
    int seekoff(int offset, Direction direction, int mode) override;
    int seekpos(int position, int mode) override { return seekoff(position, fromBegin, mode); }
    int xsputn(const char* from, int n) override;

protected:
    int send(const char* bytes, int n) override;

private:
    int file;
};

class filebuf_in : public streambuf {
public:
    explicit filebuf_in(int file) : file(file) { empty(); }
    int seekoff(int offset, Direction direction, int mode) override;
    int seekpos(int position, int mode) override { return seekoff(position, fromBegin, mode); }
    int xsgetn(char* to, int n) override;
    int underflow() override;

private:
    void empty() { setg(area + 1, area + 1, area + 1); }

    int file;
    char area[1 + 240]; // the first one keeps the last character that was read, to be put back
};
