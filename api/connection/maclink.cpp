#include "api/connection/maclink.h"

#include <cstdio>
#include <numeric>

#include "base/client.h"
#include "base/log.h"
#include "base/macaddress.h"

static constexpr unsigned mostInFlight = 16, resendPeriod = 100, mostRetries = 30;

MacLink::MacLink() : resend(bindMember(this, &MacLink::onResendTimer)) {}

void MacLink::connect(const string& newAddress) {
    address = newAddress;
    if (const char* problem = configure()) {
        cout << problem << endl;
        return close(false, problem);
    }
    awaitEvents(FD_READ);
    notifyStatus(ILinkStatusEvent::connected, "");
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
    if (queue(channel, data, length)) pump();
}

// Sends at most one new packet; each write and each acknowledgement calls this again.
void MacLink::pump() {
    if (inFlight.size() >= mostInFlight) return;
    const unsigned sent =
        std::accumulate(inFlight.begin(), inFlight.end(), 0u,
                        [](unsigned sum, const Packet& packet) { return sum + packet.length; });
    const unsigned unsent = output.size() - sent;
    if (unsent > 0) {
        inFlight.push_back({sendOffset, std::min(MacPacket::largestPayload, unsent)});
        sendOffset += inFlight.back().length;
        sendData(inFlight.back(), sent);
    } else if (inFlight.empty()) {
        stopTimer();
        if (closing) endOutput();
    }
}

void MacLink::sendData(const Packet& packet, unsigned bufferPosition) {
    const unsigned char* data = output.begin() + bufferPosition;
    send(MacPacket::data, packet.offset, {data, data + packet.length});
    stopTimer();
    timer = addTimer(resendPeriod, resend, nullptr, false);
}

void MacLink::send(MacPacket::Type type, unsigned sequence, const vector<unsigned char>& payload) {
    const vector<unsigned char> packet =
        MacPacket{type, ownMac, routerMac, linkNumber, sequence, payload}.encode();
    const SOCKADDR_IN everybody{AF_INET, htons(MacPacket::port), {INADDR_NONE}, {}};
    if (sendto(socket, reinterpret_cast<const char*>(packet.begin()), packet.size(), 0,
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

void MacLink::dropBuffers() {
    stopTimer();
    inFlight.clear();
    RouterLink::dropBuffers();
}

// Receiving

void MacLink::handleEvents(int) {
    while (receivePacket()) {
    }
}

// False when no packet waits, or when the packet isn't of this link. Further packets aren't lost by that: the
// socket reports them with a new event.
bool MacLink::receivePacket() {
    unsigned char buffer[MacPacket::largestSize];
    const int size = recvfrom(socket, reinterpret_cast<char*>(buffer), sizeof buffer, 0, nullptr, nullptr);
    MacPacket packet;
    if (size <= 0 || !packet.decode(buffer, size)) return false;
    if (!(packet.source == routerMac && packet.destination == ownMac && packet.link == linkNumber))
        return false;

    if (packet.type == MacPacket::data)
        handleData(packet.sequence, packet.payload);
    else if (packet.type == MacPacket::acknowledgement)
        handleAcknowledgement(packet.sequence);
    else
        cout << "unknown type=" << unsigned(packet.type) << endl;
    return true;
}

// Data is acknowledged only when it comes a second time; the router repeats data until it is acknowledged.
void MacLink::handleData(unsigned offset, const vector<unsigned char>& data) {
    if (offset == receiveOffset) {
        receiveOffset += data.size();
        parseChunks(data.begin(), data.size());
    } else if (static_cast<int>(receiveOffset - offset) > 0) {
        send(MacPacket::acknowledgement, receiveOffset, {});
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
