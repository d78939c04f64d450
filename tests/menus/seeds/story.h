#pragma once

#include <gtest/gtest.h>

#include <cstdio>
#include <string>

#include "platform/loop.h"

// What happens in a seed, line by line. A seed that fails prints it; with KESTRUN_TRACE=1 every seed does, as
// it goes.
class Story {
public:
    void begin() { began = monotonicMilliseconds(); }
    void note(const std::string& line) {
        static const bool isTracing = std::getenv("KESTRUN_TRACE");
        const std::string timed = std::to_string(monotonicMilliseconds() - began) + "\t" + line + "\n";
        if (isTracing) std::fputs(timed.c_str(), stderr);
        text += timed; // also then: a seed takes its course in the same memory, traced or not
    }
    void fail(const std::string& what) {
        if (testing::Test::HasFailure()) return; // the rest follows from the first
        note("WRONG: " + what);
        ADD_FAILURE() << what;
    }
    void print() const { std::fputs(text.c_str(), stdout); }

private:
    std::uint64_t began = 0;
    std::string text;
};
