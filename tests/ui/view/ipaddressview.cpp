/*
 * Checks address fields that also accept a host name, which has to be looked up before the form
 * can store an address. Look-ups are held back by the fixture, so a test can see the form while it
 * waits; answer() then lets them through and waits for the event that tells the form to go on. The
 * usual path is to type a name, press OK with pressOK(), call answer() and apply again, which
 * stores the address found.
 */
#include "base/numberpair.h"
#include "platform/sockets.h"
#include "tests/ui/view/viewtest.h"
#include "values/convertors/networks.h"

namespace viewtest {
namespace {

class HostNames : public ViewTest {
protected:
    HostNames() {
        addTestHost("gateway.lan", "10.1.1.1");
        addTestHost("mail.lan", "10.2.2.2");
        // Held from the start, so that no answer can slip in between typing and the checks on the
        // waiting form.
        holdLookUps(true);
    }
    ~HostNames() override { holdLookUps(false); }

    static IView* address(void* value, const char* name = "") {
        return ipAddressView(name, value, ipConvertor(false));
    }

    // Applies first and asks about waiting only if that failed, so a form that was stored at once
    // also gives false.
    bool pressOK() { return !apply().empty() && group->isValidating(done); } // whether the form waits
    // Waits for events to rise above zero, so it has to be zero beforehand: a count left from an
    // earlier round would end the wait at once. Look-ups are held again for the next round.
    void answer() {
        holdLookUps(false);
        EXPECT_TRUE(waitUntil([&] { return events > 0; }));
        holdLookUps(true);
    }
    // A look-up that begins later and has been answered shows that no answer is still on its way.
    void drain() {
        holdLookUps(false);
        unsigned other = 0;
        Form second;
        IView* const view = second.add(address(&other));
        replaceText(second.edit(), "mail.lan");
        // Called for its effect: it begins the look-up whose event ends the wait below.
        view->isValidating(second.countEvents());
        EXPECT_TRUE(waitUntil([&] { return second.events > 0; }));
    }

