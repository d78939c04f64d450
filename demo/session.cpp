/*
 * Carries messages between the router and a client, framed in chunks, over TCP or over
 * acknowledged MAC packets. Sending appends to `output` and calls the link's flush(), which sends
 * what it can now; socket events or a timer bring the rest. Both links hand incoming bytes to
 * receive(), which passes complete messages to the router.
 */
#include "demo/session.h"

#include "base/eventlistener.h"
#include "demo/router.h"
#include "wtk/window/nullwindow.h"

static constexpr unsigned socketMessage = WM_APP + 1;
static constexpr unsigned crashChannel = 4;

void Session::send(const nv::message& message) {
    nv::bytes framed;
    if (!isOpen || router.isSilent || !frameMessage(message, framed)) return;
    writeChunks(output, messageChannel, framed.begin(), framed.size());
    flush();
}

void Session::receive(const unsigned char* data, unsigned length) {
    // Handling a message may close the session; this reference keeps its members valid until the
    // loop has checked isOpen.
    const Reference<Session> kept = this;
    chunks.add(data, length);
    for (Chunk chunk; isOpen && chunks.take(chunk);) {
        // A continued chunk belongs to the channel of the chunk before it, even one from an
        // earlier call.
        if (chunk.channelByte != continuedChunk) channel = chunk.channelByte;
        if (channel == messageChannel && messages.add(chunk.channelByte, chunk.data, chunk.length))
            router.receive(*this, messages.take());
        if (channel == crashChannel)
            router.crashReport.insert(router.crashReport.end(), chunk.data, chunk.data + chunk.length);
    }
}

// TCP

TcpSession::TcpSession(DemoRouter& router, SOCKET socket)
    : Session(router), eventWindow(createNullWindow(socketMessage, bindMember(this, &TcpSession::onEvent))),
      socket(socket) {
    askForEvents();
}

TcpSession::~TcpSession() {
    closesocket(socket);
    eventWindow->destroy();
}

void TcpSession::askForEvents() {
    WSAAsyncSelect(socket, eventWindow->getHandle(), socketMessage, FD_READ | FD_WRITE | FD_CLOSE);
}

void TcpSession::onEvent(MsgEvent* event) {
    const Reference<Session> kept = this;
    const int what = LOWORD(event->getValue());
    if (what & FD_CLOSE) return router.sessionClosed(*this);
    if (what & FD_WRITE) flush();
    if (!(what & FD_READ)) return;
    char buffer[65536];
    const int count = recv(socket, buffer, sizeof buffer, 0);
    if (count > 0) receive(reinterpret_cast<unsigned char*>(buffer), count);
}

void TcpSession::flush() {
    while (!output.empty()) {
        const unsigned piece = std::min(output.size(), router.pieceSize);
        const int count = ::send(socket, reinterpret_cast<const char*>(output.begin()), piece, 0);
        if (count < 0) return; // an event follows when there is room again, or the socket has closed
        output.erase(output.begin(), output.begin() + count);
        // With a pieceSize of 10, 25 bytes leave in three calls as 10, 10 and 5, if the socket
        // takes each piece whole. Selecting the events again makes Windows post FD_WRITE anew
        // while the socket is writable, which starts the next call.
        if (router.pieceSize != noID)
            return askForEvents(); // the next piece goes when the client has had its turn
    }
}

void TcpSession::close() {
    flush();
    router.sessionClosed(*this);
}

// Links by MAC address

MacSession::MacSession(DemoRouter& router, SOCKET socket, const SOCKADDR_IN& client, const MacPacket& first)
    : Session(router), socket(socket), client(client), clientMac(first.source), ownMac(first.destination),
      link(first.link), received(first.sequence) {}

void MacSession::handle(const MacPacket& packet) {
    const Reference<Session> kept = this;
    if (packet.type == MacPacket::acknowledgement) {
        // An old acknowledgement wraps round and is ignored: with 1000 acknowledged, 1200 drops
        // 200 bytes, but 900 gives 4294967196, more than the output holds.
        const unsigned count = packet.sequence - acknowledged;
        if (count > output.size()) return;
        output.erase(output.begin(), output.begin() + count);
        acknowledged += count;
        return;
    }
    // With `received` at 500, 100 bytes at offset 500 are acknowledged with 600. The same packet
    // again gets 600 once more, in case the first acknowledgement was lost, but isn't passed on.
    const bool isNext = packet.sequence == received;
    if (isNext) received += packet.payload.size();
    send(MacPacket::acknowledgement, received, {});
    if (isNext) receive(packet.payload.begin(), packet.payload.size());
}

// Starts at the first unacknowledged byte each time, at most 16 packets; bytes leave `output` only
// in handle().
void MacSession::flush() {
    const unsigned window = std::min(output.size(), 16 * MacPacket::largestPayload);
    for (unsigned at = 0; at < window; at += MacPacket::largestPayload)
        send(MacPacket::data, acknowledged + at, output.subvector(at, MacPacket::largestPayload));
    if (timer == noTimer && !output.empty())
        timer = addTimer(100, bindMember(this, &MacSession::onResend), nullptr, false);
}

void MacSession::onResend(IEvent*) {
    // Cleared first, or flush() would not start the next timer.
    timer = noTimer;
    flush();
}

void MacSession::send(MacPacket::Type type, unsigned sequence, const nv::bytes& payload) {
    const nv::bytes packet = MacPacket{type, ownMac, clientMac, link, sequence, payload}.encode();
    sendto(socket, reinterpret_cast<const char*>(packet.begin()), packet.size(), 0,
           reinterpret_cast<const SOCKADDR*>(&client), sizeof client);
}

void MacSession::close() { router.sessionClosed(*this); }
