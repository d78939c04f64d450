/*
 * Draws sample widgets in several states, checks that what they paint stays inside their own
 * place, and pastes the screens into one large picture. Two tables drive both tests: a sample
 * creates a widget, the fixture lays it out in a small host window, and a state then acts on it
 * through its methods or the simulated mouse. A row has to be added to the picture before its
 * cells are collected, because collecting writes into the last row. The second test runs the same
 * tables with sizes that leave too little room.
 */
#include <cstdlib>

#include "tests/wtk/widgettest.h"
#include "wtk/bars/statusbar.h"
#include "wtk/bars/toolbar.h"
#include "wtk/edit/icombobox.h"
#include "wtk/edit/ipaddressedit.h"
#include "wtk/edit/staticbox.h"
#include "wtk/panes/framedpane.h"
#include "wtk/tabs/tabpane.h"
#include "wtk/widget/checkbox.h"
#include "wtk/widget/compactbuttons.h"
#include "wtk/widget/header.h"
#include "wtk/widget/label.h"
#include "wtk/widget/lightbox.h"
#include "wtk/widget/linklabel.h"
#include "wtk/widget/meter.h"
#include "wtk/widget/scrollbar.h"
#include "wtk/widget/separator.h"

// Every widget in every state, side by side. To look at it, name a file in the environment:
//     WIDGET_PICTURE=/tmp/widgets.png test-wtk --gtest_filter='Gallery.*'