    const Reference<EventListener> done = countEvents();
    unsigned value = ip("10.0.0.1");
};

TEST_F(HostNames, AnAddressNeedsNoLookUpAndAWrongOneGetsNone) {
    add(address(&value, "Server"));
    replaceText(edit(), "10.0.0.2");
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(value, ip("10.0.0.2"));
    // An empty text, the zero address and a malformed number are refused at once, with no waiting.
    for (const char* wrong : {"", "0.0.0.0", "10.1.300"}) {
        replaceText(edit(), wrong);
        EXPECT_FALSE(pressOK()) << wrong;
        EXPECT_EQ(apply(), "Wrong Server|Error in Server - ip address expected!");
    }
}

TEST_F(HostNames, ARangeWithACutEndIsNoHostName) {
    NumberPair range = {value, value};
    add(ipAddressView("Addresses", &range, ipRangeConvertor()));
    replaceText(edit(), "10.11.0.1-5");
    EXPECT_FALSE(pressOK());
    EXPECT_EQ(apply(), "Wrong Addresses|Error in Addresses - ip address expected!");
    // Letters after the hyphen make this a possible host name, so the form waits, unlike with the
    // cut range above.
    replaceText(edit(), "10-gateway.lan");
    EXPECT_TRUE(pressOK());
}

TEST_F(HostNames, ATextThatWasNotTypedIsNoHostName) {
    // The list of names is empty, so the field shows "unknown"; that word comes from the view and
    // not from the user and must not be looked up.
    add(ipAddressView("Ping To", &value, enumConvertor(new Names, 0, false)));
    ASSERT_EQ(texts(), "unknown,");
    EXPECT_FALSE(pressOK());
}

TEST_F(HostNames, TheFormWaitsForTheAddressAndStoresIt) {
    add(address(&value));
    // The blanks around the name must not spoil the look-up.
    replaceText(edit(), " gateway.lan ");
    ASSERT_TRUE(pressOK());
    answer();
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(value, ip("10.1.1.1"));
}

TEST_F(HostNames, AnUnknownHostIsRefusedAndNotAskedForAgain) {
    add(address(&value));
    replaceText(edit(), "nowhere.lan");
    ASSERT_TRUE(pressOK());
    answer();
    EXPECT_EQ(color(), "red");
    // The negative answer is remembered for this text: a second OK fails at once instead of
    // waiting again, and the stored address stays as it was.
    EXPECT_FALSE(pressOK());
    EXPECT_NE(apply(), "");
    EXPECT_EQ(value, ip("10.0.0.1"));
}

TEST_F(HostNames, LeavingTheFieldBeginsTheLookUp) {
    unsigned other = value;
    IView* const view = add(address(&value, "Server"));
    add(address(&other));
    replaceText(edit(), "gateway.lan");
    EXPECT_EQ(color(), "blue");
    // While the user is in the field an unresolved name is only blue, as changed; on leaving it
    // turns red until the answer comes.
    stroke(VK_TAB);
    EXPECT_EQ(color(), "red");
    holdLookUps(false);
    ASSERT_TRUE(waitUntil([&] { return view->isValid(); }));
    EXPECT_EQ(color(), "blue");
    // The two strokes go back to the field and out of it again, which must not make the resolved
    // name red once more.
    stroke(VK_TAB);
    stroke(VK_TAB);
    EXPECT_EQ(color(), "blue");
}

TEST_F(HostNames, AFormIsNotSentWhenTheUserHasGoneOnTyping) {
    unsigned other = value;
    IView* const view = add(address(&value));
    add(address(&other));
    replaceText(edit(), "gateway.lan");
    ASSERT_TRUE(pressOK());
    // Typing on makes the first look-up stale. The new name is resolved after the field is left,
    // but no event follows, because OK was pressed for the old text.
    replaceText(edit(), "mail.lan");
    stroke(VK_TAB);
    holdLookUps(false);
    ASSERT_TRUE(waitUntil([&] { return view->isValid(); }));
    EXPECT_EQ(events, 0);
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(value, ip("10.2.2.2"));
}

TEST_F(HostNames, ArgumentsKeepTheirHostForTheNextStart) {
    group->setNew(true);
    add(address(&value));
    replaceText(edit(), "gateway.lan");
    ASSERT_TRUE(pressOK());
    answer();
    // Storing the address doesn't use up the answer, so a second start works without a new
    // look-up.
    for (int start = 0; start < 2; ++start) {
        EXPECT_EQ(apply(), "");
        EXPECT_EQ(value, ip("10.1.1.1"));
    }
}

TEST_F(HostNames, ViewsAroundThemWaitForAllAtTheFirstOK) {
    bool negated = false, used = true;
    unsigned behindNot = value, left = value, right = value, option = value;
    vector<unsigned> list = {value, value};
    add(notView(&negated, address(&behindNot)));
    add(tupleView("Pair", address(&left), address(&right), "-"));
    add(optionalView(&used, "Option", address(&option), ""));
    add(multiView("List", &list, arrayAccessor(), elements([](void* one) { return address(one); }), 0, 30));
    // The six editors are the one behind the checkbox, two of the pair, the one of the option and
    // two of the list. Each is tried alone first, to show that every surrounding view passes the
    // waiting on.
    for (unsigned typed = 0; typed < 6; ++typed) {
        SCOPED_TRACE(typed);
        replaceText(edit(typed), "gateway.lan");
        ASSERT_TRUE(pressOK());
        answer();
        // Resets the count, without which the next answer() would return at once.
        EXPECT_EQ(takeEvents(), 1);
        EXPECT_EQ(apply(), "");
    }
    // With all six names open, one OK must lead to one event after the last answer, and not to
    // six.
    for (unsigned typed = 0; typed < 6; ++typed) replaceText(edit(typed), "mail.lan");
    ASSERT_TRUE(pressOK());
    answer();
    EXPECT_EQ(apply(), "");
    for (unsigned stored : {behindNot, left, right, option, list[0], list[1]})
        EXPECT_EQ(stored, ip("10.2.2.2"));
    EXPECT_EQ(events, 1);
}

TEST_F(HostNames, NobodyHearsOfALookUpThatWasStoppedOrWhoseFormIsClosed) {
    vector<unsigned> list = {value};
    add(multiView("List", &list, arrayAccessor(), elements([](void* one) { return address(one); }), 0, 30));
    replaceText(edit(), "gateway.lan");
    ASSERT_TRUE(pressOK());
    // After cancelling, nothing waits until OK is pressed again, which the second pressOK() does.
    group->cancelValidation();
    EXPECT_FALSE(group->isValidating(done));
    ASSERT_TRUE(pressOK());
    // The form closes with a look-up still held; drain() lets it finish, so a late event would
    // have been counted.
    close();
    drain();
    EXPECT_EQ(events, 0);
    // The remaining reference is the fixture's own, so nothing still holds the listener of the
    // closed form.
    EXPECT_EQ(done->getCount(), 1);
}

TEST_F(HostNames, WhoWaitedMayCloseTheForm) {
    add(address(&value));
    replaceText(edit(), "gateway.lan");
    apply();
    group->isValidating(bindFunction([&](IEvent*) {
        // Applies while the form is still open and counts an event only if that succeeded;
        // answer() would otherwise run out of patience.
        events = apply().empty();
        close();
    }));
    answer();
    EXPECT_EQ(value, ip("10.1.1.1"));
}

} // namespace
} // namespace viewtest
