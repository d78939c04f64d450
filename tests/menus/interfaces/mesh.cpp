#include "tests/menus/interfaces/interfacetest.h"

namespace {

using sample::Mac, sample::Number;

class MeshMenu : public InterfaceTest {
protected:
    MeshMenu() {
        constexpr Mac address{2};
        router.add({.path = {16, 7}, .name = "entry"},
                   {{address("02:00:00:00:00:01")}, {address("02:00:00:00:00:02"), sample::invalid}});
    }
};

TEST_F(MeshMenu, TheDelayTravelsInTens) {
    constexpr Number delay{104};
    router.set(*interfaces, web, {delay(30)});
    open("Mesh");
    openRow("web");
    turnTo("HWMP");
    EXPECT_EQ(textOf("RANN Propagation Delay"), "300");
    enter("RANN Propagation Delay", "90");
    expectRefused("RANN Propagation Delay");
    enter("RANN Propagation Delay", "500");
    press("OK");
    EXPECT_EQ(delay.of(stored(interfacesPath, web)), 50u);
}

TEST_F(MeshMenu, EitherAbilityMakesAPort) {
    open("Mesh");
    turnTo("Ports");
    add();
    EXPECT_EQ(choices("Interface"), "lan, radio, wan");
    EXPECT_EQ(choices("Mesh"), "web");
}

TEST_F(MeshMenu, AnEntryIsActiveUnlessTheRouterSaysOtherwise) {
    open("Mesh");
    turnTo("FDB");
    EXPECT_EQ(flags("02:00:00:00:00:01"), "active");
    EXPECT_EQ(flags("02:00:00:00:00:02"), "");
}

TEST_F(MeshMenu, TheTracerouteWaitsForItsAddress) {
    const Path path{16, 8};
    constexpr Number mesh{1}, hopLimit{3};
    constexpr Mac target{2};
    open("Mesh");
    chooseFromRowMenu("web", "Mesh Traceroute");
    EXPECT_EQ(textOf("Mesh"), "web");
    EXPECT_TRUE(asked(path, CMD_START).empty());
    choose("Address", "02:00:00:00:00:02");
    press("Start");
    const nv::message started = lastAsked(path, CMD_START);
    EXPECT_EQ(mesh.of(started), web);
    EXPECT_EQ(target.of(started), sample::MacBytes("02:00:00:00:00:02"));
    EXPECT_EQ(hopLimit.of(started), 255u);
}

} // namespace
