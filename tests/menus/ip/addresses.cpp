#include "tests/menus/menutest.h"

namespace {

using namespace sample;

const Path path{20, 1};
constexpr Address address{1}, network{2}, netmask{3};
constexpr Number interface { 10 };

class AddressesMenu : public MenuTest {
protected:
    // Doesn't look at the outcome, since OK may lead to a new row or to a message box; the caller
    // checks which.
    void addAddress(const Text& text) {
        add();
        enter("Address", text);
        press("OK");
    }
};

TEST_F(AddressesMenu, AnAddressIsAddedChangedAndRemoved) {
    open("IP", "Addresses");
    EXPECT_EQ(columns(), "Address, Network, Interface");
    add();
    enter("Address", "10.0.0.1/8");
    choose("Interface", "ether2");
    // The network is left empty here, and the window fetches the new object once to learn what it
    // became.
    EXPECT_EQ(textOf("Network"), "");
    press("OK");
    const nv::message added = lastAsked(path, CMD_ADDOBJ);
    EXPECT_EQ(address.of(added), Ip("10.0.0.1")) << "it keeps its host bits";
    EXPECT_EQ(netmask.of(added), Ip("255.0.0.0"));
    EXPECT_EQ(asked(path, CMD_GETOBJ).size(), 1u) << "for what the router has filled in";
    EXPECT_EQ(cell("10.0.0.1/8", "Interface"), "ether2");

    openRow("10.0.0.1/8");
    EXPECT_EQ(windows(), "Address <10.0.0.1/8>, Address List");
    enter("Network", "10.0.0.7");
    press("Disable");
    answer("Yes");
    press("OK");
    EXPECT_EQ(cell("10.0.0.1/8", "Network"), "10.0.0.7");
    EXPECT_EQ(flags("10.0.0.1/8"), "disabled");

    select("10.0.0.1/8");
    press("Remove");
    EXPECT_FALSE(hasRow("10.0.0.1/8"));
}

TEST_F(AddressesMenu, WithoutAPrefixItIsASingleHost) {
    open("IP", "Addresses");
    addAddress("10.0.0.1");
    EXPECT_EQ(netmask.of(lastAsked(path, CMD_ADDOBJ)), Ip("255.255.255.255"));
    // The full netmask is shown without a prefix, so the row reads just as it was typed.
    EXPECT_TRUE(hasRow("10.0.0.1"));
}

TEST_F(AddressesMenu, ZeroIsRefused) {
    open("IP", "Addresses");
    addAddress("0.0.0.0/0");
    EXPECT_TRUE(box().starts_with("Wrong Address|")) << box();
    answer("OK");
    EXPECT_TRUE(asked(path, CMD_ADDOBJ).empty());
}

TEST_F(AddressesMenu, ADynamicOneIsOnlyToBeRead) {
    // Goes straight into the router's section, past the window, and with the dynamic flag set.
    router.insert(*router.objects.find(path, false),
                  {address("10.9.9.9"), netmask("255.0.0.0"), network("10.0.0.0"), interface(1), dynamic});
    open("IP", "Addresses");
    select("10.9.9.9/8");
    press("Remove");
    // Removal may be turned down with a box or simply do nothing. Both are accepted, but a box has
    // to be closed before the row is opened.
    if (findMessageBox()) answer("OK");
    EXPECT_TRUE(hasRow("10.9.9.9/8"));
    openRow("10.9.9.9/8");
    EXPECT_FALSE(isEditable("Address"));
    EXPECT_EQ(textOf("Interface"), "ether1");
}

} // namespace
