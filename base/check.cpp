#include "base/check.h"

#include <cstdlib>
#include <string_view>

#include "base/log.h"

// The file's name for the log: "api/message/member" for api/message/member.cpp, without any leading "../".
static std::string_view placeOf(std::string_view file) {
    while (file.starts_with("../")) file.remove_prefix(3);
    return file.substr(0, file.rfind('.'));
}

void failCheck(const char* file, unsigned line) {
    cout << "ASSERT in " << placeOf(file) << ":" << line << endl;
    std::abort();
}
