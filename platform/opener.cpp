#include "platform/opener.h"

#include <cerrno>
#include <csignal>
#include <fcntl.h>
#include <spawn.h>
#include <string_view>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <vector>

#include "platform/desktop.h"
#include "platform/loop.h"
#include "platform/system.h"

// Add-ons are loaded by LD_PRELOAD. A browser that inherited the variable would fail, or load the whole
// client.
static std::vector<char*> environmentWithoutAddons() {
    std::vector<char*> variables;
    for (char** variable = environ; *variable; ++variable)
        if (!std::string_view(*variable).starts_with("LD_PRELOAD=")) variables.push_back(*variable);
    variables.push_back(nullptr);
    return variables;
}

// The browser outlives the client, so it gets none of the client's descriptors, and no signal from the
// client's console.
static int spawnAlone(pid_t& process, const char* const* arguments) {
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
    posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);

    sigset_t signals;
    sigfillset(&signals);
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setsigdefault(&attributes, &signals);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID | POSIX_SPAWN_SETSIGDEF);

    const int error = posix_spawnp(&process, arguments[0], &files, &attributes, const_cast<char**>(arguments),
                                   environmentWithoutAddons().data());
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    return error;
}

BOOL openInBrowser(const char* address, HWND window, UINT failureMessage) {
    const char* const arguments[] = {"xdg-open", address, nullptr};
    pid_t process = 0;
    if (const int error = spawnAlone(process, arguments)) {
        SetLastError(toErrorNumber(error));
        return false;
    }
    std::thread([=] { // waits in a thread: some openers end only when the browser does
        int status = 0;
        while (waitpid(process, &status, 0) < 0 && errno == EINTR) {
        }
        if (status != 0) runInLoop([=] { PostMessageA(window, failureMessage, 0, 0); });
    })
        .detach();
    return true;
}
