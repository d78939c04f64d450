/*
 * Runs a slot through its whole life, as declared in a Case: a record is unpacked from fields,
 * drawn in a cell, tested by filters, opened in a form, edited by simulated keys and clicks,
 * applied, and compared with what it would send. Deeds are stored actions that find their widget
 * when user() runs them on the open pane. The fixture keeps one form at a time, and open()
 * replaces the last. At the end of each case the form is fed messages with random and extreme
 * values, made by a seeded generator so that a failure can be repeated.
 */
#include "tests/gen/slots/valuetest.h"

#include <map>
#include <random>

#include "gen/type/views.h"
#include "wtk/edit/icombobox.h"
#include "wtk/edit/itextedit.h"
#include "wtk/edit/staticbox.h"
#include "wtk/widget/checkbox.h"
#include "wtk/widget/compactbuttons.h"
#include "wtk/widget/label.h"
#include "wtk/winmgr/mdipane.h"

namespace valuetest {

// The user

template<class Kind> static Kind* nth(IWindow* form, unsigned index) {
    // The index goes down just for widgets of the wanted kind, since && stops before index-- when
    // the cast fails.
    for (IWindow* window : shownBelow(form))
        if (auto* one = dynamic_cast<Kind*>(window); one && index-- == 0) return one;
    throw std::runtime_error("the form has no such widget");
}

static void clickIn(IWindow* widget, const Point& offset) {
    const Point place = widget->toScreen(widget->getClientAreaBounds().corner() + offset);
    testdesk::click(place.x, place.y);
    testdesk::advance(600); // the next is no double click
}

// Lets a case write {"5"} for replacing the text of the first edit.
Deed::Deed(const char* text) : Deed(typeIn(0, text)) {}

// The deed keeps the pointer and not the characters, so the text must live until the deed runs, as
// a literal does.
Deed typeIn(unsigned edit, const char* text) {
    return {[=](IWindow* form) {
        nth<ITextEdit>(form, edit)->requestFocus();
        // Home and then End with Shift select the old text, which typing replaces. An empty text
        // has no key to do that, hence Delete.
        testdesk::stroke(VK_HOME);
        testdesk::stroke(VK_END, true);
        *text ? testdesk::type(text) : testdesk::stroke(VK_DELETE);
    }};
}

Deed tick(unsigned box) {
    return {[=](IWindow* form) { clickIn(nth<CheckBox>(form, box), {6, 6}); }};
}

Deed pickNext(unsigned list) {
    return {[=](IWindow* form) {
        nth<IComboBox>(form, list)->requestFocus();
        testdesk::stroke(VK_RIGHT);
    }};
}

// The two buttons share one widget and are told apart by height alone: 5 hits the upper, 15 the
// lower.
Deed upperButton(unsigned line) {
    return {[=](IWindow* form) { clickIn(nth<CompactButtons>(form, line), {8, 5}); }};
}

Deed lowerButton(unsigned line) {
    return {[=](IWindow* form) { clickIn(nth<CompactButtons>(form, line), {8, 15}); }};
}

// The form

static std::string describe(IWindow* widget) {
    const std::string text = widget->getText().c_str();
    if (auto* box = dynamic_cast<CheckBox*>(widget))
        return (box->isChecked() ? "[x]" : "[ ]") + (text.empty() ? "" : " " + text);
    // A list with an edit is left out here because the edit is a widget of its own and would be
    // written twice.
    if (auto* list = dynamic_cast<IComboBox*>(widget)) return list->getTextEdit() ? "" : "<" + text + ">";
    if (dynamic_cast<StaticBox*>(widget)) return "(" + text + ")";
    if (dynamic_cast<ITextEdit*>(widget)) return text.empty() ? "_" : text;
    // Labels that end in a colon name a slot and are skipped. A colon alone is a separator and
    // stays.
    const bool isName = text.size() > 1 && text.ends_with(':');
    return dynamic_cast<Label*>(widget) && !isName ? widget->getTrimmedText().c_str() : "";
}

std::string ValueTest::shown() {
    std::string all;
    for (IWindow* widget : shownBelow(castTo<IWindow>(pane)))
        if (const std::string one = describe(widget); !one.empty()) all += (all.empty() ? "" : "|") + one;
    return all;
}

// The views come from the record's own type, and reload() fills them before the window is shown.
void ValueTest::open(IObject* record, bool readOnlyForm) {
    close();
    pane = createObjectPane(record, IObjectPane::plainLayout);
    record->getCType()->addViews(pane, record, readOnlyForm);
    pane->reload();
    MDIPane* const window = createMDIPane("Form", nullptr, 0, 0);
    window->setCenter(castTo<IWindow>(pane));
    frame = show(window);
}

// May be called with nothing open, as the first open() does.
void ValueTest::close() {
    if (frame) frame->destroy();
    frame = nullptr;
    pane = nullptr;
}

void ValueTest::user(const std::vector<Deed>& deeds) {
    // A failed assertion leaves user() but not its caller, which goes on with the form as it is.
    for (const Deed& deed : deeds) ASSERT_NO_THROW(deed.run(castTo<IWindow>(pane))) << shown();
}

ValueTest::ValueTest() {
    // Room for the widest form
    host->window->setBounds(nullptr, {0, 0, 1024, 768}, 0);
    host->desktop->setBounds(nullptr, {0, 0, 1024, 768}, 0);
    const Text name{1};
    router.add({.path = {20, 0}, .name = "interface"}, {{name("ether1")}, {name("wlan1")}});
    CMap& map = serve(cmap("Interface").path(20, 0) | with({sstring("Name").id(1_string)}) |
                      named("Interface", "Name"));
    fetch(map);
    interfaceMap = map.getMap();
}

ValueTest::~ValueTest() {
    // The form goes first, since its record may have the interface map for its owner.
    close();
    interfaceMap->close();
}

// The cases

void ValueTest::expectAsDeclared(const std::vector<Case>& cases) {
    // Each step below makes its own record, so an edit in one can't help or spoil another.
    for (const Case& one : cases) {
        SCOPED_TRACE(one.slot.label());
        CType& type = typeOf({one.slot});
        expectLoaded(one, type);
        expectChanges(one, type);
        expectNew(one, type);
        expectUnharmed(one, type);
    }
}

static bool passes(IFilter* filter, IFilter::Operator how, const char* text, IObject* record) {
    const Reference<IFilterPredicate> condition = filter ? filter->createPredicate(how, text) : nullptr;
    // A text that the filter can't read is a failure in itself. Otherwise a case that expects
    // false would pass by mistake.
    EXPECT_TRUE(condition) << "no filter reads " << text;
    return condition && condition->test(record);
}

void ValueTest::expectLoaded(const Case& one, CType& type) {
    const Reference<IObject> record = recordOf(type, one.came);
    std::string cells;
    // The bar goes before each cell, so an empty cell gives "|" and differs from a slot without a
    // column, which gives nothing.
    for (const DeclaredColumn& column : columnsOf(type))
        if (column.renderer) cells += "|" + std::string(column.renderer->getText(record));
    EXPECT_EQ(cells, one.cell ? "|" + std::string(one.cell) : "");
    for (const Filtered& each : one.filters) {
        EXPECT_TRUE(passes(one.slot.getFilter(), each.how, each.passes, record)) << each.passes;
        EXPECT_FALSE(passes(one.slot.getFilter(), each.how, each.fails, record)) << each.fails;
    }

    if (one.readOnlyForm) {
        open(record, true);
        EXPECT_EQ(shown(), one.readOnlyForm);
    }
    open(record);
    // A case needs a form or a cell, because a string can't be compared with a null pointer.
    EXPECT_EQ(shown(), one.form ? one.form : one.cell);
    EXPECT_FALSE(pane->isModified());
    EXPECT_TRUE(pane->apply(false));
    EXPECT_TRUE(sendsExactly(record, one.kept.value_or(one.came))) << "untouched";

    // The form stays open, and each text replaces the one refused before it. The record must keep
    // its old value throughout.
    for (const char* text : one.refused) {
        user({text});
        EXPECT_FALSE(pane->apply(false)) << text;
        EXPECT_TRUE(sendsExactly(record, one.kept.value_or(one.came))) << text;
    }
}

void ValueTest::expectChanges(const Case& one, CType& type) {
    for (const Change& change : one.changes) {
        SCOPED_TRACE("change " + std::to_string(&change - one.changes.data()));
        const Reference<IObject> record = recordOf(type, one.came);
        open(record);
        user(change.deeds);
        // Typing changes the pane alone; the record must wait for apply().
        EXPECT_TRUE(sendsExactly(record, one.kept.value_or(one.came))) << "before it is applied";
        EXPECT_TRUE(pane->apply(false)) << shown();
        EXPECT_TRUE(sendsExactly(record, change.sent)) << shown();
    }
}

void ValueTest::expectNew(const Case& one, CType& type) {
    // Without newForm, newSent isn't looked at either.
    if (!one.newForm) return;
    const Reference<IObject> record = type.create();
    record->setOwner(interfaceMap); // an object is new to the map that it isn't in yet
    open(record);
    EXPECT_EQ(shown(), one.newForm);
    EXPECT_TRUE(pane->apply(false));
    EXPECT_TRUE(sendsExactly(record, one.newSent)) << "new";
}

// Whatever could be read also goes back: a form that was left alone changes nothing.
void ValueTest::expectUnharmed(const Case& one, CType& type) {
    // The usual record is the partner for less(), so odd values get compared with ordinary ones.
    const Reference<IObject> usual = recordOf(type, one.came), record = recordOf(type, {});
    const std::vector<DeclaredColumn> columns = columnsOf(type);
    // The form is opened once, on an empty record, and must bear the record changing beneath it.
    open(record);
    for (unsigned seed = 0; seed < 12; ++seed) {
        SCOPED_TRACE("hostile " + std::to_string(seed));
        record->unpack(anyFields(seed));
        for (const DeclaredColumn& column : columns) {
            if (!column.renderer) continue;
            column.renderer->getText(record);
            column.renderer->getCategoryName(record);
            column.renderer->less(record, usual);
        }
        // The result doesn't matter, but the filter must still read its text and survive the test.
        for (const Filtered& each : one.filters) passes(one.slot.getFilter(), each.how, each.passes, record);
        // Taken ahead of update() and apply(), as those are the calls that might alter the record.
        const Fields before = sentBy(record);
        pane->update();
        pane->apply(false); // a value that no user could have typed may be refused
        EXPECT_TRUE(one.completes || sendsExactly(record, before)) << shown();
    }
}

namespace {

class Hostile {
public:
    explicit Hostile(unsigned seed) : random(seed) {}

