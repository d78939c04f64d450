/*
 * Opens terminal sessions through the Telnet window, through New Terminal and from saved settings,
 * and checks what the login request tells the router. The fixture types a peer into the form and
 * then reads the last login back as one line of text, so that a test compares type, address and
 * user at once. The last two tests deal with IPv6 zones, which the user writes as an interface and
 * the router gets as a link number.
 */
#include "app/entry.h"
#include "demo/data/office.h"
#include "tests/menus/tools/tooltest.h"
#include "wtk/persist/settings.h"

namespace {

class TelnetMenu : public ToolTest {
protected:
    // Of the last session, as "type|address|user".
    Text session() {
        // Fields 8, 9 and 10 of the login hold type, address and user. A part that is missing
        // comes out empty, as in "0||" for New Terminal.
        const nv::message login = lastAsked({76}, 0xA0065);
        return std::to_string(login.getU32(8)) + "|" + login.getString(9).c_str() + "|" +
               login.getString(10).c_str();
    }
    void connect(const Text& type, const Text& field, const Text& peer) {
        open("Tools", "Telnet");
        if (type != "Telnet") press(type); // that is chosen at first, and the button has its name too
        enter(field, peer);
        testdesk::stroke(VK_RETURN);
        talk();
    }
};

TEST_F(TelnetMenu, EachSessionGetsOnlyWhatItsTypeNeeds) {
    connect("Telnet", "Address", "192.0.2.20");
    EXPECT_EQ(session(), "1|192.0.2.20|");
    connect("MAC Telnet", "MAC Address", "02:00:00:00:00:20");
    EXPECT_EQ(session(), "3|02:00:00:00:00:20|");
    open("New Terminal");
    EXPECT_EQ(session(), "0||");
    // The window opened last is named first.
    EXPECT_EQ(windows(), "Terminal, MAC Telnet 02:00:00:00:00:20, Telnet 192.0.2.20");
}

TEST_F(TelnetMenu, NewTerminalLeavesNoTrace) {
    open("New Terminal");
    open("Tools", "Telnet");
    // The form still starts with Telnet and its Address field, although a terminal of another type
    // was opened just before.
    EXPECT_TRUE(hasField("Address"));
    EXPECT_FALSE(find("SSH"));
    enter("Address", "0.0.0.0");
    testdesk::stroke(VK_RETURN);
    talk();
    EXPECT_TRUE(box().starts_with("Wrong Address|")) << box();
    answer("OK");
}

TEST_F(TelnetMenu, SshComesWithItsAddOnAndTheUsersName) {
    // This must come before the Telnet window opens: without the add-on the window has no SSH
    // button, as the test above shows.
    registerCtor([] {}, "secure");
    connect("SSH", "Address", "192.0.2.20");
    EXPECT_EQ(session(), "2|192.0.2.20|admin");
    EXPECT_EQ(title(), "SSH admin@192.0.2.20");
}

TEST_F(TelnetMenu, TheRouterHearsOfAZoneByItsLink) {
    constexpr sample::Number link{0x10004};
    // The link number differs from the interface's own id, so the 77 in the login can't be that id
    // passed on by mistake.
    router.set(*router.objects.find({20, 0}, false), sample::ether2, {link(77)});
    connect("Telnet", "Address", "fe80::1%ether2");
    EXPECT_EQ(session(), "1|fe80::1%77|");
}

// The window comes back before the client knows any interface.
TEST_F(TelnetMenu, AZoneIsAwaitedByAWindowThatComesBack) {
    constexpr sample::Number link{0x10004};
    router.set(*router.objects.find({20, 0}, false), sample::ether2, {link(77)});
    unsigned id;
    // Builds by hand what a closed client would have saved. The call also fills in the id under
    // which the window is listed as open below.
    IMessage* const window = getSettings(noSettings, &id, 0);
    window->set("type", "terminal");
    window->set("subtype", packData(1));
    window->set("addr", ("fe80::1%" + std::to_string(sample::ether2)).c_str());
    getSettings(0, nullptr, 0)->set("open", packData(id));
    nv::message preferences;
    saveSettings(*preferences.rawArrayRef(1));
    router.answerNext(CMD_GET, preferences);
    // Both answers are lined up before the login. The refusal keeps the client from learning the
    // interfaces at its first try, so the session has to wait for a later one.
    router.refuseNext(CMD_GETOBJ, ERROR_BUSY);
    logIn();
    wait(1000);
    EXPECT_EQ(session(), "1|fe80::1%77|");
    // The title keeps the saved id 2, while the login carries the link 77.
    EXPECT_EQ(title(), "Telnet fe80::1%2");
}

} // namespace
