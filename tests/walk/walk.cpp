/*
 * Walks through every menu of the client against a demo router, once on an ordinary board, once on
 * x86 and once for a user who may only read. For each menu walkThrough opens the window, and
 * visitWhatOpens goes on to its pages, tables, buttons and row menus, whose own windows are
 * visited in the same way. Each step ends in closeDownTo, which checks the collected requests and
 * the log and empties both. Whoever wants to judge what a single deed has sent must therefore
 * empty the requests before it and look at them before closing.
 */
#include "tests/walk/walk.h"

#include <filesystem>
#include <sstream>

#include "api/routing/handler.h"
#include "base/log.h"
#include "gen/service/typeservice.h"
#include "ui/table/tableview.h"
#include "wtk/bars/toolbarbutton.h"

using Text = std::string;

// Null when the variable isn't set, and then takePicture does nothing.
static const char* pictureFolder() { return std::getenv("KESTRUN_PICTURES"); }

// The log is read after each step. What it holds when an internal check stops the process must be seen.
namespace {
// Passes each byte on to the log in memory and to the standard output. Flushing at each line end
// makes a line visible even if the process stops right after it.
struct Tee : streambuf {
    int overflow(int byte) override {
        copy->sputc(char(byte));
        std::putchar(byte);
        if (byte == '\n') std::fflush(stdout);
        return byte;
    }
    streambuf* copy = nullptr;
} tee;
} // namespace

Walk::Walk() : console(cout.rdbuf(&tee)) {
    // The tee outlives each Walk while the log belongs to one, so every new Walk points it to its
    // own.
    tee.copy = &log;
    addObjectsOfAddon(router);
    addDevices(router);
}

// Without this, output after the test would still go through the tee into a log that is gone.
Walk::~Walk() { cout.rdbuf(console); }

// The one list that has no samples: the router fills it with what the user changes.
void Walk::makeHistory() {
    static constexpr unsigned identityPath[] = {24, 1, noID};
    nv::message unchanged;
    getGlobalHandler()->send(CMD_SET, identityPath, unchanged);
    talk();
    // The change just sent is the walk's own and must not be taken for one that a window has sent.
    router.asked.clear();
}

void Walk::walkThrough(IService* service) {
    constexpr int longestPeriod = 3000;
    router.manualAddress = ""; // no browser is to start
    router.staysUp = true;
    logIn();
    if (mayWrite) makeHistory();
    wait(longestPeriod);
    checkLog();
    // Remembers the paths that are asked while no menu is open. At the end, only a path that is
    // not among them counts as left over from a closed window.
    std::set<Text> atRest;
    const auto pathOf = [](const DemoRouter::Asked& request) { return testing::PrintToString(request.path); };
    for (const DemoRouter::Asked& request : router.asked) atRest.insert(pathOf(request));
    checkRequests();

    const auto openIt = [&] {
        openWindow(service, nullptr);
        talk();
    };
    // The first visit answers any question with No. If there was one, the deed is done again and
    // answered with Yes.
    if (visitWhatOpens({}, openIt)) confirm(openIt);

    // The first wait lets requests from the closing windows run out, and they are then forgotten.
    // Only what is asked during the second wait comes from something that still runs.
    wait(longestPeriod);
    checkRequests();
    wait(longestPeriod);
    for (const DemoRouter::Asked& request : router.asked)
        EXPECT_FALSE(atRest.insert(pathOf(request)).second)
            << "with all windows closed it still asks " << pathOf(request);
    expectFramesFreed();
    checkLog();
}

// Windows

Reference<IWindow> Walk::windowOpenedBy(const std::function<void()>& deed) {
    const std::vector<IWindow*> shown = frames();
    // The references keep the old windows' memory in use even if the deed closes them. A new
    // window at the address of a closed one would otherwise be taken for an old one.
    const std::vector<Reference<IWindow>> before(shown.begin(), shown.end());
    deed();
    if (!front() || std::ranges::count(shown, front())) return nullptr;
    // Kept for expectFramesFreed, which looks at the end whether anything else still holds the
    // window.
    openedFrames.emplace_back(front(), title());
    return front();
}

// Closes the windows that are not in kept and gives the focus to the first of kept that is still
// open. The pointers in kept may be of windows already closed, as they are only compared until one
// is found among the open ones.
void Walk::closeDownTo(const std::vector<IWindow*>& kept) {
    dismissBoxes();
    for (IWindow* frame : frames())
        if (!std::ranges::count(kept, frame) && std::ranges::count(frames(), frame)) frame->destroy();
    const std::vector<IWindow*> left = frames();
    const auto top = std::ranges::find_first_of(kept, left);
    if (top != kept.end()) (*top)->requestFocus();
    talk();
    checkRequests();
    checkLog();
}

void Walk::dismissBoxes() {
    // "No" is tried before "OK", so a question is turned down rather than agreed to. The limit of
    // ten ends the loop if boxes keep coming back.
    for (int left = 10; left > 0 && findMessageBox(); --left)
        for (const char* button : {"No", "OK", "Cancel"})
            if (findBelow(findMessageBox(), button)) {
                answer(button);
                break;
            }
}

