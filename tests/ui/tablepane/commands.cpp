// What buttons, keys, the rows' menu and the mouse do to the router's objects.

#include "api/container/derivedmaps.h"
#include "api/container/functionfactory.h"
#include "base/predicate.h"
#include "tests/ui/tablepane/panetest.h"
#include "wtk/widget/imenu.h"

namespace {

using namespace hosts;
using sample::comment, sample::disabled, sample::dynamic;

// The numbers by which the tests choose from the rows' menu, so they have to agree with those the
// pane gives its entries. Kinds of objects count up from firstKind, and entries added with
// addMenuItem from firstItem.
enum MenuId {
    selectAll = 0x1000,
    add,
    remove,
    enable,
    disable,
    editComment,
    firstKind = 0x2000,
    firstItem = 0x4000
};

// Writes down its entries: "|" is a separator, "Add>" a submenu.
class MenuText : public IMenu {
public:
    HMENU getHandle() const override { return 0; }
    void addItem(unsigned, const string& item, bool) override {
        // What follows a tab is cut off, so tests compare names alone. Enabling and checking leave
        // no trace in the text either.
        text += item.substr(0, item.find('\t')) + ' ';
    }
    void addSubmenu(unsigned, const string& item, IMenu*) override { text += item + "> "; }
    void addSeparator(unsigned) override { text += "| "; }
    void enableItem(unsigned, bool) override {}
    void checkItem(unsigned, bool) override {}
    unsigned track(IWindow*, int, int) override { return 0; }
    unsigned track(IWindow*, const Point&) override { return 0; }