namespace {

// Feeds the combo boxes with the entries 0 to 2, of which 2 alone has a nonzero attribute.
class Actions : public IEnum {
public:
    void values(vector<unsigned>& out) override { out = {0, 1, 2}; }
    // The range is checked before the array is read, and out may be null when the caller just asks
    // whether the value has a name.
    bool name(unsigned value, string* out) override {
        static const char* const names[] = {"accept", "drop", "jump to chain"};
        if (value > 2) return false;
        if (out) *out = names[value];
        return true;
    }
    string tooltip(unsigned value) override { return value == 1 ? "silently" : ""; }
    unsigned attrs(unsigned value) override { return value == 2; }
};

const char* const longText = "A long text that does not fit in here";

// Returns the widget in its own type, not as an IWindow, so that a sample can go on with calls
// such as setPasswordChar.
template<class Widget> Widget* withText(Widget* widget, const char* text) {
    widget->setText(text);
    return widget;
}

// An icon button beside a text button, so that one sample shows both kinds.
IWindow* createToolButtons() {
    Toolbar* bar = createToolbar(false, 16);
    bar->addIconButton(1, "", loadIcon(getModule(), 2100), nullptr);
    bar->addButton(2, "Apply", nullptr, nullptr, "");
    return bar;
}

struct Sample {
    const char* name;
    int height; // of the row
    // A std::function, because the lambdas return pointers to different widget types; a plain
    // function pointer would accept none but those that return exactly IWindow*.
    std::function<IWindow*()> create;
};
const Sample samples[] = {
    {"label", 22, [] { return createLabel("Address"); }},
    {"link", 22, [] { return new LinkLabel("example.com"); }},
    {"static box", 24, [] { return createStaticBox("10.0.0.1", 0); }},
    {"text edit", 24, [] { return withText(createTextEdit(false, false), "Wi-Fi gy"); }},
    {"hint", 24,
     [] {
         ITextEdit* edit = createTextEdit(false, false);
         edit->setHint("Find");
         return edit;
     }},
    {"password", 24,
     [] {
         ITextEdit* edit = withText(createTextEdit(false, false), "secret");
         edit->setPasswordChar('*');
         return edit;
     }},
    {"text area", 50, [] { return withText(createTextEdit(true, false), "Two\r\nlines"); }},
    {"check box", 22,
     [] {
         CheckBox* box = createCheckBox("Enabled");
         box->setChecked(true);
         return box;
     }},
    {"bare check box", 22, [] { return createCheckBox(""); }},
    {"radio button", 22,
     [] {
         // This reference ends with the lambda, while the button is used long after it.
         const Reference<IRadioBand> band = createRadioBand();
         CheckBox* button = createRadioButton("accept", band);
         band->select(button);
         return button;
     }},
    {"light", 22,
     [] {
         LightBox* light = createLightBox("Secure");
         light->setOn(true);
         return light;
     }},
    {"meter", 22,
     [] {
         Meter* meter = createMeter();
         meter->setLevel(60);
         return meter;
     }},
    {"separator", 22, [] { return createSeparator(false); }},
    {"up and down", 26, [] { return createCompactButtons(getBitmapIcon(2134), nullptr, 2, 17, 20); }},
    {"toolbar", 30, createToolButtons},
    {"header", 40,
     [] {
         Header* header = createHeader("General");
         header->add(createLabel("below"));
         return header;
     }},
    {"framed pane", 50,
     [] {
         IFramedPane* pane = createFramedPane("Status");
         pane->setCenter(createLabel("inside"));
         return pane;
     }},
    {"tabs", 50,
     [] {
         ITabPane* tabs = createTabbedPane();
         for (const char* title : {"General", "Status"}) tabs->addTab(title, createLabel("page"), 0);
         tabs->select(0);
         return tabs;
     }},
    {"status bar", 30,
     [] {
         IStatusBar* bar = createStatusBar();
         bar->addField(1);
         bar->setFieldText(1, "5 items");
         return bar;
     }},
    {"scroll bar", 24,
     [] {
         ScrollBar* bar = createScrollBar(false);
         bar->setRange(0, 99, 30, false);
         bar->setValue(20);
         return bar;
     }},
    {"scroll bar", 80,
     [] {
         ScrollBar* bar = createScrollBar(true);
         bar->setRange(0, 99, 30, false);
         bar->setValue(20);
         return bar;
     }},
    {"combo box", 70,
     [] {
         // The row is 70 high, which leaves space below the box for the list that the pressed
         // state opens.
         IComboBox* combo = createComboBox(new Actions, false);
         combo->setValue(1);
         return combo;
     }},
    {"editable combo", 70,
     [] {
         IComboBox* combo = createComboBox(new Actions, true);
         combo->setValue(1);
         return combo;
     }},
};

// A state is entered when the widget already has its place in the host. The pressed state leaves
// the mouse button down so that the held look can be painted, and the caller has to release it.
const struct State {
    const char* name;
    void (*enter)(IWindow* widget);
} states[] = {
    {"idle", [](IWindow*) {}},
    {"focused", [](IWindow* widget) { widget->requestFocus(); }},
    {"pressed",
     [](IWindow* widget) {
         // Bounds in the host serve as screen coordinates here, since the fixture puts the host at
         // the origin. The point is 8 pixels down, or in the middle of a widget lower than 16: one
         // of height 10 is pressed 5 pixels down.
         const Rect place = widget->getBounds();
         testdesk::moveMouse(place.left + 8, place.top + std::min(8, place.height() / 2));
         testdesk::advance(1000); // no double click
         testdesk::press();
     }},
    {"disabled",
     [](IWindow* widget) {
         // A widget may consist of several windows, so its visible children are disabled first and
         // then the widget itself, which is appended to the same list.
         vector<IWindow*> parts;
         widget->getVisibleChildren(parts);
         parts.push_back(widget);
         for (IWindow* part : parts) part->setEnabled(false);
     }},
    {"invalid", [](IWindow* widget) { widget->setForeground(Color(255, 0, 0)); }},
    {"long text", [](IWindow* widget) { widget->setText(longText); }},
};

using testdesk::Picture;

// The background of the host. A pixel beside the widget that differs from it counts as painted by
// the widget.
constexpr std::uint32_t faceColor = 0xD4D0C8;

class Gallery : public WidgetTest {
protected:
    const Point cell{150, 90}, corner{10, 5}; // a widget's window, and its place there
    // A widget reaches from 10 to at most 120 in a cell of 150, so a text that runs over its right
    // edge has 30 pixels in which to show up.
    const int widgetWidth = 110, titleHeight = 22;
    // Seven columns, one for the names and one for each of the six states. Another state needs
    // another column, or its cells would be written past the end of the row. The height starts at
    // 0 and grows with addRow.
    Picture gallery{cell.x * 7, 0, {}};

    // At the origin and exactly one cell large, so that collect finds the cell in the top left
    // corner of the screen.
    Gallery() { host->setBounds(nullptr, {{0, 0}, cell}, 0); }

