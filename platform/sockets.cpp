#include "platform/sockets.h"

#include <cerrno>
#include <cstring>
#include <ctime>
#include <fcntl.h>
#include <poll.h>
#include <sys/ioctl.h>
#include <sys/types.h>
#include <sys/uio.h>
#include <unistd.h>
#include <unordered_map>
#include <utility>

#include "platform/desktop.h"
#include "platform/loop.h"
#include "platform/testing.h"

// The system's socket calls have the same names as ours, so they get a namespace of their own.
namespace sys {
#include <netinet/tcp.h>
#include <sys/socket.h>
} // namespace sys
#undef FIONBIO // ours has another number

namespace {

// What a socket reports, to whom, and what it has reported already.
struct Watch {
    HWND window;
    UINT message;
    long events;      // the events asked for, less those that come only once and have come
    bool readPosted;  // FD_READ was posted, and is not posted again before the next receive
    bool writePosted; // FD_WRITE was posted, and is not posted again before a send finds no room
    bool hasEnd;      // a TCP connection, which the peer can close
};

WORD broadcastPort = 0;

std::unordered_map<SOCKET, Watch>& watches() {
    static auto& watches = *new std::unordered_map<SOCKET, Watch>;
    return watches;
}

int toSocketError(int systemError) {
    static constexpr std::pair<int, int> numbers[] = {
        {EAGAIN, WSAEWOULDBLOCK},       {EINPROGRESS, WSAEWOULDBLOCK},     {EMSGSIZE, WSAEMSGSIZE},
        {EADDRINUSE, WSAEADDRINUSE},    {EADDRNOTAVAIL, WSAEADDRNOTAVAIL}, {ENETDOWN, WSAENETDOWN},
        {ENETUNREACH, WSAENETUNREACH},  {ECONNRESET, WSAECONNRESET},       {EPIPE, WSAECONNRESET},
        {ENOBUFS, WSAENOBUFS},          {ETIMEDOUT, WSAETIMEDOUT},         {ECONNREFUSED, WSAECONNREFUSED},
        {EHOSTUNREACH, WSAEHOSTUNREACH}};
    for (auto [error, number] : numbers)
        if (error == systemError) return number;
    return systemError == 0 ? 0 : WSAEINVAL;
}

template<class Result> Result answer(Result result) {
    if (result == Result(-1)) SetLastError(toSocketError(errno));
    return result;
}

int getOption(SOCKET socket, int option) {
    int value = 0;
    socklen_t size = sizeof value;
    sys::getsockopt(socket, SOL_SOCKET, option, &value, &size);
    return value;
}

void post(SOCKET socket, const Watch& watch, long event, int error = 0) {
    PostMessageA(watch.window, watch.message, socket, event | static_cast<long>(error) << 16);
}

// Reports that data has arrived, or that the peer has closed; the close only when nothing is left to read.
void reportArrival(SOCKET socket, Watch& watch) {
    char next;
    ssize_t count = watch.hasEnd ? sys::recv(socket, &next, 1, sys::MSG_PEEK | sys::MSG_DONTWAIT) : 1;
    if (count < 0 && errno == EAGAIN) return;
    if (count > 0) {
        watch.readPosted = true;
        if (const long event = watch.events & (FD_READ | FD_ACCEPT)) post(socket, watch, event);
        return;
    }
    int error = count < 0 ? toSocketError(errno) : 0;
    if (watch.events & FD_CLOSE) post(socket, watch, FD_CLOSE, error);
    watch.events &= ~(FD_READ | FD_CLOSE);
}

void report(SOCKET socket, short ready);

// Watches only for the events that are still to be reported: the loop calls back again and again for as long
// as a watched state lasts.
void watchForNews(SOCKET socket, const Watch& watch) {
    short bits = 0;
    if (watch.events & (FD_READ | FD_ACCEPT | FD_CLOSE) && !watch.readPosted) bits |= POLLIN;
    if (watch.events & FD_CONNECT || (watch.events & FD_WRITE && !watch.writePosted)) bits |= POLLOUT;
    if (bits)
        watchDescriptor(socket, bits, [socket](short ready) { report(socket, ready); });
    else
        unwatchDescriptor(socket);
}

void report(SOCKET socket, short ready) {
    auto found = watches().find(socket);
    if (found == watches().end()) return;
    Watch& watch = found->second;
    if (watch.events & FD_CONNECT) {
        const int error = toSocketError(getOption(socket, SO_ERROR));
        post(socket, watch, FD_CONNECT, error);
        watch.events = error ? 0 : watch.events & ~FD_CONNECT; // no events follow a failed connect
    } else {
        if (ready & ~POLLOUT && !watch.readPosted) reportArrival(socket, watch);
        if (ready & POLLOUT && watch.events & FD_WRITE && !watch.writePosted) {
            watch.writePosted = true;
            post(socket, watch, FD_WRITE);
        }
    }
    watchForNews(socket, watch);
}

// Lets an event be posted again: FD_READ after a receive, FD_WRITE after a send that found no room.
void renew(SOCKET socket, bool Watch::*posted) {
    auto found = watches().find(socket);
    if (found == watches().end() || !(found->second.*posted)) return;
    found->second.*posted = false;
    watchForNews(socket, found->second);
}

} // namespace

