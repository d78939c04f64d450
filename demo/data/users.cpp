// Who may use the router, and for what. The list of active users is filled by demo/login.cpp.
#include "demo/data/office.h"

namespace sample {
namespace {

// Calling a field with a value makes a field for a row, `of` reads it from a message, and `set`
// writes it into one. The number in braces is the field's key in the message.
constexpr Text name{1};
constexpr Number group{2}, kind{18};
constexpr unsigned admin = 1;
// The ids of the rows in the group list, so write is 3. Users and the login settings refer to a
// group by its id, and acceptUser recognises the full group by it.
enum : unsigned { full = 1, read, write };
enum : unsigned { almighty, ordinary }; // the kinds

const Answer mistyped{ERROR_FAILED, "the passwords are not the same"};

// A policy's number is the position of its bit in a user's rights. `wayIn` marks the policies that allow a
// way of logging in, which don't apply to scripts.
enum Use : unsigned { forAll, wayIn };
Fields policy(unsigned number, const char* called, Use use) {
    constexpr Text alias{2};
    constexpr Number type{3};
    return {id(number), name(called), alias(called), type(use)};
}

// Bit n stands for policy n, and bit 0 is unused because the policies count from 1. Denied is the
// complement over the whole number, so allowing 0x7ffe denies 0xffff8001.
Fields allowing(unsigned bits) {
    constexpr Number allowed{2}, denied{3};
    return {allowed(bits), denied(~bits)};
}

Answer acceptUser(DemoRouter& router, Section& users, unsigned id, nv::message& user) {
    constexpr Text password{29}, repeated{30};
    // An edited user may keep its name, so a namesake is refused only if it has another id.
    const unsigned namesake = users.find(name(name.of(user)));
    if (namesake != noID && namesake != id) return {ERROR_EXISTS, "there is a user of that name"};
    // The group decides the kind, whatever the message says: group 1 gives kind 0, and groups 2
    // and 3 give kind 1.
    kind.set(user, group.of(user) == full ? almighty : ordinary);
    // An id that is already in the list means an edit, which leaves the password alone. For a new
    // user the two entries are compared first, so a mistyped pair stores nothing.
    if (users.has(id)) return {};
    if (password.of(user) != repeated.of(user)) return mistyped;
    router.passwordOf(id) = password.of(user);
    return {};
}

// A request without a user's id changes the password of the user who sent it, and must have the old password.
Answer changePassword(DemoRouter& router, Section&, const Request& request) {
    // A change carries the new password in 3 and its repetition in 22, unlike a new user's
    // message, which has them in 29 and 30.
    constexpr Text old{27}, password{3}, repeated{22};
    // Leaving out the id is what makes a change one's own. A request that names an id needs the
    // write policy instead of the old password, even if the id is the sender's.
    const bool isOwn = request.id() == noID;
    const unsigned user = isOwn ? request.session.userID : request.id();
    // `false` asks for the list of users, because the password item has the same path.
    const ObjectState known = router.objects.find(request.path, false)->get(user);
    if (!known.exists) return {ERROR_UNKNOWNID};
    if (!isOwn && !router.may(request.session, DemoRouter::writePolicy)) return {ERROR_NOTALLOWED};
    if (isOwn && old.of(request.fields) != router.passwordOf(user))
        return {ERROR_FAILED, "the old password is wrong"};
    if (password.of(request.fields) != repeated.of(request.fields)) return mistyped;
    router.passwordOf(user) = password.of(request.fields);
    router.log("password of user " + name.of(known.fields) + " changed by " + request.session.user);
    return {};
}

// Keys come from files, and are named for them.
constexpr Text keyUser{3}, keyOwner{4}, keyFile{11}, passphrase{13};
// Serves both lists of keys. The file has only to have contents in the FileStore, which are not
// looked at here. Its name becomes the owner, so a key from "me.pub" is owned by "me.pub".
Answer importKey(DemoRouter& router, Section&, unsigned, nv::message& key) {
    if (!router.files->read(keyFile.of(key))) return {ERROR_FAILED, "no such file"};
    keyOwner.set(key, keyFile.of(key));
    return {};
}

// clang-format off
void addGroups(DemoRouter& router) {
    router.add({.path = {13, 3}, .name = "policy"}, {
        policy(1, "local", wayIn),   policy(2, "telnet", wayIn),  policy(3, "ssh", wayIn),        policy(4, "ftp", forAll),
        policy(5, "reboot", forAll), policy(6, "read", forAll),   policy(7, "write", forAll),     policy(8, "policy", forAll),
        policy(9, "test", forAll),   policy(10, "gradek", wayIn), policy(11, "password", forAll), policy(12, "web", wayIn),
        policy(13, "sniff", forAll), policy(14, "sensitive", forAll),
    });

    enum : unsigned { usual = 1, simple };
    router.add({.path = {13, 8}, .name = "skin"}, {{id(usual), listedName("default")}, {id(simple), listedName("simple")}});

    constexpr Number skin{5};
    constexpr Flag builtIn{4};
    // 0x1e4e has the bits 1, 2, 3, 6, 9, 10, 11 and 12, so the read group lacks ftp, reboot,
    // write, policy, sniff and sensitive. 0x7eee lacks the bits 4 and 8, which are ftp and policy.
    router.add({.path = {13, 2}, .name = "group"}, {
        {id(full),  name("full"),  allowing(0x7ffe), skin(usual), builtIn},
        {id(read),  name("read"),  allowing(0x1e4e), skin(usual), builtIn},
        {id(write), name("write"), allowing(0x7eee), skin(simple), comment("all but the users")},
    });

    constexpr Flag usesRadius{1}, accounting{2};
    constexpr Number interimUpdate{3}, defaultGroup{4};
    constexpr Numbers excluded{5};
    router.add({.path = {13, 5}, .name = "login settings", .kind = Section::item}, {
        {usesRadius(false), accounting, interimUpdate(5 * minute), defaultGroup(read), excluded({full})},
    });
}

} // namespace

void addUsers(DemoRouter& router) {
    addGroups(router);

    constexpr NestedList allowedFrom{16};
    constexpr Address network{1}, mask{2};
    constexpr Address6 network6{3};
    constexpr Number prefixLength{4};
    // The first row fixes its id at 1, because passwordOf tells the admin by that number.
    router.add({.path = {13, 1}, .name = "user", .secrets = {29, 30}, .accept = acceptUser}, {
        {id(admin), name("admin"), group(full), kind(almighty), allowedFrom({}), comment("system default user")},
        {name("guest"), group(read), kind(ordinary), allowedFrom({})},
        {name("helper"), group(write), kind(ordinary), disabled,
         allowedFrom({{network("192.0.2.0"), mask("255.255.255.0")}, {network6("2001:db8::"), prefixLength(32)}})},
    });
    // 0x800 is 1 << 11, the bit of the policy called password.
    constexpr unsigned setPassword = 3, passwordPolicy = 0x800;
    router.add({.path = {13, 1}, .name = "password", .kind = Section::item, .setCommand = setPassword,
                .commands = {{setPassword, changePassword, passwordPolicy}}}, {Fields()});
    router.add({.path = {13, 4}, .name = "active user", .access = Section::readOnly});

    constexpr unsigned imported = Section::addable | Section::removable;
    router.add({.path = {8, 1}, .name = "ssh key", .access = imported, .accept = importKey}, {
        {keyUser("admin"), keyOwner("admin@laptop")},
    });
    router.add({.path = {8, 3}, .name = "private ssh key", .access = imported, .secrets = {passphrase.number}, .accept = importKey}, {
        {keyUser("admin"), keyOwner("admin@Demo")},
    });
}
// clang-format on

} // namespace sample

// The admin's password has a member of its own, and the others are kept by user id. The result is
// a reference: acceptUser and changePassword store through it, and login compares with it.
string& DemoRouter::passwordOf(unsigned user) { return user == sample::admin ? password : passwords[user]; }

// Both places must be emptied, since passwordOf takes the admin's password from one and the rest
// from the other.
void DemoRouter::forgetPasswords() {
    password = "";
    passwords.clear();
}
