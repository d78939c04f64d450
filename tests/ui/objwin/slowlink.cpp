// A form whose user doesn't wait for the router's answers.
#include "api/object/saveattribute.h"
#include "api/owners/iobjectholder.h"
#include "tests/ui/objwin/formtest.h"

namespace formtest {
namespace {

class SlowLink : public RuleTest {
protected:
    static constexpr int roundTrip = 2000;

    // The verdict falls when the request reaches the router and only the answer is late, so accept
    // may be set anew while an earlier answer is still on its way. This is why save() below ends
    // with talk().
    void answerNextSave(bool accepts, int after) {
        section.accept = {};
        if (!accepts) section.accept = [](auto&&...) { return Answer{ERROR_FAILED}; };
        router.delayNext(CMD_SETOBJ, after);
    }
};

TEST_F(SlowLink, ARefusalTakesNothingFromALaterSaveOfAnotherWindow) {
    for (const bool isFormFirst : {false, true})
        for (const bool acceptsSecond : {false, true}) {
            // Both saves are out before either is answered: the refusal of the first comes after
            // 2000, the answer to the second after 4000. The second is made on top of the first
            // and carries both changes, so accepting it gives 576 and disabled all the same.
            // Refusing it too brings back 1400 and enabled.
            SCOPED_TRACE(testing::Message() << isFormFirst << acceptsSecond);
            change(1, {at::mtu(1400), sample::disabled(false)});
            open(1);
            enter("MTU", "576");
            const auto save = [&](bool inForm) {
                inForm ? press("Apply") : saveAttribute(rule(1), enabledAttribute, false); // as a table does
                talk();
            };
            answerNextSave(false, roundTrip);
            save(isFormFirst);
            answerNextSave(acceptsSecond, 2 * roundTrip);
            save(!isFormFirst);
            // One fetch is lost per refusal, 1 or 2, so the values checked below can't come from a
            // fresh look at the router.
            for (int fetches = 0; fetches < 2 - acceptsSecond; ++fetches) router.dropNext(CMD_GETALL);
            wait(roundTrip);
            answer("OK");
            EXPECT_EQ(rule(1)->mtu, 576u);
            EXPECT_FALSE(rule(1)->enabled);
            wait(roundTrip);
            if (!acceptsSecond) answer("OK");
            EXPECT_EQ(rule(1)->mtu, acceptsSecond ? 576u : 1400u);
            EXPECT_EQ(rule(1)->enabled, !acceptsSecond);
            EXPECT_EQ(textOf("MTU"), "576");
            press("Cancel");
        }
}

TEST_F(SlowLink, TheAnswerToOkLeavesAQuestionOpen) {
    open(1);
    enter("MTU", "576");
    router.delayNext(CMD_SETOBJ, roundTrip);
    press("OK");
    // This brings up a question while the form still waits for its answer. If that answer took the
    // question away, "No" would find nothing to press.
    press("Disable");
    wait(roundTrip);
    answer("No");
    EXPECT_FALSE(rule(1)->enabled);
    EXPECT_EQ(rule(1)->mtu, 576u);
}

TEST_F(SlowLink, ACommentFollowsTheAddThatIsUnderWay) {
    openNew();
    enter("Name", "third");
    router.delayNext(CMD_ADDOBJ, 10 * roundTrip);
    press("Apply");
    // The comment can be saved only under the number that the answer to the add brings. A size of
    // 3 shows that it didn't become a rule of its own.
    press("Comment");
    testdesk::type("late");
    press("OK");
    wait(10 * roundTrip);
    EXPECT_EQ(sample::comment.of(section.get(3).fields), "late");
    EXPECT_EQ(section.size(), 3u);
}

TEST_F(SlowLink, ACommentOutlastsTheRefusalOfTheAddThatWasUnderWay) {
    openNew();
    enter("Name", "third");
    section.accept = [](auto&&...) { return Answer{ERROR_FAILED}; };
    router.delayNext(CMD_ADDOBJ, 10 * roundTrip);
    press("Apply");
    // Only the first add is refused. The last OK sends a second one, which must carry the comment
    // typed in between.
    section.accept = {};
    press("Comment");
    testdesk::type("late");
    press("OK");
    wait(10 * roundTrip);
    answer("OK");
    press("OK");
    EXPECT_EQ(sample::comment.of(asked(CMD_ADDOBJ).back()), "late");
}

// So that a refusal takes back one change only, and Undo too.
TEST_F(SlowLink, EachSaveThatWaitsForAnAddCarriesItsOwnChange) {
    openNew();
    enter("Name", "third");
    router.delayNext(CMD_ADDOBJ, 10 * roundTrip);
    press("Apply");
    enter("MTU", "576");
    press("Apply");
    press("Comment");
    testdesk::type("late");
    press("OK");
    wait(10 * roundTrip);
    // Two saves follow the add in the order they were made: the first has the MTU and no comment
    // yet, the second brings the comment.
    const auto saves = router.getAsked(section.path, CMD_SETOBJ);
    ASSERT_EQ(saves.size(), 2u);
    EXPECT_EQ(at::mtu.of(saves[0]), 576u);
    EXPECT_EQ(sample::comment.of(saves[0]), "");
    EXPECT_EQ(sample::comment.of(section.get(3).fields), "late");
    EXPECT_EQ(at::mtu.of(section.get(3).fields), 576u);
    EXPECT_FALSE(isBeingSaved(rule(3)));
}

// A second save would take back what the router has set by itself because of the first.
TEST_F(SlowLink, AnImpatientUserAsksForOneSaveOnly) {
    for (const bool isNew : {false, true}) {
        SCOPED_TRACE(isNew);
        isNew ? openNew() : open(1);
        enter("Name", "third");
        router.delayNext(isNew ? CMD_ADDOBJ : CMD_SETOBJ, roundTrip);
        for (const char* button : {"Apply", "OK", "OK"}) press(button);
        wait(2 * roundTrip);
        EXPECT_EQ(router.getAsked(section.path, CMD_ADDOBJ).size(), unsigned(isNew));
        // The router's record runs on through both rounds, so in the second this is still the save
        // of the first.
        EXPECT_EQ(router.getAsked(section.path, CMD_SETOBJ).size(), 1u);
        EXPECT_FALSE(isOpen());
    }
}

TEST_F(SlowLink, ACopyOfWhatWasRemovedIsAddedThoughASaveIsUnanswered) {
    open(1);
    enter("Name", "third");
    router.delayNext(CMD_SETOBJ, roundTrip);
    press("Apply");
    // The save must be out before the rule goes, so that its answer arrives after the removal and
    // has to be ignored without a message.
    talk();
    remove(1);
    answer("Yes");
    press("OK");
    wait(2 * roundTrip);
    EXPECT_EQ(asked(CMD_ADDOBJ).size(), 1u);
    EXPECT_EQ(box(), "");
    EXPECT_FALSE(isOpen());
}

TEST_F(SlowLink, AnItemsButtonsWaitForItsFirstFetch) {
    for (const bool comments : {false, true}) {
        SCOPED_TRACE(comments);
        path = {200, 2u + comments};
        Section& item = router.add({.path = path, .name = "settings", .kind = Section::item},
                                   {{at::name("main"), at::mtu(1400)}});
        const Reference<IObjectHolder> holder = createObjectHolder(new Rule, endedPath());
        router.delayNext(CMD_GET, 10 * roundTrip);
        holder->subscribe();
        openWindow(holder->getObject(), nullptr);
        talk();
        press(comments ? "Comment" : "Disable");
        if (comments) testdesk::type("early");
        press("OK");
        wait(10 * roundTrip);
        const nv::message held = item.get(itemID).fields;
        // A save built from the still empty rule would have wiped out the MTU; 1400 shows that the
        // button's change waited for the fetch.
        EXPECT_EQ(at::mtu.of(held), 1400u);
        EXPECT_EQ(sample::comment.of(held), comments ? "early" : "");
        EXPECT_EQ(sample::disabled.of(held), !comments);
        closeAll();
        holder->close();
    }
}

} // namespace
} // namespace formtest
