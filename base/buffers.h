#pragma once

#include "base/streambuf.h"
#include "platform/types.h"

// Collects output, and sends it on sync or when more than 255 characters have collected. What could not be
// sent stays in the buffer for the next attempt.
class OutputBuffer : public streambuf {
public:
    OutputBuffer() { setp(area, area + sizeof area - 1); }
    int sync() override { return deliver() ? 0 : -1; }
    int overflow(int c) override;

protected:
    virtual int send(const char* bytes, int n) = 0; // returns how many bytes were sent
    bool deliver();

private:
    char area[256]; // the last byte is kept free for the character that overflow receives
};

// Writes to the process's standard output or error: `which` is STD_OUTPUT_HANDLE or STD_ERROR_HANDLE.
class consolebuf : public OutputBuffer {
public:
    explicit consolebuf(int which);
    ~consolebuf() override { deliver(); }

protected:
    int send(const char* bytes, int n) override;

private:
    HANDLE console;
};

// filebuf_out and filebuf_in use a file descriptor that their caller closes. Large blocks are written or read
// directly, without passing through the buffer.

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
    char area[1 + 240]; // area[0] keeps the last character that was read, so that it can be put back
};
