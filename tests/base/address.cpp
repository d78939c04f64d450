#include "base/address.h"

#include <gtest/gtest.h>

#include "platform/sockets.h"
#include "tests/print.h"

namespace {

unsigned ip4(const char* text) {
    unsigned address = 0;
    EXPECT_TRUE(parseIp4(&address, text)) << text;
    return address;
}

IP6Address ip6(const char* text) {
    IP6Address address;
    EXPECT_TRUE(parseIp6(&address, text)) << text;
    return address;
}

IP6Network network(const char* text) {
    IP6Network network;
    EXPECT_TRUE(parseIp6Prefix(&network, text)) << text;
    return network;
}

TEST(AddressText, ReadsIPv4WithItsShortForms) {
    for (auto [text, shown] : {std::pair{"0.0.0.0", "0.0.0.0"},
                               {"1.2.3.4", "1.2.3.4"},
                               {"10.1", "10.0.0.1"},
                               {"10.1.2", "10.1.0.2"},
                               {"255.255.255.255", "255.255.255.255"}}) {
        const unsigned address = ip4(text);
        EXPECT_EQ(ip4ToString(&address), shown);
    }
    unsigned address = 5;
    for (const char* text : {"", "5", "01.2.3.4", "1.2.3.256", "1.2.3.4.5", "1.2.3.", "1..2", "1234.1",
                             "1.2 ", "-1.2", "1.+2", "1.99999999999"})
        EXPECT_FALSE(parseIp4(&address, text)) << text;
    EXPECT_FALSE(parseIp4(&address, nullptr, 3));
    EXPECT_EQ(address, 5u);
    EXPECT_TRUE(parseIp4(&address, "1.2.3.45", 7));
    EXPECT_EQ(address, ip4("1.2.3.4"));
}

TEST(AddressText, ReadsIPv6AndWritesItShort) {
    for (auto [text, shown] : {std::pair{"1:0:0:2:0:0:0:3", "1::2:0:0:0:3"},
                               {"1:2:3:4:5:6:7:0", "1:2:3:4:5:6:7::"},
                               {"1:2:3:4:5:6:7::", "1:2:3:4:5:6:7::"},
                               {"0:1:2:3:4:5:6:7", "::1:2:3:4:5:6:7"},
                               {"1:2:3:4:5:6:7:8", "1:2:3:4:5:6:7:8"},
                               {"0:0:0:0:0:0:0:0", "::"},
                               {"0:0:0:0:0:0:0:1", "::1"},
                               {"00001::", "1::"},
                               {"FE80:0:0:0:0:0:0:1", "fe80::1"},
                               {"::ffff:c0a8:101", "::ffff:192.168.1.1"},
                               {"::ffff:10.1", "::ffff:10.0.0.1"},
                               {"::102:304", "::1.2.3.4"},
                               {"::102", "::102"},
                               {"1:2:3:4:5:6:1.2.3.4", "1:2:3:4:5:6:102:304"},
                               {"1:2:3:4:5:6::1.2.3.4", "1:2:3:4:5:6:102:304"}}) {
        EXPECT_EQ(ip6ToString(ip6(text)), shown);
        EXPECT_EQ(ip6(shown), ip6(text));
    }
    EXPECT_EQ(ip6ToString(ip6("::ffff:c0a8:101"), true), "192.168.1.1");

    IP6Address address = ip6("::5");
    for (const char* text : {"", "1::2::3", ":1", "1:", "1:::2", "12345::", "1::2:3:4:5:6:7:8",
                             "1:2:3:4:5:6::7:8", "1:2:3:4:5:6:7:1.2.3.4", "1:2:3:4:5:6:7",
                             "1:2:3:4:5:6:7:8:9", "1.2.3.4", "::g", "::1.2.3.4:5", "::1%eth0", "::1.2.3.4 "})
        EXPECT_FALSE(parseIp6(&address, text)) << text;
    EXPECT_EQ(address, ip6("::5"));
}

TEST(AddressText, ReadsNetworksAndWritesThemBack) {
    struct {
        const char* text;
        unsigned prefix;
        const char* shown;
    } cases[] = {
        {"2001:db8::/32", 32, "2001:db8::/32"},
        {"::", 0, "::/0"},
        {"::/128", 128, "::/128"},
        {"::1", 128, "::1"},
        {"::/ 64", 64, "::/64"},
        {"::/+64", 64, "::/64"},
        {"::ffff:10.0.0.0/8", 104, "::ffff:10.0.0.0/8"},
        {"::ffff:10.0.0.1/32", 128, "::ffff:10.0.0.1"},
        {"::ffff:10.0.0.0/104", 104, "::ffff:10.0.0.0/8"},
        {"::ffff:1.2.3.4/64", 64, "::ffff:1.2.3.4/64"},
    };
    for (auto& [text, prefix, shown] : cases) {
        EXPECT_EQ(network(text).prefix, prefix) << text;
        EXPECT_EQ(ip6PrefixToString(network(text)), shown);
        EXPECT_EQ(network(shown), network(text));
    }
    EXPECT_EQ(ip6PrefixToString(network("::ffff:10.0.0.0/8"), true), "10.0.0.0/8");
    IP6Network result;
    for (const char* text : {"::/", "::/-1", "::/129", "::/64x", "::/99999999999", "/64", "::1/2/3"})
        EXPECT_FALSE(parseIp6Prefix(&result, text)) << text;
}

TEST(Address, CountsTheBitsOfNetmasks) {
    IP6Network network;
    for (auto [mask, prefix] : {std::pair{"255.255.255.0", 120u},
                                {"255.255.0.255", 112u},
                                {"0.0.0.0", 96u},
                                {"255.255.255.255", 128u},
                                {"255.255.254.0", 119u}}) {
        ip6PrefixFromNetmask(&network, ip4(mask));
        EXPECT_EQ(network.prefix, prefix);
    }
    network.prefix = 119;
    EXPECT_EQ(ip6PrefixToNetmask(&network), ip4("255.255.254.0"));
    network.prefix = 40;
    EXPECT_EQ(ip6PrefixToNetmask(&network), 0u);
    EXPECT_EQ(ip6Netmask(0), ip6("::"));
    EXPECT_EQ(ip6Netmask(64), ip6("ffff:ffff:ffff:ffff::"));
    EXPECT_EQ(ip6Netmask(127), ip6("ffff:ffff:ffff:ffff:ffff:ffff:ffff:fffe"));
    EXPECT_EQ(ip6Netmask(200), ip6Netmask(128));
}

TEST(Address, MatchesNetworks) {
    struct {
        const char *network, *address;
        bool matches;
    } cases[] = {
        {"2001:db8::/33", "2001:db8:7fff::1", true},
        {"2001:db8::/33", "2001:db8:8000::1", false},
        {"::/0", "ffff::1", true},
        {"::1/128", "::1", true},
        {"::1/128", "::2", false},
        {"2001:db8:4000::/33", "2001:db8:4000::", false},
    };
    for (auto& [net, text, matches] : cases) {
        const IP6Network parsed = network(net);
        const IP6Address address = ip6(text);
        EXPECT_EQ(ip6NetworkMatches(&parsed, &address), matches) << net << " " << text;
    }
    const IP6Network all = network("2001:db8::/32"), part = network("2001:db8:1::/48");
    EXPECT_TRUE(ip6NetworkContains(&all, &part));
    EXPECT_FALSE(ip6NetworkContains(&part, &all));
}

TEST(Address, CalculatesInTheOrderOfTheNetwork) {
    unsigned address = ip4("255.255.255.255");
    ip4AddHost(&address, 1);
    EXPECT_EQ(address, 0u);
    const unsigned nine = ip4("9.0.0.0"), ten = ip4("10.0.0.0");
    EXPECT_TRUE(ip4Less(&nine, &ten));
    EXPECT_FALSE(ip4Less(&ten, &nine));
    for (auto [text, isUnspecified] :
         {std::pair{"::", true}, {"::ffff:0.0.0.0", true}, {"::ffff:0.0.0.1", false}}) {
        const IP6Address address6 = ip6(text);
        EXPECT_EQ(ip6IsUnspecified(&address6), isUnspecified) << text;
    }
}

TEST(Address, GoesThroughSocketAddresses) {
    for (const char* text : {"::ffff:10.0.0.1", "fe80::1"}) {
        const IP6Address address = ip6(text);
        SOCKADDR_IN6 place;
        IP6Address back;
        ip6ToSockaddr(&address, reinterpret_cast<SOCKADDR*>(&place), 0x1234);
        EXPECT_EQ(place.sin6_port, 0x1234);
        EXPECT_EQ(*ip6FromSockaddr(&back, reinterpret_cast<SOCKADDR*>(&place)), address);
    }
}

} // namespace
