/*
 * Carries out the benchmark's operations on this library's table. The samples go into an object
 * map under their index as key, so change() can find a record by its sample and getFirstSample()
 * can answer a key directly. Sorting and filtering go through simulated input, while changes are
 * written to the records and announced to the map. The operations then let the test desk work off
 * what they caused.
 */
#include "bench/tables/panewindow.h"
#include "platform/testing.h"
#include "wtk/window/navigation.h"
#include "wtk/winmgr/iapphooks.h"
#include "wtk/winmgr/mainloop.h"

namespace {

constexpr unsigned noPath[] = {noID};

// Our table, worked with the mouse and the keys, over a live map that is filled directly and not by a router.
class OurTable : public Contender {
public:
    explicit OurTable(const std::vector<Sample>& samples) {
        vector<IObjectMap::Item> items;
        for (unsigned id = 0; id < samples.size(); ++id)
            items.push_back({id, map->create(Record::describe(samples[id]), noID)});
        // The map is filled before the window exists, so the table opens on complete data.
        map->setAll(items);
        testdesk::start();
        // Lets the test desk run the message loop. The step holds `this`, so it may only be used
        // while this object lives.
        testdesk::setStep([this] { processMessage(&hooks); });
        window = new Frame(map);
        testdesk::settle();
    }
    ~OurTable() override {
        // The window goes first, since it shows the map.
        window->destroy();
        map->close();
    }

    void sortBy(Column column) override {
        window->clickHeader(column);
        testdesk::settle();
    }
    void filterNames(const std::string& part) override {
        // The bar must be visible before there is a field to type into. An empty part only hides
        // it.
        window->getTable()->setFilterBarVisible(!part.empty());
        if (!part.empty()) {
            testdesk::type(part);
            testdesk::stroke(VK_RETURN);
        }
        testdesk::settle();
    }
    void scrollPage() override {
        constexpr int wheelPerPixel = 8;
        // One window height down: -650 * 8 = -5200 units of the wheel.
        window->getTable()->onMouseWheel(0, {}, -windowHeight * wheelPerPixel);
        testdesk::settle();
    }
    void change(const std::vector<Change>& changes) override {
        for (auto [sample, bytes] : changes) {
            // The cast holds because the map's objects are made by Record::make().
            auto* record = static_cast<Record*>(map->find(sample));
            record->numbers[0] = bytes;
            // The record was altered in place, so the map learns of it only through this call.
            map->changed(record);
        }
        testdesk::advance(100); // a long list shows its changes after a moment
    }

    unsigned countRows() override { return selectAll().size(); }
    // Needs at least one row. The keys come in row order, so the first is the topmost row's.
    unsigned getFirstSample() override { return selectAll()[0]; }

private:
    struct Frame : PaneWindow { // counts as a frame, so that Enter presses the button "Filter"
        using PaneWindow::PaneWindow;
        void* cast(unsigned id) override { return id == frameCastId ? this : PaneWindow::cast(id); }
    };
    struct Hooks : IAppHooks {
        IWindow* start() override { return nullptr; }
    } hooks;

    vector<unsigned> selectAll() {
        ITable* table = window->getTable();
        vector<unsigned> keys;
        table->selectAll();
        table->getSelectionInRowOrder(keys);
        // The keys are already copied, so changing the selection no longer affects the result.
        table->onKeyDown(VK_HOME, 0); // leaves only one row selected
        testdesk::settle();
        return keys;
    }

    // Declared before `window`, so the window's reference is released first.
    const Reference<IObjectMap> map = createObjectMap(Record::make, noPath, true);
    Reference<PaneWindow> window;
};

} // namespace

std::unique_ptr<Contender> createOurTable(const std::vector<Sample>& samples) {
    return std::make_unique<OurTable>(samples);
}
