// An object's window with 150 fields on five pages: the aim is to build, lay out and paint it within one
// frame of a display (16 ms), and to answer a notification about one field at once.

#include <benchmark/benchmark.h>

#include "api/object/iobject.h"
#include "api/owners/iobjectholder.h"
#include "platform/testing.h"
#include "ui/objwin/windows.h"
#include "ui/view/views.h"
#include "values/convertors/addresses.h"
#include "values/convertors/enums.h"
#include "values/convertors/numbers.h"
#include "values/convertors/text.h"
#include "wtk/window/iwindow.h"
#include "wtk/winmgr/mdidesktop.h"

namespace {

// Times the opening of a large tabbed form and its answer to a change of one field. A Desktop owns
// the record, its holder and the inner desktop; openForm() fills a pane with views of the record's
// fields, page by page, and shows it. One benchmark repeats that opening, the other opens the form
// once and then keeps changing a value and notifying the holder.
constexpr int pages = 5, groupsOnAPage = 5; // of six fields

// The views get the addresses of these members, so a Fields object has to stay where it is while
// its form is open.
struct Fields {
    string name = "ether1-uplink";
    unsigned mtu = 1500, kind = 1, address = 0x0102000a, port = 80;
    bool running = true, negated = false, hasPort = true;

    void addViews(IObjectPane* pane) {
        static const char* kinds[] = {"ethernet", "bridge", "tunnel", nullptr};
        const auto number = [](unsigned max) { return numberConvertor(10, 0, max, noID, 0); };
        // One field made of nested views: the port's text, a flag that negates it and, added
        // below, a flag that says whether it is there. It counts as one of the six.
        IView* const portView = notView(&negated, textView("Port", &port, number(65535), 5, 0));
        for (IView* view :
             {textView("Name", &name, textConvertor(1, 32), 20, 0), textView("MTU", &mtu, number(9000), 5, 0),
              enumView("Type", &kind, createEnum(kinds), true),
              ipAddressView("Address", &address, ipConvertor(true)), optionalView(&hasPort, "", portView, ""),
              notifyingCheckBoxView("Running", &running)})
            pane->addView(nullptr, view, "");
    }
};

// Needs no packer, since the values come from the initialisers in Fields and not from a message.
struct Record : IObject {
    IPacker* getPacker() override { return nullptr; }
    Fields groups[pages][groupsOnAPage];
};

class Desktop : public IWindow {
public:
    Desktop() {
        testdesk::start();
        setBounds(nullptr, {0, 0, 1024, 768}, 0);
        create(nullptr);
        add(desktop);
        // Has to follow create() and setBounds(), as the client area is taken from the finished
        // outer window.
        desktop->setBounds(nullptr, getClientAreaBounds(), 0);
        testdesk::settle();
    }
    ~Desktop() override { holder->close(); }
    void realize(IWindow* parent) override { createLightCanvas(parent, WS_POPUP | WS_CLIPCHILDREN, 0); }

    // Opens the form with the same steps as the window manager.
    IWindow* openForm() {
        IObjectPane* pane = createObjectWindow(record, IObjectPane::tabbedLayout, false, false);
        for (auto& page : record->groups) {
            // Views go to the tab added last, so each tab has to come before its fields.
            pane->newTab("General", 0);
            for (Fields& fields : page) fields.addViews(pane);
        }
        // Loads the values once all views are in place, and before the size is computed from them.
        pane->reload();
        auto* frame = castTo<IWindow>(pane);
        desktop->add(frame);
        frame->setBounds(nullptr,
                         {{0, 0}, frame->computeSize(IWindow::preferredSize, IWindow::preferredSize)}, 0);
        frame->setVisible(true);
        frame->update();
        frame->requestFocus();
        desktop->activatePane(frame);
        testdesk::advance(2); // if a timer lays the form out again, that is measured too
        return frame;
    }

    static constexpr unsigned path[] = {200, noID};
    // These are initialised in this order, before the constructor's body runs: the holder needs
    // the record. The path ends with noID.
    const Reference<Record> record = new Record;
    const Reference<IObjectHolder> holder = createObjectHolder(record, path);
    const Reference<MDIDesktop> desktop = createMDIDesktop();
};

void openForm(benchmark::State& state) {
    const Reference<Desktop> desktop = new Desktop;
    for (auto _ : state) {
        IWindow* frame = desktop->openForm();
        // Closing isn't timed, but it has to be finished before the next round, or the windows
        // would pile up and their leftover work would be measured.
        state.PauseTiming();
        frame->destroy();
        testdesk::settle();
        state.ResumeTiming();
    }
    desktop->destroy();
}

void notifyOneFieldOfAForm(benchmark::State& state) {
    const Reference<Desktop> desktop = new Desktop;
    desktop->openForm();
    for (auto _ : state) {
        // Switches between 1500 and 1501, so every notification brings a value that differs from
        // the one shown.
        desktop->record->groups[0][2].mtu ^= 1;
        desktop->holder->changed(desktop->record);
        // Inside the timed part, so that work put off to a timer counts as well.
        testdesk::advance(2);
    }
    desktop->destroy();
}

BENCHMARK(openForm)->Unit(benchmark::kMillisecond);
BENCHMARK(notifyOneFieldOfAForm)->Unit(benchmark::kMicrosecond);

} // namespace
