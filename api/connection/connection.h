#pragma once

#include "base/eventlistener.h"
#include "base/string.h"

// The client's one byte link to the router. Several streams share it, each with a channel number: messages
// travel on channel 1, a crash report on channel 4. The link is made once and never connects again by itself.
// All that happens to it reaches the status listeners, also when connect or close can tell at once.

// Hears what arrives on one channel, in pieces of at most 255 bytes. The channel byte is the channel's number
// for the first piece of what the router wrote at once, and 0xFF for the rest of it.
class IChannelListener : public virtual IBase {
public:
    virtual void onData(unsigned channelByte, const unsigned char* data, unsigned length) = 0;
};

class IConnection : public virtual IBase {
public:
    virtual string getAddress() = 0; // as given to connect
    virtual unsigned getPort() = 0;
    virtual void connect(const string& address) = 0;
    // Graceful: after all that was written has gone, or after five seconds.
    virtual void close(bool graceful, const string& reason) = 0;

    virtual bool isSecure() = 0;
    // Of several on one channel, the first gets it all.
    virtual void addChannelListener(unsigned channel, IChannelListener* listener) = 0;
    virtual void write(unsigned channel, const unsigned char* data, unsigned length) = 0;

    virtual void addStatusListener(EventListener* listener) = 0;
    virtual void removeStatusListener(EventListener* listener) = 0;
    virtual void setProgressListener(EventListener* listener) = 0; // told every 200 ms while data arrives
    virtual void touchProgress(EventListener* listener) = 0;       // makes sure that a 0 follows

    // How many more bytes may wait to be sent. The link gives up a router for which more are written.
    virtual unsigned getRoom() = 0;
};

IConnection* getConnection();

class ILinkStatusEvent : public IEvent {
public:
    enum State : int { closed, connected }; // a link that never came up is closed too

    virtual int getState() const = 0;
    virtual string getText() const = 0; // why; empty when it was the client's wish
};

class ILinkProgressEvent : public IEvent {
public:
    virtual unsigned getValue() const = 0; // 0 to 100: how busy the link is
};
