// The same keys do the same at any distance. A practised user waits for no answer: only before he clicks on a
// button, which he does now and then, he looks whether it is there. He chooses his keys beside the router;
// then they are pressed once more, with the same pauses, far from it. Both times he leaves the same router
// behind, and the same open windows.
//
// After ./test, this tries other seeds in place of the kept ones. One that fails prints both stories.
// KESTRUN_SEEDS=1000-1999 build/test/tests/test-menus --gtest_filter='TypingAhead.Does*'
#include <sys/wait.h>
#include <unistd.h>

#include <iomanip>
#include <span>
#include <sstream>

#include "api/routing/looper.h"
#include "api/services.h"
#include "platform/menu/menu.h"
#include "platform/sockets.h"
#include "tests/fuzz/session/dice.h"
#include "tests/menus/menutest.h"
#include "tests/menus/seeds/farlink.h"
#include "tests/walk/textbuffer.h"
#include "ui/table/tableview.h"
#include "ui/terminal/view.h"
#include "wtk/bars/toolbarbutton.h"
#include "wtk/edit/itextedit.h"

namespace {

using Text = std::string;

constexpr int shortestPause = 60, longestPause = 200; // milliseconds between two keys

struct Stroke {
    int key = 0; // or a character, with which `control` is off; 0: a click
    bool isCharacter = false, shift = false, control = false;
    int pause = 0;               // before it
    Text button = {}, seen = {}; // what he clicks on, and all that he then sees
};
using Strokes = std::vector<Stroke>;

// Plays one user against one router in several forked processes. The first life chooses its
// strokes while it works and hands them back as text; the later ones replay them over a slower
// link. Choosing fills the list of strokes and pressing empties it from the front, both in the
// same fixture, so that a menu which opens in the middle of a key can carry on with the list.
class TypingAhead : public MenuTest {
protected:
    void SetUp() override;

    struct Life {
        Text story, left; // what has happened, and what he has left behind
        Strokes strokes;
    };
    // With no strokes the dice choose them.
    Life live(unsigned roundTrip, const std::function<void()>& openMenu, const Strokes& strokes = {});
    bool goesTheSame(const std::function<void()>& openMenu, const Strokes& strokes = {});

    Dice dice;
    int refusedEach = 0;      // the router refuses every so many-th change; 0: none
    unsigned scriptTakes = 0; // milliseconds

private:
    void work(const std::function<void()>& openMenu);
    void choose();
    void chooseInTable();
    void chooseInForm();
    std::vector<ToolbarButton*> findButtons();
    bool chooseButton();
    void type(const Text& text);
    Text look();
    void click(const Stroke& stroke);
    void pressNext();
    void pressInMenu();
    Text describeRouter();

