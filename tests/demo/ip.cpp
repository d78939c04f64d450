// What the demo router does by itself with addresses, routes, the firewall and the servers under IP.
#include "demo/data/office.h"
#include "platform/testing.h"
#include "tests/demo/client.h"

namespace {

using namespace sample;

const Path addresses{20, 1}, routes{44, 1}, arp{20, 8}, mangle{20, 7}, connections{20, 32}, proxy{96, 1};
constexpr Address address{1}, network{2}, netmask{3}, routesMask{2};
constexpr Number onInterface{10}, distance{8}, gatewayState{5};
constexpr NestedList gateways{46};
constexpr Flag active{14}, hasDistance{1008}, enabled{1};

class DemoIp : public DemoTest {
protected:
    DemoIp() {
        connect();
        logIn();
    }

    unsigned add(const Path& path, const Fields& fields) { return id.of(ask(CMD_ADDOBJ, path, fields)); }
    void change(const Path& path, const Fields& fields) { ask(CMD_SETOBJ, path, fields); }
    // Takes back one step only: after a change of address and then a disabling, it ends the
    // disabling and the new address stays.
    void undo() { ask(0x80001, {17}); }

    vector<Fields> list(const Path& path) { return NestedList{STD_OBJS}.of(ask(CMD_GETALL, path)); }
    // Fetches the list afresh on each call, so the result shows the state after the latest change.
    // An empty result means that no object includes all the wanted fields.
    vector<Fields> those(const Path& path, const Fields& wanted) {
        vector<Fields> found;
        for (const Fields& object : list(path))
            if (object.includes(wanted)) found.push_back(object);
        return found;
    }
    Fields get(const Path& path, unsigned number) { return ask(CMD_GETOBJ, path, id(number)); }
    bool lists(const Path& path, const char* name) { return !those(path, listedName(name)).empty(); }

