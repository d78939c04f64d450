#include "values/kit/reader.h"

// "0x" is a prefix only when a hexadecimal digit follows; otherwise it is the number 0 and the letter x.
unsigned TextReader::takeBase(unsigned base) {
    if (last - next > 2 && (next[1] | 0x20) == 'x' && valueOf(next[2]) < 16) {
        next += 2;
        return 16;
    }
    return base ? base : 8;
}
