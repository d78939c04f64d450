/*
 * Makes a named function fail once: failNext stores the error, replacing an earlier one for that
 * name, and takeFailure removes it and sets it as the last error.
 */
#include <map>

#include "platform/testing.h"

static std::map<std::string, DWORD>& failures() {
    static auto& failures = *new std::map<std::string, DWORD>; // never destroyed: used at exit too
    return failures;
}

void testdesk::failNext(const std::string& function, DWORD error) { failures()[function] = error; }

bool testdesk::takeFailure(const char* function) {
    if (failures().empty()) return false;
    auto failure = failures().extract(function);
    if (failure) SetLastError(failure.mapped());
    return !failure.empty();
}
