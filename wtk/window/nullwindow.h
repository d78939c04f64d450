#pragma once

#include "wtk/window/iwindow.h"

// A hidden window that tells its listener of one message, with a MsgEvent that holds the two parameters.
// Timers, sockets and look-ups reach the program through such windows. It lives until destroy().
IWindow* createNullWindow(unsigned message, EventListener* listener);
