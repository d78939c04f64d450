// A user who looks at nothing presses keys and clicks by chance, in the windows of every menu. Whatever he
// does, a button is pressed only by a click on it, by Space while it has the focus, or by Enter while it has
// the black frame. The keys reach only the window in front. And so nothing is sent.
//
// KESTRUN_STEPS=1000 lets him do that many things in each menu, and KESTRUN_SEED=2 others.
#include "api/services.h"
#include "tests/walk/rehearsal.h"
#include "tests/walk/walk.h"
#include "ui/table/tableview.h"
#include "ui/terminal/view.h"
#include "wtk/edit/dropdownlist.h"
#include "wtk/edit/itextedit.h"
#include "wtk/window/navigation.h"

using Text = std::string;

// Text that isn't a number reads as 0, as atoi has it. For the steps this means that windows are
// opened and nothing is done in them.
static int readSetting(const char* name, int usual) {
    const char* set = std::getenv(name);
    return set ? std::atoi(set) : usual;
}

static Text describe(IWindow* window) {
    return window ? "\"" + labelOf(window) + "\" (" + typeid(*window).name() + ")" : "nothing";
}

// Aims at the middle of some window or at a table row, then clicks one to three times. What is
// expected follows from the window really hit, since another may lie over the one aimed at. The
// references keep both it and its frame alive if a click closes them.
void Walk::clickAnything(Dice& dice, Text& story) {
    testdesk::advance(int(GetDoubleClickTime()) + 1); // the next press is no part of the last click
    if (!front()) return;
    std::vector<IWindow*> all;
    for (IWindow* frame : frames())
        for (IWindow* window : shownBelow(frame)) all.push_back(window);
    IWindow* const aim = dice.pick(all);
    const Point size = aim->getClientAreaBounds().size();
    const Point inside = placeIn(aim, {size.x / 2, size.y / 2});
    const Point place =
        table() && rowCount() && dice.oneIn(2) ? placeOf(int(dice.below(rowCount()))) : inside;
    const Reference<IWindow> hit = IWindow::findWindowAt(place);
    const Reference<IWindow> frame = hit ? hit->getTopParent() : nullptr;
    // A place where none of the frames is hit, or nothing at all, is left alone.
    if (!std::ranges::count(frames(), frame.get())) return;

    Rehearsal rehearsal(frames());
    auto* const button = dynamic_cast<ToolbarButton*>(hit.get());
    const bool isRight = dice.oneIn(3);
    // An open list holds the mouse capture, and the first click only closes it. With three clicks
    // on a button, two presses are then expected.
    const bool closesList = dynamic_cast<DropDownList*>(IWindow::findWindow(GetCapture()));
    const bool presses = button && button->isEnabled() && button->hasTabStop() && !isRight;
    story += (isRight ? "a right click on " : "a click on ") + describe(hit) + "\n";
    Text expected;
    for (int click = 0, clicks = dice.pick({1, 1, 1, 2, 3}); click < clicks; ++click) {
        testdesk::click(place.x, place.y, isRight ? MK_RBUTTON : MK_LBUTTON);
        if (presses && !(closesList && click == 0)) expected += Rehearsal::nameOf(button);
    }
    EXPECT_EQ(rehearsal.takePressed(), expected) << story;
    const bool mayOpenRow = dynamic_cast<TableView*>(hit.get());
    // The window clicked on must have come to the front. Exceptions are a click that closed a
    // list, one that may have opened a table row's form, and a window that is gone.
    EXPECT_TRUE(closesList || mayOpenRow || !frame->isRealized() || frame == front()) << story;
}

