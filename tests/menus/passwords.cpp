// The router gets the password that the user has entered, or none: from whichever menu.
#include "app/mainwindow.h"
#include "platform/codepage.h"
#include "tests/menus/menutest.h"
#include "wtk/exchange/clipboardtext.h"

namespace {

// Letters

struct PasswordField {
    const char* name;
    const char *group, *entry, *opener; // the menu, and the button that leads on from its window
    const char *label, *button;
    Path path;
    unsigned command, field;
};

class PasswordLetters : public MenuTest, public testing::WithParamInterface<PasswordField> {
protected:
    void SetUp() override {
        MenuTest::SetUp();
        if (IsSkipped()) return;
        open(field.group, field.entry);
        if (field.command == CMD_SETOBJ) openRow(0);
        if (field.opener) press(field.opener);
    }
    void paste(const Text& text) {
        enter(field.label, "");
        copyText(front(), text.c_str());
        testdesk::stroke('V', false, true);
    }
    Text save() {
        press(field.button);
        if (findMessageBox()) answer("OK"); // the router may want more than this field
        return lastAsked(field.path, field.command).getString(field.field).c_str();
    }

    const PasswordField& field = GetParam();
};

TEST_P(PasswordLetters, ThatTheCodePageLacksAreRefusedAndAllElseIsKept) {
    for (int toggles = 0; toggles < 2; ++toggles) {
        enter(field.label, Text("has") + missingLetterKey + "o7");
        expectRefused(field.label, field.button);
        enter(field.label, Text(6, missingLetterKey));
        expectRefused(field.label, field.button);
        paste(Text("has") + missingLetter + "o7");
        expectRefused(field.label, field.button);
        paste("one\ttwo");
        expectRefused(field.label, field.button);
        click(dynamic_cast<MainWindow*>(getMainWindow())->getHidePasswordsBox());
        EXPECT_EQ(isHidingPasswords(), toggles == 1);
    }
    paste(" Gr\xFCn?\r\n");
    testdesk::type(Text(1, missingLetterKey) + "\b? ");
    testdesk::stroke('Z', false, true);
    EXPECT_EQ(save(), " Gr\xFCn?? ");
}

INSTANTIATE_TEST_SUITE_P(
    Menus, PasswordLetters,
    testing::Values(
        PasswordField{"Command", "System", "Password", nullptr, "New Password", "Change", {13, 1}, 3, 3},
        PasswordField{"NewUser", "System", "Users", "Add", "Password", "OK", {13, 1}, CMD_ADDOBJ, 29},
        PasswordField{"Secret", "", "Radius", nullptr, "Secret", "OK", {5, 1}, CMD_SETOBJ, 5},
        PasswordField{"OptionalSecret", "Tools", "Email", nullptr, "Password", "OK", {40}, CMD_SET, 9}),
    [](const auto& field) { return field.param.name; });

using OtherLetters = MenuTest;

TEST_F(OtherLetters, TheFirstOneTypedIntoAnEmptyBoxIsNotLost) {
    open("Tools", "Email");
    unset("Password");
    testdesk::type(missingLetterKey + Text("abc"));
    expectRefused("Password");
}

TEST_F(OtherLetters, AToolDoesNotStartWithThem) {
    open("Tools", "Bandwidth Test");
    enter("Test To", "192.0.2.20");
    enter("Password", Text("abc") + missingLetterKey);
    expectRefused("Password", "Start");
}

TEST_F(OtherLetters, PlainFieldsDropThemOrShowQuestionMarks) {
    open("Tools", "Email");
    unset("User");
    testdesk::type(missingLetterKey + Text("a") + missingLetterKey);
    copyText(front(), (Text("b") + missingLetter + "c\td").c_str());
    testdesk::stroke('V', false, true);
    EXPECT_EQ(textOf("User"), "ab?c");
}

// Saves

class CommunityPasswords : public MenuTest {
protected:
    static constexpr unsigned authentication = 11, encryption = 12;
    static constexpr const char* field = "Authentication Password";

    void openMonitor() {
        open("IP", "SNMP");
        press("Communities");
        openRow("monitor");
    }
    // Both passwords of the last request, as "<one>, -" when it had only the first.
    Text sent(unsigned command = CMD_SETOBJ) {
        const nv::message request = lastAsked(communities, command);
        Texts found;
        for (unsigned number : {authentication, encryption}) {
            const bool isThere = request.hasField(nv::stringType | number);
            found.push_back(isThere ? "<" + Text(request.getString(number).c_str()) + ">" : "-");
        }
        return join(found);
    }
    Text toggleAndApply() {
        router.asked.clear();
        press("Write Access");
        press("Apply");
        return sent();
    }
    void refuse(const Text& button, unsigned command = CMD_SETOBJ) {
        router.refuseNext(command, ERROR_FAILED);
        press(button);
        answer("OK");
    }

