// What the office's interfaces, bridge and Quick Set do beyond holding their objects.
#include "demo/data/interfaces.h"
#include "platform/testing.h"
#include "tests/demo/client.h"

namespace {

using namespace sample;
using iface::kind, iface::name, iface::running;

const Path interfaces{20, 0}, bridgePorts{16, 2}, filters{20, 31}, quickSet{120, 1};

// Each test has its own logged-in connection and checks the router through requests alone, apart
// from one look at its password. A change is judged by asking again, so the tests see what was
// really stored.
class NetworkTest : public DemoTest {
protected:
    NetworkTest() {
        connect();
        logIn();
    }

    nv::message get(const Path& path, unsigned number) { return ask(CMD_GETOBJ, path, id(number)); }
    // The reply to an add is used for its ID alone. The object is then fetched, so the result
    // includes what the router filled in by itself.
    nv::message added(const Path& path, const Fields& fields) {
        return get(path, id.of(ask(CMD_ADDOBJ, path, fields)));
    }
    bool succeeds(unsigned command, const Path& path, const Fields& fields = {}) {
        return ask(command, path, fields).getU32(SYS_ERRNO) == ERROR_OK;
    }
    // Takes back the latest change. Each call goes one change further back, so a test calls it
    // once for every change it wants undone.
    bool undo() { return succeeds(0x80001, {17}); }
    // The objects in the reply to a single CMD_GETALL, in the order the router lists them.
    vector<Fields> all(const Path& path) { return NestedList{STD_OBJS}.of(ask(CMD_GETALL, path)); }
};

TEST_F(NetworkTest, ANewInterfaceIsCompletedAndNeedsANameOfItsOwn) {
    constexpr Number abilities{0x10002}, link{0x10004};
    constexpr Mac mac{1001};
    const nv::message vlan = added(interfaces, {name("vlan20"), kind(iface::vlan)});
    // The router fills in what the request left out: the abilities of the existing VLAN, a link
    // number above those in use and a MAC address. An address that is given, as for eoip2, is
    // kept.
    EXPECT_EQ(abilities.of(vlan), abilities.of(get(interfaces, vlan10)));
    EXPECT_GT(link.of(vlan), link.of(get(interfaces, lastInterface)));
    EXPECT_EQ(mac.of(vlan).size(), 6u);
    EXPECT_TRUE(running.of(vlan));
    EXPECT_EQ(mac.of(added(interfaces, {name("eoip2"), kind(iface::eoip), mac("02:11:22:33:44:55")})),
              MacBytes("02:11:22:33:44:55"));

    EXPECT_FALSE(succeeds(CMD_ADDOBJ, interfaces, {name("ether1"), kind(iface::vlan)}));
    EXPECT_FALSE(succeeds(CMD_SETOBJ, interfaces, {id(ether2), name("ether1")}));
    // Setting an object's own name again must work, so the check for duplicates has to pass over
    // the object itself.
    EXPECT_TRUE(succeeds(CMD_SETOBJ, interfaces, {id(ether1), name("ether1")}));
}

TEST_F(NetworkTest, AnInterfaceRunsWhileItIsEnabledAndHasACable) {
    constexpr BigNumber rate{0x100d3}, bytes{0x100fc};
    // Enabled, yet not running: this interface has no cable.
    ask(CMD_SETOBJ, interfaces, Fields{id(ether3), disabled(false)});
    EXPECT_FALSE(running.of(get(interfaces, ether3)));

    get(interfaces, ether1);
    // A flag without an argument stands for true.
    ask(CMD_SETOBJ, interfaces, Fields{id(ether1), disabled});
    const nv::message stopped = get(interfaces, ether1);
    EXPECT_FALSE(running.of(stopped));
    EXPECT_EQ(rate.of(stopped), 0u);
    testdesk::advance(3000);
    // A stopped interface keeps its byte counter; it neither grows nor falls back to 0 while the
    // clock moves on.
    EXPECT_EQ(bytes.of(get(interfaces, ether1)), bytes.of(stopped));
    // Takes back the disabling of ether1 alone; the change to ether3 came earlier and stays.
    ASSERT_TRUE(undo());
    EXPECT_TRUE(running.of(get(interfaces, ether1)));
}

TEST_F(NetworkTest, CountersStartAgainWhenTheyAreCleared) {
    struct Case {
        Path path;
        unsigned command;
        BigNumber counter;
    };
    // The same rule in two sections, each with its own command and counter field. Clearing object
    // 1 must leave object 2 as it was.
    for (const auto& [path, command, counter] : {Case{interfaces, 1001, {1144}}, Case{filters, 2, {10000}}}) {
        const unsigned long long before = counter.of(get(path, 1));
        ask(command, path, id(1));
        // The clock has not been moved since the clearing, so exactly 0 can be expected.
        EXPECT_EQ(counter.of(get(path, 1)), 0u);
        EXPECT_GT(counter.of(get(path, 2)), 0u);
        testdesk::advance(3000);
        EXPECT_GT(counter.of(get(path, 1)), 0u);
        // Had the counter gone on from its old value, it would now be at least as high as before.
        EXPECT_LT(counter.of(get(path, 1)), before);
    }
    // Without an ID the command clears every rule.
    ask(1, filters);
    for (const Fields& rule : all(filters)) EXPECT_EQ(BigNumber{10000}.of(rule), 0u);
    testdesk::advance(3000);
    // Compares both ways: a disabled rule has to stay at 0, and an enabled one has to have counted
    // something.
    for (const Fields& rule : all(filters)) EXPECT_EQ(BigNumber{10000}.of(rule) == 0, disabled.of(rule));
}

TEST_F(NetworkTest, TheSpanningTreeFollowsThePorts) {
    constexpr Number interface { 3 }, bridge{4}, role{200}, portCount{206}, rootPort{208};
    constexpr Flag isRoot{202};
    EXPECT_EQ(rootPort.of(get(interfaces, bridge1)), bonding1);
    // With its root port disabled, bridge1 has no way to another root and becomes the root itself.
    ask(CMD_SETOBJ, interfaces, Fields{id(bonding1), disabled});
    EXPECT_TRUE(isRoot.of(get(interfaces, bridge1)));

    const unsigned second = id.of(added(interfaces, {name("bridge2"), kind(iface::bridge)}));
    EXPECT_EQ(role.of(added(bridgePorts, {interface(vlan10), bridge(second)})), 2u);
    // The bridge becomes a port of itself. Working out the tree has to end in spite of this loop,
    // and both ports are counted.
    added(bridgePorts, {interface(second), bridge(second)}); // senseless, but harmless
    EXPECT_EQ(portCount.of(get(interfaces, second)), 2u);
}

TEST_F(NetworkTest, AChainIsListedWhileARuleNamesIt) {
    constexpr Text chain{20}, jumpTarget{21};
    // Joins the listed names in order with a space after each, so one comparison checks names,
    // order and number.
    const auto chains = [&] {
        string names;
        for (const Fields& each : all({20, 30})) names = names + listedName.of(each) + " ";
        return names;
    };
    // One rule brings two chains: the one it stands in, and the one it jumps to, although no rule
    // stands there. When the rule goes, both go with it.
    added(filters, {chain("mine"), jumpTarget("yours")});
    EXPECT_EQ(chains(), "input forward output wireless mine yours ");
    ASSERT_TRUE(undo());
    EXPECT_EQ(chains(), "input forward output wireless ");
}

TEST_F(NetworkTest, AMeshIsTracedAsFarAsTheAddress) {
    constexpr Mac target{2};
    constexpr Number hopLimit{3}, status{6};
    // Starts a trace, lets 4000 pass so that it can finish, and returns the status of each row. A
    // run is known by the ID from CMD_START, and every call begins a new one.
    const auto trace = [&](const char* address, unsigned limit) {
        const unsigned run = id.of(ask(CMD_START, {16, 8}, Fields{target(address), hopLimit(limit)}));
        testdesk::advance(4000);
        const nv::message reply = ask(CMD_GETALL, {16, 8}, id(run));
        EXPECT_TRUE(reply.getBool(STD_FINISHED));
        // Here the ID names a row, whereas for CMD_GETALL above it names the run.
        EXPECT_EQ(status.of(get({16, 8}, 1)), 2u) << "one row by itself";
        vector<unsigned> results;
        for (const Fields& hop : NestedList{STD_OBJS}.of(reply)) results.push_back(status.of(hop));
        return results;
    };
    // A trace that reaches the address ends with status 1, one that does not ends with 3. A hop
    // limit of 2 stops the last trace after two rows, before a 3 could appear.
    EXPECT_EQ(trace("02:00:00:00:40:02", 255), (vector<unsigned>{2, 1}));
    EXPECT_EQ(trace("02:00:00:00:99:99", 255), (vector<unsigned>{2, 2, 3}));
    EXPECT_EQ(trace("02:00:00:00:99:99", 2), (vector<unsigned>{2, 2}));
}

// Quick Set

TEST_F(NetworkTest, QuickSetSharesTheRoutersName) {
    constexpr Text identity{400}, routerName{12};
    // Both paths show one stored name, so a change through either is seen through the other.
    ask(CMD_SET, quickSet, identity("first"));
    EXPECT_EQ(routerName.of(ask(CMD_GET, {24, 1})), "first");
    ask(CMD_SET, {24, 1}, routerName("second"));
    EXPECT_EQ(identity.of(ask(CMD_GET, quickSet)), "second");
    // There were two changes, one through each path, so it takes two steps back to reach the first
    // name.
    ASSERT_TRUE(undo() && undo());
    EXPECT_EQ(routerName.of(ask(CMD_GET, {24, 1})), "Demo");
}

TEST_F(NetworkTest, QuickSetTakesAPasswordAndKeepsItToItself) {
    constexpr Text password{403}, confirmation{404};
    constexpr Flag hasPassword{402};
    // A confirmation that differs refuses the whole request, and no password is stored.
    EXPECT_FALSE(succeeds(CMD_SET, quickSet, {password("one"), confirmation("another")}));
    EXPECT_FALSE(hasPassword.of(ask(CMD_GET, quickSet)));
    EXPECT_TRUE(succeeds(CMD_SET, quickSet, {password("one"), confirmation("one")}));
    const nv::message settings = ask(CMD_GET, quickSet);
    EXPECT_TRUE(hasPassword.of(settings));
    // Joined, the two are empty just when each is empty. The reply tells that there is a password,
    // but not what it is.
    EXPECT_EQ(password.of(settings) + confirmation.of(settings), "");
    // Read from the router object itself, since no reply shows the password.
    EXPECT_EQ(router.password, "one");
}

TEST_F(NetworkTest, AStationConnectsAndHasALease) {
    constexpr Number mode{1};
    constexpr Nested stationSide{2};
    constexpr Text wanted{300}, key{301};
    constexpr Flag connected{201}, nat{9};
    constexpr Address leased{14};
    // An address of 0 in the nested station settings means that there is no lease.
    const auto hasLease = [&] { return leased.of(stationSide.of(ask(CMD_GET, quickSet))) != 0; };
    ask(CMD_SET, quickSet, Fields{mode(0), stationSide(nat(false))});
    EXPECT_TRUE(hasLease());
    // Command 4 gives the lease up, and command 3 fetches one again.
    ask(4, quickSet);
    EXPECT_FALSE(hasLease());
    ask(3, quickSet);
    EXPECT_TRUE(hasLease());

    // This network needs a key: the name by itself is refused, while an arbitrary key is enough.
    EXPECT_FALSE(succeeds(1, quickSet, wanted("Provider")));
    EXPECT_TRUE(succeeds(1, quickSet, {wanted("Provider"), key("anything")}));
    EXPECT_TRUE(connected.of(ask(CMD_GET, quickSet)));
    EXPECT_EQ(Mac{202}.of(ask(CMD_GET, quickSet)), MacBytes("02:00:00:00:50:01"));
    ask(2, quickSet);
    EXPECT_FALSE(connected.of(ask(CMD_GET, quickSet)));
}

TEST_F(NetworkTest, AClientIsCopiedToTheAccessList) {
    constexpr Mac address{1};
    constexpr Flag listed{102};
    // The client is named by its address and not by an ID. Just the row with this address is
    // marked, and an address that no client has is refused.
    EXPECT_TRUE(succeeds(7, quickSet, address("02:00:00:00:20:03")));
    EXPECT_FALSE(listed.of(get({120, 3}, 2)));
    EXPECT_TRUE(listed.of(get({120, 3}, 3)));
    EXPECT_FALSE(succeeds(7, quickSet, address("02:00:00:00:99:99")));
}

} // namespace
