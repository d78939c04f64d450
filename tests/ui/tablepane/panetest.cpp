/*
 * Opens a table window of hosts through a window producer, then reads and works it as a user
 * would, by screen positions, keys and labels. open() stores a fill function in the menu, and
 * reopen() destroys the old frame and has the menu create and fill a new window, so one
 * description serves each reopening. The helpers look up the frame and its table afresh on each
 * call, so they need an open window, but no pointer goes stale when it is replaced.
 */
#include "tests/ui/tablepane/panetest.h"

#include "api/container/irowsource.h"
#include "ui/columns/columns.h"
#include "values/convertors/choices.h"
#include "values/convertors/enums.h"
#include "values/convertors/networks.h"
#include "values/convertors/text.h"
#include "values/filters/filters.h"
#include "wtk/bars/statusbar.h"
#include "wtk/bars/toolbarbutton.h"
#include "wtk/edit/icombobox.h"

using namespace hosts;

static constexpr const char* menuType = "hosts";

// Makes the window, and is found again after a restart.
class PaneTest::Menu : public IWindowProducer {
public:
    // The provider member is already built when this body runs, so it can be registered here; the
    // destructor takes the same one out again.
    explicit Menu(PaneTest& test) : test(test) { registerProvider(menuType, provider); }
    ~Menu() override { unregisterProvider(menuType, provider); }

    IBase* createWindow() override {
        test.window = createTableWindow("Hosts", tabbed);
        fill(test.window);
        return test.window;
    }
    IBase* createWindow(void*) override { return nullptr; }
    string getType() override { return menuType; }
    string getSubtype() override { return {}; }
    unsigned getID() override { return noID; }

    Fill fill;
    bool tabbed = false;

private:
    struct Provider : IObjectProvider {
        explicit Provider(Menu* menu) : menu(menu) {}
        void provide(const string&, unsigned, IObjectConsumer* consumer) override { consumer->consume(menu); }
        // A plain pointer, because the menu already holds the provider, and a counted reference
        // back would keep both alive for good.
        Menu* const menu;
    };

    PaneTest& test;
    const Reference<Provider> provider = new Provider(this);
};

PaneTest::PaneTest() : menu(new Menu(*this)) {}

PaneTest::~PaneTest() {
    // The frame has to go while the menu and the window reference still exist, and members are
    // released only after this body.
    if (frame()) frame()->destroy();
}

IEnum* PaneTest::createZones() {
    // The position of a name is its zone value, and nullptr ends the list.
    static const char* names[] = {"inside", "border", "outside", nullptr};
    return createEnum(names);
}

void PaneTest::addColumns(ITablePane* pane) {
    const member name = field(&Host::name), load = field(&Host::load), zone = field(&Host::zone);
    const member network = field(&Host::network), password = field(&Host::password);
    const Reference<IEnum> zones = createZones();
    pane->addColumn(createValueColumn(name, textConvertor(0, 99), true), "Name", 100, {}, true,
                    textFilter(name, nullptr));
    pane->addColumn(createBarColumn(load, 1, 0, 100), "Load", 100, "%", true,
                    numberFilter(load, 10, nullptr));
    pane->addColumn(createValueColumn(zone, enumConvertor(zones, 0, false), true), "Zone", 70, {}, true,
                    enumValueFilter(zone, zones));
    pane->addColumn(
        createValueColumn(network, networkConvertor(true, true), true), "Network", 100, {}, true,
        networkEnumFilter(network, createU32PairField({0, network.type}, nv::u32_id(5), nv::u32_id(6))));
    pane->addColumn(createSecretColumn(password, textConvertor(0, 99)), "Password", 70, {}, true,
                    textFilter(password, nullptr));
}

void PaneTest::open() {
    // The map is captured as it is now, so a later reopen() shows the same one even if the test
    // has served another since.
    open([shown = map](ITableWindow* filled) {
        filled->setMap(shown);
        addColumns(filled);
    });
}

