#include "app/launcher/launcher.h"

#include "api/routing/proxy.h"
#include "app/application.h"
#include "app/launcher/launcherwindow.h"
#include "tests/print.h"
#include "tests/wtk/widgettest.h"
#include "wtk/winmgr/messagebox.h"

namespace {

string picked; // by the user, one name after the other

// A row that an add-on brings, which may hold another.
class AddonEntry : public IMenuEntry {
public:
    AddonEntry(const string& name, IMenuEntry* inner) : name(name), inner(inner) {}
    string getName() override { return name; }
    unsigned getNumber() override { return 0; }
    unsigned count() override { return inner != nullptr; }
    IMenuEntry* child(unsigned i) override { return i ? nullptr : inner.get(); }
    void activate() override { picked += name; }

private:
    const string name;
    const Reference<IMenuEntry> inner;
};

string listNames(IMenuEntry* group) {
    string names;
    for (unsigned i = 0; i < group->count(); ++i) names += group->child(i)->getName() + " ";
    return names;
}

class Launcher : public WidgetTest {
protected:
    LauncherWindow* const launcher = show(static_cast<LauncherWindow*>(createLauncher()), {0, 0, 150, 200});

    Launcher() { picked.clear(); }

    void add(const char* name, unsigned order) { addToLauncher(pick(name), name, order); }
    void add(const char* group, const char* name) { addToLauncherGroup(pick(name), group, name, 2); }
    static EventListener* pick(const char* name) {
        return bindFunction([=](IEvent*) { picked += name; });
    }
};

TEST_F(Launcher, KeepsItsRowsInOrderAndThoseOfItsGroupsByName) {
    add("Log", 500);
    addToLauncherGroup(pick(""), "IP", "Routes", 110);
    add("Files", 500);
    add("Interfaces", 99);
    add("Bridge", 110);
    for (const char* name : {"Bridge", "ARP", "Pool", "Log"}) add("IP", name);
    add("Files", "in a plain row");
    EXPECT_EQ(listNames(launcher->getGroup()), "Interfaces IP Bridge Log Files ");
    EXPECT_EQ(listNames(launcher->getGroup()->child(1)), "ARP Bridge Log Pool Routes ");
    EXPECT_EQ(launcher->getGroup()->child(4)->count(), 0u);
}

// Services add rows after the main window has opened.
TEST_F(Launcher, TakesTheRoomThatANewRowNeeds) {
    struct Frame : HostWindow {
        explicit Frame(IWindow* content) : HostWindow({0, 0, 10, 10}), content(content) { add(content); }
        Point computeSize(int width, int height) override { return content->computeSize(width, height); }
        void layout() override {
            if (content) content->setBounds(nullptr, getClientAreaBounds(), 0);
        }
        IWindow* content = nullptr;
    };
    const Reference<IWindow> frame = new Frame(createLauncher());
    for (const char* name : {"Log", "A name that needs more room than the others"}) {
        add(name, 1);
        const Point size = frame->getBounds().size();
        EXPECT_EQ(size, frame->computeSize(0, 0));
    }
    frame->destroy();
}

// Three levels: "Log", "IP" with "Pool" and "Routes", and an add-on's "More" with "Deep", which holds
// "Deeper".
class LauncherMouse : public Launcher {
protected:
    LauncherMouse() {
        add("Log", 1);
        add("IP", "Pool");
        add("IP", "Routes");
        addToLauncher(new AddonEntry("More", new AddonEntry("Deep", new AddonEntry("Deeper", nullptr))), 3);
        rowHeight = (launcher->computeSize(0, 0).y - 4) / 3;
    }

    // In the list that is so many levels away from the launcher, whose first rows stand beside their group.
    Point at(int row, int level = 0) const {
        const int width = level ? 150 + 126 * (level - 1) : 0;
        return {width + 40, 2 * (level + 1) + row * rowHeight + 5};
    }
    void rest(const Point& point) {
        testdesk::moveMouse(point.x, point.y);
        testdesk::advance(200);
    }
    static void click(const Point& point) { testdesk::click(point.x, point.y); }
    // What the open list at a place shows.
    static string listAt(const Point& point) {
        auto* list = dynamic_cast<LauncherList*>(IWindow::findWindowAt(point));
        return list ? listNames(list->getGroup()) : string();
    }

