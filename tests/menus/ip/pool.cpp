/*
 * Adds and edits address pools against a served list and checks both the window and the messages
 * sent. Ranges travel as a flat list of addresses, two for each range, however they were typed.
 * The second test makes sure that a save loses nothing the form can't offer by itself.
 */
#include "base/address.h"
#include "tests/menus/ip/iptest.h"

namespace {

using namespace sample;
using PoolMenu = IpTest;

const Path poolsPath{84, 2};
constexpr sample::Text name{10};
constexpr Addresses ranges{11};
constexpr Number nextPool{12};

TEST_F(PoolMenu, ANewPoolHasANameAndARangeAndMayLeadToAnother) {
    serveList(poolsPath, {{name("office"), ranges({"192.0.2.10", "192.0.2.99"})}});
    open("IP", "Pool");
    EXPECT_EQ(cell("office", "Addresses"), "192.0.2.10-192.0.2.99");
    EXPECT_EQ(cell("office", "Next Pool"), "none");
    add();
    EXPECT_EQ(textOf("Name"), "pool1");
    enter("Addresses", "10.0.0.5-10.0.0.9");
    enter("Addresses", "10.0.1.0/24", 1);
    EXPECT_EQ(choices("Next Pool"), "none, office");
    choose("Next Pool", "office");
    enter("Name", "");
    expectRefused("Name");
    enter("Name", "guests");
    press("OK");
    const nv::message added = lastAsked(poolsPath, CMD_ADDOBJ);
    EXPECT_TRUE(added.includes({ranges({"10.0.0.5", "10.0.0.9", "10.0.1.0", "10.0.1.255"})}));
    EXPECT_EQ(cell("guests", "Next Pool"), "office");
}

TEST_F(PoolMenu, ASaveKeepsMoreRangesThanCanBeAddedAndANextPoolThatIsUnknown) {
    vector<Ip> many;
    for (unsigned i = 1; i <= 2 * 31; ++i) many.push_back(ip4Swapped(10 << 24 | i));
    // No pool has the id 77, so the form has no name for it and must still send it back as it
    // came.
    serveList(poolsPath, {{name("office"), ranges(many), nextPool(77)}});
    open("IP", "Pool");
    openRow("office");
    enter("Name", "staff");
    testdesk::stroke(VK_RETURN);
    talk();
    EXPECT_TRUE(lastAsked(poolsPath, CMD_SETOBJ).includes(Fields{name("staff"), ranges(many), nextPool(77)}));
}

} // namespace
