#include "base/check.h"

#include <cstdlib>

#include "base/log.h"

void failCheck(const char* file, unsigned line) {
    cout << "ASSERT in " << file << ":" << line << endl;
    std::abort();
}
