/*
 * Checks that widgets survive when a listener destroys the window around them in the middle of an
 * event. The table pairs a widget and the listener it reports to with the user action that brings
 * the event. For each entry the first test makes a new host, and the listener destroys it on the
 * first call. In the second test a text field destroys the host as it loses the focus, while the
 * widget that was clicked is still at work on the press.
 */
#include "tests/wtk/tellers.h"
#include "tests/wtk/widgettest.h"
#include "wtk/bars/statusbar.h"
#include "wtk/bars/toolbar.h"
#include "wtk/edit/icombobox.h"
#include "wtk/edit/itextedit.h"
#include "wtk/edit/staticbox.h"
#include "wtk/tabs/tabpane.h"

namespace {

// Any number has a name here: 1 is "b", 2 is "c" and 3 is "d".
class Letters : public IEnum {
public:
    void values(vector<unsigned>& out) override { out = {1, 2, 3}; }
    bool name(unsigned value, string* out) override {
        if (out) *out = string(1, char('a' + value));
        return true;
    }
};

// The widgets get their place at 10, 10, so this is 5 pixels inside the top left corner.
void click() { testdesk::click(15, 15); }
void type() { testdesk::type("b"); }

// A window that makes its widget and has it tell a listener, and what the user does then.
const struct Way {
    const char* name;
    IWindow* (*create)(EventListener* listener);
    // A plain function pointer, so an action can't capture anything and has to work by fixed
    // positions or through the focus.
    void (*act)();
} ways[] = {
    {"check box", tellers::checkBox, [] { testdesk::stroke(VK_SPACE); }},
    {"radio button",
     [](EventListener* listener) -> IWindow* {
         CheckBox* button = createRadioButton("accept", createRadioBand());
         button->addListener(listener);
         return button;
     },
     click},
    {"link", tellers::link, click},
    {"header", tellers::header, click},
    {"static box, pressed",
     [](EventListener* listener) -> IWindow* {
         StaticBox* box = createStaticBox("text", 0);
         box->setClickListener(listener);
         return box;
     },
     click},
    {"static box, typed in",
     [](EventListener* listener) -> IWindow* {
         StaticBox* box = createStaticBox("text", 0);
         box->setKeyListener(listener);
         return box;
     },
     type},
    {"up and down", tellers::upAndDown, click},
    {"scroll bar, held", tellers::scrollBar,
     [] {
         testdesk::moveMouse(15, 15);
         testdesk::press();
         // Held long enough for the arrow to repeat. With the window gone after the first event,
         // no second one may reach the listener.
         testdesk::advance(1000);
         testdesk::release();
     }},
    {"text edit, changed",
     [](EventListener* listener) -> IWindow* {
         ITextEdit* edit = createTextEdit(false, false);
         edit->addChangeListener(listener);
         return edit;
     },
     type},
    {"text edit, typed in",
     [](EventListener* listener) -> IWindow* {
         ITextEdit* edit = createTextEdit(false, false);
         edit->addCharListener(listener);
         return edit;
     },
     type},
    {"text edit, focused",
     [](EventListener* listener) -> IWindow* {
         ITextEdit* edit = createTextEdit(false, false);
         // The test asks for the focus before it clicks, so the window may already be gone when
         // the click comes.
         edit->addFocusListener(listener);
         return edit;
     },
     click},
    {"text area, typed in",
     [](EventListener* listener) -> IWindow* {
         ITextEdit* edit = createTextEdit(true, false);
         edit->addKeyListener(listener);
         return edit;
     },
     type},
    {"text area, changed",
     [](EventListener* listener) -> IWindow* {
         ITextEdit* edit = createTextEdit(true, false);
         edit->addChangeListener(listener);
         return edit;
     },
     type},
    {"combo box, picked from",
     [](EventListener* listener) -> IWindow* {
         IComboBox* combo = createComboBox(new Letters, false);
         combo->addChangeListener(listener);
         return combo;
     },
     [] {
         click();
         // The box ends at y = 30, so this second click lands below it, in the list that the first
         // one opened.
         testdesk::click(15, 45);
     }},
    {"combo box, typed in",
     [](EventListener* listener) -> IWindow* {
         IComboBox* combo = createComboBox(new Letters, false);
         combo->addKeyListener(listener);
         return combo;
     },
     [] { testdesk::stroke(VK_DOWN); }},
    {"editable combo box",
     [](EventListener* listener) -> IWindow* {
         IComboBox* combo = createComboBox(new Letters, true);
         combo->addChangeListener(listener);
         return combo;
     },
     [] {
         // Whichever of the two strokes changes the value, the listener must be told once; a
         // stroke after that finds no window.
         testdesk::stroke(VK_DOWN);
         testdesk::stroke(VK_DOWN);
     }},
    {"status bar",
     [](EventListener* listener) -> IWindow* {
         IStatusBar* bar = createStatusBar();
         bar->addField(1);
         bar->setFieldListener(1, listener);
         return bar;
     },
     [] { testdesk::doubleClick(15, 15); }},
};

// What a user does may close the very window that he does it in.
TEST(LastEvent, AListenerMayDestroyTheWindowOfItsWidget) {
    for (const Way& way : ways) {
        // Every entry starts the desk again, so no press, focus or window is carried over from the
        // one before.
        testdesk::start();
        Reference<IWindow> host = new HostWindow;
        int told = 0;
        IWindow* widget = way.create(bindFunction([&](IEvent*) {
            ++told;
            // The variable is emptied before the window is destroyed, so an event sent during the
            // destruction finds no host and does not destroy it twice. The reference returned by
            // exchange keeps the window alive until destroy is done.
            if (host) std::exchange(host, nullptr)->destroy();
        }));
        host->add(widget);
        widget->setBounds(nullptr, {10, 10, 110, 30}, 0);
        // The widget must have the focus for the strokes and the typing. Its pointer isn't used
        // after this, because from here on the listener may have destroyed it.
        widget->requestFocus();
        way.act();
        // Exactly one: 0 would mean that the action never reached the listener, 2 that the widget
        // went on telling after its end.
        EXPECT_EQ(told, 1) << way.name;
        EXPECT_FALSE(host) << way.name;
        // Cleans up when the listener was not called, so that a failed entry does not disturb the
        // next.
        if (host) host->destroy();
    }
}

TEST(LastEvent, AFieldMayDestroyItsWindowWhenItLosesTheFocus) {
    const std::function<IWindow*()> others[] = {
        [] { return createCheckBox("Enabled"); },
        [] { return createTextEdit(false, false); },
        [] { return createTextEdit(true, false); },
        [] { return createComboBox(new Letters, false); },
        [] { return createComboBox(new Letters, true); },
        [] {
            Toolbar* bar = createToolbar(false, 16);
            bar->addButton(1, "Apply", nullptr, nullptr, "");
            return bar;
        },
        [] {
            ITabPane* tabs = createTabbedPane();
            tabs->addTab("General", createCheckBox("Enabled"), 0);
            return tabs;
        },
    };
    for (const auto& create : others) {
        testdesk::start();
        Reference<IWindow> host = new HostWindow;
        ITextEdit* field = createTextEdit(false, false);
        host->add(field);
        // Below the other widget, which takes 10 to 40, so the click at 15, 15 hits that one and
        // not the field.
        field->setBounds(nullptr, {10, 50, 110, 70}, 0);
        field->requestFocus();
        // The focus moves while the other widget handles the press, and that widget is a child of
        // the same host. So it is destroyed inside its own handler and must not touch itself
        // afterwards.
        field->addFocusLostListener(bindFunction([&](IEvent*) {
            if (host) std::exchange(host, nullptr)->destroy();
        }));
        IWindow* other = create();
        host->add(other);
        other->setBounds(nullptr, {10, 10, 110, 40}, 0);
        click();
        EXPECT_FALSE(host);
        if (host) host->destroy();
    }
}

} // namespace
