/*
 * Starts the client from a terminal: splits the first argument into address and port, reads the
 * password and hands everything to runEx. During the prompt the terminal's modes lie in two static
 * variables, because a signal handler receives nothing but the signal's number.
 */
#include <termios.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <iostream>
#include <string>

#include "app/entry.h"

static const char help[] =
    "gradek ADDRESS[:PORT] [USER]\n"
    "\n"
    "Manages the router at ADDRESS (an IPv4 address; the port is 8291 when left out).\n"
    "USER is admin when left out. The password is asked for, or read from standard\n"
    "input when that is no terminal; it never stands on the command line.\n"
    "\n"
    "The windows' layout lies on the router, for each user. Nothing is kept here.\n";

static constexpr int interruptions[] = {SIGINT, SIGQUIT, SIGTERM, SIGHUP, SIGTSTP};
static termios shownModes, hiddenModes;

// For a signal during the password prompt: turns the terminal's echo back on, then lets the signal have its
// default effect.
static void onInterruption(int number) {
    tcsetattr(STDIN_FILENO, TCSAFLUSH, &shownModes);
    std::signal(number, SIG_DFL);
    sigset_t held;
    sigemptyset(&held);
    sigaddset(&held, number);
    // A signal is normally blocked while its handler runs, so raise would only take effect after
    // the return. Unblocked, SIGTSTP suspends the process inside raise, and the lines below run
    // once it is resumed.
    sigprocmask(SIG_UNBLOCK, &held, nullptr);
    std::raise(number);

    std::signal(number, onInterruption); // reached only if the process was suspended and resumed
    tcsetattr(STDIN_FILENO, TCSAFLUSH, &hiddenModes);
}

static void handleInterruptions(void (*handler)(int)) {
    // A signal that was ignored stays ignored, such as SIGHUP under nohup. This holds for the
    // second call with SIG_DFL as well.
    for (const int number : interruptions)
        if (std::signal(number, handler) == SIG_IGN) std::signal(number, SIG_IGN);
}

// Reads one line from standard input. On a terminal it prompts first, and turns the echo off meanwhile.
static std::string readPassword(const std::string& user, const std::string& address) {
    const bool onTerminal = tcgetattr(STDIN_FILENO, &shownModes) == 0;
    if (onTerminal) {
        hiddenModes = shownModes;
        hiddenModes.c_lflag &= ~static_cast<tcflag_t>(ECHO);
        // Both modes must be filled in before a handler can use them, and the handlers must stand
        // before the echo goes off. Afterwards the echo returns first, and then the handlers go.
        handleInterruptions(onInterruption);
        tcsetattr(STDIN_FILENO, TCSAFLUSH, &hiddenModes);
        std::cerr << "Password of " << user << " on " << address << ": " << std::flush;
    }
    std::setvbuf(stdin, nullptr, _IONBF, 0); // its buffer would keep a copy
    std::string password;
    std::getline(std::cin, password);
    if (onTerminal) {
        tcsetattr(STDIN_FILENO, TCSAFLUSH, &shownModes);
        handleInterruptions(SIG_DFL);
        std::cerr << '\n';
    }
    return password;
}

static bool isPort(const std::string& text) {
    // At most five digits keep stoi from overflowing; the range check then refuses 0 and 65536.
    if (text.empty() || text.size() > 5 || text.find_first_not_of("0123456789") != std::string::npos)
        return false;
    const int port = std::stoi(text);
    return port >= 1 && port <= 65535;
}

int main(int count, char** arguments) {
    const std::string first = count > 1 ? arguments[1] : "";
    if (first == "--help") {
        std::cout << help;
        return 0;
    }
    const std::size_t colon = first.find(':');
    const std::string address = first.substr(0, colon);
    // "host:9000" gives "host" and "9000". "host:" gives an empty port, which isPort refuses, so
    // the default applies only without a colon.
    const std::string port = colon == std::string::npos ? "8291" : first.substr(colon + 1);
    if (count > 3 || address.empty() || first[0] == '-' || !isPort(port)) {
        std::cerr << help;
        return 2;
    }
    const std::string user = count > 2 ? arguments[2] : "admin";
    const std::string password = readPassword(user, address);

    const char* const options[] = {"rport", port.c_str(), nullptr};
    runEx(__builtin_frame_address(0), address.c_str(), user.c_str(), password.c_str(), options);
}
