#pragma once

#include "base/vector.h"

// For add-ons: these open the Ping window with nothing but the address filled in, and start it. With an
// address that can't be pinged it only opens.

void ipPing(unsigned address); // in network order
void macPing(const vector<unsigned char>& address);
