#include "api/proxy.h"

static bool debugging;

IProxy* createProxy(ILooper*) { return nullptr; } // tests bring their own: router.h
void enableDebug(bool enable) { debugging = enable; }
bool isDebugging() { return debugging; }
