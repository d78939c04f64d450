/*
 * Converts IP addresses and prefixes to and from text, netmasks and socket addresses, and tests
 * whether networks contain them. An IPv4 address is held in the 16 bytes of an IPv6 one behind
 * mappedPrefix, so the same functions serve both. As a plain unsigned it stays in network byte
 * order, and ip4Swapped makes it a number for arithmetic and comparison. The parsers eat the text
 * from the front with take, stop at a NUL, and write their result only on success.
 */
#include "base/address.h"

#include <algorithm>
#include <bit>
#include <charconv>
#include <cstring>

#include "base/characters.h"
#include "base/log.h"
#include "platform/sockets.h"

// The IPv4 part fills the last 4 of 16 bytes, so an IPv4 /24 is stored as 96 + 24 = 120.
constexpr unsigned ipv4Offset = 12, ipv4Bits = 96, allBits = 128;
constexpr IP6Address mappedPrefix = {{0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0xFF, 0xFF}};

static unsigned ipv4Of(const IP6Address& address) {
    unsigned ipv4;
    std::memcpy(&ipv4, address.bytes + ipv4Offset, sizeof ipv4);
    return ipv4;
}

static void appendNumber(string& text, unsigned number, int base) {
    char digits[16];
    text.append(digits, std::to_chars(digits, digits + sizeof digits, number, base).ptr);
}

static bool startsWithDigit(std::string_view text) { return !text.empty() && isDigit(text[0]); }

// Each removes a character, or a number, from the front of the text. False: the text doesn't start with it.
static bool take(std::string_view& text, char c) {
    if (!text.starts_with(c)) return false;
    text.remove_prefix(1);
    return true;
}
static bool take(std::string_view& text, unsigned& number, int base) {
    // from_chars accepts no blank, sign or "0x" here. A number that is too large also gives false,
    // but its digits are gone from the text by then, so a caller must give up.
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, base);
    text.remove_prefix(end - text.data());
    return error == std::errc();
}

static std::string_view upToNul(std::string_view text) { return text.substr(0, text.find('\0')); }

string ip4ToString(const unsigned* address) {
    string text;
    for (int shift = 24; shift >= 0; shift -= 8) {
        if (!text.empty()) text += '.';
        appendNumber(text, ip4Swapped(*address) >> shift & 0xFF, 10);
    }
    return text;
}

bool parseIp4(unsigned* result, std::string_view text) {
    text = upToNul(text);
    unsigned parts[4] = {}, count = 0;
    do {
        // The count is checked before a fifth part could be stored. A zero may stand alone but not
        // before another digit, so "010" is refused.
        if (count == 4 || !startsWithDigit(text) || (text[0] == '0' && startsWithDigit(text.substr(1))))
            return false;
        if (!take(text, parts[count], 10) || parts[count] > 255) return false;
        ++count;
    } while (take(text, '.'));
    if (!text.empty() || count < 2) return false;

    std::swap(parts[count - 1], parts[3]); // in a short form, the last part given is the last byte
    *result = ip4Swapped(parts[0] << 24 | parts[1] << 16 | parts[2] << 8 | parts[3]);
    return true;
}

// A null text is refused. The length is an upper bound, as a NUL may end the text sooner.
bool parseIp4(unsigned* result, const char* text, unsigned length) {
    return text && parseIp4(result, std::string_view(text, length));
}

bool ip4Less(const unsigned* a, const unsigned* b) { return ip4Swapped(*a) < ip4Swapped(*b); }

void ip4AddHost(unsigned* address, unsigned n) { *address = ip4Swapped(ip4Swapped(*address) + n); }

