// Bridge: interfaces that join others into one network, their ports and rules, and the hosts they have
// learnt.
#include "gen/menu.h"
#include "menus/interfaces/bridgerules.h"
#include "menus/menus.h"
#include "menus/shared/details.h"
#include "menus/shared/interfaces.h"
#include "menus/shared/matchers.h"

static constexpr int bridgeIcon = 2212, ruleIcon = 2213;
static constexpr unsigned working = 1; // the "status" at which a bridge or a port shows its status fields
enum : unsigned { rootPort = 1, designatedPort, alternatePort, backupPort };

// clang-format off
// "0x8000.02:00:00:00:00:01"
static STuple& bridgeID(const char* name, nv::u32_id priority, nv::raw_id address) {
    return stuple(name) | readOnly | prefix("0x") | separator(".") | with({
        snumber().id(priority)    | readOnly | hexadecimal,
        smacAddress().id(address) | readOnly,
    });
}

static CMap& bridgeKind() {
    return interfaceKind("Bridge", iface::bridge) | icon(bridgeIcon) | with({
        mtu(1500),
        smacAddress("MAC Address").id(1001_raw) | readOnly | optional | width(115),
        arpMode(),
        sopt("Admin. MAC Address").idInv(101_bool).slot(smacAddress().id(102_raw)),

        stab("STP"),
        senum("Protocol Mode").id(100_u32)         | values({"none", "stp", "rstp"}) | radioPlain | width(50),
        snumber("Priority").id(2_u32)              | hexadecimal | unit("hex") | range(0, 65535) | def(0x8000),
        sseparator(),
        sinterval("Max Message Age").id(8_u32)     | range(6, 40) | def(20),
        sinterval("Forward Delay").id(5_u32)       | range(4, 30) | def(15),
        snumber("Transmit Hold Count").id(103_u32) | range(1, 10) | def(6),
        sinterval("Ageing Time").id(4_u32)         | atLeast(10) | def(300),

        stab("Status"),
        snumber("status").id(200_u32) | hidden,
        sdeck() | selectedBy("status") | byCondition | with({
            spane(working),
            sbool("Root Bridge").id(202_bool)            | readOnly,
            bridgeID("Root Bridge ID", 204_u32, 203_raw),
            snumber("Root Path Cost").id(205_u32)        | readOnly,
            senum("Root Port").id(208_u32)               | readOnly | values(defenum(ifacePath(), 0, "none")),
            sseparator(),
            snumber("Port Count").id(206_u32)            | readOnly,
            snumber("Designated Port Count").id(207_u32) | readOnly,
        }),
    }) | named("Interface", "Name", "bridge");
}

static CItem& settings() {
    return citem("Settings").path(16, 4) | title("Bridge Settings") | with({
        sbool("Use IP Firewall").id(1_bool),
        sbool("Use IP Firewall For VLAN").id(2_bool)  | when("ipfw"),
        sbool("Use IP Firewall For PPPoE").id(3_bool) | when("ipfw"),

        scond("ipfw").on("Use IP Firewall", createTruePredicate()),
    });
}

