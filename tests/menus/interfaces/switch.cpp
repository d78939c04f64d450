/*
 * Drives the Switch window and checks both what it shows and what it sends to the router that the
 * tests fill. The fixture puts one chip into the router before a test body runs; a test then adds
 * or alters whatever else it needs, and only afterwards opens the window. Results are read from
 * the window, from the last message asked of a path, or from the object that the router has
 * stored.
 */
#include "tests/menus/interfaces/interfacetest.h"

namespace {

using sample::Flag, sample::Number, sample::Numbers, sample::id;

const Path chipsPath{20, 51}, rulesPath{20, 54};
// The cpu ports count up from here: switch1 cpu is 0x1000000 and switch2 cpu is 0x1000001.
constexpr unsigned firstCpu = 0x1000000;

class SwitchMenu : public InterfaceTest {
protected:
    static constexpr Number mirrorSource{2}, mirrorTarget{5};

    // The id 1 is what the tests pass to set() and stored() to reach this chip.
    Section& chips = router.add({.path = chipsPath, .name = "switch"}, {{id(1), sample::listedName("chip")}});
};

TEST_F(SwitchMenu, PortsAreNamedByTheirIds) {
    constexpr Number chip{1};
    // Neither port carries a name, so both names in the column have to come from the ids.
    router.add({.path = {20, 55}, .name = "port"}, {{id(lan), chip(1)}, {id(firstCpu), chip(1)}});
    open("Switch");
    EXPECT_EQ(tabs(), "Switch, Port, Host, VLAN, Rule");
    turnTo("Port");
    EXPECT_EQ(column("Name"), "lan, switch1 cpu");
    openRow("switch1 cpu");
    EXPECT_EQ(title(), "Switch Port <switch1 cpu>");
    choose("VLAN Mode", "secure");
    press("OK");
    EXPECT_EQ(lastAsked({20, 55}, CMD_SETOBJ).getU32(STD_ID), firstCpu);
}

TEST_F(SwitchMenu, AMirrorThatIsNoPortStaysUntilItIsChanged) {
    // The source starts as an interface that is not a port. Saving a new target must send it back
    // unchanged.
    router.set(chips, 1, {mirrorSource(radio)});
    open("Switch");
    openRow("chip");
    choose("Mirror Target", "switch2 cpu");
    press("OK");
    EXPECT_EQ(mirrorTarget.of(stored(chipsPath, 1)), firstCpu + 1);
    EXPECT_EQ(mirrorSource.of(stored(chipsPath, 1)), radio);
}

TEST_F(SwitchMenu, AHostMayBeInNoVlanOrInVlanZero) {
    constexpr sample::Mac address{12};
    constexpr Number vlan{13};
    // The hosts have no VLAN field, -1 and 0. The first two show an empty cell, while 0 is a real
    // VLAN and shows as such.
    router.add({.path = {20, 52}, .name = "host"}, {{address("02:00:00:00:00:01")},
                                                    {address("02:00:00:00:00:02"), vlan(-1)},
                                                    {address("02:00:00:00:00:03"), vlan(0)}});
    open("Switch");
    turnTo("Host");
    for (int row : {0, 1, 2}) EXPECT_EQ(cell(row, "VLAN ID"), row == 2 ? "0" : "");
}

TEST_F(SwitchMenu, ARuleTakesNewPortsOnlyWhenItSetsThem) {
    constexpr Flag usesProtocol{48}, usesSource{52};
    constexpr Number protocol{49};
    constexpr Numbers newPorts{15};
    router.add({.path = rulesPath, .name = "rule"});
    open("Switch");
    turnTo("Rule");
    add();
    EXPECT_EQ(choices("Ports"), "console, lan, switch1 cpu, switch2 cpu, switch3 cpu, wan");
    choices("MAC Protocol"); // switches it on
    turnTo("Action");
    EXPECT_FALSE(isEditable("New Dst. Ports"));
    // The ports can't be edited until this is pressed, so it has to come before the choices.
    press("Set New Dst. Ports");
    // This port goes out as 0, not as one of the numbered cpu ports.
    choose("New Dst. Ports", "cpu");
    choose("New Dst. Ports", "wan", 1);
    press("OK");
    const nv::message added = lastAsked(rulesPath, CMD_ADDOBJ);
    EXPECT_EQ(newPorts.of(added), (vector<unsigned>{0, wan}));
    // Each flag follows whether its field was switched on: the protocol was, the source never was.
    EXPECT_TRUE(usesProtocol.of(added) && !usesSource.of(added));
    EXPECT_EQ(protocol.of(added), 0x800u);
}

} // namespace
