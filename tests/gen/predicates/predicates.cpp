/*
 * Tests conditions on a value, on the login and on objects. A predicate gets a pointer to what it
 * judges, a number, a boolean, a text or an object, so the caller has to pass the type it expects;
 * those on the login ignore it and take null.
 */
#include "api/login/login.h"
#include "app/entry.h"
#include "tests/gen/gentest.h"

namespace {

TEST(Predicates, JudgeNumbers) {
    // A mask alone needs all its bits, so 0x10 fails against 0x30. With a second argument of 0 the
    // masked bits must all be clear, and the negation passes if one is set. A null ends the list
    // of alternatives, so the 2 behind it is never tried.
    const struct {
        Predicate* predicate;
        std::vector<unsigned> passing, failing;
    } cases[] = {
        {createEqualPredicate(0xffffffff), {0xffffffff}, {0, 0xffff}},
        {createNotEqualPredicate(23), {0, 24}, {23}},
        {createOneOfPredicate(6, 17), {6, 17}, {0, 7}},
        {createOneOfPredicate(1, 2, 3, 5), {1, 2, 3, 5}, {0, 4}},
        {createMaskPredicate(0x30), {0x30, 0xff}, {0x10, 0xcf}},
        {createNotPredicate(createMaskPredicate(0x600, 0)), {0x200, 0x400, 0x600}, {0x100}},
        {createAnyPredicate({createEqualPredicate(1), createEqualPredicate(2)}), {1, 2}, {3}},
        {createAnyPredicate({createEqualPredicate(1), nullptr, createEqualPredicate(2)}), {1}, {2}},
    };
    for (auto& [predicate, passing, failing] : cases) {
        for (unsigned value : passing) EXPECT_TRUE(predicate->test(&value)) << value;
        for (unsigned value : failing) EXPECT_FALSE(predicate->test(&value)) << value;
    }
}

TEST(Predicates, JudgeBooleansAndTexts) {
    const bool yes = true, no = false;
    EXPECT_TRUE(createTruePredicate()->test(&yes) && createFalsePredicate()->test(&no));
    EXPECT_FALSE(createTruePredicate()->test(&no) || createFalsePredicate()->test(&yes));

    // The length counts, not the first zero byte: the five bytes of longer differ from "main". An
    // empty text equals "".
    const string absent, main = "main", longer("main\0", 5);
    EXPECT_TRUE(createStringPredicate("")->test(&absent) && createStringPredicate("main")->test(&main));
    EXPECT_FALSE(createStringPredicate("")->test(&main) || createStringPredicate("main")->test(&longer));
}

TEST(Predicates, ReadTheLoginWhenTheyAreAsked) {
    Predicate* const all[] = {createBoardPredicate("some family"), createBoardPredicate("some board"),
                              createArchPredicate("some arch"),    createDaughterPredicate("some card"),
                              createCapsPredicate(32 + 4),         createAddonPredicate("some add-on")};
    auto answers = [&] {
        std::string text;
        for (Predicate* each : all) text += each->test(nullptr) ? 'y' : '-';
        return text;
    };
    EXPECT_EQ(answers(), "------");
    // 32 + 4 asks for bit 4 of qsCaps, which is 0x10: 0xf lacks it, and the value set below has
    // it.
    boardFamily = "some family", daughter = "some card", qsCaps = 0xf;
    EXPECT_EQ(answers(), "y--y--");
    boardName = "some board", boardArch = "some arch", qsCaps = 0x10;
    registerCtor([] {}, "some add-on");
    EXPECT_EQ(answers(), "yyyyyy");
    // These are globals, so they are emptied again for the tests that follow.
    boardFamily = boardName = boardArch = daughter = "";
    qsCaps = 0;
}

using ObjectPredicates = GenTest;

TEST_F(ObjectPredicates, FollowAnIdToTheSlotOfAnotherObject) {
    constexpr sample::Number flags{1};
    router.add({.path = path, .name = "driver"}, {{flags(1)}, {flags(2)}});
    // The tested number is an id, looked up in the map at {200, 1}; the mask then judges that
    // object's Flags. Ids 1 and 2 have the flags 1 and 2, so only 2 passes. A missing map or
    // object counts as false.
    Predicate* hasInterrupt = pobject(::path(200, 1), pslot("Flags", createMaskPredicate(2)));
    auto holdsFor = [&](unsigned id) { return hasInterrupt->test(&id); };
    EXPECT_FALSE(holdsFor(2)) << "there is no map yet";

    CMap& drivers = serve(cmap().path(200, 1) | with({sstring().id(1_string), snumber("Flags").id(1_u32)}));
    fetch(drivers);
    EXPECT_FALSE(holdsFor(1));
    EXPECT_TRUE(holdsFor(2));
    EXPECT_FALSE(holdsFor(3));
    // A slot name that the type lacks is refused with an error, not answered with false.
    EXPECT_REFUSED(pslot("Flag", createTruePredicate())->test(drivers.findObject(1)),
                   "SlotRef Flag: slot not found");
}

} // namespace
