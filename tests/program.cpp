/*
 * Runs a program in a forked child that writes to an anonymous file in memory, which the parent
 * reads by polling. Waiting for a line or for the end takes up to 3000 rounds of ten milliseconds,
 * about half a minute, before it gives up. A reaped child leaves `process` at 0, and the
 * destructor then has nothing to kill.
 */
#include "tests/program.h"

#include <fcntl.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

Program::Program(const std::string& path, const std::vector<std::string>& arguments)
    : output(memfd_create("output", MFD_CLOEXEC)) {
    process = fork();
    if (process != 0) return;
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    dup2(open("/dev/null", O_RDONLY), STDIN_FILENO);
    dup2(output, STDOUT_FILENO);
    unsetenv("KESTRUN_DISPLAY"); // its windows are there to be seen
    std::vector<char*> all{const_cast<char*>(path.c_str())};
    for (const std::string& argument : arguments) all.push_back(const_cast<char*>(argument.c_str()));
    all.push_back(nullptr);
    execv(all[0], all.data());
    // Reached if execv failed; it skips the exit handlers inherited from the test.
    _exit(127);
}

Program::~Program() {
    if (process > 0) {
        kill(process, SIGKILL);
        waitpid(process, nullptr, 0);
    }
    close(output);
}

std::string Program::getOutput() const {
    std::string text;
    char piece[4096];
    // Parent and child share one file offset, so a plain read would move the place where the child
    // writes next.
    for (ssize_t size; (size = pread(output, piece, sizeof piece, off_t(text.size()))) > 0;)
        text.append(piece, std::size_t(size));
    return text;
}

std::string Program::waitForLine() const {
    for (int i = 0; i < 3000; ++i, usleep(10'000)) {
        const std::string text = getOutput();
        if (const std::size_t end = text.find('\n'); end != std::string::npos) return text.substr(0, end);
    }
    return {};
}

void Program::askToEnd() { kill(process, SIGTERM); }

int Program::waitForEnd() {
    int status = 0;
    for (int i = 0; i < 3000; ++i, usleep(10'000)) {
        if (waitpid(process, &status, WNOHANG) == 0) continue;
        process = 0;
        return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    }
    return -1;
}
