#pragma once

#include "api/connection/routerlink.h"
#include "platform/sockets.h"
#include "wtk/events.h"

// The link over one TCP connection. It connects to a dotted address, or takes over the socket that the host
// program has connected (run option "rfile"). What is written meanwhile goes out as soon as the connection is
// up.
class TcpLink : public RouterLink {
public:
    TcpLink();
    ~TcpLink() override;

    string getAddress() override { return address; }
    unsigned getPort() override { return port; }
    void connect(const string& address) override;
    void close(bool graceful, const string& reason) override;
    void write(unsigned channel, const unsigned char* data, unsigned length) override;

private:
    void takeOver();
    void startConnecting();
    void fail(const string& logLine, const string& reason);
    void connected();

    void onSocketEvent(MsgEvent* event);
    void read();
    void flush();

    Reference<IWindow> eventWindow;
    SOCKET socket = INVALID_SOCKET;
    bool connecting = true; // what is written only waits
    bool closeWhenFlushed = false;
    string address;
    unsigned port = 8291;
};
