// Switch: the chips that forward frames between Ethernet ports by themselves, on boards that have one.
#include "gen/menu.h"
#include "menus/interfaces/kinds.h"
#include "menus/interfaces/protocols.h"
#include "menus/menus.h"
#include "menus/shared/interfaces.h"

static unsigned* chipsPath() { return path(20, 51); }

static CEnum* ethernetPorts() { return interfacesOfKind(iface::ethernet); }

// Each chip has one more port, through which it reaches the router itself.
static CEnum* andCpuPorts(ValueList interfaces) {
    return joinEnums(interfaces,
                     {{0x1000000, "switch1 cpu"}, {0x1000001, "switch2 cpu"}, {0x1000002, "switch3 cpu"}});
}

static SEnum& chip() { return senum("Switch").id(1_u32) | values(chipsPath()) | width(80); }

static SMultiNumber& portList(const char* name, nv::u32_array_id field, ValueList choices) {
    return smultiNumber(name).id(field) | of(senum() | values(choices)) | maxEntries(25) | width(150);
}

static SMultiNumber& portList() { return portList("Ports", 11_u32s, andCpuPorts(ethernetPorts())); }

static STuple& addressAndMask(nv::raw_id address, nv::raw_id mask) {
    return stuple() | sideBySide | with({smacAddress().id(address), macMask(mask)});
}

// clang-format off
static CMap& chips() {
    return cmap("Switch").path(chipsPath()) | noAdd | with({
        sstring("Name").id(0xfe0010_string) | nonEmpty | width(100),
        senum("Type").id(1_u32)             | readOnly | width(70) | values({
            "ADMtek", "IC Plus 175C", "IC Plus 178C", "IC Plus 175D",
            "Atheros 8316", "Atheros 7240", "Atheros 8227", "Atheros 8327", "Atheros 8236"}),
        senum("Mirror Source").id(2_u32)    | optional | values(ethernetPorts()) | width(80),
        senum("Mirror Target").id(5_u32)    | optional | values(andCpuPorts(ethernetPorts())) | width(80),
        sseparator(),
        sbool("Switch All Ports").id(6_bool),
        sinvalid(),
    }) | named("Switch", "Name");
}

static CMap& ports() {
    return cmap("Port").path(20, 55) | noAdd | with({
        senum("Name").id(nv::u32_id(STD_ID)) | readOnly | values(andCpuPorts(ifacePath())) | width(100),
        chip()                               | readOnly,
        senum("VLAN Mode").id(6_u32)         | values({"disabled", "fallback", "check", "secure"}) | width(80),
        sinvalid(),
    }) | named("Switch Port", "Name");
}

static CMap& hosts() {
    return cmap("Host").path(20, 52) | with({
        chip(),
        smacAddress("MAC Address").id(12_raw) | width(120),
        portList(),
        snumber("Timeout").id(6_u32)          | readOnly | optional | unit("s") | width(50),
        sseparator(),
        sbool("Copy To CPU").id(2_bool),
        sbool("Redirect To CPU").id(3_bool),
        sbool("Drop").id(7_bool)              | width(45),
        sbool("Mirror").id(8_bool)            | width(45),
        sseparator(),
        snumber("VLAN ID").id(13_u32)         | optional | range(0, 4095) | def(-1),
        sbool("Share VLAN Learned").id(60_bool),
        sdynamic(), sinvalid(),
    }) | named("Switch Host", "MAC Address");
}

static CMap& vlans() {
    return cmap("VLAN").path(20, 53) | with({
        chip(),
        snumber("VLAN ID").id(13_u32) | range(0, 4095) | width(50),
        portList(),
        sbool("Independent Learning").id(61_bool),
        senable(), sinvalid(),
    }) | named("Switch VLAN", "VLAN ID");
}

static CMap& rules() {
    return cmap("Rule").path(20, 54) | with({
        stab("Match"),
        chip(),
        portList(),
        option("Src. MAC Address",   52_bool, addressAndMask(20_raw, 21_raw)) | width(100),
        option("Dst. MAC Address",   53_bool, addressAndMask(22_raw, 23_raw)) | width(100),
        option("MAC Protocol",       48_bool, macProtocol(49_u32)),
        sgroup("VLAN") | with({
            option("VLAN Header",    24_bool, senum().id(25_bool)  | values({"not present", "present"})),
            option("VLAN ID",        26_bool, snumber().id(13_u32) | range(0, 4095)),
            option("VLAN Priority",   9_bool, snumber().id(10_u32) | range(0, 7)),
        }),
        sgroup("IP") | with({
            option("Src. Address",   54_bool, snetwork().id(27_be32, 28_be32)),
            option("Dst. Address",   55_bool, snetwork().id(29_be32, 30_be32)),
            option("Protocol",       31_bool, ipProtocol(32_u32)),
            option("Src. Port",      35_bool, portRange(36_u32, 37_u32)),
            option("Dst. Port",      38_bool, portRange(39_u32, 40_u32)),
            option("DSCP",           33_bool, snumber().id(34_u32) | range(0, 63)),
        }),
        sgroup("IP 6") | with({
            option("Src. Address 6", 57_bool, snetwork6().id(43_addr6, 44_u32)),
            option("Dst. Address 6", 56_bool, snetwork6().id(41_addr6, 42_u32)),
            option("Traffic Class",  50_bool, snumber().id(51_u32) | range(0, 255)),
            option("Flow Label",     45_bool, snumber().id(46_u32) | range(0, 0xfffff)),
        }),

        stab("Action"),
        sbool("Copy To CPU").id(2_bool),
        sbool("Redirect To CPU").id(3_bool),
        sbool("Mirror").id(8_bool) | width(45),
        sseparator(),
        sbool("Set New Dst. Ports").id(14_bool),
        portList("New Dst. Ports", 15_u32s, defenum(ethernetPorts(), 0, "cpu")) | when("newports"),
        sseparator(),
        option("New VLAN ID",        16_bool, snumber().id(17_u32) | range(0, 4095)),
        option("New VLAN Priority",  18_bool, snumber().id(19_u32) | range(0, 7)),
        senable(), sinvalid(),

        scond("newports").on("Set New Dst. Ports", createTruePredicate()),
    }) | named("Switch Rule", concat("Src. MAC Address", "Dst. MAC Address", "->"));
}

IService* switchService() {
    return CService("Switch", "Switch", 101).on(hasSwitchChip())
        .add(chips()).add(ports()).add(hosts()).add(vlans()).add(rules())
        .service();
}
// clang-format on
