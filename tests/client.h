#pragma once

#include "base/string.h"

class IWindow;

// Stands in for the running client (base/client.h) where a test doesn't bring its own.
void setRunOption(const string& name, const string& value);
unsigned getCrashSocket();
void setMainWindow(IWindow* windowOrNull);
void setUptime(unsigned seconds);
void setHidingPasswords(bool hide); // and tells who listens
