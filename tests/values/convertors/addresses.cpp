#include "values/convertors/addresses.h"

#include "base/address.h"
#include "base/numberpair.h"
#include "tests/values/convertors/documented.h"
#include "values/convertors/networks.h"

namespace {

unsigned ip(const char* text) {
    unsigned address = 0;
    EXPECT_TRUE(string2ip(text, &address)) << text;
    return address;
}

IP6Network net6(const char* text) {
    IP6Network network;
    EXPECT_TRUE(parseIp6Prefix(&network, text)) << text;
    return network;
}
IP6Address ip6(const char* text) { return net6(text).address; }

TEST(Addresses, ReadWhatPeopleType) {
    expectAsDocumented<unsigned>({
        {.convertor = ipConvertor(false),
         .expects = "non zero ip address",
         .bothWays = {{ip("10.1.2.3"), "10.1.2.3"}},
         .alsoReads = {{"10", ip("0.0.0.10")},
                       {"10.1", ip("10.0.0.1")},
                       {"10.1.2", ip("10.1.0.2")},
                       {"0x0a.0.0.1", ip("10.0.0.1")},
                       {"010.0.0.1", ip("8.0.0.1")}},
         .refuses = {"0.0.0.0", "", "256.0.0.1", "1..2", "1.2.3.4.5", "1.2.3.", "1.2.3.4 ", "1.2.3.-4",
                     "08.1.1.1"}},
        {.convertor = ipConvertor(true), .expects = "ip address", .bothWays = {{0, "0.0.0.0"}}},
        {.convertor = netmaskConvertor(true),
         .expects = "netmask",
         .bothWays = {{ip("255.255.255.0"), "24"},
                      {0, "0"},
                      {0xFFFFFFFF, "32"},
                      {ip("255.0.255.0"), "255.0.255.0"},
                      {ip("0.0.0.33"), "0.0.0.33"}},
         .alsoReads = {{"255.255.0.0", ip("255.255.0.0")}},
         .refuses = {"33", "-1", "24x", "0x18", "255.255.255", "255.0"}},
        {.convertor = netmaskConvertor(false), .expects = "netmask", .refuses = {"0", "", "0.0.0.0"}},
    });
    expectAsDocumented<IP6Address>({
        {.convertor = ip6Convertor(false),
         .expects = "non zero ipv6 address",
         .bothWays = {{ip6("2001:db8::1"), "2001:db8::1"}, {ip6("::ffff:1.2.3.4"), "::ffff:1.2.3.4"}},
         .refuses = {"::", "::ffff:0.0.0.0", "", "1::2::3", "2001:db8::1 "}},
        {.convertor = ip6Convertor(true), .expects = "ipv6 address", .bothWays = {{{}, "::"}}},
    });
}

TEST(Addresses, ReadNetworks) {
    expectAsDocumented<NumberPair>({
        {.convertor = networkConvertor(false, true),
         .expects = "network address",
         .bothWays = {{{ip("10.0.0.0"), ip("255.0.0.0")}, "10.0.0.0/8"},
                      {{ip("192.168.1.1"), 0xFFFFFFFF}, "192.168.1.1"}},
         .alsoReads = {{"10.0.0.0/255.0.0.0", {ip("10.0.0.0"), ip("255.0.0.0")}}},
         .refuses = {"10.1.0.0/8", "10.1.0.0/255.0.0.0", "0.0.0.0/0", "10.0.0.0/", "10.0.0.0/33", "/8",
                     "10.0.0.0/8/8"}},
        {.convertor = networkConvertor(true, false),
         .expects = "network address",
         .bothWays = {{{0, 0}, "0.0.0.0/0"},
                      {{ip("10.1.0.0"), ip("255.0.0.0")}, "10.1.0.0/8"},
                      {{ip("10.1.0.0"), ip("255.0.255.0")}, "10.1.0.0/255.0.255.0"}}},
        {.convertor = ipRangeConvertor(),
         .expects = "ip address range",
         .bothWays = {{{ip("10.0.0.0"), ip("10.0.0.255")}, "10.0.0.0/24"},
                      {{ip("10.0.0.4"), ip("10.0.0.7")}, "10.0.0.4/30"},
                      {{ip("10.0.0.1"), ip("10.0.0.4")}, "10.0.0.1-10.0.0.4"},
                      {{ip("10.0.0.9"), ip("10.0.0.1")}, "10.0.0.9-10.0.0.1"},
                      {{ip("10.0.0.5"), ip("10.0.0.5")}, "10.0.0.5"},
                      {{0, 0xFFFFFFFF}, "0.0.0.0/0"}},
         .alsoReads = {{"10.1-10.5", {ip("10.0.0.1"), ip("10.0.0.5")}},
                       {"10.0.0.5-10.5", {ip("10.0.0.5"), ip("10.0.0.5")}},
                       {"10.0.0.9-11.1", {ip("10.0.0.9"), ip("11.0.0.1")}},
                       {"10.11.0.1-0.0.0.5", {ip("10.11.0.1"), ip("0.0.0.5")}}},
         .refuses = {"10.11.0.1-5", "10.11.0.1-0.5", "10.11.1.1-10.11.5", "10.0.0.1/24", "10.0.0.1-",
                     "-10.0.0.1", "10.0.0.1-10.0.0.2-10.0.0.3", "10.0.0.1 x"}},
        {.convertor = flowConvertor(),
         .expects = "network flow",
         .onlyShows = {{{ip("10.0.0.1"), 80}, "10.0.0.1:80"}, {{ip("10.0.0.1"), 0}, "10.0.0.1"}},
         .refuses = {"10.0.0.1"}},
    });
    expectAsDocumented<IP6Network>({
        {.convertor = network6Convertor(true, true),
         .expects = "ipv6 network address",
         .bothWays = {{net6("2001:db8::/32"), "2001:db8::/32"},
                      {{}, "::/0"},
                      {net6("::1"), "::1"},
                      {net6("::ffff:10.0.0.0/8"), "::ffff:10.0.0.0/8"}},
         .refuses = {"2001:db8::1/64", "::/129", "::/"}},
        {.convertor = network6Convertor(false, false),
         .expects = "ipv6 network address",
         .bothWays = {{net6("2001:db8::1/64"), "2001:db8::1/64"}},
         .refuses = {"::/0"}},
    });
}

TEST(Addresses, TellWhereANetworkBeginsAndEnds) {
    Reference<IConvertor> network = networkConvertor(true, true), network6 = network6Convertor(true, true);
    EXPECT_EQ(network->getTooltip("192.168.1.7/24"), "192.168.1.0 - 192.168.1.255");
    EXPECT_EQ(network->getTooltip("192.168.1.7"), "");
    EXPECT_EQ(network6->getTooltip("2001:db8::1/32"), "2001:db8::\n2001:db8:ffff:ffff:ffff:ffff:ffff:ffff");
    EXPECT_EQ(network6->getTooltip("::1"), "");
}

TEST(Addresses, OrderAsPeopleCount) {
    expectOrder<unsigned>(ipConvertor(true), {ip("9.0.0.1"), ip("10.0.0.0"), ip("10.0.0.1")});
    expectOrder<unsigned>(netmaskConvertor(true), {0, ip("255.0.0.0"), ip("255.255.0.0")});
    for (Reference<IConvertor> convertor :
         {networkConvertor(true, true), ipRangeConvertor(), flowConvertor()})
        expectOrder<NumberPair>(convertor,
                                {{ip("9.0.0.1"), 0}, {ip("10.0.0.0"), 0}, {ip("10.0.0.0"), 0xFFFFFFFF}});
    expectOrder<IP6Network>(network6Convertor(true, true), {net6("::1"), net6("1::/16"), net6("1::/32")});
}

} // namespace
