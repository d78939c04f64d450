#pragma once

#include "base/iconvertor.h"

// Addresses and netmasks. An IPv4 value lies in network order, an IPv6 value is an IP6Address.

IConvertor* ipConvertor(bool zeroAllowed);
IConvertor* ip6Convertor(bool zeroAllowed);
IConvertor* netmaskConvertor(bool zeroAllowed);

string ip2string(unsigned address);
// Takes short forms, in which the last number is always the last byte (10.1 is 10.0.0.1, 10 is 0.0.0.10), and
// hexadecimal and octal parts. string2ip and string2netmask write their result only when the whole text is
// valid.
bool string2ip(std::string_view text, unsigned* address);

// A netmask is written as a prefix length, 0 to 32, or in dotted form. It is shown in dotted form only when
// its set bits have gaps.
string netmask2string(unsigned mask);
bool string2netmask(std::string_view text, unsigned* mask);
