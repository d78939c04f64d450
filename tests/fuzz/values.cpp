/*
 * Prints the fault that findReadingFault reports for the input and aborts, which the fuzzer counts
 * as a crash.
 */
#include <cstdio>
#include <cstdlib>

#include "tests/values/convertors/readingback.h"

// Values read back from their texts.
extern "C" int LLVMFuzzerTestOneInput(const unsigned char* bytes, std::size_t size) {
    const std::string fault = findReadingFault(bytes, size);
    if (fault.empty()) return 0;
    std::fprintf(stderr, "%s\n", fault.c_str());
    std::abort();
}
