/*
 * Looks up hosts without blocking the caller. `start` records the request under a handle and
 * resolves it on a thread of its own; runInLoop then brings the answer to the main thread, where
 * `finish` fills the caller's buffer and posts the message. The shared state in lookUps() has no
 * lock, so only the main thread may touch it, and the threads work on copies of the handle and the
 * key. Once a test has added a host, the added hosts replace the system's resolver.
 */
#include <algorithm>
#include <cerrno>
#include <cstring>
#include <map>
#include <optional>
#include <string>
#include <sys/types.h>
#include <sys/uio.h>
#include <thread>
#include <utility>
#include <vector>

#include "platform/desktop.h"
#include "platform/handles.h"
#include "platform/loop.h"
#include "platform/sockets.h"

// The system's header declares names that sockets.h declares too, so it gets a namespace of its own.
namespace sys {
#include <netdb.h>
}

namespace {

struct Host {
    std::string name;
    DWORD address = 0;
    int error = 0;
};

struct LookUp {
    HWND window;
    UINT message;
    char* buffer; // the caller's buffer, valid until the answer comes or the look-up is cancelled
    int size;
    std::optional<Host> answer; // waits here while a test holds the look-ups (holdLookUps)
    bool answered = false;
};

struct LookUps {
    std::map<HANDLE, LookUp> started; // an answered one can be cancelled while its answer is in the queue
    std::vector<Host> known;          // the hosts that tests have added
    bool held = false;
};

LookUps& lookUps() {
    static auto& lookUps = *new LookUps;
    return lookUps;
}

// Writes a HOSTENT into the buffer, followed by all that it points to. Returns 0 or an error number.
int fill(char* buffer, int size, const Host& host) {
    struct {
        HOSTENT entry;
        char* addresses[2];
        char* aliases[1];
        DWORD address;
    } record{};
    char* name = buffer + sizeof record;
    // A negative size counts as 0. The name "box" needs sizeof record + 4 bytes, with its closing
    // zero.
    if (sizeof record + host.name.size() + 1 > static_cast<size_t>(std::max(size, 0))) return WSAENOBUFS;
    // Gives the address that a member will have in the caller's buffer: the same offset, counted
    // from `buffer`. Pointers into `record` itself would dangle after the return.
    auto place = [&](auto& member) {
        return buffer + (reinterpret_cast<char*>(&member) - reinterpret_cast<char*>(&record));
    };
    record.entry = {name, reinterpret_cast<char**>(place(record.aliases)), AF_INET, 4,
                    reinterpret_cast<char**>(place(record.addresses))};
    // addresses[1] and aliases[0] stay null from the initialization and end their lists.
    record.addresses[0] = place(record.address);
    record.address = host.address;
    memcpy(buffer, &record, sizeof record);
    memcpy(name, host.name.c_str(), host.name.size() + 1);
    return 0;
}

void finish(HANDLE handle, const Host& host) {
    auto found = lookUps().started.find(handle);
    // A cancelled look-up has no entry any more. Its buffer may be gone, so nothing may be
    // written.
    if (found == lookUps().started.end()) return;
    LookUp& lookUp = found->second;
    if (lookUps().held) {
        lookUp.answer = host;
        return;
    }
    lookUp.answered = true;
    int error = host.error ? host.error : fill(lookUp.buffer, lookUp.size, host);
    // The error number goes into the upper half of lParam; 0 there means that the buffer is
    // filled.
    PostMessageA(lookUp.window, lookUp.message, handle, static_cast<long>(error) << 16);
}

Host resolve(const std::string& name) {
    sys::addrinfo wanted{}, *found = nullptr;
    wanted.ai_family = AF_INET;
    // Any failure of the resolver is reported as an unknown host. The hint AF_INET limits the
    // results to IPv4, so the first one fits a SOCKADDR_IN.
    if (sys::getaddrinfo(name.c_str(), nullptr, &wanted, &found) != 0) return {name, 0, WSAHOST_NOT_FOUND};
    SOCKADDR_IN address;
    memcpy(&address, found->ai_addr, sizeof address);
    sys::freeaddrinfo(found);
    return {name, address.sin_addr.s_addr, 0};
}

Host resolve(DWORD address) {
    SOCKADDR_IN socketAddress{AF_INET, 0, {address}, {}};
    char name[NI_MAXHOST];
    // NI_NAMEREQD makes an address without a name fail; otherwise its digits would come back as
    // the name.
    int error = sys::getnameinfo(reinterpret_cast<const sys::sockaddr*>(&socketAddress), sizeof socketAddress,
                                 name, sizeof name, nullptr, 0, NI_NAMEREQD);
    return error ? Host{"", address, WSAHOST_NOT_FOUND} : Host{name, address, 0};
}

bool isKnownAs(const Host& host, const std::string& name) { return host.name == name; }
bool isKnownAs(const Host& host, DWORD address) { return host.address == address; }

// Drops the look-ups whose message has been taken from the queue. Unanswered ones must stay, or
// `finish` would discard their answers, and those with a message still queued stay so that they
// can be cancelled.
void forgetFinished() {
    std::erase_if(lookUps().started, [](const auto& started) {
        const auto& [handle, lookUp] = started;
        return lookUp.answered && !isPosted(lookUp.window, lookUp.message, handle);
    });
}

template<class Key> HANDLE start(HWND window, UINT message, Key key, char* buffer, int size) {
    forgetFinished();
    const HANDLE handle = newHandleFor(lookUps().started);
    lookUps().started[handle] = {window, message, buffer, size, {}};
    if (lookUps().known.empty()) {
        std::thread([handle, key] {
            // `resolve` runs here on the thread, while the inner callback is being made; only
            // `finish` runs in the loop.
            runInLoop([handle, host = resolve(key)] { finish(handle, host); });
        }).detach();
        return handle;
    }
    // Without a match the host is unknown. Of several matches the last one added wins.
    Host host{"", 0, WSAHOST_NOT_FOUND};
    for (const Host& known : lookUps().known)
        if (isKnownAs(known, key)) host = known;
    // Goes through the loop even though the answer is known, so that the caller has the handle
    // before the message comes.
    runInLoop([handle, host] { finish(handle, host); });
    return handle;
}

} // namespace

