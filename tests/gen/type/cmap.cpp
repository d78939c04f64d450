/*
 * Tests types that are bound to a path: families in which a number in the record picks the type of
 * the object, what a map permits, when it fetches, and how rows are put under a parent. The family
 * fixture declares a base type, two levels of kinds beneath it and five records, and fetches them
 * before each test. Tests then change the router's section, let the messages through with talk(),
 * and look at objects, tables or the commands that the router was asked.
 */
#include "tests/gen/slots/shapetest.h"

namespace {

// The numbers match the ids of the slots declared below; kind and mode are the fields by which the
// two families choose.
constexpr sample::Text name{1}, remote{7};
constexpr sample::Number kind{2}, mode{3};

// Interfaces: 1 is Ethernet, which nobody adds; 17 are tunnels, which have kinds of their own.
class Families : public GenTest {
protected:
    // A family's name is taken for good.
    static const char* unique(const char* stem) {
        // The counter outlives the fixture, so each test declares its families under fresh names.
        // The pointer is kept in members, so the string behind it must last as well.
        static int families = 0;
        return declare<std::string>(stem + std::to_string(++families)).c_str();
    }

    Families() {
        // The members below are already declared when this body runs, and the map is fetched after
        // the types are ready to receive its records.
        for (CMap* each : {&all, &ethernet, &tunnel, &gre, &rare}) each->init();
        fetch(all);
    }
    std::string typeOfObject(unsigned id) { return all.findObject(id)->getCType()->typeName; }
    std::string idsIn(CMap& type) {
        vector<unsigned> ids;
        openTable(type)->getMap()->collectIDs(ids);
        closeAll();
        std::string text;
        // Ids are joined without a gap, which reads well just as long as they have one digit.
        for (unsigned id : ids) text += std::to_string(id);
        return text;
    }
    static std::string kindsOf(CMap& type) {
        vector<KindName> kinds;
        type.getFactory()->listKinds(kinds);
        std::string text;
        for (auto& [shown, number] : kinds) {
            // Making an object of each kind shows which type a number leads to, and not just the
            // name on offer.
            const Reference<IObject> made = type.getFactory()->createKind(number);
            text += std::string(shown.c_str()) + ">" + made->getCType()->typeName + " ";
        }
        return text;
    }

