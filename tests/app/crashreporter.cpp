#include "app/crashreporter.h"

#include <gtest/gtest.h>

#include <csignal>
#include <cstring>
#include <fstream>
#include <functional>
#include <sstream>
#include <string>
#include <sys/wait.h>
#include <unistd.h>

#include "base/check.h"
#include "base/client.h"
#include "demo/router.h"
#include "platform/testing.h"
#include "wtk/window/messagering.h"

namespace {

// What a client does when it fails. The sanitizers would find it first.
#define UNCHECKED [[gnu::no_sanitize("address,undefined"), gnu::noinline]]

UNCHECKED void writeToNowhere() {
    int* volatile nowhere = nullptr;
    *nowhere = 1;
}
UNCHECKED void divideByZero() {
    volatile int zero = 0;
    zero = 7 / zero;
}
UNCHECKED int recurse(int depth) {
    volatile char frame[1000];
    frame[0] = 1;
    return depth < 0 ? 0 : recurse(depth + 1) + frame[0];
}
void jumpToNowhere() {
    void (*volatile nowhere)() = nullptr;
    nowhere();
}

class CrashReport : public testing::Test {
protected:
    CrashReport() : router((testdesk::start(), 0)) {}

    // Lets another process, connected to the port, do that, and answers how it ended. Its log is kept.
    int run(unsigned port, const std::function<void(SOCKET)>& fail) {
        const std::string file = testing::TempDir() + "crash-log." + std::to_string(getpid());
        const pid_t process = fork();
        if (process == 0) {
            std::freopen(file.c_str(), "w", stdout);
            const SOCKET link = socket(AF_INET, SOCK_STREAM, 0);
            const SOCKADDR_IN address{AF_INET, htons(static_cast<WORD>(port)), {inet_addr("127.0.0.1")}, {}};
            if (connect(link, reinterpret_cast<const SOCKADDR*>(&address), sizeof address) != 0) _exit(1);
            installCrashHandler(__builtin_frame_address(0));
            setCrashSocket(link);
            fail(link);
            _exit(0);
        }
        int status = -1;
        EXPECT_TRUE(
            testdesk::waitUntil([&] { return waitpid(process, &status, WNOHANG) == process; }, 10000));
        std::stringstream text;
        text << std::ifstream(file).rdbuf();
        std::remove(file.c_str());
        log = text.str();
        return WIFSIGNALED(status) ? WTERMSIG(status) : 0;
    }
    std::string getReport() const {
        return {reinterpret_cast<const char*>(router.crashReport.begin()), router.crashReport.size()};
    }

    DemoRouter router;
    std::string log;
};

TEST_F(CrashReport, TellsTheRouterAndTheLogWhyAndEndsAsEver) {
    const struct {
        void (*fail)();
        int signal;
        const char* name;
    } crashes[] = {
        {writeToNowhere, SIGSEGV, "ACCESS VIOLATION EXCEPTION at address: "},
        {jumpToNowhere, SIGSEGV, "ACCESS VIOLATION EXCEPTION at address: 0000000000000000\n"},
        {divideByZero, SIGFPE, "INT DIVIDE BY ZERO EXCEPTION at address: "},
        {[] { recurse(0); }, SIGSEGV, "STACK OVERFLOW EXCEPTION at address: "},
        {[] { check(false); }, SIGABRT, "UNKNOWN EXCEPTION 00000006 at address: "},
        {[] { std::terminate(); }, SIGABRT, "UNKNOWN EXCEPTION 00000006 at address: "},
        {[] { raise(SIGSEGV); }, SIGSEGV, "ACCESS VIOLATION EXCEPTION at address: "},
    };
    char length = 100;
    for (const auto& crash : crashes) {
        router.crashReport.clear();
        const char partOfChunk[] = {++length, 1, 'h', 'a', 'l', 'f'};
        const int signal = run(router.getPort(), [&](SOCKET link) {
            send(link, partOfChunk, sizeof partOfChunk, 0);
            crash.fail();
        });
        EXPECT_EQ(signal, crash.signal) << crash.name;
        const std::string report = getReport();
        EXPECT_TRUE(report.starts_with(crash.name)) << report;
        EXPECT_TRUE(log.ends_with("\n" + report.substr(0, report.size() - 1))) << log;
        EXPECT_EQ(report.back(), '\0') << "the report has no end";
        EXPECT_EQ(report.find("backtrace:\n\n"), std::string::npos) << report;
        EXPECT_NE(report.find("    libc.so.6\n"), std::string::npos) << report;
    }
}

TEST_F(CrashReport, KeepsWhatTheUserTyped) {
    run(router.getPort(), [&](SOCKET) {
        messageRingIndex = 2;
        messageRing[0] = {0xabc, WM_CHAR, 's', 1};
        messageRing[1] = {0xabc, WM_TIMER, 5, 6};
        messageRing[15] = {};
        std::abort();
    });
    EXPECT_NE(log.find("\nlocal msgs:\n"
                       "wnd=00000abc msg=00000113, wParam=00000005, lParam=00000006\n"
                       "wnd=00000abc msg=00000102, wParam=00000000, lParam=00000000\n"
                       "\ncode:\n"),
              std::string::npos)
        << log;
}

// A socket that waits for a client at the address.
SOCKET waitAt(SOCKADDR_IN& address) {
    const SOCKET waiting = socket(AF_INET, SOCK_STREAM, 0);
    address = {AF_INET, 0, {inet_addr("127.0.0.1")}, {}};
    int size = sizeof address;
    bind(waiting, reinterpret_cast<SOCKADDR*>(&address), size);
    listen(waiting, 1);
    getsockname(waiting, reinterpret_cast<SOCKADDR*>(&address), &size);
    return waiting;
}

TEST_F(CrashReport, GoesOutInChunksOfItsChannel) {
    SOCKADDR_IN address;
    const SOCKET waiting = waitAt(address), link = socket(AF_INET, SOCK_STREAM, 0);
    ASSERT_EQ(connect(link, reinterpret_cast<const SOCKADDR*>(&address), sizeof address), 0);
    const SOCKET router = accept(waiting, nullptr, nullptr);
    setCrashSocket(link);
    const std::string most(255, 'x');
    for (const std::string& text : {std::string(), most, most + "y"}) sendCrashData(text.data(), text.size());
    setCrashSocket(INVALID_SOCKET);
    closesocket(link);
    std::string received(1000, 0);
    int length = 0;
    while (const int count = recv(router, &received[length], 1000 - length, 0)) {
        ASSERT_GT(count, 0);
        length += count;
    }
    EXPECT_EQ(received.substr(0, length), "\xFF\4" + most + "\xFF\4" + most + "\1\xFFy");
    closesocket(router);
    closesocket(waiting);
}

TEST_F(CrashReport, DoesntWaitForARouterThatReadsNoMore) {
    SOCKADDR_IN address;
    const SOCKET deaf = waitAt(address);
    const int signal = run(ntohs(address.sin_port), [&](SOCKET link) {
        const std::string much(1 << 24, 'x');
        sendLastWords(link, much.data(), much.size(), 100);
        std::abort();
    });
    EXPECT_EQ(signal, SIGABRT);
    EXPECT_NE(log.find("\ncode:\n"), std::string::npos) << log;
    closesocket(deaf);
}

} // namespace
