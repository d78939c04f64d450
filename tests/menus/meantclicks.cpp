// A practised user works with the mouse alone, in the windows of any menu, 100 to 250 ms from click to click.
// He means each click, so none may be lost, nor hit something else: with more than a second between them, the
// same clicks do the same.
//
// He reads what he clicks on. So he clicks again on one spot only if the same thing is still there, be it the
// next entry of a list, or the editor that his click has opened; he reads a box before he answers it, and
// waits for the router's answer.
//
// KESTRUN_SEEDS=100-999 lets other users work than the kept ones, and KESTRUN_TRACE=1 tells what they do.
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <map>
#include <numeric>
#include <optional>
#include <sstream>

#include "api/routing/looper.h"
#include "api/services.h"
#include "platform/menu/popup.h"
#include "tests/fuzz/session/dice.h"
#include "tests/menus/menutest.h"
#include "tests/menus/seeds/farlink.h"
#include "ui/table/tableview.h"
#include "ui/terminal/view.h"
#include "wtk/bars/statusbar.h"
#include "wtk/bars/toolbarbutton.h"
#include "wtk/edit/dropdownlist.h"
#include "wtk/edit/icombobox.h"
#include "wtk/edit/itextedit.h"
#include "wtk/edit/staticbox.h"
#include "wtk/tabs/tabpane.h"
#include "wtk/widget/checkbox.h"
#include "wtk/widget/compactbuttons.h"
#include "wtk/widget/label.h"
#include "wtk/winmgr/mdipane.h"

namespace {

using Text = std::string;

class MeantClicks : public MenuTest {
protected:
    void SetUp() override {
        MenuTest::SetUp();
        if (IsSkipped()) return;
        for (Section* section : router.objects.getAll())
            section->update = {}, section->renew = {}; // as time passes
        getLooper()->setProxy(link);
        logIn();
        LockWindowUpdate(getMainWindow()->getHandle()); // painting would take most of the time
    }
    bool isAlwaysHeard(unsigned seed);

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
    struct Click {
        Point place;
        unsigned button;
        bool isSecond; // of a double click
        int pause;     // before it
    };
    struct Course { // of his clicks; in memory that the copies of the process share
        unsigned count;
        std::array<Click, 100> clicks;
        std::size_t end;
    };

    // In a copy of the process. Answers what the clicks have led to; nothing if that has failed.
    std::optional<std::size_t> run(unsigned seed, int slowPause = 0);
    void play(unsigned seed);
    void clickNext();
    void clickInMenu();
    Click choose();
    Point chooseInMenu();
    std::optional<Point> choosePlace();
    Aim readAt(const Point& place);
    Text fieldOf(IWindow* part);
    Text look();