void Walk::pressAnyKey(Dice& dice, Text& story) {
    // Tab, Space and Enter are listed more than once to come up more often, as they move the focus
    // and press buttons.
    constexpr int keys[] = {VK_TAB,    VK_TAB,    VK_TAB,  VK_UP,     VK_DOWN,   VK_LEFT,
                            VK_RIGHT,  VK_HOME,   VK_END,  VK_SPACE,  VK_SPACE,  VK_RETURN,
                            VK_RETURN, VK_RETURN, VK_BACK, VK_DELETE, VK_INSERT, VK_ESCAPE,
                            'A',       'D',       'R',     '1'};
    const int key = dice.pick(keys);
    const Reference<IWindow> focused = IWindow::getFocusWindow(), frame = front();
    Rehearsal rehearsal(frames());
    auto* const button = dynamic_cast<ToolbarButton*>(focused.get());
    auto* const rows = dynamic_cast<TableView*>(focused.get());
    Text expected;
    if (key == VK_SPACE && button) expected = Rehearsal::nameOf(button);
    // Enter goes to the framed button unless the focused window claims all keys for itself. The
    // frame is looked for before the key is struck, because the stroke may move it.
    if (key == VK_RETURN && !wantsKey(focused, key, DLGC_WANTALLKEYS)) expected = rehearsal.findFramed(frame);
    const std::vector<IWindow*> before = frames();
    const bool shift = dice.oneIn(3), control = dice.oneIn(8);
    story += "key " + std::to_string(key) + (shift ? " with Shift" : "") + (control ? " with Ctrl" : "") +
             " in " + describe(focused) + "\n";
    testdesk::stroke(key, shift, control);
    const Text pressed = rehearsal.takePressed();
    // In a table other keys may be shortcuts for its buttons, so for them the presses are not
    // compared.
    const bool isShortcut = rows && key != VK_RETURN && key != VK_SPACE;
    EXPECT_TRUE(pressed == expected || isShortcut) << "pressed " << pressed << "and not " << expected << "\n"
                                                   << story;
    // Escape may close the window in front. No other key may close one, and no window behind may
    // go.
    for (IWindow* one : before)
        EXPECT_TRUE((one == frame && key == VK_ESCAPE) || std::ranges::count(frames(), one)) << story;
}

// Opens one menu and does the given number of random things in it, stopping at the first failure
// so that the story ends with the step that caused it.
void Walk::strayThrough(IService* service, Dice& dice, int steps) {
    SCOPED_TRACE(service->getName().c_str());
    const auto openIt = [&] {
        openWindow(service, nullptr);
        talk();
        dismissBoxes();
    };
    Text story;
    openIt();
    for (int left = steps; left > 0 && !HasFailure(); --left) {
        // Escape may have closed the last window. If opening the menu again brings none, or a
        // terminal is in front, there is nothing to stray through.
        if (!front()) openIt();
        if (!front() || !shownBelow<TerminalView>(front()).empty()) break;
        while (std::ranges::count(story, '\n') > 12) story.erase(0, story.find('\n') + 1);
        dice.oneIn(3) ? clickAnything(dice, story) : pressAnyKey(dice, story);
        testdesk::advance(1); // the frames lay themselves out a moment later
        dismissBoxes();
        EXPECT_TRUE(!front() || holdsFocus(front())) << "the focus is lost\n" << story;
    }
    talk();
    // Looks at the requests before closeDownTo, which would empty the list.
    EXPECT_FALSE(findWrite()) << "a change was sent\n" << story;
    constexpr unsigned mostWindows = 4;
    // Up to four windows stay open, so the next menu is strayed through with others around it.
    // With five, or after a failure, all are closed.
    if (frames().size() > mostWindows || HasFailure()) closeDownTo({});
}

namespace {

class StrayInput : public Walk {};

TEST_F(StrayInput, PressesOnlyWhatIsHitFocusedOrFramed) {
    declareMenus();
    const auto services = getServiceManager()->getServices();
    logIn();
    // One run of the dice serves all menus, so what happens in a menu depends on the seed and on
    // the menus before it.
    Dice dice(readSetting("KESTRUN_SEED", 1));
    for (IService* service : services) strayThrough(service, dice, readSetting("KESTRUN_STEPS", 8));
}

} // namespace
