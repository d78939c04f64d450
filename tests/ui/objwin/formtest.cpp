/*
 * Builds the ground the form tests stand on: a sample object with its views, a desktop in front of
 * a demo router, and a live list of two rules. A test finds windows by the words on the screen,
 * drives them with clicks and key strokes, and lets talk exchange messages until both sides are
 * quiet. Rule::fill and Rule::layout are static and decide what the next createWindow builds, so a
 * test sets them before it opens a window. The destructors take back what the constructors have
 * set globally, and the base one also reports a message box left open and rules that are still
 * alive.
 */
#include "tests/ui/objwin/formtest.h"

#include "api/routing/showerror.h"
#include "tests/client.h"
#include "values/convertors/addresses.h"
#include "values/convertors/enums.h"
#include "values/convertors/numbers.h"
#include "values/convertors/text.h"
#include "wtk/edit/icombobox.h"
#include "wtk/edit/itextedit.h"
#include "wtk/persist/settingsrecord.h"
#include "wtk/widget/label.h"
#include "wtk/window/navigation.h"
#include "wtk/winmgr/messagebox.h"

namespace formtest {

// The rule

void* Rule::make(const nv::message& message) {
    // The void* is made from an IObject*, so whoever casts it back has to take it for just that
    // type.
    IObject* object = new Rule;
    object->unpack(message);
    return object;
}

IPacker* Rule::getPacker() {
    // The first call fills the static, and later calls return it whichever rule they are made on.
    static Reference<IPacker> packer;
    if (packer) return packer;
    packer = createPacker();
    packer->add(createStringField(memberOf(this, name), nv::string_id(at::name.number)), 0);
    packer->add(createStringField(memberOf(this, password), nv::string_id(at::password.number)), 0);
    packer->add(createU32Field(memberOf(this, address), nv::u32_id(at::address.number)), 0);
    packer->add(createU32Field(memberOf(this, kind), nv::u32_id(at::kind.number)), 0);
    packer->add(createU32Field(memberOf(this, mtu), nv::u32_id(at::mtu.number)), 0);
    packer->add(createU32Field(memberOf(this, rate), nv::u32_id(at::rate.number)), 0);
    packer->add(createBoolField(memberOf(this, limited), nv::bool_id(at::limited.number)), 0);
    // The router holds the flag as disabled and the object as enabled, so the field turns it round
    // both ways: disabled(false) there is enabled == true here.
    packer->add(createInvBoolField(memberOf(this, enabled), nv::bool_id(STD_DISABLED)), enabledAttribute);
    packer->add(createStringField(memberOf(this, comment), nv::string_id(STD_DESCR)), commentAttribute);
    // Read from the router's messages, but left out of what the client sends.
    packer->addUnpackOnly(createBoolField(memberOf(this, dynamic), nv::bool_id(STD_DYNAMIC)),
                          dynamicAttribute);
    return packer;
}

// Rule::fill has to be set, as calling an empty std::function throws. The reload comes last
// because it gives the values to the views that fill has added.
IBase* Rule::createWindow() {
    IObjectPane* window = createObjectWindow(this, layout, false, false);
    fill(window, this);
    window->reload();
    return window;
}

IConvertor* rateConvertor() { return numberConvertor(10, 0, 100, 0, 0); }

IView* Rule::nameView() { return textView("Name", &name, textConvertor(1, 12), 12, 0); }
IView* Rule::passwordView() { return ::passwordView("Password", &password); }
IView* Rule::addressView() { return ipAddressView("Address", &address, ipConvertor(true)); }
IView* Rule::mtuView() { return textView("MTU", &mtu, numberConvertor(10, 68, 9000, 0, 1500), 5, 0); }
IView* Rule::rateView() { return textView("Rate", &rate, rateConvertor(), 5, 0); }

IView* Rule::kindView() {
    // The names stand in the order of Kind, since the index of an entry is the value that is
    // stored: "tunnel" is 1. The null ends the list.
    static const char* names[] = {"plain", "tunnel", "bridge", nullptr};
    return enumView("Kind", &kind, createEnum(names), false);
}

// The desktop

FormTest::FormTest() {
    // The step captures this fixture, so the destructor has to clear it before the fixture is
    // gone.
    testdesk::setStep([this] { processMessage(&hooks); });
    setMainWindow(host->window);
    setErrorBox([](const string& title, const string& text) { showMessageBox(title, text, nullptr); });
    initWindowManager(host, Reference<IMessage>(createMessage()));
    addTestHost("gateway.lan", "10.0.0.1");
    addTestHost("server.lan", "10.0.0.2");
    connect();
    EXPECT_TRUE(logIn());
}

FormTest::~FormTest() {
    // A test has to answer the boxes that it raises, or it fails here.
    EXPECT_EQ(box(), "") << "nobody has expected it";
    // RuleTest has closed its list by now, so its rules no longer count. A test that knowingly
    // leaves a rule in an unanswered request raises the limit itself.
    EXPECT_LE(Rule::alive, rulesElsewhere);
    setErrorBox(nullptr);
    holdLookUps(false);
    host->window->destroy();
    setMainWindow(nullptr);
    testdesk::setStep(nullptr);
}

// Puts noID behind the path, so {200, 1} becomes 200, 1, noID. The result points into a member
// that the next call overwrites.
const unsigned* FormTest::endedPath() {
    ended = path;
    ended.push_back(noID);
    return ended.begin();
}

IWindow* FormTest::show(IBase* window) {
    openWindow(window, "test");
    talk();
    return castTo<IWindow>(window);
}

IWindow* FormTest::front() { return IWindow::findWindow(GetTopWindow(host->desktop->getHandle())); }

// Destroying the front window brings another one to the top, so front is asked anew until it gives
// null.
void FormTest::closeAll() {
    while (IWindow* window = front()) window->destroy();
    talk();
}

// Sends CMD_NOOP until a round brings the router nothing else. With 5 requests heard so far, heard
// becomes 6; if the router then counts 6, both sides are quiet, while 7 means that the client has
// sent something too, and another round follows. A link that is down ends the loop at once.
void FormTest::talk() {
    for (unsigned heard = 0; linkState == 1 && heard != router.asked.size();) {
        heard = router.asked.size() + 1;
        ask(CMD_NOOP, {});
    }
    testdesk::advance(2); // frames lay themselves out a moment later
}

// The time passes first, so that talk also handles what timers and delayed answers have set off.
void FormTest::wait(int milliseconds) {
    testdesk::advance(milliseconds);
    talk();
}

// Looking

IWindow* FormTest::find(const string& text) { return findBelow(front(), text); }

IWindow* FormTest::field(const string& name) {
    IWindow* label = find(name + ":");
    return label ? label->getParent()->getChild(label) : nullptr;
}

// A missing field gives a text of its own, so that a comparison fails readably instead of
// following a null pointer.
std::string FormTest::textOf(const string& name) {
    IWindow* widget = field(name);
    return widget ? widget->getText().c_str() : "(no such field)";
}

std::string FormTest::buttons() { return listButtons(front()); }

std::string FormTest::status() { return readStatusBar(front()); }

std::string FormTest::box() { return readMessageBox(); }

// Doing

void FormTest::click(IWindow* window) {
    ASSERT_TRUE(window);
    const Point place = placeIn(window, {10, 6});
    testdesk::click(place.x, place.y);
    testdesk::advance(600); // the next is no double click
    talk();
}

void FormTest::press(const string& button) {
    SCOPED_TRACE(button.c_str());
    click(find(button));
}

void FormTest::answer(const string& button) {
    SCOPED_TRACE(button.c_str());
    testdesk::advance(keyboardRest); // to read it, or a box that has come by itself doesn't hear the click
    click(findBelow(findMessageBox(), button));
    if (host->window->hasFocus()) host->desktop->requestFocus(); // as the main window passes it on
}

void FormTest::enter(const string& name, const std::string& text) {
    SCOPED_TRACE(name.c_str());
    click(field(name));
    typeOver(text);
}

void FormTest::choose(const string& name, int steps) {
    ASSERT_TRUE(field(name));
    field(name)->requestFocus();
    for (int i = 0; i < std::abs(steps); ++i) testdesk::stroke(steps > 0 ? VK_RIGHT : VK_LEFT);
    // Looked up again, because the strokes may have changed what the form shows.
    auto* const combo = dynamic_cast<IComboBox*>(field(name));
    if (combo && combo->isDroppedDown()) testdesk::stroke(VK_RETURN); // a choice that acts at once
    talk();
}

// The list

RuleTest::RuleTest()
    : section(router.add(
          {.path = path, .name = "rule", .kind = Section::ordered, .secrets = {at::password.number}},
          {{at::name("first"), at::mtu(1400), at::address("192.0.2.1")},
           {at::name("second"), at::mtu(1500), at::kind(tunnel)}})),
      rules(createOrderedObjectMap(Rule::make, endedPath(), true, true)) {
    // Both are static and outlast a test, so each one starts by setting them afresh.
    Rule::layout = IObjectPane::plainLayout;
    Rule::fill = [](IObjectPane* pane, Rule* rule) {
        pane->addView("Name", rule->nameView(), "");
        pane->addView("MTU", rule->mtuView(), "bytes");
        pane->addView("Kind", rule->kindView(), "");
        pane->addView("Address", rule->addressView(), "");
        pane->addView("Password", rule->passwordView(), "");
    };
    // The listener does nothing, but it is there while the list is live, from before activate
    // until just before close.
    rules->addListener(nullptr, table);
    rules->activate();
    talk();
}

RuleTest::~RuleTest() {
    // The windows go first, as they show objects of the list that is closed below.
    closeAll();
    rules->removeListener(nullptr, table);
    rules->close();
    Rule::fill = nullptr;
}

Rule* RuleTest::open(unsigned id) {
    openWindow(rule(id), nullptr);
    talk();
    return rule(id);
}

// The new rule has no id and is unknown to the router until its window saves it, so only the
// returned pointer leads to it.
Rule* RuleTest::openNew() {
    IObject* added = rules->create({}, noID);
    openWindow(added, nullptr);
    talk();
    return static_cast<Rule*>(added);
}

void RuleTest::change(unsigned id, const sample::Fields& fields) {
    router.set(section, id, fields);
    talk();
}

void RuleTest::remove(unsigned id) {
    // Empty braces remove the object, whereas set, in change above, replaces just the given fields
    // and leaves the others.
    router.change(section, id, {});
    talk();
}

} // namespace formtest
