#pragma once

#include "gen/menu.h"

// The tables of the Queues menu, and what they share.

CMap& simpleQueues();
CMap& interfaceQueues();
CMap& queueTree();
CMap& queueTypes();

inline unsigned* simpleQueuePath() { return path(20, 9); }
inline unsigned* queueTreePath() { return path(20, 12); }
inline unsigned* queueTypePath() { return path(20, 10); } // kept current from the login on

// For the two kinds of queues that limit traffic
CMap& limitingQueues(const char* name, const unsigned* served); // a tree; needs "Parent" and "Load"
SMultiString& packetMarks();
SNumber& queuePriority();
SStatusBar& queuedInAll(); // what waits in all the router's queues
SNumber& queueLoad();      // picks the icon
