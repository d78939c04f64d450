// Users, and all the places where a password is typed.
#include "base/log.h"
#include "tests/menus/system/systemtest.h"
#include "tests/walk/textbuffer.h"
#include "wtk/persist/settings.h"
#include "wtk/persist/settingsregistry.h"

namespace {

using namespace sample;

const Path userPath{13, 1};
constexpr unsigned changePassword = 3;
// A new user's password and its confirmation travel in fields 29 and 30, a changed one in 3 and
// 22. Field 27 carries the old password when users change their own.
constexpr sample::Text firstPassword{29}, firstConfirmed{30}, oldPassword{27}, newPassword{3},
    newConfirmed{22};

// Tells a missing field from an empty one, which comparing its text might not. The tag to look for
// is the field's number combined with the type of a string.
bool has(const nv::message& message, sample::Text field) {
    return message.hasField(nv::stringType | field.number);
}

class UsersMenu : public SystemMenu {
protected:
    // The second label is the same in the user form and in Change Password, so this fills either;
    // only the first field's name differs.
    void enterTwice(const Text& field, const Text& password) {
        enter(field, password);
        enter("Confirm Password", password);
    }
    // Looks the user up in the router's own objects, not in the window, and gives noID if nobody
    // has that name.
    unsigned idOf(const string& user) {
        unsigned found = noID;
        router.objects.find(userPath, false)->visit(noID, 0, [&](unsigned id, const nv::message& fields) {
            if (fields.getString(1) == user) found = id;
            return true;
        });
        return found;
    }
};

TEST_F(UsersMenu, WhoMayNotChangePasswordsIsTold) {
    constexpr unsigned passwordPolicy = 0x800;
    // Clears this one bit and leaves the user's other rights as they are.
    router.policy &= ~passwordPolicy;
    openSystem("Users");
    // At the first try the form's rights may not have arrived yet, at the second they have. Both
    // must end in the same refusal, with no form left open behind the box.
    for (const char* rights : {"not known yet", "known"}) {
        SCOPED_TRACE(rights);
        chooseFromRowMenu("guest", "Password...");
        EXPECT_EQ(box(), "Kestrune Gradek Error|Couldn't open Change Password - not permitted (9)");
        answer("OK");
        EXPECT_EQ(windows(), "User List");
    }
}

TEST_F(UsersMenu, ANewUsersPasswordIsSentOnce) {
    openSystem("Users");
    add();
    EXPECT_EQ(textOf("Name"), "user1");
    // A user who isn't added yet has password fields in the form itself. Once the router has the
    // user, they give way to the button that opens Change Password.
    EXPECT_FALSE(find("Password..."));
    const Text group = textOf("Group");
    enterTwice("Password", "opensesame");
    press("Apply");
    const nv::message added = lastAsked(userPath, CMD_ADDOBJ);
    EXPECT_EQ(firstPassword.of(added), "opensesame");
    EXPECT_EQ(firstConfirmed.of(added), "opensesame");
    EXPECT_EQ(shownOf("Password, Confirm Password"), "");
    EXPECT_TRUE(find("Password..."));

    enter("Allowed Address", "2001:db8::/32");
    press("OK");
    EXPECT_EQ(cell("user1", "Group"), group) << "what was shown is what was sent";
    EXPECT_EQ(cell("user1", "Allowed Address"), "2001:db8::/32");
    select("user1");
    press("Disable");
    // The two requests come from OK, with the allowed address, and from Disable. Neither may
    // repeat the password that went out with the add. The count is asserted first because the loop
    // would pass on an empty list.
    ASSERT_EQ(asked(userPath, CMD_SETOBJ).size(), 2u);
    for (const nv::message& saved : asked(userPath, CMD_SETOBJ))
        EXPECT_FALSE(has(saved, firstPassword) || has(saved, firstConfirmed));
}

TEST_F(UsersMenu, ARefusedUserKeepsItsPasswordFields) {
    openSystem("Users");
    add();
    enterTwice("Password", "opensesame");
    // The refused add creates no user, so the typed password is still needed. The second OK must
    // send it without it being typed again.
    router.refuseNext(CMD_ADDOBJ, ERROR_FAILED);
    EXPECT_NE(refusalOf("OK"), "");
    press("OK");
    EXPECT_EQ(firstPassword.of(lastAsked(userPath, CMD_ADDOBJ)), "opensesame");
    EXPECT_TRUE(hasRow("user1"));
}

TEST_F(UsersMenu, APasswordThatComesTooLateForTheAddIsRefused) {
    openSystem("Users");
    add();
    enter("Name", "hasty");
    // The answer to the add is held back for five seconds, and the steps up to that wait happen
    // while it is still on its way.
    router.delayNext(CMD_ADDOBJ, 5000);
    press("Apply");
    enter("Name", "patient");
    press("Apply");
    EXPECT_EQ(box(), "") << "other fields follow the add";

    // The add has already left without this password, and a later save doesn't carry one, so the
    // form must refuse it and not drop it silently.
    enterTwice("Password", "forgotten");
    expectRefused("Password");
    wait(5000);
    // Once the add is answered, the later name has been saved too, and from here on the password
    // is changed through the button.
    EXPECT_EQ(title(), "User <patient>");
    EXPECT_TRUE(find("Password..."));
    press("OK");
    EXPECT_EQ(windows(), "User List");
}

TEST_F(UsersMenu, ACopyIsANewUserWithAPasswordOfItsOwn) {
    openSystem("Users");
    openRow("admin");
    // The form of an existing user becomes that of a new one, so the button goes and the password
    // fields come back.
    press("Copy");
    EXPECT_EQ(title(), "New User");
    EXPECT_FALSE(find("Password..."));
    enterTwice("Password", "another");
    press("OK");
    EXPECT_EQ(firstPassword.of(lastAsked(userPath, CMD_ADDOBJ)), "another");
}

TEST_F(UsersMenu, TheCopyOfARemovedUserAsksForAPassword) {
    openSystem("Users");
    openRow("guest");
    enter("Name", "visitor");
    // Empty fields remove the user on the router's side while the form holds an unsaved name.
    // Answering Yes keeps what was typed and turns the form into one for a new user.
    router.change(*router.objects.find(userPath, false), idOf("guest"), {});
    talk();
    answer("Yes");
    EXPECT_EQ(title(), "New User");
    EXPECT_EQ(textOf("Name"), "visitor");
    EXPECT_FALSE(find("Password..."));
    // This is asserted because the steps that follow can't fill in fields that aren't shown.
    ASSERT_EQ(shownOf("Password, Confirm Password"), "Password, Confirm Password");
    enterTwice("Password", "another");
    press("Apply");
    EXPECT_EQ(router.passwordOf(idOf("visitor")), "another");
    EXPECT_EQ(shownOf("Password, Confirm Password"), "");
}

TEST_F(UsersMenu, APasswordIsChangedForTheUserWhoWasPickedLast) {
    openSystem("Users");
    chooseFromRowMenu("admin", "Password...");
    enterTwice("New Password", "for-admin");
    raise("User List");
    chooseFromRowMenu("guest", "Password...");
    // The second pick reuses the open window instead of adding another, and empties it, so what
    // was typed for admin can't be sent for guest.
    EXPECT_EQ(windows(), "Change Password, User List");
    EXPECT_EQ(textOf("New Password"), "");
    enterTwice("New Password", "for-guest");
    press("OK");
    // Exactly one request means that the password typed for admin never left the program.
    ASSERT_EQ(asked(userPath, changePassword).size(), 1u);
    const nv::message sent = lastAsked(userPath, changePassword);
    EXPECT_EQ(id.of(sent), idOf("guest"));
    EXPECT_EQ(newPassword.of(sent), "for-guest");
    EXPECT_EQ(newConfirmed.of(sent), "for-guest");

    openRow("admin");
    press("Password...");
    EXPECT_EQ(textOf("New Password") + textOf("Confirm Password"), "");
    press("OK");
    EXPECT_EQ(id.of(lastAsked(userPath, changePassword)), idOf("admin")) << "no password is one too";
}

TEST_F(UsersMenu, ChangePasswordIsNotReopenedAtTheNextStart) {
    openSystem("Users");
    chooseFromRowMenu("guest", "Password...");
    // Both windows are open when the layout is saved, and only the list comes back.
    restoreWindows();
    EXPECT_EQ(windows(), "User List");
}

TEST_F(UsersMenu, OnesOwnPasswordNeedsTheOldOneAndNamesNoUser) {
    router.password = "before";
    logIn("admin", "before");
    openSystem("Password");
    enter("Old Password", "before");
    enterTwice("New Password", "after");
    press("Change");
    const nv::message sent = lastAsked(userPath, changePassword);
    // Without an id the request is for the user who is logged in; the old password goes along in
    // its place.
    EXPECT_FALSE(sent.findU32(STD_ID));
    EXPECT_EQ(oldPassword.of(sent) + " " + newPassword.of(sent) + " " + newConfirmed.of(sent),
              "before after after");
}

TEST_F(UsersMenu, SshKeysNeedTheirAddon) {
    openSystem("Users");
    EXPECT_EQ(tabs(), "Users, Groups, Active Users");
}

TEST_F(UsersMenu, SshKeysAreImportedAndRemovedButNotEdited) {
    constexpr sample::Text user{3}, owner{4}, keyFile{11};
    // The add-on has to be registered before Users is opened for its two tabs to appear.
    installAddon("secure");
    serveList({8, 1}, {{id(1), user("admin"), owner("laptop")}});
    serveList({8, 3}, {});
    openSystem("Users");
    EXPECT_EQ(tabs(), "Users, Groups, SSH Keys, SSH Private Keys, Active Users");
    turnTo("SSH Keys");
    EXPECT_FALSE(find("Add"));
    select("laptop");
    press("Remove");
    EXPECT_EQ(rowCount(), 0);

    press("Import SSH Key");
    enter("Key File", "key.pub");
    // The button that opens the form and the one that sends it have the same label. The key goes
    // to admin although no user was chosen.
    press("Import SSH Key");
    const nv::message sent = lastAsked({8, 1}, CMD_ADDOBJ);
    EXPECT_EQ(user.of(sent) + " " + keyFile.of(sent), "admin key.pub");
}

// Where it is typed, and the button that sends it.
struct Secret {
    // tab and opener are null where the form is reached without that step, and openForm() then
    // skips it.
    const char *entry, *tab, *opener, *field, *sender;
};
// GoogleTest finds this by its name and prints a failed case with it; otherwise it would show the
// bytes of the struct.
void PrintTo(const Secret& secret, std::ostream* out) { *out << secret.entry << " " << secret.sender; }

// While a test of this class runs, everything written to cout lands in log, where the secret can
// be searched for.
class TypedSecret : public SystemMenu, public testing::WithParamInterface<Secret> {
protected:
    // The body of a destructor runs before the members go, so cout has its own buffer back by the
    // time log is destroyed.
    ~TypedSecret() override { cout.rdbuf(console); }

