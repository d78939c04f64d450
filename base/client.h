#pragma once

#include "base/string.h"

class EventListener;
class IEventSource;
class IWindow;

// What every floor may ask of the running client. The functions are defined higher up: in app/, and in
// menus/system/ for what comes from the router. Tests link small doubles.

string getRunOption(const string& name); // what the host program passed to the client; empty when it didn't
IWindow* getMainWindow();                // null while there is none
unsigned getUptime();                    // the router's uptime in seconds; ages are measured against it
void setCrashSocket(unsigned socket);    // the connection over which a crash is reported

// Whether secret fields show their text masked, and the event source that announces a change of that setting.
bool isHidingPasswords();
IEventSource* getHidePasswordsNotifier();

// What the router says of itself, for the main window's title. Each text is empty until the router has sent
// it. A listener is called whenever one of the texts may have changed, for as long as the client runs.
struct RouterDescription {
    string identity, version, board, architecture;
};
RouterDescription getRouterDescription();
void addRouterDescriptionListener(EventListener* listener);
