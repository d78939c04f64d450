/*
 * Drives the Quick Set window in both its modes, CPE and AP, against one settings item at the
 * router. openAs registers the item with both sides filled in and opens the window; routerChanges
 * plays a change from the router, and apply returns the save that the form sends. Comparing that
 * save with side() through describeSide shows whether fields that aren't visible survive. The mode
 * and the station's country and channel width go out as soon as they are chosen, other edits wait
 * for Apply. Several tests therefore delay or refuse answers, to see that an old one undoes no
 * newer choice.
 */
#include "platform/codepage.h"
#include "tests/menus/menutest.h"
#include "wtk/edit/icombobox.h"

namespace {

using namespace sample;

const Path quickSet{120, 1}, frequencyList{88, 3};
// The values are also the places of the bits by which the router tells the modes it has: the
// access point is 1 << 1.
enum : unsigned { station, accessPoint };
enum : unsigned { asRouter = 1, asBridge };
enum : unsigned { staticAddress, byDhcp, byPppoe };
// The numbers aren't continuous: release is 4, reconnect jumps to 6 and copyToAcl follows with 7.
enum : unsigned { connect = 1, disconnect, renew, release, reconnect = 6, copyToAcl };

// A number counts within its own message only: 1 is the mode here, the role within a side, the
// server within a DNS entry and the address in a row of networks or clients.
constexpr Number mode{1}, linkStatus{210}, admin{401}, scanCountry{500}, scanWidth{501}, abilities{502},
    band{601}, frequencyMode{603}, frequency{605}, country{607}, radio{608}, security{609}, encryption{610};
constexpr Flag connected{201}, hasPassword{402};
constexpr sample::Text identity{400}, password{403}, confirmation{404}, ssid{604}, key{611};
// The whole settings of a side travel as one nested message, so a save that leaves out a field of
// it would lose that field.
constexpr Nested stationSide{2}, accessPointSide{3};

// Within the two sides
constexpr Number role{1}, acquisition{2}, upload{17}, download{18};
constexpr Address uplinkAddress{3}, uplinkMask{10}, gateway{4}, lanAddress{5}, lanMask{11}, firstLease{12},
    lastLease{13}, bridgeAddress{100}, bridgeMask{101}, bridgeGateway{102}, server{1};
constexpr Flag dhcpServer{6}, allPortsBridged{28};
constexpr sample::Text pppoeUser{22}, pppoePassword{23}, pppoeService{24};
constexpr NestedList dnsServers{19};

// Of networks and clients, and of the commands that name them
constexpr Mac mac{1};
constexpr sample::Text networkName{2}, wantedName{300}, wantedPassword{301};
constexpr Flag wpa{7}, wds{20}, bridging{21}, inAcl{102}, wantsWpa{302}, wantsWds{303}, wantsBridge{304};

// Every optional field has a value, also those that this role doesn't show.
Fields side(unsigned itsRole) {
    // Two sides made here differ in the role alone. A test can therefore expect side(asBridge)
    // after nothing but the role of side(asRouter) was changed.
    return {role(itsRole),
            acquisition(staticAddress),
            uplinkAddress("203.0.113.2"),
            uplinkMask("255.255.255.0"),
            gateway("203.0.113.1"),
            dnsServers({{server("203.0.113.53")}}),
            pppoeUser("office"),
            pppoeService("fibre"),
            lanAddress("192.168.7.1"),
            lanMask("255.255.255.0"),
            dhcpServer,
            firstLease("192.168.7.10"),
            lastLease("192.168.7.99"),
            bridgeAddress("192.168.8.2"),
            bridgeMask("255.255.255.0"),
            bridgeGateway("192.168.8.1")};
}

// Puts a side into one text, so that a single comparison covers it and a failure shows both
// versions. The addresses appear as plain numbers. The flags and the PPPoE password are left out;
// a test that needs them has to read them itself.
std::string describeSide(const Fields& fields) {
    std::string text = std::to_string(role.of(fields)) + " " + std::to_string(acquisition.of(fields));
    for (const Address address : {uplinkAddress, uplinkMask, gateway, lanAddress, lanMask, firstLease,
                                  lastLease, bridgeAddress, bridgeMask, bridgeGateway})
        text += " " + std::to_string(address.of(fields));
    for (const Fields& each : dnsServers.of(fields)) text += " dns " + std::to_string(server.of(each));
    return text + (" " + pppoeUser.of(fields) + " " + pppoeService.of(fields)).c_str();
}

class QuickSetMenu : public MenuTest {
protected:
    QuickSetMenu() {
        // The three networks differ in what Connect has to send: one with WDS, one with WPA and
        // bridging, and one that hides its name, which the user has to type.
        router.add({.path = {120, 2}, .name = "network", .access = Section::readOnly},
                   {{mac("02:00:00:00:01:01"), networkName("cafe"), wds},
                    {mac("02:00:00:00:01:02"), networkName("provider"), wpa, bridging},
                    {mac("02:00:00:00:01:03"), networkName("")}});
        router.add({.path = {120, 3}, .name = "client", .access = Section::readOnly},
                   {{mac("02:00:00:00:02:01"), inAcl}, {mac("02:00:00:00:02:02")}});
    }

