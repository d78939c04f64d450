#pragma once

#include "base/vector.h"

// For add-ons: these functions open the Ping window with nothing but the address filled in, and start the
// ping. With an address that can't be pinged, the window opens but nothing starts.

void ipPing(unsigned address); // in network order
void macPing(const vector<unsigned char>& address);
