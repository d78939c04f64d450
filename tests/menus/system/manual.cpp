/*
 * Checks that the Manual window hands the router's address to the desktop's opener, and what it
 * reports. The opener is a script named xdg-open in a scratch folder, and PATH leads to that
 * folder alone. The script runs as a process of its own, so the tests wait for its file or for the
 * status.
 */
#include "api/login/login.h"
#include "tests/menus/menutest.h"
#include "tests/scratchfolder.h"

namespace {

// The desktop's opener is a script that writes down what it was given.
class Manual : public MenuTest {
protected:
    // The default notes the number of arguments and the first one, which shows whether the address
    // arrived whole.
    void installOpener(int exitCode, const Text& noted = "$# $1") {
        const Text script =
            "#!/bin/sh\necho \"" + noted + "\" >" + folder / "opened" + "\nexit " + std::to_string(exitCode);
        std::filesystem::permissions(folder.write("xdg-open", script), std::filesystem::perms::owner_all);
    }

    const ScratchFolder folder;
    // Needs the folder, so it is declared after it. Until an opener is installed there, none can
    // be found.
    const ScopedVariable path{"PATH", folder.path};
};

TEST_F(Manual, OpensOnAClickAndTellsOfFailures) {
    // The address is full of characters that a shell would act on. It must arrive as one unchanged
    // argument.
    router.manualAddress = "https://192.0.2.1/a;b?$(c)&'d";
    open("Manual");
    EXPECT_EQ(status(), "");
    EXPECT_FALSE(find("Back")->isEnabled() || find("Forward")->isEnabled());
    press("TOC");
    EXPECT_EQ(status(), "Could not open the desktop's browser");

    installOpener(0);
    press("TOC");
    EXPECT_TRUE(testdesk::waitUntil(
        [&] { return readFile(folder / "opened") == "1 https://192.0.2.1/a;b?$(c)&'d\n"; }));
    EXPECT_EQ(status(), "Handed to the desktop's browser");

    std::filesystem::remove(folder / "xdg-open");
    installOpener(3);
    press("TOC");
    // The exit code is known only when the script has ended, so the failure shows later than the
    // press.
    EXPECT_TRUE(testdesk::waitUntil([&] { return status() == "Could not open the desktop's browser"; }));
}

TEST_F(Manual, OpensWithoutTheAddonsOfTheClient) {
    const ScopedVariable addons{"LD_PRELOAD", "libm.so.6"}, browser{"BROWSER", "mine"};
    // The shell writes none only if the variable is unset, not if it is empty. BROWSER must come
    // through unchanged.
    installOpener(0, "${LD_PRELOAD-none} $BROWSER");
    open("Manual");
    press("TOC");
    ASSERT_TRUE(testdesk::waitUntil([&] { return !readFile(folder / "opened").empty(); }));
    EXPECT_EQ(readFile(folder / "opened"), "none mine\n");
}

TEST_F(Manual, OpensOnlyWebAddresses) {
    logIn();
    // Seven characters and 248 make 255, the longest address that is opened. One more is refused.
    const Text longest = "http://" + Text(248, 'a');
    const std::pair<Text, bool> cases[] = {
        {"HTTP://a", true},     {longest, true},       {longest + "a", false}, {"http://", false},
        {"file:///etc", false}, {"--help", false},     {"http://a b", false},  {"http://\xe9", false},
        {"http://a\n", false},  {"x:http://a", false}, {"https", false},       {"", false}};
    for (const auto& [address, opens] : cases) {
        router.manualAddress = address.c_str();
        // The address comes with the preferences, so they are loaded again for each case.
        getLogin()->loadPreferences(bindFunction([](IEvent*) {}));
        talk();
        open("Manual");
        EXPECT_EQ(find("TOC")->isEnabled(), opens) << address;
        EXPECT_EQ(find("The router names no manual") != nullptr, address.empty());
        close();
    }
}

TEST_F(Manual, CanBeSwitchedOffByTheRouter) {
    router.manualAddress = "disabled";
    logIn();
    EXPECT_EQ(launcher().find("Manual"), Text::npos);
}

} // namespace
