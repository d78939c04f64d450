#pragma once

#include "gen/slots/commands/link.h"

// Does what conv_default does, and tells whether the target has taken the value.
bool carryPlainly(Slot* from, void* source, Slot* to, void* target);
