// Identity, Clock and Resources, and what the main window shows of them.
#include "api/login/login.h"
#include "app/dashboard/appletview.h"
#include "tests/menus/system/systemtest.h"

namespace {

using namespace sample;

const Path identityPath{24, 1}, clockPath{24, 0}, resourcesPath{24, 2};

class RouterItself : public SystemMenu {
protected:
    static Text mainTitle() { return getMainWindow()->getText().c_str(); }
    // Changes fields of an object that the router already serves and lets a second pass, so that
    // the client can take note.
    void change(const Path& path, const Fields& fields) {
        router.set(*router.objects.find(path, true), itemID, fields);
        wait(1000);
    }
};

TEST_F(RouterItself, TheTitleNamesTheRouterAsFarAsItIsKnown) {
    constexpr sample::Text identity{12}, version{13}, board{25}, architecture{26};
    serveItem(identityPath, identity("Demo"));
    serveItem(resourcesPath, {});
    logIn();
    EXPECT_EQ(mainTitle(), "admin@127.0.0.1 - Gradek");
    // Sets the version alone. The name served before stays, and from now on the title has both.
    change(identityPath, version("6.0"));
    EXPECT_EQ(mainTitle(), "admin@127.0.0.1 (Demo) - Gradek v6.0");
    wait(10000); // the uptime needs no more reports by now
    change(resourcesPath, architecture("mipsbe"));
    EXPECT_EQ(mainTitle(), "admin@127.0.0.1 (Demo) - Gradek v6.0 (mipsbe)");
    change(resourcesPath, board("Demo Office"));
    EXPECT_EQ(mainTitle(), "admin@127.0.0.1 (Demo) - Gradek v6.0 on Demo Office (mipsbe)");

    // The daughter board is added to the name of the board with a plus sign.
    daughter = "Switch Card";
    openSystem("Identity");
    enter("Identity", "Office");
    press("OK");
    EXPECT_EQ(mainTitle(), "admin@127.0.0.1 (Office) - Gradek v6.0 on Demo Office+Switch Card (mipsbe)");

    // Empties the record of requests, so that the next look at it covers just the three seconds
    // between.
    takeRequests();
    wait(3000);
    EXPECT_EQ(takeRequests(), "") << "a board never changes";

    change(identityPath, identity(string("Two\nlines\x1b") + string(100, 'x')));
    // Each control character becomes a space, and the title is cut: 17 characters up to the
    // bracket, 10 of the name's start and 52 x make 79.
    EXPECT_EQ(mainTitle(), "admin@127.0.0.1 (Two lines " + Text(52, 'x'));
}

TEST_F(RouterItself, TheUptimeGoesOnWithoutTheRouter) {
    EXPECT_EQ(getUptime(), 0u);
    logIn();
    for (int second = 0; second < 200; ++second) {
        testdesk::advance(1017); // no timer is ever punctual
        // Beyond the first 11 rounds the clock goes on without any exchange with the router. The
        // 200 steps last 203.4 seconds, so counting ticks as seconds would miss the tolerance of
        // 1.
        if (second > 10) continue;
        talk();
        takeRequests();
    }
    talk();
    // The earlier requests were taken away in the loop, so this proves that the later rounds asked
    // for nothing.
    EXPECT_TRUE(asked(resourcesPath, CMD_GET).empty());
    EXPECT_NEAR(getUptime(), router.getUptime(), 1);
}

TEST_F(RouterItself, TheRoutersOwnUptimeHoldsWhileResourcesIsOpen) {
    constexpr Number uptime{1};
    serveItem(resourcesPath, uptime(5000));
    openSystem("Resources");
    wait(7000);
    // The uptime falls from 5000 to 20. The client must follow it down rather than go on from its
    // own count.
    change(resourcesPath, uptime(20));
    EXPECT_NEAR(getUptime(), 20, 1);
}

TEST_F(RouterItself, MemoryBeyondFourGigabytesShowsInFormAndDashboard) {
    constexpr Number total{2}, free{3}, load{9};
    // Memory is counted in KiB: 8 << 20 is 8 GiB, which as a number of bytes would not fit into 32
    // bits.
    serveItem(resourcesPath, {total(8 << 20), free(6 << 20), load(7)});
    openSystem("Resources");
    EXPECT_EQ(textOf("Total Memory"), "8.0 GiB");
    EXPECT_EQ(textOf("Free Memory"), "6.0 GiB");

    const auto addApplet = [&](const Text& name) {
        // A right click near the top of the main window, a third of the way across, opens the menu
        // of the dashboard. The lambda returns the entries that the menu offered.
        const Point place = getMainWindow()->toScreen({getMainWindow()->getBounds().width() / 3, 12});
        return driveMenu([&] { clickAt(place, MK_RBUTTON); }, "Add " + name);
    };
    const auto applets = [] {
        Texts values;
        for (AppletView* view : shownBelow<AppletView>(getMainWindow()))
            values.push_back(view->getValue().c_str());
        return join(values);
    };
    EXPECT_EQ(addApplet("Memory"), "Add CPU, Add Memory, Add Uptime");
    addApplet("CPU");
    EXPECT_EQ(applets(), "6.0 GiB, 7%");
    // Without the window the applets have to get the load by themselves, as the change to 60
    // shows.
    close();
    wait(7000);
    change(resourcesPath, load(60));
    EXPECT_EQ(applets(), "6.0 GiB, 60%");
}

TEST_F(RouterItself, OnlyOtherBoardsThanX86CountBadBlocks) {
    openSystem("Resources");
    EXPECT_TRUE(hasField("Bad Blocks"));
    EXPECT_EQ(buttons(), "OK* PCI USB CPU IRQ");
}

TEST_F(RouterItself, X86SteersPacketsButNotToAnotherInterface) {
    becomeX86();
    // The entry has just an id, and the row is named after the interface with that number, ether1.
    // This tie is fixed, while the entry itself can be disabled.
    serveList({20, 58}, {id(1)});
    openSystem("Resources");
    EXPECT_FALSE(hasField("Bad Blocks"));
    EXPECT_EQ(buttons(), "OK* PCI USB CPU IRQ RPS Hardware");
    press("RPS");
    openRow("ether1");
    EXPECT_FALSE(isEditable("Interface"));
    press("Disable");
    EXPECT_TRUE(disabled.of(stored({20, 58}, 1)));
}

TEST_F(RouterItself, AnInterruptsProcessorIsAutoOrANumber) {
    constexpr Number number{13}, processor{18}, interface { 1 };
    constexpr NestedList users{15};
    constexpr sample::Text otherUser{2};
    // The users of an interrupt are interfaces by number or other users by name, and the cell
    // joins both kinds. A processor of noID reads auto.
    serveList({20, 57}, {{id(1), number(4), processor(noID), users({interface(1), otherUser("timer")})}});
    openSystem("Resources");
    press("IRQ");
    EXPECT_EQ(cell("4", "Users"), "ether1, timer");
    EXPECT_EQ(cell("4", "CPU"), "auto");
    openRow("4");
    enter("CPU", "3");
    press("OK");
    EXPECT_EQ(processor.of(stored({20, 57}, 1)), 3u);
    EXPECT_EQ(cell("4", "CPU"), "3");
}

TEST_F(RouterItself, TheClockOpensAgainWithThePresentTime) {
    constexpr Number time{30};
    serveItem(clockPath, {time(8 * 3600)});
    openSystem("Clock");
    close();
    // The window is closed during the change, so it must not show the 08:00:00 of its first
    // opening again.
    change(clockPath, time(9 * 3600));
    openSystem("Clock");
    EXPECT_EQ(textOf("Time"), "09:00:00");
}

TEST_F(RouterItself, TheClockRunsOnUntilTheUserTypes) {
    constexpr Number time{30}, date{31};
    serveItem(clockPath, {time(8 * 3600), date(0)});
    openSystem("Clock");
    change(clockPath, time(8 * 3600 + 1));
    EXPECT_EQ(textOf("Time"), "08:00:01");
    enter("Date", "Mar/01/2031");
    enter("Time", "12:30:00");
    // The router's clock ticks on, but the time that the user has typed must stay.
    change(clockPath, time(8 * 3600 + 2));
    EXPECT_EQ(textOf("Time"), "12:30:00");
    press("OK");
    // The time is sent as seconds since midnight, here 45000.
    EXPECT_EQ(time.of(stored(clockPath)), 12u * 3600 + 30 * 60);
    // The date is sent as the seconds from 1970 to the midnight that begins the day: March 1, 2031
    // is day 22339.
    EXPECT_EQ(date.of(stored(clockPath)), 22339u * 24 * 3600);
}

// The router's clock has gone on since it was shown, and runs by the new zone.
TEST_F(RouterItself, OnlyATimeThatTheUserHasEnteredIsSent) {
    constexpr Number time{30}, date{31};
    constexpr sample::Text zone{26};
    serveItem(clockPath, {time(8 * 3600), date(22339 * 24 * 3600), zone("UTC")});
    openSystem("Clock");
    // Enters one field, applies the form and returns what the request held: the words time and
    // date if these were sent, then the zone.
    const auto apply = [&](const char* field, const char* text) {
        enter(field, text);
        press("Apply");
        const nv::message sent = lastAsked(clockPath, CMD_SET);
        return Text(sent.findU32(time.number) ? "time " : "") + (sent.findU32(date.number) ? "date " : "") +
               zone.of(sent).c_str();
    };
    EXPECT_EQ(apply("Time Zone Name", "Asia/Tokyo"), "Asia/Tokyo");
    EXPECT_EQ(apply("Time", "12:30:00"), "time Asia/Tokyo");
    // One second past the time entered before. That time has been sent already, so applying the
    // date must not set the clock back to it.
    change(clockPath, time(12 * 3600 + 1801));
    EXPECT_EQ(apply("Date", "Mar/01/2032"), "date Asia/Tokyo");
    EXPECT_EQ(apply("Time Zone Name", "UTC"), "UTC");
}

} // namespace
