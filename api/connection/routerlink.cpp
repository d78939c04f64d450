#include "api/connection/routerlink.h"

#include "api/connection/maclink.h"
#include "api/connection/tcplink.h"
#include "base/client.h"
#include "base/log.h"
#include "wtk/window/nullwindow.h"

static constexpr unsigned socketMessage = WM_APP + 1;
static constexpr unsigned progressPeriod = 200, longestSilence = 5000, longestClose = 30000; // milliseconds
static constexpr unsigned mostWaiting = 12 << 20;                                            // bytes

namespace {

class LinkStatusEvent : public ILinkStatusEvent {
public:
    LinkStatusEvent(int state, const string& text) : state(state), text(text) {}
    int getState() const override { return state; }
    string getText() const override { return text; }

private:
    const int state;
    const string text;
};

class LinkProgressEvent : public ILinkProgressEvent {
public:
    explicit LinkProgressEvent(unsigned value) : value(value) {}
    unsigned getValue() const override { return value; }

private:
    const unsigned value;
};

} // namespace

IConnection* getConnection() {
    // Never destroyed: at exit the toolkit may be gone before the link could give up its window and timers.
    static auto& connection = *new Reference<IConnection>(
        getRunOption("macrfile").empty() ? static_cast<IConnection*>(new TcpLink) : new MacLink);
    return connection;
}

RouterLink::RouterLink()
    : eventWindow(createNullWindow(socketMessage, bindMember(this, &RouterLink::onSocketEvent))),
      progressTick(bindMember(this, &RouterLink::onProgressTick)) {}

RouterLink::~RouterLink() {
    removeTimerByID(progressTimer);
    removeTimerByID(closeTimer);
    eventWindow->destroy();
}

void RouterLink::close(bool graceful, const string& reason) {
    if (graceful && socket != INVALID_SOCKET) {
        if (std::exchange(closing, true)) return;
        closeReason = output.empty() ? reason : string();
        closingSince = GetTickCount();
        missing = countMissing();
        awaitEnd();
        if (output.empty()) endOutput();
        return;
    }
    removeTimerByID(std::exchange(closeTimer, noTimer));
    if (socket != INVALID_SOCKET) closesocket(socket);
    socket = INVALID_SOCKET;
    dropBuffers();
    notifyStatus(ILinkStatusEvent::closed, std::exchange(closing, false) ? closeReason : reason);
}

unsigned RouterLink::countMissing() const { return output.size() + countUnconfirmed(socket); }

// Each sign of life gives the router another five seconds.
void RouterLink::awaitEnd() {
    const unsigned passed = std::min(GetTickCount() - closingSince, longestClose);
    removeTimerByID(closeTimer);
    closeTimer = addTimer(std::min(longestSilence, longestClose - passed),
                          bindMember(this, &RouterLink::onSilence), nullptr, false);
}

// A router that says nothing may still be receiving.
void RouterLink::onSilence(IEvent*) {
    closeTimer = noTimer;
    const unsigned left = countMissing();
    const bool receives = left < std::exchange(missing, left);
    const bool mayLast = GetTickCount() - closingSince < longestClose;
    if (receives && mayLast)
        awaitEnd();
    else
        close(false, {});
}

unsigned RouterLink::getRoom() { return closing ? 0 : mostWaiting - std::min(mostWaiting, output.size()); }

bool RouterLink::queue(unsigned channel, const unsigned char* data, unsigned length) {
    if (socket == INVALID_SOCKET || closing) return false;
    if (length > getRoom()) {
        cout << "ERROR: the router doesn't take what is sent" << endl;
        close(false, "no response");
        return false;
    }
    writeChunks(output, channel, data, length);
    return true;
}

void RouterLink::awaitEvents(int events) {
    WSAAsyncSelect(socket, eventWindow->getHandle(), socketMessage, events);
}

// A socket event may still arrive after the link has closed; it is ignored.
void RouterLink::onSocketEvent(MsgEvent* event) {
    const Reference<RouterLink> kept = this;
    if (socket == INVALID_SOCKET) return;
    if (const int error = HIWORD(event->getValue())) return close(false, wsaErrorText(error));
    handleEvents(LOWORD(event->getValue()));
}

void RouterLink::addChannelListener(unsigned channel, IChannelListener* listener) {
    channels.push_back({channel, listener});
}

// The link itself encrypts nothing: that would be the work of a listener on channel 3 or 5. The client has no
// such listener of its own.
bool RouterLink::isSecure() { return findListener(3) || findListener(5); }

IChannelListener* RouterLink::findListener(unsigned number) const {
    for (const Channel& channel : channels)
        if (channel.number == number) return channel.listener;
    return nullptr;
}

void RouterLink::parseChunks(const unsigned char* data, unsigned length) {
    const Reference<RouterLink> kept = this;
    if (closing) return awaitEnd();
    reader.add(data, length);
    for (Chunk chunk; !closing && reader.take(chunk);) {
        if (chunk.channelByte != continuedChunk) lastChannel = chunk.channelByte;
        const Reference<IChannelListener> listener = findListener(lastChannel);
        if (!listener) continue;
        ++delivered;
        listener->onData(chunk.channelByte, chunk.data, chunk.length);
    }
}

void RouterLink::notifyStatus(int state, const string& text) {
    const Reference<RouterLink> kept = this;
    statusListeners.tell(new LinkStatusEvent(state, text));
}

void RouterLink::dropBuffers() {
    output.clear();
    reader.clear();
}

// Progress: at each tick the listener is told half the number of chunks since the last tick. When no more
// chunks come, it is told 0 once.

void RouterLink::setProgressListener(EventListener* listener) {
    progressListener = listener;
    if (listener && progressTimer == noTimer)
        progressTimer = addTimer(progressPeriod, progressTick, nullptr, false);
}

void RouterLink::touchProgress(EventListener* listener) {
    if (progressListener == listener) busy = listener != nullptr;
}

void RouterLink::onProgressTick(IEvent*) {
    progressTimer = noTimer;
    if (!progressListener) return;
    progressTimer = addTimer(progressPeriod, progressTick, nullptr, false);
    const unsigned fresh = delivered - deliveredAtTick;
    if (!fresh && !busy) return;
    deliveredAtTick = delivered;
    busy = fresh > 0;
    tell(progressListener, new LinkProgressEvent(std::min(100u, (fresh + 1) / 2)));
}

string wsaErrorText(int error) {
    switch (error) {
    case WSAEADDRNOTAVAIL:
        return "bad router address";
    case WSAENETDOWN:
        return "network is not up";
    case WSAENETUNREACH:
        return "network is unreachable";
    case WSAETIMEDOUT:
        return "no response";
    case WSAECONNREFUSED:
        return "connection refused";
    default:
        return "fatal error";
    }
}
