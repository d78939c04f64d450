/*
 * Works the tabs of the routes window, namely routes, rules and VRF, against lists served by the
 * simulated router. Each test serves its rows first, then opens the window and compares cells, or
 * the message sent on saving, with what the router should see. Much of it concerns gateways, which
 * are nested elements: their text form is parsed into several fields on saving, and the state the
 * router adds is shown but must not go back. The fixture supplies the routing marks on which
 * gateway tables, categories and rules draw.
 */
#include "base/address.h"
#include "demo/data/office.h"
#include "tests/menus/ip/iptest.h"
#include "ui/table/tableview.h"
#include "wtk/bars/toolbarbutton.h"

namespace {

using namespace sample;

const Path routesPath{44, 1}, marksPath{44, 11}, rulesPath{44, 10}, vrfPath{44, 15};
constexpr Address destination{1}, netmask{2};
constexpr NestedList gateways{46};
constexpr Flag active{14}, hasMark{1019}, hasDistance{1008};
constexpr Number origin{7}, type{35}, distance{8};
constexpr sample::Text mark{19};

// Of a gateway
constexpr Address via{1};
// These count within one gateway element, apart from the numbers of the route around it: 1 is the
// destination in a route, but the address in a gateway.
constexpr Number onInterface{3}, inTable{9}, state{5};
constexpr Numbers reachedBy{8};

// The default mask makes a /16. Fields written after route() in a row override its own, as type(6)
// and origin(2) do further down.
Fields route(const char* network, const char* mask = "255.255.0.0") {
    return {destination(network), netmask(mask), type(1), origin(3)};
}

class RoutesMenu : public IpTest {
protected:
    RoutesMenu() {
        serveList(marksPath, {{listedName("main")}, {listedName("guests")}, {listedName("voice")}});
    }

