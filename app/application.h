#pragma once

#include "base/string.h"
#include "wtk/winmgr/iapphooks.h"

// startApp starts the application through its hooks, runs the main loop until the quit message comes, and
// ends the process there. The toolkit loads its pictures from `module`. A process has only one application,
// so startApp ignores `name` and stopApp ignores `hooks`.
[[noreturn]] void startApp(HMODULE module, IAppHooks* hooks, const string& name);
void prepareApp(IAppHooks* hooks); // only starts the application, for a caller that runs its own main loop
void stopApp(IAppHooks* hooks);

// The main window's place and state, kept with the user's preferences. Loading shows the window.
void loadAllSettings();
void saveAllSettings();

// The application that run() starts.
IAppHooks* createApplication(const string& router, const string& user, const string& password);
