// Quick Set: the router as an access point or as a station, the networks and the clients that its radio
// hears. Beyond the router's name and password, what is set here changes nothing elsewhere.
#include <utility>

#include "demo/data/interfaces.h"

namespace sample {
namespace {

// The identity belongs to another area and must already exist when Quick Set is added. The other
// three paths are the sections made below.
const Path identityPath{24, 1}, settingsPath{120, 1}, networksPath{120, 2}, clientsPath{120, 3};

constexpr Number mode{1};
enum : unsigned { station, accessPoint };
constexpr Text identity{400}, password{403}, confirmation{404}, routerName{12};

// Each mode has addresses of its own.
constexpr Nested stationSide{2}, accessPointSide{3};
// These fields lie inside a mode's own addresses, not at the top of the settings, so they are
// written through stationSide or accessPointSide.
constexpr Address leased{14}, leasedMask{15}, leasedGateway{16};

// The fields of the station's link
constexpr Flag connected{201};
constexpr Number linkStatus{210};
enum : unsigned { searching = 1, joined };

// The fields of networks and clients
constexpr Mac address{1};
constexpr Text networkName{2};
constexpr Flag usesWpa{7}, inAccessList{102};
constexpr Numbers history{100};

enum : unsigned { band2B, band2G, band2BG, band5A, band5N, band5AN, band2N, band2BGN };

// Signals

int signalAt(unsigned uptime, int usual) { return usual + int((uptime - usual) * 7 % 11) - 5; }

// The last minute: for each second the uptime, then each signal.
vector<unsigned> historyOf(unsigned uptime, std::initializer_list<int> usualSignals) {
    vector<unsigned> samples;
    // The present second is included, so a full minute is 60 samples: uptime 100 gives the seconds
    // 41 to 100. Below 60 the start is 0, because the unsigned subtraction would wrap around and
    // the loop would not run.
    for (unsigned second = uptime < 60 ? 0 : uptime - 59; second <= uptime; ++second) {
        samples.push_back(second);
        // The list is unsigned, so a negative signal is stored modulo 2 to the power of 32: -52
        // becomes 4294967244. The order of the usual signals is the order within each second.
        for (int usual : usualSignals) samples.push_back(signalAt(second, usual));
    }
    return samples;
}

// Writes the signal of a network or a client, and the signal's history. The higher the id, the fainter the
// signal.
void hear(Number signal, unsigned number, nv::message& sender, unsigned uptime) {
    // Ids 1, 2 and 3 give -57, -68 and -79. The steps of 11 are wider than the sway of 5 either
    // way, so two senders never change places. The cast keeps the arithmetic signed.
    const int usual = -46 - 11 * int(number);
    sender.merge(Fields{signal(signalAt(uptime, usual)), history(historyOf(uptime, {usual}))});
}

Fields linkQuality(unsigned uptime) {
    constexpr Number rxSignal{204}, txSignal{205}, rxQuality{206}, txQuality{207}, signalToNoise{208};
    // The signal-to-noise ratio is the received signal minus this noise, so it sways with the
    // signal between 38 and 48. Each second of the history has rx first, then tx.
    constexpr int rx = -57, tx = -66, noise = -100;
    return {rxSignal(signalAt(uptime, rx)),
            txSignal(signalAt(uptime, tx)),
            rxQuality(97),
            txQuality(92),
            signalToNoise(signalAt(uptime, rx) - noise),
            history(historyOf(uptime, {rx, tx}))};
}

// The client doesn't poll signals. So whenever a signal is read, the section's objects are sent to its
// subscribers a second later; sending reads them again, which goes on until no subscriber is left.
void keepTelling(DemoRouter& router, Section& section) {
    // Runs from a timer and holds references, so the router and the section must outlive it.
    // Setting no fields changes nothing in an object but has it sent again.
    const auto tell = [&router, &section] {
        if (!router.hasSubscribers(section.path)) return;
        for (unsigned number : section.ids()) router.set(section, number, {});
    };
    // Wraps the update function that the section already has, whose copy is taken before the new
    // one replaces it. So the section must have its own update function first, and must be wrapped
    // just once.
    section.update = [&router, &section, tell, own = section.update,
                      seen = 0u](unsigned number, nv::message& fields, unsigned uptime) mutable {
        own(number, fields, uptime);
        // Networks and clients always have a signal, while the settings have one only as long as
        // the station is connected. Without this condition, settings without a link would be sent
        // every second.
        const bool hasSignal = section.isList() || connected.of(fields);
        // One timer is enough for all objects read within the same second: with three networks
        // read at uptime 500, the first sets seen to 500 and starts the timer, and the other two
        // find it there. Reads with uptime 0, which is what objectsIn passes by default, start
        // nothing.
        if (hasSignal && uptime != 0 && std::exchange(seen, uptime) != uptime) router.after(1000, tell);
    };
}

// Commands

// A name that no network announces is taken to mean the hidden network, whose name is empty.
Answer connect(DemoRouter& router, Section& settings, const Request& request) {
    constexpr Text wantedName{300}, key{301}, joinedName{203};
    constexpr Mac joinedAddress{202};
    constexpr Number protocol{101}, joinedProtocol{209};

    Section& networks = *router.objects.find(networksPath, false);
    const string wanted = wantedName.of(request.fields);
    const unsigned named = networks.find(networkName(wanted));
    // The second search relies on the hidden network being in the list. The object is copied, so
    // its address and protocol can be used after the check of the key.
    const nv::message network = networks.get(named != noID ? named : networks.find(networkName(""))).fields;
    // A key is asked for only if the network uses WPA. In the list below that is Provider alone;
    // the others can be joined without one.
    if (usesWpa.of(network) && key.of(request.fields).empty())
        return {ERROR_FAILED, "this network needs a password"};
    // Setting connected does more than show the link: from then on report adds the link's quality,
    // and keepTelling sends the settings each second. The name stored is the one asked for, even
    // when the hidden network was taken.
    router.set(settings, itemID,
               {connected, linkStatus(joined), joinedName(wanted), joinedAddress(address.of(network)),
                joinedProtocol(protocol.of(network))});
    return {};
}

Answer disconnect(DemoRouter& router, Section& settings, const Request&) {
    // Clearing the flag ends both the quality fields in report and the repeated sending.
    router.set(settings, itemID, {connected(false), linkStatus(searching)});
    return {};
}

Fields lease() {
    return {leased("198.51.100.57"), leasedMask("255.255.255.0"), leasedGateway("198.51.100.1")};
}

// Writes lease fields into the addresses of the mode in use and leaves those of the other mode
// alone. renew and release differ only in the fields they pass.
Answer setLease(DemoRouter& router, Section& settings, const Fields& fields) {
    const nv::message now = settings.get(itemID).fields;
    const Nested side = mode.of(now) == station ? stationSide : accessPointSide;
    // The side is written as a whole, so its old fields go in first and the new ones after them,
    // where they replace the old. Without the old ones, the mode would lose its other addresses.
    router.set(settings, itemID, {side({side.of(now), fields})});
    return {};
}

Answer renew(DemoRouter& router, Section& settings, const Request&) {
    return setLease(router, settings, lease());
}

Answer release(DemoRouter& router, Section& settings, const Request&) {
    // The fields are given empty values rather than left out, because setLease keeps the old value
    // of a field that is missing.
    return setLease(router, settings, {leased({}), leasedMask({}), leasedGateway({})});
}

Answer copyToAccessList(DemoRouter& router, Section&, const Request& request) {
    Section& clients = *router.objects.find(clientsPath, false);
    // The request names the client by its address, not by its id, so the id has to be looked up
    // first.
    const unsigned client = clients.find(address(address.of(request.fields)));
    if (client == noID) return {ERROR_FAILED, "no such client"};
    router.set(clients, client, {inAccessList});
    return {};
}

// The channels that don't overlap are marked.
Answer listFrequencies(DemoRouter&, Section&, const Request& request) {
    constexpr Number band{4};
    constexpr Numbers offered{1}, marked{2};
    const unsigned wanted = band.of(request.fields);
    // The comparison relies on the three 5 GHz bands standing next to each other in the
    // enumeration. Any other value gets the 2.4 GHz list, where the marked channels are 25 MHz
    // apart.
    if (wanted >= band5A && wanted <= band5AN)
        return {.fields = offered({5180, 5200, 5220, 5240, 5260, 5280, 5300, 5320})};
    return {.fields = Fields{offered({2412, 2417, 2422, 2427, 2432, 2437, 2442, 2447, 2452, 2457, 2462}),
                             marked({2412, 2437, 2462})}};
}

// Settings

Answer accept(DemoRouter& router, Section& settings, unsigned, nv::message& fields) {
    // The passwords are compared before anything is changed, so a mismatch leaves the router's
    // password as it was.
    if (!(password.of(fields) == confirmation.of(fields)))
        return {ERROR_FAILED, "the passwords do not match"};
    // An empty password means that none was set in this change: it keeps the present one and can't
    // clear it.
    if (!password.of(fields).empty()) router.password = password.of(fields);
    // The client sends each mode's addresses without the fields that only the router sets, such as the lease:
    // keep the old values of those fields.
    const nv::message before = settings.get(itemID).fields;
    for (const Nested& side : {stationSide, accessPointSide})
        side.set(fields, {side.of(before), side.of(fields)});
    return {};
}

// Whenever the single object of `from` changes, copies its field `source` to the field `target` of `to`.
void copyOnChange(Section& from, Text source, Section& to, Text target) {
    from.follow([=, &to](DemoRouter& router, Section& from, unsigned, const ObjectState&) {
        const string text = source.of(from.get(itemID).fields);
        // The comparison ends what would otherwise be a circle. The settings and the identity copy
        // to each other: a new name in one is set in the other, whose follower then finds both
        // equal and stops.
        if (!(text == target.of(to.get(itemID).fields))) router.set(to, itemID, {target(text)});
    });
}

// clang-format off
Fields addresses() {
    constexpr Number role{1};
    // These numbers count only within a mode's addresses, and those of a name server only within
    // its own entry, which is why role and server can both be 1.
    constexpr Address uplink{3}, uplinkMask{10}, gateway{4}, lan{5}, lanMask{11}, firstLease{12}, lastLease{13};
    constexpr Address bridge{100}, bridgeMask{101}, bridgeGateway{102}, pppoeAddress{25}, pppoeGateway{26}, server{1};
    constexpr Flag servesDhcp{6}, nat{9};
    constexpr NestedList nameServers{19};
    constexpr Text pppoeUser{22}, pppoePassword{23}, pppoeService{24}, pppoeStatus{27};
    constexpr unsigned asRouter = 1;
    return {role(asRouter), lease(),
            uplink("203.0.113.7"), uplinkMask("255.255.255.0"), gateway("203.0.113.1"),
            nameServers({{server("203.0.113.53")}, {server("198.51.100.53")}}),
            pppoeUser("office"), pppoePassword("example"), pppoeService("fibre"), pppoeStatus("connected"),
            pppoeAddress("198.51.100.130"), pppoeGateway("198.51.100.129"),
            lan("192.0.2.1"), lanMask("255.255.255.0"), servesDhcp, firstLease("192.0.2.100"), lastLease("192.0.2.199"), nat,
            bridge("192.0.2.2"), bridgeMask("255.255.255.0"), bridgeGateway("192.0.2.1")};
}

void addSettings(DemoRouter& router) {
    // radioAddress and uplinkAddress share the number 20 without a clash: the first lies at the
    // top of the settings, the second inside the addresses of the access point.
    constexpr Mac radioAddress{20}, lanAddress{21}, uplinkAddress{20};
    constexpr Number admin{401}, scanCountry{500}, scanWidth{501}, bands{502}, offset{600}, band{601}, frequencyMode{603}, frequency{605},
                     width{606}, country{607}, radio{608}, security{609}, encryption{610};
    constexpr Text ssid{604}, key{611};
    constexpr Flag usesAccessList{612}, bridgesAllPorts{28};
    constexpr Number acquisition{2}, upload{17}, download{18};
    enum : unsigned { byHand, byDhcp };
    constexpr unsigned finland = 246, allBands = 0x61f, wpa2 = 2, aes = 8, reconnect = 6;

    // Runs on each read. Clients learn whether there is a password from a flag worked out here,
    // while the password fields themselves are listed as secrets.
    const auto report = [&router](unsigned, nv::message& fields, unsigned uptime) {
        constexpr Flag hasPassword{402};
        hasPassword.set(fields, !router.password.empty());
        if (connected.of(fields)) fields.merge(linkQuality(uptime));
    };
    Section& name = *router.objects.find(identityPath, true);
    // The identity starts as a copy of the router's name, so the two are equal before the
    // followers below begin to keep them so.
    Section& settings = router.add({.path = settingsPath, .name = "quick set", .kind = Section::item,
                                    .commands = {{1, connect}, {2, disconnect}, {3, renew}, {4, release}, reconnect, {7, copyToAccessList}},
                                    .secrets = {password.number, confirmation.number}, .update = report, .accept = accept}, {
        {mode(accessPoint), identity(routerName.of(name.get(itemID).fields)), admin(1),
         radioAddress(iface::addressOf(wlan1)), lanAddress(iface::addressOf(bridge1)), radio(wlan1), bands(allBands), offset(0),
         connected(false), linkStatus(searching), scanCountry(finland), scanWidth(0),
         ssid("Demo Office"), frequency(2437), band(band2BGN), width(0), frequencyMode(0), country(finland), usesAccessList(false),
         security(wpa2), encryption(aes), key("example key"),
         stationSide({addresses(), acquisition(byDhcp), upload(1000000), download(0)}),
         accessPointSide({addresses(), acquisition(byHand), uplinkAddress(iface::addressOf(ether1)), bridgesAllPorts(false)})},
    });
    // Both directions are needed, since the name can be changed in either section. They are linked
    // only after both objects exist.
    copyOnChange(settings, identity, name, routerName);
    copyOnChange(name, routerName, settings, identity);
}

void addNetworks(DemoRouter& router) {
    constexpr Number frequency{4}, signal{6}, band{18}, width{19}, protocol{101};
    constexpr Flag ofOurMake{10}, wds{20}, bridges{21};
    // bind_front fixes the field number of the signal, which leaves the id, the fields and the
    // uptime: the arguments of an update function. Clients keep their signal under another number,
    // so hear takes it as a parameter.
    router.add({.path = networksPath, .name = "network", .access = Section::readOnly, .update = std::bind_front(hear, signal)}, {
        {address("02:00:00:00:50:01"), networkName("Provider"), frequency(5180), band(band5AN), width(101), protocol(3), usesWpa, ofOurMake, wds, bridges},
        {address("02:00:00:00:50:02"), networkName("Cafe"),     frequency(2412), band(band2BG), width(0),   protocol(1)},
        {address("02:00:00:00:50:03"), networkName(""),         frequency(2462), band(band2BGN), width(0),  protocol(1)},
    });
}

void addClients(DemoRouter& router) {
    constexpr Address lastAddress{41};
    const auto report = [](unsigned number, nv::message& client, unsigned uptime) {
        constexpr Number signal{7}, connectedFor{10};
        hear(signal, number, client, uptime);
        // Each client has joined 20 seconds after the one before it: at uptime 100, client 3 has
        // been connected for 40 seconds.
        connectedFor.set(client, uptime - number * 20);
    };
    router.add({.path = clientsPath, .name = "client", .access = Section::readOnly, .update = report}, {
        {address("02:00:00:00:20:01"), lastAddress("192.0.2.101"), inAccessList},
        {address("02:00:00:00:20:02"), lastAddress("192.0.2.102"), inAccessList(false)},
        {address("02:00:00:00:20:03"),                             inAccessList(false)},
    });
}
// clang-format on

} // namespace

void addQuickSet(DemoRouter& router) {
    for (auto add : {addSettings, addNetworks, addClients}) add(router);
    // This comes after the sections are added, since keepTelling wraps the update functions that
    // they were given. The identity isn't among them, as it has no signal.
    for (const Path& path : {settingsPath, networksPath, clientsPath})
        keepTelling(router, *router.objects.findAll(path)[0]);
    router.add({.path = {88, 3}, .kind = Section::commandsOnly, .commands = {{1, listFrequencies}}});
}

} // namespace sample
