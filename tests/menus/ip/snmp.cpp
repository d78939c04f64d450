#include "demo/data/office.h"
#include "tests/menus/ip/iptest.h"

namespace {

using namespace sample;

const Path settingsPath{34}, generatorsPath{34, 2};
constexpr NestedList targets{26}, interfaces{24};
constexpr unsigned listGenerators = 100;

class SnmpMenu : public IpTest {
protected:
    SnmpMenu() {
        serveItem(settingsPath, Number{17}(1));
        serveList({34, 1}, {{sample::Text{5}("public")}});
        router.add({.path = generatorsPath, .listCommand = listGenerators}, {{listedName("start-trap")}});
    }
};

TEST_F(SnmpMenu, TheTrapsListsOfferWhatTheRouterHas) {
    open("IP", "SNMP");
    EXPECT_FALSE(find("Trap Generators"));
    EXPECT_EQ(textOf("Trap Community"), "public");
    EXPECT_EQ(choices("Trap Version"), "1, 2, 3");
    choose("Trap Generators", "start-trap");
    choose("Trap Interfaces", "all");
    choose("Trap Interfaces", "ether2", 1);
    press("OK");
    const nv::message saved = lastAsked(settingsPath, CMD_SET);
    EXPECT_TRUE(saved.includes(Numbers{19}({1})));
    expectElements(interfaces.of(saved), {{Number{25}(0)}, {Number{25}(ether2)}});
}

TEST_F(SnmpMenu, ATargetMayBeAHostsNameAtTheFirstOK) {
    open("IP", "SNMP");
    enter("Trap Target", "2001:db8::162");
    enter("Trap Target", "localhost", 1);
    press("OK");
    ASSERT_TRUE(testdesk::waitUntil([&] { return !asked(settingsPath, CMD_SET).empty(); }));
    expectElements(targets.of(lastAsked(settingsPath, CMD_SET)),
                   {{Address6{14}("2001:db8::162")}, {Address{16}("127.0.0.1")}});
}

} // namespace
