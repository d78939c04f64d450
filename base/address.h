#pragma once

#include <bit>
#include <string_view>

#include "base/ip6address.h"
#include "base/string.h"

// Addresses and networks as values and as text. Every IPv4 address is a number whose bytes lie in memory as
// they are written (network order); in an IP6Address it has the mapped form ::ffff:a.b.c.d. The parse
// functions change their result only when they accept the text.

struct SOCKADDR;
class ostream;

// The prefix counts within all 128 bits, also for IPv4: 10.0.0.0/8 has the prefix 104. Matching expects the
// address's bits after the prefix to be 0; ip6Mask clears them, parsing doesn't.
struct IP6Network {
    IP6Address address;
    unsigned prefix = 0;

    friend bool operator==(const IP6Network&, const IP6Network&) = default;
};

// An address, and the interface through which it is reached when it is link-local.
struct IP6ZonedAddress {
    IP6Address address;
    unsigned zone = 0;

    friend bool operator==(const IP6ZonedAddress&, const IP6ZonedAddress&) = default;
};

// Converts between network order and the machine's own byte order, in either direction.
constexpr unsigned ip4Swapped(unsigned address) {
    return std::endian::native == std::endian::little ? __builtin_bswap32(address) : address;
}
string ip4ToString(const unsigned* address);
bool parseIp4(unsigned* result, std::string_view text); // also the short forms: 10.1 is 10.0.0.1
bool parseIp4(unsigned* result, const char* text, unsigned length);
bool ip4Less(const unsigned* a, const unsigned* b);
void ip4AddHost(unsigned* address, unsigned n); // steps n addresses forward

string ip6ToString(const IP6Address& address, bool plainIPv4 = false); // plain: 10.0.0.1, not ::ffff:10.0.0.1
bool parseIp6(IP6Address* result, std::string_view text);
bool parseIp6(IP6Address* result, const char* text, unsigned length);
ostream& operator<<(ostream& stream, const IP6Address& address);

// Leaves out "/prefix" when the network is a single host.
string ip6PrefixToString(const IP6Network& network, bool plainIPv4 = false);
bool parseIp6Prefix(IP6Network* result, std::string_view text);

bool ip6IsIPv4(const IP6Address* address);
bool ip6IsUnspecified(const IP6Address* address); // :: or 0.0.0.0
void ip6FromIPv4(IP6Address* address, unsigned ipv4);
// Fills in `address` and returns it. It stays unchanged when the socket address is neither IPv4 nor IPv6.
IP6Address* ip6FromSockaddr(IP6Address* address, const SOCKADDR* socketAddress);
// The port is in network order.
void ip6ToSockaddr(const IP6Address* address, SOCKADDR* socketAddress, unsigned short port);

IP6Address ip6Netmask(unsigned prefix);
void ip6Mask(IP6Address* address, unsigned prefix); // clears the bits after the prefix
// These two convert between the prefix of an IPv4 network and its 32-bit netmask.
void ip6PrefixFromNetmask(IP6Network* network, unsigned netmask);
unsigned ip6PrefixToNetmask(const IP6Network* network);
// Whether the address lies in the network.
bool ip6NetworkMatches(const IP6Network* network, const IP6Address* address);
bool ip6NetworkContains(const IP6Network* network, const IP6Network* other);