    void openAs(unsigned itsMode, const Fields& more = {}) {
        // more comes last so that its fields replace the ones listed before it; a test names just
        // what differs. settings is null until this has run, so routerChanges and settings->accept
        // need it first.
        settings = &router.add(
            {.path = quickSet,
             .name = "quick set",
             .kind = Section::item,
             .commands = {connect, disconnect, renew, release, reconnect, copyToAcl},
             .secrets = {password.number, confirmation.number}},
            {{mode(itsMode), identity("office"), admin(1), abilities(0x60b), radio(9), ssid("office-wlan"),
              band(2), frequency(2437), country(246), frequencyMode(1), security(2), encryption(8),
              key("long enough"), stationSide(side(asRouter)), accessPointSide(side(asBridge)), more}});
        open("Quick Set");
    }
    void routerChanges(const Fields& fields) {
        // Acts at the router and not through the form; talk() then lets the open window hear of
        // it.
        router.set(*settings, itemID, fields);
        talk();
    }
    nv::message apply() {
        // Forgets earlier requests, so that the save returned is the one caused by this press.
        router.asked.clear();
        press("Apply");
        return lastAsked(quickSet, CMD_SET);
    }
    // False both for a button that isn't there and for one that is disabled; a test that cares for
    // the difference uses find.
    bool canPress(const Text& button) { return find(button) && find(button)->isEnabled(); }

    // It stands in the caption.
    IComboBox* modeChoice() {
        // The window has other combo boxes too, depending on mode and state, so this one is known
        // by its text. The result is null when there is no choice of modes.
        for (IComboBox* combo : shownBelow<IComboBox>(front()))
            if (combo->getText() == "CPE" || combo->getText() == "AP") return combo;
        return nullptr;
    }
    void pickOtherMode() {
        // On failure this leaves just this helper, not the test that called it.
        ASSERT_TRUE(modeChoice());
        const bool isStation = modeChoice()->getText() == "CPE";
        click(castTo<IWindow>(modeChoice()));
        // AP stands above CPE in the list, so the way to the other mode depends on the present
        // one.
        testdesk::stroke(isStation ? VK_UP : VK_DOWN);
        // The question may have come up with the key already; otherwise Enter takes the
        // highlighted row. The box is left for the caller to answer.
        if (!findMessageBox()) testdesk::stroke(VK_RETURN);
        talk();
    }

