#pragma once

#include "api/connection/routerlink.h"

// The link over one TCP connection. It connects to a dotted address, or takes over the socket that the host
// program has connected (run option "rfile"). What is written while it connects goes out as soon as the
// connection is up.
class TcpLink : public RouterLink {
public:
    unsigned getPort() override { return port; }
    void connect(const string& address) override;
    void write(unsigned channel, const unsigned char* data, unsigned length) override;

private:
    void takeOver();
    void startConnecting();
    void fail(const string& logLine, const string& reason);
    void connected();

    void handleEvents(int events) override;
    void read();
    void flush();
    void endOutput() override;

    bool connecting = true; // while true, writes are only buffered
    unsigned port = 8291;
};
