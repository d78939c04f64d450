#pragma once

#include "base/string.h"
#include "wtk/winmgr/iapphooks.h"

// The client's life: it starts with what the host has given, runs the main loop until the quit message, and
// ends the process there. The toolkit takes its pictures from the module. There is one application, so
// neither its name nor what stopApp is given makes a difference.
[[noreturn]] void startApp(HMODULE module, IAppHooks* hooks, const string& name);
void prepareApp(IAppHooks* hooks); // up to the loop, for who brings one
void stopApp(IAppHooks* hooks);

// The main window's place and state, kept with the user's preferences. Loading shows the window.
void loadAllSettings();
void saveAllSettings();

// The application that run() starts.
IAppHooks* createApplication(const string& router, const string& user, const string& password);
