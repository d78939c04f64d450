// The list of interfaces, with the kinds that have no file of their own.
#include "demo/data/interfaces.h"

#include <algorithm>
#include <memory>

#include "demo/data/rules.h"

namespace sample::iface {
namespace {

// Builds the list of interfaces and keeps it lively. create makes the fields common to a kind, the
// add functions append what is special, and add puts the rows into the list. equipment serves both
// create and accept, so that interfaces made here and those made by a client get the same
// abilities, link and MAC address. accept also guards the names and works out running, while
// Traffic fills in rates and totals from the uptime. addInterfaces adds the section first and lets
// the rows follow.
constexpr Number abilities{0x10002}, link{0x10004}, mtu{0x10064}, l2Mtu{0x10065}, arp{1002};
constexpr Flag slave{0x10029};
constexpr Mac mac{1001};

// Of Ethernet ports
constexpr Number linkState{1100};
enum : unsigned { linkOk = 1, noLink };
enum : unsigned { blink = 2, resetMac = 8, resetCounters = 1001 };

// Abilities
enum : unsigned {
    machinePort = 0x2,
    bridgePort = 0x40,
    carriesVlans = 0x200,
    bondable = 0x2000,
    takesMachines = 0x8000,
    meshPort = 0x10000,
    hasL2Mtu = 0x20000
};

// Interfaces with an L2 MTU carry frames, and so have a MAC address.
unsigned abilitiesOf(unsigned itsKind) {
    // Kinds not named below take the default, so a new kind without an L2 MTU must be listed with
    // ipip and gre. An Ethernet port gets 0x20000 + 0x200 + 0x40 + 0x2000 = 0x22240.
    constexpr unsigned ofAll = hasL2Mtu | carriesVlans;
    switch (itsKind) {
    case ipip:
    case gre:
        return 0;
    case ethernet:
    case eoip:
        return ofAll | bridgePort | bondable;
    case bridge:
        return ofAll | takesMachines | meshPort;
    case virtualEthernet:
        return ofAll | bridgePort | machinePort;
    default:
        return ofAll | bridgePort;
    }
}

// What the router gives an interface that is new.
Fields equipment(unsigned number, unsigned itsKind) {
    const Fields all{abilities(abilitiesOf(itsKind)), link(number + 1)};
    // An IP tunnel such as gre has no hasL2Mtu, so it is left without a MAC address.
    return abilities.of(all) & hasL2Mtu ? Fields{all, mac(addressOf(number))} : all;
}

// Refuses a name that another interface has, equips an interface that is new, and sets running
// afresh on each call, whatever the client sent for it.
Answer accept(DemoRouter&, Section& interfaces, unsigned number, nv::message& object) {
    const unsigned namesake = interfaces.find(name(name.of(object)));
    // Finding its own number means that the interface keeps its name, which is allowed.
    if (namesake != noID && namesake != number)
        return {ERROR_FAILED, "already have an interface with this name"};
    if (!interfaces.has(number)) {
        // Read before the merge, which writes the generated address over it.
        const MacBytes chosen = mac.of(object);
        object.merge(equipment(number, kind.of(object)));
        // An address of zeros counts as not chosen, and the generated one stays.
        if (std::ranges::any_of(chosen, std::identity())) mac.set(object, chosen);
    }
    // Only Ethernet ports have a link state to lose; other kinds run unless they are disabled.
    const bool lacksCable = kind.of(object) == ethernet && linkState.of(object) == noLink;
    running.set(object, !disabled.of(object) && !lacksCable);
    return {};
}

// Makes up each interface's traffic: a rate of its own that swells and sinks, and totals that grow.
struct Traffic {
    void move(unsigned number, nv::message& object, unsigned uptime);