    // Offers the widget the row less a margin of 5 above and below, so 12 pixels in a row of 22.
    // The width is cut to 110, but the height is whatever the widget asks for.
    IWindow* showWidget(IWindow* widget, int height) {
        const Point size = widget->computeSize(widgetWidth, height - 2 * corner.y);
        return show(widget, {corner, {std::min(size.x, widgetWidth), size.y}});
    }

    // Nothing clips a widget, so each must keep to its own place, however long its text is.
    void expectToKeepToItsPlace(IWindow* widget, const char* name) {
        // Everything is painted afresh and the painting finished before the picture is taken;
        // otherwise pixels of an earlier state could be counted.
        host->invalidate(false);
        testdesk::settle();
        const Picture window = testdesk::window(host->getHandle());
        // Starts from the widget's own place, so painting less than that is no failure. A stray
        // pixel at x = 125 would stretch the right edge from 120 to 126, and the failure then
        // shows how far the widget strayed.
        Rect painted = widget->getBounds();
        for (int y = 0; y < window.height; ++y)
            for (int x = 0; x < window.width; ++x)
                if (window.at(x, y) != faceColor) painted = painted.join({{x, y}, {1, 1}});
        EXPECT_EQ(painted, widget->getBounds()) << name;
    }

    // Puts what is on the screen now, with an open list, into the last row of the picture.
    void collect(int column, int height) {
        // Taken from the screen and not from the host, because an open list is a window of its
        // own.
        const Picture screen = testdesk::screen();
        // The last row starts at gallery.height - height, so height must be the one given to
        // addRow. Column 2 starts 300 pixels from the left.
        for (int y = 0; y < height; ++y)
            std::copy_n(&screen.pixels[y * screen.width], cell.x,
                        &gallery.pixels[(gallery.height - height + y) * gallery.width + column * cell.x]);
    }
    // Titles are painted by a label in the same host as the widgets, which has to be empty again
    // before the next one is shown.
    void addTitle(int column, const char* title, int height) {
        showWidget(createLabel(title), height);
        collect(column, height);
        clear();
    }
    // Asks for the first child again each time, since destroying a child takes it out of the host;
    // the loop ends when none is left.
    void clear() {
        while (IWindow* child = host->getChild(nullptr)) child->destroy();
        host->invalidate(false);
    }
    // The width never changes, so the new pixels are appended below and the rows already collected
    // stay where they are.
    void addRow(int height) {
        gallery.height += height;
        gallery.pixels.resize(gallery.width * gallery.height);
    }
};

TEST_F(Gallery, EveryWidgetKeepsToItsPlaceInEveryState) {
    int column = 0;
    addRow(titleHeight);
    addTitle(column, "", titleHeight);
    // Column 0 belongs to the names, so the column is raised before it is used, here and in the
    // loop below.
    for (const State& state : states) addTitle(++column, state.name, titleHeight);
    for (const Sample& sample : samples) {
        column = 0;
        addRow(sample.height);
        addTitle(column, sample.name, sample.height);
        for (const State& state : states) {
            IWindow* widget = showWidget(sample.create(), sample.height);
            state.enter(widget);
            expectToKeepToItsPlace(widget, sample.name);
            collect(++column, sample.height);
            // The button is released far outside the cell, after the picture was taken, so that
            // the press does not end as a click on the widget. No press may be left over for the
            // next state.
            testdesk::moveMouse(500, 500);
            testdesk::release();
            clear();
        }
    }
    if (const char* path = std::getenv("WIDGET_PICTURE")) gallery.save(path);
}

// No division by a size, no reading past a text.
TEST_F(Gallery, EveryWidgetBearsHavingNoRoom) {
    // Nothing is compared here: the test passes if all widgets survive being laid out, changed and
    // pressed at these sizes.
    for (const Sample& sample : samples)
        for (const Point& size : {Point(0, 0), Point(-7, -7), Point(3, 5), Point(110, 3), Point(5, 60)})
            for (const State& state : states) {
                // Calls show directly, because showWidget would replace the size by the one that
                // the widget computes.
                IWindow* widget = show(sample.create(), {corner, size});
                // With a height of 3 the pressed state still hits the widget, 3 / 2 = 1 pixel
                // below its top.
                state.enter(widget);
                testdesk::release();
                clear();
            }
}

} // namespace
