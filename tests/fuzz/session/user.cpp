/*
 * Acts like a user without a plan. An action picks a target among the widgets of the window in
 * front, works out a place on the screen, and sends mouse or key input through testdesk; if its
 * kind of target is missing, it often falls back to a plainer click. Actions that need the main
 * window ask isFree first, while answerBox, leaveInnerLoop and closeAll get out of boxes, menus,
 * drags and windows. On the way widgets notes what it has seen, from which
 * checkClosedWindowsAreFreed later finds windows that were closed but still take up memory.
 */
#include "tests/fuzz/session/user.h"

#include "api/services.h"
#include "app/mainwindow.h"
#include "base/client.h"
#include "platform/exchange.h"
#include "platform/loop.h"
#include "platform/testing.h"
#include "tests/fuzz/session/ownprocess.h"
#include "tests/ui/screen.h"
#include "ui/table/tableview.h"
#include "wtk/bars/toolbarbutton.h"
#include "wtk/edit/icombobox.h"
#include "wtk/edit/itextedit.h"
#include "wtk/exchange/clipboard.h"
#include "wtk/exchange/dataobject.h"
#include "wtk/exchange/dragging.h"
#include "wtk/exchange/icopyhooks.h"
#include "wtk/tabs/tabpane.h"
#include "wtk/window/navigation.h"
#include "wtk/winmgr/mdidesktop.h"

// What there is to see

static MDIDesktop* desktop() {
    return castTo<MDIDesktop>(static_cast<MainWindow*>(getMainWindow())->getDesktop());
}

// A message box goes before the active pane, and that before the main window, so there is a result
// also when no pane is open.
static IWindow* front() {
    if (IWindow* box = findMessageBox()) return box;
    return desktop() && desktop()->getActivePane() ? desktop()->getActivePane() : getMainWindow();
}

// Else the user can't reach the launcher or another window.
static bool isFree() {
    return getMainWindow()->isShown() && !findMessageBox() && !InnerLoop::depth && !GetCapture();
}

// Reads the first word of the object, where the pointer to its virtual functions is. This needs no
// call, so it also works for a block that may hold something else by now.
static const void* classOf(const void* object) { return *static_cast<const void* const*>(object); }

std::vector<IWindow*> RestlessUser::widgets() {
    std::vector<IWindow*> all = shownBelow(front());
    all.push_back(front());
    // The address is stored inverted: a plain pointer here would make the leak check take a lost
    // window for one in use. Widgets of the main window aren't noted.
    if (front() != getMainWindow())
        for (IWindow* widget : all) seen[~std::uintptr_t(widget)] = classOf(widget);
    return all;
}

// Null if no enabled widget of this kind is shown in front, so each caller needs another way.
template<class Kind> Kind* RestlessUser::pickWidget(Dice& dice) {
    std::vector<Kind*> found;
    for (IWindow* widget : widgets())
        if (auto* wanted = dynamic_cast<Kind*>(widget); wanted && wanted->isEnabled())
            found.push_back(wanted);
    return found.empty() ? nullptr : dice.pick(found);
}

static Point somewhereIn(IWindow* window, Dice& dice) {
    const Point size = window->getBounds().size();
    return placeIn(window,
                   {dice.between(0, std::max(size.x - 1, 0)), dice.between(0, std::max(size.y - 1, 0))});
}

static Point middleOf(IWindow* window) {
    return placeIn(window, {window->getBounds().width() / 2, window->getBounds().height() / 2});
}

// Up to ten pixels outside a screen of 1024 by 768, on each side.
static Point somewhereOnScreen(Dice& dice) { return {dice.between(-10, 1034), dice.between(-10, 778)}; }

// In a row or in the titles above them, and rather in the first columns.
static Point somewhereInTable(TableView* table, Dice& dice) {
    // In a table 400 wide, x goes up to 400 or, half of the time, up to 100.
    const int x = dice.between(2, std::max(2, table->getBounds().width() / dice.pick({1, 4})));
    if (!table->rows.size() || dice.oneIn(6)) return table->toScreen({x, dice.pick({6, 6, 60})});
    const unsigned place = dice.below(table->rows.size());
    // Scrolls first, since the place of the row is asked from the viewport afterwards.
    table->scrollToKey(table->rows.keyAt(place));
    return table->toScreen({x, table->viewport.getRowRect(place).bottom - 4});
}

