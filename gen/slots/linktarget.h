#pragma once

#include "gen/slots/link.h"

class IObject;

// The far end of a link: how its target is found, filled, and run or opened.

// False when nothing was done: the target doesn't exist, or an edited value is wrong. The source and its
// views may be null.
bool followLink(const SContextMenu& entry, IObject* source, const Views* views);

// Whether it fills a command or an item, whose one object a second row would take from the first.
bool fillsOneForAll(const SContextMenu& entry);
