#include "base/check.h"

#include <cstdlib>

#include "base/log.h"

void check(bool holds, const char* file, unsigned line) {
    if (holds) return;
    cout << "ASSERT in " << file << ":" << line << endl;
    std::abort();
}
