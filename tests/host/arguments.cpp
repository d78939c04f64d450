// The program that people start.
#include <gtest/gtest.h>
#include <pty.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <string>

TEST(Host, TellsHowItIsUsed) {
    // Gives -1 if a signal ended the program, so a crash matches neither expected code. Input from
    // /dev/null keeps a program that asks for something from waiting forever.
    const auto exitCode = [](const std::string& arguments) {
        const int status = std::system(("'" GRADEK "' " + arguments + " </dev/null >/dev/null 2>&1").c_str());
        return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    };
    EXPECT_EQ(exitCode("--help"), 0);
    for (const char* wrong : {"", "-p", ":8291", "10.0.0.1:", "10.0.0.1:0", "10.0.0.1:65536", "10.0.0.1:ssh",
                              "10.0.0.1 admin password"})
        EXPECT_EQ(exitCode(wrong), 2) << wrong;
}

TEST(Host, LeavesTheTerminalAsItWasWhenItIsEndedAtThePrompt) {
    for (const int signal : {SIGINT, SIGTERM}) {
        int terminal;
        const pid_t process = forkpty(&terminal, nullptr, nullptr, nullptr);
        if (process == 0) {
            ::signal(SIGINT, SIG_DFL); // a test in the background ignores it
            // execl returns only if it fails. _exit then ends the child at once, so that it does
            // not go on as a second copy of the test.
            _exit(execl(GRADEK, GRADEK, "127.0.0.1", nullptr));
        }
        const auto echoes = [=] {
            termios modes{};
            return tcgetattr(terminal, &modes) == 0 && modes.c_lflag & ECHO;
        };
        // Reading up to the colon makes sure that the prompt is out, and echo is off by then, so
        // finding it on after the signal means that it was restored.
        for (char c = 0; c != ':';) ASSERT_EQ(read(terminal, &c, 1), 1); // the prompt
        EXPECT_FALSE(echoes());
        kill(process, signal);
        int status;
        waitpid(process, &status, 0);
        EXPECT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == signal);
        EXPECT_TRUE(echoes());
        close(terminal);
    }
}
