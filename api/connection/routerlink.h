#pragma once

#include "api/connection/chunks.h"
#include "api/connection/connection.h"
#include "base/listeners.h"
#include "base/vector.h"
#include "wtk/timer.h"

// What the links over TCP and over MAC addresses have in common: channels, listeners and progress. They send
// the output buffer in their own ways, and hand over what arrives.
class RouterLink : public IConnection {
public:
    RouterLink();
    ~RouterLink() override;

    bool isSecure() override;
    void addChannelListener(unsigned channel, IChannelListener* listener) override;
    void addStatusListener(EventListener* listener) override { statusListeners.add(listener); }
    void removeStatusListener(EventListener* listener) override { statusListeners.remove(listener); }
    void setProgressListener(EventListener* listener) override;
    void touchProgress(EventListener* listener) override;

protected:
    void parseChunks(const unsigned char* data, unsigned length);
    void notifyStatus(int state, const string& text);
    void dropBuffers();

    vector<unsigned char> output; // chunks that the router doesn't have yet

private:
    struct Channel {
        unsigned number;
        Reference<IChannelListener> listener;
    };

    IChannelListener* findListener(unsigned channel) const;
    void onProgressTick(IEvent*);

    vector<Channel> channels;
    ChunkReader reader;
    unsigned lastChannel = continuedChunk;

    Listeners statusListeners;
    Reference<EventListener> progressListener;
    Reference<EventListener> progressTick;
    unsigned progressTimer = noTimer;
    unsigned delivered = 0, deliveredAtTick = 0; // chunks
    bool busy = false;                           // the progress listener has yet to hear of a 0
};

string wsaErrorText(int error); // as the user reads it
