#pragma once

#include "gen/menu.h"

// The address of the other end of a test. It must be given, and may be typed as a host's name; a link-local
// address can name its interface.

// clang-format off
inline SUnion& peerAddress(const char* name, nv::be32_id v4, nv::addr6_id v6, nv::u32_id zone) {
    return sunion(name) | keepsChoice | hostNames | with({sipAddress().id(v4) | nonZero, sip6ZonedAddress().id(v6, zone) | nonZero});
}
// clang-format on
