#include "api/routing/looper.h"
#include "tests/menus/menutest.h"
#include "tests/menus/seeds/farlink.h"

// What each entry of the launcher opens, and what the router is asked for it (MenuTest::takeRequests). Lists
// that are kept from the login on are not asked for again.

namespace {

struct Case {
    const char *group, *entry, *title, *requests;
};

// clang-format off
const Case cases[] = {
    // Interfaces
    {"", "Quick Set", "Quick Set", "120,1 get; 120,3 list 5; 120,2 list 5; 88,3 command 1"},
    {"", "Interfaces", "Interface List", "20,0 list 258"},
    {"", "Bridge",     "Bridge",         "20,0 list 258; 16,4 get; 16,2 list 7; 20,31 list 7; 20,30 list 5; 20,29 list 7; 20,28 list 5; 16,3 list 5"},
    {"", "Switch",     "Switch",         "20,51 list 5; 20,55 list 5; 20,52 list 5; 20,53 list 5; 20,54 list 5"},
    {"", "Mesh",       "Mesh",           "20,0 list 258; 16,6 list 7; 16,7 list 5"},

    // IP
    {"IP", "Addresses",    "Address List",          "20,1 list 5"},
    {"IP", "Pool",         "IP Pool",               "84,2 list 5; 84,1 list 5"},
    {"IP", "ARP",          "ARP List",              "20,8 list 5"},
    {"IP", "Socks",        "Socks Settings",        "42,3 get"},
    {"IP", "SMB",          "SMB Settings",          "122,1 get"},
    {"IP", "UPnP",         "UPnP Settings",         "28,0 get"},
    {"IP", "Traffic Flow", "Traffic Flow Settings", "97,1 get; 97,1 poll"},
    {"IP", "Accounting",   "Traffic Accounting",    "46 command 2"},
    {"IP", "Services",     "IP Service List",       "68,1 list 5; 19,1 list 5"},
    {"IP", "Packing",      "IP Packing",            "10,2 list 5"},
    {"IP", "Neighbors",    "Neighbor List",         "10,1 list 5; 10,0 list 5"},
    {"IP", "DNS",          "DNS Settings",          "14,2 get"},
    {"IP", "SNMP",         "SNMP Settings",         "34 get; 34,1 list 5"},
    {"IP", "TFTP",         "TFTP",                  "64,1 list 5"},
    {"IP", "Web Proxy",    "Web Proxy Settings",    "96,1 get; 79,2 list 5"},

    // Routes
    {"IP", "Routes", "Route List", "44,1 list 131072; 44,2 list 5; 44,10 list 5; 44,15 list 5"},

    // Firewall
    {"IP", "Firewall", "Firewall", "20,3 list 7; 20,2 list 5; 20,5 list 7; 20,4 list 5; 20,7 list 7; 20,6 list 5; "
                                   "20,33 list 5; 20,32 list 5; 20,17 get; 20,35 list 5; 20,34 list 5; 20,45 list 5"},

    // Queues
    {"", "Queues", "Queue List", "20,9 list 7; 20,12 command 3; 20,11 list 5; 20,12 list 7"},

    // Files, log and manual
    {"", "Files",  "File List", "72 list 5; 24,2 get"},
    {"", "Log",    "Log",       "3,5 list 5; 3,3 list 5"},
    {"", "Manual", "Manual",    ""},

    // System
    {"System", "Ports",               "Port List",           "6,1 get; 83,1 list 5"},
    {"System", "Special Login",       "Special Login List",  "48,4 list 5"},
    {"System", "Drivers",             "Driver List",         "6 list 5"},
    {"System", "Identity",            "Identity",            ""},
    {"System", "Clock",               "Clock",               "24,0 get; 24,7 list 5"},
    {"System", "SNTP Client",         "SNTP Client",         "24,9 get"},
    {"System", "Resources",           "Resources",           ""},
    {"System", "Packages",            "Package List",        "21 list 5"},
    {"System", "Auto Upgrade",        "Auto Upgrade",        "72,3 list 5; 72,2 list 5; 72,4 get"},
    {"System", "Logging",             "Logging",             "3,2 list 5; 3,1 list 5; 3,3 list 5"},
    {"System", "History",             "History",             "17 list 5"},
    {"System", "Console",             "Console",             "37,1 list 5"},
    {"System", "Scripts",             "Script List",         "48,101 list 5; 48,102 list 5; 48,8 list 5"},
    {"System", "Scheduler",           "Scheduler",           "48,3 list 5"},
    {"System", "Watchdog",            "Watchdog",            "75,1 get"},
    {"System", "Health",              "System Health",       "12,1 get"},
    {"System", "Reset Configuration", "Reset Configuration", "72 list 5"},
    {"System", "Users",               "User List",           "13,5 get; 13,4 list 5"},
    {"System", "Password",            "Password",            ""},
    {"System", "Certificates",        "Certificate List",    "19,1 list 5"},
    {"System", "Stores",              "Store List",          "79,1 list 5; 79,2 list 5; 79,3 list 5"},
    {"System", "LEDs",                "LEDs",                "118,2 list 5; 118,1 list 5"},
    {"",       "Radius",              "Radius",              "5,1 list 5; 5,3 get"},
    {"",       "Nestivo",             "Nestivos",            "109,1 list 5; 109,3 list 5"},
    {"",       "Make Kernix.kxr",     "Make Kernix.kxr",     ""},

    // Tools
    {"Tools", "Ping",              "Ping",                       ""},
    {"Tools", "Traceroute",        "Traceroute",                 ""},
    {"Tools", "Profile",           "Profile",                    "24,2 list 5"},
    {"Tools", "Bandwidth Test",    "Bandwidth Test",             ""},
    {"Tools", "Ratex Server",      "Ratex Server Settings",      "29,1 get"},
    {"Tools", "Traffic Monitor",   "Traffic Monitor List",       "20,49 list 5"},
    {"Tools", "Packet Sniffer",    "Packet Sniffer Settings",    "45,1 get"},
    {"Tools", "Traffic Generator", "Traffic Generator Settings", "119,1 get"},
    {"Tools", "Torch",             "Torch",                      ""},
    {"Tools", "Telnet",            "Telnet",                     "10,1 list 5"},
    {"Tools", "MAC Server",        "MAC Server",                 "15,1 list 5; 18 get; 2,1 list 5; 15,2 list 5"},
    {"Tools", "Graphing",          "Graphing",                   "25,3 list 5; 25,10 get; 25,2 list 5; 25,5 list 5; 25,4 list 5; 25,1 list 5; 25,6 list 5"},
    {"Tools", "Email",             "Email Settings",             "40 get"},
};
// clang-format on

void PrintTo(const Case& one, std::ostream* out) { *out << one.entry; }

class Opening : public MenuTest, public testing::WithParamInterface<Case> {};

TEST_P(Opening, ShowsTheTitleAndAsks) {
    open(GetParam().group, GetParam().entry);
    EXPECT_EQ(title(), GetParam().title);
    EXPECT_EQ(takeRequests(), GetParam().requests);
}

INSTANTIATE_TEST_SUITE_P(Menus, Opening, testing::ValuesIn(cases));

// Who types on knows the windows by heart. So the focus begins in the same field each time, also when a form
// is opened before the router has told its values.
class FirstFocus : public MenuTest, public testing::WithParamInterface<unsigned> {
protected:
    void SetUp() override {
        MenuTest::SetUp();
        if (IsSkipped()) return;
        getLooper()->setProxy(link);
        logIn();
        link->delay = [] { return GetParam(); };
        link->pass(0);
    }
    Text openAndFindFocus(const std::function<void()>& openIt) {
        openIt();
        link->pass(5000);
        vector<IWindow*> windows;
        if (front()) front()->getVisibleChildren(windows);
        const auto* focus = std::ranges::find(windows, IWindow::getFocusWindow());
        Text label;
        for (const auto* window = windows.begin(); window != focus; ++window)
            if (const string text = (*window)->getText(); !text.empty() && text.end()[-1] == ':')
                label = text;
        return title() + ", " + label + " " + std::to_string(focus - windows.begin());
    }
    void expectSameTwice(const std::function<void()>& openIt) {
        const Text before = title(), first = openAndFindFocus(openIt);
        if (title() == before) return; // it has no window
        close();
        EXPECT_EQ(openAndFindFocus(openIt), first);
    }

    const Reference<FarLink> link = new FarLink(router);
};

TEST_P(FirstFocus, IsTheSameEachTime) {
    for (const Case& one : cases) {
        expectSameTwice([&] { open(one.group, one.entry); });
        if (table() && rowCount()) expectSameTwice([&] { openRow(0); });
        closeAll();
    }
}

INSTANTIATE_TEST_SUITE_P(Milliseconds, FirstFocus, testing::Values(0, 150));

} // namespace
