/*
 * Converts IPv4 addresses, netmasks and IPv6 addresses between text and stored bytes. The factory
 * functions pick a convertor, and the template they share refuses an unset address unless the
 * caller allows zero. The IPv4 convertors pass the work on to the free functions at the end, which
 * build the result aside and store it only after the whole text has been read.
 */
#include "values/convertors/addresses.h"

#include <algorithm>

#include "base/address.h"
#include "values/kit/reader.h"
#include "values/kit/valueconvertor.h"
#include "values/kit/writer.h"

namespace {

template<class T> class AddressConvertor : public ValueConvertor<T> {
public:
    AddressConvertor(bool zeroAllowed) : zeroAllowed(zeroAllowed) {}

protected:
    // Goes through the virtual isSet, so Ip6Convertor's own test for an unset address decides here
    // too.
    bool accepts(const T& value) override { return zeroAllowed || this->isSet(&value); }

    const bool zeroAllowed;
};

class IpConvertor : public AddressConvertor<unsigned> {
public:
    using AddressConvertor::AddressConvertor;

    string describe() override { return zeroAllowed ? "ip address" : "non zero ip address"; }
    SortPrefix getSortPrefix(const void* value) override {
        return numberPrefix(ip4Swapped(valueAt<unsigned>(value)));
    }

protected:
    string print(const unsigned& value) override { return ip2string(value); }
    bool read(const string& text, unsigned& value) override { return string2ip(text, &value); }
    bool before(const unsigned& a, const unsigned& b) override { return ip4Less(&a, &b); }
};

class NetmaskConvertor : public AddressConvertor<unsigned> {
public:
    using AddressConvertor::AddressConvertor;

    string describe() override { return "netmask"; }

protected:
    string print(const unsigned& value) override { return netmask2string(value); }
    bool read(const string& text, unsigned& value) override {
        value = 0;
        return string2netmask(text, &value);
    }
    bool before(const unsigned& a, const unsigned& b) override { return ip4Less(&a, &b); }
};

class Ip6Convertor : public AddressConvertor<IP6Address> {
public:
    using AddressConvertor::AddressConvertor;

    bool isSet(const void* value) override {
        return !ip6IsUnspecified(static_cast<const IP6Address*>(value));
    }
    string describe() override { return zeroAllowed ? "ipv6 address" : "non zero ipv6 address"; }

protected:
    string print(const IP6Address& value) override { return ip6ToString(value); }
    bool read(const string& text, IP6Address& value) override { return parseIp6(&value, text); }
    bool before(const IP6Address& a, const IP6Address& b) override {
        return std::memcmp(a.bytes, b.bytes, sizeof a.bytes) < 0;
    }
};

} // namespace

IConvertor* ipConvertor(bool zeroAllowed) { return new IpConvertor(zeroAllowed); }
IConvertor* ip6Convertor(bool zeroAllowed) { return new Ip6Convertor(zeroAllowed); }
IConvertor* netmaskConvertor(bool zeroAllowed) { return new NetmaskConvertor(zeroAllowed); }

string ip2string(unsigned address) { return ip4ToString(&address); }

bool string2ip(std::string_view text, unsigned* address) {
    TextReader reader(text);
    unsigned char bytes[4] = {};
    unsigned last = 0;
    // Each number before the last fills the next byte from the left. In 10.1, 10 goes to bytes[0],
    // then 1 ends the text and lands in bytes[3], while the bytes between stay 0. A dot after the
    // fourth number fails.
    for (unsigned count = 0;; ++count) {
        if (count == 4 || !reader.read(last, 0) || last > 255) return false;
        if (reader.atEnd()) break;
        if (!reader.take('.') || count == 3) return false;
        bytes[count] = last;
    }
    bytes[3] = last;
    std::memcpy(address, bytes, sizeof bytes);
    return true;
}

string netmask2string(unsigned mask) {
    const unsigned bits = ip4Swapped(mask), length = std::countl_one(bits);
    if (length < 32 && bits << length) return ip2string(mask);
    return ShortText() << length;
}

bool string2netmask(std::string_view text, unsigned* mask) {
    constexpr int dotsOfMask = 3; // with fewer, a part was left out
    if (text.find('.') != text.npos)
        return std::ranges::count(text, '.') == dotsOfMask && string2ip(text, mask);
    unsigned length;
    // Length 24 gives 0xFFFFFF00 before the swap. Length 0 has its own case, again to avoid a
    // shift by 32.
    if (!string2number(text, length) || length > 32) return false;
    *mask = ip4Swapped(length ? 0xFFFFFFFF << (32 - length) : 0);
    return true;
}
