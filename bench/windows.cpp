// A window with 200 widgets in a form: the aim is to lay it out and paint it within one frame of a display
// (16.7 ms), and to answer one changed field at once.

#include <benchmark/benchmark.h>

#include "platform/testing.h"
#include "wtk/edit/itextedit.h"
#include "wtk/panes/fieldpane.h"
#include "wtk/widget/label.h"
#include "wtk/window/idc.h"

namespace {

// Four forms side by side, each with 25 rows of a label and a text field, make the 200 widgets.
class Window : public IWindow {
public:
    Window() {
        testdesk::start();
        setBounds(nullptr, {0, 0, 1000, 760}, 0);
        create(nullptr);
        for (int column = 0; column < 4; ++column) {
            auto* form = createFieldPane();
            for (int row = 0; row < 25; ++row) {
                ITextEdit* field = createTextEdit(false, false);
                field->setText("ether1-uplink");
                form->addRowAfter(createLabel("Interface:"), field, nullptr, nullptr);
            }
            add(form);
        }
        layout();
        // Finishes the first layout and painting here, so that they do not fall into the first
        // measured iteration.
        testdesk::settle();
    }
    void realize(IWindow* parent) override { createLightCanvas(parent, WS_POPUP, 0); }
    void paint(IDC* dc) override {
        dc->fillRect(getClientAreaBounds(), createSolidBrush(SysColor(COLOR_BTNFACE)));
    }
    void layout() override {
        int x = 0;
        // A width of 1000 gives each form 250 pixels, and 992 gives 248.
        const int width = getBounds().width() / 4;
        // getChild takes the previous child and gives the next one; null starts the walk and also
        // ends it.
        for (IWindow* form = getChild(nullptr); form; form = getChild(form), x += width)
            form->setBounds(nullptr, {x, 0, x + width, 760}, 0);
    }
};

void relayoutAndRepaint(benchmark::State& state) {
    const Reference<Window> window = new Window;
    int width = 1000;
    for (auto _ : state) {
        // Switches between 1000 and 992, so the size really changes in each iteration and the
        // forms must be laid out again.
        width ^= 8;
        window->setBounds(nullptr, {0, 0, width, 760}, 0);
        testdesk::settle();
    }
    window->destroy();
}

void repaintOneField(benchmark::State& state) {
    const Reference<Window> window = new Window;
    IWindow* field = window->getLastChild()->getLastChild();
    for (auto _ : state) {
        field->invalidate(false);
        // invalidate only marks the field; settling inside the loop brings its painting into the
        // measured time.
        testdesk::settle();
    }
    window->destroy();
}

BENCHMARK(relayoutAndRepaint)->Unit(benchmark::kMillisecond);
BENCHMARK(repaintOneField)->Unit(benchmark::kMicrosecond);

} // namespace