    // Two meters, because clearing a port's switch counters must not touch the interface's own
    // totals.
    Meter ofInterfaces, ofSwitchPorts;
};

void Traffic::move(unsigned number, nv::message& object, unsigned uptime) {
    constexpr Number answerTime{0x100ca}, rxPacketRate{0x100cb}, txPacketRate{0x100cd};
    constexpr Number rxDrops{0x100f8}, txDrops{0x100f9}, rxErrors{0x100fa}, txErrors{0x100fb};
    constexpr BigNumber rxRate{0x100d3}, txRate{0x100d4};
    constexpr BigNumber rxBytes{0x100fc}, txBytes{0x100fd}, rxPackets{0x100fe}, txPackets{0x100ff};
    constexpr unsigned long long received = 900, sent = 300; // bytes in a packet

    // Without an uptime the object is left as it is.
    if (uptime == 0) return;
    const bool isRunning = running.of(object);
    // Lower numbers are busier: interface 1 has 1260 packets a second, and interface 10 has 180.
    // The number must not be 0.
    const unsigned usual = 60 + 1200 / number; // packets in a second
    // Swings between 80 and 119 per cent of the usual rate. For interface 1 at uptime 9, 10 * 7 %
    // 40 = 30 gives 110 per cent, or 1386 packets. An interface that is not running shows 0.
    const unsigned now = isRunning ? usual * (80 + (uptime + number) * 7 % 40) / 100 : 0;
    // Totals build on the usual rate, not on the swinging one, which averages 99.5 per cent of it.
    // They therefore match the shown rates only over time. What is sent is half the packets
    // received.
    const unsigned long long all = 1ull * usual * ofInterfaces.read(number, isRunning, uptime);
    // clang-format off
    object.merge(Fields{answerTime(uptime),
        rxPacketRate(now),     rxRate(8 * received * now),   rxPackets(all),     rxBytes(received * all),   rxDrops(all / 50000), rxErrors(0),
        txPacketRate(now / 2), txRate(8 * sent * (now / 2)), txPackets(all / 2), txBytes(sent * (all / 2)), txDrops(0),           txErrors(0)});
    // clang-format on
    if (kind.of(object) == ethernet)
        object.merge(switchCounters(1ull * usual * ofSwitchPorts.read(number, isRunning, uptime)));
}

// clang-format off
void addPorts(DemoRouter& router) {
    constexpr Number largestL2Mtu{0x10067}, speed{1010}, masterPort{1016}, rxLimit{1017}, txLimit{1018}, chip{1019}, power{1023};
    constexpr Number negotiation{1101}, rate{1102};
    constexpr Flag negotiates{1011}, wantsFullDuplex{1012}, fullDuplex{1103};
    // The state of a port with a cable in it. Fields that come later in a row replace these, as
    // rate(2) does for ether1.
    const Fields port{largestL2Mtu(4074), speed(2), negotiates, wantsFullDuplex, masterPort(0), rxLimit(0), txLimit(0), chip(1), power(0),
                      linkState(linkOk), negotiation(1), rate(3), fullDuplex};
    // Sets running and linkState together, to agree with what accept would work out for a port
    // without a link.
    const Fields unplugged{running(false), linkState(noLink), negotiation(0), rate(0), fullDuplex(false)};
    add(router, {
        {create(ether1, "ether1", ethernet), port, rate(2), txLimit(10000), comment("provider")},
        {create(ether2, "ether2", ethernet), port, slave, power(1)},
        {create(ether3, "ether3", ethernet), port, slave, unplugged},
        {create(ether4, "ether4", ethernet), port, slave},
        {create(ether5, "ether5", ethernet), port, slave},
        {create(wlan1,  "wlan1",  wireless), slave},
        {create(vif1,   "vif1",   virtualEthernet)},
    });
}

void addVlan(DemoRouter& router) {
    constexpr Number vlanID{2001}, carrier{2002};
    constexpr Flag serviceTag{2003};
    // Takes the MAC address of its carrier in place of its own. The L2 MTU is the usual 1598 less
    // the 4 bytes of a VLAN tag.
    add(router, {{create(vlan10, "vlan10", vlan), mac(addressOf(ether2)), l2Mtu(1594), vlanID(10), carrier(ether2), serviceTag(false)}});
}

void addVrrp(DemoRouter& router) {
    // Field numbers depend on the kind of interface: the carrier is field 2 here but 2002 for a
    // VLAN.
    constexpr Number carrier{2}, routerID{3}, priority{4}, interval{5}, authentication{8}, state{10}, version{14}, protocol{15};
    constexpr Flag preempts{7};
    constexpr Text password{9}, onBackup{12}, onMaster{13};
    add(router, {{create(vrrp1, "vrrp1", vrrp), carrier(bridge1), routerID(7), priority(200), interval(150), preempts,
                  authentication(1), password("example"), version(2), protocol(1), state(1),
                  onMaster("log \"now the master\""), onBackup("log \"now the backup\"")}});
}

void addBonding(DemoRouter& router) {
    constexpr Numbers slaves{2001};
    constexpr Number mode{2002}, primary{2003}, monitoring{2004}, arpInterval{2005}, miiInterval{2007}, downDelay{2008}, upDelay{2009},
                     lacpRate{2010}, hashPolicy{2011};
    constexpr Addresses arpTargets{2006};
    // The MAC address is that of ether4, the primary, which must be one of the slaves; addPorts
    // marks both as slaves too. The delays are whole multiples of miiInterval, 2 and 4 checks.
    add(router, {{create(bonding1, "bonding1", bonding), mac(addressOf(ether4)), slave, slaves({ether4, ether5}), mode(1), primary(ether4),
                  monitoring(1), arpInterval(250), arpTargets({"192.0.2.10", "192.0.2.11"}), miiInterval(100), downDelay(200), upDelay(400),
                  lacpRate(1), hashPolicy(2), comment("servers")}});
}

void addTunnels(DemoRouter& router) {
    // An ipip tunnel uses 1001 and 1002, the numbers of mac and arp on other kinds. That works
    // because create gives neither to a kind without an L2 MTU.
    constexpr Address local{2001}, remote{2002}, ipipLocal{1001}, ipipRemote{1002};
    // Numbers 2004 and 2005 change their meaning between the tunnels: for eoip they are the
    // keepalive flag and its interval, for gre the interval and the DSCP.
    constexpr Number tunnelID{2003}, eoipKeepalive{2005}, greKeepalive{2004}, greDscp{2005}, ipipDscp{1003};
    constexpr Flag eoipKeepsAlive{2004}, greKeepsAlive{2003};
    // Lies outside the DSCP values, which end at 63, so it cannot be mistaken for one.
    constexpr unsigned inherit = 256;
    // The MTUs are 1500 less what the tunnel adds: 20 bytes of IP and 4 of GRE leave 1476, and 20
    // of IP alone leave 1480.
    add(router, {
        {create(eoip1, "eoip1", eoip), local("203.0.113.7"), remote("198.51.100.20"), tunnelID(20), eoipKeepsAlive, eoipKeepalive(15),
         slave, comment("warehouse")},
        {create(gre1, "gre1", gre), mtu(1476), local("203.0.113.7"), remote("198.51.100.30"), greKeepsAlive, greKeepalive(30),
         greDscp(inherit), comment("branch")},
        {create(ipip1, "ipip1", ipip), mtu(1480), ipipLocal("203.0.113.7"), ipipRemote("198.51.100.40"), ipipDscp(46),
         disabled, running(false)},
    });
}
// clang-format on

} // namespace

MacBytes addressOf(unsigned number) {
    MacBytes address("02:00:00:00:00:00");
    // The last two bytes hold the number, high byte first: 300 is 0x12C and gives
    // 02:00:00:00:01:2C. Numbers that differ by a multiple of 65536 would share an address.
    address[4] = number >> 8;
    address[5] = number;
    return address;
}

// Starts an interface as running, with an MTU of 1500. Callers put their own fields after this, so
// that theirs win.
Fields create(unsigned number, const char* called, unsigned itsKind) {
    const Fields all{id(number), name(called), kind(itsKind), equipment(number, itsKind), mtu(1500), running};
    return abilities.of(all) & hasL2Mtu ? Fields{all, l2Mtu(1598), arp(1)} : all;
}

// Each row needs an id, which create supplies, because it becomes the key in the list.
void add(DemoRouter& router, std::initializer_list<Fields> interfaces) {
    for (const Fields& fields : interfaces) listIn(router).put(id.of(fields), {true, fields});
}

} // namespace sample::iface

