// Logging, Scripts, Scheduler, SNTP Client, Watchdog and Radius: forms whose fields depend on each other.
#include "tests/menus/system/systemtest.h"

namespace {

using namespace sample;

using SystemSettings = SystemMenu;

TEST_F(SystemSettings, ALogActionHasTheFieldsOfItsType) {
    const Path path{3, 1};
    // These five fields depend on the type, and each type in the loop must show exactly one of
    // them: "disk" shows Lines Per File and hides the other four.
    const Text byType = "Lines, Lines Per File, Save, Remote Port, Email",
               syslog = "Syslog Facility, Syslog Severity";
    serveList(path, {});
    openSystem("Logging");
    turnTo("Actions");
    add();
    for (auto [type, field] :
         {std::pair{"memory", "Lines"}, std::pair{"disk", "Lines Per File"}, std::pair{"echo", "Save"},
          std::pair{"email", "Email"}, std::pair{"remote", "Remote Port"}}) {
        choose("Type", type);
        EXPECT_EQ(shownOf(byType), field);
    }
    // The loop ends with "remote", so the rest of the test works on a remote action. Its syslog
    // fields are locked until BSD Syslog is pressed.
    EXPECT_EQ(editableOf(syslog), "");
    press("BSD Syslog");
    EXPECT_EQ(editableOf(syslog), syslog);
    EXPECT_EQ(textOf("Syslog Severity"), "");
    EXPECT_EQ(refusalOf("OK"), "Wrong Remote Address");
    enter("Remote Address", "2001:db8::514");
    // Syslog severities run from 0 to 7, so 8 is the first number out of range. "emergency",
    // chosen next, is 0.
    enter("Syslog Severity", "8");
    EXPECT_EQ(refusalOf("OK"), "Wrong Syslog Severity");
    choose("Syslog Severity", "emergency");
    press("OK");
    const nv::message added = lastAsked(path, CMD_ADDOBJ);
    EXPECT_EQ(Address6{30}.of(added), Ip6("2001:db8::514"));
    // noID is what comes back if the field is missing, so a severity that wasn't sent can't pass
    // for the 0 of "emergency".
    EXPECT_EQ(added.getU32(14, noID), 0u);
}

TEST_F(SystemSettings, ADefaultLogActionKeepsItsName) {
    constexpr sample::Text name{1};
    serveList({3, 1}, {{name("built in"), isDefault}, name("mine")});
    openSystem("Logging");
    turnTo("Actions");
    openRow("built in");
    // A default action keeps its name but may still change its type; one's own action may change
    // both.
    EXPECT_EQ(editableOf("Name, Type"), "Type");
    close();
    openRow("mine");
    EXPECT_EQ(editableOf("Name, Type"), "Name, Type");
}

TEST_F(SystemSettings, ALogRuleSendsItsTopicsAndTheActionThatItShows) {
    serveList({3, 1}, {{id(4), sample::Text{1}("memory")}});
    serveList({3, 2}, {});
    serveList({3, 3}, {{id(6), listedName("dns")}, {id(9), listedName("debug")}});
    openSystem("Logging");
    add();
    choose("Topics", "dns");
    choose("Topics", "debug", 1);
    // Negating the second topic moves its id to another field: "dns" goes out as {6} in field 1
    // and "debug" as {9} in field 2.
    negate("Topics", 1);
    press("OK");
    const nv::message added = lastAsked({3, 2}, CMD_ADDOBJ);
    EXPECT_EQ(Numbers{1}.of(added), vector<unsigned>{6});
    EXPECT_EQ(Numbers{2}.of(added), vector<unsigned>{9});
    // The test never chose an action. The form shows the one that is served, "memory", and has to
    // send its id 4 as if it had been picked.
    EXPECT_EQ(Number{4}.of(added), 4u);
}

// The parameter is the entry of the System menu to open, so a new script and a new schedule must
// meet the same expectations.
class NewPolicy : public SystemMenu, public testing::WithParamInterface<const char*> {};

TEST_P(NewPolicy, IsTheUsersOwnAmongThoseForScripts) {
    constexpr sample::Text alias{2};
    constexpr Number type{3};
    // The bits are numbered by the ids below: 0x40 is bit 6 (read), 0x80 is bit 7 (write) and
    // 0x4000 is bit 14 (sensitive). Bit 5 (reboot) is clear, so that box is shown but not ticked.
    // "sensitive" isn't offered although the user has it; it alone is served with a type.
    router.policy = 0x40c0;
    serveList({13, 3}, {{id(5), alias("reboot")},
                        {id(6), alias("read")},
                        {id(7), alias("write")},
                        {id(14), alias("sensitive"), type(1)}});
    serveList({48, 3}, {});
    openSystem(GetParam());
    add();
    const auto isTicked = [&](const Text& policy) { return textOf(policy) == "yes"; };
    EXPECT_TRUE(isTicked("read") && isTicked("write") && find("reboot") && !isTicked("reboot"));
    EXPECT_FALSE(find("sensitive"));
}

INSTANTIATE_TEST_SUITE_P(Of, NewPolicy, testing::Values("Scripts", "Scheduler"));

TEST_F(SystemSettings, JobsAreOnlyRemoved) {
    constexpr Number kind{116}, parent{106};
    constexpr sample::Text owner{103};
    serveList({48, 102}, {{id(1), owner("shell"), kind(3)}, {id(2), owner("child"), kind(2), parent(1)}});
    openSystem("Scripts");
    turnTo("Jobs");
    EXPECT_EQ(flags("shell"), "login");
    // Joining the two texts checks at once that both are empty: a child has neither the login flag
    // nor a script's name.
    EXPECT_EQ(flags("child") + cell("child", "Script"), "");
    EXPECT_FALSE(find("Add"));
    select("child");
    press("Remove");
    EXPECT_EQ(column("Owner"), "shell");
}

TEST_F(SystemSettings, AScheduleAtStartupGetsATimeAndKeepsItsMissingDate) {
    constexpr Number date{303}, time{302};
    // noID in the time is shown as "startup", while noID in the date is shown as an empty cell.
    serveList({48, 3}, {{id(1), sample::Text{102}("at boot"), date(noID), time(noID)}});
    openSystem("Scheduler");
    EXPECT_EQ(cell("at boot", "Start Time"), "startup");
    EXPECT_EQ(cell("at boot", "Start Date"), "");
    openRow("at boot");
    enter("Start Time", "03:00:00");
    press("Apply");
    // The time is stored as seconds since midnight, 10800 for three o'clock. Giving the entry a
    // time must not fill in a date, so that stays noID.
    EXPECT_EQ(time.of(stored({48, 3}, 1)), 3u * 3600);
    EXPECT_EQ(date.of(stored({48, 3}, 1)), noID);
    choose("Start Time", "startup");
    press("OK");
    EXPECT_EQ(time.of(stored({48, 3}, 1)), noID);

    add();
    press("OK");
    // A date has no time of day, so it can lie up to a day away from now(). The 60 seconds are
    // slack for the run of the test.
    EXPECT_NEAR(date.of(lastAsked({48, 3}, CMD_ADDOBJ)), now(), 24 * 3600 + 60) << "a new one starts today";
}

TEST_F(SystemSettings, TimeServersAreForUnicastAndAgesFollowTheUptime) {
    const Text servers = "Primary NTP Server, Secondary NTP Server";
    constexpr Number uptime{1}, lastUpdate{106};
    constexpr Address primary{2}, updateFrom{104};
    serveItem({24, 2}, uptime(500));
    // The update is given in hundredths of a second of uptime: 44000 is second 440, and with an
    // uptime of 500 its age is 60 seconds. The check leaves the last digit open, as the uptime may
    // go on.
    serveItem({24, 9}, {primary("192.0.2.1"), lastUpdate(440 * 100), updateFrom("192.0.2.1")});
    openSystem("SNTP Client");
    EXPECT_TRUE(textOf("Last Update").starts_with("00:01:0")) << textOf("Last Update");
    EXPECT_EQ(textOf("Last Update From"), "192.0.2.1");
    EXPECT_EQ(textOf("Last Bad Packet") + textOf("Last Bad Packet From") + textOf("Active Server"), "");
    EXPECT_EQ(editableOf(servers), servers);
    choose("Mode", "broadcast");
    EXPECT_EQ(editableOf(servers), "");
    press("OK");
    EXPECT_FALSE(lastAsked({24, 9}, CMD_SET).findU32(updateFrom.number)) << "what it reports isn't sent back";
}

TEST_F(SystemSettings, AnAddonForTheTimeTakesTheClientsPlace) {
    // The add-on registers an empty function, so its name alone must be enough to take SNTP out of
    // the System menu.
    installAddon("ntp");
    EXPECT_EQ(launcher("System").find("SNTP"), Text::npos);
}

TEST_F(SystemSettings, TheWatchdogsMailIsForAutoSend) {
    const Text mail = "Send Email To, Send Email From, Send SMTP Server";
    // 30000 hundredths of a second are 300 seconds, shown as five minutes.
    serveItem({75, 1}, Number{4}(30000));
    openSystem("Watchdog");
    EXPECT_TRUE(textOf("Ping Start After Boot").starts_with("00:05:00"));
    EXPECT_EQ(editableOf(mail), "");
    press("Auto Send Kernix");
    EXPECT_EQ(editableOf(mail), mail);
}

TEST_F(SystemSettings, ANewRadiusServerNeedsOnlyItsAddress) {
    const Path path{5, 1};
    constexpr unsigned resetStatus = 1;
    serveList(path, {}, {resetStatus});
    open("Radius");
    add();
    EXPECT_EQ(refusalOf("OK"), "Wrong Address");
    enter("Address", "192.0.2.77");
    // Apply keeps the form open, which Reset Status needs below.
    press("Apply");
    const nv::message added = lastAsked(path, CMD_ADDOBJ);
    // Nobody typed these, so they are the form's defaults. 1812 and 1813 are the usual RADIUS
    // ports for authentication and accounting.
    EXPECT_EQ((std::vector{added.getU32(6), added.getU32(7), added.getU32(8)}),
              (std::vector{1812u, 1813u, 300u}));
    press("Reset Status");
    // The reset must name the server that was just added, so the form has to take over the id that
    // the router gave it. Looking up that id leads back to the typed address.
    EXPECT_EQ(Address{4}.of(stored(path, id.of(lastAsked(path, resetStatus)))), Ip("192.0.2.77"));
}

} // namespace