SOCKET socket(int family, int type, int protocol) {
    if (testdesk::takeFailure("socket")) return INVALID_SOCKET;
    const SOCKET made = answer<SOCKET>(sys::socket(family, type | sys::SOCK_CLOEXEC, protocol));
    int on = 1; // TCP_NODELAY: callers send whole messages, and none should wait for the next
    if (type == SOCK_STREAM) sys::setsockopt(made, SOL_TCP, TCP_NODELAY, &on, sizeof on);
    return made;
}

int connect(SOCKET socket, const SOCKADDR* address, int size) {
    return answer(sys::connect(socket, reinterpret_cast<const sys::sockaddr*>(address), size));
}

int bind(SOCKET socket, const SOCKADDR* address, int size) {
    int on = 1; // a server that starts again gets its port back at once
    sys::setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    return answer(sys::bind(socket, reinterpret_cast<const sys::sockaddr*>(address), size));
}

int listen(SOCKET socket, int waiting) { return answer(sys::listen(socket, waiting)); }

SOCKET accept(SOCKET socket, SOCKADDR* peer, int* size) {
    SOCKET accepted = answer<SOCKET>(sys::accept4(socket, reinterpret_cast<sys::sockaddr*>(peer),
                                                  reinterpret_cast<socklen_t*>(size), sys::SOCK_CLOEXEC));
    renew(socket, &Watch::readPosted);
    return accepted;
}

int getsockname(SOCKET socket, SOCKADDR* address, int* size) {
    return answer(sys::getsockname(socket, reinterpret_cast<sys::sockaddr*>(address),
                                   reinterpret_cast<socklen_t*>(size)));
}

int shutdown(SOCKET socket, int how) { return answer(sys::shutdown(socket, how)); }

int countUnconfirmed(SOCKET socket) {
    int count = 0;
    return ioctl(socket, TIOCOUTQ, &count) == 0 ? count : 0;
}

int closesocket(SOCKET socket) {
    if (watches().erase(socket)) unwatchDescriptor(socket);
    return answer(close(socket));
}

int send(SOCKET socket, const char* data, int size, int flags) {
    int count = answer<int>(sys::send(socket, data, size, flags | sys::MSG_NOSIGNAL));
    if (count == SOCKET_ERROR && GetLastError() == WSAEWOULDBLOCK) renew(socket, &Watch::writePosted);
    return count;
}

int recv(SOCKET socket, char* buffer, int size, int flags) {
    int count = answer<int>(sys::recv(socket, buffer, size, flags));
    renew(socket, &Watch::readPosted);
    return count;
}

