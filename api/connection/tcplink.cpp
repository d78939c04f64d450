#include "api/connection/tcplink.h"

#include <cstdlib>

#include "base/client.h"
#include "base/log.h"

void TcpLink::connect(const string& newAddress) {
    address = newAddress;
    connecting = true;
    const string handedOver = getRunOption("rfile"), otherPort = getRunOption("rport");
    if (!otherPort.empty()) port = std::atoi(otherPort.c_str());
    socket = handedOver.empty() ? INVALID_SOCKET : SOCKET(std::atoi(handedOver.c_str()));
    if (socket == INVALID_SOCKET)
        startConnecting();
    else
        takeOver();
}

void TcpLink::takeOver() {
    cout << "was already connected s=" << socket << endl;
    connected();
}

void TcpLink::startConnecting() {
    socket = ::socket(AF_INET, SOCK_STREAM, 0);
    if (socket == INVALID_SOCKET) return fail("couldn't make a socket", "couldn't make a socket");
    const SOCKADDR_IN router{AF_INET, htons(static_cast<WORD>(port)), {inet_addr(address.c_str())}, {}};
    // Short forms and octal numbers could be read as another machine than the one that was meant.
    if (address != inet_ntoa(router.sin_addr))
        return fail("bad router address " + address, "bad router address");

    awaitEvents(FD_CONNECT);
    if (::connect(socket, reinterpret_cast<const SOCKADDR*>(&router), sizeof router) == SOCKET_ERROR &&
        WSAGetLastError() != WSAEWOULDBLOCK)
        close(false, wsaErrorText(WSAGetLastError()));
}

void TcpLink::fail(const string& logLine, const string& reason) {
    cout << logLine << endl;
    close(false, reason);
}

void TcpLink::connected() {
    connecting = false;
    setCrashSocket(socket);
    awaitEvents(FD_READ | FD_WRITE | FD_CLOSE);
    notifyStatus(ILinkStatusEvent::connected, "");
}

void TcpLink::handleEvents(int events) {
    if (events & FD_CONNECT) return connected();
    if (events & FD_CLOSE) return close(false, "peer closed connection");
    if (events & FD_READ) read();
    if (events & FD_WRITE) flush();
}

void TcpLink::read() {
    char buffer[65536]; // about the size of the largest message
    const int count = recv(socket, buffer, sizeof buffer, 0);
    if (count > 0) return parseChunks(reinterpret_cast<unsigned char*>(buffer), count);
    if (count < 0 && WSAGetLastError() != WSAEWOULDBLOCK)
        cout << "error while reading err=" << WSAGetLastError() << endl;
}

void TcpLink::flush() {
    while (!output.empty()) {
        const int count = send(socket, reinterpret_cast<const char*>(output.begin()), output.size(), 0);
        if (count == SOCKET_ERROR) {
            if (WSAGetLastError() == WSAEWOULDBLOCK) return;
            cout << "ERROR: while sending err=" << WSAGetLastError() << endl;
            return close(false, "peer closed connection");
        }
        output.erase(output.begin(), output.begin() + count);
    }
    if (closing) endOutput();
}

// The router reads to the end and hangs up. Closing the socket before that would discard what it doesn't have
// yet, as soon as it says anything.
void TcpLink::endOutput() {
    if (!connecting) shutdown(socket, SD_SEND);
}

void TcpLink::write(unsigned channel, const unsigned char* data, unsigned length) {
    const bool roomForMore = output.empty() && !connecting; // otherwise the next FD_WRITE sends the data
    if (queue(channel, data, length) && roomForMore) flush();
}
