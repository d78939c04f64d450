// The program that people start.
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <cstdlib>
#include <string>

TEST(Host, TellsHowItIsUsed) {
    const auto exitCode = [](const std::string& arguments) {
        const int status = std::system((GRADEK " " + arguments + " </dev/null >/dev/null 2>&1").c_str());
        return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    };
    EXPECT_EQ(exitCode("--help"), 0);
    for (const char* wrong : {"", "-p", ":8291", "10.0.0.1:", "10.0.0.1:0", "10.0.0.1:65536", "10.0.0.1:ssh",
                              "10.0.0.1 admin password"})
        EXPECT_EQ(exitCode(wrong), 2) << wrong;
}
