// Forms that no window could hold stop the start. What a window can't hold only now and then is left out.

#include "tests/gen/slots/shapetest.h"
#include "wtk/tabs/tabpane.h"

namespace shapetest {
namespace {

SNumber& row(const char* label, unsigned field = 10) { return snumber(label).id(nv::u32_id(field)); }
SlotCondition& onOtherBoards(const char* name) {
    return scond(name).on(createBoardPredicate("no such board")) | omitUnless;
}

TEST(WrongFormsDeathTest, StopTheStartAndNameTypeAndSlot) {
    const auto tool = [](const char* name) -> CAction& { return caction(name).path(250); };
    const auto wizard = [](SlotRows rows) -> CSetup& { return csetup("Guide").path(250) | with(rows); };
    const auto kindOf = [](CMap& base, SlotRows rows) -> CType& {
        static int families = 0;
        const char* const family = declare<std::string>("wrong forms" + std::to_string(++families)).c_str();
        realized(base.path(250).generic(family, "Type") | with({row("Type", 9) | hidden}));
        return cmap("Kind").inherit(family, 1) | with(rows);
    };
    const std::pair<CType*, const char*> cases[] = {
        {&(citem("Ports").path(250) | with({row("Early"), stab("General"), row("Late")})),
         "<Ports>: slot <Early> stands before"},
        {&(citem("Ports").path(250) | with({sgroup("Early") | with({row("A")}), sgridCell("Left")})),
         "<Ports>: slot <Early> stands before"},
        {&(citem("Ports").path(250) | with({smessage() | with({row("Early")}), stab("General")})),
         "<Ports>: slot <Early> stands before"},
        {&kindOf(cmap("Any") | with({sstring("Name").id(1_string)}) | named("Port", "Name"),
                 {stab("General")}),
         "<Kind>: slot <Name> stands before"},
        {&(citem("Ports").path(250) | with({stab("General"), row("A"), sgridCell("Left")})),
         "<Ports>: slot <(General|Left)> is a"},
        {&(citem("Ports").path(250) | with({smessage() | with({stab("General")})})),
         "<Ports>: slot <General> is a tab"},
        {&(citem("Ports").path(250) | with({sdeck("Deck") | with({spane("c")}) | byCondition, scond("c")})),
         "<Ports>: slot <Deck> is a tab"},
        {&(tool("Test") | with({stab("General"), row("A")})), "<Test>: slot <General> is a tab"},
        {&(tool("Test") | withReply({sgridCell("Left"), row("A")})), "<Test>: slot <Left> is a cell"},
        {&wizard({row("Early")}), "<Guide>: slot <Early> stands"},
        {&wizard({}), "<Guide>"},
        {&wizard({stab("One"), smessage() | with({row("A")})}), "<Guide>: slot <> shows another object"},
        {&wizard({stab("One"), row("A"),
                  sdeck() | selectedBy("A") | with({spane(1), smessage() | with({row("B")})})}),
         "<Guide>: slot <> shows another object"},
        {&wizard({stab("One"), sbutton("Press")}), "<Guide>: slot <Press> needs"},
        {&(cdoit("Run").path(250) | with({stoggle("View")})), "<Run>: slot <View> needs"},
    };
    for (const auto& [type, line] : cases) EXPECT_REFUSED(type->realize(), line);
}

TEST(WrongForms, OfTypesWithoutFormsAreNobodysConcern) {
    realized(cmap("Base").path(250) | with({row("Early"), stab("General"), sgridCell()}));
    realized(citem("Hidden").path(250) |
             with({row("Early") | hidden, senable(), sflag("f", 'F').id(5_bool), stab("General")}));
}

using Forms = ShapeTest;

TEST_F(Forms, OpenAlsoWhereAConditionLeavesOutAPageOrLetsARowInBeforeIt) {
    openForm(
        serveItem({onOtherBoards("never"),
                   scond("always").on(createNotPredicate(createBoardPredicate("no such board"))) | omitUnless,
                   row("Early") | when("always"), stab("Radio") | when("never"), row("Rate", 11),
                   stab("General"), row("MTU", 12), stab("Radio") | reuse, row("Band", 13)},
                  {}));
    EXPECT_EQ(shownOf<ITabPane>().at(0)->getText(), "General\tRadio");
    EXPECT_EQ(labels(), "Early Rate MTU");
    turnToTab(1);
    EXPECT_EQ(labels(), "Band");
}

TEST_F(Forms, HaveAPageWhereAConditionLeavesAllPagesOut) {
    openForm(serveItem({onOtherBoards("never"), stab("Radio") | when("never"), row("Rate")}, {}));
    EXPECT_EQ(labels(), "Rate");
    closeAll();
    openForm(serve(csetup("Setup").path(250) |
                   with({onOtherBoards("never"), stab("None") | when("never"), sstring("Name").id(1_string),
                         stab("Name"), sstring("Note").id(9_string)})));
    EXPECT_EQ(labels(), "Name Note");
}

} // namespace
} // namespace shapetest
