#pragma once

#include "platform/types.h"

// Hands an address to the desktop's opener, which shows it in the user's browser. The address is the opener's
// one argument, and no shell sees it; the caller must have checked what kind of address it is.
//
// Returns false when the opener can't be started. When the opener later exits with an error, `failureMessage`
// is posted to the window.
BOOL openInBrowser(const char* address, HWND window, UINT failureMessage);