    // The ids follow the order here, 1 to 5. Records 1 and 2 have a type of their own; 3 has a
    // known kind with an unknown mode, 4 an unknown kind, and 5 no kind.
    Section& section =
        router.add({.path = path, .name = "interface"}, {{name("ether1"), kind(1)},
                                                         {name("gre1"), kind(17), mode(5)},
                                                         {name("odd tunnel"), kind(17), mode(6)},
                                                         {name("odd"), kind(99)},
                                                         {name("untold")}});
    const char *const interfaces = unique("interfaces"), *const tunnels = unique("tunnels");
    CMap& all = realized(cmap("Interface").path(200, 1).generic(interfaces, "type") | noAdd |
                         with({snumber("type").id(2_u32) | hidden | readOnly, sstring("Name").id(1_string)}) |
                         named("Interface", "Name"));
    CMap& ethernet = realized(cmap("Ethernet").inherit(interfaces, 1) | noAdd);
    // A kind of one family and the base of the next: 17 leads here, and then mode decides.
    CMap& tunnel = realized(cmap("Tunnel").inherit(interfaces, 17).generic(tunnels, "mode") |
                            with({snumber("mode").id(3_u32) | hidden}));
    CMap& gre =
        realized(cmap("GRE").inherit(tunnels, 5) | with({sstring("Remote").id(7_string) | width(80)}));
    CMap& rare =
        realized(cmap("Rare").inherit(interfaces, 50) | onlyIf(createBoardPredicate("no such board")));
};

TEST_F(Families, MakeEachObjectOfTheKindThatTheRouterTells) {
    std::string types;
    for (unsigned id = 1; id <= 5; ++id) types += typeOfObject(id) + " ";
    EXPECT_EQ(types, "Ethernet GRE Interface Interface Interface ");
    // Record 3 is a tunnel by its kind, but mode 6 has no type, so it falls back to Interface and
    // is missing from the tunnels.
    EXPECT_EQ(idsIn(all) + " " + idsIn(ethernet) + " " + idsIn(tunnel) + " " + idsIn(gre), "12345 1 2 2");
    // The numbers on the way to the type, 17 and 5, in four bytes each with the lowest first. The
    // length is given because the text contains zeros.
    EXPECT_EQ(all.findObject(2)->getSubtype(), string("\x11\0\0\0\5\0\0\0", 8));
    EXPECT_EQ(all.findObject(4)->getSubtype(), "");
}

TEST_F(Families, GiveTheRestToAKindWithoutANumber) {
    CMap& other =
        serve(cmap("Other").inherit(interfaces, CMap::anyKind) | with({sstring("Note").id(9_string)}));
    // Declared after the kind that takes the rest, so it gets nothing although 98 is its number.
    serve(cmap("Unreached").inherit(interfaces, 98));
    const unsigned id = router.insert(section, {name("new"), kind(98)});
    talk();
    EXPECT_EQ(typeOfObject(id), "Other");
    // Other has no number to offer, so the object must return the 98 that it came with.
    EXPECT_TRUE(sentBy(all.findObject(id)).includes(kind(98)));
    EXPECT_EQ(idsIn(other), "6");
}

TEST_F(Families, NeverReadAKindsMembersFromARecordOfAnother) {
    openTable(gre);
    // Both records now claim to be GRE, but objects 1 and 5 were made as other types. They keep
    // those and stay out of the GRE table.
    router.set(section, 1, {kind(17), mode(5)});
    router.set(section, 5, {kind(17), mode(5)});
    talk();
    EXPECT_EQ(idsIn(gre) + " " + idsIn(all), "2 12345");
}

TEST_F(Families, ReadASlotOnlyInTheKindsThatHaveIt) {
    const auto passed = [&](Predicate* predicate) {
        std::string ids;
        for (unsigned id = 1; id <= 5; ++id)
            if (predicate->test(all.findObject(id))) ids += std::to_string(id);
        return ids;
    };
    const auto isFar = [] { return pslot("Remote", createStringPredicate("far")); };
    router.set(section, 2, {remote("far")});
    talk();
    EXPECT_EQ(passed(isFar()), "2");
    // An object without the slot fails the inner test, so the outer negation lets it pass. With
    // the negation inside pslot(), on the next line, such objects still fail.
    EXPECT_EQ(passed(createNotPredicate(isFar())), "1345");
    EXPECT_EQ(passed(pslot("Remote", createNotPredicate(createStringPredicate("near")))), "2");
    // A name that no kind has is an error, unlike one that the object at hand lacks.
    EXPECT_REFUSED(passed(pslot("Remoat", createStringPredicate(""))), "SlotRef Remoat: slot not found");

    // The slot may be given by name or by reference. Where an object lacks it, the arrow goes too:
    // "gre1->far", but plain "ether1".
    const std::pair<ConcatPart, const char*> parts[] = {{"Remote", "ether1"}, {gre.slot("Remote"), "ether1"}};
    for (const auto& [part, expected] : parts) {
        Slot& joined = concat("Name", part, "->");
        EXPECT_EQ(joined.toString(all.findObject(2)), "gre1->far");
        EXPECT_EQ(joined.toString(all.findObject(1)), expected);
    }
}

// The filter lies with the map of all kinds, since the router applies it too.
TEST_F(Families, FilterByAFieldThatOneKindHas) {
    CMap& routed = serve(cmap("Routed").inherit(interfaces, 70) |
                         with({snetwork("Network").id(8_be32, 9_be32) | fieldFilter}));
    const unsigned id = router.insert(
        section, {name("r"), kind(70), sample::Address{8}("10.0.0.0"), sample::Address{9}("255.0.0.0")});
    auto* rows = static_cast<IRowSource*>(openTable(routed)->getMap()->cast(IRowSource::castId));
    const Reference<IFilterPredicate> inside =
        columnOf(routed, "Network").filter->createPredicate(IFilter::In, "10.0.0.0/8");
    rows->setFilters({inside});
    talk();
    // Record 1 has no network fields at all, so the filter also meets an object of another kind.
    for (const unsigned changed : {1u, id}) router.set(section, changed, {name("changed")});
    talk();
    EXPECT_EQ(rows->find(id)->toString(), "changed");
}

TEST_F(Families, OfferTheKindsThatCanBeAddedHere) {
    // Interface and Ethernet refuse additions, and Rare is ruled out by its board, which leaves
    // the tunnels.
    EXPECT_EQ(kindsOf(all), "Tunnel>Tunnel GRE>GRE ");
    // A type without kinds of its own offers itself, with no name to choose by.
    EXPECT_EQ(kindsOf(gre), ">GRE ");
    EXPECT_EQ(kindsOf(ethernet), "");
    EXPECT_TRUE(openTable(all)->getMap()->canAdd());
    EXPECT_FALSE(openTable(ethernet)->getMap()->canAdd());
    EXPECT_FALSE(rare.isTable() || rare.open(false));
}

TEST_F(Families, SendTheKindOfANewObjectAndOfACopy) {
    openNewForm(gre);
    enter("Name", "gre2");
    press("OK");
    // The user typed a name and nothing else; both numbers come from the type, one for each level
    // of the family.
    EXPECT_TRUE(
        asked(CMD_ADDOBJ).back().includes(sample::Fields{name("gre2"), kind(17), mode(5), remote("")}));

    openForm(all, 2);
    press("Copy");
    enter("Remote", "far");
    press("OK");
    // The copy takes its kind and mode along, while the edited Remote replaces the old one.
    EXPECT_TRUE(asked(CMD_ADDOBJ).back().includes(sample::Fields{kind(17), mode(5), remote("far")}));
    EXPECT_EQ(idsIn(gre), "267");
}

using Maps = GenTest;

TEST_F(Maps, PermitWhatTheyDeclare) {
    auto permits = [&](CMap& type) {
        IObjectMap* live = serve(type.path(200, 1)).getMap();
        const std::string all = std::string(live->canAdd() ? "add " : "") + (type.canClone() ? "copy " : "") +
                                (type.canRemove() && live->canRemove() ? "remove " : "") +
                                (live->canMove() ? "move " : "") + (live->isMarked() ? "marked" : "");
        // The next call serves another type on the same path, so this map is closed first.
        live->close();
        return all;
    };
    EXPECT_EQ(permits(cmap()), "add copy remove ");
    EXPECT_EQ(permits(cmap() | noCopy | ordered), "add remove move ");
    // Without noAdd the map could be copied and removed from as well; removable gives back removal
    // alone, as the next line shows. In the last case readOnly stops moving even though the map is
    // ordered.
    EXPECT_EQ(permits(cmap() | noAdd | ordered | noMove), "");
    EXPECT_EQ(permits(cmap() | noAdd | removable), "remove ");
    EXPECT_EQ(permits(cmap() | readOnly | ordered | removable), "remove marked");
}

TEST_F(Maps, FetchAsTheyDeclare) {
    constexpr unsigned list = 1024;
    router.add({.path = path, .name = "route", .listCommand = list}, {{name("a")}});
    CMap& routes = serve(cmap("Routes").path(200, 1) | listCommand(list) | refreshFlags(0x20000) |
                         refetchEach | listLimit(10, "too many") | openArgument(0x40) |
                         with({sstring("Name").id(1_string)}) | named("Route", "Name"));
    talk();
    EXPECT_TRUE(asked(CMD_SUBSCRIBE).empty()) << "nobody has asked for it";
    openForm(routes, 1);
    ASSERT_EQ(asked(list).size(), 1u);
    EXPECT_EQ(asked(list)[0].getU32(STD_DETAILS), 0x20000u);
    EXPECT_EQ(asked(list)[0].getU32(STD_LIMIT), 10u);
    ASSERT_EQ(asked(CMD_GETOBJ).size(), 1u);
    // Tested as a bit, since the same field may carry others.
    EXPECT_TRUE(asked(CMD_GETOBJ)[0].getU32(STD_DETAILS) & 0x40);
    enter("Name", "b");
    press("OK");
    // The object was read once when the form opened and is read again after the edit is stored.
    EXPECT_EQ(asked(CMD_GETOBJ).size(), 2u);

    // The counts that asked() gives go with this member: further down GETALL is back at 1 after
    // its calls for this path.
    path = {200, 2};
    router.add({.path = path, .name = "interface"});
    CMap& polled = serve(cmap().path(200, 2) | autoStart | refresh(1000) | refreshFlags(0x100));
    talk();
    wait(3000);
    EXPECT_EQ(asked(CMD_GETALL).size(), 1u)
        << "it is fetched at the start, and polled only while it is shown";
    // Once the map is in use, a second of waiting brings one more request, which carries the
    // declared flag.
    fetch(polled);
    const unsigned before = asked(CMD_GETALL).size();
    wait(1000);
    EXPECT_EQ(asked(CMD_GETALL).size(), before + 1);
    EXPECT_TRUE(asked(CMD_GETALL).back().getU32(STD_DETAILS) & 0x100);

    path = {200, 3};
    router.add({.path = path, .name = "script"}, {sample::id(4)});
    CMap& onlyPolled = serve(cmap().path(200, 3) | autoStart | refresh(1000));
    talk();
    wait(3000);
    EXPECT_EQ(asked(CMD_GETALL).size(), 1u);
    // The object is there although nothing has shown this map, so the fetch at the start is
    // enough.
    EXPECT_TRUE(onlyPolled.findObject(4));
}

using Trees = shapetest::ShapeTest;

TEST_F(Trees, PutEachRowUnderItsParent) {
    // Field 2 holds the parent here. Row 1 names 3, while the other two fall back to noID and
    // stand at the top, so 1 comes after 3.
    router.add({.path = path, .name = "queue"}, {{name("a"), kind(3)}, {name("b")}, {name("c")}});
    openTable(
        serve(cmap("Queues").path(200, 1) | treeOn("Parent") |
              with({sstring("Name").id(1_string) | width(80), snumber("Parent").id(2_u32) | def(noID)})));
    EXPECT_EQ(rows(), "2 3 1");
}

} // namespace
