/*
 * Drives the text views of a form with mouse and keys, then checks what the edit shows, which
 * colour the label takes and what reaches the record. Views are bound by address to text, number
 * or a test's own variables. load() and update() carry the record to the view, and apply() goes
 * the other way, storing only when the group validates.
 */
#include "base/client.h"
#include "tests/client.h"
#include "tests/ui/view/viewtest.h"
#include "values/kit/wrapper.h"
#include "wtk/edit/staticbox.h"
#include "wtk/widget/tooltip.h"

namespace viewtest {
namespace {

class TextViews : public ViewTest {
protected:
    // ASecretFollowsHidePasswordsAtOnce expects hiding to be on before it sets anything, so a test
    // that turns it off must not leave it off.
    ~TextViews() override { setHidingPasswords(true); }

    // Whether the first edit looks the same for two texts of one length.
    bool isMasked() {
        const auto look = [&](const char* shown) {
            text = shown;
            group->load();
            settle();
            return screen().pixels;
        };
        // Both samples have six characters, so a masked edit paints one picture for both. The
        // operands may run in either order, so text ends up holding either sample.
        return look("secret") == look("WWWWWW");
    }

    string text = "ether1";
    unsigned number = 5;
};

TEST_F(TextViews, TheLabelTellsWhatWasTyped) {
    IView* const view = add(textView("MTU", &number, numbers(), 0, 1));
    // numbers() allows 0 to 100, so 500 is refused. The blanks around 60 do no harm, and 60 is
    // what apply() stores below.
    const struct {
        const char *typed, *color;
    } steps[] = {{"50", "blue"}, {"500", "red"}, {"5", "blue"}, {"  60 ", "blue"}};
    for (const auto& step : steps) {
        replaceText(edit(), step.typed);
        EXPECT_EQ(color(), step.color) << step.typed;
        EXPECT_TRUE(view->isModified());
    }
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(number, 60u);
    EXPECT_EQ(color(), "black");
}

TEST_F(TextViews, AValueThatDoesNotReadBackIsRedAndRefusedUntouched) {
    text = "";
    // The empty record is shorter than the minimum of 1, so the field is red and refused although
    // nobody has typed.
    IView* const view = add(textView("Name", &text, textConvertor(1, none), 0, 1));
    EXPECT_EQ(color(), "red");
    EXPECT_FALSE(view->isModified());
    EXPECT_EQ(apply(), "Wrong Name|Error in Name - non empty text expected!");
}

TEST_F(TextViews, TypingBackWhatWasLoadedLosesNothing) {
    text = " two words ";
    add(passwordView("Password", &text));
    clickOn(edit());
    type("x\b");
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(text, " two words ");
}

TEST_F(TextViews, TypingBackWhatWasLoadedUndoesTheRoutersChange) {
    add(textView("MTU", &number, numbers(), 0, 1));
    replaceText(edit(), "5");
    // The record changes after 5 was typed. That 5 must survive update() and be stored, although
    // it equals the value first loaded.
    number = 9;
    group->update();
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(number, 5u);
}

TEST_F(TextViews, ANewObjectSendsTheNumberThatStandsInForItsOwnAndKeepsBlanks) {
    // 0 lies outside 3 to 9, so the field starts with 3, and apply() stores it with nothing typed.
    number = 0;
    text = " copied ";
    group->setNew(true);
    add(textView("Count", &number, numberConvertor(10, 3, 9, none, 0), 0, 1));
    add(passwordView("Password", &text));
    EXPECT_EQ(texts(), "3, copied ,");
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(number, 3u);
    EXPECT_EQ(text, " copied ");
}

TEST_F(TextViews, ADisabledOrHiddenFieldShowsTheRecordAgainInPlaceOfStoring) {
    IView* const view = add(textView("MTU", &number, numbers(), 0, 1));
    for (auto [leave, comeBack] :
         {std::pair{&IView::disable, &IView::enable}, {&IView::hide, &IView::show}}) {
        // An x is no number, so apply() would fail if it still judged the field.
        replaceText(edit(), "x");
        (view->*leave)();
        EXPECT_EQ(apply(), "");
        (view->*comeBack)();
        EXPECT_EQ(texts(), "5,");
        EXPECT_EQ(color(), "black");
    }
}

TEST_F(TextViews, ANotificationMovesNoCaret) {
    add(textView("Name", &text, anyText(), 0, 1));
    add(comboView("List", &text, anyText(), interfaces(), false, 0));
    for (unsigned i : {0, 1}) {
        clickOn(edit(i));
        // Home and Right put the caret at 1, and the second Right extends a selection to 2. The 0
        // is added at the end of the text, so that selection still fits.
        stroke(VK_HOME);
        stroke(VK_RIGHT);
        stroke(VK_RIGHT, true);
        text += "0";
        group->update();
        unsigned start, end;
        edit(i)->getSelection(&start, &end);
        EXPECT_EQ(edit(i)->getText(), text);
        EXPECT_EQ(std::pair(start, end), std::pair(1u, 2u));
    }
}

TEST_F(TextViews, TypedTextIsJudgedAgainWhenNamesComeAndGo) {
    const Reference<Names> names = interfaces();
    number = 1;
    add(textView("Via", &number, enumConvertor(names, 0, false), 0, 1));
    replaceText(edit(), "vlan");
    EXPECT_EQ(color(), "red");
    // The edit is not touched here: the event from Names alone has to get the typed text judged
    // again.
    names->add(4, "vlan");
    EXPECT_EQ(color(), "blue");
    names->remove(4);
    EXPECT_EQ(color(), "red");
    EXPECT_EQ(texts(), "vlan,");
}

TEST_F(TextViews, TheTooltipIsTheConvertorsForWhatIsTyped) {
    struct Explaining : Wrapper {
        using Wrapper::Wrapper;
        string getTooltip(const string& text) override { return asked = text; }
        string asked;
    };
    auto* const convertor = new Explaining(anyText());
    add(textView("Name", &text, convertor, 0, 1));
    replaceText(edit(), " wan ");
    EXPECT_TRUE(Reference(edit()->getTooltipWindow({})));
    EXPECT_EQ(convertor->asked, " wan ");
}

TEST_F(TextViews, ASecretFollowsHidePasswordsAtOnce) {
    IView* const view = add(secretView("Key", &text, anyText()));
    EXPECT_TRUE(isMasked());
    setHidingPasswords(false);
    EXPECT_FALSE(isMasked());
    setHidingPasswords(true);
    EXPECT_TRUE(isMasked());

    // One view outlives its windows and the other never had any, so the last change of the setting
    // must do without an edit.
    const Reference<IView> kept = view, neverShown = secretView("Key", &text, anyText());
    close();
    setHidingPasswords(false);
}

TEST_F(TextViews, APasswordIsAlwaysMasked) {
    setHidingPasswords(false);
    add(passwordView("Password", &text));
    EXPECT_TRUE(isMasked());
}

TEST_F(TextViews, AReadOnlySecretTakesNothingAndBlocksNothing) {
    // ether1 is shorter than the minimum of 8, so apply() would fail if a read-only field were
    // judged.
    add(secretView("Key", &text, textConvertor(8, 63), true));
    replaceText(edit(), "something else");
    stroke('X', false, true);
    EXPECT_FALSE(group->isModified());
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(texts(), "ether1,");
}

TEST_F(TextViews, ListenersHearOfEachLoadAndKey) {
    IView* const view = add(notifyingTextView("Chain", &text, anyText(), 0));
    const Reference<EventListener> listener = countEvents();
    // Added twice and removed once, the listener must still hear each change once: one load, then
    // three keys for " in".
    view->addValueListener(listener);
    view->addValueListener(listener);
    view->removeValueListener(listener);
    view->load();
    EXPECT_EQ(takeEvents(), 1);
    replaceText(edit(), " in");
    EXPECT_EQ(takeEvents(), 3);
    EXPECT_EQ(*static_cast<string*>(view->getValue()), " in");
}

TEST_F(TextViews, AScriptTakesManyLines) {
    text = "";
    add(scriptView("Source", &text));
    clickOn(edit());
    type(":put 1\r:put 2");
    EXPECT_EQ(color(), "blue");
    EXPECT_EQ(apply(), "");
    EXPECT_EQ(text, ":put 1\r\n:put 2");
}

TEST_F(TextViews, ReadOnlyLinesEndWithBothCharacters) {
    IView* const view = add(textAreaView("Note", &text, anyText(), 20, 3));
    for (auto [stored, shown] : {std::pair{"a\nb", "a\r\nb"}, {"a\r\nb", "a\r\nb"}, {"\n\na", "\r\n\r\na"}}) {
        text = stored;
        group->update();
        EXPECT_EQ(edit()->getText(), shown);
    }
    EXPECT_EQ(castTo<ITextEdit>(view), edit());
    EXPECT_FALSE(edit()->isEditable());
}

TEST_F(TextViews, ReadOnlyOptionsAreEmptyUntilSetAndSaySo) {
    bool present = false;
    // This view has no flag beside its value, so none itself means unset, while optTextAreaView
    // goes by present.
    unsigned unset = none;
    IView* const views[] = {add(optTextAreaView("Limit", &present, &number, numbers())),
                            add(slotTextAreaView("Age", &unset, numbers(), 0))};
    for (bool isSet : {false, true}) {
        for (unsigned i : {0, 1}) {
            EXPECT_EQ(all<StaticBox>()[i]->getText(), isSet ? "5" : "");
            auto* provided = static_cast<bool*>(views[i]->cast(IView::providedCastId));
            // Reading the flag also clears it, so the second round proves that update() sets it
            // again.
            EXPECT_EQ(std::exchange(*provided, false), isSet);
        }
        EXPECT_EQ(present, isSet);
        EXPECT_EQ(*static_cast<bool*>(views[0]->getValue()), isSet) << "as for an option that can be edited";
        present = true;
        unset = 5;
        group->update();
    }
}

} // namespace
} // namespace viewtest
