#include "api/routing/proxy.h"

#include "api/connection/connection.h"
#include "api/connection/messagestream.h"
#include "api/routing/handler.h"
#include "api/routing/looper.h"
#include "base/log.h"
#include "platform/types.h"
#include "wtk/window/timer.h"

static constexpr unsigned idleTime = 20000, probeTime = 10000; // milliseconds without a chunk

static bool debugging = false;

void enableDebug(bool enable) { debugging = enable; }
bool isDebugging() { return debugging; }

void logMessage(nv::message message) {
    if (!debugging)
        for (unsigned bit = 0x010000; bit <= 0x800000; bit <<= 1)
            message.erase(0, bit); // only the SYS_ fields (namespace 0xff) remain
    else if (message.getU32Array(SYS_TO) == vector<unsigned>{13, 4})
        message.eraseField(nv::stringType | 3); // the password of an old router's login
    message.dump(cout, "", 0);
}

namespace {

class Proxy : public IProxy, public IChannelListener {
public:
    explicit Proxy(ILooper* looper);
    ~Proxy() override { removeTimerByID(timer); }

    void send(nv::message& message) override;
    void onData(unsigned channelByte, const unsigned char* data, unsigned length) override;

private:
    void refuse(const nv::message& request);
    void onStatus(ILinkStatusEvent* event);
    void receive(nv::message message);
    void onSilence(IEvent*);
    void watch(unsigned milliseconds) { timer = addTimer(milliseconds, silenceListener, nullptr, false); }

    Reference<IConnection> link = getConnection();
    Reference<ILooper> looper;
    MessageReader reader;

    // From the first chunk on, the link is watched: a silent router is asked for a sign of life, and if it
    // stays silent the link is closed.
    Reference<EventListener> silenceListener = bindMember(this, &Proxy::onSilence);
    Reference<EventListener> statusListener = bindMember(this, &Proxy::onStatus);
    unsigned timer = noTimer;
    unsigned lastHeard = 0; // tick count
    bool probing = false;
};

} // namespace

IProxy* createProxy(ILooper* looper) { return new Proxy(looper); }

Proxy::Proxy(ILooper* looper) : looper(looper) {
    link->addChannelListener(messageChannel, this);
    link->addStatusListener(statusListener);
}

void Proxy::send(nv::message& message) {
    if (!message.hasArray(nv::arrayType | nv::u32Type | SYS_TO)) {
        cout << "message to me - I don't whant to handle it" << endl;
        return logMessage(message);
    }
    if (debugging) {
        cout << "sending:" << endl;
        logMessage(message);
    }
    nv::bytes framed;
    if (!frameMessage(message, framed)) return refuse(message);
    link->write(messageChannel, framed.begin(), framed.size());
}

// For a message that is too long for the link: the sender gets an error reply, as if from the router.
void Proxy::refuse(const nv::message& request) {
    cout << "ERROR: message is too long to be sent" << endl;
    if (!request.getBool(SYS_REPLYEXP)) return;
    nv::message reply = makeError(ERROR_TOOBIG, "too long to be sent");
    reply.setU32Array(SYS_TO, request.getU32Array(SYS_FROM));
    reply.setU32(SYS_TYPE, TYPE_REPLY);
    reply.setU32(SYS_REQID, request.getU32(SYS_REQID));
    looper->fromRemote(reply);
}

void Proxy::onData(unsigned channelByte, const unsigned char* data, unsigned length) {
    lastHeard = GetTickCount();
    probing = false;
    if (timer == noTimer) watch(idleTime);
    if (reader.add(channelByte, data, length)) receive(reader.take());
}

void Proxy::receive(nv::message message) {
    if (debugging) {
        cout << "received:" << endl;
        logMessage(message);
    }
    looper->fromRemote(message);
}

// The timer is not restarted for every chunk: when it fires, this checks how long the router has been silent.
void Proxy::onSilence(IEvent*) {
    timer = noTimer;
    if (!link->getRoom()) return watch(idleTime); // it is closing, and watches the router itself
    if (probing) return link->close(false, "");
    const unsigned silence = GetTickCount() - lastHeard;
    if (silence < idleTime) return watch(idleTime - silence);
    probing = true;
    watch(probeTime);
    nv::message probe;
    getGlobalHandler()->request(CMD_NOOP, 1, probe);
}

// A closed link is no longer watched for silence.
void Proxy::onStatus(ILinkStatusEvent* event) {
    if (event->getState() == ILinkStatusEvent::connected) return;
    removeTimerByID(timer);
    timer = noTimer;
    probing = false;
}
