// The menus at the demo router as it starts. Its samples name their fields by themselves, so what is read
// here has the right number on both sides.
#include "tests/menus/menutest.h"
#include "wtk/edit/icombobox.h"

namespace {

// Adds the change of the Quick Set mode to the common fixture.
class Office : public MenuTest {
protected:
    void changeMode(int key) {
        // The choice of the mode is the last combo box of the front window.
        click(shownBelow<IComboBox>(front()).back());
        testdesk::stroke(key);
        // The key may have brought up the question already. If not, Enter takes the highlighted
        // mode first, and just then there is something to answer.
        if (!findMessageBox()) testdesk::stroke(VK_RETURN);
        answer("Yes");
    }
};

TEST_F(Office, ANewVlanIsBridgedAndItsPortForwards) {
    open("Interfaces");
    add("VLAN");
    enter("VLAN ID", "20");
    choose("Interface", "ether3");
    press("OK");
    EXPECT_EQ(flags("vlan1"), "running");

    open("Bridge");
    add();
    enter("Name", "vlan1");
    press("OK");
    // The name is taken by the VLAN added above, as bridges and VLANs share the names of
    // interfaces. The box has to be answered before the form, which is still open, can be
    // corrected.
    EXPECT_NE(box().find("already have an interface with this name"), Text::npos) << box();
    answer("OK");
    enter("Name", "lab");
    press("OK");
    turnTo("Ports");
    add();
    choose("Interface", "vlan1");
    choose("Bridge", "lab");
    press("OK");
    EXPECT_EQ(cell("vlan1", "Role"), "designated port");

    turnTo("Bridge");
    // Gives the bridge list a second to catch up with the new port before its status is read.
    wait(1000);
    openRow("lab");
    turnTo("Status");
    // The bridge is alone, so it is its own root and has no root port.
    EXPECT_EQ(textsOf("Root Bridge, Root Port, Port Count"), "yes, none, 1");
}

TEST_F(Office, BridgeRulesShowAllTheirMatchers) {
    // rule is the place of the row, counted from 0. names and texts needn't have equally many
    // parts: a field with several editors adds one for each, so "Rate, Burst, Time" gives "10, 60
    // (min), 3, 08:00:00, 18:00:00". A "!" marks a negated matcher.
    struct Case {
        int rule;
        const char *page, *names, *texts;
    };
    // clang-format off
    const Case cases[] = {
        {0, "General",  "In. Bridge, Out. Bridge, MAC Protocol, Src. Address, Src. Port, Dst. Address, Dst. Port, Protocol",
                        "bridge1, bridge1, 800 (ip), 192.0.2.64/27, 1024-65535, !10.10.0.0/16, 5060-5061, 17 (udp)"},
        {1, "General",  "Packet Mark, Ingress Priority",      "voice, !6"},
        {1, "Advanced", "VLAN ID, VLAN Priority, VLAN Encap", "10, !7, 800 (ip)"},
        {1, "Action",   "Action, New Priority",               "set priority, 6, Passthrough"},
        {3, "ARP",      "ARP Opcode, Hardware Type, Packet Type, Src. Address, Dst. Address, Src. MAC Address, Dst. MAC Mask, ARP Gratuitous",
                        "2 (reply), 1, 800, 192.0.2.1, 192.0.2.0/24, !02:00:00:00:00:04, FF:FF:FF:00:00:00, yes"},
        {4, "Advanced", "802.3 SAP, 802.3 Type, Packet Type, Rate, Burst, Time",
                        "aa, 809b, broadcast, 10, 60 (min), 3, 08:00:00, 18:00:00"},
        {5, "STP",      "Type, Flags, MAC Address, Root Cost, MAC Mask#2, Port, Root Priority, Sender Priority, Msg. Age, Max. Age, Hello Time, Forward Delay",
                        "0 (config), !128 (topology-change-ack), !02:00:00:00:10:01, 0-100, FF:FF:FF:00:00:00, 1-48, 0-4096, 0-32768, 0-5, 6-40, 1-10, 4-30"},
    };
    // clang-format on
    open("Bridge");
    turnTo("Filters");
    for (const Case& each : cases) {
        openRow(each.rule);
        turnTo(each.page);
        EXPECT_EQ(textsOf(each.names), each.texts) << each.rule;
        // Leads back to the list, where the next rule is opened.
        close();
    }
}

TEST_F(Office, QuickSetJoinsANetworkAndComesBackToItsOwn) {
    const Text signal = "Tx/Rx Signal Strength";
    open("Quick Set");
    select("192.0.2.102");
    press("Copy To ACL");
    EXPECT_EQ(column("In ACL"), "yes, yes, no");

    // Down leads from the access point to the station, and Up leads back at the end.
    changeMode(VK_DOWN);
    select("Provider");
    enter("WPA Password", "open sesame");
    wait(2000); // the signals move meanwhile
    press("Connect");
    EXPECT_EQ(textsOf("Status, AP MAC, SSID"), "connected to ess, 02:00:00:00:50:01, Provider");
    // An address is entered but not applied while the signal goes on changing. The field must
    // follow the router, and the edit must survive until Apply.
    const Text before = textOf(signal);
    enter("LAN IP Address", "192.168.5.1/24");
    wait(2000);
    EXPECT_NE(textOf(signal), before);
    press("Apply");
    EXPECT_EQ(textsOf("LAN IP Address, Gateway"), "192.168.5.1/24, DHCP Server, 198.51.100.1");
    press("Disconnect");

    changeMode(VK_UP);
    // Back in the first mode its own network, frequency and address are there again, untouched by
    // the stay at the provider.
    EXPECT_EQ(textsOf("SSID, Frequency, LAN IP Address"), "Demo Office, 2437, 192.0.2.1/24, DHCP Server");
}

} // namespace
