#pragma once

#include "platform/types.h"

// TCP and UDP over IPv4, and host names. Nothing blocks: a socket tells its window what has become possible,
// by a message whose lParam holds one event in its low 16 bits and an error number above them. The rules that
// the links to routers rely on:
//  - WSAAsyncSelect replaces the set of events; a set of 0 ends them, but what was posted still arrives.
//  - FD_WRITE comes once after each WSAAsyncSelect, and again after a send that found no room.
//  - FD_READ comes again after each receive that left something unread; FD_ACCEPT likewise.
//  - FD_CLOSE comes once, after everything that the peer sent was read.

using SOCKET = std::uint32_t; // a plain number, which another program can hand over as text
constexpr SOCKET INVALID_SOCKET = 0xFFFFFFFF;
constexpr int SOCKET_ERROR = -1;

constexpr int AF_INET = 2, AF_INET6 = 23, SOCK_STREAM = 1, SOCK_DGRAM = 2;
constexpr int FD_READ = 1, FD_WRITE = 2, FD_ACCEPT = 8, FD_CONNECT = 0x10, FD_CLOSE = 0x20;
constexpr long FIONBIO = 0x8004667E;

struct IN_ADDR {
    DWORD s_addr; // network order, as all addresses and ports here
};

struct SOCKADDR {
    WORD sa_family;
    char sa_data[14];
};

struct SOCKADDR_IN {
    WORD sin_family;
    WORD sin_port;
    IN_ADDR sin_addr;
    char sin_zero[8];
};

struct SOCKADDR_IN6 {
    WORD sin6_family;
    WORD sin6_port;
    DWORD sin6_flowinfo;
    BYTE sin6_addr[16];
    DWORD sin6_scope_id;
};
static_assert(sizeof(SOCKADDR_IN) == 16 && sizeof(SOCKADDR_IN6) == 28);

// Sockets

SOCKET socket(int family, int type, int protocol);
int connect(SOCKET socket, const SOCKADDR* address, int size);
int bind(SOCKET socket, const SOCKADDR* address, int size);
int listen(SOCKET socket, int waiting);
SOCKET accept(SOCKET socket, SOCKADDR* peer, int* size);
int getsockname(SOCKET socket, SOCKADDR* address, int* size);
constexpr int SD_SEND = 1;
int shutdown(SOCKET socket, int how); // SD_SEND: the peer reads an end after what was sent
int closesocket(SOCKET socket);       // if the peer says anything more, what it hasn't got yet is dropped
int countUnconfirmed(SOCKET socket);  // bytes sent that the peer's system hasn't said it has

int send(SOCKET socket, const char* data, int size, int flags); // may send only a part
int recv(SOCKET socket, char* buffer, int size, int flags);
int sendto(SOCKET socket, const char* data, int size, int flags, const SOCKADDR* to, int toSize);
int recvfrom(SOCKET socket, char* buffer, int size, int flags, SOCKADDR* from, int* fromSize);

// For a process that is about to die. Both wait at most `milliseconds` for the peer, and are safe in a signal
// handler.
bool sendLastWords(SOCKET socket, const char* data, int size, int milliseconds); // true: all was sent
void awaitLastWords(SOCKET socket, int milliseconds); // waits until the peer hangs up

int ioctlsocket(SOCKET socket, long command, DWORD* argument);
int WSAAsyncSelect(SOCKET socket, HWND window, UINT message, long events);
int WSAGetLastError();

constexpr int WSAEINVAL = 10022, WSAEWOULDBLOCK = 10035, WSAEMSGSIZE = 10040, WSAEADDRINUSE = 10048,
              WSAEADDRNOTAVAIL = 10049, WSAENETDOWN = 10050, WSAENETUNREACH = 10051, WSAECONNRESET = 10054,
              WSAENOBUFS = 10055, WSAETIMEDOUT = 10060, WSAECONNREFUSED = 10061, WSAEHOSTUNREACH = 10065,
              WSAHOST_NOT_FOUND = 11001;

// Numbers and dotted texts

constexpr DWORD INADDR_NONE = 0xFFFFFFFF;

extern "C" { // the C library's functions; its headers would clash with the constants above
WORD htons(WORD) noexcept;
WORD ntohs(WORD) noexcept;
DWORD htonl(DWORD) noexcept;
DWORD ntohl(DWORD) noexcept;
DWORD inet_addr(const char* text) noexcept; // INADDR_NONE for anything but a dotted address
char* inet_ntoa(IN_ADDR address) noexcept;  // valid until the next call
}

// Host names. The answer comes as the given message: wParam is the look-up's handle, and HIWORD(lParam) the
// error. With error 0 the buffer begins with a HOSTENT, and all that it points to lies in the buffer too; the
// buffer must be aligned for a HOSTENT. After a cancel no message comes, and nothing writes into the buffer.

struct HOSTENT {
    char* h_name;
    char** h_aliases;
    short h_addrtype;
    short h_length;
    char** h_addr_list;
};

HANDLE WSAAsyncGetHostByName(HWND window, UINT message, const char* name, char* buffer, int size);
HANDLE WSAAsyncGetHostByAddr(HWND window, UINT message, const char* address, int length, int family,
                             char* buffer, int size);
int WSACancelAsyncRequest(HANDLE lookUp);

// For tests: once a host has been added, look-ups know the added hosts and no others. A look-up of the host
// fails with `error`, unless that is 0. While look-ups are held, no answer comes.
void addTestHost(const char* name, const char* address, int error = 0);
void holdLookUps(bool hold);

// For tests: broadcast packets go to this port of 127.0.0.1 instead.
void redirectBroadcasts(WORD port);
