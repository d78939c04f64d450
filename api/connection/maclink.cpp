#include "api/connection/maclink.h"

#include <cstdio>
#include <numeric>

#include "base/client.h"
#include "base/log.h"
#include "base/macaddress.h"
#include "wtk/nullwindow.h"

namespace {

constexpr unsigned socketMessage = WM_APP + 1;
constexpr unsigned headerSize = 22, largestPacket = 1472, largestPayload = largestPacket - headerSize;
constexpr unsigned mostInFlight = 16, resendPeriod = 100, mostRetries = 30;
constexpr unsigned char version = 1, dataPacket = 1, acknowledgement = 2;

// The header: version, type, source and destination address, link number (low byte first), a constant, and
// the sequence number (high byte first).
constexpr unsigned sourceAt = 2, destinationAt = 8, linkAt = 14, constantAt = 16, sequenceAt = 18;

unsigned readSequence(const unsigned char* packet) {
    const unsigned char* bytes = packet + sequenceAt;
    return unsigned(bytes[0]) << 24 | bytes[1] << 16 | bytes[2] << 8 | bytes[3];
}

} // namespace

MacLink::MacLink()
    : eventWindow(createNullWindow(socketMessage, bindMember(this, &MacLink::onSocketEvent))),
      resend(bindMember(this, &MacLink::onResendTimer)) {}

MacLink::~MacLink() {
    stopTimer();
    eventWindow->destroy();
}

void MacLink::connect(const string& newAddress) {
    address = newAddress;
    closeWhenFlushed = false;
    if (const char* problem = configure()) {
        cout << problem << endl;
        return close(false, problem);
    }
    WSAAsyncSelect(socket, eventWindow->getHandle(), socketMessage, FD_READ);
    notifyStatus(1, "");
}

const char* MacLink::configure() {
    const string source = getRunOption("srcaddr"), state = getRunOption("macrfile");
    if (source.empty()) return "no src address provided";
    if (!string2mac(address, &routerMac, true)) return "bad router address";
    if (!string2mac(source, &ownMac, true)) return "bad src address";
    if (state.empty()) return "no run option provided";
    linkNumber = 0;
    std::sscanf(state.c_str(), "%u,%u,%u,%u", &socket, &sendOffset, &receiveOffset, &linkNumber);
    return socket == INVALID_SOCKET ? "invalid socket" : nullptr;
}

// Sending

void MacLink::write(unsigned channel, const unsigned char* data, unsigned length) {
    if (socket == INVALID_SOCKET || closeWhenFlushed) return;
    appendChunks(output, channel, data, length);
    pump();
}

// Sends one packet: each acknowledgement asks for the next.
void MacLink::pump() {
    if (inFlight.size() >= mostInFlight) return;
    const unsigned sent =
        std::accumulate(inFlight.begin(), inFlight.end(), 0u,
                        [](unsigned sum, const Packet& packet) { return sum + packet.length; });
    const unsigned unsent = output.size() - sent;
    if (unsent > 0) {
        inFlight.push_back({sendOffset, std::min(largestPayload, unsent)});
        sendOffset += inFlight.back().length;
        sendData(inFlight.back(), sent);
    } else if (inFlight.empty()) {
        stopTimer();
        if (closeWhenFlushed) close(false, "");
    }
}

void MacLink::sendData(const Packet& packet, unsigned bufferPosition) {
    sendPacket(dataPacket, packet.offset, output.begin() + bufferPosition, packet.length);
    stopTimer();
    timer = addTimer(resendPeriod, resend, nullptr, false);
}

