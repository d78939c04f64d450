#pragma once

// An IPv6 address in network byte order. It can also carry an IPv4 address, in the mapped form
// ::ffff:a.b.c.d.
struct IP6Address {
    unsigned char bytes[16] = {};

    friend bool operator==(const IP6Address&, const IP6Address&) = default;
};