    const Path communities{34, 1};
};

TEST_F(CommunityPasswords, GoOutOnceForEachEdit) {
    openMonitor();
    EXPECT_EQ(toggleAndApply(), "-, -");
    enter(field, "first");
    EXPECT_EQ(toggleAndApply(), "<first>, -");
    EXPECT_EQ(toggleAndApply(), "-, -") << "somebody else may have changed it since";
    enter(field, "first");
    EXPECT_EQ(toggleAndApply(), "<first>, -");

    enter("Encryption Password", "x");
    enter("Encryption Password", "");
    EXPECT_EQ(toggleAndApply(), "-, <>") << "so a password is taken away";
}

TEST_F(CommunityPasswords, GoOutAgainAfterARefusalUnlessTheEditIsGivenUp) {
    openMonitor();
    enter(field, "first");
    refuse("Apply");
    EXPECT_EQ(toggleAndApply(), "<first>, -");

    enter(field, "second");
    refuse("OK");
    press("Cancel");
    openRow("monitor");
    EXPECT_NE(textOf(field), "second");
    EXPECT_EQ(toggleAndApply(), "-, -");
}

TEST_F(CommunityPasswords, AnAcceptedOneIsDoneWithAlthoughTheNextSaveIsRefused) {
    openMonitor();
    enter(field, "first");
    router.delayNext(CMD_SETOBJ, 500);
    press("Apply");
    press("Write Access");
    Section& section = *router.objects.find(communities, false);
    section.accept = [](DemoRouter&, Section&, unsigned, nv::message&) { return Answer{ERROR_FAILED}; };
    router.delayNext(CMD_SETOBJ, 1000);
    press("Apply");
    wait(1500);
    section.accept = nullptr;
    answer("OK");
    press("Cancel");
    openRow("monitor");
    EXPECT_EQ(toggleAndApply(), "-, -");
}

TEST_F(CommunityPasswords, OneThatIsAppliedBeforeTheAddIsAnsweredGoesOutAfterIt) {
    openMonitor();
    raise("SNMP Communities");
    add();
    enter("Name", "late");
    router.delayNext(CMD_ADDOBJ, 1000);
    press("Apply");
    EXPECT_EQ(sent(CMD_ADDOBJ), "<>, <>");
    enter(field, "first");
    press("Apply");
    wait(1500);
    EXPECT_TRUE(sent().starts_with("<first>")) << sent();
    EXPECT_EQ(toggleAndApply(), "-, -");
}

TEST_F(CommunityPasswords, ACopySendsItsOwnWithTheAddOnly) {
    openMonitor();
    enter(field, "first");
    press("Apply");
    press("Copy");
    enter("Name", "second");
    refuse("Apply", CMD_ADDOBJ);
    press("Apply");
    EXPECT_EQ(sent(CMD_ADDOBJ), "<first>, <>");
    EXPECT_EQ(toggleAndApply(), "-, -");
}

TEST_F(CommunityPasswords, OneThatTheRouterTellsGoesBack) {
    serveList(communities, {{sample::Text{5}("monitor"), sample::Text{encryption}("told")}});
    openMonitor();
    EXPECT_EQ(toggleAndApply(), "-, <told>");
    enter("Encryption Password", "other");
    press("Apply");
    EXPECT_EQ(toggleAndApply(), "-, <other>");
}

using UntoldPasswords = MenuTest;

TEST_F(UntoldPasswords, OfASourceAndTheMirrorStayAtTheRouter) {
    open("System", "Auto Upgrade");
    turnTo("Upgrade Package Sources");
    openRow(0);
    enter("User", "other");
    press("OK");
    EXPECT_FALSE(lastAsked({72, 2}, CMD_SETOBJ).hasField(nv::stringType | 12));

    const auto applyMirror = [this] {
        press("Enabled");
        press("Apply");
        return lastAsked({72, 4}, CMD_SET).hasField(nv::stringType | 205);
    };
    press("Mirror");
    EXPECT_FALSE(applyMirror());
    enter("Password", "first");
    EXPECT_TRUE(applyMirror());
    EXPECT_FALSE(applyMirror());
}

TEST_F(UntoldPasswords, NeitherATablesButtonNorAnEditThatIsDroppedSendsASecret) {
    const Path servers{5, 1};
    serveList(servers, {{sample::Address{4}("192.0.2.9")}});
    open("Radius");
    openRow(0);
    enter("Secret", "dropped");
    press("Disable");
    answer("No");
    raise("Radius");
    select(0);
    press("Enable");
    ASSERT_EQ(asked(servers, CMD_SETOBJ).size(), 2u);
    for (const nv::message& saved : asked(servers, CMD_SETOBJ))
        EXPECT_FALSE(saved.hasField(nv::stringType | 5));
}

// One form changes the passwords of all users.
class OneFormForAll : public MenuTest {
protected:
    static constexpr unsigned change = 3, password = 3, roundTrip = 1000;
    const Path users{13, 1};

    void askFor(const char* user) {
        if (!front()) open("System", "Users");
        raise("User List");
        chooseFromRowMenu(user, "Password...");
    }
    // The password that the user has at the router
    Text held(const char* name) {
        Section& list = *router.objects.find(users, false);
        return router.passwordOf(list.find({sample::Text{1}(name)})).c_str();
    }
};

TEST_F(OneFormForAll, NeverShowsNorSendsThePasswordOfAnotherUser) {
    const Text passwords = "New Password, Confirm Password";
    for (const char* repeated : {"helpers", "mistyped"}) {
        askFor("helper");
        enter("New Password", "helpers");
        enter("Confirm Password", repeated);
        router.delayNext(change, roundTrip);
        press("OK");
        askFor("guest");
        router.notify(users, {});
        talk();
        EXPECT_EQ(textsOf(passwords), ", ");
        wait(roundTrip);
        if (repeated == Text("mistyped")) {
            EXPECT_EQ(box(), "Kestrune Gradek Error|Couldn't change Change Password - "
                             "the passwords are not the same (6)");
            answer("OK");
        }
        EXPECT_EQ(textsOf(passwords), ", ");
        press("OK");
        EXPECT_EQ(held("guest"), "");
        EXPECT_EQ(held("helper"), "helpers");
    }
}

} // namespace
