// A user runs the demo router from the system's menus, and sees what comes of it.
#include "api/login/login.h"
#include "menus/system/logview.h"
#include "tests/menus/system/systemtest.h"

namespace {

class RunningTheRouter : public SystemMenu {
protected:
    // A process has one session, so the next user logs in over the same link.
    bool letsIn(const string& user, const string& password) {
        // The answer comes in a callback while talk() runs, and the flag is shared so that it
        // outlives this call if the callback comes later. It starts out false, so a login that
        // gets no answer counts as refused.
        const auto isGood = std::make_shared<bool>();
        getLogin()->login(user, password, bindFunction([isGood](IEvent* event) {
                              *isGood = dynamic_cast<LoginEvent*>(event)->isGood();
                          }));
        talk();
        return *isGood;
    }
    Text newestLogLine() {
        // The tests open the Log window before they make their change, because this brings it to
        // the front and doesn't open it. The newest line is the last row, so the list must hold at
        // least one.
        raise("Log");
        wait(100);
        auto& lines = shownBelow<LogView>(front()).at(0)->getLines();
        return lines.rowAt(lines.size() - 1).entry->message.c_str();
    }
};

TEST_F(RunningTheRouter, ANewUserCanLogIn) {
    openSystem("Users");
    add();
    enter("Name", "eve");
    choose("Group", "read");
    enter("Password", "apple");
    // The two spellings differ, so OK is refused and the form stays open. refusalOf() has already
    // answered the box, which lets the next line correct the field at once.
    enter("Confirm Password", "appel");
    EXPECT_NE(refusalOf("OK"), "");
    enter("Confirm Password", "apple");
    press("OK");
    select("eve");
    // The right password is refused while the user is disabled, and works again after Enable. In
    // between, an empty password must fail, so the later success isn't due to a missing check.
    press("Disable");
    EXPECT_FALSE(letsIn("eve", "apple"));
    press("Enable");

    EXPECT_FALSE(letsIn("eve", ""));
    EXPECT_TRUE(letsIn("eve", "apple"));
    turnTo("Active Users");
    EXPECT_EQ(cell("eve", "Group") + " " + cell("eve", "Via"), "read gradek");
}

TEST_F(RunningTheRouter, AGuestReadsAndChangesOnlyHisPassword) {
    logIn("guest");
    openSystem("Users");
    // The button is still there for a guest, but disabled.
    EXPECT_FALSE(find("Add")->isEnabled());
    openRow("admin");
    EXPECT_FALSE(isEditable("Name"));

    openSystem("Password");
    enter("New Password", "pear");
    enter("Confirm Password", "pear");
    press("Change");
    // A fresh login shows that the router took the new password, which the form alone couldn't
    // prove.
    EXPECT_TRUE(letsIn("guest", "pear"));
}

TEST_F(RunningTheRouter, APasswordGoesToItsUserWhileOthersChange) {
    openSystem("Users");
    chooseFromRowMenu("guest", "Password...");
    enter("New Password", "pear");
    // Object 1 of the user list changes on the router's side between the two password fields. The
    // half-filled form must keep its text and its user: afterwards admin still has the empty
    // password and guest has "pear".
    router.set(*router.objects.find({13, 1}, false), 1, sample::comment("changed meanwhile"));
    talk();
    enter("Confirm Password", "pear");
    press("OK");
    EXPECT_TRUE(letsIn("admin", ""));
    EXPECT_TRUE(letsIn("guest", "pear"));
}

TEST_F(RunningTheRouter, TheClockStaysAsItWasSet) {
    openSystem("Clock");
    enter("Time", "07:30:00");
    enter("Date", "Mar/04/2031");
    choose("Time Zone Name", "Asia/Kolkata");
    press("OK");
    // The form is opened again so that the values come back from the router and not from what was
    // typed.
    openSystem("Clock");
    wait(2000);
    // The clock goes on during the wait, so the seconds are cut off: the first 5 characters of
    // "07:30:02" are "07:30".
    EXPECT_EQ(textOf("Date") + " " + textOf("Time").substr(0, 5), "Mar/04/2031 07:30");
    // Nobody entered this offset; it follows from the time zone's name.
    EXPECT_EQ(textOf("GMT Offset"), "+05:30");

    openSystem("Scripts");
    select("watch");
    press("Run Script");
    wait(2000);
    EXPECT_EQ(cell("watch", "Run Count"), "2");
    // The start is stamped with the clock that was set above. 17 characters reach up to the
    // minutes, 11 for the date, one space and 5 for the time.
    EXPECT_EQ(cell("watch", "Last Time Started").substr(0, 17), "Mar/04/2031 07:30");
}

TEST_F(RunningTheRouter, LogAndHistoryFollowAChange) {
    open("Log");
    openSystem("Identity");
    enter("Identity", "Front Desk");
    press("OK");
    EXPECT_EQ(newestLogLine(), "identity changed by admin");
    openSystem("History");
    EXPECT_EQ(cell("identity changed", "Policy") + " " + flags("identity changed"), "write undoable");
}

TEST_F(RunningTheRouter, TheSupportFileTakesAWhile) {
    open("Files");
    open("Make Kernix.kxr");
    press("Make it!");
    // After one second the work is still under way, and after the next its window is gone and the
    // file is listed.
    wait(1000);
    EXPECT_EQ(status(), "Creating kernix file. Might take a while...");
    wait(1000);
    EXPECT_EQ(windows(), "File List");
    EXPECT_EQ(cell("kernix.kxr", "Type"), "support info");
}

TEST_F(RunningTheRouter, ARebootEndsTheSession) {
    openSystem("Reboot");
    answer("Yes");
    // Nothing happens to the session at once. The box about the lost connection comes only after
    // the router's time to go down has passed.
    EXPECT_EQ(box(), "");
    testdesk::advance(DemoRouter::timeToGoDown);
    EXPECT_TRUE(testdesk::waitUntil([&] { return !box().empty(); }));
    EXPECT_EQ(box(), "Error|Router has been disconnected!");
    answerLastBox();
    findMessageBox()->destroy();
}

TEST_F(RunningTheRouter, ACertificateIsImportedAndItsKeyDecrypted) {
    openSystem("Certificates");
    press("Import");
    choose("Only File", "office.crt");
    press("Import");
    EXPECT_EQ(flags("cert4"), "private key, rsa");
    // The first press opens the form for the passphrase and the second, on a button of the same
    // name, sends it. None is typed here.
    press("Decrypt");
    press("Decrypt");
    EXPECT_EQ(flags("cert4"), "decrypted private key, rsa");
}

TEST_F(RunningTheRouter, AnImageBecomesAMachineThatBoots) {
    open("Nestivo");
    press("Import Image");
    choose("File Name", "office.crt");
    press("Start");
    wait(2000);
    // 40 % after two seconds is 20 % a second, so the import needs about five in all and the next
    // wait leaves room to spare.
    EXPECT_EQ(textOf("Imported"), "40 %");
    wait(8000);
    raise("Nestivos");
    chooseFromRowMenu("office.crt", "Start");
    wait(5000);
    EXPECT_EQ(cell("office.crt", "Status"), "running");
    chooseFromRowMenu("guests", "Console");
    EXPECT_EQ(title(), "Nestivo guests");
}

TEST_F(RunningTheRouter, RadiusCountersGrowUntilTheyAreReset) {
    open("Radius");
    openRow("192.0.2.10");
    turnTo("Status");
    // The count must differ from zero before the reset, or the zero after it would prove nothing.
    EXPECT_NE(textOf("Requests"), "0");
    press("Reset Status");
    wait(1000);
    EXPECT_EQ(textOf("Requests"), "0");
    wait(2000);
    EXPECT_EQ(textOf("Requests"), "1");
}

TEST_F(RunningTheRouter, AnX86LoadsADriver) {
    becomeX86();
    openSystem("Drivers");
    add();
    EXPECT_EQ(choices("Driver-Type"), "isdn-card, network-card");
    choose("Driver-Type", "network-card");
    enter("IRQ", "5");
    press("OK");
    EXPECT_EQ(cell("network-card", "IRQ"), "5");
    add();
    // Adding a driver uses up no type: a second form offers both again and starts with one of them
    // chosen.
    EXPECT_EQ(choices("Driver-Type"), "isdn-card, network-card");
    EXPECT_NE(textOf("Driver-Type"), "");
}

} // namespace
