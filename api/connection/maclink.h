#pragma once

#include "api/connection/macpacket.h"
#include "api/connection/routerlink.h"

// The link to a router that has no address but its MAC address. Its packets are broadcast, and each names the
// two machines and the link's number. The host program has opened the link, and hands over the socket and the
// byte counts so far (run option "macrfile"). Both sides count the bytes of their streams, and what isn't
// acknowledged is sent again.
class MacLink : public RouterLink {
public:
    MacLink();
    ~MacLink() override { stopTimer(); }

    unsigned getPort() override { return MacPacket::port; }
    void connect(const string& address) override;
    void write(unsigned channel, const unsigned char* data, unsigned length) override;

private:
    // A packet that was sent and isn't acknowledged yet. The bytes of these packets lie at the front of the
    // output buffer, the oldest packet's first.
    struct Packet {
        unsigned offset, length;
    };

    const char* configure(); // reads the run options; returns an error text, or null
    void pump();
    void sendData(const Packet& packet, unsigned bufferPosition);
    void send(MacPacket::Type type, unsigned sequence, const vector<unsigned char>& payload);
    void onResendTimer(IEvent*);
    void stopTimer();
    void dropBuffers() override;

    void handleEvents(int events) override;
    bool receivePacket();
    void handleData(unsigned offset, const vector<unsigned char>& data);
    void handleAcknowledgement(unsigned expected);

    Reference<EventListener> resend;
    vector<unsigned char> ownMac, routerMac;
    unsigned linkNumber = 0;

    unsigned sendOffset = 0;    // where in our stream the first unsent byte lies
    unsigned receiveOffset = 0; // where in the router's stream the next expected byte lies
    vector<Packet> inFlight;
    unsigned timer = noTimer; // runs while anything is in flight
    unsigned retries = 0;
};
