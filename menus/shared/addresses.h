#pragma once

#include "gen/menu.h"

// Fields that take IPv4 and IPv6 alike. Each address family travels in fields of its own, and only the family
// in use is sent.

// clang-format off
inline SUnion& eitherAddress(const char* name, nv::be32_id v4, nv::addr6_id v6) {
    return sunion(name) | keepsChoice | with({sipAddress().id(v4), sip6Address().id(v6)});
}

// An address that must be given, and may be typed as a host's name.
inline SUnion& serverAddress(const char* name, nv::be32_id v4, nv::addr6_id v6) {
    return sunion(name) | keepsChoice | hostNames | with({sipAddress().id(v4) | nonZero, sip6Address().id(v6) | nonZero});
}

// The element of a list of networks.
inline SUnion& eitherNetwork(SNetwork& v4, SNetwork6& v6) { return sunion() | keepsChoice | with({v4, v6}); }
// clang-format on
