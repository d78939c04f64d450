// Packages and Auto Upgrade: the router's software, and where newer versions come from.
#include "gen/menu.h"
#include "menus/menus.h"
#include "menus/shared/icons.h"

// clang-format off
static CType& installed() {
    enum { unschedule = 1, uninstall = 2, disable = 3, enable = 4, downgrade = 9 };
    return cmap("Package List").path(21) | readOnly | treeOn("bundle") | icon(packageIcon) | with({
        sstring("Name").id(1_string)    | width(100),
        sstring("Version").id(2_string) | width(80),
        sdate("Build Time").id(3_u32)   | width(125),
        snumber("bundle").id(6_u32)     | hidden,
        senum("Scheduled").id(7_u32)    | optional | width(150)
                                        | values({"", "scheduled for uninstall", "scheduled for disable", "scheduled for enable"}),
        senable(),
        sdoit("Enable")                 | command(enable),
        sdoit("Disable")                | command(disable),
        sdoit(),
        sdoit("Uninstall")              | command(uninstall),
        sdoit("Unschedule")             | command(unschedule),
        sdoit(),
        sdoit("Downgrade").path(24)     | command(downgrade) | noObject | title("Confirm Reboot") | failText("Couldn't downgrade")
                                        | question("To downgrade, router needs to be rebooted, reboot?"),
    }) | named("Package", "Name");
}

static CType& available() {
    enum { lookAgain = 1, downloadAll = 2, download = 6 };
    return cmap("Available Packages").path(72, 3) | readOnly | refresh(2000) | icon(packageIcon) | with({
        sipAddress("Source").id(10_be32)  | width(100),
        sstring("Name").id(100_string)    | width(100),
        sstring("Version").id(101_string) | width(80),
        senum("Status").id(104_u32)       | values({"installed", "downloaded", "downloading", "schedule", "available"}) | width(70),
        snumber("Completed").id(105_u32)  | readOnly | optional | width(60),
        sdoit("Refresh")                  | command(lookAgain) | noObject,
        sdoit("Download")                 | command(download) | failText("Could not download"),
        sdoit("Download All...")          | command(downloadAll) | typeName("Download") | with({
            sbool("Download Beta Versions").id(1_bool),
            sbool("Reboot After Download").id(2_bool),
        }),
    });
}

static CType& sources() {
    return cmap("Upgrade Package Sources").path(72, 2) | with({
        sipAddress("Address").id(10_be32) | width(100),
        sstring("User").id(11_string)     | width(100),
        spassword("Password").id(12_string),
    }) | named("Package Source", "Address");
}

static CType& mirror() {
    return citem("Mirror").path(72, 4) | title("Upgrade Mirror") | with({
        sbool("Enabled").id(200_bool),
        sipAddress("Primary Server").id(201_be32),
        sipAddress("Secondary Server").id(202_be32) | optional,
        sinterval("Check Interval").id(203_u32)     | atLeast(432),
        sseparator(),
        sstring("User").id(204_string),
        spassword("Password").id(205_string),
        sseparator(),
        sstring("Software ID").id(206_string)       | readOnly,
    });
}

IService* packagesService() { return CService("System", "Packages", "Package List", 500).add(installed()).service(); }

IService* autoUpgradeService() {
    return CService("System", "Auto Upgrade", "Auto Upgrade", 500).add(available()).add(sources()).add(mirror()).service();
}
// clang-format on