    Section* settings = nullptr;
};

// Modes

TEST_F(QuickSetMenu, ARouterWithoutARadioHasNoEntry) {
    // The answer has to be prepared before launcher() is read. 0 means that no bit for a mode is
    // set, so nothing stands before "Interfaces".
    router.answerNext(5, Number{1}(0));
    EXPECT_TRUE(launcher().starts_with("Interfaces, ")) << launcher();
}

TEST_F(QuickSetMenu, TheOnlyModeIsNoChoice) {
    // Just bit 1 is set, the access point's, so there is nothing to choose from.
    router.answerNext(5, Number{1}(0b10));
    openAs(accessPoint);
    EXPECT_FALSE(modeChoice());
    EXPECT_EQ(textOf("SSID"), "office-wlan");
}

TEST_F(QuickSetMenu, AReaderSeesTheRangeWhileTheServerIsTicked) {
    // The right is taken away before openAs, so that the form is built for a reader.
    router.policy &= ~DemoRouter::writePolicy;
    openAs(station);
    EXPECT_FALSE(isEditable("DHCP Server"));
    ASSERT_TRUE(hasField("DHCP Server Range"));
    EXPECT_EQ(textOf("DHCP Server Range"), "192.168.7.10-192.168.7.99");
    // The later dhcpServer(false) replaces the flag that side() sets. The range has to go although
    // the form can't be edited.
    routerChanges({stationSide(Fields{side(asRouter), dhcpServer(false)})});
    EXPECT_FALSE(hasField("DHCP Server Range"));
}

TEST_F(QuickSetMenu, ASecretThatTheRouterNeverToldGoesOutOnlyOnceForEachEdit) {
    // The two sides differ on purpose: the router tells the access point's PPPoE password but not
    // the station's. The former has to be in each save, the latter just after an edit.
    openAs(station, {stationSide(Fields{side(asRouter), acquisition(byPppoe)}),
                     accessPointSide(Fields{side(asBridge), pppoePassword("told")})});
    // Takes the password out of each save before it is stored, so that the router never tells it
    // back. The nested message is copied, changed and written back.
    settings->accept = [](DemoRouter&, Section&, unsigned, nv::message& fields) {
        Fields kept = stationSide.of(fields);
        kept.eraseField(nv::stringType | pppoePassword.number);
        stationSide.set(fields, kept);
        return Answer{};
    };
    const auto toggleAndApply = [this]() -> Text {
        // NAT is toggled to give Apply a change to send that has nothing to do with the password.
        press("NAT");
        const nv::message request = apply();
        EXPECT_EQ(pppoePassword.of(accessPointSide.of(request)), "told");
        EXPECT_EQ(key.of(request), "long enough");
        const Fields sent = stationSide.of(request);
        return sent.hasField(nv::stringType | pppoePassword.number) ? pppoePassword.of(sent).c_str() : "none";
    };
    // Nothing was typed yet, so the field must be missing. An empty one could wipe the password at
    // the router.
    EXPECT_EQ(toggleAndApply(), "none");

    enter("PPPoE Password", "first");
    // A refused save must not use up the edit: "first" has to go out again with the next one, and
    // then no more once that was accepted.
    router.refuseNext(CMD_SET, ERROR_FAILED);
    press("Apply");
    answer("OK");
    EXPECT_EQ(toggleAndApply(), "first");
    EXPECT_EQ(toggleAndApply(), "none");

    enter("PPPoE Password", "given up");
    router.refuseNext(CMD_SET, ERROR_FAILED);
    press("Apply");
    answer("OK");
    // Closing gives up the edit that was refused; neither the new form nor its save may still know
    // it.
    close();
    open("Quick Set");
    EXPECT_NE(textOf("PPPoE Password"), "given up");
    EXPECT_EQ(toggleAndApply(), "none");
}

TEST_F(QuickSetMenu, TheSectionsFollowTheRouter) {
    // Each of these fields stands for a section or a state of the form; shownOf leaves those that
    // are visible, in this order.
    const Text marks =
        "WLAN MAC Address, Country, Status, Use ACL, Upload, Bridge All LAN Ports, Router Identity";
    openAs(station);
    EXPECT_EQ(shownOf(marks), "WLAN MAC Address, Country, Upload, Router Identity");
    EXPECT_EQ(column("SSID"), "cafe, provider, ");
    // Once connected there is nothing to scan for: the country and the list of networks give way
    // to the status.
    routerChanges({connected});
    EXPECT_EQ(shownOf(marks), "WLAN MAC Address, Status, Upload, Router Identity");
    EXPECT_FALSE(table());
    routerChanges({mode(accessPoint)});
    EXPECT_EQ(shownOf(marks), "Country, Use ACL, Bridge All LAN Ports, Router Identity");
    EXPECT_EQ(column("In ACL"), "yes, no");
    // With a value that is no mode just the system's part is left, and there must be no button to
    // save with.
    routerChanges({mode(noID)});
    EXPECT_EQ(shownOf(marks), "Router Identity");
    EXPECT_EQ(buttons().find("Apply Configuration"), Text::npos);
    EXPECT_TRUE(asked(quickSet, CMD_SET).empty());
}

TEST_F(QuickSetMenu, AnotherModeIsAskedForAndSentAlone) {
    openAs(station);
    // An edit that wasn't applied; it must neither go out with the change of the mode nor get lost
    // by it.
    enter("Router Identity", "not yet");
    pickOtherMode();
    EXPECT_EQ(box(), "Quick Set|Warning: conectivity could be lost while changing modes. Are you sure?");
    answer("No");
    EXPECT_TRUE(asked(quickSet, CMD_SET).empty());
    // After "No" the choice has to jump back, since the form still shows the station's fields.
    EXPECT_EQ(modeChoice()->getText(), "CPE");
    EXPECT_TRUE(hasField("Upload"));

    pickOtherMode();
    answer("Yes");
    ASSERT_EQ(asked(quickSet, CMD_SET).size(), 1u);
    EXPECT_EQ(mode.of(stored(quickSet)), accessPoint);
    // The stored name is the old one while the field keeps the edit, so the save held the mode
    // without the rest of the form.
    EXPECT_EQ(identity.of(stored(quickSet)), "office");
    EXPECT_EQ(textOf("Router Identity"), "not yet");
    EXPECT_TRUE(hasField("Use ACL"));
}

TEST_F(QuickSetMenu, NeitherModeLosesWhatTheOtherHas) {
    // Compares everything that either mode could lose, the hidden side included. The country for
    // scanning, 428, and the access point's, 246, are separate fields and must not be mixed up.
    const auto expectUntouched = [](const nv::message& sent) {
        EXPECT_EQ(describeSide(stationSide.of(sent)), describeSide(side(asRouter)));
        EXPECT_EQ(describeSide(accessPointSide.of(sent)), describeSide(side(asBridge)));
        EXPECT_EQ(ssid.of(sent), "office-wlan");
        EXPECT_EQ(key.of(sent), "long enough");
        EXPECT_EQ((vector<unsigned>{band.of(sent), frequency.of(sent), country.of(sent), security.of(sent),
                                    encryption.of(sent), scanCountry.of(sent)}),
                  (vector<unsigned>{2, 2437, 246, 2, 8, 428}));
    };
    openAs(accessPoint, {scanCountry(428)});
    // Two rounds lead from the access point to the station and back, so each mode saves once with
    // the other's fields hidden.
    for (const char* name : {"first", "second"}) {
        SCOPED_TRACE(name);
        pickOtherMode();
        answer("Yes");
        enter("Router Identity", name);
        const nv::message sent = apply();
        EXPECT_EQ(identity.of(sent), name);
        expectUntouched(sent);
    }
}

TEST_F(QuickSetMenu, WhatIsNoLongerShownIsNeitherCheckedNorSent) {
    openAs(accessPoint);
    // Too short for a key, so a check of the hidden field would stop the save below. The values
    // sent must be the router's and not the abandoned edits.
    enter("Pre-Shared Key", "short");
    enter("SSID", "abandoned");
    pickOtherMode();
    answer("Yes");
    enter("Router Identity", "station");
    const nv::message sent = apply();
    EXPECT_EQ(key.of(sent), "long enough");
    EXPECT_EQ(ssid.of(sent), "office-wlan");
}

// Addresses

TEST_F(QuickSetMenu, TheAddressFieldsFollowRoleAndAcquisition) {
    const Text marks = "WLAN IP Address, PPPoE User, DNS Servers, DHCP Server Range, IP Address";
    openAs(station);
    EXPECT_EQ(shownOf(marks), "WLAN IP Address, DNS Servers, DHCP Server Range");
    EXPECT_TRUE(isEditable("WLAN IP Address"));
    // The station starts as a router with a static address and the DHCP server ticked. Unticking
    // it takes the range away, so that the lists below depend on the acquisition alone.
    press("DHCP Server");
    press("PPPoE");
    EXPECT_EQ(shownOf(marks), "PPPoE User");
    press("Reconnect");
    EXPECT_FALSE(find("DHCP Renew"));
    press("DHCP");
    EXPECT_EQ(shownOf(marks), "WLAN IP Address");
    press("DHCP Renew");
    press("DHCP Release");
    EXPECT_FALSE(find("Reconnect"));
    // As a bridge it has an address of its own in place of the uplink's, and the buttons of DHCP
    // have to go with the acquisition.
    press("Bridge");
    EXPECT_EQ(shownOf(marks), "DNS Servers, IP Address");
    EXPECT_FALSE(find("DHCP Renew"));
    // Each button has sent its command once, and none of them has opened another window.
    for (const unsigned command : {reconnect, renew, release}) EXPECT_EQ(asked(quickSet, command).size(), 1u);
    EXPECT_EQ(frames().size(), 1u);
}

TEST_F(QuickSetMenu, AnotherRoleKeepsTheAddressesOfTheFirst) {
    openAs(station);
    press("Bridge");
    // side(asBridge) has the same addresses as side(asRouter), so this shows that the router's
    // addresses, hidden by now, are still part of the save.
    EXPECT_EQ(describeSide(stationSide.of(apply())), describeSide(side(asBridge)));
    press("Router");
    EXPECT_EQ(describeSide(stationSide.of(apply())), describeSide(side(asRouter)));
}

TEST_F(QuickSetMenu, TheNameServersThatAreShownAreSent) {
    const auto serversIn = [](const nv::message& sent) {
        vector<unsigned> all;
        for (const Fields& each : dnsServers.of(stationSide.of(sent))) all.push_back(server.of(each));
        return all;
    };
    openAs(station);
    // Index 1 is a further entry after the one that the router told; both have to be sent, in this
    // order.
    enter("DNS Servers", "192.0.2.53", 1);
    EXPECT_EQ(serversIn(apply()), (vector<unsigned>{Ip("203.0.113.53"), Ip("192.0.2.53")}));

    enter("DNS Servers", "0.0.0.0");
    expectRefused("DNS Servers", "Apply");
    press("Bridge");
    EXPECT_EQ(textOf("DNS Servers"), "203.0.113.53, 192.0.2.53");
    // Removes the first entry, so that the second one moves up and is sent alone.
    unset("DNS Servers");
    EXPECT_EQ(serversIn(apply()), vector<unsigned>{Ip("192.0.2.53")});

    enter("DNS Servers", "192.0.2.54");
    enter("DNS Servers", "192.0.2.55", 1);
    press("Router");
    // This time the edit is valid but not applied, and it has to appear in the other role as well.
    EXPECT_EQ(textOf("DNS Servers"), "192.0.2.54, 192.0.2.55") << "the edit follows the field";
    unset("DNS Servers");
    press("Bridge");
    EXPECT_EQ(serversIn(apply()), vector<unsigned>{Ip("192.0.2.55")});
}

TEST_F(QuickSetMenu, AStaticAddressMustBeOne) {
    // The side has no uplink address, which is fine while DHCP provides one.
    openAs(station, {stationSide({role(asRouter), acquisition(byDhcp), lanAddress("192.168.7.1"),
                                  lanMask("255.255.255.0")})});
    enter("Upload", "300000");
    // These limits are sent in single bits: "1M" becomes 1000000 and a bare number stays as it is.
    enter("Download", "1M");
    const Fields sent = stationSide.of(apply());
    EXPECT_EQ(upload.of(sent), 300000u);
    EXPECT_EQ(download.of(sent), 1000000u);
    // Now the address has to be entered, so the same empty field is refused.
    press("Static");
    expectRefused("WLAN IP Address", "Apply");
}

TEST_F(QuickSetMenu, AllPortsAreBridgedOnce) {
    openAs(accessPoint);
    press("Bridge All LAN Ports");
    EXPECT_EQ(textOf("Bridge All LAN Ports"), "yes");
    EXPECT_TRUE(allPortsBridged.of(accessPointSide.of(apply())));
    // Once applied the option can't be chosen any more, so its field goes. The flag must still be
    // in later saves, or the next one would take the setting back.
    EXPECT_FALSE(hasField("Bridge All LAN Ports"));
    enter("Router Identity", "bridged");
    EXPECT_TRUE(allPortsBridged.of(accessPointSide.of(apply())));
}

// The station's radio

TEST_F(QuickSetMenu, ConnectSendsTheSelectedNetwork) {
    // Puts the request into one text, with a word for each flag that is set, so that an unwanted
    // flag shows up as well.
    const auto connectNow = [this] {
        router.asked.clear();
        press("Connect");
        const nv::message sent = lastAsked(quickSet, connect);
        return Text((wantedName.of(sent) + "/" + wantedPassword.of(sent)).c_str()) +
               (wantsWpa.of(sent) ? " wpa" : "") + (wantsWds.of(sent) ? " wds" : "") +
               (wantsBridge.of(sent) ? " bridge" : "");
    };
    openAs(station);
    EXPECT_FALSE(canPress("Connect"));
    EXPECT_FALSE(isEditable("SSID"));

    select("provider");
    EXPECT_FALSE(isEditable("SSID"));
    // A password with this letter must be refused here and not be sent in a changed form.
    enter("WPA Password", Text("open ") + missingLetterKey);
    expectRefused("WPA Password", "Connect");
    // Blanks at both ends belong to the password. In the expected text the two blanks before "wpa"
    // are the password's last one and the separator.
    enter("WPA Password", " open sesame ");
    // An update in between must clear neither the selection nor the typed password.
    routerChanges({identity("renamed meanwhile")});
    EXPECT_EQ(connectNow(), "provider/ open sesame  wpa bridge");

    select("cafe");
    EXPECT_FALSE(hasField("WPA Password"));
    // cafe has no WPA, so the password typed for the other network must not be sent along.
    EXPECT_EQ(connectNow(), "cafe/ wds");

    // The row is picked by its address because it has no name; Connect needs one and waits until
    // it is typed.
    select("02:00:00:00:01:03");
    EXPECT_FALSE(canPress("Connect"));
    enter("SSID", "secret-net");
    EXPECT_EQ(connectNow(), "secret-net/");
    EXPECT_EQ(frames().size(), 1u);
}

TEST_F(QuickSetMenu, TheCountryAndTheWidthOfAScanGoAtOnce) {
    openAs(station, {abilities(0x0402)});
    EXPECT_EQ(choices("Channel Width"), "5MHz, 10MHz, 20/40MHz HT Above, 20/40MHz HT Below, 20MHz");
    choose("Channel Width", "5MHz");
    // The number isn't the place in the list: 5MHz comes first and is sent as 3.
    EXPECT_EQ(scanWidth.of(stored(quickSet)), 3u);
    choose("Country", "algeria");
    EXPECT_EQ(scanCountry.of(stored(quickSet)), 12u);
    // The choice goes out by itself, without the mode and so without the rest of the form.
    EXPECT_FALSE(lastAsked(quickSet, CMD_SET).findU32(mode.number));
    EXPECT_EQ(country.of(stored(quickSet)), 246u) << "the access point's";
}

// The list shows what the keys pass on the way, but the router hears only of the choice.
TEST_F(QuickSetMenu, AChoiceIsSentOnceAndWhatTheKeysPassIsNot) {
    // nothing equals the country each case starts with, so one value serves both as the expected
    // stored country and as the sign that no save is due.
    constexpr unsigned algeria = 12, germany = 276, latvia = 428, nothing = latvia;
    openAs(station, {scanCountry(latvia)});
    const auto editor = [this](const char* name) { return widgetsOf(name).at(0); };
    const auto strike = [](std::initializer_list<int> keys) {
        for (int key : keys) testdesk::stroke(key);
    };
    // Opens the list, moves the mouse over a row, turns the wheel and leaves with Escape. The
    // point lies below the editor, where the open list is.
    const auto look = [&] {
        click(editor("Country"));
        const Point row = placeIn(editor("Country"), {20, 60});
        testdesk::moveMouse(row.x, row.y);
        testdesk::turnWheel(-120);
        strike({VK_ESCAPE});
    };
    const struct {
        const char *what, *typed;
        std::function<void()> next;
        // The country that must be stored in the end, or nothing when no request may go out.
        unsigned sent;
    } cases[] = {
        {"Enter", "germany", [&] { strike({VK_RETURN}); }, germany},
        {"Tab", "germany", [&] { strike({VK_TAB}); }, germany},
        {"a click elsewhere", "germany", [&] { click(editor("Router Identity")); }, germany},
        {"another program", "germany", [&] { testdesk::switchTo(0); }, germany},
        {"Escape", "germany", [&] { strike({VK_ESCAPE}); }, nothing},
        {"a box of its own accord", "germany", [&] { showMessageBox("News", "", nullptr), answer("OK"); },
         nothing},
        {"the field goes and comes back", "germany",
         [&] { routerChanges({connected}), routerChanges({connected(false)}); }, nothing},
        {"the form closes", "germany", [&] { close(), open("Quick Set"); }, nothing},
        {"arrows", "",
         [&] {
             // Home goes to the top wherever the keys before it led, Down from there to algeria,
             // and Enter takes it. Five keys thus make one request.
             strike({VK_RIGHT, VK_NEXT, VK_HOME, VK_DOWN, VK_RETURN});
         },
         algeria},
        {"an arrow that was a mistake", "",
         [&] {
             // The arrow passes another country, and Escape has to bring latvia back.
             strike({VK_LEFT, VK_ESCAPE});
         },
         nothing},
        {"the mouse only looks", "", look, nothing},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        // The case with another program leaves the main window without the focus, and the cases
        // before may have stored germany. Both are put back before the requests are cleared, so
        // that each case counts its own.
        testdesk::switchTo(getMainWindow()->getHandle());
        routerChanges({scanCountry(latvia)});
        router.asked.clear();
        editor("Country")->requestFocus();
        testdesk::type(each.typed);
        each.next();
        talk();
        // The comparison gives 0 or 1, which is the number of saves allowed.
        EXPECT_EQ(asked(quickSet, CMD_SET).size(), each.sent != nothing);
        EXPECT_EQ(scanCountry.of(stored(quickSet)), each.sent);
        EXPECT_EQ(textOf("Country"), each.sent == algeria   ? "algeria"
                                     : each.sent == germany ? "germany"
                                                            : "latvia");
    }
}

TEST_F(QuickSetMenu, TheKeysThatPassAModeAskNothing) {
    openAs(station);
    // The order matters: "Yes" changes the mode, so it has to be last. The checks at the start of
    // each round also prove that Escape and "No" left everything as it was. An empty answer means
    // that no question is expected.
    for (auto [last, answered] : {std::pair{VK_ESCAPE, ""}, {VK_TAB, "No"}, {VK_RETURN, "Yes"}}) {
        SCOPED_TRACE(last);
        EXPECT_TRUE(asked(quickSet, CMD_SET).empty());
        EXPECT_EQ(modeChoice()->getText(), "CPE");
        castTo<IWindow>(modeChoice())->requestFocus();
        // The letter highlights the access point, but neither the question nor the other mode's
        // fields may appear until the choice is left.
        testdesk::type("A");
        EXPECT_EQ(box(), "");
        EXPECT_TRUE(hasField("Upload"));
        testdesk::stroke(last);
        if (*answered) answer(answered);
    }
    EXPECT_EQ(asked(quickSet, CMD_SET).size(), 1u);
    EXPECT_EQ(mode.of(stored(quickSet)), accessPoint);
}

TEST_F(QuickSetMenu, AnOlderFetchTakesNoCountryBack) {
    openAs(station, {scanCountry(428)});
    // The answer is on its way when algeria is chosen and arrives afterwards, so a client that
    // trusted it would show the old country again.
    router.delayNext(CMD_GET, 3000);
    router.notify(quickSet, {}); // which makes the client ask
    talk();
    choose("Country", "algeria");
    wait(3000);
    EXPECT_EQ(textOf("Country"), "algeria");
}

TEST_F(QuickSetMenu, TheRefusalOfAnEarlierSaveTakesNoCountryBack) {
    openAs(station, {scanCountry(428)});
    enter("Router Identity", "mine");
    // Refuses the save of the identity; it is cleared again before the country is chosen, so that
    // this second save is accepted.
    settings->accept = [](auto&&...) { return Answer{ERROR_FAILED}; };
    // The refusal arrives 9 seconds later, when the country has long been stored.
    router.delayNext(CMD_SET, 9000);
    press("Apply");
    settings->accept = {};
    choose("Country", "algeria");
    const unsigned chosen = scanCountry.of(stored(quickSet));
    for (int asker = 0; asker < 2; ++asker) router.delayNext(CMD_GET, 20000); // the clock is polled too
    wait(9000);
    answer("OK");
    // Sends the form again, still without a fresh fetch. It has to carry the country chosen
    // meanwhile and not the 428 known from the start.
    press("Apply");
    wait(20000);
    EXPECT_EQ(identity.of(stored(quickSet)), "mine");
    EXPECT_EQ(scanCountry.of(stored(quickSet)), chosen);
    EXPECT_EQ(textOf("Country"), "algeria");
}

// The router refuses to tell its settings at first, and then is slow to do so.
class LateQuickSet : public QuickSetMenu {
protected:
    // Leaves the form with an identity typed before any settings were known, and with the next
    // fetch 9 seconds away. A save made now from the form alone would wipe everything that the
    // router hasn't told yet.
    void enterIdentity() {
        // The login comes first, so that the refusal meets the fetch of the settings and not one
        // of the login's own.
        logIn();
        router.refuseNext(CMD_GET, ERROR_NOTALLOWED);
        openAs(station);
        enter("Router Identity", "mine");
        router.delayNext(CMD_GET, 9000);
        press("Apply");
        answer("OK");
    }
};

// The choice of the mode makes the fetch too old to be read.
TEST_F(LateQuickSet, ASaveWaitsForTheSettingsAlsoAfterAModeWasChosen) {
    enterIdentity();
    // The answer to the mode comes after 12 seconds, later than the fetch with its 9.
    router.delayNext(CMD_SET, 12000);
    // Taken by its place, since modeChoice() needs the text of a mode.
    click(castTo<IWindow>(shownBelow<IComboBox>(front()).at(0)));
    testdesk::stroke(VK_DOWN);
    if (!findMessageBox()) testdesk::stroke(VK_RETURN);
    answer("Yes");
    press("OK");
    wait(20000);
    // One save for the mode and one for the form. The network's name, which was never entered
    // here, shows that the second one waited for the settings.
    EXPECT_EQ(asked(quickSet, CMD_SET).size(), 2u);
    EXPECT_EQ(ssid.of(stored(quickSet)), "office-wlan");
    EXPECT_EQ(identity.of(stored(quickSet)), "mine");
}

TEST_F(LateQuickSet, AnApplyThatWaitsForTheSettingsIsKeptWhenAModeIsChosen) {
    enterIdentity();
    // Here the save is already waiting when the mode is chosen; in the test above it is asked for
    // afterwards.
    press("Apply");
    click(castTo<IWindow>(shownBelow<IComboBox>(front()).at(0)));
    testdesk::stroke(VK_DOWN);
    if (!findMessageBox()) testdesk::stroke(VK_RETURN);
    answer("Yes");
    wait(20000);
    EXPECT_EQ(identity.of(stored(quickSet)), "mine");
    EXPECT_EQ(textOf("Router Identity"), "mine");
}

TEST_F(QuickSetMenu, ALinkShowsOnlyWhatIsReported) {
    const Text fields = "Status, Wireless Protocol, Tx/Rx Signal Strength, Tx/Rx CCQ";
    const auto shown = [&] {
        Texts texts;
        // Each text is taken alone, so that a field without a value still counts: four empty ones
        // give three separators.
        for (const Text& name : split(fields)) texts.push_back(textOf(name));
        return join(texts);
    };
    openAs(station, {connected});
    EXPECT_EQ(shown(), ", , , ");
    // Zero is a report too: status 0 reads "disabled" and protocol 0 reads "any", while before,
    // without the fields, nothing was shown. 205 and 204 make the pair -61/-58, and 207 and 206
    // make 97/99.
    routerChanges({linkStatus(0), Number{209}(0), Number{205}(-61), Number{204}(-58), Number{207}(97),
                   Number{206}(99)});
    EXPECT_EQ(shown(), "disabled, any, -61/-58 dBm, 97/99 %");
    enter("Router Identity", "linked");
    const nv::message sent = apply();
    // These are readings of the router; a save must not send them back as settings.
    for (const unsigned field : {204, 205, 206, 207, 209, 210}) EXPECT_FALSE(sent.findU32(field)) << field;
    press("Disconnect");
    EXPECT_EQ(asked(quickSet, disconnect).size(), 1u);
}

// The access point's radio

TEST_F(QuickSetMenu, TheListsOfferWhatTheRadioCan) {
    openAs(accessPoint, {abilities(0x0009)});
    EXPECT_EQ(choices("Band"), "2GHz-B, 2GHz-only-G, 2GHz-B/G");
    EXPECT_EQ(choices("Channel Width"), "5MHz, 10MHz, 20MHz");
    // The abilities change while the window is open, and the lists have to follow without it being
    // opened again.
    routerChanges({abilities(0x0402), band(6)});
    EXPECT_EQ(choices("Band"), "5GHz-A, 2GHz-only-N");
}

TEST_F(QuickSetMenu, TheRouterListsTheFrequenciesOfTheBandThatIsShown) {
    openAs(accessPoint);
    EXPECT_EQ(choices("Frequency"), "2412, 2417, 2422, 2427, 2432, 2437, 2442, 2447, 2452, 2457, 2462");
    choose("Band", "5GHz-A");
    const nv::message question = lastAsked(frequencyList, 1);
    // The question names the radio, the access point's country and the band just chosen, which
    // isn't saved yet.
    EXPECT_EQ(id.of(question), 9u);
    EXPECT_EQ(Number{1}.of(question), 246u);
    EXPECT_EQ(Number{3}.of(question), 1u);
    // A new band leaves the frequency alone until the user picks one, though the list offers
    // others by now.
    EXPECT_EQ(textOf("Frequency"), "2437");
    EXPECT_EQ(choices("Frequency"), "5180, 5200, 5220, 5240, 5260, 5280, 5300, 5320");
    // 5190 isn't in the list; the field takes typed numbers as well.
    enter("Frequency", "5190");
    EXPECT_EQ(frequency.of(apply()), 5190u);
}

TEST_F(QuickSetMenu, OnlyASecuredNetworkNeedsAKey) {
    openAs(accessPoint, {security(0), key("")});
    EXPECT_FALSE(isEditable("Pre-Shared Key"));
    EXPECT_FALSE(isEditable("Encryption"));
    enter("SSID", "open");
    // The field is locked but not lost: the router's value goes along in the save.
    EXPECT_EQ(encryption.of(apply()), 8u);
    press("WPA2");
    // Seven characters are refused and eight are accepted, the least that a WPA key may have.
    enter("Pre-Shared Key", "1234567");
    expectRefused("Pre-Shared Key", "Apply");
    enter("Pre-Shared Key", "12345678");
    EXPECT_EQ(key.of(apply()), "12345678");
}

TEST_F(QuickSetMenu, WhoSecuresTheNetworkTypesAKeyAlsoIfTheRouterTellsNone) {
    // The item is made without openAs, which would tell a key. Here the field is missing
    // altogether, and not just empty as in the test above.
    serveItem(quickSet, {mode(accessPoint), radio(9), security(0)});
    open("Quick Set");
    enter("SSID", "open");
    EXPECT_EQ(security.of(apply()), 0u);
    press("WPA2");
    expectRefused("Pre-Shared Key", "Apply");
    // Switching WPA2 off again has to lift the demand for a key, or the form could no longer be
    // saved.
    press("WPA2");
    EXPECT_EQ(security.of(apply()), 0u);
    press("WPA2");
    enter("Pre-Shared Key", "12345678");
    EXPECT_EQ(key.of(apply()), "12345678");
}

TEST_F(QuickSetMenu, OnlyAClientOutsideTheAccessListIsCopiedThere) {
    openAs(accessPoint);
    // The button needs a selected client, and one that isn't in the list yet.
    EXPECT_FALSE(canPress("Copy To ACL"));
    select("02:00:00:00:02:01");
    EXPECT_FALSE(canPress("Copy To ACL"));
    select("02:00:00:00:02:02");
    press("Copy To ACL");
    EXPECT_EQ(mac.of(lastAsked(quickSet, copyToAcl)), MacBytes("02:00:00:00:02:02"));
    // The second client is still selected when the router reports it as listed, so the button has
    // to react without a new selection.
    router.set(*router.objects.find({120, 3}, false), 2, {inAcl});
    talk();
    EXPECT_FALSE(canPress("Copy To ACL"));
}

// System

TEST_F(QuickSetMenu, TheFirstPasswordIsSentOnceOnly) {
    openAs(station);
    EXPECT_FALSE(find("Password..."));
    enter("Password", "first");
    enter("Confirm Password", "first");
    const nv::message sent = apply();
    EXPECT_EQ(password.of(sent), "first");
    EXPECT_EQ(confirmation.of(sent), "first");

    // The router reports that there is a password now: the two fields give way to the button, and
    // what was typed must be forgotten.
    routerChanges({hasPassword});
    EXPECT_FALSE(hasField("Password"));
    EXPECT_TRUE(find("Password..."));
    enter("Router Identity", "guarded");
    EXPECT_FALSE(apply().hasField(nv::string_id(password.number).tag())) << "it may have been changed since";
    routerChanges({hasPassword(false)});
    // When the fields come back they are empty, so the old password can't be sent by mistake.
    EXPECT_EQ(textOf("Password"), "");
}

TEST_F(QuickSetMenu, ALaterPasswordIsTheAdministrators) {
    openAs(station, {hasPassword, admin(7)});
    press("Password...");
    EXPECT_EQ(title(), "Change Password");
    enter("New Password", "second");
    enter("Confirm Password", "second");
    // The answer is prepared before OK, since the form sends its request with that press.
    router.answerNext(3, {});
    press("OK");
    // The password is set for the id that the settings name as administrator, here 7 instead of
    // the 1 that openAs gives otherwise.
    EXPECT_EQ(id.of(lastAsked({13, 1}, 3)), 7u);
}

TEST_F(QuickSetMenu, TheResetTakesNoOptionsFromOneThatWasDeclined) {
    constexpr unsigned reset = 7;
    constexpr Flag noBackup{4};
    open("System", "Reset Configuration");
    // Ticked in another window whose reset is then declined; the reset from Quick Set sends the
    // same command and must not inherit the option.
    press("Do Not Backup");
    press("Reset Configuration");
    answer("No");
    closeAll();

    openAs(station);
    press("Reset Configuration");
    EXPECT_TRUE(box().ends_with("|Do you want to reset all your configuration and reboot?")) << box();
    // Until the question is answered nothing may have been sent, neither by the declined reset nor
    // by this one.
    EXPECT_TRUE(asked({24}, reset).empty());
    router.answerNext(reset, {});
    answer("Yes");
    EXPECT_FALSE(noBackup.of(lastAsked({24}, reset)));
}

} // namespace
