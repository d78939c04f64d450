// Mesh: interfaces that find their own paths through a web of routers, their ports, and the addresses that
// they have learnt.
#include "gen/menu.h"
#include "menus/menus.h"
#include "menus/shared/details.h"
#include "menus/shared/interfaces.h"

static unsigned* forwardingPath() { return path(16, 7); }

// clang-format off
static CMap& meshKind() {
    return interfaceKind("Mesh", iface::mesh) | with({
        mtu(1500),
        smacAddress("MAC Address").id(1001_raw) | readOnly | optional | width(115),
        arpMode(),
        sopt("Admin. MAC Address").idInv(100_bool).slot(smacAddress().id(101_raw)),

        stab("HWMP"),
        sbool("Mesh Portal").id(102_bool),
        snumber("Default Hoplimit").id(106_u32)           | range(1, 255) | def(32),
        snumber("PREQ Waiting Time").id(107_u32)          | range(1, 30) | def(4) | unit("s"),
        snumber("PREQ Retries").id(108_u32)               | range(0, 10) | def(2),
        sbool("PREQ Destination Only").id(109_bool)       | def(true),
        sbool("PREQ Reply and Forward").id(110_bool)      | def(true),
        sseparator(),
        sinterval("PREP Lifetime").id(111_u32)            | range(0, 3600) | def(300),
        sinterval("RANN Interval").id(103_u32)            | range(0, 1800) | def(10),
        snumber("RANN Propagation Delay").id(104_u32, 10) | range(100, 5000) | def(500) | unit("ms"),
        sinterval("RANN Lifetime").id(105_u32)            | range(0, 3600) | def(22),
        sbool("Reoptimize Paths").id(106_bool),

        scontextMenu("Mesh Traceroute").open(nullptr, "Mesh", "Mesh Traceroute").link(nullptr, "Mesh") | opensOnly,
    });
}

static CQuery& traceroute() {
    return cquery("Mesh Traceroute").path(16, 8) | orderedResults | with({
        senum("Mesh").id(1_u32)          | values(interfacesOfKind(iface::mesh)),
        smacAddress("Address").id(2_raw) | values(forwardingPath()),
        snumber("Hoplimit").id(3_u32)    | range(1, 255) | def(255),
    }) | withReply({
        smacAddress("Address").id(4_raw) | width(120),
        snumber("Time").id(5_u32)        | unit("ms") | width(80),
        senum("Status").id(6_u32)        | optional | values({{1, "success"}, {2, "ttl exceeded"}, {3, "no route"}, {4, "timeout"}}),
    });
}

static CMap& ports() {
    return cmap("Ports").path(16, 6) | refresh(2000) | refreshFlags(statusDetails) | with({
        senum("Interface").id(3_u32)         | values(interfacesServingAs(iface::bridgePort | iface::meshPort)) | width(100),
        senum("Mesh").id(4_u32)              | values(interfacesOfKind(iface::mesh)) | width(100),
        sseparator(),
        snumber("Path Cost").id(1_u32)       | def(10),
        snumber("Hello Interval").id(52_u32) | range(1, 60) | def(10) | unit("s"),
        senum("Port Type").id(50_u32)        | values({"auto", "WDS", "wireless", "ethernet"}),
        sseparator(),
        smacAddress("DR Address").id(53_raw) | readOnly,
        sstatusBar() | with({
            senum("Active Type").id(51_u32)  | values({{1, "wireless"}, {2, "WDS"}, {3, "ethernet mesh"}, {4, "ethernet bridge"}, {5, "ethernet mixed"}}),
        }),
        senable(), scomment(),
        sflag("inactive", 'I').id(nv::bool_id(STD_INACTIVE)),
    }) | named("Mesh Port", "Interface");
}

static CMap& forwarding() {
    return cmap("FDB").path(forwardingPath()) | readOnly | refresh(3000) | with({
        senum("Mesh").id(5_u32)              | values(ifacePath()) | width(100),
        senum("Type").id(6_u32)              | values({{1, "local"}, {2, "outsider"}, {3, "direct"}, {4, "mesh"}, {5, "neighbor"}, {6, "larval"}}) | width(50),
        smacAddress("MAC Address").id(2_raw) | width(115),
        senum("On Interface").id(1_u32)      | optional | values(ifacePath()) | width(100),
        snumber("Lifetime").id(7_u32)        | optional | unit("s") | width(50),
        sage("Age").id(3_u32)                | width(100),
        sseparator(),
        snumber("Metric").id(8_u32)          | width(50),
        snumber("Seq. Number").id(9_u32)     | width(50),
        sflag("root", 'R').id(10_bool),
        sflag("active", 'A').id(nv::bool_id(STD_INACTIVE)) | inverted,
    }) | named("Mesh FDB Entry", "MAC Address");
}

IService* meshService() {
    return CService("Mesh", "Mesh", 102).add(meshKind()).add(traceroute()).add(ports()).add(forwarding()).service();
}
// clang-format on
