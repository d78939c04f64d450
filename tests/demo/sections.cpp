// What a section's plan makes the router do.
#include "tests/demo/client.h"

namespace {

using namespace sample;

const Path path{200, 1};
constexpr Text name{1};
constexpr Number count{2};

// Tests add their sections to the router after the login, all at the same path, and then judge
// them by the replies.
class SectionTest : public DemoTest {
protected:
    SectionTest() {
        connect();
        logIn();
    }
    unsigned errorOf(unsigned command, const Fields& fields = {}) {
        return ask(command, path, fields).getU32(SYS_ERRNO);
    }
};

TEST_F(SectionTest, TheCommandChoosesAmongTheSectionsOfAPath) {
    // Adds 1 to the stored count through router.set, as a section's own handler for a command.
    const auto countUp = [](DemoRouter& router, Section& section, const Request&) {
        router.set(section, itemID, count(count.of(section.get(itemID).fields) + 1));
        return Answer{};
    };
    // Four sections share the path and differ in the commands they answer. The third has its own
    // numbers for reading and writing, and the fourth has no objects at all.
    router.add({.path = path, .name = "row", .commands = {7}}, {{name("first")}});
    router.add({.path = path, .name = "kind", .listCommand = 100}, {{name("a")}, {name("b")}});
    router.add({.path = path,
                .name = "setting",
                .kind = Section::item,
                .getCommand = 2,
                .setCommand = 1,
                .commands = {{3, countUp}}},
               {{count(5)}});
    router.add({.path = path, .name = "", .kind = Section::commandsOnly, .commands = {9}});

    EXPECT_EQ(ask(CMD_GETALL, path).messageArraySize(STD_OBJS), 1u);
    EXPECT_EQ(ask(100, path).messageArraySize(STD_OBJS), 2u);
    EXPECT_EQ(errorOf(1, count(10)), ERROR_OK);
    EXPECT_EQ(errorOf(3), ERROR_OK);
    // The count starts at 5, is set to 10 and is raised once by command 3.
    EXPECT_EQ(count.of(ask(2, path)), 11u);
    EXPECT_EQ(errorOf(7), ERROR_OK);
    EXPECT_EQ(errorOf(7, id(1)), ERROR_OK);
    // Section "kind" has a second object but "row" has not, so the ID is looked up in the section
    // that owns the command.
    EXPECT_EQ(errorOf(7, id(2)), ERROR_UNKNOWNID);
    EXPECT_EQ(errorOf(9), ERROR_OK);
    // No section here has command 8, so the ID does not matter.
    EXPECT_EQ(errorOf(8, id(1)), ERROR_NOTIMP);
}

TEST_F(SectionTest, AllowsWhatItsAccessSays) {
    const struct {
        unsigned access, add, set, remove, removeDynamic;
    } cases[] = {
        {Section::writable, ERROR_OK, ERROR_OK, ERROR_OK, ERROR_FAILED},
        {Section::editable, ERROR_NOTALLOWED, ERROR_OK, ERROR_NOTALLOWED, ERROR_FAILED},
        {Section::removable, ERROR_NOTALLOWED, ERROR_NOTALLOWED, ERROR_OK, ERROR_OK},
    };
    for (const auto& expected : cases) {
        // Each turn adds a new section with the same path and name. Its answers must come from the
        // new objects, as the turn before may have removed object 1.
        router.add({.path = path, .name = "row", .access = expected.access},
                   {{name("a")}, {name("b"), dynamic}});
        EXPECT_EQ(errorOf(CMD_ADDOBJ, name("c")), expected.add);
        EXPECT_EQ(errorOf(CMD_SETOBJ, {id(1), name("d")}), expected.set);
        EXPECT_EQ(errorOf(CMD_REMOVEOBJ, id(1)), expected.remove);
        // Where neither adding nor removing is allowed, a dynamic object still gives ERROR_FAILED
        // and not ERROR_NOTALLOWED, so being dynamic is checked first. With removable access it
        // can go.
        EXPECT_EQ(errorOf(CMD_REMOVEOBJ, id(2)), expected.removeDynamic);
    }
}

TEST_F(SectionTest, CompletesOrRefusesWhatIsStoredAndFollowsAnUndo) {
    unsigned size = 0;
    Section& rows = router.add({
        .path = path,
        .name = "row",
        .accept =
            [](DemoRouter&, Section&, unsigned, nv::message& fields) {
                // accept runs before anything is stored and may change the fields: "four" gets the
                // count 4. An error from it keeps the object out.
                count.set(fields, name.of(fields).size());
                return Answer{name.of(fields).empty() ? ERROR_FAILED : ERROR_OK};
            },
        .changed = [&](DemoRouter&, Section& section, unsigned,
                       const ObjectState&) { size = section.size(); },
    });
    EXPECT_EQ(errorOf(CMD_ADDOBJ), ERROR_FAILED);
    EXPECT_EQ(count.of(rows.get(id.of(ask(CMD_ADDOBJ, path, name("four")))).fields), 4u);
    EXPECT_EQ(size, 1u);
    ask(0x80001, {17});
    EXPECT_EQ(size, 0u);
}

// Needs no router: calling a field writes it, and of() reads it back from the message.
TEST(Sample, ListsOfObjectsComeBackAsTheyWereWritten) {
    constexpr NestedList gateways{3};
    constexpr Addresses through{4};
    const vector<Fields> read =
        gateways.of(gateways({{name("a"), through({"10.0.0.1", "10.0.0.2"})}, {name("b")}}));
    ASSERT_EQ(read.size(), 2u);
    EXPECT_TRUE(read[0].getU32Array(4) == (vector<unsigned>{0x0100000a, 0x0200000a}));
    EXPECT_TRUE(name.of(read[1]) == "b");
}

} // namespace
