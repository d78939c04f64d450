/*
 * Turns values into text and hands the characters to a stream buffer. Numbers, booleans and
 * pointers become short texts that end in the operator for string_view, which pads them and calls
 * write. put, and with it endl, goes straight to the buffer without padding. write, put and flush
 * do nothing unless the state is good, so after a failure the buffer gets no more output until
 * clear or rdbuf resets the state.
 */
#include "base/stream.h"

#include <algorithm>
#include <charconv>

streambuf* ios::rdbuf(streambuf* newBuffer) {
    streambuf* old = std::exchange(buffer, newBuffer);
    // Must follow the exchange, since clear looks at the new buffer: a null buffer sets bad, which
    // keeps later output from using it.
    clear();
    return old;
}

int ios::xalloc() {
    static int next = 0;
    return next++;
}

ios::Word& ios::word(int index) {
    // Indexes from xalloc are shared by all streams, but each stream has its own words, which grow
    // on first use and start as 0.
    if (index >= static_cast<int>(words.size())) words.resize(index + 1, Word{0});
    return words[index];
}

constexpr int outputMode = 0x10;

ostream& ostream::operator<<(std::string_view text) {
    const bool fillsBehind = format & left;
    format = (format & ~adjustfield) | adjusted;
    // Reading the width also resets it to 0, so it can't pad a second output. Width 5 and the text
    // "42" give 3 fill characters.
    const std::size_t columns = width(0);
    if (text.size() >= columns) return write(text.data(), text.size());

    const string filling(columns - text.size(), fillCharacter);
    if (!fillsBehind) write(filling.begin(), filling.size());
    write(text.data(), text.size());
    if (fillsBehind) write(filling.begin(), filling.size());
    return *this;
}

ostream& ostream::operator<<(bool value) {
    if (format & boolalpha) return *this << (value ? "true" : "false");
    return *this << (value ? '1' : '0');
}

ostream& ostream::writeDigits(unsigned long value, bool negative) {
    const int base = format & oct ? 8 : format & hex ? 16 : 10;
    if (base != 10 && format & showbase) *this << (base == 8 ? "0" : "0x");
    char text[32] = "-";
    // A negative number's digits start behind the "-"; otherwise they overwrite it.
    char* begin = text + negative;
    const char* end = std::to_chars(begin, text + sizeof text, value, base).ptr;
    return *this << std::string_view(text, end - text);
}

ostream& ostream::operator<<(double value) {
    char text[512]; // the longest has 309 digits before the point
    const auto form = format & scientific ? std::chars_format::scientific : std::chars_format::fixed;
    // With at most 200 digits, the longest fixed text takes 511 characters: a sign, 309 digits,
    // the point and 200 digits.
    const int digits = std::clamp(digitsAfterPoint, 0, 200);
    const char* end = std::to_chars(text, text + sizeof text, value, form, digits).ptr;
    return *this << std::string_view(text, end - text);
}

ostream& ostream::operator<<(const void* address) {
    // The mask also clears oct, which would otherwise win over hex.
    const unsigned saved = setf(showbase | hex, showbase | basefield);
    *this << reinterpret_cast<unsigned long>(address);
    format = saved;
    return *this;
}

ostream& ostream::operator<<(streambuf* source) {
    char block[4096];
    while (state == good) {
        // Asks for at least one character even when none is ready, because only a read can refill
        // the buffer or show its end. A short count then ends the loop.
        const int wanted = std::clamp<int>(source->in_avail(), 1, sizeof block);
        const int count = source->xsgetn(block, wanted);
        write(block, count);
        if (count < wanted) break;
    }
    return *this;
}

ostream& ostream::write(const char* bytes, unsigned n) {
    while (n > 0 && state == good) {
        // xsputn takes an int, so a larger n is passed on in several pieces.
        const int taken = buffer->xsputn(bytes, std::min(n, 0x7FFFFFFFu));
        if (taken <= 0) state |= bad;
        bytes += taken;
        n -= taken;
    }
    return *this;
}

ostream& ostream::put(char c) {
    if (state == good && buffer->sputc(c) == streambuf::endOfFile) state |= bad;
    return *this;
}

ostream& ostream::flush() {
    if (state == good && buffer->sync() < 0) state |= bad;
    return *this;
}

ostream& ostream::seekp(int position) {
    if (canSeek() && buffer->seekpos(position, outputMode) < 0) state |= fail;
    return *this;
}

ostream& ostream::seekp(int offset, streambuf::Direction direction) {
    if (canSeek() && buffer->seekoff(offset, direction, outputMode) < 0) state |= fail;
    return *this;
}

int ostream::tellp() { return canSeek() ? buffer->seekoff(0, streambuf::fromCurrent, outputMode) : -1; }

ostream& endl(ostream& stream) { return stream.put('\n').flush(); }

ios& dec(ios& stream) { return stream.setf(ios::dec, ios::basefield), stream; }
ios& hex(ios& stream) { return stream.setf(ios::hex, ios::basefield), stream; }
ios& showbase(ios& stream) { return stream.setf(ios::showbase), stream; }
