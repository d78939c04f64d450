// How long the client's terminal takes for a long coloured text, beside xterm on the same display, how soon
// Ctrl+C gets through meanwhile, and how much memory the client has needed. This program is the router; the
// client is the one that people start, with a layout in which a terminal is open.

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <sstream>
#include <thread>

#include "base/log.h"
#include "demo/router.h"
#include "platform/memory.h"
#include "wtk/persist/settings.h"

namespace {

constexpr unsigned long long megabytes = 50;
// 50 << 20 is 52,428,800 bytes, which fits the 32-bit counts of the acknowledgements.
constexpr unsigned long long size = megabytes << 20;
enum : unsigned { TERM_LOGIN = 0xA0065, TERM_DATA = 0xA0067 };

double now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

void run(const std::string& command) {
    if (std::system(command.c_str()) != 0) std::fprintf(stderr, "failed: %s\n", command.c_str());
}

// What the router keeps for a user who has left a terminal open.
void writeLayout(const std::string& path) {
    unsigned id;
    // The window's settings come first because their id is needed below, where settings 0 refer to
    // it as open.
    IMessage* window = getSettings(noSettings, &id, 1);
    window->set("type", "terminal");
    window->set("subtype", packData(0u));
    window->set("bounds", packArray16({10, 10, 620, 360}));
    getSettings(0, nullptr, 0)->set("open", packData(id));

    vector<nv::bytes> blobs;
    saveSettings(blobs);
    nv::message preferences;
    preferences.setString(1, "admin");
    preferences.setRawArray(1, blobs);
    nv::bytes flat;
    preferences.flatten(flat);
    // The file begins with the length as a raw unsigned in the machine's byte order, and the
    // flattened message follows.
    const unsigned length = flat.size();
    std::ofstream file(path, std::ios::binary);
    file.write(reinterpret_cast<const char*>(&length), sizeof length);
    file.write(reinterpret_cast<const char*>(flat.begin()), length);
}

double measureXterm(const std::string& folder) {
    const std::string text = folder + "/text", time = folder + "/time";
    std::ofstream file(text, std::ios::binary);
    const string& lines = colouredText();
    for (unsigned long long left = size; left;) {
        // The coloured lines are repeated, and the last piece is cut so that the file has exactly
        // the wanted size.
        const auto piece = std::min<unsigned long long>(left, lines.size());
        file.write(lines.begin(), std::streamsize(piece));
        left -= piece;
    }
    // Closing writes out what is still buffered; otherwise xterm could be given a shorter text.
    file.close();
    // The shell inside xterm takes both times, so the start of xterm is not counted. The command
    // returns when xterm closes, and by then the time has been written.
    run("xterm -e sh -c 'from=$(date +%s%N); cat " + text + "; echo $(($(date +%s%N) - from)) >" + time +
        "' 2>/dev/null");
    double nanoseconds = 0;
    std::ifstream(time) >> nanoseconds;
    return nanoseconds / 1e9;
}

class Client {
public:
    explicit Client(const std::string& layout) {
        router.preferencesFile = layout.c_str();
        const std::string address = "127.0.0.1:" + std::to_string(router.getPort());
        // Text still in the buffer would be copied by fork and printed a second time when the
        // child reopens stdout.
        std::fflush(stdout);
        process = fork();
        if (process != 0) return;
        if (!std::freopen("/dev/null", "r", stdin) || !std::freopen("/dev/null", "w", stdout)) _exit(1);
        execl(GRADEK, "gradek", address.c_str(), nullptr);
        // Reached only if execl fails. _exit keeps the child from running the benchmark's own exit
        // handlers.
        _exit(1);
    }
    ~Client() {
        // The router is a member and is destroyed after this body, so it outlives the client that
        // is connected to it.
        kill(process, SIGTERM);
        waitpid(process, nullptr, 0);
    }

