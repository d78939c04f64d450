#pragma once

#include "platform/types.h"

// Hands an address to the desktop's opener, which shows it in the user's browser. The address is the opener's
// one argument, and no shell sees it; whoever calls has checked what kind of address it is.
//
// False: there is no opener. When one ends and says that it has failed, the window is posted the message.
BOOL openInBrowser(const char* address, HWND window, UINT failureMessage);
