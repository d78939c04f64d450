// The program as people start it.
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include "tests/client.h"
#include "tests/demo/client.h"

namespace {

TEST_F(DemoTest, TheProgramWritesItsPortAndAnswersThere) {
    int output[2];
    ASSERT_EQ(pipe(output), 0);
    const pid_t program = fork();
    if (program == 0) {
        prctl(PR_SET_PDEATHSIG, SIGTERM); // it ends with the test, however that ends
        dup2(output[1], STDOUT_FILENO);
        unsetenv("DISPLAY");
        execl(DEMO_ROUTER, DEMO_ROUTER, "--port", "0", nullptr);
        _exit(1);
    }
    close(output[1]);
    FILE* lines = fdopen(output[0], "r");
    int port = 0;
    EXPECT_EQ(std::fscanf(lines, "%d", &port), 1);
    std::fclose(lines);

    setRunOption("rport", std::to_string(port).c_str());
    getConnection()->connect("127.0.0.1");
    EXPECT_TRUE(logIn());
    EXPECT_TRUE(router.asked.empty()) << "it was the program that answered";
    kill(program, SIGTERM);
    int status = -1;
    waitpid(program, &status, 0);
    EXPECT_EQ(status, 0);
    EXPECT_TRUE(talkUntil([&] { return linkState == 0; }));
    EXPECT_EQ(linkText, "peer closed connection");
}

} // namespace
