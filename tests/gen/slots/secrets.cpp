// Secrets inside other slots.

#include "tests/client.h"
#include "tests/gen/slots/valuetest.h"
#include "wtk/edit/icombobox.h"
#include "wtk/edit/itextedit.h"
#include "wtk/exchange/clipboardtext.h"

namespace valuetest {
namespace {

// Flag 1 and text 1 are two different fields, as the type belongs to a field's tag. One record can
// thus carry both, and Texts{1} and NestedList{1} as well.
constexpr Flag flag{1};
constexpr Text secret{1}, name{2};
constexpr Number choice{3};

class InnerSecrets : public ValueTest {
protected:
    // The switch outlives the fixture and both tests leave it off, so without this the next test
    // would start with its secrets in plain sight.
    ~InnerSecrets() override { setHidingPasswords(true); }

    // What can be read in the form. A masked text can't be copied.
    std::string readable() {
        std::string all;
        for (IWindow* window : shownBelow(castTo<IWindow>(pane))) {
            if (dynamic_cast<IComboBox*>(window)) continue; // it shows its edit
            string text = window->getText();
            if (auto* edit = dynamic_cast<ITextEdit*>(window)) {
                // Puts a known text on the clipboard first. If the edit refuses to copy, the paste
                // yields "masked" and not what an earlier edit has left there. So an edit counts
                // with what a user could carry off, not with its getText().
                copyText(frame, "masked");
                edit->setSelection(0, text.size());
                edit->copy();
                pasteText(frame, text);
            }
            // The bar keeps neighbours apart, so that "hu" and "sh" in two windows don't add up to
            // a find.
            all += "|" + std::string(text);
        }
        return all;
    }
    // Leaves the form open, so that readable() can be asked again once the switch has changed.
    bool isReadable(IObject* record, bool readOnlyForm) {
        open(record, readOnlyForm);
        return readable().find("hush") != std::string::npos;
    }
    static bool isInCells(IObject* record) {
        for (const DeclaredColumn& column : columnsOf(*record->getCType()))
            if (column.renderer && column.renderer->getText(record).find("hush") != string::npos) return true;
        return false;
    }
};

// clang-format off
TEST_F(InnerSecrets, AreMaskedWhilePasswordsAreHidden) {
    const auto inner = []() -> SString& { return ssecret().id(1_string); };
    const std::pair<const char*, Slot&> cases[] = {
        {"option", sopt("Key").slot(inner())},
        {"negation", snot("Key").id(1_bool).slot(inner())},
        {"negated option", sopt("Key").id(1_bool).slot(snot().id(2_bool).slot(inner()))},
        {"tuple", stuple("Key") | with({sstring().id(2_string), inner()})},
        {"two editors", stuple("Key") | sideBySide | with({sstring("Name").id(2_string), inner()})},
        {"prefix", stuple("Key") | with({sstring().id(2_string), sprefix("key ").slot(inner())})},
        {"union", sunion("Key") | with({snumber().id(5_u32), inner()})},
        {"union with a selector", sunion("Key").id(3_u32) | with({snumber().id(1_u32), inner()})},
        {"union with suggestions", sunion("Key") | with({snumber().id(5_u32) | values({"none"}), inner()})},
        {"list", smultiString("Key").id(1_strings) | of(ssecret())},
        {"list of tuples", smulti("Key").id(1_messages) | of(stuple() | with({sstring().id(2_string), inner()}))},
        {"list of two editors", smulti("Key").id(1_messages) | of(stuple() | sideBySide | with({sstring().id(2_string), inner()}))},
        {"list of unions", smulti("Key").id(1_messages) | of(sunion() | with({snumber().id(5_u32), inner()}))},
        {"pairs", smultiTuple("Key") | with({smultiString().id(2_strings) | of(sstring()), smultiString().id(1_strings) | of(ssecret())})},
    };
    for (const auto& [what, slot] : cases) {
        SCOPED_TRACE(what);
        const Fields own = {secret("hush"), name("me")};
        CType& type = typeOf({slot});
        // Holds the fields of all cases at once: the flag is for the negation and the option with
        // an id, choice(1) picks the second alternative where there is a selector, and Texts{1}
        // and Texts{2} make up one pair.
        const Reference<IObject> record = recordOf(type, {own, flag, choice(1), Texts{1}({"hush"}), Texts{2}({"me"}), NestedList{1}({own})});
        // Differs from the first record in nothing but the secret, at each place where a case may
        // look for it. Whatever tells the two apart below gives the secret away.
        const Reference<IObject> other = recordOf(type, {secret("zzz"), name("me"), flag, choice(1), Texts{1}({"zzz"}), Texts{2}({"me"}), NestedList{1}({{secret("zzz"), name("me")}})});
        setHidingPasswords(true);
        EXPECT_FALSE(isInCells(record));
        for (const DeclaredColumn& column : columnsOf(type)) {
            // Neither may come before the other, or sorting by the column would let a user narrow
            // down a masked text by comparing it with known ones.
            EXPECT_FALSE(column.renderer->less(record, other) || column.renderer->less(other, record));
            // A filter tells whether a guess is right, so a column that has one must declare
            // itself secret. "Name" is exempt: in the cases with two editors it is the column of
            // the plain neighbour.
            EXPECT_TRUE(column.renderer->isSecret() || !column.filter || column.name == "Name");
            EXPECT_EQ(column.renderer->getCategory(record), column.renderer->getCategory(other));
        }
        EXPECT_FALSE(isReadable(record, false));
        EXPECT_FALSE(isReadable(record, true));
        // The read-only form of the last check is still open, and the next line reads it without
        // opening it again.
        setHidingPasswords(false);
        EXPECT_NE(readable().find("hush"), std::string::npos) << "an open form follows at once";
        EXPECT_TRUE(isInCells(record));
        EXPECT_TRUE(isReadable(record, false));
    }
}

TEST_F(InnerSecrets, APasswordIsNeverShown) {
    const auto inner = []() -> SPassword& { return spassword().id(1_string); };
    const std::pair<const char*, Slot&> cases[] = {
        {"option", sopt("Key").slot(inner())},
        {"negation", snot("Key").id(1_bool).slot(inner())},
        {"tuple", stuple("Key") | with({sstring().id(2_string), inner()})},
        {"two editors", stuple("Key") | sideBySide | with({sstring("Name").id(2_string), inner()})},
        {"union", sunion("Key") | with({snumber().id(5_u32), inner()})},
        {"list", smultiString("Key").id(1_strings) | of(spassword())},
        {"list of two editors", smulti("Key").id(1_messages) | of(stuple() | sideBySide | with({sstring().id(2_string), inner()}))},
    };
    // Switched off on purpose: spassword() has to stay masked even then, unlike ssecret(). With
    // the switch on, the test couldn't tell the two apart.
    setHidingPasswords(false);
    for (const auto& [what, slot] : cases) {
        SCOPED_TRACE(what);
        const Fields own = {secret("hush"), name("me")};
        const Reference<IObject> record = recordOf(typeOf({slot}), {own, flag, Texts{1}({"hush"}), NestedList{1}({own})});
        EXPECT_FALSE(isInCells(record));
        EXPECT_FALSE(isReadable(record, true));
        EXPECT_FALSE(isReadable(record, false));
    }
}
// clang-format on

// Passwords that the router keeps, but never tells.
class InnerPasswords : public ValueTest {
protected:
    static SPassword& password() { return spassword("Password").id(3_string); }
    static SString& user() { return sstring("User").id(2_string); }
    static SMulti& accounts() {
        return smulti("Accounts").id(1_messages) | of(stuple() | sideBySide | with({user(), password()}));
    }

