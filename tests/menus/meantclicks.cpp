// A practised user works with the mouse alone, in the windows of any menu, 100 to 250 ms from click to click,
// beside the router or far from it. He means each click, so none may be lost: what does nothing must do
// nothing a second later either. He reads what he clicks on. So he clicks again on one spot only if the same
// thing is still there, be it the next entry of a list, or the editor that his click has opened.
//
// KESTRUN_SEEDS=100-999 lets other users work than the kept ones, and KESTRUN_TRACE=1 tells what they do.
#include <sys/wait.h>
#include <unistd.h>

#include <numeric>
#include <sstream>

#include "api/routing/looper.h"
#include "api/services.h"
#include "tests/fuzz/session/dice.h"
#include "tests/menus/menutest.h"
#include "tests/menus/seeds/farlink.h"
#include "ui/table/tableview.h"
#include "ui/terminal/view.h"
#include "wtk/bars/statusbar.h"
#include "wtk/edit/dropdownlist.h"
#include "wtk/edit/icombobox.h"
#include "wtk/edit/staticbox.h"
#include "wtk/tabs/tabpane.h"
#include "wtk/widget/checkbox.h"
#include "wtk/widget/compactbuttons.h"

namespace {

using Text = std::string;

class MeantClicks : public MenuTest {
protected:
    void SetUp() override {
        MenuTest::SetUp();
        if (IsSkipped()) return;
        getLooper()->setProxy(link);
        logIn();
        LockWindowUpdate(getMainWindow()->getHandle()); // painting would take most of the time
    }
    bool survives(unsigned seed); // in a copy of the process

    void clickQuickly(const Point& place, int times = 1) {
        while (times--) {
            testdesk::click(place.x, place.y);
            link->pass(150);
        }
    }
    int countEntries(const Text& field) {
        return std::ranges::count_if(widgetsOf(field),
                                     [](IWindow* widget) { return castTo<IComboBox>(widget) != nullptr; });
    }
    Point placeOfButton(const Text& field, int entry, int offset) { // one of the two small ones beside it
        std::vector<CompactButtons*> buttons;
        for (IWindow* widget : widgetsOf(field))
            if (auto* const found = dynamic_cast<CompactButtons*>(widget)) buttons.push_back(found);
        return placeIn(buttons.at(entry), {8, offset});
    }

private:
    struct Aim {
        Point place;
        const IWindow* top;
        Text words; // what he reads there
        bool operator==(const Aim&) const = default;
    };

    void play(unsigned seed);
    Aim readAt(const Point& place);
    Text fieldOf(IWindow* part);
    std::optional<Aim> chooseAim();
    void clickAt(const Aim& aim);
    Text look();

