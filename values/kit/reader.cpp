#include "values/kit/reader.h"

// "0x" counts only before a digit: "0x" alone is a 0 and a letter.
unsigned TextReader::takeBase(unsigned base) {
    if (last - next > 2 && (next[1] | 0x20) == 'x' && valueOf(next[2]) < 16) {
        next += 2;
        return 16;
    }
    return base ? base : 8;
}