    Fields fields(unsigned depth) {
        // Numbers 1 to 9 are tried with each type, whatever the slot expects. Nesting stops at
        // depth 0 and is limited to number 1, or the messages would grow ninefold with each level.
        Fields all;
        for (unsigned i = 1; i <= 9; ++i) {
            put(all, Flag{i}, [&] { return bool(below(2)); });
            put(all, Number{i}, [&] { return number(); });
            put(all, BigNumber{i}, [&] { return bigNumber(); });
            put(all, Text{i}, [&] { return text(); });
            put(all, Bytes{i}, [&] { return bytes(); });
            put(all, Address6{i}, [&] { return address(); });
            if (depth)
                put(
                    all, Nested{i}, [&] { return fields(depth - 1); }, i == 1);
        }
        return all;
    }

private:
    unsigned below(unsigned limit) { return random() % limit; }

    // The single value, an array of such, both or neither.
    template<class Value, class Make>
    void put(Fields& all, const Field<Value>& field, Make make, bool wanted = true) {
        // Two separate draws: the single value is there three times in four, the array of up to
        // three once in four. An unwanted field draws nothing.
        if (wanted && below(4)) field.set(all, make());
        if (!wanted || !below(4)) return;
        using Element = std::conditional_t<std::is_same_v<Value, nv::bytes>, MacBytes, Value>;
        vector<Element> array;
        for (unsigned count = below(4); count; --count) array.push_back(make());
        Field<vector<Element>>{field.number}.set(all, array);
    }

