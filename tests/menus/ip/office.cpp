// Addresses, routes and the firewall at the demo router as it starts. Its samples name their fields by
// themselves, so what is read here has the right number on both sides.
#include "tests/menus/menutest.h"

namespace {

class OfficeNetwork : public MenuTest {
protected:
    Text cellsOf(const Row& row, const Text& columns) {
        Texts texts;
        for (const Text& name : split(columns)) texts.push_back(cell(row, name));
        return join(texts);
    }
};

TEST_F(OfficeNetwork, ANewBridgeGetsAnAddressWhoseRouteLeadsToAGateway) {
    open("Bridge");
    add();
    enter("Name", "lab");
    press("OK");

    open("IP", "Routes");
    add();
    enter("Dst. Address", "10.40.0.0/16");
    enter("Gateway", "10.33.0.9");
    press("OK");
    EXPECT_EQ(cell("10.40.0.0/16", "Gateway"), "10.33.0.9 unreachable");
    EXPECT_EQ(flags("10.40.0.0/16"), "static");

    open("IP", "Addresses");
    add();
    enter("Address", "10.33.0.1/24");
    choose("Interface", "lab");
    press("OK");
    EXPECT_EQ(cell("10.33.0.1/24", "Network"), "10.33.0.0");
    raise("Route List");
    EXPECT_EQ(cellsOf("10.33.0.0/24", "Gateway, Pref. Source"), "lab reachable, 10.33.0.1");
    EXPECT_EQ(flags("10.33.0.0/24"), "dynamic, active, connected");
    EXPECT_EQ(cell("10.40.0.0/16", "Gateway"), "10.33.0.9 reachable lab");
    EXPECT_EQ(flags("10.40.0.0/16"), "active, static");

    raise("Address List");
    select("10.33.0.1/24");
    // Disabling the address has to undo both effects: the connected route goes, and the static
    // route stays but loses its gateway.
    press("Disable");
    raise("Route List");
    EXPECT_FALSE(hasRow("10.33.0.0/24"));
    EXPECT_EQ(cell("10.40.0.0/16", "Gateway"), "10.33.0.9 unreachable");
}

TEST_F(OfficeNetwork, ANewRuleGoesToTheTopCountsAndIsReset) {
    open("IP", "Firewall");
    add();
    enter("Chain", "lab");
    enter("Src. Address", "10.33.0.0/24");
    negate("Src. Address");
    enter("Protocol", "tcp");
    enter("Dst. Port", "22,8000-8080");
    press("OK");
    // Rows count from 0, so this puts the rule before all others. From here on row 0 is the new
    // rule and row 1 the one that was first.
    dragRow("lab", 0);
    wait(6000);
    EXPECT_EQ(cellsOf(0, "Chain, Src. Address, Protocol, Dst. Port"),
              "lab, !10.33.0.0/24, 6 (tcp), 22,8000-8080");
    // The counter depends on the demo traffic, so the test asks only that it has moved, not for a
    // number.
    EXPECT_NE(cell("lab", "Packets"), "0");

    select("lab");
    press("Disable"); // or it would count on at once
    press("Reset Counters");
    wait(2000);
    EXPECT_EQ(cellsOf("lab", "Bytes, Packets"), "0 B, 0");
    // The rule below was not selected, so its packets must have outlived the reset.
    EXPECT_NE(cell(1, "Packets"), "0");
    // No other rule has the chain lab, so the filter leaves a single row.
    chooseCategory("lab");
    EXPECT_EQ(rowCount(), 1);
}

TEST_F(OfficeNetwork, FirewallRulesShowAllTheirMatchers) {
    // One page of one rule: the labels to read and the texts expected for them, joined in the same
    // order. A label can yield more than one text, as "Rate, Burst" does with "50, sec, 10".
    struct Case {
        const char* table;
        int rule;
        const char *page, *fields, *texts;
    };
    // clang-format off
    const Case cases[] = {
        {"Filter Rules", 1,  "Advanced", "ICMP Type, ICMP Code", "8 (echo request), 0-3"},
        {"Filter Rules", 1,  "Extra",    "Rate, Burst", "50, sec, 10"},
        {"Filter Rules", 3,  "Advanced", "TCP Flags", "syn, !ack"},
        {"Filter Rules", 3,  "Extra",    "Weight Threshold, Delay Threshold, Low Port Weight, High Port Weight", "25, 00:00:02.50, 4, 2"},
        {"Filter Rules", 3,  "Action",   "Address List, Timeout", "scanners, 1d 00:00:00"},
        {"Filter Rules", 4,  "Extra",    "Limit, Netmask, Rate, Burst, Limit By, Expire", "200, 24, 30, min, 15, src. address, 60.00"},
        {"Filter Rules", 7,  "Advanced", "IPv4 Options, TTL", "loose source routing, less than, 3"},
        {"Filter Rules", 7,  "Extra",    "Invert, Address Type#2, Hotspot, IP Fragment", "yes, broadcast, multicast, from client, !auth, yes"},
        {"Filter Rules", 8,  "Advanced", "Content, Src. MAC Address, Out. Bridge Port, Packet Size, Random", "invoice, 02:00:00:00:10:14, !wlan1, 200-1500, 25"},
        {"Filter Rules", 8,  "Extra",    "Every, Packet", "10, 1"},
        {"Filter Rules", 11, "Extra",    "Time, sun, mon, fri, sat", "08:00:00, 18:00:00, no, yes, yes, no"},
        {"NAT",          2,  "Action",   "To Addresses, Not by Dst.", "203.0.113.8/30, yes"},
        {"NAT",          5,  "General",  "Dst. Address, Protocol, Dst. Port", "203.0.113.7, 17 (udp), 3478-3479"},
        {"Mangle",       0,  "Advanced", "Layer7 Protocol, Ingress Priority, DSCP (TOS)", "sip, !1, !8"},
        {"Mangle",       2,  "Advanced", "Per Connection Classifier", "both addresses, 2, 1"},
        {"Mangle",       3,  "Advanced", "Connection Bytes, Connection Rate", "5000000-0, 200000-100000000"},
    };
    // clang-format on
    open("IP", "Firewall");
    // No rule has the number -1, so the first case opens its row.
    int opened = -1;
    for (const Case& one : cases) {
        // Cases that follow each other with the same rule share one window and only turn its
        // pages. Just the rule number is compared, not the table, so neighbouring cases from
        // different tables need different numbers, as 11 in Filter Rules and 2 in NAT have.
        if (std::exchange(opened, one.rule) != one.rule) {
            // At the first case the list itself is in front and must stay open; later a rule's
            // window covers it and is closed before the table is changed.
            if (title() != "Firewall") close();
            turnTo(one.table);
            openRow(one.rule);
        }
        turnTo(one.page);
        EXPECT_EQ(textsOf(one.fields), one.texts) << one.table << " " << one.rule;
    }
}

TEST_F(OfficeNetwork, ALearnedRouteShowsItsAttributes) {
    open("IP", "Routes");
    openRow("10.30.0.0/16");
    turnTo("Attributes");
    // The AS path has a comma without a space and the communities are two texts, so the eight
    // labels give nine texts when joined.
    EXPECT_EQ(textsOf("BGP AS Path, BGP Weight, BGP Local Pref., BGP Prepend, BGP MED, BGP Atomic Aggregate, "
                      "BGP Origin, BGP Communities"),
              "64500,64510, 100, 200, 2, 50, absent, egp, 64500:100, 64510:30");
}

} // namespace