string ip6ToString(const IP6Address& address, bool plainIPv4) {
    const unsigned ipv4 = ipv4Of(address);
    const string dotted = ip4ToString(&ipv4);
    if (plainIPv4 && ip6IsIPv4(&address)) return dotted;

    unsigned groups[8];
    for (int i = 0; i < 8; ++i) groups[i] = address.bytes[2 * i] << 8 | address.bytes[2 * i + 1];
    // The first run of zero groups, even a single one, is what "::" replaces.
    const unsigned* zeros = std::find(groups, groups + 8, 0u);
    const unsigned* afterZeros =
        std::find_if(zeros, std::cend(groups), [](unsigned group) { return group != 0; });
    // Exactly six leading zero groups give the dotted form, as in ::1.2.3.4. In ::1 there are
    // seven, so it stays hexadecimal.
    if (zeros == groups && afterZeros == groups + 6) return "::" + dotted;
    if (zeros == groups && afterZeros == groups + 5 && *afterZeros == 0xFFFF) return "::ffff:" + dotted;

    string text;
    for (const unsigned* group = groups; group < groups + 8; ++group) {
        if (group == zeros) {
            text += "::";
            // One less, because the loop's increment follows. If the zeros reach the end, the loop
            // stops here and the text ends in "::".
            group = afterZeros - 1;
            continue;
        }
        if (group != groups && group != afterZeros) text += ':';
        appendNumber(text, *group, 16);
    }
    return text;
}

bool parseIp6(IP6Address* result, std::string_view text) {
    text = upToNul(text);
    unsigned char bytes[16];
    unsigned stored = 0;
    int gap = -1; // where "::" stands
    do {
        if (stored > 0 && !take(text, ':')) return false;
        // After a separator, one more colon makes "::". At the very start no separator has been
        // taken, so two are needed. A second "::" is refused, since the zeros could then be shared
        // out in several ways.
        if (take(text, ':')) {
            if (gap >= 0 || (stored == 0 && !take(text, ':'))) return false;
            gap = static_cast<int>(stored);
            if (text.empty()) break;
        }
        // Kept because a dotted ending is noticed only after its first number has been read as
        // hexadecimal. parseIp4 then reads it again from here, and as it wants the whole text,
        // nothing can follow.
        const std::string_view rest = text;
        unsigned group;
        if (!take(text, group, 16)) return false;
        if (text.starts_with('.')) {
            unsigned ipv4;
            if (stored > ipv4Offset || !parseIp4(&ipv4, rest)) return false;
            std::memcpy(bytes + stored, &ipv4, sizeof ipv4);
            stored += sizeof ipv4;
            break;
        }
        if (group > 0xFFFF) return false;
        bytes[stored++] = group >> 8;
        bytes[stored++] = group;
        // Stops before a 17th byte could be written. A "::" beside eight full groups is refused
        // too, as it would stand for nothing.
        if (stored == sizeof bytes && (!text.empty() || gap >= 0)) return false;
    } while (!text.empty());
    // Without "::" all 16 bytes must be given, so a dotted IPv4 address alone is refused.
    if (stored < sizeof bytes && gap < 0) return false;

    *result = {};
    // What stood before the gap goes to the front and the rest to the end, with zeros between.
    // "1::2" stores 4 bytes with the gap at 2, so bytes 0 and 1 stay and the other two become
    // bytes 14 and 15.
    const unsigned before = gap < 0 ? stored : gap;
    std::copy(bytes, bytes + before, result->bytes);
    std::copy_backward(bytes + before, bytes + stored, std::end(result->bytes));
    return true;
}

bool parseIp6(IP6Address* result, const char* text, unsigned length) {
    return text && parseIp6(result, std::string_view(text, length));
}

ostream& operator<<(ostream& stream, const IP6Address& address) { return stream << ip6ToString(address); }

string ip6PrefixToString(const IP6Network& network, bool plainIPv4) {
    string text = ip6ToString(network.address, plainIPv4);
    // A full length goes without saying, except for an unspecified address, which parseIp6Prefix
    // reads as length 0 when no slash follows.
    if (network.prefix == allBits && !ip6IsUnspecified(&network.address)) return text;
    const bool countsIPv4 = ip6IsIPv4(&network.address) && network.prefix >= ipv4Bits;
    text += '/';
    appendNumber(text, network.prefix - (countsIPv4 ? ipv4Bits : 0), 10);
    return text;
}

bool parseIp6Prefix(IP6Network* result, std::string_view text) {
    IP6Network network;
    const std::size_t slash = text.rfind('/');
    if (!parseIp6(&network.address, text.substr(0, slash))) return false;
    if (slash == text.npos) {
        network.prefix = ip6IsUnspecified(&network.address) ? 0 : allBits;
    } else {
        text.remove_prefix(slash + 1);
        // Blanks and a "+" may stand before the length, as before any number that people type.
        text.remove_prefix(std::min(text.find_first_not_of(" \t\n\v\f\r"), text.size()));
        take(text, '+');
        // The length must end the text. After an IPv4 address, "/24" becomes 120, while 33 to 128
        // is taken as counting all bits already, so "/120" means the same.
        if (!take(text, network.prefix, 10) || !text.empty() || network.prefix > allBits) return false;
        // People write an IPv4 prefix as 0 to 32; it is stored as a count of all 128 bits.
        if (ip6IsIPv4(&network.address) && network.prefix <= 32) network.prefix += ipv4Bits;
    }
    *result = network;
    return true;
}