    void openForm() {
        closeAll();
        openSystem(GetParam().entry);
        if (GetParam().tab) turnTo(GetParam().tab);
        if (GetParam().opener) press(GetParam().opener);
    }
    // Saves the settings as at the end of a session and joins their raw bytes, so a text can be
    // searched for without knowing where it would be stored.
    static Text savedLayout() {
        saveAllSettings();
        vector<nv::bytes> blobs;
        saveSettings(blobs);
        Text all;
        for (const nv::bytes& blob : blobs) all.append(blob.begin(), blob.end());
        return all;
    }

    // The order of these two matters: console is initialized by handing log to cout, so log must
    // exist first. rdbuf() returns the previous buffer, which the destructor puts back.
    TextBuffer log;
    streambuf* const console = cout.rdbuf(&log);
};

TEST_P(TypedSecret, IsMaskedAndReachesOnlyTheRouter) {
    const Text secret = "tell-nobody", field = GetParam().field;
    installAddon("secure");
    logIn();
    openForm();
    enter(field, secret);
    // Drawing has to settle first, or the picture could still show the text from before.
    const auto looks = [&] {
        testdesk::settle();
        return testdesk::window(front()->getHandle()).pixels;
    };
    const auto before = looks();
    // Eleven letters, as many as in "tell-nobody". If the field showed its real characters, the
    // two pictures would differ.
    enter(field, "QQQQQQQQQQQ");
    EXPECT_TRUE(looks() == before) << "any text of that length looks the same";
    enter(field, secret);
    // The title of the box doesn't matter here. The router may refuse the request, and then the
    // box must be answered before the form can be opened again.
    refusalOf(GetParam().sender);
    // Searches the flattened bytes of the requests, so it doesn't matter which field carries the
    // secret. This also shows that the secret was really sent, without which the searches below
    // would mean little.
    EXPECT_TRUE(std::ranges::any_of(router.asked, [&](const DemoRouter::Asked& request) {
        nv::bytes flat;
        request.message.flatten(flat);
        return Text(flat.begin(), flat.end()).find(secret) != Text::npos;
    }));

    openForm();
    EXPECT_EQ(textOf(field), "");
    // Typed again so that the layout is saved while the secret stands in an open form.
    enter(field, secret);
    EXPECT_EQ(savedLayout().find(secret), Text::npos);
    EXPECT_EQ(log.text.find(secret), Text::npos);
}

// Where opener and sender are the same, the first press opens the form and the second sends it.
// Change Password for oneself needs neither tab nor opener.
INSTANTIATE_TEST_SUITE_P(In, TypedSecret,
                         testing::Values(Secret{"Password", nullptr, nullptr, "Old Password", "Change"},
                                         Secret{"Users", nullptr, "Add", "Password", "OK"},
                                         Secret{"Users", "SSH Private Keys", "Import SSH Private Key",
                                                "Passphrase", "Import SSH Private Key"},
                                         Secret{"Certificates", nullptr, "Import", "Passphrase", "Import"},
                                         Secret{"Certificates", nullptr, "Decrypt", "Passphrase",
                                                "Decrypt"}));

} // namespace
