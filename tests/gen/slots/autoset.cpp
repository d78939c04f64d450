/*
 * Checks slots that save a change by themselves, without the form's Apply. Each form test serves
 * an item from the router, edits it through the controls on the desk, and then counts the CMD_SET
 * requests and looks at what was stored. The cases follow an edit from the first key to the
 * router's answer: when a text counts as finished, what a question holds back, and what happens on
 * a refusal or when the form is gone.
 */
#include "tests/gen/slots/shapetest.h"
#include "wtk/edit/icombobox.h"
#include "wtk/edit/itextedit.h"
#include "wtk/winmgr/messagebox.h"

namespace shapetest {
namespace {

using Autoset = ShapeTest;

// CPE is 0 and AP is 1. The label stays null where the autoset around the enum carries the name.
SEnum& modes(const char* label = nullptr) { return senum(label).id(3_u32) | values({"CPE", "AP"}) | byValue; }

TEST_F(Autoset, SendsOnlyItsFieldAndOnlyWhatTheUserChanges) {
    openForm(serveItem({sstring("Name").id(1_string), sautoset() | wrapping(modes("Mode"))},
                       {name("a"), kind(1)}));
    // Moves the router's value from AP to CPE while the form is open, so that choosing AP below is
    // a real change.
    change(itemID, {kind(0)});
    enter("Name", "typed");
    // Neither the router's own change nor typing into an ordinary slot sends anything.
    EXPECT_EQ(asked(CMD_SET).size(), 0u);
    choose("Mode", 1);
    ASSERT_EQ(asked(CMD_SET).size(), 1u);
    // The stored name is still "a": the typed one stays in the form until it is applied.
    EXPECT_TRUE(stored().includes(Fields{name("a"), kind(1)}));
    EXPECT_EQ(textOf("Name"), "typed");
}

TEST_F(Autoset, SendsAllThatItsSlotHolds) {
    openForm(serveItem(
        {
            sautoset() | wrapping(sopt("Flagged").id(5_bool).slot(sstring().id(1_string))),
            sautoset() | wrapping(sopt("Present").slot(sstring().id(2_string))),
            sautoset() | wrapping(sunion("Either") | keepsChoice |
                                  with({senum().id(7_u32) | values({"one", "two"}), sstring().id(8_string)})),
            sautoset() | wrapping(sbool("First").id(10_u32, 1)),
            sbool("Second").id(10_u32, 2),
        },
        {active, name("a"), text("b"), Number{7}(0), Number{10}(2)}));
    // The flagged text has to go out together with its flag, while the other optional text is sent
    // by itself.
    const std::pair<const char*, Fields> edits[] = {{"ab", {active, name("ab")}}, {"bc", {text("bc")}}};
    for (unsigned i = 0; i < 2; ++i) {
        ITextEdit* const editor = shownOf<ITextEdit>().at(i);
        editor->requestFocus();
        typeOver(edits[i].first);
        talk();
        EXPECT_EQ(editor->getText(), edits[i].first);
        // Each earlier round has sent one request, so i is the count before this edit is complete.
        EXPECT_EQ(asked(CMD_SET).size(), i) << "the text is not complete";
        // The box takes the focus from the editor for a while, which must not count as leaving it.
        // Only the Tab key below does.
        showMessageBox("News", "", nullptr);
        answer("OK");
        EXPECT_EQ(asked(CMD_SET).size(), i) << "the user goes on typing";
        testdesk::stroke(VK_TAB);
        talk();
        EXPECT_EQ(asked(CMD_SET).size(), i + 1);
        EXPECT_TRUE(stored().includes(edits[i].second)) << edits[i].first;
    }
    press("First");
    // Second holds bit 2 of the shared number, and First adds bit 1, which makes 3. Pressing First
    // again leaves 2.
    EXPECT_EQ(Number{10}.of(stored()), 3u) << "a box that shares its number with others leaves theirs alone";
    press("First");
    EXPECT_EQ(Number{10}.of(stored()), 2u);
    enter("Either", "host");
    press("Apply");
    EXPECT_TRUE(stored().includes(Fields{Text{8}("host")}));
    // The number inside has no id, so there is no field to send. Realizing the type stops the
    // process, which is why this is a death test.
    EXPECT_REFUSED(typeOf({sautoset("Auto") | wrapping(snumber("Lost"))}),
                   "sautoset <Auto> needs a path, and a slot with an id");
}

TEST_F(Autoset, ATextThatIsCancelledIsNotSent) {
    openForm(serveItem({sautoset() | wrapping(sstring("Name").id(1_string))}, {name("a")}));
    enter("Name", "typed");
    // Escape gives the text up before the editor is left, so there is nothing to save.
    testdesk::stroke(VK_ESCAPE);
    talk();
    EXPECT_TRUE(asked(CMD_SET).empty());
}

TEST_F(Autoset, AsksFirstAndConditionsFollowItsName) {
    // The condition names the autoset, as the enum inside has no label. Channel is shown only
    // while Mode is AP.
    CItem& item = serveItem({sautoset("Mode") | question("Sure?") | wrapping(modes()),
                             scond("ap").on("Mode", createEqualPredicate(1)) | hideViews,
                             snumber("Channel").id(4_u32) | when("ap")},
                            {kind(0)});
    IObject* settings = openForm(item);
    choose("Mode", 1);
    EXPECT_EQ(box(), "Mode|Sure?");
    // An update from the router comes in while the question is open, and must neither answer it
    // nor send the choice.
    change(itemID, {count(6)});
    answer("No");
    EXPECT_EQ(textOf("Mode") + ": " + labels(), "CPE: Mode");
    EXPECT_EQ(asked(CMD_SET).size(), 0u);
    // A declined choice must leave the object alone too, since the condition is tested on the
    // object and not on the editor.
    EXPECT_FALSE(item.condition("ap")->holds(settings));
    choose("Mode", 1);
    answer("Yes");
    EXPECT_EQ(textOf("Mode") + ": " + labels(), "AP: Mode Channel");
    EXPECT_EQ(kind.of(stored()), 1u);
    EXPECT_TRUE(item.condition("ap")->holds(settings));
}

TEST_F(Autoset, AsksOnceWhateverHappensToItsEditorMeanwhile) {
    SEnum& three = modes() | values({"CPE", "AP", "Mesh"});
    openForm(serveItem({sautoset("Mode") | question("Sure?") | wrapping(three)}, {}));
    choose("Mode", 1);
    IWindow* asking = findMessageBox();
    // Changes the editor while its question is still open. The same box has to remain, and a
    // single Yes leads to a single request.
    shownOf<IComboBox>().at(0)->setValue(2);
    ASSERT_EQ(findMessageBox(), asking);
    answer("Yes");
    EXPECT_EQ(asked(CMD_SET).size(), 1u);
}

TEST_F(Autoset, ARefusedChangeIsToldAndTakenBackAlsoInASection) {
    openForm(serveItem({smessage() | with({sautoset() | wrapping(modes("Mode"))})}, {kind(0)}));
    // Set up before the choice, because choosing sends the request at once.
    router.refuseNext(CMD_SET, ERROR_NOTALLOWED, "locked");
    choose("Mode", 1);
    EXPECT_EQ(box(), "Kestrune Gradek Error|Couldn't change Mode - locked (9)");
    answer("OK");
    // The router still holds 0, so the editor goes back to it.
    EXPECT_EQ(textOf("Mode"), "CPE");
}

TEST_F(Autoset, TheWindowMayGoBeforeTheAnswers) {
    openForm(serveItem({sautoset("Mode") | question("Sure?") | wrapping(modes())}, {kind(0)}));
    choose("Mode", 1);
    // The question outlives the form. Yes must still send the change, and the refusal must still
    // be told, in the box that the last OK closes.
    closeAll();
    router.refuseNext(CMD_SET, ERROR_NOTALLOWED);
    answer("Yes");
    EXPECT_EQ(asked(CMD_SET).size(), 1u);
    answer("OK");
}

} // namespace
} // namespace shapetest