    // Opens a form on an object with a name and the slot.
    void openRule(Slot& slot, const Fields& came) {
        // Windows go first, then the map that the case before has left at the path, as serve() is
        // about to put a new one there.
        closeAll();
        if (IObjectMap* before = getObjectMap(endedPath())) before->close();
        // Reads isTold, which therefore has to be set before the call. If it is false, forget()
        // strips the passwords from what the section accepts.
        section = &router.add({.path = path, .accept = isTold ? nullptr : forget}, {{Text{1}("rule"), came}});
        openForm(serve(cmap("Rules").path(200, 1) | with({sstring("Name").id(1_string), slot}) |
                       named("Rule", "Name")),
                 1);
    }
    // Without a notification, the client knows no more than what it has sent.
    std::string apply(const std::vector<Deed>& deeds, bool isNotified = true) {
        for (const Deed& deed : deeds) deed.run(front());
        router.asked.clear();
        if (!isNotified) router.answerNext(CMD_SETOBJ, {});
        press("Apply");
        return sent(CMD_SETOBJ);
    }
    // The passwords of the last request: "<one><two>", with "-" for an element without one.
    std::string sent(unsigned command) {
        // "nothing" means that no request went out, "-" that one did but without a password. A
        // form without changes gives the first.
        const vector<nv::message> requests = asked(command);
        return requests.empty() ? "nothing" : passwordsIn(requests.back());
    }