bool Walk::isAsking() { return findBelow(findMessageBox(), "Yes"); }

void Walk::confirm(const std::function<void()>& deed) {
    const std::vector<IWindow*> shown = frames();
    const std::vector<Reference<IWindow>> kept(shown.begin(), shown.end());
    deed();
    if (isAsking()) answer("Yes");
    closeDownTo(shown);
}

// Does the deed and visits the window it opens, unless one with the same title was visited before;
// this ends the walk where windows lead back to each other. Returns whether the deed has asked a
// question, so that the caller can confirm it later.
bool Walk::visitWhatOpens(const Text& name, const std::function<void()>& deed) {
    const std::vector<IWindow*> shown = frames();
    const std::vector<Reference<IWindow>> kept(shown.begin(), shown.end());
    const Reference<IWindow> opened = windowOpenedBy(deed);
    // Has to be known before dismissBoxes takes the question away.
    const bool hasAsked = isAsking();
    if (hasAsked) {
        testdesk::stroke(VK_TAB);
        EXPECT_EQ(labelOf(IWindow::getFocusWindow()), "No") << "whoever has just clicked is kept waiting";
    }
    dismissBoxes();
    if (opened && opened == front() && visited.insert(title()).second) {
        SCOPED_TRACE(title());
        visitWindow(name);
        // Comes after the visit, because checkForm closes the form with OK.
        if (opened == front() && isForm())
            checkForm([&] {
                closeDownTo(shown);
                deed();
            });
    }
    closeDownTo(shown);
    return hasAsked;
}

void Walk::visitWindow(const Text& name) {
    // In a window of tables alone each page has its own buttons, so they are visited page by page.
    // In others they are visited once, after all pages.
    const bool hasTablesOnly = find("Filter") && !find("Start") && !isForm();
    visitPages(name, [&](const Text& page) {
        checkEnterKey();
        if (table() && hasTablesOnly) {
            EXPECT_TRUE(rowCount() > 0 || !mayWrite) << "the demo router has no sample for it";
            visitTable(page);
        }
        if (hasTablesOnly) visitButtons(page);
    });
    if (!hasTablesOnly) visitButtons(name);
}

void Walk::visitPages(const Text& name, const std::function<void(const Text&)>& visit) {
    const Reference<IWindow> frame = front();
    // Without tabs the visit happens once under the given name. Otherwise each page adds its own,
    // so that page "General" of "New" becomes "New - General".
    const Texts pages = split(tabs());
    if (pages.empty()) {
        takePicture(name);
        return visit(name);
    }
    for (const Text& page : pages) {
        SCOPED_TRACE(page);
        // A visit may have closed the window or left another in front, whose pages these are not.
        if (frame != front()) return;
        turnTo(page);
        const Text pageName = name.empty() ? page : name + " - " + page;
        takePicture(pageName);
        visit(pageName);
    }
}

// A disabled button counts as missing, so callers can press whatever they get.
IWindow* Walk::findButton(const Text& text) {
    IWindow* button = castTo<IToolbarButton>(find(text)) ? find(text) : nullptr;
    return button && button->isEnabled() ? button : nullptr;
}

// Those of the declarations, the one that runs the window last: the others are the same everywhere.
// Questions get their "Yes" at the end, as it may take away what another button shows.
void Walk::visitButtons(const Text& name) {
    static const std::set<Text> common{"",     "OK",     "Cancel",    "Apply",   "Close",
                                       "Stop", "Filter", "Enable",    "Disable", "Comment",
                                       "Copy", "Remove", "New Window"};
    constexpr int runTime = 3000;
    const Reference<IWindow> frame = front();
    std::vector<ToolbarButton*> all = shownBelow<ToolbarButton>(frame);
    // Moves the default button to the end and leaves the others in their order.
    std::ranges::stable_partition(all, [](ToolbarButton* button) { return !button->isDefault(); });
    Texts labels, asking;
    // The labels are copied, as a button may be gone by the time its turn comes. Each is looked up
    // again by its text.
    for (ToolbarButton* button : all)
        if (!common.count(button->getText().c_str())) labels.push_back(button->getText().c_str());

    for (const Text& label : labels) {
        SCOPED_TRACE("button " + label);
        if (frame != front()) return;
        // Some buttons work only on a selected row, so the first one is selected before the button
        // is given up.
        if (!findButton(label) && table() && rowCount()) select(0);
        if (!findButton(label)) continue;
        const Text opened = name.empty() ? label : name + " - " + label;
        if (label != "Start") {
            if (visitWhatOpens(opened, [&] { press(label); })) asking.push_back(label);
            continue;
        }
        // Start needs a form that the router accepts, so refused fields are filled first. If that
        // fails, the button is left out.
        if (std::map<Text, unsigned> filled; !fillUntilAccepted(label, filled)) continue;
        wait(runTime);
        visitPages(opened, [](const Text&) {});
        if (table()) visitTable(opened);
        if (findButton("Stop")) press("Stop");
    }
    for (const Text& label : asking)
        if (frame == front() && findButton(label)) confirm([&] { press(label); });
}

