#pragma once

#include "base/string.h"

class IWindow;

// Plain text on the clipboard, for fields and terminals. They answer whether it worked, and else leave
// everything as it was.
bool copyText(IWindow* window, const string& text); // not an empty one
bool pasteText(IWindow* window, string& text);      // from any program: any bytes but NUL
// With `missingLetter` (platform/codepage.h), and not "?", for a character that the code page lacks.
bool pasteMarkedText(IWindow* window, string& text);
