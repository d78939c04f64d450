/*
 * Starts the library in child processes, where functions registered beforehand run first and one
 * of them ends the child. The exit code and what they print to the error stream tell the parent in
 * which order they ran and what they saw. Registration has to come before run or runEx.
 */
#include "app/entry.h"

#include <gtest/gtest.h>
#include <sys/prctl.h>

#include <cstdio>
#include <cstdlib>

#include "base/client.h"

// The library as host programs and add-ons see it.

namespace {

void say(const char* text) { std::fprintf(stderr, "%s ", text); }

// Pairs of name and value up to the null. "rfile" is the value of "persist" here, not a name, and
// the first of the two "rport" counts.
const char* const options[] = {"rport", "8292", "persist", "rfile", "rport", "1", nullptr};

// An add-on's start-up, which registers another
void startAddon() {
    say("first");
    // Registered while the others are being run, so it has its turn behind "second". It ends the
    // child there.
    registerCtor(
        [] {
            say("late");
            std::exit(0);
        },
        nullptr);
}

void readOptions() {
    for (const char* option : {"rport", "persist", "rfile", ""})
        say(("<" + getRunOption(option) + ">").c_str());
}

TEST(Library, StartsAllAddonsInOrderBeforeAnythingElse) {
    registerCtor(startAddon, "example");
    registerCtor([] { say("second"); }, "example");
    EXPECT_EXIT(run(__builtin_frame_address(0), "127.0.0.1", "admin", ""), testing::ExitedWithCode(0),
                "first second late ");
    EXPECT_TRUE(hasAddon("kestrun"));
    EXPECT_TRUE(hasAddon("example"));
    EXPECT_FALSE(hasAddon("Example"));
}

TEST(Library, LeavesNoPasswordInACoreFile) {
    // The exit code is the process's dumpable flag, so 0 means that the kernel writes no core
    // file.
    registerCtor([] { std::exit(prctl(PR_GET_DUMPABLE)); }, nullptr);
    EXPECT_EXIT(run(__builtin_frame_address(0), "127.0.0.1", "admin", "secret"), testing::ExitedWithCode(0),
                "");
}

TEST(Library, HandsTheHostsOptionsOver) {
    EXPECT_EQ(getRunOption("rport"), "") << "there are none yet";
    registerCtor(readOptions, nullptr);
    registerCtor([] { std::exit(0); }, nullptr);
    EXPECT_EXIT(runEx(__builtin_frame_address(0), "127.0.0.1", "admin", "", options),
                testing::ExitedWithCode(0), "<8292> <rfile> <> <> ");
}

} // namespace
