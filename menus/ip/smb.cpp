// IP > SMB: the folders that the router shares, and with whom.
#include "gen/menu.h"
#include "menus/menus.h"
#include "menus/shared/interfaces.h"

// clang-format off
static CItem& settings() {
    return citem("Settings").path(122, 1) | title("SMB Settings") | with({
        sbool("Enabled").id(1_bool),
        sstring("Domain").id(2_string),
        sstring("Comment").id(3_string),
        sbool("Allow Guests").id(4_bool),
        smultiNumber("Interfaces").id(5_u32s) | of(senum() | values(defenum(ifacePath(), 0, "all"))),
    });
}

static CMap& shares() {
    return cmap("Shares").path(122, 3) | with({
        sstring("Name").id(1_string)      | nonEmpty | width(100),
        sstring("Directory").id(2_string) | optional | width(100),
        snumber("Max Sessions").id(3_u32) | def(10) | width(80),
        senable(), scomment(), spreset(),
    }) | named("SMB Share", "Name", "share");
}

static CMap& users() {
    return cmap("Users").path(122, 2) | with({
        sstring("Name").id(1_string)     | nonEmpty | width(100),
        ssecret("Password").id(2_string) | width(100),
        sbool("Read Only").id(3_bool)    | width(60),
        senable(), spreset(),
    }) | named("SMB User", "Name", "user");
}
// clang-format on

IService* smbService() {
    return CService("IP", "SMB", "SMB", 500).add(settings()).add(shares()).add(users()).service();
}