HANDLE WSAAsyncGetHostByName(HWND window, UINT message, const char* name, char* buffer, int size) {
    // The name is copied, so the caller may free it at once, unlike the buffer.
    return start(window, message, std::string(name), buffer, size);
}

HANDLE WSAAsyncGetHostByAddr(HWND window, UINT message, const char* address, int length, int family,
                             char* buffer, int size) {
    if (length != 4 || family != AF_INET) {
        SetLastError(WSAEINVAL);
        return 0;
    }
    DWORD number;
    memcpy(&number, address, sizeof number);
    return start(window, message, number, buffer, size);
}

int WSACancelAsyncRequest(HANDLE handle) {
    // Without the entry, a thread that is still resolving has its answer dropped by `finish`. An
    // answer already posted is removed below, so no message follows the cancelling.
    auto lookUp = lookUps().started.extract(handle);
    if (!lookUp) {
        SetLastError(WSAEINVAL);
        return SOCKET_ERROR;
    }
    removePosted(lookUp.mapped().window, lookUp.mapped().message, handle);
    return 0;
}

void addTestHost(const char* name, const char* address, int error) {
    lookUps().known.push_back({name, inet_addr(address), error});
}

void holdLookUps(bool hold) {
    // Must be set before the loop, or `finish` would only store the answers again.
    lookUps().held = hold;
    for (auto& [handle, lookUp] : lookUps().started)
        if (!hold && lookUp.answer) finish(handle, *std::exchange(lookUp.answer, {}));
}
