/*
 * Adds a TFTP rule with a range and a network and checks the window's title and the addresses
 * sent.
 */
#include "tests/menus/ip/iptest.h"

namespace {

using namespace sample;
using TftpMenu = IpTest;

TEST_F(TftpMenu, ARuleMixesRangesAndNetworksAndIsNamedByThem) {
    const Path path{64, 1};
    serveList(path);
    open("IP", "TFTP");
    add();
    enter("IP Addresses", "192.0.2.5-192.0.2.9");
    enter("IP Addresses", "2001:db8::/64", 1);
    press("Apply");
    EXPECT_EQ(title(), "TFTP <192.0.2.5-192.0.2.9, 2001:db8::/64>");
    // The range goes out as first and last address, the IPv6 network as address and prefix length,
    // in other fields.
    expectElements(
        NestedList{9}.of(lastAsked(path, CMD_ADDOBJ)),
        {{Address{10}("192.0.2.5"), Address{11}("192.0.2.9")}, {Address6{7}("2001:db8::"), Number{8}(64)}});
}

} // namespace
