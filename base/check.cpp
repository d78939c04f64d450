#include "base/check.h"

#include <cstdio>
#include <cstdlib>

void check(bool holds, std::source_location place) {
    if (holds) return;
    std::printf("ASSERT in %s:%u\n", place.file_name(), static_cast<unsigned>(place.line()));
    std::fflush(stdout);
    std::abort();
}
