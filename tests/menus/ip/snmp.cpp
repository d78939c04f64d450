/*
 * Tests the SNMP settings window, above all when its first request fails. SnmpMenu serves the
 * settings and the lists its choices come from; BusySnmp serves the settings again with other
 * values and makes the router refuse one request after the login. The tests then count the
 * requests and compare what is stored, to see when the window fetches, waits or saves.
 */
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
        // The generators answer to a list command of their own, so they are added with it instead
        // of through serveList.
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
    // The entry "all" is sent as interface 0, in an element like that of any other interface.
    expectElements(interfaces.of(saved), {{Number{25}(0)}, {Number{25}(ether2)}});
}

// The router refuses what the window asks first.
class BusySnmp : public SnmpMenu {
protected:
    static constexpr Flag enabled{1};
    static constexpr sample::Text contact{2}, location{3};

    // The login comes first so that its own requests don't use up the refusal; the next such
    // command is then the window's.
    void openRefused(unsigned command, unsigned error = ERROR_BUSY) {
        logIn();
        router.refuseNext(command, error);
        open("IP", "SNMP");
    }
    // Members are set up after the base constructor, so this comes after the settings SnmpMenu has
    // served at the same path. The flag and the location are there to be lost if a save sends an
    // empty form.
    Section& settings = serveItem(settingsPath, {enabled, location("attic"), Number{17}(1)});
};

TEST_F(BusySnmp, SettingsThatNeverCameAreNotSaved) {
    openRefused(CMD_GET, ERROR_NOTALLOWED);
    enter("Contact Info", "noc");
    // Each OK reports the last failed fetch and starts another. The first shows "not permitted"
    // from the opening and runs into this refusal, the second shows "not now" and starts the
    // delayed fetch, and the third has to wait for that one.
    router.refuseNext(CMD_GET, ERROR_FAILED, "not now");
    press("OK");
    EXPECT_EQ(box(), "Kestrune Gradek Error|Couldn't change SNMP Settings - not permitted (9)");
    answer("OK");
    router.delayNext(CMD_GET, 5000);
    press("OK");
    EXPECT_NE(box().find("not now"), Text::npos);
    answer("OK");
    EXPECT_EQ(textOf("Contact Info"), "noc");
    press("OK"); // waits for the fetch
    EXPECT_TRUE(asked(settingsPath, CMD_SET).empty());
    wait(5000);
    ASSERT_EQ(asked(settingsPath, CMD_SET).size(), 1u);
    // Only the contact was typed; the flag and the location come from the late fetch and must be
    // kept by the save.
    EXPECT_TRUE(enabled.of(stored(settingsPath)));
    EXPECT_EQ(location.of(stored(settingsPath)), "attic");
    EXPECT_EQ(contact.of(stored(settingsPath)), "noc");
}

TEST_F(BusySnmp, TheNextWindowAsksAgain) {
    openRefused(CMD_GET);
    for (int opening = 0; opening < 2; ++opening) {
        close();
        open("IP", "SNMP");
        EXPECT_EQ(textOf("Location"), "attic");
        // One request was refused and one answered. The count stays at 2 for the second opening
        // too, so that window shows what is already known.
        EXPECT_EQ(asked(settingsPath, CMD_GET).size(), 2u);
    }
}

TEST_F(BusySnmp, WithoutNotificationsEveryWindowAsks) {
    openRefused(CMD_SUBSCRIBE);
    for (const char* place : {"cellar", "roof"}) {
        close();
        // Changed behind the program's back: without a subscription nobody tells it, so only a new
        // fetch can show the new place.
        router.set(settings, itemID, location(place));
        open("IP", "SNMP");
        EXPECT_EQ(textOf("Location"), place);
    }
}

TEST_F(SnmpMenu, ATargetMayBeAHostsNameAtTheFirstOK) {
    open("IP", "SNMP");
    enter("Trap Target", "2001:db8::162");
    enter("Trap Target", "localhost", 1);
    press("OK");
    // The name is looked up before the save is sent, so the request may come some time after the
    // OK. The check also keeps lastAsked from being used on nothing.
    ASSERT_TRUE(testdesk::waitUntil([&] { return !asked(settingsPath, CMD_SET).empty(); }));
    expectElements(targets.of(lastAsked(settingsPath, CMD_SET)),
                   {{Address6{14}("2001:db8::162")}, {Address{16}("127.0.0.1")}});
}

} // namespace
