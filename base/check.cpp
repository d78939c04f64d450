#include "base/check.h"

#include <cstdlib>

#include "base/log.h"

void check(bool holds, std::source_location place) {
    if (holds) return;
    cout << "ASSERT in " << place.file_name() << ":" << static_cast<int>(place.line()) << endl;
    std::abort();
}
