#include "app/dashboard/dashboard.h"

#include "api/object/iobject.h"
#include "api/owners/iobjectholder.h"
#include "app/dashboard/appletview.h"
#include "app/dashboard/monitorapplet.h"
#include "platform/exchange.h"
#include "tests/print.h"
#include "tests/wtk/windowtest.h"
#include "values/convertors/numbers.h"
#include "wtk/persist/settings.h"
#include "wtk/persist/settingsregistry.h"

namespace {

class NamedApplet : public IApplet {
public:
    explicit NamedApplet(const string& name) : name(name) {}
    IWindow* createView(IAppletOwner* owner) override { return new View(owner, name); }

    struct View : AppletView {
        View(IAppletOwner* owner, const string& name) : AppletView(owner, name), name(name) {}
        const string name;
    };

private:
    const string name;
};

// Lays its contents out again, as the main window does.
class Frame : public HostWindow {
public:
    Point computeSize(int, int) override { return getBounds().size(); }
    void layout() override {
        for (IWindow* child = getChild(nullptr); child; child = getChild(child))
            child->setBounds(nullptr, child->getBounds(), 0);
    }
};

class DashboardTest : public WindowTest {
protected:
    DashboardTest() {
        OleInitialize(nullptr);
        loadSettings(vector<vector<unsigned char>>());
        open("abc");
    }
    ~DashboardTest() override { frame->destroy(); }

    void open(const std::string& names) {
        if (dashboard) dashboard->destroy();
        frame->add(dashboard = createDashboard());
        resize(300);
        for (char name : names) addToDashboard(new NamedApplet(string(1, name)), string(1, name));
    }

    void resize(int width) {
        dashboard->setBounds(nullptr, {0, 0, width, 20}, 0);
        testdesk::settle();
    }

    // From a menu, as the user does it. Answers whether there was one.
    bool choose(const Point& point, int command) {
        bool opened = false;
        testdesk::advance(1000); // or it would be a double click with the one before
        testdesk::whenMenuOpens([&] {
            opened = true;
            testdesk::chooseMenuItem(command);
        });
        testdesk::click(point.x, point.y, MK_RBUTTON);
        testdesk::whenMenuOpens(nullptr);
        return opened;
    }
    void add(const std::string& names) {
        for (char name : names) choose({1, 10}, 3 + name - 'a');
    }
    void drag(const Point& from, int x) {
        testdesk::moveMouse(from.x, from.y);
        testdesk::press();
        testdesk::whenMenuOpens([=] {
            testdesk::moveMouse(x - 1, 10);
            testdesk::moveMouse(x, 10);
            testdesk::release();
        });
        testdesk::moveMouse(from.x + 5, from.y);
        testdesk::release();
    }

    // The views that are to be seen, from right to left.
    std::string listViews() {
        std::string names;
        for (int x = 299; x >= 0; --x) {
            auto* view = dynamic_cast<NamedApplet::View*>(IWindow::findWindowAt({x, 10}));
            if (view && view->getBounds().left == x) names += view->name[0];
        }
        return names;
    }
    Rect getPlace(char name) {
        for (int x = 299; x >= 0; --x) {
            auto* view = dynamic_cast<NamedApplet::View*>(IWindow::findWindowAt({x, 10}));
            if (view && view->name[0] == name) return view->getBounds();
        }
        return {};
    }

