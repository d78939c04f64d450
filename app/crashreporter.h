#pragma once

// When the client crashes, it tells the router why: the place, the registers, the calls and the last messages
// of its windows. The report goes over the open connection (setCrashSocket in base/client.h) and to the log.
// Then the process ends as it would have ended.
void installCrashHandler(void* stackTop); // where the backtrace ends

void sendCrashData(const char* bytes, unsigned length); // a part of the report, to the router only
