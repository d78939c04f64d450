// The small servers under IP, and what counts the traffic.
#include "demo/data/matchers.h"
#include "demo/data/office.h"

namespace sample {
namespace {

constexpr Flag enabled{1};

// clang-format off
void addServices(DemoRouter& router) {
    constexpr Text name{1};
    constexpr Number port{2}, certificate{5};
    constexpr NestedList from{6};
    constexpr Network network{{1}, {2}};
    constexpr Network6 network6{{3}, {4}};
    const Fields office = network("192.0.2.0", "255.255.255.0"), office6 = network6("2001:db8:1::", 64);
    router.add({.path = {68, 1}, .name = "service", .access = Section::editable}, {
        {name("telnet"),  port(23),   from({}), disabled},
        {name("ftp"),     port(21),   from({office})},
        {name("www"),     port(80),   from({office})},
        {name("ssh"),     port(22),   from({office, office6})},
        {name("www-ssl"), port(443),  from({}), certificate(webCertificate)},
        {name("gradek"),  port(8291), from({})},
    });
}

void addPacking(DemoRouter& router) {
    constexpr Number packing{1}, unpacking{2}, size{3}, interface{4};
    enum : unsigned { simple = 1, headers = 3, all = 7 };
    router.add({.path = {10, 2}, .name = "packing"}, {
        {interface(eoip1), packing(all),    unpacking(headers), size(1500)},
        {interface(gre1),  packing(simple), unpacking(simple),  size(1400), disabled},
    });
}

// Counting

// Replaces the snapshot's rows with made-up traffic since the previous snapshot.
void takeSnapshot(DemoRouter& router, Section& snapshot) {
    constexpr Network between{{1}, {2}};
    constexpr Number packets{3}, bytes{4};
    removeAll(router, snapshot);
    for (const Fields& hosts : {between("192.0.2.10", "198.51.100.25"), between("198.51.100.25", "192.0.2.10"),
                                between("10.10.0.23", "198.51.100.80"), between("198.51.100.80", "10.10.0.23")}) {
        const unsigned id = snapshot.newID(), count = 40 + id * 137 % 900;
        router.change(snapshot, id, {true, Fields{hosts, packets(count), bytes(count * (id % 2 ? 90 : 1200))}});
    }
}

void addAccounting(DemoRouter& router) {
    constexpr Flag accounts{21}, accountsLocal{22};
    constexpr Number threshold{20};
    router.add({.path = {46}, .name = "accounting", .kind = Section::item, .getCommand = 2, .setCommand = 1}, {
        {accounts, accountsLocal(false), threshold(256)},
    });

    const Section::Command take{3, [](DemoRouter& router, Section& snapshot, const Request&) {
        takeSnapshot(router, snapshot);
        return Answer{};
    }, DemoRouter::writePolicy};
    takeSnapshot(router, router.add({.path = {46}, .name = "snapshot", .access = Section::readOnly, .commands = {take}}));

    constexpr Flag isOnWeb{3};
    constexpr Network readers{{1}, {2}};
    router.add({.path = {50}, .name = "accounting web access", .kind = Section::item, .getCommand = 1, .setCommand = 2}, {
        {isOnWeb, readers("192.0.2.0", "255.255.255.0")},
    });
}

// The counters use the same field numbers as the settings, so they are sent in a reply of their own.
Answer countFlows(DemoRouter& router, Section& settings, const Request&) {
    constexpr Number finished{1}, active{2}, unmanagedPackets{3}, unmanagedBytes{4};
    const unsigned seconds = enabled.of(settings.get(itemID).fields) ? router.getUptime() : 0;
    return {.fields = Fields{finished(seconds * 3), active(seconds ? 40 + seconds * 7 % 13 : 0),
                             unmanagedPackets(seconds / 20), unmanagedBytes(seconds / 20 * 84)}};
}

void addTrafficFlow(DemoRouter& router) {
    constexpr Numbers interfaces{2};
    constexpr Number entries{4}, whileActive{6}, whileInactive{7};
    router.add({.path = {97, 1}, .name = "traffic flow", .kind = Section::item, .commands = {{CMD_POLL, countFlows}}}, {
        {enabled, interfaces({ether1, lte1}), entries(4096), whileActive(30 * minute), whileInactive(15)},
    });

    constexpr Endpoint collector{{1}, {2}};
    constexpr Number version{3}, refresh{4}, timeout{5};
    router.add({.path = {97, 2}, .name = "traffic flow target"}, {
        {collector("192.0.2.10", 2055), version(9), refresh(30), timeout(600)},
        {collector("10.20.0.10", 9996), version(5), refresh(20), timeout(1800)},
    });
}

// Servers

void addUpnp(DemoRouter& router) {
    constexpr Flag mayDisable{2}, showsDummy{3};
    router.add({.path = {28, 0}, .name = "upnp", .kind = Section::item}, {{enabled, mayDisable(false), showsDummy}});

    constexpr Number interface{1}, side{2};
    constexpr Option<Ip> forced{3, {4}};
    enum : unsigned { external = 1, internal };
    router.add({.path = {28, 0}, .name = "upnp interface"}, {
        {interface(ether1),  side(external), forced("203.0.113.7")},
        {interface(bridge1), side(internal), forced.used(false)},
    });
}

void addSnmp(DemoRouter& router) {
    enum : unsigned { everybody = 1, monitoring };
    enum : unsigned { ofInterfaces = 1, ofStart };
    constexpr Text contact{2}, location{3}, engine{10};
    constexpr NestedList targets{26}, watched{24};
    constexpr Address target{16};
    constexpr Address6 target6{14};
    constexpr Number community{17}, version{18}, interface{25};
    constexpr Numbers generators{19};
    router.add({.path = {34}, .name = "snmp", .kind = Section::item}, {
        {enabled, contact("admin@office.example"), location("server room"), engine("office"),
         targets({{target("192.0.2.10")}, {target6("2001:db8:1::10")}}), community(monitoring), version(3),
         generators({ofInterfaces, ofStart}), watched({{interface(ether1)}, {interface(lte1)}})},
    });

    constexpr Text name{5}, authenticationPassword{11}, encryptionPassword{12};
    constexpr NestedList from{27};
    constexpr Network network{{8}, {9}};
    constexpr Network6 network6{{22}, {23}};
    constexpr Number security{15}, authentication{20}, encryption{21};
    constexpr Flag reads{6}, writes{7};
    constexpr unsigned none = 0, encrypted = 2, sha1 = 1, des = 0;
    router.add({.path = {34, 1}, .name = "snmp community", .secrets = {authenticationPassword.number, encryptionPassword.number}}, {
        {id(everybody),  name("public"),  from({network("192.0.2.0", "255.255.255.0")}), security(none), reads, writes(false), isDefault},
        {id(monitoring), name("monitor"), from({network("192.0.2.10", "255.255.255.255"), network6("2001:db8:1::", 64)}),
                         security(encrypted), reads, writes, authentication(sha1), encryption(des)},
    });

    router.add({.path = {34, 2}, .name = "trap generator", .access = Section::readOnly, .listCommand = 100}, {
        {id(ofInterfaces), listedName("interfaces")}, {id(ofStart), listedName("start-trap")},
    });
}

void addTftp(DemoRouter& router) {
    constexpr NestedList clients{9};
    constexpr Network range{{10}, {11}};
    constexpr Network6 network6{{7}, {8}};
    constexpr Text asked{2}, given{3};
    constexpr Flag allows{4}, onlyReads{5};
    static constexpr Number hits{6};
    const auto count = [](unsigned id, nv::message& fields, unsigned uptime) { hits.set(fields, id == 1 ? uptime / 15 : 0); };
    router.add({.path = {64, 1}, .name = "tftp rule", .kind = Section::ordered, .update = count}, {
        {clients({range("192.0.2.64", "192.0.2.95")}), asked("phone.*\\.cfg"), given("phones.cfg"), allows, onlyReads},
        {clients({range("192.0.2.2", "192.0.2.2"), network6("2001:db8:1::", 64)}), asked("switch.cfg"), given("switch.cfg"), allows, onlyReads(false)},
    });
}

void addSmb(DemoRouter& router) {
    constexpr Text domain{2}, description{3};
    constexpr Flag allowsGuests{4};
    constexpr Numbers interfaces{5};
    router.add({.path = {122, 1}, .name = "smb", .kind = Section::item}, {
        {enabled, domain("OFFICE"), description("Demo Office"), allowsGuests, interfaces({bridge1})},
    });

    constexpr Text name{1}, directory{2}, password{2};
    constexpr Number sessions{3};
    router.add({.path = {122, 3}, .name = "smb share"}, {
        {name("pub"),   directory("/pub"),   sessions(10), isDefault},
        {name("scans"), directory("/scans"), sessions(4),  comment("from the copier")},
    });

    constexpr Flag onlyReads{3};
    router.add({.path = {122, 2}, .name = "smb user"}, {
        {name("guest"),  password(""),        onlyReads, isDefault},
        {name("copier"), password("example"), onlyReads(false)},
    });
}
// clang-format on

} // namespace

void addIp(DemoRouter& router) {
    for (auto add : {addRoutes, addKnownHosts, addProxies, addServices, addPacking, addAccounting,
                     addTrafficFlow, addUpnp, addSnmp, addTftp, addSmb})
        add(router);
}

} // namespace sample