void PaneTest::open(Fill fill, bool tabbed) {
    menu->fill = fill;
    menu->tabbed = tabbed;
    reopen();
}

void PaneTest::reopen() {
    if (frame()) frame()->destroy();
    openWindow(menu, nullptr);
    talk();
}

// What is shown

static Host* hostAt(ITable* table, int y) {
    IRowSource* source = table->getSource();
    return source ? static_cast<Host*>(source->find(table->keyAt({30, y}, false))) : nullptr;
}

string PaneTest::rows() {
    string names;
    Host* above = nullptr;
    ITable* shown = table();
    // Probing every 5 pixels meets a row several times: one from y 20 to 35 is hit at 20, 25, 30
    // and 35, but named once, because only a change of host adds a name.
    for (int y = 0, end = shown->getBounds().height(); y < end; y += 5) {
        Host* host = hostAt(shown, y);
        if (host && host != above) names += names.empty() ? host->name : " " + host->name;
        above = host;
    }
    return names;
}

string PaneTest::buttons() {
    string labels;
    for (ToolbarButton* button : findAll<ToolbarButton>(frame())) {
        const string label = labelOf(button);
        // Controls of the filter bar share the table's window handle, which tells them from the
        // buttons of the toolbar.
        if (label.empty() || button->getHandle() == table()->getHandle()) continue;
        labels += (labels.empty() ? "" : " ") + (button->isEnabled() ? label : "(" + label + ")");
    }
    return labels;
}

IWindow* PaneTest::button(const string& label) {
    for (ToolbarButton* found : findAll<ToolbarButton>(frame()))
        if (labelOf(found) == label && found->getHandle() != table()->getHandle()) return found;
    return nullptr;
}

string PaneTest::status() { return findAll<IStatusBar>(frame())[0]->getText(); }

IComboBox* PaneTest::selector() {
    for (IComboBox* combo : findAll<IComboBox>(frame()))
        if (combo->getHandle() != table()->getHandle()) return combo;
    return nullptr;
}

// Mouse and keys

Point PaneTest::placeOf(const string& name) {
    ITable* shown = table();
    // Going up from the bottom, the first hit is the row's lowest pixel. If that is y 49, the
    // point returned is at 42, inside the last line of text.
    for (int y = shown->getBounds().height(); y > 0; --y)
        if (Host* host = hostAt(shown, y); host && host->name == name) return shown->toScreen({80, y - 7});
    // This marks the test as failed but doesn't stop it, so the caller goes on with an empty
    // point.
    ADD_FAILURE() << "no row " << name;
    return {};
}

void PaneTest::clickRow(const string& name, int heldKey) {
    const Point place = placeOf(name);
    if (heldKey) testdesk::keyDown(heldKey);
    testdesk::click(place.x, place.y);
    if (heldKey) testdesk::keyUp(heldKey);
    testdesk::advance(600); // the next click is no double one
}

void PaneTest::clickHeader(int x) {
    const Point place = table()->toScreen({x, 8});
    testdesk::click(place.x, place.y);
    testdesk::advance(600);
}

void PaneTest::press(int key) {
    testdesk::stroke(key);
    talk();
}

void PaneTest::chooseFromMenu(const Point& place, int id) {
    // The answer must be in place before the click that opens the menu.
    testdesk::whenMenuOpens([=] { testdesk::chooseMenuItem(id); });
    testdesk::click(place.x, place.y, MK_RBUTTON);
    talk();
}

void PaneTest::choose(IComboBox* combo, const string& name) {
    click(combo);
    testdesk::stroke(VK_HOME);
    // Starting from the first entry, 20 steps down reach the 21st at most; the limit ends the loop
    // when the name isn't there.
    for (int tries = 0; tries < 20 && !(combo->getText() == name); ++tries) testdesk::stroke(VK_DOWN);
    testdesk::stroke(VK_RETURN);
    // A failure here leaves only this helper, and the calling test runs on.
    ASSERT_EQ(combo->getText(), name);
}