bool ip6IsIPv4(const IP6Address* address) {
    return std::equal(address->bytes, address->bytes + ipv4Offset, mappedPrefix.bytes);
}

bool ip6IsUnspecified(const IP6Address* address) {
    return *address == IP6Address() || *address == mappedPrefix;
}

void ip6FromIPv4(IP6Address* address, unsigned ipv4) {
    *address = mappedPrefix;
    std::memcpy(address->bytes + ipv4Offset, &ipv4, sizeof ipv4);
}

IP6Address ip6Netmask(unsigned prefix) {
    IP6Address mask;
    std::fill(std::begin(mask.bytes), std::end(mask.bytes), 0xFF);
    ip6Mask(&mask, prefix);
    return mask;
}

void ip6Mask(IP6Address* address, unsigned prefix) {
    // For a prefix of 20, bytes 0 and 1 stay, byte 2 keeps its upper 4 bits and the rest become 0.
    // On a byte boundary the shifted mask has no bits in the low byte, so that byte is cleared as
    // well. From 128 on nothing changes.
    for (unsigned i = prefix / 8; i < sizeof address->bytes; ++i)
        address->bytes[i] &= i == prefix / 8 ? 0xFF00 >> prefix % 8 : 0;
}

void ip6PrefixFromNetmask(IP6Network* network, unsigned netmask) {
    network->prefix = ipv4Bits + std::countl_one(ip4Swapped(netmask));
}

unsigned ip6PrefixToNetmask(const IP6Network* network) {
    return network->prefix <= ipv4Bits ? 0 : ipv4Of(ip6Netmask(network->prefix));
}

bool ip6NetworkMatches(const IP6Network* network, const IP6Address* address) {
    IP6Address masked = *address;
    ip6Mask(&masked, network->prefix);
    // Only bytes that the prefix touches are compared: 3 for a prefix of 20. The network's own
    // address isn't masked, so its bits past the prefix in the last of these bytes must be zero
    // for a match.
    const unsigned compared = std::min((network->prefix + 7) / 8, 16u);
    return std::equal(masked.bytes, masked.bytes + compared, network->address.bytes);
}

bool ip6NetworkContains(const IP6Network* network, const IP6Network* other) {
    // The other network must be no wider than this one, and its address must lie inside.
    return other->prefix >= network->prefix && ip6NetworkMatches(network, &other->address);
}

IP6Address* ip6FromSockaddr(IP6Address* address, const SOCKADDR* socketAddress) {
    // The structure is copied out before its fields are read, so the pointer needs no particular
    // alignment. Any other family leaves the address as it was.
    if (socketAddress->sa_family == AF_INET) {
        SOCKADDR_IN from;
        std::memcpy(&from, socketAddress, sizeof from);
        ip6FromIPv4(address, from.sin_addr.s_addr);
    } else if (socketAddress->sa_family == AF_INET6) {
        SOCKADDR_IN6 from;
        std::memcpy(&from, socketAddress, sizeof from);
        std::memcpy(address->bytes, from.sin6_addr, sizeof address->bytes);
    }
    return address;
}

void ip6ToSockaddr(const IP6Address* address, SOCKADDR* socketAddress, unsigned short port) {
    // A mapped address goes out as AF_INET. The port is stored as given, so it must come in
    // network byte order, and the buffer must have room for a SOCKADDR_IN6, which is larger than a
    // SOCKADDR.
    if (ip6IsIPv4(address)) {
        const SOCKADDR_IN to{AF_INET, port, {ipv4Of(*address)}, {}};
        std::memcpy(socketAddress, &to, sizeof to);
    } else {
        SOCKADDR_IN6 to{AF_INET6, port, 0, {}, 0};
        std::memcpy(to.sin6_addr, address->bytes, sizeof address->bytes);
        std::memcpy(socketAddress, &to, sizeof to);
    }
}
