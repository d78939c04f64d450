// Quick Set: one form that sets a small router up.
#include "menus/interfaces/quickset.h"

#include "menus/menus.h"

// A mode's number is also the number of the capability bit by which the router says, at the login, that it
// supports that mode.
enum : unsigned { station, accessPoint, noMode = noID };

static unsigned* quickSetPath() { return path(120, 1); }

SContextMenu& quickSetButton(const char* label, const char* commandName) {
    return scontextMenu(label).open(nullptr, "Quick Set", commandName ? commandName : label);
}

// clang-format off
static SAutoset& mode() {
    return sautoset("Quick Set") | question("Warning: conectivity could be lost while changing modes. Are you sure?") | wrapping(
        senum().id(1_u32) | def(noMode) | inTitle | unit("Quick Set") | values(enumfilter({"CPE", "AP"}, {
            {station,     createCapsPredicate(station)},
            {accessPoint, createCapsPredicate(accessPoint)},
        })));
}

static SlotCondition& inMode(const char* name, unsigned which) {
    return scond(name).on("Quick Set", createEqualPredicate(which)) | hideViews;
}

static CItem& form() {
    return citem("Quick Set").path(quickSetPath()) | with({
        sgridCell(),
        mode(),
        snumber("connected").id(201_bool)            | hidden | readOnly,
        stationInfo()                                | when("cpe"),
        accessPointRadio()                           | when("ap"),
        stationScan()                                | when("cpediscon"),
        stationLink()                                | when("cpeconn"),

        sgridCell(),
        stationNetwork().id(2_message)               | when("cpe"),
        accessPointNetwork().id(3_message)           | when("ap"),
        stab("System")                               | heading,
        sstring("Router Identity").id(400_string),
        snumber("Admin").id(401_u32)                 | hidden | readOnly,
        sbool("Has Password").id(402_bool)           | hidden | readOnly,
        stoolbar()                                   | when("haspwd") | with({
            scontextMenu("Password...").open("System", "Users", "Change Password").link("Admin", "User", conv_u32_u32),
        }),
        spassword("Password").id(403_string)         | when("nopwd") | whileAskedFor,
        spassword("Confirm Password").id(404_string) | when("nopwd") | whileAskedFor,
        sfile("Upgrade")                             | when("mipsbe"),
        stoolbar() | with({scontextMenu("Apply Configuration") | noButton}),
        stoolbar() | with({scontextMenu("Reset Configuration").open("System", "Reset Configuration", "Reset Configuration")}),

        inMode("cpe", station),
        inMode("ap", accessPoint),
        inMode("cpeconn", station).on("connected", createEqualPredicate(true)),
        inMode("cpediscon", station).on("connected", createEqualPredicate(false)),
        scond("haspwd").on("Has Password", createTruePredicate()) | hideViews,
        scond("nopwd").on("Has Password", createFalsePredicate()) | hideViews,
        scond("mipsbe").on(createArchPredicate("mipsbe"))         | omitUnless,
    });
}

static CDoit& quickSetCommand(const char* name, unsigned number, SlotRows arguments = {}) {
    return cdoit(name).path(quickSetPath()) | command(number) | unlisted | with(arguments);
}

IService* quickSetService() {
    return CService("Quick Set", "Quick Set", 10)
        .on(createAnyPredicate({createCapsPredicate(station), createCapsPredicate(accessPoint)}))
        .add(form())
        .add(quickSetCommand("Connect",         1, {sstring("SSID").id(300_string),
                                                    snumber("WPA").id(302_bool),
                                                    sstring("WPA Password").id(301_string),
                                                    snumber("WDS").id(303_bool),
                                                    snumber("Bridge").id(304_bool)}))
        .add(quickSetCommand("Disconnect",      2))
        .add(quickSetCommand("DHCP Renew",      3))
        .add(quickSetCommand("DHCP Release",    4))
        .add(quickSetCommand("PPPoE Reconnect", 6))
        .add(quickSetCommand("Copy To ACL",     7, {smacAddress("MAC Address").id(1_raw)}))
        .service();
}
// clang-format on
