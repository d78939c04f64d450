#pragma once

#include "base/string.h"

class EventListener;
class IEventSource;
class IWindow;

// What every floor may ask of the running client. The application shell answers, and the system's menus
// for what the router tells; tests bring small doubles.

string getRunOption(const string& name); // what the host program passed to the client; empty when it didn't
IWindow* getMainWindow();                // null while there is none
unsigned getUptime();                    // the router's, in seconds: what all ages are measured against
void setCrashSocket(unsigned socket);    // the connection over which a crash is reported

// Whether secret fields show their text masked, and who tells when that changes.
bool isHidingPasswords();
IEventSource* getHidePasswordsNotifier();

// What the router says of itself, for the main window's title. A text is empty until it has come. The
// listener hears of every change that may matter, for as long as the client runs.
struct RouterDescription {
    string identity, version, board, architecture;
};
RouterDescription getRouterDescription();
void addRouterDescriptionListener(EventListener* listener);
