#pragma once

#include "base/string.h"

class IWindow;

// Plain text on the clipboard, for fields and terminals. The functions return whether they worked; on
// failure they change nothing.
bool copyText(IWindow* window, const string& text); // fails for an empty text
bool pasteText(IWindow* window, string& text);      // from any program: the text may hold any bytes but NUL
// Like pasteText, but a character that the code page lacks becomes `missingLetter` (platform/codepage.h), not
// "?".
bool pasteMarkedText(IWindow* window, string& text);