    const Reference<IWindow> frame = new Frame;
    Reference<IWindow> dashboard;
};

TEST_F(DashboardTest, ShowsWhatTheUserPicksFromItsMenus) {
    add("abb");
    EXPECT_EQ(listViews(), "abb");
    const Rect first = getPlace('a');
    EXPECT_EQ(first.right, 296);
    EXPECT_EQ(getPlace('b').right, first.left - 4);
    EXPECT_TRUE(choose(first.corner() + Point(2, 2), 2)); // "Remove"
    EXPECT_TRUE(choose(getPlace('b').corner() + Point(2, 2), 5));
    EXPECT_EQ(listViews(), "bbc");
    open("");
    EXPECT_FALSE(choose({1, 10}, 3));
    EXPECT_EQ(dashboard->computeSize(0, 0), Point(0, 16));
}

TEST_F(DashboardTest, HidesTheLeftmostViewsWhileThereIsNoRoom) {
    add("abc");
    const int width = getPlace('a').width();
    resize(2 * width + 10);
    EXPECT_EQ(listViews(), "ab");
    resize(300);
    EXPECT_EQ(listViews(), "abc");
}

TEST_F(DashboardTest, AViewGoesWhereItIsDropped) {
    const struct {
        char dragged, beside;
        int distance; // from the middle of the other
        const char* order;
    } cases[] = {{'a', 'c', -2, "bca"}, {'a', 'c', 2, "bac"},  {'c', 'a', 2, "cab"},
                 {'b', 'b', -2, "abc"}, {'b', 'a', -2, "abc"}, {'b', 'c', 70, "bac"}};
    for (const auto& [dragged, beside, distance, order] : cases) {
        open("abc");
        add("abc");
        const Rect other = getPlace(beside);
        drag(getPlace(dragged).corner() + Point(2, 5), (other.left + other.right) / 2 + distance);
        EXPECT_EQ(listViews(), order) << dragged << beside << distance;
    }
}

TEST_F(DashboardTest, ADragThatEndsElsewhereChangesNothing) {
    add("abc");
    const testdesk::Picture before = testdesk::screen();
    for (bool escape : {true, false}) {
        const Point from = getPlace('a').corner() + Point(2, 5);
        testdesk::moveMouse(from.x, from.y);
        testdesk::press();
        testdesk::whenMenuOpens([=] {
            testdesk::moveMouse(100, 10);
            testdesk::moveMouse(101, 10);
            if (escape) return testdesk::stroke(VK_ESCAPE);
            testdesk::moveMouse(101, 100);
            testdesk::release();
        });
        testdesk::moveMouse(from.x + 5, from.y);
        testdesk::release();
        EXPECT_EQ(listViews(), "abc");
        EXPECT_EQ(testdesk::screen().pixels, before.pixels);
    }
}

TEST_F(DashboardTest, ComesBackWithTheViewsThatAreStillOffered) {
    const Reference<IMessage> state = createMessage();
    vector<vector<unsigned char>> first, second;
    add("bacab");
    getPersistent(dashboard)->save(state, 0);
    saveSettings(first);
    getPersistent(dashboard)->save(state, 0);
    saveSettings(second);
    EXPECT_EQ(first, second); // each place keeps its record
    choose({290, 10}, 2);     // "Remove"
    vector<vector<unsigned char>> shorter;
    getPersistent(dashboard)->save(state, 0);
    saveSettings(shorter);
    EXPECT_EQ(shorter.size(), first.size() - 1);

    state->set("dboard", packArray32({12345, 0}) + *state->get("dboard") + "cut");
    open("bc");
    getPersistent(dashboard)->load(state);
    testdesk::settle();
    EXPECT_EQ(listViews(), "cb");
}

TEST_F(DashboardTest, ARecordThatIsListedAgainAndAgainBringsOneView) {
    const Reference<IMessage> state = createMessage();
    add("ab");
    getPersistent(dashboard)->save(state, 0);
    const string both = *state->get("dboard"), first = both.substr(0, 4);
    for (int i = 0; i < 50; ++i) state->set("dboard", first + *state->get("dboard"));
    for (int run = 0; run < 2; ++run) {
        open("ab");
        getPersistent(dashboard)->load(state);
        testdesk::settle();
        EXPECT_EQ(listViews(), "ab");
        getPersistent(dashboard)->save(state, 0);
    }
}

struct Load : IObject {
    IPacker* getPacker() override { return nullptr; }
    unsigned percent = 7;
};

TEST_F(DashboardTest, AMonitorFollowsItsObjectAndNeverShrinks) {
    const Reference<Load> load = new Load;
    constexpr unsigned path[] = {24, 2, noID};
    const Reference<IObjectHolder> holder = createObjectHolder(load, path);
    const Reference<IConvertor> number = numberConvertor(10, 0, noID, noID, noID);
    addToDashboard(monitorApplet("Load:", load, memberOf(load, load->percent), number), "Load");
    choose({1, 10}, 6);
    add("a");
    IWindow* const monitor = IWindow::findWindowAt({290, 10});

    const Reference<AppletView> expected = new AppletView(nullptr, "Load:");
    frame->add(expected);
    for (unsigned percent : {7, 1234567, 42}) {
        load->percent = percent;
        holder->changed(load);
        expected->setValue(number->toString(&percent));
        expected->setBounds(nullptr, {{0, 100}, expected->computeSize(0, 0)}, 0);
        testdesk::settle();
        EXPECT_EQ(testdesk::window(monitor->getHandle()).pixels,
                  testdesk::window(expected->getHandle()).pixels);
        EXPECT_EQ(getPlace('a').right, monitor->getBounds().left - 4);
    }
    choose({290, 10}, 2);
    holder->changed(load); // nobody listens any more
    holder->close();
}

} // namespace