    // Runs the router until the terminal sends a request that meets the condition.
    template<class Condition> void waitFor(Condition condition) {
        for (MSG message; GetMessageA(&message, 0, 0, 0);) {
            DispatchMessageA(&message);
            vector<DemoRouter::Asked> asked;
            // The list is emptied before it is searched, so no request is looked at twice.
            // Requests that came in the same batch after the matching one are dropped.
            asked.swap(router.asked);
            for (const auto& request : asked)
                if (request.path == Path{76} && condition(request)) return;
        }
    }
    void waitForKey(unsigned char key) {
        waitFor([=](const DemoRouter::Asked& asked) {
            const nv::bytes& keys = *asked.message.findRaw(2);
            // Several keys can come in one request, so the key is searched for among them.
            return std::find(keys.begin(), keys.end(), key) != keys.end();
        });
    }
    // The acknowledged count is a running total, so callers add what they expect to the last total
    // they know. The result can be higher than the count asked for.
    unsigned waitForAcknowledgement(unsigned count) {
        unsigned received = 0;
        waitFor([&](const DemoRouter::Asked& asked) {
            received = asked.message.getU32(3);
            return asked.command == TERM_DATA && received >= count;
        });
        return received;
    }
    void waitForTerminal() {
        waitFor([](const DemoRouter::Asked& asked) { return asked.command == TERM_LOGIN; });
        received = waitForAcknowledgement(1);
        // What is typed at once is taken for text that was meant for another program.
        std::this_thread::sleep_for(std::chrono::seconds(1));
    }

    double measureText() {
        type();
        // type() returns once Enter has reached the router, so the typing is not part of the time.
        const double start = now();
        received = waitForAcknowledgement(received + unsigned(size));
        return now() - start;
    }
    double measureInterrupt() {
        type();
        // A quarter of the text, 13,107,200 bytes, is acknowledged before the key is pressed, so
        // the interrupt has to get through while text is streaming. The total in received must be
        // up to date, so measureText or waitForTerminal has to come before.
        waitForAcknowledgement(received + unsigned(size / 4));
        const double start = now();
        // The start of xdotool counts in the result. It runs in the background because the key can
        // arrive only while this process serves as the router.
        run("xdotool key ctrl+c &");
        waitForKey(3);
        return now() - start;
    }
    std::string getMemory() const {
        std::ifstream status("/proc/" + std::to_string(process) + "/status");
        // VmHWM is the peak of resident memory. Cutting at the first digit other than zero drops
        // the label and the blanks but keeps the unit, as in "123456 kB". The entry in /proc needs
        // a living client, so this must be called before the destructor.
        for (std::string line; std::getline(status, line);)
            if (line.starts_with("VmHWM")) return line.substr(line.find_first_of("123456789"));
        return "?";
    }

private:
    void type() {
        run("xdotool type 'print " + std::to_string(megabytes) + "M\r' &");
        waitForKey('\r');
    }

    DemoRouter router;
    pid_t process;
    unsigned received = 0;
};

} // namespace

int main() {
    alarm(300); // gives up if the client has died and the router waits in vain
    char folder[] = "/tmp/terminal-speed-XXXXXX";
    if (!mkdtemp(folder)) return 1;
    cout.rdbuf(nullptr);
    setDisplay(std::make_unique<MemoryDisplay>());
    const std::string layout = std::string(folder) + "/layout";
    writeLayout(layout);

    std::printf("%llu MB of coloured text\n", megabytes);
    const double xterm = measureXterm(folder);
    std::printf("xterm, from a file        %6.2f s\n", xterm);
    {
        // The inner block stops the client before the folder with its layout is removed.
        Client client(layout);
        client.waitForTerminal();
        const double text = client.measureText();
        std::printf("the client, from a router %6.2f s, %.1f times as fast\n", text, xterm / text);
        std::printf("Ctrl+C gets through in    %6.0f ms\n", client.measureInterrupt() * 1000);
        std::printf("the client's memory       %s at most\n", client.getMemory().c_str());
    }
    run("rm -r " + std::string(folder));
}
