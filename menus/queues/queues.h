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

// Shared by the simple queues and the queue tree
// The table, shown as a tree. The caller must add the slots "Parent" and "Load".
CMap& limitingQueues(const char* name, const unsigned* served);
SMultiString& packetMarks();
SNumber& queuePriority();
SStatusBar& queuedInAll(); // the bytes and packets that wait in all the router's queues
SNumber& queueLoad();      // the hidden slot "Load", which picks the row's icon
