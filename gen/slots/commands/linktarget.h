#pragma once

#include "gen/slots/commands/link.h"

class IObject;

// The far end of a link: how its target is found, filled, and run or opened.

// False when nothing was done: the target doesn't exist, or an edited value is invalid. The source and its
// views may be null.
bool followLink(const SContextMenu& entry, IObject* source, const Views* views);

// Whether the entry fills a command or an item. These have a single object, so the entry can serve only one
// row at a time: a second row would overwrite the values of the first.
bool fillsOneForAll(const SContextMenu& entry);