void MacLink::sendPacket(unsigned char type, unsigned sequence, const unsigned char* data, unsigned length) {
    unsigned char packet[largestPacket] = {version, type};
    std::copy(ownMac.begin(), ownMac.end(), packet + sourceAt);
    std::copy(routerMac.begin(), routerMac.end(), packet + destinationAt);
    const unsigned char rest[] = {static_cast<unsigned char>(linkNumber),
                                  static_cast<unsigned char>(linkNumber >> 8),
                                  0x0F,
                                  0x90,
                                  static_cast<unsigned char>(sequence >> 24),
                                  static_cast<unsigned char>(sequence >> 16),
                                  static_cast<unsigned char>(sequence >> 8),
                                  static_cast<unsigned char>(sequence)};
    std::copy(std::begin(rest), std::end(rest), packet + linkAt);
    std::copy(data, data + length, packet + headerSize);

    const SOCKADDR_IN everybody{AF_INET, htons(port), {INADDR_NONE}, {}};
    if (sendto(socket, reinterpret_cast<char*>(packet), headerSize + length, 0,
               reinterpret_cast<const SOCKADDR*>(&everybody), sizeof everybody) <= 0)
        cout << "sendto failed" << endl;
}

void MacLink::onResendTimer(IEvent*) {
    cout << "timeout" << endl;
    check(!inFlight.empty());
    timer = noTimer;
    if (++retries > mostRetries) return close(false, "timed out");
    sendData(inFlight[0], 0);
}

void MacLink::stopTimer() {
    removeTimerByID(timer);
    timer = noTimer;
}

// Receiving

void MacLink::onSocketEvent(MsgEvent* event) {
    const Reference<MacLink> kept = this;
    if (socket == INVALID_SOCKET) return;
    if (const int error = HIWORD(event->getValue())) return close(false, wsaErrorText(error));
    while (receivePacket()) {
    }
}

// A stranger's packet ends the round; the socket tells again when more are waiting.
bool MacLink::receivePacket() {
    unsigned char packet[largestPacket];
    const int size = recvfrom(socket, reinterpret_cast<char*>(packet), sizeof packet, 0, nullptr, nullptr);
    if (size < static_cast<int>(headerSize) || packet[0] != version) return false;
    if (!std::equal(routerMac.begin(), routerMac.end(), packet + sourceAt)) return false;
    if (!std::equal(ownMac.begin(), ownMac.end(), packet + destinationAt)) return false;
    if ((packet[linkAt] | packet[linkAt + 1] << 8) != static_cast<int>(linkNumber)) return false;

    const unsigned sequence = readSequence(packet);
    if (packet[1] == dataPacket)
        handleData(sequence, packet + headerSize, size - headerSize);
    else if (packet[1] == acknowledgement)
        handleAcknowledgement(sequence);
    else
        cout << "unknown type=" << unsigned(packet[1]) << endl;
    return true;
}

// Only repeats are acknowledged: the router sends again what it hasn't heard of.
void MacLink::handleData(unsigned offset, const unsigned char* data, unsigned length) {
    if (offset == receiveOffset) {
        receiveOffset += length;
        receive(data, length);
    } else if (static_cast<int>(receiveOffset - offset) > 0) {
        sendPacket(acknowledgement, receiveOffset, nullptr, 0);
    } else {
        cout << "out of order data recvd seq=" << offset << ", expected=" << receiveOffset << endl;
    }
}

void MacLink::handleAcknowledgement(unsigned expected) {
    unsigned length = 0;
    for (Packet& packet : inFlight) {
        length += packet.length;
        if (packet.offset + packet.length != expected) continue;
        retries = 0;
        output.erase(output.begin(), output.begin() + length);
        inFlight.erase(inFlight.begin(), &packet + 1);
        return pump();
    }
    cout << "out of order ack seq " << expected << ", expected " << sendOffset << endl;
}

void MacLink::close(bool graceful, const string& reason) {
    if (graceful && !output.empty()) {
        closeWhenFlushed = true;
        return;
    }
    if (socket != INVALID_SOCKET) closesocket(socket);
    socket = INVALID_SOCKET;
    stopTimer();
    inFlight.clear();
    dropBuffers();
    notifyStatus(0, reason);
}