    Section& serveRoutes(std::initializer_list<Fields> objects) {
        // Fields 1 and 2 are `destination` and `netmask` above, so the section knows which pair
        // makes up a network.
        return router.add({.path = routesPath, .name = "route", .addressField = 1, .maskField = 2}, objects);
    }
    Text notice() { // in place of the rows
        // getStatus() wants somewhere to put this, but the tests need only the text.
        bool isOverLimit;
        return table()->getSource()->getStatus(&isOverLimit).c_str();
    }
};

TEST_F(RoutesMenu, ANewRouteTakesEachFormOfGateway) {
    serveRoutes({});
    open("IP", "Routes");
    add();
    enter("Dst. Address", "10.0.0.1/8");
    expectRefused("Dst. Address");
    enter("Dst. Address", "0.0.0.0/0");
    enter("Gateway", "0.0.0.0");
    expectRefused("Gateway");
    enter("Gateway", "192.0.2.9");
    // A percent sign adds the interface to the address and an at sign the routing table. A bare
    // interface name gives an element with no address at all.
    enter("Gateway", "192.0.2.9%ether2", 1);
    enter("Gateway", "192.0.2.9@main", 2);
    enter("Gateway", "ether1", 3);
    press("OK");

    const nv::message added = lastAsked(routesPath, CMD_ADDOBJ);
    // One element for each form, in the order of entry. The table "main" goes out as number 254.
    expectElements(gateways.of(added), {{via("192.0.2.9")},
                                        {via("192.0.2.9"), onInterface(ether2)},
                                        {via("192.0.2.9"), inTable(254)},
                                        {onInterface(ether1)}});
    EXPECT_FALSE(hasDistance.of(added));
    EXPECT_EQ(type.of(added), 1u);
    EXPECT_EQ(asked(routesPath, CMD_GETOBJ).size(), 1u) << "for what the router makes of it";
}

TEST_F(RoutesMenu, AnInterfaceWhoseNameReadsAsAnAddressIsStillTheGateway) {
    constexpr sample::Text interfaceName{0x10006};
    Section& interfaces = *router.objects.find({20, 0}, false);
    router.set(interfaces, ether2, {interfaceName("100")});
    serveRoutes({});
    open("IP", "Routes");
    add();
    enter("Dst. Address", "10.1.0.0/16");
    choose("Gateway", "100");
    // Once the interface has another name, "100" no longer stands for it, and the text must not
    // slip through as an address. Renaming it back makes the same entry valid again.
    router.set(interfaces, ether2, {interfaceName("office")});
    talk();
    expectRefused("Gateway");
    router.set(interfaces, ether2, {interfaceName("100")});
    talk();
    press("OK");
    expectElements(gateways.of(lastAsked(routesPath, CMD_ADDOBJ)), {{onInterface(ether2)}});

    openRow(0);
    // The copy is filled from the stored route, so this checks the way back too: the interface
    // must become "100" and be read as an interface once more.
    press("Copy");
    enter("Dst. Address", "10.2.0.0/16");
    press("OK");
    expectElements(gateways.of(lastAsked(routesPath, CMD_ADDOBJ)), {{onInterface(ether2)}});
}

TEST_F(RoutesMenu, AGatewaysStateIsShownFollowedAndNeverSent) {
    const auto withState = [](unsigned now, vector<unsigned> ports) {
        return gateways({{via("192.0.2.9"), state(now), reachedBy(ports)}});
    };
    Section& routes = serveRoutes({{route("10.1.0.0"), withState(1, {ether2})}});
    open("IP", "Routes");
    EXPECT_EQ(cell(0, "Gateway"), "192.0.2.9 reachable ether2");
    openRow(0);
    // The router changes the state while the editor is open, and the text in the editor has to
    // follow.
    router.set(routes, 1, withState(0, {}));
    talk();
    EXPECT_EQ(textOf("Gateway"), "192.0.2.9, unreachable");

    // 255 is the largest distance taken, so the test tries the value just above it and then the
    // limit itself.
    enter("Distance", "256");
    expectRefused("Distance");
    enter("Distance", "255");
    press("OK");
    const nv::message saved = lastAsked(routesPath, CMD_SETOBJ);
    EXPECT_TRUE(hasDistance.of(saved));
    EXPECT_EQ(distance.of(saved), 255u);
    // Only the address is left: state and the list of ports were in the stored gateway, but are
    // not sent.
    expectElements(gateways.of(saved), {{via("192.0.2.9")}});
}

TEST_F(RoutesMenu, FlagsAndColourTellHowARouteStands) {
    serveRoutes({{route("10.1.0.0"), active, dynamic, origin(2)},
                 {route("10.2.0.0"), type(6)},
                 {route("10.3.0.0"), disabled},
                 {route("10.4.0.0"), invalid}});
    open("IP", "Routes");
    EXPECT_EQ(flags("10.1.0.0/16"), "dynamic, active, connected");
    EXPECT_EQ(flags("10.2.0.0/16"), "static, blackhole");
    const testdesk::Picture screen = testdesk::screen();
    Texts blue;
    for (const char* name : {"10.1.0.0/16", "10.2.0.0/16", "10.3.0.0/16", "10.4.0.0/16"}) {
        const Point middle = placeOf(name, "Dst. Address");
        // Looks along 80 pixels through the middle of the cell, where the text has to cross. The
        // search ends at the first hit, so each route is named once at most.
        for (int x = middle.x - 40; x < middle.x + 40 && !std::ranges::count(blue, name); ++x)
            if (screen.at(x, middle.y) == 0x4040ff) blue.push_back(name);
    }
    EXPECT_EQ(join(blue), "10.2.0.0/16") << "only one that could be active, and isn't";
}

TEST_F(RoutesMenu, TheListNarrowsToOneRoutingTable) {
    // The third route names "guests" but has its flag off, so it belongs to main. The flag
    // decides, not the name left behind.
    serveRoutes({{route("10.1.0.0")},
                 {route("10.2.0.0"), hasMark, mark("guests")},
                 {route("10.3.0.0"), hasMark(false), mark("guests")},
                 {route("10.4.0.0"), hasMark, mark("voice")}});
    open("IP", "Routes");
    chooseCategory("main");
    EXPECT_EQ(column("Dst. Address"), "10.1.0.0/16, 10.3.0.0/16");
    chooseCategory("guests");
    EXPECT_EQ(column("Dst. Address"), "10.2.0.0/16");

    add();
    // A route added while a category is chosen starts with that mark, so it also shows up in the
    // narrowed list, which grows to two rows.
    EXPECT_EQ(textOf("Routing Mark"), "guests");
    press("OK");
    EXPECT_TRUE(hasMark.of(lastAsked(routesPath, CMD_ADDOBJ)));
    EXPECT_EQ(rowCount(), 2);
}

TEST_F(RoutesMenu, OverItsLimitTheListSaysSoAndAFilterBringsTheRows) {
    Section& routes = serveRoutes({{route("192.0.2.0", "255.255.255.0")}});
    for (unsigned i = 0; i < 10000; ++i)
        router.insert(routes, {destination(ip4Swapped(10 << 24 | i << 8)), netmask("255.255.255.0")});
    open("IP", "Routes");
    EXPECT_EQ(rowCount(), 0);
    EXPECT_TRUE(notice().starts_with("There are too many routes"));

    testdesk::type("192.0.2.0/24"); // the filter has opened by itself, and has the focus
    testdesk::stroke(VK_RETURN);
    talk();
    EXPECT_EQ(column("Dst. Address"), "192.0.2.0/24");
    EXPECT_EQ(notice(), "");
}

TEST_F(RoutesMenu, ARuleSendsWhatItShows) {
    serveList(rulesPath);
    open("IP", "Routes");
    turnTo("Rules");
    add();
    EXPECT_EQ(choices("Table"), "main, guests, voice");
    // Brings up the editor for an interface, which starts with ether1. The rule must then send
    // that interface together with its flag 16, although nothing was chosen by hand.
    provideEditor("Interface", 0);
    EXPECT_EQ(textOf("Interface"), "ether1");
    press("OK");
    const nv::message added = lastAsked(rulesPath, CMD_ADDOBJ);
    EXPECT_TRUE(Flag{16}.of(added));
    EXPECT_EQ(Number{6}.of(added), ether1);
}

// A save after an Undo fetches its route first, with the details that only this list asks for.
TEST_F(RoutesMenu, ARouteIsSavedAlsoAfterAnUndo) {
    serveRoutes({route("10.1.0.0")});
    open("IP", "Routes");
    select(0);
    press("Disable");
    for (ToolbarButton* button : shownBelow<ToolbarButton>(getMainWindow()))
        if (labelOf(button) == "Undo") click(button);
    // Undo has to have reached the router before Disable is pressed again. Otherwise the last
    // check could pass on the value of the first press.
    EXPECT_FALSE(disabled.of(stored(routesPath, 1)));
    press("Disable");
    EXPECT_TRUE(disabled.of(stored(routesPath, 1)));
}

TEST_F(RoutesMenu, AVrfTellsNumbersOfSystemsFromThoseOfAddresses) {
    constexpr Flag hasDistinguisher{1053}, ofSystem{1054};
    constexpr NestedList imports{56};
    constexpr Number form{4000}, assigned{4003};
    serveList(vrfPath);
    open("IP", "Routes");
    turnTo("VRF");
    add();
    enter("Route Distinguisher", "64500:7");
    enter("Import Route Targets", "64500:1");
    enter("Import Route Targets", "192.0.2.1:2", 1);
    press("Apply");
    const nv::message added = lastAsked(vrfPath, CMD_ADDOBJ);
    // The second flag tells how to read field 54: set, it is the number of a system, as the 64500
    // of "64500:7". Field 55 holds what follows the colon.
    EXPECT_TRUE(hasDistinguisher.of(added) && ofSystem.of(added));
    EXPECT_EQ(Number{54}.of(added), 64500u);
    EXPECT_EQ(Number{55}.of(added), 7u);
    // Import targets tell the two kinds apart by a form number instead: 2 puts a system's number
    // into 4002, 1 an address into 4001.
    expectElements(imports.of(added), {{form(2), Number{4002}(64500), assigned(1)},
                                       {form(1), Address{4001}("192.0.2.1"), assigned(2)}});

    // Apply has left the editor open on the stored entry, so this save goes out as a change and
    // not as a second addition. An address in front of the colon must clear the flag.
    enter("Route Distinguisher", "192.0.2.1:8");
    press("OK");
    const nv::message changed = lastAsked(vrfPath, CMD_SETOBJ);
    EXPECT_FALSE(ofSystem.of(changed));
    EXPECT_EQ(Number{55}.of(changed), 8u);
    EXPECT_EQ(cell(0, "Route Distinguisher"), "192.0.2.1:8");
}

} // namespace
