// The session, the launcher, windows and buttons. Tables and fields are in the files beside this one.
#include "tests/menus/menutest.h"

#include "api/routing/handler.h"
#include "app/constructors.h"
#include "app/mainwindow.h"
#include "tests/app/mainscreen.h"
#include "ui/table/tableview.h"
#include "wtk/bars/toolbarbutton.h"
#include "wtk/tabs/tabpane.h"
#include "wtk/widget/checkbox.h"
#include "wtk/window/ipageswitch.h"
#include "wtk/window/navigation.h"

using Text = std::string;

// Tells the first text by its address, not its value, so equal texts keep their separators: {"a",
// "a"} gives "a, a".
Text MenuTest::join(const Texts& texts) {
    Text joined;
    for (const Text& text : texts) joined += &text == texts.data() ? text : ", " + text;
    return joined;
}

// The reverse of `join`, as long as no text is empty or has ", " in it. From "a, b" it takes "a"
// (end 1), goes on at 3, and takes "b" up to the size, 4. An empty string gives no texts, and an
// empty last one is lost, since the loop ends where the string does.
MenuTest::Texts MenuTest::split(const Text& joined) {
    Texts texts;
    for (std::size_t start = 0, end; start < joined.size(); start = end + 2) {
        end = std::min(joined.find(", ", start), joined.size());
        texts.push_back(joined.substr(start, end - start));
    }
    return texts;
}

// The session

MenuTest::MenuTest() = default;

MenuTest::~MenuTest() { EXPECT_EQ(box(), "") << "nobody has expected it"; }

void MenuTest::declareMenus() {
    // The flag is set before the constructors run, so a test may call this ahead of `logIn`, which
    // calls it again to no effect.
    static bool declared = false;
    if (!std::exchange(declared, true)) runConstructors();
}

void MenuTest::logIn(const string& user, const string& password) {
    declareMenus();
    setRunOption("rport", std::to_string(port).c_str());
    application = createApplication("127.0.0.1", user, password);
    // From here on, the test desk can drive the client's messages; the waiting below relies on
    // that.
    testdesk::setStep([this] { processMessage(application); });
    prepareApp(application);
    ASSERT_TRUE(waitForMainWindow()) << box();
    ShowWindow(getMainWindow()->getHandle(), SW_SHOWMAXIMIZED);
    talk();
    // What the login itself has asked doesn't count: `takeRequests` begins with what the test
    // does.
    router.asked.clear();
}

// The router answers in order: when nothing was asked while two idle requests went to and fro, all is said.
void MenuTest::talk() {
    static constexpr unsigned idlePath[] = {1, noID};
    const auto isIdle = [](const DemoRouter::Asked& request) { return request.command == CMD_NOOP; };
    for (int quiet = 0; quiet < 2;) {
        const unsigned heard = router.asked.size();
        // Shared with the reply, which may still come when the waiting below has given up and this
        // round's variables are gone.
        const auto answered = std::make_shared<bool>();
        nv::message nothing;
        getGlobalHandler()->request(CMD_NOOP, idlePath, nothing,
                                    bindReply([answered](const nv::message&) { *answered = true; }), 0);
        // Neither an answer nor a request within the limit means that nobody is talking, so it
        // gives up without failing the test.
        if (!testdesk::waitUntil([&] { return *answered || router.asked.size() > heard; }, 200)) return;
        testdesk::waitUntil([&] { return *answered; }, 200);
        testdesk::advance(1); // frames lay themselves out a moment later
        // Takes out the idle requests of this round, so that tests don't see them and only real
        // ones count below. With 3 heard before, an idle one and a list request make 5, then 4:
        // not 3, so the count of quiet rounds starts again at 0.
        router.asked.erase(std::remove_if(router.asked.begin() + heard, router.asked.end(), isIdle),
                           router.asked.end());
        quiet = router.asked.size() == heard ? quiet + 1 : 0;
    }
}

// Passes the time in pieces: 1200 become 500, 500 and 200, with a `talk` after each. As `talk`
// moves the clock too, a little more than was asked for can pass. Zero does nothing at all.
void MenuTest::wait(int milliseconds) {
    constexpr int step = 500; // what a timer has asked is answered before it fires again
    for (int left = milliseconds; left > 0; left -= step) {
        testdesk::advance(std::min(left, step));
        talk();
    }
}

// The launcher

static int findEntry(IMenuEntry* group, const Text& name) {
    for (unsigned i = 0; i < group->count(); ++i)
        if (name == group->child(i)->getName().c_str()) return i;
    // This marks the test as failed but doesn't stop it, so a caller must expect the -1.
    ADD_FAILURE() << "the launcher has no " << name;
    return -1;
}

Text MenuTest::launcher(const Text& group) {
    if (!application) logIn();
    IMenuEntry* listed = findLauncher()->getGroup();
    if (!group.empty()) listed = listed->child(findEntry(listed, group));
    Texts names;
    for (unsigned i = 0; listed && i < listed->count(); ++i)
        names.push_back(listed->child(i)->getName().c_str());
    return join(names);
}

