// The tools that are made of forms and tables.
#include "tests/menus/tools/tooltest.h"
#include "wtk/graph/graph.h"

namespace {

using namespace sample;

using ToolMenus = ToolTest;

// "Send Email" is pressed in two places: first in the Email window, where it opens the form, then
// in the form, where it sends. The pairs of presses below follow from that.
TEST_F(ToolMenus, AMailThatWasRefusedIsStillThereButForItsPassword) {
    constexpr unsigned send = 123;
    constexpr sample::Text password{9};
    router.add({.path = {40}, .kind = Section::item, .commands = {send}}, {{}});
    open("Tools", "Email");
    press("Send Email");
    enter("Address", "192.0.2.25");
    enter("Password", "sesame");
    enter("Subject", "Backup");
    router.refuseNext(send, ERROR_FAILED);
    press("Send Email");
    // The refused request did carry the password, so the empty field further down comes from the
    // form having dropped it, not from its never having been typed.
    EXPECT_EQ(password.of(lastAsked({40}, send)), "sesame");
    answer("OK");

    press("Send Email");
    EXPECT_EQ(textOf("Subject"), "Backup");
    EXPECT_EQ(textOf("Password"), "");
    press("Send Email");
    EXPECT_EQ(password.of(lastAsked({40}, send)), "");
}

TEST_F(ToolMenus, MailLeavesOutWhatIsNotSet) {
    constexpr unsigned send = 123;
    constexpr sample::Text user{8}, password{9};
    constexpr Number port{7};
    // Tells a field that is missing from one that is sent empty: "-" is missing, "<>" is empty.
    // Port 25, user office and no password would read "25 <office> -".
    const auto sent = [=, this](unsigned command) {
        const nv::message request = lastAsked({40}, command);
        return Text(request.hasU32(7) ? std::to_string(port.of(request)) + " " : "- ") +
               (request.hasField(nv::stringType | 8) ? "<" + Text(user.of(request).c_str()) + "> " : "- ") +
               (request.hasField(nv::stringType | 9) ? "<" + Text(password.of(request).c_str()) + ">" : "-");
    };
    router.add({.path = {40}, .kind = Section::item, .commands = {send}}, {{}});
    open("Tools", "Email");
    enter("From", "router");
    press("Apply");
    // Only From was changed and the other three were never set, so the request doesn't mention
    // them.
    EXPECT_EQ(sent(CMD_SET), "- - -");
    enter("Port", "25");
    enter("User", "office");
    enter("Password", "sesame");
    press("Apply");
    EXPECT_EQ(sent(CMD_SET), "25 <office> <sesame>");
    for (const char* field : {"Port", "User", "Password"}) unset(field);
    press("Apply");
    // Fields that the router already holds must be cleared outright: the port goes out as 0 and
    // both texts as empty ones.
    EXPECT_EQ(sent(CMD_SET), "0 <> <>") << "or the router would keep them";
    enter("From", "gateway");
    press("Apply");
    // The clearing is sent once. With the next change the three are missing again, since the
    // router no longer holds anything for them.
    EXPECT_EQ(sent(CMD_SET), "- - -");

    press("Send Email");
    enter("Address", "192.0.2.25");
    press("Send Email");
    EXPECT_EQ(sent(send), "- - -");
    press("Send Email");
    enter("User", "office");
    press("Send Email");
    // Each field is judged by itself: a user without a password sends the user and leaves the
    // password out.
    EXPECT_EQ(sent(send), "- <office> -");
}

TEST_F(ToolMenus, TheSniffersFiltersAreListsOfNegatableValues) {
    const Path path{45, 1};
    constexpr NestedList ports{205};
    constexpr Flag negated{1};
    constexpr Number port{2};
    router.add({.path = path, .kind = Section::item}, {ports({{port(22)}})});
    open("Tools", "Packet Sniffer");
    turnTo("Filter");
    // The last argument is the position in the list. Position 0 holds the 22 that the router began
    // with, so this adds a second value, and the negation below applies to that one alone.
    enter("Port", "http", 1);
    negate("Port", 1);
    press("OK");
    const vector<Fields> saved = ports.of(stored(path));
    ASSERT_EQ(saved.size(), 2u);
    EXPECT_TRUE(port.of(saved[0]) == 22 && !negated.of(saved[0]));
    // The name "http" is saved as the number 80.
    EXPECT_TRUE(port.of(saved[1]) == 80 && negated.of(saved[1]));
}

TEST_F(ToolMenus, APacketIsFetchedWholeForItsWindow) {
    const Path path{45, 1};
    constexpr Address src{13}, dst{14};
    constexpr Number srcPort{20}, dstPort{21}, details{0xfe000c};
    // The same path is added twice, once for the sniffer's own settings and once for the table of
    // its packets.
    router.add({.path = path, .kind = Section::item}, {{}});
    router.add({.path = path, .access = Section::readOnly},
               {{src("192.0.2.20"), srcPort(1024), dst("192.0.2.1"), dstPort(53)}, {}});
    open("Tools", "Packet Sniffer");
    press("Packets");
    // The second packet has no fields, so its cell is empty, and the text ends with the separator.
    EXPECT_EQ(column("Src. Address"), "192.0.2.20:1024, ");
    openRow(0);
    EXPECT_EQ(title(), "Sniffer Packet <192.0.2.20:1024->192.0.2.1:53>");
    // The window doesn't make do with the row from the table: it asks for the object again, with a
    // 4 in the details field.
    EXPECT_EQ(details.of(lastAsked(path, CMD_GETOBJ)), 4u);
}

TEST_F(ToolMenus, AResourceShowsOneGraphOnEachPage) {
    // The numbers are read in pairs, as 300 with 10 and 600 with 20. The closing 900 has no
    // partner, and the graph must cope with that.
    const Fields day = Numbers{91}({300, 10, 600, 20, 900}); // the last sample is cut
    router.add({.path = {25, 6}, .access = Section::readOnly}, {{id(1), day}, {id(3), day}, {id(9)}});
    open("Tools", "Graphing");
    turnTo("Resource Graphs");
    EXPECT_EQ(columns(), "Type");
    // The types come from the ids 1, 3 and 9. The row with id 9 has no samples and is of no known
    // type, so its page opens without a graph.
    for (const auto& [type, graphs] : {std::pair{"CPU", 1u}, {"HDD", 1u}, {"unknown", 0u}}) {
        openRow(type);
        EXPECT_EQ(shownBelow<IGraph>(front()).size(), graphs) << type;
        close();
    }
}

TEST_F(ToolMenus, OnlyItsButtonLeadsToTheGeneratorsStatistics) {
    constexpr Number sequence{101}, stream{107};
    router.add({.path = {119, 4}, .access = Section::readOnly},
               {{sequence(7), stream(0)}, {sequence(noID), stream(noID)}});
    EXPECT_EQ(launcher("Tools").find("Stats"), Text::npos);
    open("Tools", "Traffic Generator");
    press("Stats");
    turnTo("Streams");
    EXPECT_EQ(column("Seq"), "7, TOT");
    openRow(0);
    EXPECT_EQ(title(), "Traffic Generator Stream Stats <7:0>");
}

TEST_F(ToolMenus, ATemplateTakesAByteOnlyForSpecificData) {
    router.add({.path = {119, 6}, .name = "template"});
    open("Tools", "Traffic Generator");
    press("Raw Packet Templates");
    add();
    // The field stays locked until "specific byte" is chosen, so the order of the next two steps
    // matters.
    EXPECT_FALSE(isEditable("Data Byte"));
    choose("Data", "specific byte");
    enter("Data Byte", "a5");
    press("OK");
    // What is typed is read as hexadecimal: "a5" is saved as 0xA5, which is 165.
    EXPECT_EQ(lastAsked({119, 6}, CMD_ADDOBJ).getU32(5), 0xA5u);
}

} // namespace