int sendto(SOCKET socket, const char* data, int size, int flags, const SOCKADDR* to, int toSize) {
    SOCKADDR_IN target;
    memcpy(&target, to, sizeof target);
    if (broadcastPort && target.sin_addr.s_addr == INADDR_NONE)
        target = {AF_INET, htons(broadcastPort), {inet_addr("127.0.0.1")}, {}};
    return answer<int>(sys::sendto(socket, data, size, flags | sys::MSG_NOSIGNAL,
                                   reinterpret_cast<const sys::sockaddr*>(&target), toSize));
}

int recvfrom(SOCKET socket, char* buffer, int size, int flags, SOCKADDR* from, int* fromSize) {
    int count = answer<int>(sys::recvfrom(socket, buffer, size, flags | sys::MSG_TRUNC,
                                          reinterpret_cast<sys::sockaddr*>(from),
                                          reinterpret_cast<socklen_t*>(fromSize)));
    renew(socket, &Watch::readPosted);
    if (count <= size) return count;
    SetLastError(WSAEMSGSIZE); // a packet is taken whole or not at all
    return SOCKET_ERROR;
}

// Waits until the socket is ready for the event, or until `milliseconds` have passed since `start`.
static bool awaitSocket(SOCKET socket, short event, const timespec& start, int milliseconds) {
    timespec now;
    clock_gettime(CLOCK_MONOTONIC, &now);
    const long passed = (now.tv_sec - start.tv_sec) * 1000 + (now.tv_nsec - start.tv_nsec) / 1000000;
    pollfd wait{static_cast<int>(socket), event, 0};
    return passed < milliseconds && poll(&wait, 1, milliseconds - passed) > 0;
}

bool sendLastWords(SOCKET socket, const char* data, int size, int milliseconds) {
    timespec start;
    clock_gettime(CLOCK_MONOTONIC, &start);
    while (size > 0) {
        if (!awaitSocket(socket, POLLOUT, start, milliseconds)) return false;
        ssize_t count = sys::send(socket, data, size, sys::MSG_NOSIGNAL | sys::MSG_DONTWAIT);
        if (count < 0 && errno != EAGAIN && errno != EINTR) return false;
        if (count > 0) data += count, size -= count;
    }
    return true;
}

// Reads until the peer hangs up: closing a socket that has unread data discards what it still had to send.
void awaitLastWords(SOCKET socket, int milliseconds) {
    timespec start;
    clock_gettime(CLOCK_MONOTONIC, &start);
    sys::shutdown(socket, sys::SHUT_WR);
    char unread[4096];
    while (awaitSocket(socket, POLLIN, start, milliseconds) &&
           sys::recv(socket, unread, sizeof unread, sys::MSG_DONTWAIT) > 0) {
    }
}

int ioctlsocket(SOCKET socket, long command, DWORD* argument) {
    int flags = command == FIONBIO ? fcntl(socket, F_GETFL) : (errno = EINVAL, -1);
    if (flags < 0) return answer(SOCKET_ERROR);
    return answer(fcntl(socket, F_SETFL, *argument ? flags | O_NONBLOCK : flags & ~O_NONBLOCK));
}

int WSAAsyncSelect(SOCKET socket, HWND window, UINT message, long events) {
    DWORD on = 1;
    if (ioctlsocket(socket, FIONBIO, &on) != 0) return SOCKET_ERROR;
    Watch& watch = watches()[socket];
    const bool isConnection = getOption(socket, SO_TYPE) == SOCK_STREAM && !(events & FD_ACCEPT);
    watch = {window, message, events, false, false, isConnection};
    watchForNews(socket, watch);
    return 0;
}

int WSAGetLastError() { return static_cast<int>(GetLastError()); }

void redirectBroadcasts(WORD port) { broadcastPort = port; }
