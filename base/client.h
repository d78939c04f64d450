#pragma once

#include "base/string.h"

class IEventSource;
class IWindow;

// What every floor may ask of the running client. The application shell answers; tests bring small doubles.

string getRunOption(const string& name); // what the host program passed to the client; empty when it didn't
IWindow* getMainWindow();                // null while there is none
unsigned getUptime();                    // the router's, in seconds: what all ages are measured against
void setCrashSocket(unsigned socket);    // the connection over which a crash is reported

// Whether secret fields show their text masked, and who tells when that changes.
bool isHidingPasswords();
IEventSource* getHidePasswordsNotifier();
