// Ping and Traceroute: probes that the router sends, and the answers as they come.
#include "menus/tools/ping.h"

#include "api/object/iobject.h"
#include "api/owners/iobjectquery.h"
#include "base/iconvertor.h"
#include "gen/service/typeservice.h"
#include "menus/menus.h"
#include "menus/shared/interfaces.h"
#include "menus/shared/marks.h"
#include "menus/tools/peer.h"
#include "wtk/window/iwindow.h"

static constexpr unsigned noAnswer = 0xFFFFFFFF;

// clang-format off
// Unlike eitherAddress, this union sends both fields, and shows whichever is set.
static SUnion& addressPair(const char* name, nv::be32_id v4, nv::addr6_id v6) {
    return sunion(name) | with({sipAddress().id(v4), sip6Address().id(v6)});
}

// "Interface" travels in the same field as the zone of an IPv6 target. It is declared later, so it overwrites
// the zone whenever the user has given an interface.
static SOpt& outInterface(nv::u32_id field) { return sopt("Interface").slot(senum().id(field) | values(ifacePath())); }

static SEnum& roundTrip(const char* name, nv::u32_id field, unsigned timedOut) {
    return senum(name).id(field) | values({{timedOut, "timeout"}}) | otherwise(snumber() | unit("ms")) | def(timedOut) | width(50);
}

static CQuery& ping() {
    return cquery("Ping").path(22) | maxRows(1000) | followNewest | with({
        stab("General"),
        sunion("Ping To") | keepsChoice | hostNames | with({
            sipAddress("Ping To IP4").id(1_be32)                 | nonZero,
            sip6ZonedAddress("Ping To IP6").id(14_addr6, 10_u32) | nonZero,
            smacAddress("Ping To MAC").id(8_raw)                 | required,
        }),
        outInterface(10_u32),
        sbool("ARP Ping").id(11_bool),
        snumber("Packet Count").id(17_u32)            | optional,
        snumber("Timeout").id(2_u32)                  | range(20, 5000) | def(1000) | unit("ms"),

        stab("Advanced"),
        addressPair("Src. Address", 9_be32, 15_addr6) | optional,
        snumber("Packet Size").id(3_u32)              | range(28, 65535) | def(50),
        snumber("TTL").id(5_u32)                      | range(0, 255) | optional,
        snumber("DSCP").id(18_u32)                    | range(0, 63) | optional,
        senum("Routing Table").id(16_u32)             | values(routeTablePath()) | optional,
        sbool("Dont Fragment").id(4_bool),
    }) | withReply({
        snumber("Seq #").id(15_u32)     | width(45),
        stuple("Host")                  | separator(" - ") | width(150) | with({
            addressPair(nullptr, 1_be32, 14_addr6) | optional,
            smacAddress().id(8_raw)                | optional,
        }),
        roundTrip("Time", 4_u32, noAnswer),
        snumber("Reply Size").id(3_u32) | optional | width(60),
        snumber("TTL").id(5_u32)        | optional | width(35),
        sstring("Status").id(14_string) | width(100),
    }) | withStatus({
        sstatusBar() | with({
            sstring().id(104_string)   | characters(20),
            sinteger().id(103_u32)     | optional | def(noAnswer) | unit("% packet loss"),
            snumber("Min").id(100_u32) | optional | def(noAnswer) | unit("ms"),
            snumber("Avg").id(101_u32) | optional | def(noAnswer) | unit("ms"),
            snumber("Max").id(102_u32) | optional | def(noAnswer) | unit("ms"),
        }),
    });
}

static CQuery& traceroute() {
    enum : unsigned { icmp, udp };
    return cquery("Traceroute").path(26) | orderedResults | followNewest | with({
        peerAddress("Traceroute To", 1_be32, 10_addr6, 12_u32),
        snumber("Packet Size").id(5_u32)              | range(28, 1500) | def(56),
        snumber("Timeout").id(3_u32)                  | range(20, 3000) | def(1000) | unit("ms"),
        senum("Protocol").id(7_u32)                   | values({"icmp", "udp"}) | def(icmp),
        snumber("Port").id(4_u32)                     | range(1, 65535) | def(33434) | when("udp"),
        sseparator(),
        addressPair("Src. Address", 8_be32, 11_addr6) | optional,
        outInterface(12_u32),
        snumber("DSCP").id(6_u32)                     | range(0, 63) | optional,
        senum("Routing Table").id(13_u32)             | values(routeTablePath()) | optional,

        scond("udp").on("Protocol", createEqualPredicate(udp)),
    }) | withReply({
        addressPair("Host", 1_be32, 8_addr6) | width(150),
        roundTrip("Time 1", 3_u32, 0)        | readOnly,
        roundTrip("Time 2", 4_u32, 0)        | readOnly,
        roundTrip("Time 3", 5_u32, 0)        | readOnly,
        sstring("Status").id(13_string)      | width(100),
    }) | withStatus({
        sstatusBar() | with({snumber("Hops").id(9_u32) | optional | def(0)}),
    });
}

IService* pingService()       { return CService("Tools", "Ping", "Ping", 500).add(ping()).service(); }
IService* tracerouteService() { return CService("Tools", "Traceroute", "Traceroute", 500).add(traceroute()).service(); }
// clang-format on

// Takes the address as text, so that the union "Ping To" picks the fitting alternative by parsing it. A
// window that is open already would keep what was typed there, and name another target than it pings. So it
// is closed first, and opened anew.
static void pingTo(const string& address) {
    CTypeService* const service = getService("Tools", "Ping");
    auto* const type = static_cast<CQuery*>(service->findType("Ping"));
    IObjectQuery* const query = type->getObjectQuery();
    IObject* const arguments = query->getArguments();
    Slot* const target = type->slot("Ping To");

    query->stop();
    query->forgetResults();
    arguments->setToDefaults();
    const bool isTarget = target->getConvertor()->isValid(address);
    if (isTarget) target->getConvertor()->parse(target->shownIn(arguments), address);
    query->changed(arguments);
    if (IWindow* const open = getOpenedWindow(service, nullptr)) open->destroy();
    openWindow(service, nullptr);
    if (isTarget) query->start(nullptr);
}

void ipPing(unsigned address) { pingTo(ip4ToString(&address)); }
void macPing(const vector<unsigned char>& address) { pingTo(mac2string(address)); }
