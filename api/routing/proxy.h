#pragma once

#include "base/ibase.h"

namespace nv {
class message;
}
class ILooper;

// The way to the router: puts messages on the link and hands those that arrive to the looper. It also watches
// the link, and closes one that has fallen silent.
class IProxy : public virtual IBase {
public:
    virtual void send(nv::message& message) = 0;
};

IProxy* createProxy(ILooper* looper);

// Whether every message that comes or goes is written to the log.
void enableDebug(bool enable);
bool isDebugging();

// Writes a message to the log: all of it while debugging, else only where it comes from and goes to, since
// there may be passwords in it.
void logMessage(nv::message message);