    static constexpr Text key{3};
    bool isTold = false;
    Section* section = nullptr;

private:
    static constexpr unsigned keys = (3_strings).tag();

    // Descends into the elements in their order. An element with only a name, followed by one with
    // the password "new", gives "-<new>".
    static std::string passwordsIn(const nv::message& fields) {
        std::string all;
        // Asks whether the field is there, not whether it has text: an empty password that was
        // sent shows as "<>" and must differ from one that was left out.
        if (fields.hasField(nv::stringType | key.number)) all = "<" + std::string(key.of(fields)) + ">";
        for (const Fields& element : NestedList{1}.of(fields)) all += passwordsIn(element);
        const vector<string> list = Texts{key.number}.of(fields);
        if (fields.hasArray(keys)) all += "<" + std::string(list.empty() ? "" : list[0].c_str()) + ">";
        return all.empty() ? "-" : all;
    }
    static Answer forget(DemoRouter&, Section&, unsigned, nv::message& fields) {
        vector<Fields> elements = NestedList{1}.of(fields);
        for (Fields& element : elements) element.eraseField(nv::stringType | key.number);
        // The elements were changed in a vector of their own and have to be written back. Without
        // any, nothing is set, or the request would gain a list that it didn't have.
        if (!elements.empty()) NestedList{1}.set(fields, elements);
        fields.eraseField(nv::stringType | key.number);
        fields.eraseArray(keys);
        return {};
    }
};

// clang-format off
TEST_F(InnerPasswords, GoOutOnceForEachEditAndNeverWithAnother) {
    const Fields me = {name("me")};
    // `came` is what the router tells at first, `neighbour` edits what shares the slot with the
    // password, and `edit` types the password. The slot's editors count from 1, after the one for
    // "Name". A plain tuple is a single editor split at the slash, so "you/" changes just the
    // user.
    const struct { const char* what; Slot& slot; Fields came; std::vector<Deed> neighbour, edit; } cases[] = {
        {"option", sopt("Key").slot(password()), {}, {}, {upperButton(), typeIn(1, "new")}},
        {"negation", snot("Key").id(1_bool).slot(password()), {}, {tick()}, {typeIn(1, "new")}},
        {"tuple", stuple("Key") | with({user(), password()}), me, {typeIn(1, "you/")}, {typeIn(1, "you/new")}},
        {"two editors", stuple("Key") | sideBySide | with({user(), password()}), me, {typeIn(1, "you")}, {typeIn(2, "new")}},
        {"union", sunion("Key") | with({snumber().id(5_u32), password()}), {}, {}, {typeIn(1, "new")}},
        {"implicit union", sunion("Key") | keepsChoice | with({snumber().id(5_u32), password()}), {}, {}, {typeIn(1, "new")}},
        {"union with a selector", sunion("Key").id(3_u32) | with({snumber().id(5_u32), password()}), choice(1), {}, {typeIn(1, "new")}},
        {"list", accounts(), NestedList{1}({me}), {typeIn(1, "you")}, {typeIn(2, "new")}},
        {"list of unions", smulti("Key").id(1_messages) | of(sunion().id(3_u32) | with({snumber().id(5_u32), password()})),
         NestedList{1}({choice(1)}), {}, {typeIn(1, "new")}},
        {"list of texts", smultiString("Key").id(3_strings) | of(password()), {}, {}, {lowerButton(), typeIn(1, "new")}},
        {"list in a section", smessage() | with({accounts()}), NestedList{1}({me}), {typeIn(1, "you")}, {typeIn(2, "new")}},
        {"list in an option", sopt("Key").slot(accounts()), NestedList{1}({me}), {typeIn(1, "you")}, {typeIn(2, "new")}},
    };
    for (const auto& [what, slot, came, neighbour, edit] : cases) {
        SCOPED_TRACE(what);
        openRule(slot, came);
        EXPECT_EQ(apply({"a"}), "-");
        EXPECT_EQ(apply(neighbour), neighbour.empty() ? "nothing" : "-");
        // No notification follows, so the client can't know what became of the password. The next
        // request leaves it out all the same.
        EXPECT_EQ(apply(edit, false), "<new>");
        EXPECT_EQ(apply({"b"}), "-") << "somebody else may have changed it since";
        EXPECT_EQ(apply({"c"}), "-");
    }
}
// clang-format on

TEST_F(InnerPasswords, ASecretThatTheRouterDoesNotTellIsJudgedOnlyWhenItIsEdited) {
    openRule(ssecret("Key").id(3_string) | minLength(8), {});
    // Eight letters are required, but an untouched field is unknown rather than empty, so it isn't
    // judged. Once edited, "long enough" passes with eleven letters, while "short" and even an
    // empty text are refused.
    EXPECT_EQ(apply({"a"}), "-");
    EXPECT_EQ(apply({typeIn(1, "long enough")}), "<long enough>");
    for (const char* text : {"short", ""}) {
        enter("Key", text);
        press("Apply");
        EXPECT_TRUE(box().starts_with("Wrong Key")) << box();
        answer("OK");
    }
    isTold = true;
    // An empty key that the router tells is a known value, so editing the name alone is enough to
    // have it judged.
    openRule(ssecret("Key").id(3_string) | minLength(8), key(""));
    enter("Name", "b");
    press("Apply");
    EXPECT_TRUE(box().starts_with("Wrong Key")) << "the router has told that there is none";
    answer("OK");
}

TEST_F(InnerPasswords, OfANewElementOrACopyGoOutUntilTheRouterHasToldIt) {
    openRule(accounts(), NestedList{1}({{name("me")}}));
    // Editors 1 and 2 belong to the first element, 3 and 4 to the added one. The first password is
    // unknown and left out; that of the new element is known to be empty and goes out as such.
    EXPECT_EQ(apply({lowerButton(), typeIn(3, "you")}, false), "-<>");
    EXPECT_EQ(apply({typeIn(4, "new")}, false), "-<new>");
    // The last answer told nothing about the new element, so its password goes along with an
    // unrelated edit. This time a notification follows, and the next request leaves out both.
    EXPECT_EQ(apply({"a"}), "-<new>");
    EXPECT_EQ(apply({"b"}), "--");

    apply({typeIn(2, "first")}, false);
    press("Copy");
    press("Apply");
    // The router has nothing stored for a copy, so it gets a password for each element: the one
    // just typed, and an empty one where the client knows none.
    EXPECT_EQ(sent(CMD_ADDOBJ), "<first><>");
    EXPECT_EQ(apply({"c"}), "--");
}

TEST_F(InnerPasswords, ThatTheRouterTellsGoBack) {
    isTold = true;
    // A password that the router tells is treated like any other value: it goes back with each
    // request, edited or not, and a typed one replaces it even before a notification.
    const auto expectBack = [this](Slot& slot, const Fields& came, unsigned edit) {
        openRule(slot, came);
        EXPECT_EQ(apply({"a"}), "<told>");
        EXPECT_EQ(apply({typeIn(edit, "new")}, false), "<new>");
        EXPECT_EQ(apply({"b"}), "<new>");
    };
    expectBack(accounts(), NestedList{1}({{name("me"), key("told")}}), 2);
    expectBack(sunion("Key").id(3_u32) | with({snumber().id(5_u32), password()}), {choice(1), key("told")},
               1);
}

TEST_F(InnerPasswords, GoOutAgainAfterARefusalButNotAfterNews) {
    openRule(accounts(), NestedList{1}({{name("me")}}));
    router.refuseNext(CMD_SETOBJ, ERROR_FAILED);
    EXPECT_EQ(apply({typeIn(2, "new")}), "<new>");
    answer("OK");
    router.delayNext(CMD_SETOBJ, 1000);
    // The refusal left the password unsaved, so it goes out once more with an edit that doesn't
    // touch it.
    EXPECT_EQ(apply({"a"}), "<new>");
    // This news arrives while the answer is held back for 1000 ms. It replaces the list, and the
    // password that was waiting is dropped; the wait of 1500 ms outlasts the delay.
    router.set(*section, 1, NestedList{1}({{name("you")}, {name("me")}}));
    wait(1500);
    EXPECT_EQ(apply({"b"}), "--");
}

TEST_F(InnerPasswords, GoOutWithTheAlternativeThatIsChosenAgain) {
    openRule(sunion("Key").id(3_u32) | with({snumber().id(5_u32), password()}), choice(1));
    // Typing "5" moves the union to its number, and no password is sent. Typing "same" chooses the
    // password anew, so it has to go out although its text equals the last one sent, whether or
    // not a notification came between.
    for (const bool isNotified : {false, true}) {
        EXPECT_EQ(apply({typeIn(1, "same")}, isNotified), "<same>");
        EXPECT_EQ(apply({typeIn(1, "5")}, isNotified), "-");
    }
    EXPECT_EQ(apply({typeIn(1, "same")}), "<same>");
    EXPECT_EQ(apply({"a"}), "-");
}

} // namespace
} // namespace valuetest
