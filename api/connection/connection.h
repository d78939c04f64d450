#pragma once

#include "base/eventlistener.h"
#include "base/string.h"

// The client's only link to the router. Several streams of bytes share it, each with a channel number:
// messages travel on channel 1, a crash report on channel 4. The link is made once and never connects again
// by itself. Every outcome is reported to the status listeners, even an outcome that `connect` or `close`
// knows at once.

// Receives what arrives on one channel, in pieces of at most 255 bytes. The channel byte is the channel's
// number for the first piece of each write of the router, and 0xFF for the further pieces of that write.
class IChannelListener : public virtual IBase {
public:
    virtual void onData(unsigned channelByte, const unsigned char* data, unsigned length) = 0;
};

class IConnection : public virtual IBase {
public:
    virtual string getAddress() = 0; // as given to connect
    virtual unsigned getPort() = 0;
    virtual void connect(const string& address) = 0;
    // A graceful close brings the router all that was written: it waits until the router hangs up, or gives
    // no sign of life for 5 seconds, and at most 30 seconds. What the router says meanwhile is dropped.
    virtual void close(bool graceful, const string& reason) = 0;

    virtual bool isSecure() = 0;
    // If a channel has several listeners, only the first listener gets its data.
    virtual void addChannelListener(unsigned channel, IChannelListener* listener) = 0;
    virtual void write(unsigned channel, const unsigned char* data, unsigned length) = 0;

    virtual void addStatusListener(EventListener* listener) = 0;
    virtual void removeStatusListener(EventListener* listener) = 0;
    virtual void setProgressListener(EventListener* listener) = 0; // told every 200 ms while data arrives
    // If `listener` is the progress listener, makes sure that it is told a 0 when no more data arrives.
    virtual void touchProgress(EventListener* listener) = 0;

    // How many more bytes the output buffer can take. A write of more than that closes the link: the router
    // has evidently stopped reading. 0 once the link is closing.
    virtual unsigned getRoom() = 0;
};

IConnection* getConnection();

class ILinkStatusEvent : public IEvent {
public:
    enum State : int { closed, connected }; // a link that never came up is closed too

    virtual int getState() const = 0;
    virtual string getText() const = 0; // why the link closed; empty when the client wished to close it
};

class ILinkProgressEvent : public IEvent {
public:
    virtual unsigned getValue() const = 0; // 0 to 100: how busy the link is
};