// Those of the declarations, as with the buttons.
void Walk::visitRowMenu(const Text& name, unsigned key) {
    static const Texts common = split("Show Categories, Detail Mode, Inline Comments, Find, Find Next, "
                                      "Select All, Add, Remove, Enable, Disable, Comment");
    const Reference<IWindow> frame = front();
    // The place is worked out anew from the key for each entry and each choice, since what an
    // entry does may move the row or remove it.
    for (const Text& entry : split(rowMenu(placeOfKey(key)))) {
        if (std::ranges::count(common, entry) || entry.starts_with('(')) continue;
        SCOPED_TRACE("menu entry " + entry);
        if (frame != front() || placeOfKey(key) == noRow) return;
        const auto chooseIt = [&] { chooseFromRowMenu(placeOfKey(key), entry); };
        if (visitWhatOpens(name.empty() ? entry : name + " - " + entry, chooseIt)) confirm(chooseIt);
    }
}

void Walk::takePicture(const Text& name) {
    if (!pictureFolder() || menuName.empty()) return;
    Text file = name.empty() ? menuName : menuName + " - " + name;
    std::ranges::replace(file, '/', '_');
    // Noting the name before the wait spares a picture already taken another two seconds.
    if (!pictures.insert(file).second) return;
    wait(2000); // for rates and graphs
    std::filesystem::create_directories(pictureFolder());
    if (front()) savePicture(Text(pictureFolder()) + "/" + file + ".png");
}

// What must never be

void Walk::checkRequests() {
    for (const DemoRouter::Asked& request : router.asked) {
        // The form of a query's row asks for it as any other does, but only lists give out single objects.
        if (request.command == CMD_GETOBJ && !router.objects.find(request.path, false)) continue;
        const Text path = testing::PrintToString(request.path);
        if (request.error == ERROR_NOTIMP && complaints.insert(path).second)
            ADD_FAILURE() << "the router doesn't know command 0x" << std::hex << request.command << " at "
                          << path;
    }
    EXPECT_TRUE(mayWrite || !findWrite()) << "a change was sent";
    router.asked.clear();
}

// The sanitizer finds at the exit what nobody holds any more, but not a closed window that somebody does.
void Walk::expectFramesFreed() {
    // The list's own reference is the one that may remain. The exchange empties the list, and the
    // windows are let go when the loop is done.
    for (const auto& [frame, name] : std::exchange(openedFrames, {}))
        EXPECT_EQ(frame->getCount(), 1) << name << " is closed, and still held";
}

void Walk::checkLog() {
    // Takes the text out of the log, so each line is looked at once. A complaint that comes again
    // word for word is reported only the first time.
    std::istringstream lines(std::exchange(log.text, {}));
    for (Text line; std::getline(lines, line);) {
        const auto has = [&](const char* word) { return line.find(word) != Text::npos; };
        if (has("collides with")) continue;     // two columns of one name, which the menus have on purpose
        if (has("no where to route")) continue; // what the router still says to a terminal that was closed
        if ((has("ERROR") || has("WARNING") || has("not found")) && complaints.insert(line).second)
            ADD_FAILURE() << "the log says: " << line;
    }
}

// The tests

namespace {

struct Menu {
    IService* service;
    Text name;
};

// GoogleTest calls this to print the parameter, which gives the menu's name instead of raw bytes.
void PrintTo(const Menu& menu, std::ostream* out) { *out << menu.name; }

std::vector<Menu> listMenus() {
    // The tests are registered before a fixture exists, so the menus have to be declared here.
    MenuTest::declareMenus();
    std::vector<Menu> menus;
    for (IService* service : getServiceManager()->getServices()) {
        const auto* declared = dynamic_cast<CTypeService*>(service);
        Text name = declared && declared->entry ? declared->entry : service->getName().c_str();
        if (declared && declared->group) name = Text(declared->group) + " " + name;
        // GoogleTest allows only letters, digits and underscores in these names. Group "IP" with
        // entry "DHCP Client" becomes "IP_DHCP_Client".
        std::ranges::replace_if(
            name, [](char letter) { return !std::isalnum(letter); }, '_');
        menus.push_back({service, name});
    }
    return menus;
}

class Menus : public Walk, public testing::WithParamInterface<Menu> {};

TEST_P(Menus, OnAnOrdinaryBoard) {
    menuName = GetParam().name;
    walkThrough(GetParam().service);
}

TEST_P(Menus, OnX86) {
    menuName = "x86 " + GetParam().name;
    // Has to come before walkThrough, which logs in.
    becomeX86();
    walkThrough(GetParam().service);
}

TEST_P(Menus, ForWhoMayOnlyRead) {
    menuName = "reader " + GetParam().name;
    // This sets what the checks expect, and the next line what the router grants. The two must
    // agree, or the walk would complain of rights that the user has.
    mayWrite = false;
    router.policy &= ~DemoRouter::writePolicy;
    walkThrough(GetParam().service);
}

INSTANTIATE_TEST_SUITE_P(Walk, Menus, testing::ValuesIn(listMenus()),
                         [](const auto& test) { return test.param.name; });

} // namespace
