// A menu that only an add-on would write: slots within slots, as the client's own menus don't combine them.

#include "api/services.h"
#include "app/entry.h"
#include "gen/menu.h"
#include "tests/walk/walk.h"

// clang-format off
static SlotList& rows() {
    // Both menus below are built from these rows, so a change shows in the list and in the single
    // item. The ids must agree in number and type with the fields in addObjectsOfAddon. Those
    // within "Accounts" start again at 1, as they belong to the nested messages. "Kind" counts its
    // values from 0, so the condition "full" holds for 1, and the slots with when("full") depend
    // on it.
    return slotList() | with({
        sstring("Name").id(1_string)  | width(60),
        senum("Kind").id(2_u32)       | values({"plain", "full"}),
        sopt("Servers").id(3_bool).slot(smultiIPAddress().id(4_be32s) | of(sipAddress()))    | width(60),
        snot("Ports").id(5_bool).slot(smultiNumber().id(6_u32s) | of(snumber()))             | width(60),
        stuple("Limits")              | width(60) | with({snumber().id(7_u32), snumber().id(8_u32) | when("full")}),
        sunion("Target")              | width(60) | with({snumber().id(9_u32) | when("full"), sstring().id(10_string)}),
        sunion("Quota")               | width(60) | keepsChoice | with({sbytes().id(11_u32), sinterval().id(12_u32)}),
        sslotGrid("Weights")          | with({snumber("A").id(13_u32), snumber("B").id(14_u32) | when("full"), snumber("C").id(15_u32)}),
        sfixedPoint("Ratio").id(16_u32) | scale(10) | optional,
        scommunity("Community").id(17_u32, 18_u32),
        sunion("Key")                 | width(60) | with({snumber().id(19_u32), ssecret().id(20_string)}),
        smulti("Accounts").id(21_messages) | width(60) | of(stuple() | sideBySide | with({sstring().id(1_string), ssecret().id(2_string)})),
        sgroup("Access")              | with({sopt("PIN").slot(ssecret().id(22_string)), sclockTime("Until").id(23_u32) | optional}),
        scond("full").on("Kind", createEqualPredicate(1)) | omitUnless,
    });
}

// Handed to registerCtor by a function that runs before main, so nothing else in the program has
// to call it. The two paths must be the ones that addObjectsOfAddon fills.
static void addMenu() {
    getServiceManager()->addService(CService("Add-on", "Add-on", 300)
        .add(cmap("Gates").path(211, 1) | with({rows(), senable(), scomment()}) | named("Gate", "Name", "gate"))
        .add(citem("Usual Gate").path(211, 2) | with({rows()})).service());
}
// clang-format on

[[gnu::constructor]] static void registerAddon() { registerCtor(addMenu, "walked"); }

void addObjectsOfAddon(DemoRouter& router) {
    using namespace sample;
    // The same fields go out for both kinds, also those that the rows tie to "full". "Target" gets
    // both of its alternatives, 9 and 10, while "Quota" gets just 11 and "Key" just 20. With its
    // scale of 10, the 15 for "Ratio" means 1.5.
    const auto gate = [](unsigned kind) {
        return Fields{Text{1}("north"),
                      Number{2}(kind),
                      Flag{3},
                      Addresses{4}({"192.0.2.1", "192.0.2.2"}),
                      Flag{5},
                      Numbers{6}({80}),
                      Number{7}(10),
                      Number{8}(20),
                      Number{9}(5),
                      Text{10}("inner"),
                      Number{11}(40960),
                      Number{13}(1),
                      Number{14}(2),
                      Number{15}(3),
                      Number{16}(15),
                      Number{17}(65000),
                      Number{18}(1),
                      Text{20}("hush"),
                      NestedList{21}({{Text{1}("ann"), Text{2}("a1")}, {Text{1}("bob"), Text{2}("b2")}}),
                      Text{22}("1234"),
                      Number{23}(3600)};
    };
    // One gate of either kind, and a third without any fields, which shows how the slots cope when
    // nothing has been sent.
    router.add({.path = {211, 1}, .name = "gate"}, {gate(0), gate(1), {}});
    router.add({.path = {211, 2}, .name = "gate", .kind = Section::item}, {gate(0)});
}
