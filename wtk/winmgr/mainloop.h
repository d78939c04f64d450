#pragma once

#include "platform/desktop.h"

class IWindow;
class IAppHooks;

// Takes one message and handles it: keyboard navigation, the application and the tooltips see the message
// before its window does. The quit message ends the process. Code that must wait without freezing the windows
// calls processMessage(getActiveApp()) in a loop.
void processMessage(IAppHooks* hooks);
IAppHooks* getActiveApp(); // the hooks that processMessage was last called with