static void click(const Point& place, unsigned button = MK_LBUTTON) {
    testdesk::click(place.x, place.y, button);
}

static void clickSomehow(const Point& place, Dice& dice, unsigned doubleClicks) {
    // The key that goes down here must come up again below, or it would change the meaning of all
    // later input.
    const int held = dice.oneIn(6) ? dice.pick<int>({VK_SHIFT, VK_CONTROL}) : 0;
    if (held) testdesk::keyDown(held);
    if (dice.oneIn(doubleClicks))
        testdesk::doubleClick(place.x, place.y);
    else
        click(place, dice.oneIn(3) ? MK_RBUTTON : MK_LBUTTON);
    if (held) testdesk::keyUp(held);
}

static void dragBetween(const Point& from, const Point& to) {
    testdesk::moveMouse(from.x, from.y);
    testdesk::press();
    // A stop halfway lets the window see the drag under way, not just its end.
    testdesk::moveMouse((from.x + to.x) / 2, (from.y + to.y) / 2);
    testdesk::moveMouse(to.x, to.y);
    testdesk::release();
}

// Windows

void RestlessUser::openMenu(Dice& dice) {
    static const char* const favourite = std::getenv("KESTRUN_MENU");
    // The dice are thrown even if a favourite replaces the result, so the same input leads to the
    // same later choices.
    Reference<IService> service = dice.pick(getServiceManager()->getServices());
    for (const Reference<IService>& each : getServiceManager()->getServices())
        if (favourite && each->getName() == favourite) service = each;
    if (isTracing()) std::printf("opens %s\n", service->getName().c_str());
    if (isFree()) openWindow(service, nullptr);
}

void RestlessUser::turnPage(Dice& dice) {
    const Reference<ITabPane> pane = pickWidget<ITabPane>(dice);
    // A pane can be in a window while a menu or a drag has the mouse, so both are asked.
    if (!pane || !isFree()) return clickRow(dice);
    if (dice.oneIn(3)) return click(placeIn(pane, {dice.between(0, pane->getBounds().width()), 10}));
    // One step up to as many as there are tabs: 1 to 4 in a pane of four.
    for (unsigned left = 1 + dice.below(pane->getCount()); left > 0; --left) pane->selectNextTab(true);
}

// Ctrl+F6 goes to the next window, and with Shift to the previous one.
void RestlessUser::raiseWindow(Dice& dice) { testdesk::stroke(VK_F6, dice.oneIn(2), true); }

void RestlessUser::closeWindow(Dice&) {
    if (isFree()) desktop()->closeActivePane();
}

void RestlessUser::resizeWindow(Dice& dice) {
    if (dice.oneIn(8))
        return testdesk::resizeWindow(getMainWindow()->getHandle(),
                                      {0, 0, dice.between(0, 1024), dice.between(400, 768)});
    RECT place{};
    GetWindowRect(front()->getHandle(), &place);
    // The title is taken 40 pixels from the left and 10 from the top, and the corner 2 pixels
    // inside the frame. Dragging the one moves the window, dragging the other changes its size.
    const Point title(place.left + 40, place.top + 10), corner(place.right - 2, place.bottom - 2);
    if (dice.oneIn(6)) return testdesk::doubleClick(title.x, title.y);
    const Point from = dice.oneIn(4) ? title : corner;
    dragBetween(from, somewhereOnScreen(dice));
}

// The mouse

void RestlessUser::pressButton(Dice& dice) {
    IWindow* button = pickWidget<ToolbarButton>(dice);
    // Picks just once more, so a window can still be closed this way, but less often.
    if (button && (button->getText() == "Cancel" || button->getText() == "Close"))
        button = pickWidget<ToolbarButton>(dice); // rather stay
    if (button && isTracing()) std::printf("presses %s\n", labelOf(button).c_str());
    if (button) click(middleOf(button));
}

void RestlessUser::clickRow(Dice& dice) {
    TableView* table = pickWidget<TableView>(dice);
    // A window without a table gets a click on some widget instead.
    table ? clickSomehow(somewhereInTable(table, dice), dice, 2) : clickWidget(dice);
}