    const Reference<FarLink> link = new FarLink(router);
    // On in the first life only: new strokes are made up as the list runs out, and each click
    // notes what is on the screen.
    bool isChoosing = false;
    Strokes strokes;
    std::size_t pressed = 0; // of them
    // The tick count from which the pause before the next stroke is measured.
    DWORD lastPress = 0;
    Text story;
};

void TypingAhead::SetUp() {
    MenuTest::SetUp();
    // A skip in the base class ends only the base's own SetUp, so it has to be asked for here.
    if (IsSkipped()) return;
    router.manualAddress = ""; // no browser is to start
    router.staysUp = true;
    for (Section* section : router.objects.getAll())
        section->update = {}, section->renew = {}; // as time passes
    addTestHost("router.lan", "192.0.2.1");        // no other name is looked up
    // Set before the login, so that the login too goes through the link whose delay each life sets
    // for itself.
    getLooper()->setProxy(link);
    logIn();
    LockWindowUpdate(getMainWindow()->getHandle()); // painting would take most of the time
    testdesk::typeAhead();
}

// Choosing

void TypingAhead::type(const Text& text) {
    // The pauses are left at 0, which choose() later replaces with random ones.
    for (const char character : text) strokes.push_back({.key = character, .isCharacter = true});
}

void TypingAhead::chooseInTable() {
    // clang-format off
    static const Stroke usual[] = {
        {'A'}, {'A'}, {'A'}, {'A'}, {VK_RETURN}, {VK_RETURN}, {VK_RETURN}, {'R'}, {'D'}, {'E'},
        {VK_DOWN}, {VK_DOWN}, {VK_UP}, {VK_HOME}, {VK_HOME}, {VK_END}};
    static const Stroke others[] = {
        {VK_DELETE}, {VK_INSERT}, {VK_ADD}, {VK_SUBTRACT}, {VK_NEXT}, {VK_PRIOR}, {VK_F5}, {VK_ESCAPE},
        {VK_TAB}, {VK_TAB, false, false, true}, {VK_DOWN, false, true}, {'A', false, false, true},
        {VK_F6}, {VK_F6, false, true}, {VK_F4, false, false, true}};
    // clang-format on
    strokes.push_back(dice.oneIn(4) ? dice.pick(others) : dice.pick(usual));
}

void TypingAhead::chooseInForm() {
    IWindow* const focused = IWindow::getFocusWindow();
    if (castTo<ITextEdit>(focused) && dice.oneIn(2)) {
        const Text held = focused->getText().c_str();
        if (held.find('.') != Text::npos) return type(dice.pick({"192.0.2.77", "10.1.2.3/24", "192.0.2.5"}));
        if (!held.empty() && std::isdigit(held[0])) return type(dice.pick({"1", "25", "100"}));
        return type(dice.pick({"forward", "servers", "cafe", "1", "20", "192.0.2.9/24", "ether1", "router"}));
    }
    // clang-format off
    static const Stroke usual[] = {
        {VK_TAB}, {VK_TAB}, {VK_TAB}, {VK_TAB, false, true}, {VK_TAB, false, false, true},
        {VK_RETURN}, {VK_RETURN}, {VK_RETURN}, {VK_ESCAPE}, {VK_SPACE}, {VK_DOWN}, {VK_UP}};
    static const Stroke others[] = {
        {VK_DELETE}, {VK_BACK}, {VK_INSERT}, {VK_ADD}, {VK_SUBTRACT}, {VK_LEFT}, {VK_RIGHT}, {VK_HOME},
        {VK_END}, {VK_NEXT}, {VK_F4}, {VK_F6}, {VK_F6, false, true}, {VK_F4, false, false, true}};
    // clang-format on
    strokes.push_back(dice.oneIn(5) ? dice.pick(others) : dice.pick(usual));
}

// In the window in front, and "Undo".
std::vector<ToolbarButton*> TypingAhead::findButtons() {
    std::vector<ToolbarButton*> buttons = shownBelow<ToolbarButton>(front());
    // This button sits in the main window, so looking below the window in front would not find it.
    for (ToolbarButton* button : shownBelow<ToolbarButton>(getMainWindow()))
        if (labelOf(button) == "Undo") buttons.push_back(button);
    std::erase_if(buttons, [](ToolbarButton* button) { return !button->isEnabled(); });
    return buttons;
}

// Returns false without adding a stroke if there is no button to press. The caller then goes on to
// its other choices, as if the dice had not asked for a click.
bool TypingAhead::chooseButton() {
    constexpr int timeToAim = 400;
    const std::vector<ToolbarButton*> buttons = findButtons();
    const Text chosen = buttons.empty() ? "" : labelOf(dice.pick(buttons));
    const bool isCopyOfFile = chosen == "Copy" && title() == "File List"; // waits for real time to pass
    if (chosen.empty() || isCopyOfFile) return false;
    strokes.push_back({.pause = timeToAim, .button = chosen});
    return true;
}

void TypingAhead::choose() {
    constexpr int timeToRead = 1500;
    IWindow* const focused = IWindow::getFocusWindow();
    const std::size_t first = strokes.size();
    // A message box is looked for before anything else. In one case out of four the user types on
    // blindly; otherwise he reads for 1500 ms and then presses a key that suits a box.
    if (findMessageBox() && dice.oneIn(4)) // he hasn't seen it yet
        type(dice.pick({"a", "re", "rad"}));
    else if (findMessageBox())
        strokes.push_back({.key = dice.pick({VK_RETURN, VK_RETURN, VK_ESCAPE, VK_TAB}), .pause = timeToRead});
    else if (getOpenMenu()) {
        for (int left = dice.between(1, 4); left > 0; --left) strokes.push_back({.key = VK_DOWN});
        strokes.push_back({.key = dice.oneIn(5) ? VK_ESCAPE : VK_RETURN});
    } else if (dice.oneIn(8) && chooseButton())
        return;
    else if (dynamic_cast<TableView*>(focused))
        chooseInTable();
    else if (dynamic_cast<TerminalView*>(focused))
        type("ls\r");
    else
        chooseInForm();
    // Fills in the pauses of the strokes just added. Those that came with one, such as the time to
    // read a box, keep it.
    for (Stroke& stroke : std::span(strokes).subspan(first))
        if (!stroke.pause) stroke.pause = dice.between(shortestPause, longestPause);
}

// Working

static Text describeFocus() {
    IWindow* const focused = IWindow::getFocusWindow();
    if (dynamic_cast<TableView*>(focused)) return "table"; // its rows may come and go
    return focused ? Text("\"") + focused->getText().c_str() + "\"" : "nothing";
}

// Rows may come and go.
Text TypingAhead::look() {
    Text seen = windows() + "\n" + box();
    for (IWindow* window : shownBelow(front())) seen += Text("\n") + window->getText().c_str();
    return seen;
}

void TypingAhead::click(const Stroke& stroke) {
    constexpr int longestLook = 5000;
    // Looks every 60 ms until the screen is what it was in the first life, and gives up after
    // about 5 seconds. The clicks of readKeys have nothing noted and don't wait here.
    for (int looked = 0; looked < longestLook && !stroke.seen.empty() && look() != stroke.seen;
         looked += shortestPause)
        testdesk::advance(shortestPause);
    // Taken after the looking, so that the next pause counts from the click itself, however long
    // the answer took.
    lastPress = GetTickCount();
    story += "click on " + stroke.button + "\tin " + title() + " " + describeFocus() + box() + "\n";
    const std::vector<ToolbarButton*> buttons = findButtons();
    const auto found = std::ranges::find(buttons, stroke.button, labelOf);
    // The click is already in the story but hits nothing. That is no failure by itself; the
    // comparison at the end decides.
    if (found == buttons.end()) return;
    const Point place = placeIn(*found, {8, 6});
    testdesk::click(place.x, place.y);
}

void TypingAhead::pressNext() {
    const std::size_t before = pressed;
    // Waits for what is left of the pause: with the last press at 1000, a pause of 100 and the
    // clock at 1060, that is 40 ms. At 1150 the unsigned sum wraps, the cast turns it into -50,
    // and the key follows at once.
    testdesk::advance(std::max(0, int(lastPress + strokes[pressed].pause - GetTickCount())));
    if (pressed != before) return; // a menu has opened meanwhile, and got it
    if (isChoosing && !strokes[pressed].button.empty()) strokes[pressed].seen = look();
    // A copy, and counted before it is sent: the key may open a menu, whose handler presses
    // further strokes and may add to the list. That would move the list's elements, and without
    // the count the same stroke would be pressed twice.
    const Stroke stroke = strokes[pressed++];
    if (!stroke.button.empty()) return click(stroke);
    lastPress = GetTickCount();
    story += "key " + std::to_string(stroke.key) + (stroke.isCharacter ? Text(" ") + char(stroke.key) : "") +
             (stroke.shift ? " with Shift" : "") + (stroke.control ? " with Ctrl" : "") + "\tin " + title() +
             " " + describeFocus() + box() + "\n";
    if (stroke.isCharacter)
        testdesk::type(Text(1, char(stroke.key)));
    else
        testdesk::stroke(stroke.key, stroke.shift, stroke.control);
}

// A menu waits for its user within the key that has opened it.
void TypingAhead::pressInMenu() {
    if (isChoosing && pressed == strokes.size()) choose();
    // A replay that has run out of strokes leaves the menu alone.
    if (pressed == strokes.size()) return;
    // Set again before the key is pressed, because that key may itself open the next menu and
    // would then not return until that one is closed.
    testdesk::whenMenuOpens([this] { pressInMenu(); });
    pressNext();
}

void TypingAhead::work(const std::function<void()>& openMenu) {
    constexpr int timeToRest = 8000;
    isChoosing = strokes.empty();
    lastPress = GetTickCount();
    // Comes before openMenu, which may already open a menu that waits for keys.
    testdesk::whenMenuOpens([this] { pressInMenu(); });
    openMenu();
    // While choosing there are 5 to 40 rounds, each of which may add several strokes. A replay has
    // none and presses its whole list in the loop below.
    for (int left = isChoosing ? dice.between(5, 40) : 0; left > 0; --left) {
        testdesk::advance(shortestPause);
        // With neither a window nor a box left there is nothing to aim at.
        if (!front() && !findMessageBox()) break;
        choose();
        while (pressed < strokes.size()) pressNext();
    }
    isChoosing = false;
    while (pressed < strokes.size()) pressNext();
    // Lets delayed answers arrive, and whatever they set off, before windows and router are
    // described.
    testdesk::advance(timeToRest);
}

Text TypingAhead::describeRouter() {
    // clang-format off
    constexpr std::pair<const char*, unsigned> clocks[] = {
        {"file", 4}, {"schedule", 302}, {"script", 108},           // made, begins, ran
        {"radius server", 0x7f00}, {"radius listener", 0x7f00}}; // were reset
    // clang-format on
    TextBuffer text;
    ostream out(&text);
    for (Section* section : router.objects.getAll())
        for (unsigned id : section->ids()) {
            nv::message fields = section->get(id).fields;
            for (const auto& [name, clock] : clocks)
                if (section->name == name) fields.eraseU32(clock);
            text.text += testing::PrintToString(section->path) + " " + section->name.c_str() + "\n";
            fields.dump(out, "", 1);
        }
    return text.text;
}

// Each life has a copy of the process.
TypingAhead::Life TypingAhead::live(unsigned roundTrip, const std::function<void()>& openMenu,
                                    const Strokes& planned) {
    // Opened before the fork, so that both processes share the file: the copy writes, and the
    // parent reads once the copy has ended.
    std::FILE* const told = std::tmpfile();
    // Text still in the buffer would be copied by the fork and printed twice.
    std::fflush(stdout);
    const pid_t copy = fork();
    if (copy == 0) {
        strokes = planned;
        // Half the round trip for each direction.
        link->delay = [=] { return roundTrip / 2; };
        link->onArriving = [this, changes = 0](unsigned, const nv::message& request) mutable {
            constexpr unsigned changing[] = {CMD_SET, CMD_SETOBJ, CMD_ADDOBJ, CMD_REMOVEOBJ, CMD_MOVEOBJ};
            constexpr unsigned runScript = 1;
            const unsigned command = request.getU32(SYS_CMD);
            // Only changes are counted, and only if some are to be refused: with refusedEach at 2,
            // the second, the fourth and so on meet ERROR_BUSY. Changes are counted in the order
            // in which they arrive, so a life that sent them in another order would have different
            // ones refused.
            if (refusedEach && std::ranges::count(changing, command) && ++changes % refusedEach == 0)
                router.refuseNext(command, ERROR_BUSY);
            return FarLink::Fate{.answerIsLate = command == runScript ? scriptTakes : 0};
        };
        work(openMenu);
        std::ostringstream text;
        for (const Stroke& one : strokes)
            text << one.key << ' ' << one.isCharacter << ' ' << one.shift << ' ' << one.control << ' '
                 << one.pause << ' ' << std::quoted(one.button) << ' ' << std::quoted(one.seen) << ' ';
        // Form feeds part strokes, story and what is left. The reader below has room for exactly
        // three parts, so none of the texts may contain one.
        text << '\f' << story << '\f' << windows() << "\n"
             << describeFocus() << "\n"
             << box() << "\n"
             << describeRouter();
        std::fputs(text.str().c_str(), told);
        std::fclose(told);
        std::fflush(stdout);
        // Leaves without running destructors or the rest of the tests. A failed expectation in the
        // copy becomes the exit status, which the parent checks.
        _exit(HasFailure());
    }
    int status = -1;
    waitpid(copy, &status, 0);
    EXPECT_EQ(status, 0);
    std::rewind(told);
    Text parts[3];
    unsigned part = 0;
    for (int byte; (byte = std::getc(told)) != EOF;)
        byte == '\f' ? void(++part) : parts[part].push_back(char(byte));
    std::fclose(told);
    Life life{parts[1], parts[2], {}};
    std::istringstream text(parts[0]);
    // Must read the fields in the order in which they were written above. The loop ends when no
    // complete stroke is left.
    for (Stroke one; text >> one.key >> one.isCharacter >> one.shift >> one.control >> one.pause >>
                     std::quoted(one.button) >> std::quoted(one.seen);)
        life.strokes.push_back(one);
    return life;
}

// Gives the first line of one that other lacks or has differently. Lines that other merely has in
// addition at its end are not reported, so an empty result doesn't mean that the two are equal. It
// serves the printout; the verdict is the caller's.
static Text findDifference(const Text& one, const Text& other) {
    std::istringstream lines(one), otherLines(other);
    for (Text line, otherLine; std::getline(lines, line);)
        if (!std::getline(otherLines, otherLine) || line != otherLine)
            return line + "\nfar from it: " + otherLine;
    return "";
}

// Each life starts from the same state, because all the work happens in copies and this process
// keeps its router and dice as they were. The first one runs without delay, and its strokes,
// planned or chosen, are replayed at the three distances. The first difference ends the trial.
bool TypingAhead::goesTheSame(const std::function<void()>& openMenu, const Strokes& planned) {
    const Life near = live(0, openMenu, planned);
    for (const unsigned roundTrip : {100, 200, 400}) {
        const Life far = live(roundTrip, openMenu, near.strokes);
        if (near.left == far.left) continue;
        std::printf("beside the router:\n%s\n%u ms from it:\n%s\nbeside it: %s\n", near.story.c_str(),
                    roundTrip, far.story.c_str(), findDifference(near.left, far.left).c_str());
        return false;
    }
    return true;
}

// "a cafe Enter": the keys of a user who knows the way. "[OK]" is a click, and "..." a look.
static Strokes readKeys(const Text& words) {
    constexpr std::pair<const char*, int> names[] = {
        {"Enter", VK_RETURN}, {"Down", VK_DOWN}, {"Home", VK_HOME}, {"Escape", VK_ESCAPE}};
    constexpr int usualPause = 80, timeToLook = 2000;
    Strokes strokes;
    std::istringstream text(words);
    int pause = usualPause;
    const auto add = [&](Stroke stroke) {
        // A look applies to one stroke only: "... [Undo]" clicks after 2000 ms, and the stroke
        // after it is back to 80.
        stroke.pause = std::exchange(pause, usualPause);
        strokes.push_back(stroke);
    };
    for (Text word; text >> word;) {
        const auto* named = std::ranges::find(names, word, [](const auto& one) { return one.first; });
        if (named != std::end(names))
            add({.key = named->second});
        else if (word == "...")
            pause = timeToLook;
        else if (word[0] == '[') {
            // Words are split at blanks, so a label with a blank is written with an underscore:
            // "[Run_Script]" clicks on "Run Script".
            std::ranges::replace(word, '_', ' ');
            add({.button = word.substr(1, word.size() - 2)});
        } else
            for (const char character : word) add({.key = character, .isCharacter = true});
    }
    return strokes;
}

TEST_F(TypingAhead, ReachesTheWindowsThatItIsMeantFor) {
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[this] {
             open("Interfaces");
             turnTo("VLAN");
             select("vlan10");
         },
         "a servers Enter a guests Enter a router Enter"},
        {[this] { open("IP", "Firewall"); },
         "a forward Enter a forward Enter a forward Enter a forward Enter"},
        {[this] { open("IP", "Firewall"); },
         "Home Enter forward Enter Down Enter output Enter Down Enter forward Enter Down"},
        {[this] { open("IP", "DNS"); }, "9.9.9.9 Enter"},
        // After an Undo a save waits until its object has been fetched again.
        {[this] { open("IP", "Addresses"); },
         "... [Undo] ... Enter Home Enter 192.0.2.8/24 [OK] Down Enter 203.0.113.9/24 Enter"},
        {[this] { // the script runs on
             // Set within a life's own process, so it doesn't carry over to the other cases. The
             // link asks for the value when the request arrives, which is why setting it this late
             // still works.
             scriptTakes = 20000;
             open("IP", "Addresses");
             open("System", "Scripts");
         },
         "... Home [Run_Script] ... Escape [Undo] ... Enter Home Enter 192.0.2.8/24 Enter "
         "Down Enter 203.0.113.9/24 Enter"},
        {[this] { open("IP", "Addresses"); },
         "Home Enter 192.0.2.8/24 [Apply] [OK] Down Enter 203.0.113.9/24 Enter"},
    };
    for (const auto& [openMenu, keys] : cases) EXPECT_TRUE(goesTheSame(openMenu, readKeys(keys))) << keys;
}

