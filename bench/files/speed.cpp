// How fast a file of 100 MB goes to the demo router and comes back, beside a bare exchange of pieces of the
// same size over the loopback, and how much memory the client needs for it. This program is the client, on a
// desktop in memory; the router and the other end of the bare exchange are processes of their own. It matters
// much whether those processes share the client's processor, as on a busy machine, so both cases are
// measured.

#include <malloc.h>
#include <sched.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <climits>
#include <cstdio>
#include <fstream>

#include "api/services.h"
#include "app/application.h"
#include "base/client.h"
#include "base/log.h"
#include "demo/router.h"
#include "gen/service/cservice.h"
#include "gen/service/typeservice.h"
#include "menus/files/download.h"
#include "menus/files/upload.h"
#include "menus/menus.h"
#include "platform/memory.h"
#include "tests/client.h"
#include "tests/scratchfolder.h"
#include "wtk/winmgr/mainloop.h"

namespace {

constexpr unsigned megabytes = 100, size = megabytes << 20, piece = FileTransfer::pieceSize;
constexpr int rounds = 5; // the fastest round is reported

template<class Work> double timeOf(Work work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void pin(pid_t process, int processor) {
    cpu_set_t only;
    CPU_ZERO(&only);
    CPU_SET(processor, &only);
    if (sched_setaffinity(process, sizeof only, &only) != 0)
        std::printf("(there is no processor %d)\n", processor);
}

// A process that says on which port it serves, and is ended with this object.
class Server {
public:
    template<class Serve> explicit Server(Serve serve) {
        int ends[2];
        check(pipe(ends) == 0);
        process = fork();
        if (process == 0) {
            serve([&](unsigned ownPort) { check(write(ends[1], &ownPort, sizeof ownPort) > 0); });
            _exit(0);
        }
        check(read(ends[0], &port, sizeof port) == sizeof port);
    }
    ~Server() {
        kill(process, SIGTERM);
        waitpid(process, nullptr, 0);
    }

    unsigned port = 0;
    pid_t process;
};

// The bare exchange: a piece one way, and a few bytes back.

constexpr int receiptSize = 32;
char buffer[piece];

bool receive(SOCKET from, int wanted) {
    for (int count = 0; wanted > 0; wanted -= count)
        if ((count = recv(from, buffer, wanted, 0)) <= 0) return false;
    return true;
}

SOCKADDR_IN loopback(unsigned port) { return {AF_INET, htons(WORD(port)), {inet_addr("127.0.0.1")}, {}}; }

const auto serveBare = [](auto tellPort) {
    const SOCKET server = socket(AF_INET, SOCK_STREAM, 0);
    SOCKADDR_IN address = loopback(0);
    int length = sizeof address;
    bind(server, reinterpret_cast<SOCKADDR*>(&address), length);
    getsockname(server, reinterpret_cast<SOCKADDR*>(&address), &length);
    listen(server, 1);
    tellPort(ntohs(address.sin_port));
    for (const SOCKET client = accept(server, nullptr, nullptr); receive(client, piece);)
        send(client, buffer, receiptSize, 0);
};

SOCKET connectBare(unsigned port) {
    const SOCKET link = socket(AF_INET, SOCK_STREAM, 0);
    const SOCKADDR_IN address = loopback(port);
    check(connect(link, reinterpret_cast<const SOCKADDR*>(&address), sizeof address) == 0);
    return link;
}

void exchangeBare(SOCKET link) {
    for (unsigned sent = 0; sent < size; sent += piece)
        check(send(link, buffer, piece, 0) == int(piece) && receive(link, receiptSize));
}

// The router and the client

// The router's process never gives memory back to the system: otherwise an upload would mostly measure how
// long the system takes to supply 100 MB of new pages.
const auto serveRouter = [](auto tellPort) {
    mallopt(M_MMAP_MAX, 0);
    mallopt(M_TRIM_THRESHOLD, INT_MAX);
    setDisplay(std::make_unique<MemoryDisplay>());
    DemoRouter router;
    router.remembersRequests = false;
    tellPort(router.getPort());
    for (MSG message; GetMessageA(&message, 0, 0, 0);) DispatchMessageA(&message);
};

class Client {
public:
    explicit Client(unsigned port) {
        setDisplay(std::make_unique<MemoryDisplay>());
        setRunOption("rport", std::to_string(port).c_str());
        for (auto build : {identityService, resourcesService, filesService})
            getServiceManager()->addService(build());
        prepareApp(application);
        runUntil([] { return getMainWindow()->isShown(); });
        openWindow(getService(nullptr, "Files"), nullptr);
    }

    double upload(const std::string& path) {
        const Reference<FileUpload> upload = new FileUpload;
        upload->addPaths({}, {path.c_str()});
        return run(upload);
    }
    double download(const string& name, const std::string& original) {
        unsigned id = noID;
        runUntil([&] {
            for (const RouterFile& file : listFiles()) id = file.name == name ? file.id : id;
            return id != noID;
        });
        const Reference<FileDownload> download = new FileDownload;
        download->addObjects({id});
        const double seconds = run(download);
        const std::string compare = "cmp " + original + " " + download->getPaths()[0].c_str();
        check(download->hasArrived() && std::system(compare.c_str()) == 0);
        download->cleanUp();
        return seconds;
    }

private:
    template<class Condition> void runUntil(Condition condition) {
        while (!condition()) processMessage(application);
    }
    double run(FileTransfer* transfer) {
        return timeOf([&] {
            transfer->start();
            runUntil([&] { return !transfer->isRunning(); });
        });
    }

    IAppHooks* const application = createApplication("127.0.0.1", "admin", {});
};

long mostKilobytes() {
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);)
        if (line.starts_with("VmHWM:")) return std::atol(line.c_str() + 6);
    return 0;
}

std::string writeFile(const ScratchFolder& folder, const char* name, unsigned length) {
    std::ofstream file(folder / name, std::ios::binary);
    for (unsigned part = piece + 1; length > 0; length -= part)
        file << noise(part = std::min(length, part + 1));
    return folder / name;
}

} // namespace

int main() {
    alarm(300);
    cout.rdbuf(nullptr);
    const Server bareServer(serveBare), router(serveRouter);
    const ScratchFolder folder;
    const std::string small = writeFile(folder, "small", 1 << 20), large = writeFile(folder, "large", size);
    const SOCKET bareLink = connectBare(bareServer.port);
    Client client(router.port);
    client.upload(small);
    client.download("small", small);
    const long memoryBefore = mostKilobytes();

    std::printf("%u MB in pieces of %u bytes, in MB/s and as a part of the bare exchange\n", megabytes,
                piece);
    pin(0, 0);
    for (const int processor : {1, 0}) {
        pin(bareServer.process, processor);
        pin(router.process, processor);
        double bare = 1e9, up = 1e9, down = 1e9;
        for (int round = 0; round < rounds; ++round) {
            bare = std::min(bare, timeOf([&] { exchangeBare(bareLink); }));
            up = std::min(up, client.upload(large));
            down = std::min(down, client.download("large", large));
        }
        std::printf("%-16s bare %5.0f, up %5.0f (%.2f), down %5.0f (%.2f)\n",
                    processor ? "two processors:" : "one for both:", megabytes / bare, megabytes / up,
                    bare / up, megabytes / down, bare / down);
    }
    std::printf("the client's memory: at most %ld kB with 1 MB, %ld kB with %u MB\n", memoryBefore,
                mostKilobytes(), megabytes);
}