static CMap& ports() {
    return cmap("Ports").path(16, 2) | refresh(2000) | refreshFlags(statusDetails) | icon(bridgeIcon) | with({
        stab("General"),
        senum("Interface").id(3_u32)       | values(interfacesServingAs(iface::bridgePort)) | width(100),
        senum("Bridge").id(4_u32)          | values(interfacesOfKind(iface::bridge)) | width(100),
        sseparator(),
        snumber("Priority").id(2_u32)      | hexadecimal | unit("hex") | range(0, 255) | def(0x80) | width(60),
        snumber("Path Cost").id(1_u32)     | def(10) | width(60),
        snumber("Horizon").id(13_u32)      | optional | width(45),
        sseparator(),
        senum("Edge").id(10_u32)           | values({"auto", "yes", "no", "yes discover", "no discover"}),
        senum("Point To Point").id(11_u32) | values({"auto", "yes", "no"}),
        senum("External FDB").id(12_u32)   | values({"auto", "yes", "no"}),
        scomment(), senable(), sdynamic(),

        stab("Status"),
        snumber("status").id(208_u32) | hidden,
        snumber("role").id(200_u32)   | hidden,
        sdeck() | selectedBy("status") | byCondition | with({
            spane(working),
            snumber("Port Number").id(207_u32)           | readOnly,
            senum("Role").id(200_u32)                    | readOnly | width(100)
                | values({"disabled port", "root port", "designated port", "alternate port", "backup port"}),
            sseparator(),
            sbool("Edge Port").id(201_bool)              | readOnly,
            sbool("Edge Port Discovery").id(213_bool)    | readOnly,
            sbool("Point To Point Port").id(202_bool)    | readOnly,
            sbool("External FDB").id(206_bool)           | readOnly,
            sbool("Sending RSTP").id(203_bool)           | readOnly,
            sbool("Learning").id(204_bool)               | readOnly,
            sbool("Forwarding").id(205_bool)             | readOnly,
        }),
        sdeck() | selectedBy("role") | byCondition | with({
            spane(rootPort, alternatePort, backupPort),
            sseparator(),
            bridgeID("Designated Bridge", 0x10017_u32, 0x10018_raw),
            snumber("Designated Cost").id(0x1001a_u32)        | readOnly,
            snumber("Designated Port Number").id(0x10019_u32) | readOnly,
            sseparator(),
            snumber("Root Path Cost").id(214_u32)             | readOnly | width(60),
        }),
        sflag("inactive", 'I').id(nv::bool_id(STD_INACTIVE)),
    }) | named("Bridge Port", "Interface");
}

static CMap& rules(const char* name, const unsigned* at, const char* ruleTitle, SlotList& matchers) {
    return cmap(name).path(at) | ordered | refresh(2000) | refreshFlags(statusDetails) | icon(ruleIcon) | with({matchers})
        | named(ruleTitle, concat("Src. MAC Address", "Dst. MAC Address", "->"));
}

static unsigned* filterChainsPath() { return path(20, 30); }
static unsigned* natChainsPath() { return path(20, 28); }

static CEnum* filterActions() {
    using namespace bridgeAction;
    return ValueList({{accept, "accept"}, {passthrough, "passthrough"}, {drop, "drop"}, {jump, "jump"}, {goBack, "return"},
                      {logPacket, "log"}, {markPacket, "mark packet"}, {setPriority, "set priority"}}).holder;
}

static CEnum* natActions() {
    using namespace bridgeAction;
    return joinEnums(filterActions(), {{srcNat, "src-nat"}, {dstNat, "dst-nat"}, {redirect, "redirect"}, {arpReply, "arp-reply"}});
}

static CMap& filters() {
    return rules("Filters", path(20, 31), "Bridge Filter Rule", bridgeRuleMatchers(cenum(filterChainsPath()), "forward", filterActions(), true));
}

static CMap& nat() {
    return rules("NAT", path(20, 29), "Bridge NAT Rule", bridgeRuleMatchers(cenum(natChainsPath()), "srcnat", natActions(), true));
}

static CMap& hosts() {
    return cmap("Hosts").path(16, 3) | readOnly | refresh(3000) | with({
        smacAddress("MAC Address").id(2_raw) | width(115),
        senum("On Interface").id(1_u32)      | values(ifacePath()) | width(100),
        sage("Age").id(3_u32)                | width(100),
        senum("Bridge").id(5_u32)            | values(ifacePath()) | width(100),
        sflag("local", 'L').id(6_u32, 0),
        sflag("external fdb", 'E').id(6_u32, 10),
    });
}

IService* bridgeService() {
    disableService(nullptr, "Bridge");
    return CService("Bridge", "Bridge", 101)
        .add(bridgeKind()).add(settings())
        .add(ports())
        .add(filters()).add(nameList(filterChainsPath()))
        .add(nat()).add(nameList(natChainsPath()))
        .add(hosts())
        .service();
}
// clang-format on
