/*
 * Checks what the launcher offers after start-up and how windows left open by an earlier session
 * return. The expected menus are spelled out in full, so adding or renaming one means changing
 * these lists and the count. For a restored layout, leaveOpen() has to run before logIn(), because
 * it prepares the answer to the client's next read.
 */
#include "api/services.h"
#include "gen/service/cservice.h"
#include "gen/service/typeservice.h"
#include "tests/menus/menutest.h"
#include "wtk/persist/settings.h"

namespace {

class Registration : public MenuTest {
protected:
    // As the last session has left them. Others may have written that, too.
    void leaveOpen(const std::vector<string>& services) {
        // Makes one settings record for each service and collects their ids. The ids go packed
        // into "open" of record 0, and the whole tree is then saved into the message the router
        // will answer with.
        vector<unsigned> saved;
        for (const string& name : services) {
            unsigned id;
            IMessage* record = getSettings(noSettings, &id, 0x1000);
            record->set("type", "srvc");
            record->set("subtype", name);
            saved.push_back(id);
        }
        getSettings(0, nullptr, 0)->set("open", packArray32(saved));
        nv::message preferences;
        saveSettings(*preferences.rawArrayRef(1));
        router.answerNext(CMD_GET, preferences);
    }
};

TEST_F(Registration, TheLauncherOffersEveryMenuAtItsPlace) {
    declareMenus();
    EXPECT_EQ(getServiceManager()->getServices().size(), 70u);
    EXPECT_EQ(launcher(),
              "Quick Set, Interfaces, Bridge, Switch, Mesh, IP, System, Queues, Files, Log, Radius, "
              "Tools, New Terminal, Nestivo, Make Kernix.kxr, Manual, Exit");
    EXPECT_EQ(launcher("IP"),
              "ARP, Accounting, Addresses, DNS, Firewall, Neighbors, Packing, Pool, Routes, SMB, SNMP, "
              "Services, Socks, TFTP, Traffic Flow, UPnP, Web Proxy");
    EXPECT_EQ(launcher("System"),
              "Auto Upgrade, Certificates, Clock, Console, Drivers, Health, History, Identity, LEDs, "
              "Logging, Packages, Password, Ports, Reboot, Reset Configuration, Resources, SNTP Client, "
              "Scheduler, Scripts, Shutdown, Special Login, Stores, Users, Watchdog");
    EXPECT_EQ(launcher("Tools"),
              "Bandwidth Test, Email, Graphing, MAC Server, Packet Sniffer, Ping, Profile, Ratex Server, "
              "Telnet, Torch, Traceroute, Traffic Generator, Traffic Monitor");
}

TEST_F(Registration, WhatABoardLacksIsNotOffered) {
    becomeX86();
    const Texts entries = split(launcher());
    for (const char* entry : {"Switch", "Nestivo"}) EXPECT_FALSE(std::ranges::count(entries, entry)) << entry;
}

TEST_F(Registration, ALayoutRestoresWindowsOnly) {
    declareMenus();
    // "exit" opens no window but ends the client. Put first, it would stop the restoring at once
    // if the layout were allowed to run it.
    std::vector<string> all{"exit"};
    for (IService* service : getServiceManager()->getServices()) all.push_back(service->getName());
    leaveOpen(all);
    const auto come = [this] {
        logIn();
        const bool isFree = IsWindowEnabled(getMainWindow()->getHandle()); // no box waits for an answer
        std::cerr << frames().size() << " windows" << (isFree ? "" : " and a box");
        // This runs in a child process of EXPECT_EXIT. Code 9 tells a normal finish from the 0 of
        // a client that was ended.
        _exit(getMainWindow()->isShown() ? 9 : 1); // an entry that ends the client gives 0
    };
    // Accepts 60 to 69 windows. The end of the pattern also rules out the words about a box.
    EXPECT_EXIT(come(), testing::ExitedWithCode(9), "^6[0-9] windows$");
}

// He has typed for another program until the client came.
TEST_F(Registration, WhoTypesOnDoesNothingInTheWindowsThatComeBack) {
    declareMenus();
    leaveOpen({getService("System", "Reset Configuration")->getName()});
    logIn();
    ASSERT_EQ(title(), "Reset Configuration");
    // Ten keys at 100 ms each, among them spaces and a final Return, which could switch an option
    // or press the button if the new window took them.
    for (char key : Text("r reset r\r")) {
        testdesk::type({key});
        testdesk::advance(100);
    }
    EXPECT_EQ(box(), "");
    EXPECT_EQ(textOf("Keep User Configuration"), "no");
    // With the 100 ms after the last key this makes half a second of quiet, after which Return
    // counts again and brings up the question.
    testdesk::advance(400);
    testdesk::stroke(VK_RETURN);
    EXPECT_NE(box(), "");
    answer("No");
}

} // namespace
