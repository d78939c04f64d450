#pragma once

#include "platform/desktop.h"

class IWindow;
class IAppHooks;

// Takes one message and handles it: keyboard navigation, the application and the tooltips see it before its
// window does. The quit message ends the process. Code that must wait while the windows live calls it again
// and again with getActiveApp().
void processMessage(IAppHooks* hooks);
IAppHooks* getActiveApp(); // the hooks of the last call
