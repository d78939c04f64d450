#pragma once

#include "api/connection/chunks.h"
#include "api/connection/connection.h"
#include "base/listeners.h"
#include "base/vector.h"
#include "platform/sockets.h"
#include "wtk/window/events.h"
#include "wtk/window/timer.h"

// What the links over TCP and over MAC addresses have in common: the socket, channels, listeners and
// progress. They send the output buffer in their own ways, and hand over what arrives.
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
    void awaitEvents(int events);              // of the socket, as sums of FD_READ and so on
    virtual void handleEvents(int events) = 0; // never an error, and none of a closed link
    bool queue(unsigned channel, const unsigned char* data, unsigned length); // false: the link takes no more
    void parseChunks(const unsigned char* data, unsigned length);
    void notifyStatus(int state, const string& text);
    virtual void dropBuffers(); // with all that is on its way

    string address;
    SOCKET socket = INVALID_SOCKET;
    vector<unsigned char> output;  // chunks that the router doesn't have yet
    bool closeWhenFlushed = false; // and nothing more is written

private:
    struct Channel {
        unsigned number;
        Reference<IChannelListener> listener;
    };

    void onSocketEvent(MsgEvent* event);
    IChannelListener* findListener(unsigned channel) const;
    void onProgressTick(IEvent*);

    const Reference<IWindow> eventWindow;
    vector<Channel> channels;
    ChunkReader reader;
    unsigned lastChannel = continuedChunk;
    unsigned closeTimer = noTimer; // while a graceful close waits

    Listeners statusListeners;
    Reference<EventListener> progressListener;
    Reference<EventListener> progressTick;
    unsigned progressTimer = noTimer;
    unsigned delivered = 0, deliveredAtTick = 0; // chunks
    bool busy = false;                           // the progress listener has yet to hear of a 0
};

string wsaErrorText(int error); // as the user reads it
