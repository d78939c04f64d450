#pragma once

#include "base/iconvertor.h"

// Networks, "10.0.0.0/8", and ranges of addresses, "10.0.0.1-10.0.0.4". An IPv4 value is a NumberPair in
// network order (address and mask, first and last address), an IPv6 network is an IP6Network.

// With `strict`, an address that has bits set beyond its prefix is refused.
IConvertor* networkConvertor(bool zeroAllowed, bool strict);
IConvertor* network6Convertor(bool zeroAllowed, bool strict);
IConvertor* ipRangeConvertor(bool flag = false); // nothing depends on the flag
IConvertor* flowConvertor();                     // shows an address and a port, "10.0.0.1:80"; reads no text

string network2string(unsigned address, unsigned mask); // leaves out the mask of a single host
string ipRange2string(unsigned first, unsigned last);   // as "10.0.0.0/8" if the range is a network

// These functions write their results only when the whole text is valid. A range may also be typed as a
// network.
bool string2network(std::string_view text, unsigned* address, unsigned* mask);
bool string2ipRange(std::string_view text, unsigned* first, unsigned* last);

// Whether the text is like "10.11.0.1-5": its end has fewer than four numbers and, read as an address, lies
// below its start. Such a text is neither a range nor a host's name.
bool isRangeWithCutEnd(std::string_view text);