    int rowHeight;
};

TEST_F(LauncherMouse, OnlyAClickOpensAListAndThenRestingIsEnough) {
    rest(at(1));
    EXPECT_EQ(listAt(at(1, 1)), "");
    click(at(1));
    EXPECT_EQ(listAt(at(1, 1)), "Pool Routes ");
    testdesk::moveMouse(at(2).x, at(2).y);
    testdesk::advance(199);
    EXPECT_EQ(listAt(at(2, 1)), "Pool Routes ");
    testdesk::advance(1);
    EXPECT_EQ(listAt(at(2, 1)), "Deep ");
    rest(at(0));
    EXPECT_EQ(listAt(at(2, 1)), "");
    EXPECT_EQ(picked, "");
}

TEST_F(LauncherMouse, AReleaseOnAnEntryPicksItAndClosesEverything) {
    click(at(0));
    EXPECT_EQ(picked, "Log");
    click(at(1));
    click(at(2, 1));
    EXPECT_EQ(picked, "LogRoutes");
    EXPECT_EQ(listAt(at(1, 1)), "");

    // In one movement, through all lists
    testdesk::moveMouse(at(2).x, at(2).y);
    testdesk::press();
    rest(at(2, 1));
    EXPECT_EQ(listAt(at(2, 2)), "Deeper ");
    testdesk::moveMouse(at(2, 2).x, at(2, 2).y);
    testdesk::release();
    EXPECT_EQ(picked, "LogRoutesDeeper");
    EXPECT_EQ(listAt(at(2, 2)) + listAt(at(2, 1)), "");
    rest(at(1));
    EXPECT_EQ(listAt(at(1, 1)), "");
}

TEST_F(LauncherMouse, AnEntryMayEndTheLauncher) {
    addToLauncher(bindFunction([this](IEvent*) {
                      launcher->destroy();
                      createLauncher(); // nothing holds the old one any more
                  }),
                  "Exit", 4);
    click(at(3));
    EXPECT_EQ(listAt(at(0)), "");
}

TEST_F(LauncherMouse, APressElsewhereClosesTheListsAndReachesWhatLiesThere) {
    struct Target : Box {
        bool onLButtonDown(int, const Point& point) override {
            pressed = point;
            return true;
        }
        Point pressed;
    };
    const Reference<Target> target = show(new Target, {300, 250, 400, 300});
    click(at(1));
    rest({350, 280});
    EXPECT_EQ(listAt(at(1, 1)), "Pool Routes ");
    click({350, 280});
    EXPECT_EQ(target->pressed, Point(350, 280));
    EXPECT_EQ(listAt(at(1, 1)), "");
    EXPECT_FALSE(launcher->hasCapturedCursor());
    EXPECT_EQ(picked, "");
}

TEST_F(LauncherMouse, EscapeAndAnotherProgramCloseTheLists) {
    Box* const editor = show(new Box, {300, 250, 400, 300});
    editor->requestFocus();
    click(at(2));
    rest(at(2, 1));
    EXPECT_EQ(listAt(at(2, 2)), "Deeper ");
    testdesk::stroke(VK_ESCAPE);
    EXPECT_EQ(listAt(at(2, 1)), "");
    rest(at(1));
    EXPECT_EQ(listAt(at(1, 1)), "Pool Routes ");
    testdesk::stroke(VK_ESCAPE);
    EXPECT_TRUE(launcher->hasFocus());
    testdesk::stroke(VK_ESCAPE);
    EXPECT_TRUE(editor->hasFocus());
    rest(at(2));
    EXPECT_EQ(listAt(at(2, 1)), "");
    click(at(1));
    testdesk::switchTo(0);
    EXPECT_EQ(listAt(at(1, 1)), "");
}

TEST_F(LauncherMouse, AMessageBoxTakesTheMouse) {
    struct : IAppHooks {
        IWindow* start() override { return window; }
        IWindow* window = nullptr;
    } app;
    app.window = host;
    prepareApp(&app);
    testdesk::moveMouse(at(1).x, at(1).y);
    for (const char* when : {"only highlighted", "with an open list"}) {
        const Reference<IMessageBox> box = showMessageBox("Title", "Text", nullptr);
        EXPECT_EQ(listAt(at(1, 1)), "") << when;
        click(at(1));
        EXPECT_EQ(listAt(at(1, 1)), "") << when;
        box->close();
        click(at(1));
        EXPECT_EQ(listAt(at(1, 1)), "Pool Routes ");
    }
    app.window = nullptr;
    prepareApp(&app);
}

TEST_F(LauncherMouse, AClickWithControlAndShiftOnlySwitchesTheMessageDump) {
    for (bool on : {true, false}) {
        testdesk::keyDown(VK_CONTROL);
        testdesk::keyDown(VK_SHIFT);
        click(at(0));
        click(at(1));
        click(at(1));
        EXPECT_EQ(isDebugging(), on);
        testdesk::keyUp(VK_SHIFT);
        testdesk::keyUp(VK_CONTROL);
    }
    EXPECT_EQ(picked + listAt(at(1, 1)), "");
}

TEST_F(LauncherMouse, AListStaysOnTheScreenAndBesideItsRow) {
    const Point corner(1024 - 150, 768 - 2 * rowHeight);
    host->setBounds(nullptr, {corner, {400, 300}}, 0);
    testdesk::settle();
    click(at(1) + corner);
    IWindow* list = IWindow::findWindowAt(corner + Point(-1, rowHeight));
    ASSERT_EQ(listAt(corner + Point(-1, rowHeight)), "Pool Routes ");
    const Point size(126, 4 + 2 * rowHeight);
    EXPECT_EQ(list->getBounds(), Rect(Point(corner.x, 768) - size, size));
    EXPECT_EQ(picked, "");
}

TEST_F(LauncherMouse, TheRowUnderTheMouseRisesAndSinksWhenListsAreOpen) {
    constexpr std::uint32_t face = 0xD4D0C8, light = 0xFFFFFF, shadow = 0x808080;
    const int x = 23, top = at(1).y; // the left edge of the second row
    EXPECT_EQ(pixel(x, top), face);
    testdesk::moveMouse(at(1).x, at(1).y);
    EXPECT_EQ(pixel(x, top), light);
    click(at(1));
    EXPECT_EQ(pixel(x, top), shadow);
    testdesk::moveMouse(300, 200);
    EXPECT_EQ(pixel(x, top), shadow);
    click({300, 200});
    EXPECT_EQ(pixel(x, top), face);
}

} // namespace
