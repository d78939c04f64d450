/*
 * Parses, prints, checks and sorts networks, address ranges and flows. The IPv4 network and range
 * convertors are thin: their print and read go through the free functions at the end, where
 * ipRange2string and string2ipRange build on the network functions. IPv4 numbers stay in network
 * byte order all the way. Masking works on them as they are, and bytes are swapped only where
 * numeric order or adjacent bits matter. Each parser fills local variables first and copies them
 * out after the last check.
 */
#include "values/convertors/networks.h"

#include <algorithm>

#include "base/address.h"
#include "base/numberpair.h"
#include "values/convertors/addresses.h"
#include "values/kit/valueconvertor.h"
#include "values/kit/writer.h"

namespace {

// A mask with all bits set reads the same in both byte orders, so it can be compared without a
// swap.
constexpr unsigned oneHost = 0xFFFFFFFF;

// Addresses are compared in host byte order, so that 9.0.0.1 comes before 10.0.0.1.
NumberPair inHostOrder(const NumberPair& value) {
    return {ip4Swapped(value.first), ip4Swapped(value.second)};
}

// Two addresses with a dash between them
bool readEnds(std::string_view text, NumberPair& ends) {
    // The first end may already be written when the second one fails, so callers pass a local pair
    // and look at it only on success.
    const auto dash = text.find('-');
    return dash != text.npos && string2ip(text.substr(0, dash), &ends.first) &&
           string2ip(text.substr(dash + 1), &ends.second);
}

class NetworkConvertor : public ValueConvertor<NumberPair> {
public:
    NetworkConvertor(bool zeroAllowed, bool strict) : zeroAllowed(zeroAllowed), strict(strict) {}

    string describe() override { return "network address"; }
    string getTooltip(const string& text) override {
        unsigned address, mask;
        // A single host has no span to show, so it gets an empty tooltip, like text that doesn't
        // parse.
        if (!string2network(text, &address, &mask) || mask == oneHost) return {};
        return ip2string(address & mask) + " - " + ip2string(address | ~mask);
    }

protected:
    string print(const NumberPair& value) override { return network2string(value.first, value.second); }
    bool read(const string& text, NumberPair& value) override {
        return string2network(text, &value.first, &value.second);
    }
    bool accepts(const NumberPair& value) override {
        const auto [address, mask] = value;
        return !(strict && (address & ~mask)) && (zeroAllowed || address);
    }
    bool before(const NumberPair& a, const NumberPair& b) override { return inHostOrder(a) < inHostOrder(b); }

private:
    const bool zeroAllowed, strict;
};

class Network6Convertor : public ValueConvertor<IP6Network> {
public:
    Network6Convertor(bool zeroAllowed, bool strict) : zeroAllowed(zeroAllowed), strict(strict) {}

