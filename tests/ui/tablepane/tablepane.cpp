// What declarations put into a pane: maps, choices, buttons and status fields.

#include "api/owners/iobjectholder.h"
#include "tests/ui/tablepane/panetest.h"
#include "ui/columns/columns.h"
#include "ui/table/tableview.h"
#include "ui/tablepane/tablepaneevent.h"
#include "values/convertors/numbers.h"
#include "values/filters/filters.h"
#include "wtk/bars/statusbar.h"
#include "wtk/bars/toolbarbutton.h"
#include "wtk/edit/icombobox.h"
#include "wtk/edit/itextedit.h"
#include "wtk/exchange/icopyhooks.h"
#include "wtk/exchange/ipastehooks.h"
#include "wtk/winmgr/mdipane.h"

namespace {

using namespace hosts;

// Finds a map by the number of the choice, which must be a valid index into the list. A nullptr
// entry is a choice without a map. The pointers aren't counted, so the maps must be kept alive
// elsewhere.
class Lookup : public IMapLookup {
public:
    Lookup(std::initializer_list<IGenericMap*> maps) : maps(maps) {}
    IGenericMap* getMap(unsigned key) override { return maps[key]; }

private:
    const vector<IGenericMap*> maps;
};

class TablePaneTest : public PaneTest {
protected:
    // Shows four hosts, one in zone 0, one in 1 and two in 2, with a category choice above them.
    // The first callback decides whether a host belongs to the chosen category, and the second
    // puts a host into it. Serving comes first, because the fill function captures the map that it
    // leaves behind.
    void openWithCategories(IEnum* categories) {
        serve({{name("a"), zone(0)}, {name("b"), zone(1)}, {name("c"), zone(2)}, {name("d"), zone(2)}});
        // The enumeration is held by a reference within the fill function, since that runs again
        // at each reopening.
        open([=, this, shown = map, kept = Reference(categories)](ITableWindow* filled) {
            filled->setMap(shown);
            addColumns(filled);
            filled->setCategories(
                [](IObject* host, IEnum*, const unsigned& value) {
                    return static_cast<Host*>(host)->zone == value;
                },
                [](IObject* host, IEnum*, const unsigned& value) { static_cast<Host*>(host)->zone = value; },
                kept);
        });
    }
    // In a frame of its own, as queries and forms have one.
    ITablePane* openInFrame(bool editable, bool compact) {
        ITablePane* pane = createTablePane(editable, compact);
        // The title must be "Hosts", because frame() finds the window by it.
        MDIPane* around = createMDIPane("Hosts", nullptr, 0, 0);
        around->setCenter(castTo<IWindow>(pane));
        pane->setMap(map);
        addColumns(pane);
        openWindow(around, "frame");
        talk();
        return pane;
    }
};

TEST_F(TablePaneTest, OnlyAnEditablePaneHasButtonsAndKeys) {
    serve({{name("a")}});
    for (auto [editable, compact] : {std::pair{false, true}, {false, false}, {true, true}}) {
        const Reference<ITablePane> pane = openInFrame(editable, compact);
        EXPECT_EQ(castTo<ITable>(pane), table());
        EXPECT_EQ(castTo<ITablePane>(pane), pane.get());
        EXPECT_EQ(findAll<ITextEdit>(frame()).size(), compact ? 0u : 1u);
        EXPECT_EQ(findAll<IStatusBar>(frame()).size(), compact ? 0u : 1u);
        EXPECT_EQ(buttons().empty(), !editable);
        clickRow("a");
        const unsigned fetches = countAsked(CMD_GETALL);
        press(VK_F5);
        // The bool counts as 0 or 1: F5 fetches once more in an editable pane and not at all in
        // the others.
        EXPECT_EQ(countAsked(CMD_GETALL), fetches + editable);
        frame()->destroy();
        // Once the frame is gone, the test's own reference must be the last one; a higher count
        // means that something still holds the pane.
        EXPECT_EQ(pane->getCount(), 1);
    }
}

TEST_F(TablePaneTest, TheMapDecidesWhichButtonsAreShown) {
    serve({{name("a")}});
    open([](ITableWindow* filled) { addColumns(filled); });
    EXPECT_EQ(buttons(), "Filter");
    map->setMarked(true);
    // Together these two settings take away Add, Enable, Disable and Comment. The window shows it
    // only after setMap() below.
    map->setAddCommand(CMD_ADDOBJ, false);
    window->setMap(map);
    EXPECT_EQ(buttons(), "(Remove) Filter");
    window->setMap(serve({{name("b")}}));
    talk();
    EXPECT_EQ(buttons(), "Add (Remove) (Enable) (Disable) (Comment) Filter");
    EXPECT_EQ(rows(), "b");
    window->setMap(nullptr);
    // Joining both strings checks two things at once: only Filter is left, and there are no rows.
    EXPECT_EQ(buttons() + rows(), "Filter");
}

TEST_F(TablePaneTest, AClosedPaneLetsItsMapRest) {
    serve({{name("a")}})->setRefresh(1000, 1);
    open();
    frame()->destroy();
    const unsigned fetches = countAsked(CMD_GETALL);
    // With a refresh every 1000 ms, a map still in use would be fetched again within these three
    // seconds.
    testdesk::advance(3000);
    talk();
    EXPECT_EQ(countAsked(CMD_GETALL), fetches);
}

TEST_F(TablePaneTest, AddedButtonsTellWhoPressedThemInWhichPane) {
    serve({{name("a")}});
    open();
    const Reference<ITablePane> pane = window->getPane();
    std::vector<std::pair<int, int>> pressed;
    // The pane's button holds this listener and the listener holds the pane, a circle that
    // destroying the frame has to break for the last check to succeed.
    EventListener* listener = bindFunction([&, pane](IEvent* event) { // holds the pane
        auto* click = dynamic_cast<TablePaneEvent*>(event);
        EXPECT_EQ(click->getTablePane(), pane.get());
        pressed.push_back({click->getButtonId(), click->getChoice()});
    });
    IMenu* choices = createPopupMenu();
    choices->addItem(7, "Seven", false);
    // Ids are given out from 100, and the separator takes one too: Scan is 100, the separator 101
    // and More 102.
    EXPECT_EQ(window->addButton(listener, "Scan", nullptr), 100);
    window->addSeparator();
    EXPECT_EQ(window->addButton(listener, choices, "More", nullptr), 102);
    window->addButton(map->find(1), "Settings", nullptr);
    // The cast picks the overload for listeners, as a bare nullptr would fit others too. Pressing
    // this button must do nothing.
    window->addButton(static_cast<EventListener*>(nullptr), "Inert", nullptr);
    pane->getTable()->addSelectionListener(
        bindFunction([pane](IEvent*) { pane->setButtonEnabled(100, pane->getTable()->hasSelection()); }));
    window->setButtonEnabled(100, false);
    frame()->setBounds(nullptr, {0, 0, 800, 300}, 0);

    // Scan is still disabled, so this click reports nothing. Selecting the row enables it through
    // the selection listener, and the second click gives {100, -1}, where -1 means that no menu
    // item was chosen.
    clickButton("Scan");
    clickRow("a");
    clickButton("Scan");
    testdesk::whenMenuOpens([] { testdesk::chooseMenuItem(7); });
    clickButton("More");
    clickButton("Inert");
    EXPECT_EQ(pressed, (decltype(pressed){{100, -1}, {102, 7}}));
    clickButton("Settings");
    EXPECT_TRUE(findFrame("Host a"));

    frame()->destroy();
    // The fixture's reference has to go as well, or the count below would be 2.
    window = nullptr;
    EXPECT_EQ(pane->getCount(), 1);
}

TEST_F(TablePaneTest, ButtonsCanStandInSomebodyElsesToolbar) {
    serve({});
    ITablePane* pane = openInFrame(false, true);
    // A compact pane has no toolbar yet, so this button has nowhere to appear, and it doesn't turn
    // up later in the foreign one either.
    pane->addButton(bindFunction([](IEvent*) {}), "Lost", nullptr);
    Toolbar* outer = createToolbar(true, 16);
    castTo<MDIPane>(frame())->setRight(outer);
    outer->addButton(1, "Start", nullptr, nullptr, {});
    pane->setToolbar(outer);
    pane->addButton(bindFunction([](IEvent*) {}), "Scan", nullptr);
    // Changing the map must leave a foreign toolbar alone: neither its own Start nor the added
    // Scan goes away, and no Filter comes in.
    pane->setMap(nullptr);
    EXPECT_EQ(buttons(), "Start Scan");
}

TEST_F(TablePaneTest, HooksBringCopyAndPaste) {
    // Writes down each copy and paste in the order they come, so that the string shows both their
    // number and their sequence.
    struct Hooks : ICopyHooks, IPasteHooks {
        bool fill(IBase*, IDataObject*) override { return (calls += "copy "), true; }
        bool complete(IDataObject*) override { return true; }
        void dataReleased(IDataObject*) override {}
        unsigned canPaste(IBase*, IDataObject*, const Point&) override { return copies; }
        bool paste(IBase*, IDataObject*, const Point&) override { return (calls += "paste "), true; }
        void leave(IBase*, IDataObject*) override {}
        string calls;
    };
    const Reference<Hooks> hooks = new Hooks;
    serve({{name("a")}});
    open([&](ITableWindow* filled) {
        filled->setMap(map);
        addColumns(filled);
        filled->setCopyHooks(hooks);
        filled->setPasteHooks(hooks);
    });
    EXPECT_EQ(buttons(), "Add (Remove) (Enable) (Disable) (Comment) Filter (Copy) Paste");
    table()->requestFocus();
    // Nothing is selected yet, so Ctrl+C must not reach the hooks.
    testdesk::stroke('C', false, true);
    EXPECT_EQ(hooks->calls, "");
    clickRow("a");
    for (int key : {'C', 'V'}) testdesk::stroke(key, false, true);
    EXPECT_FALSE(findFrame("Comment for a"));
    for (const char* name : {"Copy", "Copy", "Paste", "Paste"}) clickButton(name); // two double clicks
    // The two keys gave the first "copy paste " and the four clicks the second, so each double
    // click has counted once.
    EXPECT_EQ(hooks->calls, "copy paste copy paste ");

    hooks->calls.clear();
    testdesk::advance(1000);
    table()->requestFocus();
    testdesk::keyDown(VK_CONTROL);
    // Key presses without a release between them are what a held key sends, and they must paste
    // only once.
    for (int repeat = 0; repeat < 3; ++repeat) testdesk::keyDown('V');
    testdesk::keyUp('V');
    testdesk::keyUp(VK_CONTROL);
    EXPECT_EQ(hooks->calls, "paste ");
}

TEST_F(TablePaneTest, ItsButtonsAnswerToTheKeys) {
    serve({{name("a")}});
    open([&](ITableWindow* filled) {
        filled->setMap(map);
        addColumns(filled);
    });
    for (bool shows : {true, false}) {
        button("Filter")->requestFocus();
        // The same button switches the filter bar on with the space bar and off again with Return.
        testdesk::stroke(shows ? VK_SPACE : VK_RETURN);
        EXPECT_EQ(dynamic_cast<TableView*>(table())->isFilterBarVisible(), shows);
    }
    table()->requestFocus();
    testdesk::stroke(VK_INSERT, false, true); // copies
    EXPECT_TRUE(table()->hasFocus()) << "a new object has opened";

    clickRow("a");
    button("Remove")->requestFocus();
    // An empty change removes the object. Remove has the focus at that moment and turns grey, so
    // the focus must move to the table instead of staying on a button that takes no keys.
    router.change(*list, 1, {});
    talk();
    EXPECT_TRUE(table()->hasFocus()) << "it is grey";
}

TEST_F(TablePaneTest, StatusFieldsFollowTheirObject) {
    Section& totals = router.add({.path = {201}, .name = "totals", .kind = Section::item}, {{load(7)}});
    const unsigned path[] = {201, noID};
    const Reference<IObjectHolder> holder = createObjectHolder(new Host, path);
    holder->subscribe();
    serve({{name("a")}});
    open();
    // Adds the same field twice, first always shown and then only when set. A load of 7 shows in
    // both, while 0 gives "0" in the first and an empty text in the second.
    for (bool onlyWhenSet : {false, true})
        window->addStatus(holder->getObject(), field(&Host::load), numberConvertor(10, 0, 99, 0, 0),
                          onlyWhenSet, 5);
    talk();
    EXPECT_EQ(status(), "1 item\t7\t7");
    router.set(totals, itemID, load(0));
    talk();
    EXPECT_EQ(status(), "1 item\t0\t");
    frame()->destroy();

    // A compact pane starts without a status bar, so this field has to bring one, and it holds no
    // item count.
    openInFrame(false, true)
        ->addStatus(holder->getObject(), field(&Host::load), numberConvertor(10, 0, 99, 0, 0), false, 5);
    EXPECT_EQ(status(), "0");
    frame()->destroy();
    holder->close();
}

TEST_F(TablePaneTest, TheChosenCategoryNarrowsTheRowsAndTakesNewObjects) {
    openWithCategories(createZones());
    EXPECT_EQ(selector()->getText() + ": " + rows(), "inside: a");
    choose(selector(), "outside");
    EXPECT_EQ(rows(), "c d");
    EXPECT_EQ(status(), "2 items out of 4");
    reopen();
    EXPECT_EQ(selector()->getText() + ": " + rows(), "outside: c d");
    clickButton("Add");
    // The new host got its zone from the second callback of openWithCategories(), with "outside"
    // as value 2.
    EXPECT_EQ(Host::lastOpened->zone, 2u);
}

TEST_F(TablePaneTest, ASavedCategoryWaitsForItsName) {
    IObjectMap* names = serve({{name("one")}});
    // Taken now, because openWithCategories() serves the hosts next, and list then stands for
    // their section.
    Section& nameList = *list;
    openWithCategories(names->getEnum());
    EXPECT_EQ(selector()->getText() + ": " + rows(), "one: b");

    const Reference<IMessage> record = createMessage();
    // Choice 2 has no name yet, as only object 1 exists. The rows must follow the saved value at
    // once, and renaming object 1 must not drop it.
    record->set("sel", packData(2));
    window->load(record);
    router.set(nameList, 1, name("first"));
    talk();
    EXPECT_EQ(rows(), "c d");
    // The new object gets id 2, so the waiting choice now has its name.
    router.insert(nameList, name("two"));
    talk();
    EXPECT_EQ(selector()->getText() + ": " + rows(), "two: c d");

    // Once the chosen object is removed, the choice falls back to the first one left, which is 1
    // with host b.
    router.change(nameList, 2, {});
    talk();
    EXPECT_EQ(selector()->getText() + ": " + rows(), "first: b");
}

TEST_F(TablePaneTest, ASavedChoiceThatIsCutOrForeignIsIgnored) {
    openWithCategories(createZones());
    // The first two values begin like a saved 2 but have the wrong length, so reading them
    // carelessly would choose "outside". The third has the right form but names no zone. The
    // explicit lengths keep the zero bytes in the strings.
    for (const string& saved : {string("\2\0", 2), string("\2\0\0\0\0", 5), packData(99)}) {
        const Reference<IMessage> record = createMessage();
        record->set("sel", saved);
        window->load(record);
        EXPECT_EQ(selector()->getText() + ": " + rows(), "inside: a");
    }
}

TEST_F(TablePaneTest, TheChooserPicksTheMapAndItsFurtherSources) {
    IGenericMap* inside = serve({{name("a")}, {name("b")}});
    IGenericMap* insideLoads = serve({{load(9)}, {load(1)}});
    IGenericMap* border = serve({{name("x")}, {name("y")}});
    IGenericMap* borderLoads = serve({{load(2)}, {load(8)}});
    open([&](ITableWindow* filled) {
        filled->setMapChooser(new Lookup{inside, border, nullptr}, createZones());
        // Both lookups are asked with the same choice, and their objects are matched by key. For
        // "inside", a has load 9 and b has load 1, so sorting by load gives "b a"; for "border", 2
        // and 8 give "x y".
        filled->addMapLookup(new Lookup{insideLoads, borderLoads, nullptr});
        filled->addColumn(createBarColumn(field(&Host::load), 1, 0, 10), "Load", 100, {}, true, nullptr);
    });
    EXPECT_EQ(rows(), "b a");
    choose(selector(), "outside");
    EXPECT_EQ(buttons() + rows(), "Filter");
    choose(selector(), "border");
    talk();
    EXPECT_EQ(rows(), "x y");
    reopen();
    EXPECT_EQ(window->getMap(), border);
    EXPECT_EQ(rows(), "x y");
}

} // namespace