    const Reference<FarLink> link = new FarLink(router);
    Dice dice;
    unsigned distance = 0; // of the router, in milliseconds there and back
    unsigned changes = 0;  // asked for
    Course* course = nullptr;
    int slowPause = 0; // between the clicks of a course that was chosen before; 0: he chooses it now
    unsigned done = 0; // of the clicks
    Click last{};
    Aim lastAim{};
    Text lastBox;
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

static bool tellsNews(IWindow* window) {
    return dynamic_cast<StaticBox*>(window) || castTo<IStatusBar>(window) || dynamic_cast<ScrollBar*>(window);
}

// All that a click may change, but for the selection in a text.
Text MeantClicks::look() {
    std::ostringstream all;
    all << changes << ' ' << windows() << ' ' << readMessageBox();
    for (IWindow* top : frames())
        for (IWindow* window : shownBelow(top)) {
            if (tellsNews(window)) continue;
            all << '\n' << typeid(*window).name() << ' ' << window->isEnabled() << ' ' << labelOf(window);
            if (auto* const rows = dynamic_cast<TableView*>(window)) {
                vector<unsigned> selected, order;
                rows->getSelection(selected);
                rows->getSortOrder(order);
                all << testing::PrintToString(selected) << testing::PrintToString(order)
                    << rows->rows.isStrict();
            } else if (auto* const box = castTo<CheckBox>(window)) {
                all << box->isChecked();
            } else if (auto* const pages = castTo<ITabPane>(window)) {
                all << pages->getSelected();
            }
        }
    return all.str();
}

// Choosing

static std::vector<MenuPopup*> listOpenMenus() {
    std::vector<MenuPopup*> found;
    for (const Window* top : desktopRoot().children)
        if (MenuPopup* const popup = getOpenMenu() ? MenuPopup::of(top->handle) : nullptr)
            found.push_back(popup);
    return found;
}

Point MeantClicks::chooseInMenu() {
    MenuPopup* const menu = dice.pick(listOpenMenus());
    const Rect item(menu->placeOf(int(dice.below(menu->items.size()))));
    return item.corner() + Point(item.width() / 2, item.height() / 2);
}

// A place in one of the things that he sees. Each kind of thing is as likely, however many there are.
std::optional<Point> MeantClicks::choosePlace() {
    IWindow* const root = findMessageBox() ? findMessageBox() : front();
    auto* const list = dynamic_cast<DropDownList*>(IWindow::findWindow(GetCapture()));
    std::vector<IWindow*> all = list ? std::vector<IWindow*>{list} : shownBelow(root);
    if (!list && root) all.push_back(root);
    if (!list && !findMessageBox())
        for (IWindow* button : shownBelow<ToolbarButton>(getMainWindow()))
            if (button->getTopParent() == getMainWindow()) all.push_back(button); // as "Undo"
    std::map<Text, std::vector<Point>> places;
    const auto add = [&](IWindow* window, const Text& kind, const Point& offset) {
        const Point place = placeIn(window, offset), way = place - last.place;
        const bool isNear = std::abs(way.x) < 8 && std::abs(way.y) < 8;
        if (!isNear && window->isEnabled() && IWindow::findWindowAt(place) == window)
            places[kind].push_back(place);
    };
    for (IWindow* window : all) {
        const bool isGap = dynamic_cast<ToolbarButton*>(window) && labelOf(window).empty();
        if (isGap || dynamic_cast<Label*>(window) || castTo<IStatusBar>(window)) continue;
        const Point size = window->getClientAreaBounds().size();
        const int x = int(dice.below(size.x)), y = int(dice.below(size.y));
        constexpr int firstLine = 12, closeButton = 13, maximizeButton = 32; // from the right
        if (auto* const rows = dynamic_cast<TableView*>(window)) {
            add(window, "column", {x, firstLine / 2});
            for (int row = 0; row < int(rows->rows.size()); ++row)
                add(window, "row", {x, rows->viewport.getRowRect(row).top + lineHeight / 2});
        } else if (castTo<ITabPane>(window)) {
            add(window, "tab", {x, firstLine});
        } else if (castTo<MDIPane>(window)) {
            add(window, "caption",
                {dice.pick({x, int(size.x) - closeButton, int(size.x) - maximizeButton}), firstLine});
        } else if (list || dynamic_cast<ToolbarButton*>(window) || !window->getChild(nullptr)) {
            add(window, typeid(*window).name(), {x, y});
        }
    }
    if (places.empty()) return {};
    return dice.pick(std::next(places.begin(), dice.below(places.size()))->second);
}

MeantClicks::Click MeantClicks::choose() {
    const unsigned button = dice.oneIn(15) ? MK_RBUTTON : MK_LBUTTON;
    if (!listOpenMenus().empty()) return {chooseInMenu(), button, false, 0};
    IWindow* const there = IWindow::findWindowAt(last.place);
    const bool isList = dynamic_cast<DropDownList*>(IWindow::findWindow(GetCapture()));
    const bool mayRepeat = done && !isList && !last.isSecond && there && there->isEnabled();
    if (mayRepeat && dice.oneIn(2) && readAt(last.place) == lastAim) {
        const bool isDouble = dynamic_cast<TableView*>(there) || castTo<ITextEdit>(there) ||
                              dynamic_cast<StaticBox*>(there) || castTo<MDIPane>(there);
        return {last.place, last.button, isDouble, 0};
    }
    return {choosePlace().value_or(last.place + Point(10, 10)), button, false, 0};
}

// Clicking

void MeantClicks::clickNext() {
    constexpr int timeToRead = 800;
    Click& next = course->clicks[done];
    if (slowPause) {
        testdesk::advance(next.isSecond ? next.pause : std::max(next.pause, slowPause));
    } else {
        const int pause = dice.between(100, 250) + int(distance);
        testdesk::advance(pause);
        const Text box = readMessageBox();
        const bool isNew = std::exchange(lastBox, box) != box && !box.empty();
        if (isNew) testdesk::advance(timeToRead);
        next = choose();
        next.pause = isNew ? pause + timeToRead : pause;
        ++course->count;
    }
    ++done;
    last = next;
    lastAim = readAt(last.place);
    if (std::getenv("KESTRUN_TRACE"))
        std::cout << GetTickCount() << (last.button == MK_RBUTTON ? " right " : " ") << lastAim.words << '\n';
    testdesk::whenMenuOpens([this] { clickInMenu(); });
    testdesk::click(last.place.x, last.place.y, last.button);
    testdesk::whenMenuOpens(nullptr);
}

// A menu waits for its user within the click that has opened it.
void MeantClicks::clickInMenu() {
    if (done < (slowPause ? course->count : course->clicks.size())) clickNext();
}

void MeantClicks::play(unsigned seed) {
    constexpr unsigned most = 40;
    // What they do depends on the clock: a new schedule begins now, and a file is copied while it runs.
    constexpr const char* restless[] = {"file-list", "packet-sni", "scheduler"};
    dice = Dice(seed);
    distance = seed % 3 ? 0 : 100;
    link->delay = [this] { return distance / 2; };
    IService* const service = dice.pick(getServiceManager()->getServices());
    if (std::ranges::count(restless, service->getName())) return;
    link->onSent = [this](unsigned, const nv::message& request) {
        constexpr unsigned all[] = {CMD_SETOBJ, CMD_ADDOBJ, CMD_REMOVEOBJ, CMD_MOVEOBJ, CMD_SET};
        changes += std::ranges::count(all, request.getU32(SYS_CMD));
    };
    openWindow(service, nullptr);
    testdesk::advance(1000);
    const auto goesOn = [this] {
        if (slowPause) return done < course->count;
        const bool isAtWork = title().ends_with("(Running)") || !shownBelow<TerminalView>(front()).empty();
        return done < most && front() && !isAtWork; // what it shows would depend on the time
    };
    while (goesOn()) clickNext();
    testdesk::advance(5000);
    const Text end = look();
    if (std::getenv("KESTRUN_TRACE")) std::cout << end << '\n';
    course->end = std::hash<Text>()(end);
}

std::optional<std::size_t> MeantClicks::run(unsigned seed, int pause) {
    std::cout.flush();
    std::fflush(stdout);
    const pid_t copy = fork();
    if (copy == 0) {
        slowPause = pause;
        play(seed);
        std::cout.flush();
        std::fflush(stdout);
        _exit(HasFailure());
    }
    int status = -1;
    waitpid(copy, &status, 0);
    return status ? std::nullopt : std::optional(course->end);
}

bool MeantClicks::isAlwaysHeard(unsigned seed) {
    void* const memory =
        mmap(nullptr, sizeof(Course), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    course = new (memory) Course{};
    const auto quick = run(seed), slow = run(seed, 1200);
    const bool changesWithTime = quick != slow && run(seed, 1300) != slow; // such as a ping
    munmap(memory, sizeof(Course));
    return quick && slow && (quick == slow || changesWithTime);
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

// The kept seeds fail if nothing may take the place of what was pressed.
TEST_F(MeantClicks, AreNeverLost) {
    std::vector<unsigned> seeds = {110, 172, 192, 553};
    if (const char* const wanted = std::getenv("KESTRUN_SEEDS")) {
        unsigned first = 0, last = 0;
        std::sscanf(wanted, "%u-%u", &first, &last);
        seeds.resize(last + 1 - first);
        std::iota(seeds.begin(), seeds.end(), first);
    }
    Text failed;
    for (const unsigned seed : seeds)
        if (!isAlwaysHeard(seed)) failed += " " + std::to_string(seed);
    EXPECT_EQ(failed, "") << "are the seeds that failed";
}

} // namespace
