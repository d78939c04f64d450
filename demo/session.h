#pragma once

#include "api/connection/chunks.h"
#include "api/connection/macpacket.h"
#include "api/connection/messagestream.h"
#include "api/message/protocol.h"
#include "base/reference.h"
#include "platform/sockets.h"
#include "wtk/window/events.h"
#include "wtk/window/timer.h"

class DemoRouter;

// One client's connection to the demo router.
class Session : public IBase {
public:
    explicit Session(DemoRouter& router) : router(router) {}

    void send(const nv::message& message);
    virtual void close() = 0;

    bool isOpen = true; // once false, `router` may have been destroyed
    string user;        // empty until the login was accepted
    unsigned userID = noID;
    unsigned policy = 0; // of the user's group, at the login
    nv::bytes challenge; // the latest login challenge sent to this client

protected:
    void receive(const unsigned char* data, unsigned length);
    virtual void flush() = 0; // sends as much of `output` as the link takes now

    DemoRouter& router;
    nv::bytes output;

private:
    ChunkReader chunks;
    MessageReader messages;
    unsigned char channel = continuedChunk;
};

class TcpSession : public Session {
public:
    TcpSession(DemoRouter& router, SOCKET socket);
    ~TcpSession() override;
    void close() override;

private:
    void flush() override;
    void askForEvents();
    void onEvent(MsgEvent* event);

    Reference<IWindow> eventWindow;
    SOCKET socket;
};

// The router's end of a link by MAC address. It acknowledges what comes in order, and sends all that isn't
// acknowledged again every 100 ms.
class MacSession : public Session {
public:
    MacSession(DemoRouter& router, SOCKET socket, const SOCKADDR_IN& client, const MacPacket& first);
    ~MacSession() override { removeTimerByID(timer); }
    void close() override;

    bool isFor(const MacPacket& packet) const { return packet.source == clientMac && packet.link == link; }
    void handle(const MacPacket& packet);

private:
    void flush() override;
    void send(MacPacket::Type type, unsigned sequence, const nv::bytes& payload);
    void onResend(IEvent*);

    const SOCKET socket; // the router's UDP socket, shared by all MAC sessions
    const SOCKADDR_IN client;
    const nv::bytes clientMac, ownMac;
    const unsigned link;
    unsigned received;         // offset of the next byte from the client
    unsigned acknowledged = 0; // offset of the first byte in the output buffer
    unsigned timer = noTimer;
};