    const Reference<FarLink> link = new FarLink(router);
    Dice dice;
    unsigned asked = 0; // requests but for fetches
    Aim last{};
};

// The name of the field that a box, an editor or a small button belongs to. A check box has its own text.
Text MeantClicks::fieldOf(IWindow* part) {
    if (castTo<CheckBox>(part)) return {};
    for (IWindow* label : shownBelow(front())) {
        const Text name = labelOf(label);
        if (!name.ends_with(':') || castTo<CheckBox>(label)) continue;
        const std::vector<IWindow*> widgets = widgetsOf(name.substr(0, name.size() - 1));
        for (IWindow* window = part; window; window = window->getParent())
            if (std::ranges::count(widgets, window)) return name;
    }
    return {};
}

MeantClicks::Aim MeantClicks::readAt(const Point& place) {
    IWindow* const there = IWindow::findWindowAt(place);
    if (!there) return {place, nullptr, "nothing"};
    IWindow* const top = there->getTopParent();
    if (const Text field = findMessageBox() ? Text() : fieldOf(there); !field.empty()) {
        const Reference<IWindow> tooltip = dynamic_cast<CompactButtons*>(there)
                                               ? there->getTooltipWindow(there->fromScreen(place))
                                               : nullptr;
        return {place, top,
                field + ' ' + (tooltip ? tooltip->getText().c_str() : "") + " in " + labelOf(top)};
    }
    Text words = "\"" + labelOf(there) + "\" \"" + there->getText().c_str() + "\", a " +
                 typeid(*there).name() + " in " + labelOf(top);
    if (auto* const rows = dynamic_cast<TableView*>(there))
        words += ", row " + std::to_string(rows->keyAt(rows->fromScreen(place), false));
    return {place, top, words};
}

// A frame's border, by which the mouse sizes it, reaches over what lies at its edges.
static bool isInside(IWindow* top, const Point& place) {
    constexpr int border = 8;
    return Rect({0, 0}, top->getBounds().size())
        .narrow({border, border, border, border})
        .includes(top->fromScreen(place));
}

std::optional<MeantClicks::Aim> MeantClicks::chooseAim() {
    IWindow* const root = findMessageBox() ? findMessageBox() : front();
    auto* const list = dynamic_cast<DropDownList*>(IWindow::findWindow(GetCapture()));
    const Reference<IWindow> there = IWindow::findWindowAt(last.place);
    if (!list && there && there->isEnabled() && readAt(last.place) == last && dice.oneIn(2)) return last;
    std::vector<IWindow*> all = shownBelow(root);
    std::erase_if(all, [](IWindow* window) { return !window->isEnabled() || window->getChild(nullptr); });
    if (list) all = {list};
    if (all.empty()) return {};
    IWindow* const aim = dice.pick(all);
    const Point size = aim->getClientAreaBounds().size();
    const Point place = placeIn(aim, {int(dice.below(size.x)), int(dice.below(size.y))});
    const Point way = place - last.place;
    const bool isNear = std::abs(way.x) < 8 && std::abs(way.y) < 8;
    if (isNear || !(list || isInside(root, place))) return {};
    return readAt(place);
}

// All that a click may change, but for the selection in a text, where a second click does something else.
Text MeantClicks::look() {
    std::ostringstream all;
    all << asked << IWindow::getFocusWindow() << readMessageBox();
    std::vector<IWindow*> tops = frames();
    tops.push_back(dynamic_cast<DropDownList*>(IWindow::findWindow(GetCapture())));
    for (IWindow* top : tops)
        for (IWindow* window : shownBelow(top)) {
            all << '\n' << window << testing::PrintToString(window->getBounds()) << window->isEnabled();
            if (auto* const rows = dynamic_cast<TableView*>(window)) {
                vector<unsigned> selected, order;
                rows->getSelection(selected);
                rows->getSortOrder(order);
                all << testing::PrintToString(selected) << testing::PrintToString(order)
                    << rows->rows.isStrict() << rows->viewport.getScrollTop();
            } else if (auto* const bar = dynamic_cast<ScrollBar*>(window)) {
                all << bar->getValue();
            } else if (auto* const box = castTo<CheckBox>(window)) {
                all << box->isChecked();
            } else if (auto* const pages = castTo<ITabPane>(window)) {
                all << pages->getSelected();
            } else if (!dynamic_cast<StaticBox*>(window) && !castTo<IStatusBar>(window)) { // they tell news
                all << window->getText();
            }
        }
    return all.str();
}

void MeantClicks::clickAt(const Aim& aim) {
    const auto changesSomething = [&] {
        const Text before = look();
        testdesk::press();
        testdesk::release();
        link->pass(1); // frames lay themselves out a moment later
        return look() != before;
    };
    if (std::getenv("KESTRUN_TRACE")) std::cout << GetTickCount() << ' ' << aim.words << '\n';
    testdesk::moveMouse(aim.place.x, aim.place.y);
    last = aim;
    if (changesSomething()) return;
    link->pass(700);
    EXPECT_FALSE(readAt(aim.place) == aim && changesSomething()) << "a click is lost on " << aim.words;
}

void MeantClicks::play(unsigned seed) {
    dice = Dice(seed);
    IService* const service = dice.pick(getServiceManager()->getServices());
    const unsigned distance = dice.pick({0u, 0u, 100u, 200u, 400u});
    SCOPED_TRACE("seed " + std::to_string(seed) + ": " + service->getName().c_str() + ", " +
                 std::to_string(distance) + " ms away");
    link->delay = [=] { return distance / 2; };
    link->onSent = [this](unsigned, const nv::message& request) {
        constexpr unsigned fetches[] = {CMD_POLL, CMD_GETALL, CMD_GETOBJ, CMD_GET};
        asked += !std::ranges::count(fetches, request.getU32(SYS_CMD));
    };
    link->pass(0);
    openWindow(service, nullptr);
    link->pass(1000);
    for (int left = 40; left > 0 && !HasFailure(); --left) {
        if (!front() || !shownBelow<TerminalView>(front()).empty()) break;
        if (const std::optional<Aim> aim = chooseAim()) clickAt(*aim);
        link->pass(dice.between(100, 250));
    }
}

bool MeantClicks::survives(unsigned seed) {
    std::fflush(stdout);
    const pid_t copy = fork();
    if (copy == 0) {
        play(seed);
        std::fflush(stdout);
        _exit(HasFailure());
    }
    int status = -1;
    waitpid(copy, &status, 0);
    return status == 0;
}

TEST_F(MeantClicks, OpenAnUnsetFieldAndItsListAndChoose) {
    open("IP", "Firewall");
    add();
    IWindow* const unset = widgetsOf("Out. Interface").at(0);
    clickQuickly(placeIn(unset, {60, 8}), 2);
    IWindow* const list = IWindow::findWindow(GetCapture());
    ASSERT_TRUE(dynamic_cast<DropDownList*>(list));
    clickQuickly(placeIn(list, {20, 6}));
    EXPECT_EQ(textOf("Out. Interface"), "bonding1");
    EXPECT_EQ(textOf("Connection Mark"), "");
}

TEST_F(MeantClicks, NegateNothingInAFieldThatTheyOpen) {
    open("IP", "Firewall");
    add();
    clickQuickly(placeIn(widgetsOf("Out. Interface").at(0), {6, 8}), 2);
    EXPECT_FALSE(textOf("Out. Interface").starts_with('!'));
}

TEST_F(MeantClicks, AddAndRemoveOneEntryEach) {
    const Text field = "Trap Generators", below = "Trap Interfaces";
    constexpr int remove = 5, add = 15;
    open("IP", "SNMP");
    for (const Text& list : {field, below}) {
        while (countEntries(list)) unset(list);
        clickQuickly(placeOfButton(list, 0, add), 3);
        EXPECT_EQ(countEntries(list), 3);
    }
    clickQuickly(placeOfButton(field, 2, remove), 2);
    EXPECT_EQ(countEntries(field), 2);
    EXPECT_EQ(countEntries(below), 3) << "it has come under the mouse";
    clickQuickly(placeOfButton(field, 0, remove), 2);
    EXPECT_EQ(countEntries(field), 0);
}

TEST_F(MeantClicks, LeaveARowOpenThatTheyHaveSelectedAndOpened) {
    open("IP", "Addresses");
    const int rows = rowCount();
    clickQuickly(placeOf(0), 3);
    EXPECT_TRUE(title().starts_with("Address <")) << title();
    testdesk::type("srcnat");
    raise("Address List");
    EXPECT_EQ(rowCount(), rows);
}

TEST_F(MeantClicks, AreNeverLost) {
    std::vector<unsigned> seeds = {8, 61, 71, 79};
    if (const char* const wanted = std::getenv("KESTRUN_SEEDS")) {
        unsigned first = 0, last = 0;
        std::sscanf(wanted, "%u-%u", &first, &last);
        seeds.resize(last + 1 - first);
        std::iota(seeds.begin(), seeds.end(), first);
    }
    Text failed;
    for (const unsigned seed : seeds)
        if (!survives(seed)) failed += " " + std::to_string(seed);
    EXPECT_EQ(failed, "") << "are the seeds that failed";
}

} // namespace
