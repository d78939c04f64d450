// The scripts by which a machine and a build folder are made ready.
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <string>

#include "tests/scratchfolder.h"

// Gives the exit code of the line, or -1 if it ended in another way, such as by a signal, so that
// this can't be taken for a code of the script.
static int runScript(const std::string& line) {
    const int status = std::system(line.c_str());
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

// The build folder is configured twice in place, then moved with its project and configured again.
// The last run has to replace the old paths and still leave other files alone.
TEST(Setup, ConfiguresAnewInAFolderThatWasRenamedOrCopied) {
    const ScratchFolder scratch;
    const auto copyScripts = [&](const std::string& project) {
        std::filesystem::copy(HOUSE "/setup", scratch / project + "/setup");
    };
    const auto configure = [&](const std::string& project) {
        // The quotes are needed for the space in "a first", which also tests how the script treats
        // such a path.
        return runScript("'" + scratch / project + "/setup/configure' build >/dev/null");
    };
    scratch.write("a first/CMakeLists.txt", "cmake_minimum_required(VERSION 3.25)\nproject(any NONE)\n");
    copyScripts("a first");
    ASSERT_EQ(configure("a first"), 0);
    // This file belongs to nobody, so it shows at the end whether the script has emptied the build
    // folder instead of mending it.
    const std::string kept = scratch.write("a first/build/kept", "");
    ASSERT_EQ(configure("a first"), 0) << "again";

    std::filesystem::rename(scratch / "a first", scratch / "second");
    ASSERT_EQ(configure("second"), 0);
    const std::string rules = readFile(scratch / "second/build/build.ninja");
    EXPECT_NE(rules.find(scratch / "second"), std::string::npos);
    EXPECT_EQ(rules.find("a first"), std::string::npos) << "would build the old folder";
    EXPECT_TRUE(std::filesystem::exists(scratch / "second/build/kept"));
}

// Writes a shell script and makes it executable, so that it can stand in for a program of that
// name.
static void writeProgram(const ScratchFolder& folder, const std::string& file, const std::string& script) {
    std::filesystem::permissions(folder.write(file, "#!/bin/sh\n" + script + "\n"),
                                 std::filesystem::perms::owner_all);
}

// Each case has programs of its own in place of the machine's, so nothing is ever installed.
TEST(Setup, InstallsWhatItCanAndElseSaysWhatToInstall) {
    const struct {
        const char* name;
        int user;
        const char* aptGet;
        int exitCode;
        const char* said;
    } cases[] = {
        {"one dead source", 0, "[ $1 != update ]", 0, ""},
        {"nothing to install from", 0, "exit 100", 100, ""},
        {"no sudo", 1000, "exit 0", 1, "As root, run: apt-get install "},
    };
    for (const auto& [name, user, aptGet, exitCode, said] : cases) {
        const ScratchFolder scratch;
        writeProgram(scratch, "dpkg-query", "exit 1");
        // The script learns from this whether it runs as root: user 0 is root, and 1000 is not.
        writeProgram(scratch, "id", "echo " + std::to_string(user));
        writeProgram(scratch, "apt-get", aptGet);
        // The search path holds nothing but the scratch folder, so the few real tools that are
        // needed are passed on by their full paths, and a program such as sudo isn't found.
        for (const char* tool : {"awk", "dirname", "env"})
            writeProgram(scratch, tool, "exec /usr/bin/" + std::string(tool) + " \"$@\"");
        EXPECT_EQ(runScript("PATH='" + scratch.path + "' /bin/bash '" HOUSE "/setup/install' build >'" +
                            scratch / "output' 2>'" + scratch / "errors'"),
                  exitCode)
            << name;
        const std::string errors = readFile(scratch / "errors");
        EXPECT_NE(errors.find(said), std::string::npos) << name << ": " << errors;
    }
}

// Ctrl+C reaches all that ./run has started, and the client saves its layout then.
TEST(Run, KeepsTheDemoRouterUntilTheClientHasEnded) {
    const ScratchFolder project;
    std::filesystem::copy(HOUSE "/run", project / "run");
    for (const char* tool : {"setup/install", "setup/configure", "cmake"}) writeProgram(project, tool, "");
    // "exec" keeps the process number that "$$" has written, so the file names the sleeping
    // process itself.
    writeProgram(project, "build/demo-router", "echo $$ >router; echo 1; exec sleep 60");
    // The trap is set before "started" appears, so the signal can't come too early. On Ctrl+C the
    // client takes 0.3 seconds, then lists the router's process, which succeeds only while that
    // still runs.
    writeProgram(project, "build/gradek",
                 "trap 'sleep 0.3; ls /proc/$(cat router)/exe >saved; exit' INT\n"
                 "touch started; while :; do sleep 0.1; done");
    const pid_t process = fork();
    if (process == 0) {
        // A process group of its own lets the signal below reach the script and its children, as a
        // terminal would do it, but not the test.
        setpgid(0, 0);
        signal(SIGINT, SIG_DFL); // a test in the background ignores it
        setenv("PATH", (project.path + ":/usr/bin:/bin").c_str(), 1);
        _exit(execl((project / "run").c_str(), "run", nullptr));
    }
    const auto waitUntil = [](const auto& condition) {
        // Tries for about ten seconds, 1000 times 10 ms, and asks once more for the result.
        for (int i = 0; i < 1000 && !condition(); ++i) usleep(10'000);
        return condition();
    };
    EXPECT_TRUE(waitUntil([&] { return std::filesystem::exists(project / "started"); }));
    kill(-process, SIGINT);
    waitpid(process, nullptr, 0);
    const std::string router = "/proc/" + std::to_string(std::atoi(readFile(project / "router").c_str()));
    EXPECT_EQ(readFile(project / "saved"), router + "/exe\n");
    // Asks for the program behind the process, since an ended process keeps its folder in /proc
    // until its parent has collected it.
    EXPECT_TRUE(waitUntil([&] { return !std::filesystem::exists(router + "/exe"); })) << "it goes on";
}