// The kept seeds fail if no key waits.
TEST_F(TypingAhead, DoesTheSameAtAnyDistance) {
    std::vector<unsigned> seeds{1, 6, 17, 31, 45, 1281};
    unsigned first = 0, last = 0;
    if (const char* const wanted = std::getenv("KESTRUN_SEEDS")) {
        // "1000-1999" fills both numbers. With a single one, such as "17", last is still 0 and has
        // to follow first. Text that is no number leaves both at 0, which tries seed 0 alone.
        if (std::sscanf(wanted, "%u-%u", &first, &last) == 1) last = first;
        seeds.clear();
        for (; first <= last; ++first) seeds.push_back(first);
    }
    const auto services = getServiceManager()->getServices();
    Text failed;
    for (const unsigned seed : seeds) {
        dice = Dice(seed);
        // Gives 0, 2 or 4: seed 6 refuses nothing, seed 1 every second change and seed 17 every
        // fourth.
        refusedEach = int(seed % 3) * 2;
        // The seed also picks the window to start from, so what a seed does depends on the list of
        // services as well.
        IService* const service = services[seed % services.size()];
        const auto openMenu = [service] {
            testdesk::click(1000, 700); // as if on the launcher
            openWindow(service, nullptr);
        };
        if (!goesTheSame(openMenu))
            failed += " " + std::to_string(seed) + " (" + service->getName().c_str() + ")";
    }
    EXPECT_EQ(failed, "") << "are the seeds that failed";
}

} // namespace
