#pragma once

#include "api/connection/chunks.h"
#include "api/connection/connection.h"
#include "base/listeners.h"
#include "base/vector.h"
#include "platform/sockets.h"
#include "wtk/window/events.h"
#include "wtk/window/timer.h"

// What the links over TCP and over MAC addresses have in common: the socket, channels, listeners and
// progress. Each subclass sends the output buffer in its own way, and passes the bytes that arrive to
// parseChunks.
class RouterLink : public IConnection {
public:
    RouterLink();
    ~RouterLink() override;

    string getAddress() override { return address; }
    void close(bool graceful, const string& reason) override;
    bool isSecure() override;
    void addChannelListener(unsigned channel, IChannelListener* listener) override;
    void addStatusListener(EventListener* listener) override { statusListeners.add(listener); }
    void removeStatusListener(EventListener* listener) override { statusListeners.remove(listener); }
    void setProgressListener(EventListener* listener) override;
    void touchProgress(EventListener* listener) override;
    unsigned getRoom() override;

protected:
    void awaitEvents(int events);              // which socket events to report: FD_READ | FD_WRITE, ...
    virtual void handleEvents(int events) = 0; // not called for errors, nor once the link is closed
    bool queue(unsigned channel, const unsigned char* data, unsigned length); // false: the link takes no more
    void parseChunks(const unsigned char* data, unsigned length);
    void notifyStatus(int state, const string& text);
    virtual void dropBuffers();                    // discards the unsent output and the unparsed input
    virtual void endOutput() { close(false, {}); } // a closing link has sent its last output

    string address;
    SOCKET socket = INVALID_SOCKET;
    vector<unsigned char> output; // chunks that the router doesn't have yet
    bool closing = false;         // a graceful close waits; what is written or arrives now is dropped

private:
    struct Channel {
        unsigned number;
        Reference<IChannelListener> listener;
    };

    void onSocketEvent(MsgEvent* event);
    IChannelListener* findListener(unsigned channel) const;
    unsigned countMissing() const;
    void awaitEnd();
    void onSilence(IEvent*);
    void onProgressTick(IEvent*);

    const Reference<IWindow> eventWindow;
    vector<Channel> channels;
    ChunkReader reader;
    unsigned lastChannel = continuedChunk;

    // While a graceful close waits
    string closeReason;
    unsigned closeTimer = noTimer;
    unsigned closingSince = 0; // tick count
    unsigned missing = 0;      // bytes that the router didn't have when the timer was last looked at

    Listeners statusListeners;
    Reference<EventListener> progressListener;
    Reference<EventListener> progressTick;
    unsigned progressTimer = noTimer;
    unsigned delivered = 0, deliveredAtTick = 0; // counts of chunks: so far, and at the last tick
    bool busy = false;                           // the progress listener is still to be told a 0
};

string wsaErrorText(int error); // a socket error in words for the user
