// Users: who may log in, with which rights, and who is logged in now.
#include "menus/system/users.h"

#include "api/message/protocol.h"
#include "api/object/iobject.h"
#include "menus/files/files.h"
#include "menus/menus.h"
#include "menus/system/common.h"

static constexpr int fullRightsIcon = 2320, userIcon = 2201, remoteUserIcon = 2321;

static unsigned* groupPath() { return path(13, 2); }
static unsigned* skinPath() { return path(13, 8); }

static CIconList& userIcons() {
    return createIconList().add(fullRightsIcon, 0).add(userIcon, 1).add(remoteUserIcon, 2);
}

// clang-format off
static CType& policies() {
    return cmap().path(policyPath()) | autoStart | with({
        sstring("Name").id(1_string) | tag(commentAttribute), // a slot with this tag becomes the type's alias
        sstring("Alias").id(2_string),
        snumber("Type").id(3_u32),
    }) | named("", "Alias");
}

static CType& users() {
    return cmap("Users").path(userPath()) | autoStart | refetchEach | icons(userIcons()) | iconOn("Type") | with({
        objectID(),
        sstring("Name").id(1_string)                | width(70),
        senum("Group").id(2_u32)                    | values(groupPath()) | width(50),
        smulti("Allowed Address").id(16_messages)   | of(eitherNetwork(snetwork().id(1_be32, 2_be32), snetwork6().id(3_addr6, 4_u32))) | width(160),
        sseparator()                                | when("new"),
        spassword("Password").id(29_string)         | untilAdded | when("new"),
        spassword("Confirm Password").id(30_string) | untilAdded | when("new"),
        senable(), scomment(),
        scontextMenu("Password...").open("System", "Users", "Change Password").link(nullptr, "User") | when("exist"),
        snumber("Type").id(18_u32)                  | hidden,

        scond("new").on("id", createEqualPredicate(noID))      | hideViews,
        scond("exist").on("id", createNotEqualPredicate(noID)) | hideViews,
    }) | named("User", "Name", "user");
}

// The hidden slot "User" says whose password is changed; only the button "Password..." that opens this form
// fills it in. Sent with empty fields, the form removes the user's password.
static CType& changePassword() {
    return citem("Change Password").path(userPath()) | setCommand(changePasswordCommand) | alwaysSent
        | unlisted | neverReopens | with({
        senum("User").id(0xfe0001_u32) | hidden | values(userPath()),
        spassword("New Password").id(3_string),
        spassword("Confirm Password").id(22_string),
    });
}

static CType& authentication() {
    return citem("AAA").path(13, 5) | title("Login Authentication & Accounting") | with({
        sbool("Use RADIUS").id(1_bool),
        sbool("Accounting").id(2_bool),
        sinterval("Interim Update").id(3_u32)     | optional,
        senum("Default Group").id(4_u32)          | values(groupPath()),
        smultiNumber("Exclude Groups").id(5_u32s) | of(senum() | values(groupPath())),
    });
}

static CType& groups() {
    return cmap("Groups").path(groupPath()) | autoStart | icon(userIcon) | with({
        sstring("Name").id(1_string)      | width(80),
        sset("Policies").id(2_u32, 3_u32) | values(policyPath()) | width(300),
        sseparator(),
        senum("Skin").id(5_u32)           | values(skinPath()) | width(80),
        sflag("System", 'S').id(4_bool),
        scomment(),
    }) | named("Group", "Name", "group");
}

static CType& skins() {
    return cmap("Skins").path(skinPath()) | unlisted | with({
        sstring("Name").id(0xfe0010_string) | width(100),
    }) | named("Skin", "Name", "skin");
}

static CMap& keyList(const char* name, unsigned* keyPath) {
    return cmap(name).path(keyPath) | readOnly | removable | onlyIf(createAddonPredicate("secure")) | with({
        sstring("User").id(3_string)      | width(100),
        sstring("Key Owner").id(4_string) | width(100),
    });
}

static SString& keyUser() { return sstring("User").id(3_string) | nonEmpty | def("admin"); }

static CType& sshKeys() {
    return keyList("SSH Keys", path(8, 1)) | with({
        sdoit("Import SSH Key") | command(CMD_ADDOBJ) | with({
            keyUser(),
            sstring("Key File").id(11_string) | values(filePath()),
        }),
    });
}

static CType& sshPrivateKeys() {
    return keyList("SSH Private Keys", path(8, 3)) | with({
        sdoit("Import SSH Private Key") | command(CMD_ADDOBJ) | resetOnOpen | with({
            keyUser(),
            sstring("Public Key File").id(11_string)  | values(filePath()),
            sstring("Private Key File").id(12_string) | values(filePath()),
            ssecret("Passphrase").id(13_string),
        }),
    });
}

static constexpr const char* waysIn[] = {
    "unknown", "gradek", "local", "telnet", "ftp", "web", "ssh", "mac-telnet", "bandwidth-test", "api", nullptr};

static CType& activeUsers() {
    return cmap("Active Users").path(13, 4) | readOnly | icons(userIcons()) | iconOn("Type") | with({
        sstring("Name").id(2_string)           | width(80),
        sdate("At").id(1_u32)                  | width(150),
        eitherAddress("From", 3_be32, 7_addr6) | width(160),
        senum("Via").id(4_u32)                 | values(waysIn) | width(80),
        senum("Group").id(8_u32)               | values(groupPath()) | width(80),
        snumber("Type").id(6_u32)              | hidden,
    }) | named("Active User", "Name");
}

IService* usersService() {
    return CService("System", "Users", "User List", 500)
        .add(policies()).add(users()).add(changePassword()).add(authentication()).add(groups()).add(skins())
        .add(sshKeys()).add(sshPrivateKeys()).add(activeUsers()).service();
}
// clang-format on
