/*
 * Adds a UPnP interface and checks that the forced address can be entered only once it is
 * external.
 */
#include "tests/menus/ip/iptest.h"

namespace {

using namespace sample;
using UpnpMenu = IpTest;

TEST_F(UpnpMenu, OnlyAnExternalInterfaceCanForceItsAddress) {
    const Path path{28, 0};
    // Settings and interfaces share one path, which is served both as an item and as a list.
    serveItem(path, {});
    serveList(path);
    open("IP", "UPnP");
    press("Interfaces");
    add();
    EXPECT_FALSE(find("unknown"));
    EXPECT_FALSE(isEditable("Forced External IP"));
    press("external");
    enter("Forced External IP", "203.0.113.7");
    press("OK");
    EXPECT_TRUE(
        lastAsked(path, CMD_ADDOBJ).includes(Fields{Number{2}(1), Flag{3}, Address{4}("203.0.113.7")}));
}

} // namespace