void sample::addInterfaces(DemoRouter& router) {
    using namespace iface;
    // Shared by the update and by clearCounters, so it lives as long as either of them.
    const auto traffic = std::make_shared<Traffic>();
    // Starts the meters for the whole range of built-in numbers, before a row can ask for its
    // traffic.
    for (unsigned number = ether1; number <= lastInterface; ++number) {
        traffic->ofInterfaces.startAtBoot(number);
        traffic->ofSwitchPorts.startAtBoot(number);
    }
    const auto restoreAddress = [](DemoRouter& router, Section& interfaces, const Request& request) {
        // The same formula as in equipment, so an interface gets back the address that it was
        // first given.
        router.set(interfaces, request.id(), {mac(addressOf(request.id()))});
        return Answer{};
    };
    const auto clearCounters = [traffic](DemoRouter& router, Section& interfaces, const Request& request) {
        // Only the switch counters start again; the interface's own totals go on.
        traffic->ofSwitchPorts.clear(request.id());
        router.set(interfaces, request.id(), {});
        return Answer{};
    };
    router.add({.path = {20, 0},
                .name = "interface",
                .commands = {blink, {resetMac, restoreAddress}, {resetCounters, clearCounters}},
                .update = std::bind_front(&Traffic::move, traffic),
                .accept = iface::accept});
    // Comes after the section is added, since these functions put their rows into it.
    for (auto addKind : {addPorts, addVlan, addVrrp, addBonding, addTunnels}) addKind(router);
}