    bool isSet(const void* value) override {
        const auto network = valueAt<IP6Network>(value);
        // Only ::/0 counts as not set; ::/64 is set because its prefix isn't 0.
        return !ip6IsUnspecified(&network.address) || network.prefix;
    }
    string describe() override { return "ipv6 network address"; }
    string getTooltip(const string& text) override {
        IP6Network network;
        if (!parseIp6Prefix(&network, text) || network.prefix == 128) return {};
        IP6Address first = network.address, last = network.address;
        ip6Mask(&first, network.prefix);
        const IP6Address mask = ip6Netmask(network.prefix);
        // Sets the bits after the prefix to get the last address. With a prefix of 64, bytes 0 to
        // 7 stay and bytes 8 to 15 become 0xFF.
        for (unsigned i = 0; i < sizeof mask.bytes; ++i) last.bytes[i] |= ~mask.bytes[i];
        return ip6ToString(first) + "\n" + ip6ToString(last);
    }

protected:
    string print(const IP6Network& value) override { return ip6PrefixToString(value); }
    bool read(const string& text, IP6Network& value) override { return parseIp6Prefix(&value, text); }
    bool accepts(const IP6Network& value) override {
        // ip6Mask changes its argument, so it works on a copy and the original is left for the
        // comparison.
        IP6Address masked = value.address;
        ip6Mask(&masked, value.prefix);
        return (!strict || masked == value.address) && (zeroAllowed || !ip6IsUnspecified(&value.address));
    }
    bool before(const IP6Network& a, const IP6Network& b) override {
        const int order = std::memcmp(a.address.bytes, b.address.bytes, sizeof a.address.bytes);
        // For equal addresses the shorter prefix, which is the larger network, comes first.
        return order ? order < 0 : a.prefix < b.prefix;
    }

private:
    const bool zeroAllowed, strict;
};

class IpRangeConvertor : public ValueConvertor<NumberPair> {
public:
    string describe() override { return "ip address range"; }

protected:
    string print(const NumberPair& value) override { return ipRange2string(value.first, value.second); }
    bool read(const string& text, NumberPair& value) override {
        return string2ipRange(text, &value.first, &value.second);
    }
    bool before(const NumberPair& a, const NumberPair& b) override { return inHostOrder(a) < inHostOrder(b); }
};

class FlowConvertor : public ShownConvertor<NumberPair> {
public:
    string describe() override { return "network flow"; }

protected:
    string print(const NumberPair& value) override {
        const auto [address, port] = value;
        string text = ip2string(address);
        // Port 0 is left out, so such a flow shows just its address.
        if (port) text += (ShortText() << ':' << port).view();
        return text;
    }
    bool before(const NumberPair& a, const NumberPair& b) override {
        return a.first == b.first ? a.second < b.second : ip4Less(&a.first, &b.first);
    }
};

} // namespace

IConvertor* networkConvertor(bool zeroAllowed, bool strict) {
    return new NetworkConvertor(zeroAllowed, strict);
}
IConvertor* network6Convertor(bool zeroAllowed, bool strict) {
    return new Network6Convertor(zeroAllowed, strict);
}
IConvertor* ipRangeConvertor(bool) { return new IpRangeConvertor; }
IConvertor* flowConvertor() { return new FlowConvertor; }

string network2string(unsigned address, unsigned mask) {
    string text = ip2string(address);
    if (mask != oneHost) text.append('/').append(netmask2string(mask));
    return text;
}

string ipRange2string(unsigned first, unsigned last) {
    if (first == last) return ip2string(first);
    const unsigned hosts = ip4Swapped(first ^ last);
    const bool isNetwork = (hosts & (hosts + 1)) == 0 && (ip4Swapped(first) & hosts) == 0;
    if (isNetwork) return network2string(first, ~(first ^ last));
    return ip2string(first).append('-').append(ip2string(last));
}

bool string2network(std::string_view text, unsigned* address, unsigned* mask) {
    const auto slash = text.find('/');
    if (slash == text.npos) {
        if (!string2ip(text, address)) return false;
        *mask = oneHost;
        return true;
    }
    unsigned network, length;
    if (slash + 1 == text.size() || !string2ip(text.substr(0, slash), &network) ||
        !string2netmask(text.substr(slash + 1), &length))
        return false;
    *address = network;
    *mask = length;
    return true;
}

bool string2ipRange(std::string_view text, unsigned* first, unsigned* last) {
    unsigned address, mask;
    // A single address also takes this path: its mask is oneHost, so ~mask is 0 and both ends are
    // equal.
    if (string2network(text, &address, &mask)) {
        if (address & ~mask) return false;
        *first = address;
        *last = address | ~mask;
        return true;
    }
    NumberPair ends;
    if (!readEnds(text, ends) || isRangeWithCutEnd(text)) return false;
    *first = ends.first;
    *last = ends.second;
    return true;
}

bool isRangeWithCutEnd(std::string_view text) {
    constexpr int dotsOfAddress = 3;
    NumberPair ends;
    return readEnds(text, ends) && ip4Less(&ends.second, &ends.first) &&
           std::ranges::count(text.substr(text.find('-')), '.') < dotsOfAddress;
}