    unsigned number() {
        // Mostly the edges where signed and unsigned readings part or a shift by the number goes
        // wrong, such as 0x7FFFFFFF and 0x80000000, or 31 and 32.
        const unsigned edges[] = {0,   1,          2,          31,         32,
                                  129, 0x7FFFFFFF, 0x80000000, 0xFFFFFFFF, unsigned(random())};
        return edges[below(std::size(edges))];
    }
    unsigned long long bigNumber() {
        // Drawn in a statement of its own, which fixes the order of the two draws, and widened
        // before the shift.
        const unsigned long long high = number();
        return high << 32 | number();
    }
    nv::bytes bytes() {
        // Six bytes one time in three, otherwise 0 to 8, so that wrong lengths are common.
        nv::bytes some(below(3) ? below(9) : 6);
        for (unsigned char& byte : some) byte = random();
        return some;
    }
    string text() {
        const char* const odd[] = {"", " blanks ", "%s%n", "two\r\nlines\n", "\xff\x01\t"};
        return odd[below(std::size(odd))];
    }
    Ip6 address() {
        Ip6 some;
        if (below(3))
            for (unsigned char& byte : some.bytes) byte = random();
        return some;
    }

    std::minstd_rand random;
};

} // namespace

Fields anyFields(unsigned seed) {
    static std::map<unsigned, Fields> made;
    // The generator turns a seed of 0 into 1, so without the + 1 the first two seeds would give
    // the same fields. Results are kept because each case asks for the same twelve.
    if (!made.contains(seed)) made[seed] = Hostile(seed + 1).fields(2);
    return made[seed];
}

} // namespace valuetest