void MenuTest::exit() {
    // Must come before the shutdown. GetMessageA returns 0 for WM_QUIT, so that message only ends
    // the step here.
    testdesk::setStep([] { // the client's own loop would end the process, and the test with it
        if (MSG message; GetMessageA(&message, 0, 0, 0)) DispatchMessageA(&message);
    });
    dynamic_cast<MainWindow*>(getMainWindow())->shutDown();
}

// Clicks its way as a user would: first on the group, then on the entry in the list that has
// opened beside that place. Without a group, the entry is looked for in the launcher itself.
void MenuTest::open(const Text& group, const Text& entry) {
    if (!application) logIn();
    LauncherList* list = findLauncher();
    if (!group.empty()) {
        const int index = findEntry(list->getGroup(), group);
        if (index < 0) return;
        const Point place = placeOfEntry(list, index);
        clickAt(place);
        list = findListBeside(place);
        ASSERT_TRUE(list) << group << " has not opened";
    }
    if (const int index = findEntry(list->getGroup(), entry); index >= 0) clickAt(placeOfEntry(list, index));
}

// Windows

std::vector<IWindow*> MenuTest::frames() { return listFrames(); }

IWindow* MenuTest::front() {
    const std::vector<IWindow*> all = frames();
    return all.empty() ? nullptr : all[0];
}

Text MenuTest::title() { return front() ? front()->getText().c_str() : ""; }

Text MenuTest::windows() {
    Texts titles;
    for (IWindow* frame : frames()) titles.push_back(frame->getText().c_str());
    return join(titles);
}

void MenuTest::raise(const Text& wanted) {
    // Of several windows with the same title, the foremost is taken. `frames` gives a list of its
    // own, so the new order doesn't disturb the loop.
    for (IWindow* frame : frames()) {
        if (wanted != frame->getText().c_str()) continue;
        frame->requestFocus();
        return talk();
    }
    ADD_FAILURE() << "no window " << wanted << " among " << windows();
}

void MenuTest::close() {
    ASSERT_TRUE(front());
    findDesktop()->closeActivePane();
    talk();
}

void MenuTest::closeAll() {
    // The number is taken once, so a window that stays open or brings up another can't keep this
    // going for ever; what is left fails the check below. `front` is asked again each time, since
    // one window may take others with it.
    for (int left = frames().size(); left > 0 && front(); --left) close();
    EXPECT_EQ(windows(), "");
}

Text MenuTest::tabs() {
    const std::vector<ITabPane*> panes = shownBelow<ITabPane>(front());
    Text titles;
    // The pane has its titles in one string with tabs between them: "General\tStatus" becomes
    // "General, Status". Only the first pane is read, while `turnTo` searches them all.
    for (char letter : panes.empty() ? string() : panes[0]->getText())
        titles += letter == '\t' ? Text(", ") : Text(1, letter);
    return titles;
}

void MenuTest::turnTo(const Text& tab) {
    for (ITabPane* pane : shownBelow<ITabPane>(front())) {
        // With a tab character at both ends, only a whole title matches: "Stat" doesn't find
        // "Status".
        if (Text(("\t" + pane->getText() + "\t").c_str()).find('\t' + tab + '\t') == Text::npos) continue;
        castTo<IPageSwitch>(pane)->selectPage(castTo<IWindow>(pane->getPage(tab.c_str())));
        pane->requestFocus();
        return talk();
    }
    ADD_FAILURE() << "no tab " << tab << " among " << tabs();
}

void MenuTest::savePicture(const Text& pngPath) {
    ASSERT_TRUE(front());
    testdesk::settle();
    testdesk::window(front()->getHandle()).save(pngPath);
}

// Buttons

IWindow* MenuTest::find(const Text& text) {
    // The order decides between equal texts: a toolbar button comes before a check box, and both
    // before anything else, such as a label.
    for (ToolbarButton* button : shownBelow<ToolbarButton>(front()))
        if (labelOf(button) == text && !(table() && button->getHandle() == table()->getHandle()))
            return button;
    for (CheckBox* checkBox : shownBelow<CheckBox>(front()))
        if (labelOf(checkBox) == text) return checkBox;
    return findBelow(front(), text.c_str());
}

void MenuTest::press(const Text& text) {
    ASSERT_TRUE(find(text)) << title() << " has no " << text << ", but " << buttons();
    click(find(text));
}

void MenuTest::answer(const Text& button) {
    IWindow* found = findBelow(findMessageBox(), button.c_str());
    ASSERT_TRUE(found) << "no box with " << button << ": " << box();
    wait(keyboardRest); // to read it, or a box that has come by itself doesn't hear the click
    click(found);
}

void MenuTest::click(IWindow* window) {
    ASSERT_TRUE(window);
    const Point size = window->getBounds().size();
    // Near the top left corner, but within small things too: in one of 10 by 8, the click goes to
    // 5, 4.
    clickAt(placeIn(window, {std::min(8, int(size.x) / 2), std::min(6, int(size.y) / 2)}));
}

