#pragma once

#include "gen/slots/single/text.h"

// A text of many lines in a font of fixed pitch, such as the dump of a packet. It can be read and copied, and
// is never changed.
SString& sfixedFontString(const char* name = nullptr);