    unsigned addRoute(const char* via, unsigned itsDistance) {
        return add(routes, {address("10.77.0.0"), routesMask("255.255.0.0"), gateways({{address(via)}}),
                            hasDistance, distance(itsDistance)});
    }
};

TEST_F(DemoIp, AnEnabledAddressKeepsItsNetworksRoute) {
    const auto routesTo = [&](const char* goal) { return those(routes, {address(goal), dynamic, active}); };
    const unsigned added = add(addresses, {address("10.5.6.7"), netmask("255.255.0.0"), onInterface(ether2)});
    EXPECT_EQ(network.of(get(addresses, added)), Ip("10.5.0.0"));
    ASSERT_EQ(routesTo("10.5.0.0").size(), 1u);
    // The route belongs to the address, so it can't be removed by itself. It goes when the address
    // is changed, disabled or removed.
    EXPECT_TRUE(isError(ask(CMD_REMOVEOBJ, routes, id(id.of(routesTo("10.5.0.0")[0])))));

    change(addresses, {id(added), address("10.6.6.7"), network("10.5.0.0")}); // as a form sends it back
    EXPECT_EQ(routesTo("10.5.0.0").size(), 0u);
    EXPECT_EQ(routesTo("10.6.0.0").size(), 1u);
    change(addresses, {id(added), disabled});
    EXPECT_EQ(routesTo("10.6.0.0").size(), 0u);
    undo();
    EXPECT_EQ(routesTo("10.6.0.0").size(), 1u);
    ask(CMD_REMOVEOBJ, addresses, id(added));
    EXPECT_EQ(routesTo("10.6.0.0").size(), 0u);
}

TEST_F(DemoIp, TheNearestRouteWhoseGatewayIsReachedIsActive) {
    const unsigned far = addRoute("192.0.2.9", 5), near = addRoute("10.5.0.9", 1);
    EXPECT_TRUE(active.of(get(routes, far)));
    EXPECT_FALSE(active.of(get(routes, near)));
    EXPECT_EQ(gatewayState.of(gateways.of(get(routes, near))[0]), 0u);

    add(addresses, {address("10.5.6.7"), netmask("255.255.0.0"), onInterface(ether2)});
    EXPECT_FALSE(active.of(get(routes, far)));
    EXPECT_TRUE(active.of(get(routes, near)));
    const Fields gateway = gateways.of(get(routes, near))[0];
    EXPECT_EQ(gatewayState.of(gateway), 1u);
    EXPECT_EQ(Numbers{8}.of(gateway), vector<unsigned>{ether2});

    // With the nearer route out of the way the farther one takes over again, without being touched
    // itself.
    change(routes, {id(near), disabled});
    EXPECT_TRUE(active.of(get(routes, far)));
}

TEST_F(DemoIp, ChainsMarksAndListsAreNamedWhileARuleUsesThem) {
    const struct {
        Path names;
        unsigned field;
    } cases[] = {{{20, 6}, 41}, {{20, 13}, 1001}, {{20, 14}, 1004}, {{44, 11}, 1008}, {{20, 34}, 91}};
    // Each case pairs a list of names with the mangle field that puts a name there. Adding a rule
    // must make "fresh" appear in that list, and undoing the rule must make it vanish.
    for (const auto& [names, field] : cases) {
        add(mangle, Text{field}("fresh"));
        EXPECT_TRUE(lists(names, "fresh")) << field;
        undo();
        EXPECT_FALSE(lists(names, "fresh")) << field;
    }
}

TEST_F(DemoIp, ConnectionsComeAndGoAndOneThatIsRemovedStaysAway) {
    // The last connection listed is one that ends by itself within the 20 seconds below. The first
    // would outlast them, so only its removal explains why it is missing later.
    const unsigned passing = id.of(list(connections).back()), lasting = id.of(list(connections)[0]);
    const unsigned count = list(connections).size();
    EXPECT_FALSE(isError(ask(CMD_REMOVEOBJ, connections, id(lasting))));
    testdesk::advance(20000);
    // Two known connections are gone but the count falls by just one, so a new one has come in
    // meanwhile.
    EXPECT_EQ(list(connections).size(), count - 1);
    for (unsigned gone : {passing, lasting}) EXPECT_TRUE(those(connections, id(gone)).empty());
    for (const Fields& connection : list(connections))
        EXPECT_GT(Number{23}.of(connection), router.getUptime());
}

TEST_F(DemoIp, AStaticArpEntryTakesThePlaceOfTheLearnedOne) {
    // The router has already learned this address, as the undo below shows by bringing the dynamic
    // entry back. Adding a static one must replace it, so one entry is left and not two.
    add(arp, address("192.0.2.20"));
    ASSERT_EQ(those(arp, address("192.0.2.20")).size(), 1u);
    EXPECT_TRUE(those(arp, {address("192.0.2.20"), dynamic}).empty());
    undo();
    EXPECT_EQ(those(arp, {address("192.0.2.20"), dynamic}).size(), 1u);
}

TEST_F(DemoIp, DiscoveryFollowsTheInterfaces) {
    const unsigned added = add({20, 0}, {Text{0x10006}("bridge2"), Number{0x10001}(12)});
    // The new bridge appears here under the number it was given as an interface.
    EXPECT_EQ(those({10, 0}, id(added)).size(), 1u);
    undo();
    EXPECT_EQ(list({10, 0}).size(), list({20, 0}).size());
}

TEST_F(DemoIp, ANameThatChangesItsFamilyLosesTheOldAddress) {
    const Path names{14, 3};
    change(names, {id(1), Address6{19}("2001:db8::1")});
    // The IPv4 address sits in field 5 and the IPv6 one in field 19. Setting either must drop the
    // other, or the name would have addresses of both families.
    EXPECT_FALSE(get(names, 1).hasU32(5));
    change(names, {id(1), Address{5}("192.0.2.3")});
    EXPECT_TRUE(get(names, 1).hasU32(5));
    EXPECT_FALSE(get(names, 1).hasField(nv::addr6Type | 19));
}

TEST_F(DemoIp, CachesAreEmptiedAndSnapshotsReplaced) {
    ask(1, {14, 1});
    EXPECT_TRUE(list({14, 1}).empty());
    ask(2, proxy);
    // Emptying the cache list must leave the proxy's own list alone.
    EXPECT_TRUE(list({96, 8}).empty());
    EXPECT_FALSE(list(proxy).empty());

    const vector<Fields> before = list({46});
    ask(3, {46});
    ASSERT_EQ(list({46}).size(), before.size());
    // An equal length alone wouldn't show that anything happened. The differing field 3 proves
    // that the entries were made anew.
    EXPECT_NE(Number{3}.of(list({46})[0]), Number{3}.of(before[0]));
}

TEST_F(DemoIp, TheProxyRunsAndCountsWhileItIsEnabled) {
    constexpr Number status{20}, requests{102};
    const unsigned before = requests.of(ask(CMD_GET, proxy));
    testdesk::advance(5000);
    EXPECT_GT(requests.of(ask(CMD_GET, proxy)), before);
    EXPECT_EQ(status.of(ask(CMD_GET, proxy)), 1u);
    ask(CMD_SET, proxy, enabled(false));
    // Disabling resets the count as well as the status, so requests doesn't keep its last value.
    EXPECT_TRUE(ask(CMD_GET, proxy).includes(Fields{status(0), requests(0)}));
}

} // namespace
