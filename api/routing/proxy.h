#pragma once

#include "base/ibase.h"

namespace nv {
class message;
}
class ILooper;

// The way to the router: puts messages on the link, and hands arriving messages to the looper. It also
// watches the link, and closes it when the router has fallen silent.
class IProxy : public virtual IBase {
public:
    virtual void send(nv::message& message) = 0;
};

IProxy* createProxy(ILooper* looper);

// Whether every message that comes or goes is written to the log.
void enableDebug(bool enable);
bool isDebugging();

// Writes a message to the log: all its fields while debugging, else only the SYS_ fields (route, command,
// status), since the other fields may hold passwords.
void logMessage(nv::message message);
