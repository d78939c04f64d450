// The two lists of hosts, ARP and Neighbors, and the ways from them to the tools.
#include "demo/data/office.h"
#include "tests/menus/ip/iptest.h"

namespace {

using namespace sample;

// The ARP list and the neighbour list both live under first number 10 or 20 on the router; the
// tools below have paths of their own.
const Path arpPath{20, 8}, neighborsPath{10, 1}, discoveryPath{10, 0};
const Path pingPath{22}, torchPath{45, 5}, terminalPath{76};
constexpr unsigned startTorch = 1, stopTorch = 2, terminalLogin = 0xa0065;
// A field object holds only a number and a kind. Called with a value it makes a field for a
// message, and of() reads that field from one, so the same ip serves the two lists and the ping
// request.
constexpr Address ip{1};
constexpr Mac mac{2};
constexpr const char *hostIp = "192.0.2.20", *hostMac = "02:00:00:00:20:01", *silentMac = "02:00:00:00:20:02";

class HostMenus : public IpTest {
protected:
    // Both lists know the same host, but its interface is field 3 in ARP and field 4 among the
    // neighbours. The second neighbour has a MAC address and no IP address, which the tests of
    // missing addresses rely on.
    HostMenus() {
        serveList(arpPath, {{ip(hostIp), mac(hostMac), Number{3}(ether2), dynamic}});
        serveList(neighborsPath,
                  {{ip(hostIp), mac(hostMac), Number{4}(ether2)}, {mac(silentMac), Number{4}(ether3)}});
    }
};

TEST_F(HostMenus, MakeStaticAddsTheEntryAtOnce) {
    open("IP", "ARP");
    chooseFromRowMenu(hostIp, "Make Static");
    // No form may open on the way, so the list is still the only window.
    EXPECT_EQ(windows(), "ARP List");
    const nv::message added = lastAsked(arpPath, CMD_ADDOBJ);
    EXPECT_TRUE(added.includes(Fields{ip(hostIp), mac(hostMac), Number{3}(ether2)}));
    // includes() lets further fields pass, so a dynamic flag copied from the old entry has to be
    // ruled out by itself.
    EXPECT_FALSE(dynamic.of(added));
}

TEST_F(HostMenus, APingGoesToTheAddressOfItsKindAlone) {
    open("IP", "ARP");
    chooseFromRowMenu(hostIp, "Ping");
    EXPECT_EQ(ip.of(lastAsked(pingPath, CMD_START)), Ip(hostIp));
    raise("ARP List");
    chooseFromRowMenu(hostIp, "MAC Ping");
    EXPECT_EQ(textOf("Ping To"), hostMac);
    EXPECT_TRUE(lastAsked(pingPath, CMD_START).includes(Mac{8}(hostMac)));
    // A field that is absent reads as 0. This catches an IP address carried over beside the MAC
    // address, which the line before would let pass.
    EXPECT_EQ(ip.of(lastAsked(pingPath, CMD_START)), 0u);
}

TEST_F(HostMenus, MacTelnetAfterTelnetLeavesTheOldAddressBehind) {
    constexpr Number type{8};
    constexpr sample::Text peer{9};
    open("IP", "Neighbors");
    chooseFromRowMenu(hostMac, "Telnet");
    EXPECT_TRUE(lastAsked(terminalPath, terminalLogin).includes(Fields{type(1), peer(hostIp)}));
    raise("Neighbor List");
    chooseFromRowMenu(silentMac, "MAC Telnet");
    // Type 1 goes with an IP address and type 3 with a MAC address, both in the same peer field,
    // so a value left from the first terminal would show here.
    EXPECT_TRUE(lastAsked(terminalPath, terminalLogin).includes(Fields{type(3), peer(silentMac)}));
}

TEST_F(HostMenus, TorchWatchesTheHostOnItsInterface) {
    constexpr Address source{2}, sourceMask{3};
    constexpr Flag byProtocol{102}, byPort{103};
    // Torch is answered by a stub that returns no rows, as only the start request matters.
    router.tools.push_back({torchPath, startTorch, CMD_GETALL, stopTorch, [](auto&, unsigned, auto&) {}});
    open("IP", "Neighbors");
    chooseFromRowMenu(hostMac, "Torch");
    EXPECT_TRUE(lastAsked(torchPath, startTorch)
                    .includes(Fields{Number{1}(ether2), source(hostIp), sourceMask("255.255.255.255"),
                                     byProtocol, byPort}));
    raise("Neighbor List");
    chooseFromRowMenu(silentMac, "Torch");
    EXPECT_TRUE(lastAsked(torchPath, startTorch)
                    .includes(Fields{Number{1}(ether3), source("0.0.0.0"), sourceMask("0.0.0.0")}));
}

TEST_F(HostMenus, ANeighbourWithoutAnAddressOpensPingAndTelnetAndStartsNothing) {
    open("IP", "Neighbors");
    EXPECT_EQ(cell(silentMac, "IP Address"), "");
    for (const char* tool : {"Ping", "Telnet"}) {
        raise("Neighbor List");
        chooseFromRowMenu(silentMac, tool);
        EXPECT_EQ(title(), tool);
    }
    // Looked at after both tools have opened, so neither may have sent a start by then.
    EXPECT_TRUE(asked(pingPath, CMD_START).empty());
    EXPECT_TRUE(asked(terminalPath, terminalLogin).empty());
}

TEST_F(HostMenus, DiscoveryIsSwitchedByTheInterfacesOwnId) {
    // The entries have nothing but an id, and it is that of the interface. Disabling bridge1 must
    // therefore send the id of bridge1, not a position in this list.
    serveList(discoveryPath, {{id(ether1)}, {id(bridge1)}});
    open("IP", "Neighbors");
    turnTo("Discovery Interfaces");
    EXPECT_FALSE(find("Add") || find("Remove"));
    select("bridge1");
    press("Disable");
    EXPECT_TRUE(lastAsked(discoveryPath, CMD_SETOBJ).includes(Fields{id(bridge1), disabled}));
}

} // namespace
