/*
 * Checks that a widget holding the mouse lets go of it, and does nothing more, when something else
 * comes to the front. Each widget of the table sits in the upper of two frames and gets the mouse
 * by a press or by the pointer alone. Then a message box, the other frame or another page takes
 * over, and the rest of the drag must leave no trace. Traces are compared as one text made of the
 * event count, the selection and the chosen tab.
 */
#include "tests/client.h"
#include "tests/wtk/tellers.h"
#include "tests/wtk/widgettest.h"
#include "tests/wtk/winmgr/desktophost.h"
#include "wtk/bars/toolbar.h"
#include "wtk/edit/icombobox.h"
#include "wtk/edit/itextedit.h"
#include "wtk/tabs/tabpane.h"
#include "wtk/winmgr/mdipane.h"
#include "wtk/winmgr/messagebox.h"

namespace {

class Colors : public IEnum {
public:
    void values(vector<unsigned>& out) override { out = {1, 2, 3}; }
    // The result alone tells whether the value exists; out may be null and gets a word for other
    // values too.
    bool name(unsigned value, string* out) override {
        if (out) *out = value == 1 ? "red" : value == 2 ? "green" : "blue";
        return value >= 1 && value <= 3;
    }
};

ITextEdit* createFilledEdit(bool multiLine) {
    ITextEdit* edit = createTextEdit(multiLine, false);
    edit->setText("a text that people select");
    return edit;
}

// What holds the mouse from a press at its top left corner, or as soon as the mouse is there.
const struct Holder {
    const char* name;
    IWindow* (*create)(EventListener* listener);
    // False where the widget takes the mouse as soon as the pointer is over it, without a press.
    bool isPressed = true;
} holders[] = {
    {"button",
     [](EventListener* listener) -> IWindow* {
         Toolbar* bar = createToolbar(false, 16);
         bar->addButton(1, "Remove", nullptr, nullptr, "");
         bar->setButtonListener(1, listener);
         return bar;
     }},
    {"check box", tellers::checkBox},
    {"link", tellers::link},
    {"header", tellers::header},
    {"arrow of a scroll bar", tellers::scrollBar},
    {"small button", tellers::upAndDown},
    {"highlighted small button", tellers::upAndDown, false},
    {"open list",
     [](EventListener* listener) -> IWindow* {
         IComboBox* combo = createComboBox(new Colors, false);
         combo->addChangeListener(listener);
         return combo;
     }},
    {"tab",
     [](EventListener*) -> IWindow* {
         ITabPane* tabs = createTabbedPane();
         for (const char* title : {"General", "Status"}) tabs->addTab(title, new Box, 0);
         // The press goes to the first tab, so the second is selected beforehand; otherwise a
         // click that took effect would change nothing that look could show.
         tabs->select(1);
         return tabs;
     }},
    {"text", [](EventListener*) -> IWindow* { return createFilledEdit(false); }},
    {"text of many lines", [](EventListener*) -> IWindow* { return createFilledEdit(true); }},
};

// Two frames at the same place. The upper one has the holder in it.
class HeldMouse : public WidgetTest, public testing::WithParamInterface<Holder> {
protected:
    // Runs after the members below are initialised, so both frames are already open by then.
    HeldMouse() { setMainWindow(screen.window); }
    ~HeldMouse() override {
        setMainWindow(nullptr);
        screen.window->destroy();
    }

    // Asks for the focus and finishes the painting, so the frame opened last lies above the one
    // before it at the same place.
    MDIPane* open(IWindow* content) {
        MDIPane* frame = createMDIPane("Frame", nullptr, 0, 0);
        frame->setCenter(content);
        screen.desktop->add(frame);
        frame->setBounds(nullptr, {10, 10, 210, 160}, 0);
        frame->setVisible(true);
        frame->requestFocus();
        testdesk::settle();
        return frame;
    }
    // All that a click or a drag may have done
    std::string look() {
        // Stays 0 for a holder that has no text, as the tab does for one without tabs, so one line
        // serves all holders.
        unsigned start = 0, end = 0;
        if (auto* edit = castTo<ITextEdit>(holder)) edit->getSelection(&start, &end);
        auto* tabs = castTo<ITabPane>(holder);
        return std::to_string(events) + " events, text from " + std::to_string(start) + " to " +
               std::to_string(end) + ", tab " + std::to_string(tabs ? tabs->getSelected() : 0);
    }
    // Counts from the corner of the holder's client area, so the points hold wherever the frame
    // puts it.
    void goTo(const Point& inHolder) {
        const Point at = holder->toScreen(holder->getClientAreaBounds().corner() + inHolder);
        testdesk::moveMouse(at.x, at.y);
    }

    DesktopHost screen;
    // The order of these members matters: the screen has to exist before a frame is opened, the
    // listener before the holder, and the upper frame has to come last to lie above the lower one.
    MDIPane* const lower = open(new Box);
    const Reference<EventListener> listener = countEvents();
    IWindow* const holder = GetParam().create(listener);
    MDIPane* const upper = open(holder);
};

TEST_P(HeldMouse, IsLetGoWithoutEffectWhenSomethingElseComesToTheFront) {
    // Kept outside the table, because one function opens the box and another closes it.
    Reference<IMessageBox> box;
    const struct {
        const char* what;
        std::function<void()> comes, goes;
    } others[] = {
        {"a message box", [&] { box = showMessageBox("Title", "Text", nullptr); }, [&] { box->close(); }},
        {"another frame", [&] { lower->requestFocus(); }, [&] { upper->requestFocus(); }},
        {"another page", [&] { holder->setVisible(false); }, [&] { holder->setVisible(true); }}};
    // The three cases use the same holder one after the other, so goes has to restore what comes
    // has changed.
    for (const auto& [what, comes, goes] : others) {
        SCOPED_TRACE(what);
        goTo({5, 5});
        if (GetParam().isPressed) testdesk::press();
        ASSERT_TRUE(GetCapture());
        comes();
        EXPECT_FALSE(GetCapture());
        // Read after the mouse was lost, since the press itself may rightly have caused an event
        // or moved the caret.
        std::string before = look();
        if (!GetParam().isPressed) testdesk::press();
        goTo({30, 5});
        // Gives a holder that repeats while it is held, such as the arrow of a scroll bar, the
        // time to show that it still does.
        testdesk::advance(1000);
        goTo({5, 5});
        testdesk::release();
        EXPECT_EQ(look(), before);

        goes();
        before = look();               // a text that gets the focus back is selected
        testdesk::moveMouse(400, 300); // beside the frames
        testdesk::press();
        // The press began at 400, 300, outside the frames, which end at 210, 160. So the release
        // over the holder does not complete a click.
        goTo({5, 5});
        testdesk::release();
        EXPECT_EQ(look(), before) << "when a later press ends there";
    }
}

INSTANTIATE_TEST_SUITE_P(, HeldMouse, testing::ValuesIn(holders), [](const auto& holder) {
    std::string name = holder.param.name;
    // Googletest allows just letters, digits and underscores in these names.
    std::replace(name.begin(), name.end(), ' ', '_');
    return name;
});

} // namespace