void RestlessUser::clickWidget(Dice& dice) {
    IWindow* widget = dice.pick(widgets());
    // Containers are shown along with what they contain. Up to three new picks make it likelier
    // that a widget without children is hit.
    for (int tries = 3; tries > 0 && widget->getChildrenCount(); --tries) widget = dice.pick(widgets());
    const Point place = somewhereIn(widget, dice);
    dice.oneIn(3) ? clickSomehow(place, dice, 3) : click(place);
}

void RestlessUser::clickAnywhere(Dice& dice) {
    const Point onTopBar(dice.between(0, 1024), 14);
    clickSomehow(dice.pick({somewhereOnScreen(dice), somewhereIn(front(), dice), onTopBar}), dice, 8);
}

void RestlessUser::chooseValue(Dice& dice) {
    IComboBox* box = pickWidget<IComboBox>(dice);
    if (!box) return clickRow(dice);
    // The arrow is at the right edge, 6 pixels inside.
    const Point arrow = placeIn(box, {box->getBounds().width() - 6, box->getBounds().height() / 2});
    click(arrow);
    // The list opens below the box: the second click goes 30 pixels to the left and 14 to 50, or
    // to 150, further down.
    if (!dice.oneIn(5))
        click(arrow + Point(-30, dice.between(14, dice.pick({50, 150})))); // else it stays open
}

void RestlessUser::drag(Dice& dice) {
    TableView* table = pickWidget<TableView>(dice);
    const Point from =
        table && !dice.oneIn(4) ? somewhereInTable(table, dice) : somewhereIn(dice.pick(widgets()), dice);
    dragBetween(from, from + Point{dice.between(-100, 100), dice.between(-60, 60)});
}

namespace {

// Offers one file in the form in which a file manager does it, for the clipboard as well as for
// dragging.
struct FileManager : ICopyHooks {
    bool fill(IBase*, IDataObject* data) override {
        // The first member tells where the names begin, right behind the header. The last one says
        // that they aren't in wide characters.
        const DROPFILES header{sizeof header, {}, false, false};
        const std::string block =
            std::string(reinterpret_cast<const char*>(&header), sizeof header) + path + '\0';
        // The list of names ends with an empty one, so two zeros are needed: the one added to the
        // path, and the one that c_str() has behind the block, counted by the + 1. A path of 5
        // characters takes 7 bytes.
        return setData(data, CF_HDROP, block.c_str(), block.size() + 1);
    }
    bool complete(IDataObject*) override { return true; }
    void dataReleased(IDataObject*) override {}

    std::string path;
};

} // namespace

void RestlessUser::dropFiles(Dice& dice) {
    if (!isFree()) return;
    const Reference<FileManager> source = new FileManager;
    // Needs at least one file, as pick would read past an empty list.
    source->path = dice.pick(files);
    if (dice.oneIn(3)) {
        copyToClipboard(getMainWindow(), source);
        return testdesk::stroke('V', false, true);
    }
    testdesk::moveMouse(0, 0);
    // The button has to be down before the drag begins, and comes up after doDragging has
    // returned.
    testdesk::press();
    doDragging(getMainWindow(), source, {});
    testdesk::release();
}

void RestlessUser::turnWheel(Dice& dice) {
    const Point place = somewhereIn(dice.pick(widgets()), dice);
    testdesk::moveMouse(place.x, place.y);
    // 120 is one notch of a wheel, so this is up to ten notches either way.
    testdesk::turnWheel(dice.between(-10, 10) * 120);
}

void RestlessUser::point(Dice& dice) {
    const Point place = somewhereIn(dice.pick(widgets()), dice);
    testdesk::moveMouse(place.x, place.y);
    // The mouse rests for a while, so that what waits for this has time to appear.
    testdesk::advance(700);
}

// The keys

