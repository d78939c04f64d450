#pragma once

#include <sys/types.h>

#include <string>
#include <vector>

// One of the project's programs in a process of its own, with nothing to read. It ends with the test.
class Program {
public:
    explicit Program(const std::string& path, const std::vector<std::string>& arguments = {});
    ~Program();

    std::string getOutput() const; // so far
    std::string waitForLine() const;
    void askToEnd();
    int waitForEnd(); // the exit code; -1: a signal ended it, or nothing does

private:
    pid_t process;
    int output; // a file in memory, so that nobody has to read it
};
