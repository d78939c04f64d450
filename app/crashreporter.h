#pragma once

// When the client crashes, it tells the router why: the address, the registers, the backtrace and the last
// messages of its windows. The report goes over the open connection (setCrashSocket in base/client.h) and to
// the log. Then the process ends as it would have ended without the handler.
void installCrashHandler(void* stackTop); // the backtrace ends at `stackTop`

void sendCrashData(const char* bytes, unsigned length); // sends a part of the report to the router only