    string text;
};

// Stands in for the event of a click on a row, so that a menu can be filled without the mouse. A
// null object means a click below the rows.
class ClickOn : public IRowEvent {
public:
    explicit ClickOn(IObject* object) : object(object) {}
    IObject* getItem() const override { return object; }
    int getColumn() const override { return -1; }
    bool isOnComment() const override { return false; }
    unsigned getTargetKey() const override { return noID; }
    ITable* getTable() const override { return nullptr; }

private:
    IObject* const object;
};

// Lets each object through, so a filtered map made with it shows the same rows as the map below
// it.
struct Everything : Predicate {
    bool test(const void*) override { return true; }
} everything;

class PaneCommands : public PaneTest {
protected:
    void openThree(SectionPlan plan = {}) {
        // The IDs follow the order here: a is 1, b is 2 and dyn is 3. Only b has no comment, and
        // only dyn is dynamic.
        serve({{name("a"), comment("note")}, {name("b")}, {name("dyn"), dynamic, comment("own")}}, plan);
        open();
    }
    string menuFor(unsigned id) {
        MenuText menu;
        // For noID the map finds nothing, which gives the menu of the empty space below the rows.
        ClickOn click(map->find(id));
        dynamic_cast<ITableMenuHooks*>(window->getPane())->fillMenu(&click, &menu);
        return menu.text;
    }
    static IObjectFactory* factoryOfKinds(unsigned count) {
        IObjectFactory* factory = createFunctionFactory(Host::make);
        factory->addKind(10, "Server", Host::makeOfKind<10>, true);
        // One kind or two is the difference between a plain Add and a choice of kinds.
        if (count > 1) factory->addKind(20, "Printer", Host::makeOfKind<20>, true);
        return factory;
    }
    // The object whose window has opened, which is closed again.
    Reference<Host> takeOpened() {
        // Taking the object also clears lastOpened, so a second call gives null unless another
        // window has opened since. The focus goes back to the table, or the next keys would miss
        // it.
        const Reference<Host> opened = std::exchange(Host::lastOpened, nullptr);
        if (opened) findFrame("Host " + opened->name)->destroy();
        table()->requestFocus();
        return opened;
    }
    Point belowRows() { return table()->toScreen({80, 150}); }
};

// Brackets mark disabled buttons. A selection with at least one object that isn't dynamic can be
// removed, enabled and disabled, while Comment wants a single row.
TEST_F(PaneCommands, ButtonsFollowTheSelection) {
    openThree();
    EXPECT_EQ(buttons(), "Add (Remove) (Enable) (Disable) (Comment) Filter");
    clickRow("a");
    EXPECT_EQ(buttons(), "Add Remove Enable Disable Comment Filter");
    clickRow("dyn", VK_CONTROL);
    EXPECT_EQ(buttons(), "Add Remove Enable Disable (Comment) Filter");
    clickRow("a", VK_CONTROL);
    EXPECT_EQ(buttons(), "Add (Remove) (Enable) (Disable) (Comment) Filter");

    // Only dyn is selected by now. The buttons must follow a change that comes from the router,
    // without a new click.
    router.set(*list, 3, dynamic(false));
    talk();
    EXPECT_EQ(buttons(), "Add Remove Enable Disable Comment Filter");
    // Empty fields take the object away, and the selection goes with it.
    router.change(*list, 3, {});
    talk();
    EXPECT_EQ(buttons(), "Add (Remove) (Enable) (Disable) (Comment) Filter");
}

TEST_F(PaneCommands, ButtonsAlsoFollowALargeSelection) {
    serve({{name("a")}});
    // 301 rows in all. They may share a name, since the router tells them apart by ID.
    for (int i = 0; i < 300; ++i) router.insert(*list, name("many"));
    open();
    clickRow("a");
    testdesk::stroke('A', false, true);
    EXPECT_EQ(buttons(), "Add Remove Enable Disable (Comment) Filter");
    const Point first = placeOf("a");
    testdesk::click(first.x, first.y);
    // No time passes between click and key, so the command has to go by the new selection of one
    // row and not by buttons still drawn for 301.
    testdesk::stroke('C'); // at once
    EXPECT_TRUE(findFrame("Comment for a"));
    testdesk::stroke(VK_ESCAPE);

    table()->requestFocus();
    testdesk::stroke('A', false, true);
    press(VK_DELETE);
    EXPECT_EQ(list->size(), 0u);
    EXPECT_EQ(buttons(), "Add (Remove) (Enable) (Disable) (Comment) Filter");
}

TEST_F(PaneCommands, TheFirstObjectCanBeAddedToAnEmptyTable) {
    serve({});
    // Until the policies are known the pane can't tell whether adding is permitted, so Add stays
    // disabled for these 500 milliseconds.
    router.delayNext(CMD_GETPOLICIES, 500);
    open();
    EXPECT_EQ(buttons(), "(Add) (Remove) (Enable) (Disable) (Comment) Filter");
    testdesk::advance(500);
    talk();
    clickButton("Add");
    const Reference<Host> fresh = takeOpened();
    ASSERT_TRUE(fresh);
    // Add only opens a window for a new object. The router hears of it when that window saves
    // through the object's owner, the map.
    EXPECT_EQ(countAsked(CMD_ADDOBJ), 0u);

    fresh->name = "first";
    fresh->getOwner()->save(fresh, nullptr); // as its window does
    talk();
    EXPECT_EQ(rows(), "first");
    EXPECT_EQ(status(), "1 item");
}

TEST_F(PaneCommands, WhatTheRouterDoesNotPermitIsNeitherOfferedNorSent) {
    SectionPlan plan;
    plan.access = Section::readOnly;
    openThree(plan);
    clickRow("a");
    EXPECT_EQ(buttons(), "(Add) (Remove) (Enable) (Disable) (Comment) Filter");
    EXPECT_EQ(menuFor(1), "| Select All ");
    // The letters must be checked apart from the buttons, because a key reaches the command
    // without passing through a disabled button.
    for (int key : {'A', 'R', 'E', 'D', 'C'}) press(key);
    EXPECT_EQ(countAsked(CMD_SETOBJ) + countAsked(CMD_REMOVEOBJ), 0u);
    EXPECT_FALSE(Host::lastOpened || findFrame("Comment for a"));
}

TEST_F(PaneCommands, KeysButtonsAndMenuDisableAndEnable) {
    openThree();
    clickRow("b");
    // Each pair has the way to disable at 0 and the way to enable at 1, so that "on" serves as
    // index and as expected result. Four ways with two commands each make the 8 requests counted
    // below.
    const std::function<void()> ways[][2] = {
        {[&] { press('D'); }, [&] { press('E'); }},
        {[&] { press(VK_SUBTRACT); }, [&] { press(VK_ADD); }},
        {[&] { chooseFromMenu(placeOf("b"), disable); }, [&] { chooseFromMenu(placeOf("b"), enable); }},
        {[&] { clickButton("Disable"); }, [&] { clickButton("Enable"); }},
    };
    for (const auto& way : ways) {
        for (int on : {0, 1}) {
            way[on]();
            talk();
            EXPECT_EQ(disabled.of(stored(2)), !on) << &way - ways;
        }
    }
    EXPECT_EQ(countAsked(CMD_SETOBJ), 8u);
}

TEST_F(PaneCommands, LettersAreCommandsOnlyWithoutControlAltAndSuper) {
    openThree();
    clickRow("b");
    for (int modifier : {VK_CONTROL, VK_MENU, VK_LWIN, VK_RMENU}) {
        // Counted anew in each round, because the two keys of the number pad below do send
        // requests whatever modifier is held.
        const unsigned before = countAsked(CMD_SETOBJ);
        testdesk::keyDown(modifier);
        for (int letter : {'D', 'E', 'R'}) press(letter);
        // Stops the test if R has removed the row, since stored(2) would have nothing to read
        // after that.
        ASSERT_EQ(rows(), "a b dyn") << modifier;
        EXPECT_EQ(countAsked(CMD_SETOBJ), before) << modifier;
        press(VK_SUBTRACT);
        EXPECT_TRUE(disabled.of(stored(2))) << modifier;
        press(VK_ADD);
        testdesk::keyUp(modifier);
    }
    // Shift is no such modifier: R still removes b while it is held.
    testdesk::keyDown(VK_SHIFT);
    press('R');
    EXPECT_EQ(rows(), "a dyn");
}

TEST_F(PaneCommands, AHeldKeyActsOnceButAnArrowGoesOn) {
    serve({{name("a")}, {name("b")}, {name("c")}});
    open();
    clickRow("a");
    for (int key : {VK_DOWN, int('D')}) {
        for (int press = 0; press < 3; ++press) {
            // Pressing again without a release is what a held key sends. Three times Down takes
            // the focus from a to c, the last row, but three times D sends a single request.
            testdesk::keyDown(key);
            talk();
        }
        testdesk::keyUp(key);
    }
    EXPECT_TRUE(disabled.of(stored(3)));
    EXPECT_EQ(countAsked(CMD_SETOBJ), 1u);

    testdesk::keyDown(VK_RETURN);
    EXPECT_TRUE(takeOpened());
    // Return hasn't been released, so this is a repeat, and it must not open the window again
    // after the first one was closed.
    testdesk::keyDown(VK_RETURN);
    EXPECT_FALSE(takeOpened());
}

TEST_F(PaneCommands, ADynamicObjectInTheSelectionStaysAsItIs) {
    openThree();
    chooseFromMenu(placeOf("a"), selectAll);
    press('D');
    EXPECT_TRUE(disabled.of(stored(1)) && disabled.of(stored(2)));
    // Read from the client's map. The command skips the dynamic object and still carries out the
    // rest of the selection.
    EXPECT_TRUE(getAttribute(map->find(3), enabledAttribute, false));
}

TEST_F(PaneCommands, WhatTheRouterRefusesDoesNotLookDone) {
    openThree();
    clickRow("b");
    // The refusal holds for one request. The map must go on showing what the router has, so b
    // stays enabled here and keeps its empty comment below.
    router.refuseNext(CMD_SETOBJ, ERROR_FAILED);
    press('D');
    EXPECT_TRUE(getAttribute(map->find(2), enabledAttribute, false));

    router.refuseNext(CMD_SETOBJ, ERROR_FAILED);
    press('C');
    testdesk::type("spare");
    press(VK_RETURN);
    // Both requests did go out, so the unchanged values come from the refusals and not from keys
    // that did nothing.
    EXPECT_EQ(countAsked(CMD_SETOBJ), 2u);
    EXPECT_EQ(getAttribute(map->find(2), commentAttribute, string()), "");
}

TEST_F(PaneCommands, RemoveTakesTheSelectionWithoutAQuestion) {
    serve({{name("a")}, {name("b")}, {name("c")}, {name("d")}, {name("e")}, {name("f")}});
    open();
    clickRow("a");
    clickRow("b", VK_SHIFT);
    press(VK_DELETE);
    EXPECT_EQ(rows(), "c d e f");
    clickRow("d");
    press('R');
    // The menu is opened on e, which wasn't selected, and must take the row under the mouse.
    chooseFromMenu(placeOf("e"), remove);
    clickRow("f");
    clickButton("Remove");
    talk();
    EXPECT_EQ(rows(), "c");
    EXPECT_EQ(list->size(), 1u);
}

TEST_F(PaneCommands, ADoubleClickOpensTheObjectUnlessADeclarationWantsIt) {
    openThree();
    const Point place = placeOf("b");
    testdesk::doubleClick(place.x, place.y);
    EXPECT_EQ(takeOpened().get(), map->find(2));
    testdesk::doubleClick(belowRows().x, belowRows().y);
    EXPECT_FALSE(takeOpened());

    int column = -1;
    // Once a listener is set it gets the double click in place of the pane, and no window opens.
    // The click 100 pixels further right falls into column 1.
    window->getTable()->setActivateListener(
        bindFunction([&](IEvent* event) { column = dynamic_cast<IRowEvent*>(event)->getColumn(); }));
    testdesk::doubleClick(place.x + 100, place.y);
    EXPECT_EQ(column, 1);
    EXPECT_FALSE(takeOpened());
}

TEST_F(PaneCommands, TheWindowMayCloseWhileAMenuOfItIsOpen) {
    openThree();
    // The left button opens the menu in the header's right corner, the right button the menu of a
    // row.
    for (const int mouseButton : {MK_LBUTTON, MK_RBUTTON}) {
        const Point corner = table()->toScreen({table()->getBounds().width() - 8, 8});
        const Point place = mouseButton == MK_LBUTTON ? corner : placeOf("b");
        // The test gives up its own reference, so that destroying the frame really ends the window
        // while the menu is still open. The choice of Add that follows must then do nothing.
        window = nullptr;
        testdesk::whenMenuOpens([this] {
            frame()->destroy();
            testdesk::chooseMenuItem(add);
        });
        testdesk::click(place.x, place.y, mouseButton);
        EXPECT_FALSE(frame() || Host::lastOpened);
        reopen();
    }
}

TEST_F(PaneCommands, ARowIsCommented) {
    openThree();
    clickRow("b");
    press('C');
    testdesk::type("spare");
    press(VK_RETURN);
    EXPECT_EQ(comment.of(stored(2)), "spare");
    chooseFromMenu(placeOf("a"), editComment);
    EXPECT_TRUE(findFrame("Comment for a"));
}

TEST_F(PaneCommands, ARowThatGoesWhileItsMenuIsOpenDoesNoHarm) {
    openThree();
    for (auto [row, id] : {std::pair{"a", 1}, {"b", 2}}) {
        testdesk::whenMenuOpens([&, id = id] {
            // The row goes between opening the menu and choosing from it. In the second round the
            // whole window goes too, and in neither may a comment window appear.
            router.change(*list, id, {});
            talk();
            if (id == 2) frame()->destroy();
            testdesk::chooseMenuItem(editComment);
        });
        testdesk::click(placeOf(row).x, placeOf(row).y, MK_RBUTTON);
        EXPECT_FALSE(findFrame(string("Comment for ") + row));
    }
}

TEST_F(PaneCommands, TheMenuOffersWhatSuitsTheRow) {
    openThree();
    IObject* clicked = nullptr;
    // The last argument says whether the entry needs a row: Ping is left out below the rows, Scan
    // is not.
    window->addMenuItem(
        "Ping", bindFunction([&](IEvent* event) { clicked = dynamic_cast<IRowEvent*>(event)->getItem(); }),
        true);
    window->addMenuItem("Scan", nullptr, false);
    EXPECT_EQ(menuFor(1), "| Select All | Add | Remove Enable Disable Comment | Ping Scan ");
    EXPECT_EQ(menuFor(3), "| Select All | Add | Remove | Ping Scan ");
    EXPECT_EQ(menuFor(noID), "| Select All | Add | Scan ");
    chooseFromMenu(placeOf("b"), firstItem);
    EXPECT_EQ(clicked, map->find(2));

    // For a marked map the pane leaves out its own entries and keeps the added ones.
    map->setMarked(true);
    EXPECT_EQ(menuFor(1), "| Ping Scan ");
}

TEST_F(PaneCommands, AddOffersAMenuFromTwoKindsOn) {
    serve({}, {}, factoryOfKinds(2));
    open();
    EXPECT_EQ(menuFor(noID), "| Select All | Add> ");
    table()->requestFocus();
    press('A'); // and leaves the menu without a choice
    EXPECT_FALSE(takeOpened());
    // In the menu that the key opens, the kinds count from 1, so 2 is the printer; in the rows'
    // menu they count from firstKind.
    testdesk::whenMenuOpens([] { testdesk::chooseMenuItem(2); });
    press(VK_INSERT);
    EXPECT_EQ(takeOpened()->kind, 20u);
    chooseFromMenu(belowRows(), firstKind);
    EXPECT_EQ(takeOpened()->kind, 10u);

    // The same window gets another map, and with a single kind the submenu gives way to a plain
    // entry that opens the object at once.
    window->setMap(serve({}, {}, factoryOfKinds(1)));
    talk();
    EXPECT_EQ(menuFor(noID), "| Select All | Add ");
    press('A');
    EXPECT_EQ(takeOpened()->kind, 10u);
    chooseFromMenu(belowRows(), add);
    EXPECT_EQ(takeOpened()->kind, 10u);
}

TEST_F(PaneCommands, WhatIsAddedThroughAViewBelongsToItsMap) {
    serve({{name("a")}});
    open();
    // The view has a factory, but the new object must be owned by the map below, where it is going
    // to be saved.
    window->setMap(createFilteredMap(map, &everything, factoryOfKinds(1), true));
    clickButton("Add");
    EXPECT_EQ(takeOpened()->getOwner(), map);

    // Without a factory, and with false at the end, the view still shows its rows but offers no
    // commands at all.
    window->setMap(createFilteredMap(map, &everything, nullptr, false));
    EXPECT_EQ(rows(), "a");
    EXPECT_EQ(menuFor(1), "");
    press('A');
    EXPECT_FALSE(takeOpened() || findButton(frame(), "Add") || findButton(frame(), "Remove"));
}

TEST_F(PaneCommands, ATableOfTwoMapsAddsToTheFirstAndKeepsTheOrderOfBoth) {
    IObjectMap* const first = serve({{name("a")}}, {}, factoryOfKinds(1));
    IObjectMap* const second =
        serve({{name("x"), sample::id(5)}, {name("y"), sample::id(6)}, {name("z"), sample::id(7)}},
              {.kind = Section::ordered});
    open();
    window->setMap(createCombinedMap(first, second));
    talk();
    clickButton("Add");
    EXPECT_EQ(takeOpened()->getOwner(), first);

    // The second argument is the ID before which the object goes: z lands before x, which is 5.
    // With noID it goes to the end of its own map's rows.
    second->move(second->find(7), 5, nullptr);
    talk();
    EXPECT_EQ(rows(), "a z x y");
    second->move(second->find(7), noID, nullptr);
    talk();
    EXPECT_EQ(rows(), "a x y z");
}

TEST_F(PaneCommands, DraggedRowsKeepTheirOrder) {
    SectionPlan plan;
    plan.kind = Section::ordered;
    serve({{name("e")}, {name("d")}, {name("c")}, {name("b")}, {name("a")}}, plan);
    open();
    const auto drag = [&](const Point& from, const Point& to) {
        testdesk::moveMouse(from.x, from.y);
        testdesk::press();
        // The small move starts the drag before the pointer goes to its target.
        testdesk::moveMouse(from.x, from.y - 6);
        testdesk::moveMouse(to.x, to.y);
        testdesk::release();
        talk();
    };
    clickRow("c");
    clickRow("a", VK_SHIFT);
    // Five pixels above the middle of a row is the gap before it.
    drag(placeOf("b"), placeOf("e") - Point(0, 5));
    EXPECT_EQ(rows(), "c b a e d");
    drag(placeOf("b"), belowRows());
    EXPECT_EQ(rows(), "e d c b a");
    drag(placeOf("b"), placeOf("d") - Point(0, 5));
    press(VK_F5);
    // One request came from opening and one from F5, so the order compared next is the router's
    // own.
    EXPECT_EQ(countAsked(CMD_GETALL), 2u);
    EXPECT_EQ(rows(), "e c b a d");

    clickRow("d"); // the older of the two, and the lower
    clickRow("b", VK_CONTROL);
    // d was clicked first and has the lower ID, but b stands above it, and the order on screen is
    // what counts.
    drag(placeOf("d"), placeOf("e") - Point(0, 5));
    EXPECT_EQ(rows(), "b d e c a");

    clickRow("b");
    clickRow("e", VK_SHIFT);
    // The delay of 0 uses up the first move, that of b, so that the refusal meets the second, that
    // of d. b and e still go before a, and d stays where it was.
    router.delayNext(CMD_MOVEOBJ, 0);
    router.refuseNext(CMD_MOVEOBJ, ERROR_FAILED);
    drag(placeOf("d"), placeOf("a") - Point(0, 5));
    EXPECT_EQ(rows(), "d c b e a") << "one of the rows can't be moved";
}

} // namespace
