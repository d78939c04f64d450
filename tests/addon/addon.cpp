// The library as it is loaded, with an add-on that was linked against nothing else.

#include <dlfcn.h>

#include "api/container/iobjectmap.h"
#include "api/object/iobject.h"
#include "app/constructors.h"
#include "app/entry.h"
#include "gen/service/cservice.h"
#include "gen/service/typeservice.h"
#include "menus/shared/interfaces.h"
#include "tests/app/sessiontest.h"

// In place of the host's options.
static string routerPort;
void setRunOption(const string&, const string& value) { routerPort = value; }
string getRunOption(const string& name) { return name == "rport" ? routerPort : string(); }

namespace {

using Addon = SessionTest;

constexpr std::uint32_t beaconColor = 0xab00cd;
constexpr int beaconPixels = 77;

// Counts exact matches on the whole screen; the division drops a beacon that is partly hidden: 154
// pixels are 2, 153 are 1.
int countBeacons() {
    testdesk::settle();
    return std::ranges::count(testdesk::screen().pixels, beaconColor) / beaconPixels;
}

int heightOfBitmap(HMODULE module, unsigned number) {
    auto* info = static_cast<const BITMAPINFO*>(LockResource(FindResourceA(module, number, RT_BITMAP)));
    return info ? info->bmiHeader.biHeight : 0;
}

// Searches depth first through all descendants; the window's own text does not count.
bool shows(IWindow* window, const string& text) {
    for (IWindow* child = window->getChild(nullptr); child; child = window->getChild(child))
        if (child->getText() == text || shows(child, text)) return true;
    return false;
}

// The beacons in the rows of a menu, once there are that many.
int countBeaconsIn(const char* entry, int awaited) {
    // A wait that runs out is no failure here: the count is taken anew, so the caller sees too few
    // as well as too many. Destroying the window keeps its beacons out of the next count.
    IWindowProducer* menu = getService(nullptr, entry);
    openWindow(menu, nullptr);
    testdesk::waitUntil([=] { return countBeacons() >= awaited; });
    const int count = countBeacons();
    getOpenedWindow(menu, nullptr)->destroy();
    return count;
}

TEST_F(Addon, BringsAMenuAKindOfInterfaceAndPicturesOfItsOwn) {
    // Loading runs registerAddon(), so this must come before runConstructors().
    void* library = dlopen(EXAMPLE_ADDON, RTLD_NOW);
    ASSERT_TRUE(library) << dlerror();
    EXPECT_TRUE(hasAddon("example"));

    constexpr sample::Text interfaceName{0x10006};
    // 900 is the add-on's radioLinkKind, and 1001 is the id of its Beacon field.
    constexpr sample::Number kind{0x10001}, beacon{1001};
    Section& interfaces = router.add({.path = {20, 0}, .name = "interface"});
    const unsigned radioID = router.insert(interfaces, {interfaceName("radio1"), kind(900), beacon(2)});
    runConstructors();
    start();
    ASSERT_TRUE(waitForMainWindow());

    // The add-on's menu holds two kinds, both with beaconIcon.
    EXPECT_EQ(countBeaconsIn("Beacons", 2), 2)
        << "none on the client's own button, whose icon has that number";
    EXPECT_EQ(countBeaconsIn("Interfaces", 1), 1);

    IObject* radio = getObjectMap(ifacePath())->find(radioID);
    ASSERT_TRUE(radio);
    openWindow(radio, nullptr);
    IWindow* form = getOpenedWindow(radio, nullptr);
    ASSERT_TRUE(form);
    EXPECT_EQ(form->getText(), "Radio Link <radio1>");
    EXPECT_TRUE(testdesk::waitUntil([=] { return shows(form, "south"); }));

    // dlsym() finds the plain name because the add-on declares the function extern "C".
    const HMODULE module = reinterpret_cast<HMODULE (*)()>(dlsym(library, "exampleModule"))();
    // Number 305 exists in both modules, and the height tells whose bitmap was found; null stands
    // for the client.
    EXPECT_EQ(heightOfBitmap(module, 305), 3);
    EXPECT_GT(heightOfBitmap(nullptr, 305), 3);
    EXPECT_EQ(LoadImageA(module, 2101, IMAGE_ICON, 16, 16, 0), 0u)
        << "the client's pictures are not the add-on's";
}

} // namespace
