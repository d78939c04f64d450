/*
 * Checks the slots for an object's common state: the switch that enables it, its comment, the
 * flags that the router sets and the lines it tells about the object. Most checks need no window:
 * records are unpacked from fields and judged by their marks, attributes and filters and by what
 * they would send back. The form tests then press, type and watch the windows follow the router.
 * What the router says is shown but not returned to it, while the switch and the comment are.
 */
#include "tests/gen/slots/shapetest.h"
#include "wtk/bars/statusbar.h"
#include "wtk/widget/iflag.h"

namespace shapetest {
namespace {

constexpr Texts about{0xfe001c};

// The texts of its marks; one that only keeps a letter's place in brackets.
std::string marksOf(IObject* record) {
    vector<IFlag*> flags;
    record->getFlags(flags);
    std::string marks;
    for (IFlag* flag : flags) {
        const std::string mark = flag->getText().c_str();
        marks += (marks.empty() ? "" : " ") + (flag->getColor() == Color(0, 0, 0) ? mark : "(" + mark + ")");
    }
    return marks;
}

CType& standardType() { return typeOf({senable(), scomment(), sdynamic(), sinvalid(), spreset(), sabout()}); }

TEST(StandardSlots, ANewObjectIsEnabledAndSendsOnlyWhatTheUserOwns) {
    const Reference<IObject> record = standardType().create();
    // The switch and the comment go out even when untouched. The four other slots add nothing,
    // neither now nor after their fields have been unpacked.
    EXPECT_TRUE(sendsExactly(record, {disabled(false), comment("")}));
    record->unpack(Fields{disabled, comment("old"), dynamic, invalid, isDefault, about({"note"})});
    EXPECT_TRUE(sendsExactly(record, {disabled, comment("old")}));
}

TEST(StandardSlots, EachSwitchIsAnAttributeAndAFilter) {
    CType& type = standardType();
    EXPECT_EQ(columnNames(type), "[Enabled]|[Dynamic]|[Invalid]|[Default]");
    const struct {
        StandardAttribute attribute;
        const char* filter;
        // "Enabled" has no field of its own but is the absence of `disabled`, so its `yes` is
        // empty. The other three use each other's flags as `no`, which shows that they aren't
        // mixed up.
        Fields yes, no;
    } cases[] = {{enabledAttribute, "Enabled", {}, {disabled}},
                 {dynamicAttribute, "Dynamic", {dynamic}, {invalid, isDefault}},
                 {invalidAttribute, "Invalid", {invalid}, {dynamic, isDefault}},
                 {presetAttribute, "Default", {isDefault}, {dynamic, invalid}}};
    for (const auto& [attribute, filter, yes, no] : cases) {
        SCOPED_TRACE(filter);
        // The last argument is the opposite of the expected result, so that a mere fallback can't
        // pass.
        EXPECT_TRUE(getAttribute(recordOf(type, yes), attribute, false));
        EXPECT_FALSE(getAttribute(recordOf(type, no), attribute, true));
        EXPECT_TRUE(passes(recordOf(type, yes), filter, "yes"));
        EXPECT_TRUE(passes(recordOf(type, no), filter, "no"));
    }
    EXPECT_EQ(recordOf(type, {comment("uplink")})->getAlias(), "uplink");
}

TEST(FlagSlots, MarkWhatTheRouterSays) {
    CType& type = typeOf({
        sflag("running", 'R').id(1_bool),
        sflag("active", 'A').id(2_bool) | inverted,
        sflag("master", 'M').id(3_u32, 10),
        sflag("forbidden", 'F').id(4_bool) | flagGroup(1),
        sflag("current", 'C').id(5_bool) | flagGroup(1),
        sflag("open", 'O').idInv(6_bool) | flagGroup(2),
        snumflag().id(7_u32).add(1, "static", 'S').add(1, "again", 'X').add(2, "learnt", 'L'),
    });
    // An inverted flag has to be told as false; without its field, "active" stays in brackets.
    // "master" compares the whole number: 10 sets it and 11 doesn't, though 11 has all the bits of
    // 10. "forbidden" and "current" share a group, in which the one declared first wins. Of the
    // two marks for the value 1 the first is shown, 3 has none, and a field of the wrong type is
    // passed over.
    const std::pair<Fields, const char*> cases[] = {
        {{}, "(running) (active) (master)"},
        {{Flag(1), Flag(2)}, "running (active) (master)"},
        {{Flag(2)(false), Number{3}(10)}, "(running) active master"},
        {{Number{3}(11), Flag(5)}, "(running) (active) (master) current"},
        {{Flag(4), Flag(5), Flag(6)(false)}, "(running) (active) (master) forbidden open"},
        {{Number{7}(1)}, "(running) (active) (master) static"},
        {{Number{7}(2)}, "(running) (active) (master) learnt"},
        {{Number{7}(3), Number{1}(1), Text{4}("wrong type")}, "(running) (active) (master)"},
    };
    for (const auto& [fields, marks] : cases) {
        EXPECT_EQ(marksOf(recordOf(type, fields)), marks);
        EXPECT_TRUE(sendsExactly(recordOf(type, fields), {}));
    }
    EXPECT_EQ(marksOf(Reference<IObject>(type.create())), "(running) (active) (master)");

    const Reference<IObject> record = recordOf(type, {Flag(1), Flag(2)(false), Number{7}(2)});
    for (const char* shown : {"Running", "Active", "Learnt"})
        EXPECT_TRUE(passes(record, shown, "yes")) << shown;
    for (const char* absent : {"Master", "Static"}) EXPECT_TRUE(passes(record, absent, "no")) << absent;
    // Empty fields turn the flags off, even the inverted one, while the mark that comes from a
    // number stays.
    record->unpack(Fields{});
    EXPECT_EQ(marksOf(record), "(running) (active) (master) learnt");
}

using StandardForms = ShapeTest;

TEST_F(StandardForms, AnObjectIsDisabledUnlessItIsDynamic) {
    CMap& rules = serveList({senable(), sdynamic(), scomment()}, {{name("own")}, {name("made"), dynamic}});
    openForm(rules, 1);
    // Reaches the router at once, without Apply or OK.
    press("Disable");
    EXPECT_TRUE(disabled.of(stored(1)));
    openForm(rules, 2);
    EXPECT_EQ(buttons(), "OK* Copy Remove");
    // The form of a dynamic object is for reading only, so the typing leaves no trace.
    enter("Name", "typed");
    EXPECT_EQ(textOf("Name"), "made");
}

TEST_F(StandardForms, TheAboutLinesComeAndGoBelowTheStatus) {
    const auto lines = [this] {
        std::string all;
        for (IStatusBar* bar : shownOf<IStatusBar>()) all += bar->getText().c_str() + std::string(";");
        return all;
    };
    openForm(serveList({sabout(), senable()}, {{name("a"), about({"one"})}}), 1);
    EXPECT_EQ(lines(), "enabled;one;");
    change(1, {about({"first", "second", "third"})});
    EXPECT_EQ(lines(), "enabled;first;second;third;");
    const Rect last = shownOf<IStatusBar>().back()->getBounds();
    // The last of the lines needs a real height and has to end within the client area, so the form
    // must have made room for it.
    EXPECT_GT(last.height(), 10);
    EXPECT_LE(last.bottom, front()->getClientAreaBounds().bottom);
    change(1, {about({"left"})});
    EXPECT_EQ(lines(), "enabled;left;");
    change(1, {about({})});
    EXPECT_EQ(lines(), "enabled;");

    change(1, {about(vector<string>(500))});
    EXPECT_LE(shownOf<IStatusBar>().size(), 20u) << "the router doesn't decide how many windows there are";
}

} // namespace
} // namespace shapetest