// Two clicks less than 8 apart in both directions could pass for a double click, so time goes by
// between them. After 100, 50 a click at 105, 52 waits, and one at 108, 50 doesn't. The place is
// remembered either way, so call this once for each click.
void MenuTest::avoidDoubleClick(const Point& screen) {
    const Point distance = screen - std::exchange(lastClick, screen);
    if (std::abs(distance.x) < 8 && std::abs(distance.y) < 8) wait(GetDoubleClickTime() + 1);
}

void MenuTest::clickAt(const Point& screen, unsigned button) {
    avoidDoubleClick(screen);
    testdesk::click(screen.x, screen.y, button);
    talk();
}

Text MenuTest::driveMenu(const std::function<void()>& openMenu, const Text& entry) {
    Texts entries;
    bool chosen = false;
    // Set before the menu opens, because the menu holds up `openMenu` until it is answered.
    testdesk::whenMenuOpens([&] {
        for (const testdesk::MenuEntry& item : testdesk::readMenu()) {
            // A grey entry gets its brackets before the comparison, so asking for "Remove" doesn't
            // choose "(Remove)" and the test fails. The loop goes on after the choice, to return
            // all the entries.
            entries.push_back(item.enabled ? item.text : "(" + item.text + ")");
            if (!chosen && entries.back() == entry) testdesk::chooseMenuItem(item.id), chosen = true;
        }
    });
    openMenu();
    // The handler refers to local variables and mustn't outlive this call.
    testdesk::whenMenuOpens(nullptr);
    EXPECT_TRUE(chosen || entry.empty()) << "no " << entry << " in the menu: " << join(entries);
    return join(entries);
}

// The router

nv::message MenuTest::lastAsked(const Path& path, unsigned command) {
    const vector<nv::message> all = asked(path, command);
    // `takeRequests` empties the record, but it is called only if the check fails.
    EXPECT_FALSE(all.empty()) << "the router was not asked that, but: " << takeRequests();
    // The check above doesn't end the function, and `back` of an empty vector is undefined.
    return all.empty() ? nv::message() : all.back();
}

nv::message MenuTest::stored(const Path& path, unsigned id) {
    Section* list = router.objects.find(path, false);
    EXPECT_TRUE(list && list->has(id));
    return list ? list->get(id, router.getUptime()).fields : nv::message();
}

nv::message MenuTest::stored(const Path& path) {
    Section* item = router.objects.find(path, true);
    EXPECT_TRUE(item);
    return item ? item->get(itemID, router.getUptime()).fields : nv::message();
}

static Text describe(const DemoRouter::Asked& request) {
    static constexpr struct {
        unsigned command;
        const char* name;
    } names[] = {{CMD_GETALL, "list"}, {CMD_GETOBJ, "get one"}, {CMD_SETOBJ, "set one"},
                 {CMD_ADDOBJ, "add"},  {CMD_MOVEOBJ, "move"},   {CMD_REMOVEOBJ, "remove"},
                 {CMD_GET, "get"},     {CMD_SET, "set"},        {CMD_START, "start"},
                 {CMD_POLL, "poll"},   {CMD_CANCEL, "cancel"}};
    constexpr unsigned detailsField = 0xfe000c;
    Text text;
    for (unsigned number : request.path) text += (text.empty() ? "" : ",") + std::to_string(number);
    // A command that isn't in the table is told by its number, as " command 3".
    const auto* known = std::ranges::find(names, request.command, [](auto& one) { return one.command; });
    text +=
        known != std::end(names) ? Text(" ") + known->name : " command " + std::to_string(request.command);
    const unsigned* details = request.message.findU32(detailsField);
    return details && request.command == CMD_GETALL ? text + " " + std::to_string(*details) : text;
}

Section& MenuTest::serveList(const Path& path, std::initializer_list<sample::Fields> objects,
                             const std::vector<Section::Command>& commands) {
    // The section comes back by reference; a test that wants to change it later must keep a
    // reference, not a copy.
    return router.add({.path = path, .name = "thing", .commands = commands}, objects);
}

Section& MenuTest::serveItem(const Path& path, const sample::Fields& fields) {
    return router.add({.path = path, .name = "settings", .kind = Section::item}, {fields});
}

void MenuTest::expectRefused(const Text& field, const Text& button) {
    // Drops what was asked earlier, so the empty result below speaks of this press alone.
    takeRequests();
    press(button);
    EXPECT_TRUE(box().starts_with("Wrong " + field + "|")) << field << ": " << box();
    EXPECT_EQ(takeRequests(), "");
    // An open box would fail the test at its end; without one, `answer` would only add a second
    // failure.
    if (findMessageBox()) answer("OK");
}

Text MenuTest::takeRequests() {
    Texts seen;
    Text all;
    for (const DemoRouter::Asked& request : router.asked) {
        const unsigned command = request.command;
        if (command == CMD_GETPOLICIES || command == CMD_SUBSCRIBE || command == CMD_UNSUBSCRIBE) continue;
        const Text text = describe(request);
        // Compares the descriptions, not the messages: two "set one" to the same path with
        // different values are told once. To see the values, use `asked` or `lastAsked` before
        // this call clears the record.
        if (std::ranges::count(seen, text)) continue;
        seen.push_back(text);
        all += all.empty() ? text : "; " + text;
    }
    router.asked.clear();
    return all;
}
