/*
 * Acts as a person at the screen would: widgets are looked up through the library's own objects,
 * but clicks and the Enter key go through the X server. run() starts the library and does the work
 * inside a timer callback, so the waiting methods have to pump messages themselves, which rest()
 * does. waitForCalm() builds on rest() and on the time of the last drawing kept by `server`. The
 * constructor must have begun watching before that time means anything.
 */
#include "bench/menus/user.h"

#include <unistd.h>

#include <cstdio>

#include "app/entry.h"
#include "base/log.h"
#include "tests/app/mainscreen.h"
#include "tests/program.h"
#include "ui/table/tableview.h"
#include "wtk/tabs/tabpane.h"
#include "wtk/window/ipageswitch.h"
#include "wtk/window/timer.h"
#include "wtk/winmgr/mainloop.h"

static const std::string groupMark = " > ";

// The library's entry point never returns: the user works from within its message loop, as an add-on would.
void User::run(const std::function<bool(User&)>& work) {
    // Static, so that the lambda below can use it without a capture. It refers to `work`, which
    // stays valid because run() does not return.
    static const auto begin = [&](IEvent*) {
        User user;
        _exit(work(user) ? 0 : 1);
    };
    registerCtor([] { addTimer(1, bindFunction(begin), nullptr, false); }, nullptr);
    const Program router(DEMO_ROUTER);
    const std::string port = router.waitForLine();
    setenv("PATH", "", true); // no browser is to start
    cout.rdbuf(nullptr);
    // Holds pointers into `port`, which must therefore live as long as the client runs.
    const char* const options[] = {"rport", port.c_str(), nullptr};
    runEx(__builtin_frame_address(0), "127.0.0.1", "admin", "", options);
}

// The desktop's position is read once the main window is shown, and watching begins before the
// first wait for calm.
User::User() {
    while (!getMainWindow()->isShown()) rest(1);
    // Watches only the desktop: the meter above it keeps moving for a while after each answer.
    server.watch(findDesktop()->toScreen({}).y);
    waitForCalm();
}

// Time

void User::rest(unsigned milliseconds) {
    // Set by the timer through a reference. The loop cannot end before that, so the reference is
    // never used after the return.
    bool over = false;
    addTimer(milliseconds, bindFunction([&](IEvent*) { over = true; }), nullptr, false);
    while (!over) processMessage(getActiveApp());
}

void User::waitForCalm() {
    // Each drawing extends the wait. With calm = 150, a drawing 100 ms into the first rest leaves
    // 100 + 150 - 150 = 100 ms to wait. Stopping below 1 keeps the cast from giving a rest of 0.
    for (double left = calm; left >= 1; left = server.getLastDrawing() + calm - now()) rest(unsigned(left));
}

// A click takes effect when the button is released, so the time is measured from the release.
double User::click(const Point& screen, const std::function<bool()>& hasWorked) {
    constexpr unsigned held = 10, patience = 10'000;
    server.moveMouse(screen);
    server.setButton(true);
    // The client's loop runs meanwhile, so it can take in the press before the release is sent.
    rest(held);
    const double released = now();
    server.setButton(false);
    // Comes before the wait for calm, because a slow answer may leave the screen still for longer
    // than `calm`. The default condition is true at once and skips the loop.
    for (; !hasWorked(); rest(1)) {
        if (now() - released < patience) continue;
        std::puts("a click has opened nothing");
        _exit(2);
    }
    waitForCalm();
    // Negative if nothing was drawn below the watched line since the release.
    return server.getLastDrawing() - released;
}

// The launcher

static Point placeOfEntry(LauncherList* list, const std::string& name) {
    // The name must be among the entries, as the search has no other end.
    int index = 0;
    while (name != list->getGroup()->child(index)->getName().c_str()) ++index;
    return placeOfEntry(list, index);
}

std::vector<std::string> User::listMenus() {
    std::vector<std::string> menus;
    IMenuEntry* root = findLauncher()->getGroup();
    // A null child ends the list. An entry with children is represented by them and isn't listed
    // itself.
    for (unsigned i = 0; IMenuEntry* entry = root->child(i); ++i) {
        const std::string name = entry->getName().c_str();
        if (!entry->count() && name != "Exit") menus.push_back(name);
        for (unsigned k = 0; k < entry->count(); ++k)
            menus.push_back(name + groupMark + entry->child(k)->getName().c_str());
    }
    return menus;
}

double User::open(const std::string& menu) {
    // In "IP > Addresses" the mark is at 2, so the group is "IP" and the rest starts at 2 + 3 = 5.
    // Without a mark, substr(0, npos) gives the whole name.
    const std::size_t mark = menu.find(groupMark);
    const Point place = placeOfEntry(findLauncher(), menu.substr(0, mark));
    // The frames are counted before any click. A message box counts as an answer too.
    const auto hasOpened = [before = listFrames().size()] {
        return listFrames().size() > before || findMessageBox();
    };
    if (mark == menu.npos) return click(place, hasOpened);
    // The submenu must be there before the place of its entry can be found. The time of this first
    // click is dropped.
    click(place, [&] { return findListBeside(place); });
    return click(placeOfEntry(findListBeside(place), menu.substr(mark + groupMark.size())), hasOpened);
}

// Windows

template<class Kind> static Kind* findInFront() {
    const std::vector<Kind*> found = shownBelow<Kind>(findDesktop()->getActivePane());
    return found.empty() ? nullptr : found[0];
}

bool User::openFirstRow() {
    TableView* table = findInFront<TableView>();
    if (!table || !table->rows.size()) return false;
    // Aims half a line above the row's lower edge. The click comes before Enter because the key
    // goes to whatever has the focus.
    click(table->toScreen({12, table->viewport.getRowRect(0).bottom - lineHeight / 2}));
    server.strokeEnter();
    waitForCalm();
    return true;
}

void User::turnTo(const char* page) {
    ITabPane* pages = findInFront<ITabPane>();
    if (pages) castTo<IPageSwitch>(pages)->selectPage(castTo<IWindow>(pages->getPage(page)));
    waitForCalm();
}

void User::turnAllPages() {
    ITabPane* pages = findInFront<ITabPane>();
    // Takes one step for each page, or none without a tab pane, and lets each page finish drawing
    // before the next.
    for (int left = pages ? pages->getCount() : 0; left > 0; --left) {
        pages->selectNextTab(true);
        waitForCalm();
    }
}

void User::start() {
    if (IWindow* button = findBelow(findDesktop()->getActivePane(), "Start")) click(placeIn(button, {8, 6}));
}

int User::closeAll() {
    int closed = 0;
    // Both loops look again after each closing and pump no messages between, so they rely on a
    // closed window no longer being found.
    for (; findMessageBox(); ++closed) findMessageBox()->destroy();
    for (; findDesktop()->getActivePane(); ++closed) findDesktop()->closeActivePane();
    waitForCalm();
    return closed;
}

void User::maximize() {
    ShowWindow(getMainWindow()->getHandle(), SW_SHOWMAXIMIZED);
    waitForCalm();
}