void RestlessUser::strikeKey(Dice& dice) {
    static constexpr int keys[] = {VK_RETURN, VK_RETURN, VK_TAB,    VK_TAB,  VK_SPACE, VK_UP,    VK_DOWN,
                                   VK_DOWN,   VK_LEFT,   VK_RIGHT,  VK_HOME, VK_END,   VK_PRIOR, VK_NEXT,
                                   VK_INSERT, VK_INSERT, VK_DELETE, VK_BACK, VK_ESCAPE};
    do {
        if (dice.oneIn(4)) {
            testdesk::stroke(dice.pick("ACVXZFDEMG"), false, true);
            // Jumps to the condition below, so the dice decide here too whether another key
            // follows.
            continue;
        }
        // Mostly a key that means something to a window, else any of the 256 codes.
        const int key = dice.oneIn(6) ? dice.below(256) : dice.pick(keys);
        const bool shift = dice.oneIn(6), control = dice.oneIn(10), alt = dice.oneIn(30);
        testdesk::stroke(key, shift, control, alt);
    } while (dice.oneIn(2));
}

void RestlessUser::fillField(Dice& dice) {
    static constexpr const char* texts[] = {
        "",    "0",  "1",   "1",        "7",        "64",         "1500",        "-1",     "4294967295",
        "1-9", "1M", "1.5", "10.0.0.1", "10.0.0.1", "10.0.0.0/8", "1::2",        "::/0",   "00:00:05",
        "1d",  "a",  "e",   "ether1",   "host",     "a,b",        "Jan/01/2020", "%s\xe4", "2:0:0:0:0:1"};
    ITextEdit* edit = pickWidget<ITextEdit>(dice);
    // The click gives the field the focus. Without a field, the text goes to whatever has the
    // focus already.
    if (edit) click(middleOf(edit));
    edit && !dice.oneIn(4) ? typeOver(dice.pick(texts)) : testdesk::type(dice.pick(texts));
}

// Getting on

void RestlessUser::answerBox(Dice& dice) {
    // An answer may bring up the next box. After five the user turns to something else, even if a
    // box is left.
    for (int left = 5; left > 0 && findMessageBox(); --left) {
        testdesk::advance(keyboardRest); // or a box that has come by itself doesn't hear the click
        pressButton(dice);
    }
}

void RestlessUser::leaveInnerLoop(Dice& dice) {
    if (const std::vector<testdesk::MenuEntry> entries = testdesk::readMenu(); !entries.empty()) {
        const testdesk::MenuEntry entry = dice.pick(entries);
        if (isTracing()) std::printf("chooses %s\n", entry.text.c_str());
        // A disabled entry isn't chosen by its number; the arrow keys and Return are tried
        // instead, which may end on any entry.
        if (entry.enabled && !dice.oneIn(4)) return testdesk::chooseMenuItem(entry.id);
        for (unsigned left = dice.below(12); left > 0; --left) // the keys reach submenus too
            testdesk::stroke(dice.pick<int>({VK_UP, VK_DOWN, VK_DOWN, VK_RIGHT}));
        return testdesk::stroke(VK_RETURN);
    }
    // Without a menu the loop may be that of a drag, which ends when the button comes up, here
    // rather over a table.
    TableView* table = pickWidget<TableView>(dice);
    const Point place = table && !dice.oneIn(4) ? somewhereInTable(table, dice) : somewhereOnScreen(dice);
    testdesk::moveMouse(place.x, place.y);
    testdesk::release();
}

void RestlessUser::closeAll(Dice& dice) {
    constexpr int mostWindows = 2000, pause = 1000; // a quick press on the next box would reach nobody
    for (int left = mostWindows; front() != getMainWindow(); --left) {
        // Boxes are answered at random and may keep a window open, so many rounds are allowed
        // before it counts as a finding.
        if (left == 0) reportFinding("a window doesn't close");
        findMessageBox() ? pressButton(dice) : desktop()->closeActivePane();
        testdesk::advance(pause);
    }
    // Lets go of what dropFiles may have put on the clipboard.
    OleSetClipboard(nullptr);
}

// The search for lost memory misses a window that something still points to.
void RestlessUser::checkClosedWindowsAreFreed() {
    for (const auto& [inverted, kind] : seen) {
        auto* window = reinterpret_cast<IWindow*>(~inverted);
        // The order matters. The block must still be allocated before its first word is read, and
        // that word must be the same as before, since the address may have been given to another
        // object. Only then can the window be asked whether it is still realized, and so not
        // closed yet.
        if (!isAllocated(window) || classOf(window) != kind || window->isRealized()) continue;
        reportFinding((std::string("a closed window stays: ") + typeid(*window).name() + " " +
                       window->getText().c_str())
                          .c_str());
    }
}
