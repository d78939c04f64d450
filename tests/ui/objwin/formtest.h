#pragma once

#include <functional>
#include <string>

#include "api/container/iobjectmap.h"
#include "api/object/iobject.h"
#include "tests/demo/client.h"
#include "tests/print.h"
#include "tests/ui/screen.h"
#include "tests/wtk/winmgr/desktophost.h"
#include "ui/objwin/windows.h"
#include "ui/view/views.h"
#include "wtk/window/navigation.h"

namespace formtest {

// The fields at the router
namespace at {
constexpr sample::Text name{1}, password{5};
constexpr sample::Address address{2};
constexpr sample::Number kind{3}, mtu{4}, rate{6};
constexpr sample::Flag limited{7};
} // namespace at

enum Kind : unsigned { plain, tunnel, bridge };

// The object of all these tests: a row of a list, a settings item, or the arguments of something.
class Rule : public IObject {
public:
    using Fill = std::function<void(IObjectPane*, Rule*)>;
    static inline Fill fill; // of the window that `createWindow` makes
    static inline int layout = 0;
    static inline int alive = 0;

    Rule() { ++alive; }
    ~Rule() override { --alive; }
    static void* make(const nv::message& message);

    IPacker* getPacker() override;
    string toString() override { return "Rule <" + name + ">"; }
    IBase* createWindow() override;

    IView* nameView();     // "Name": 1 to 12 letters
    IView* passwordView(); // "Password"
    IView* addressView();  // "Address", or a host name
    IView* kindView();     // "Kind"
    IView* mtuView();      // "MTU": 68 to 9000
    IView* rateView();     // "Rate": up to 100; 0 is not set

    string name, password, comment;
    unsigned address = 0, kind = plain, mtu = 1500, rate = 0;
    bool limited = false, enabled = true, dynamic = false;
};

IConvertor* rateConvertor();

// Windows on a desktop, and the demo router behind them. The user's doings go to the window that has the
// focus or had it last, and find things by the words on the screen.
class FormTest : public DemoTest {
protected:
    FormTest();
    ~FormTest() override;

    IWindow* show(IBase* window);
    IWindow* front(); // null when the desktop is empty
    bool isOpen() { return front(); }
    void closeAll();

    IWindow* find(const string& text);  // a shown button or label, or null
    IWindow* field(const string& name); // beside the label "name:"
    std::string textOf(const string& name);
    std::string
    buttons(); // from the top, as "OK Cancel"; one that is disabled in brackets, the default with "*"
    std::string status(); // the fields of the status bar, as "enabled|stopped"

    void click(IWindow* window);
    void press(const string& button);
    void enter(const string& name, const std::string& text); // in place of what the field holds
    void choose(const string& name, int steps);              // so many entries further down its list

    std::string box();                 // the message box, as "title|text"; empty without one
    void answer(const string& button); // of that box

    void talk(); // until both sides have said all that they have to say at this time
    void wait(int milliseconds);
    vector<nv::message> asked(unsigned command) { return router.getAsked(path, command); }

    int rulesElsewhere = Rule::alive; // more than these at the end: a window has left something behind
    Path path{200, 1};
    const unsigned* endedPath(); // as the client takes it

    const Reference<DesktopHost> host = new DesktopHost;

private:
    struct Hooks : IAppHooks {
        IWindow* start() override { return nullptr; }
    } hooks;
    Path ended;
};

// With a live list of two rules.
class RuleTest : public FormTest {
protected:
    RuleTest();
    ~RuleTest() override;

    Rule* rule(unsigned id) { return static_cast<Rule*>(rules->find(id)); }
    Rule* open(unsigned id);
    Rule* openNew();
    void change(unsigned id, const sample::Fields& fields); // as another user does
    void remove(unsigned id);

    Section& section;
    Reference<IObjectMap> rules;

private:
    const Reference<EventListener> table = bindFunction([](IEvent*) {});
};

} // namespace formtest
