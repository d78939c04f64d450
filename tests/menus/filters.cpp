// The filter bar above a table, with what the menus' columns hold.
#include "demo/data/office.h"
#include "tests/menus/menutest.h"
#include "ui/table/filterrow.h"
#include "ui/table/tableview.h"
#include "wtk/edit/icombobox.h"

namespace {

using namespace sample;

// Works the filter row as a user would: column and operator are picked in their combo boxes, then
// the value is typed and ended with Return.
class TableFilters : public MenuTest {
protected:
    struct Case {
        const char *op, *value, *found;
    };
    // `found` is what the rows show in the column `shown`.
    void expectFound(const Text& column, const Text& shown, std::initializer_list<Case> cases) {
        // The filter isn't taken off between cases; a case overwrites the column, operator and
        // value of the one before.
        for (const auto& [op, value, found] : cases) {
            filterBy(column, op, value);
            EXPECT_EQ(this->column(shown), found) << op << " " << value;
        }
    }
    void filterBy(const Text& column, const Text& op, const Text& value) {
        if (!table()->isFilterBarVisible()) press("Filter");
        FilterRow* const row = shownBelow<FilterRow>(table())[0];
        set(shownBelow<IComboBox>(row)[0], column);
        set(shownBelow<IComboBox>(row)[1], op);
        row->focusValue();
        typeOver(value);
        testdesk::stroke(VK_RETURN);
        talk();
    }

private:
    // Steps through the entries by index until the box shows the name; if it does already, nothing
    // is set. The bound of 200 ends the search for a name that isn't there, and the expectation
    // then reports it.
    static void set(IComboBox* combo, const Text& name) {
        for (unsigned value = 0; value < 200 && !(combo->getText() == name.c_str()); ++value)
            combo->setValue(value);
        EXPECT_EQ(combo->getText(), name.c_str());
    }
};

// One column shows an IPv4 address from field 5, an IPv6 address from 19 or a name from 6. The
// value is compared with the form a row has: "80" is in both addresses, and "not in" a network
// also passes the name.
TEST_F(TableFilters, AUnionIsFilteredByTheFormThatARowHas) {
    constexpr sample::Text host{1}, alias{6};
    serveList({14, 1}, {{host("a"), Number{2}(1), Address{5}("198.51.100.80")},
                        {host("b"), Number{2}(28), Address6{19}("2001:db8::80")},
                        {host("c"), Number{2}(5), alias("www.example.com")}});
    open("IP", "DNS");
    press("Cache");
    expectFound("Data", "Name",
                {{"is", "198.51.100.80", "a"},
                 {"is not", "198.51.100.80", "b, c"},
                 {"is", "2001:db8::80", "b"},
                 {"contains", "80", "a, b"},
                 {"contains", "www", "c"},
                 {"in", "198.51.100.0/24", "a"},
                 {"not in", "198.51.100.0/24", "b, c"}});
}

// The disk row stores port 514 too, but with kind 1 its cell counts as empty: "is", "<" and ">"
// pass it over, and "is not" finds it.
TEST_F(TableFilters, AnEmptyCellPassesOnlyIsNot) {
    constexpr Number kind{2}, port{8};
    serveList({3, 1}, {{sample::Text{1}("disk"), kind(1), port(514)},
                       {sample::Text{1}("near"), kind(3), port(514)},
                       {sample::Text{1}("far"), kind(3), port(9514)}});
    open("System", "Logging");
    turnTo("Actions");
    expectFound("Remote Port", "Name",
                {{"is", "514", "near"},
                 {"<", "600", "near"},
                 {">", "1", "far, near"},
                 {"is not", "514", "disk, far"}});
}

// Both rules store the threshold 21, yet for udp it doesn't apply, so "<=" finds tcp alone and "is
// not" finds udp.
TEST_F(TableFilters, WhatDoesntApplyToARowIsAbsent) {
    constexpr sample::Text chain{39};
    constexpr Flag hasProtocol{404}, findsScans{423};
    constexpr Number protocol{11}, threshold{65};
    serveList({20, 3}, {{chain("tcp"), hasProtocol, protocol(6), findsScans, threshold(21)},
                        {chain("udp"), hasProtocol, protocol(17), findsScans, threshold(21)}});
    open("IP", "Firewall");
    expectFound("PSD/Weight Threshold", "Chain",
                {{"is", "21", "tcp"}, {"<=", "21", "tcp"}, {"is not", "21", "udp"}});
}

TEST_F(TableFilters, ANewNameOfAnotherObjectCountsAtOnce) {
    constexpr sample::Text interfaceName{0x10006};
    Section& interfaces = *router.objects.find({20, 0}, false);
    open("IP", "ARP");
    // The unfiltered count is the upper limit later: with the name matched, some rows but fewer
    // than these must show, which proves that the filter is still on.
    const int before = rowCount();
    filterBy("Interface", "is", "office");
    EXPECT_EQ(rowCount(), 0);
    router.set(interfaces, bridge1, {interfaceName("office")});
    wait(100);
    EXPECT_GT(rowCount(), 0);
    EXPECT_LT(rowCount(), before);
    router.set(interfaces, bridge1, {interfaceName("bridge1")});
    wait(100);
    EXPECT_EQ(rowCount(), 0);
}

TEST_F(TableFilters, AFormIsCalledAsTheObjectThatNamesIt) {
    open("Bridge");
    turnTo("Ports");
    openRow("ether2");
    EXPECT_EQ(title(), "Bridge Port <ether2>");
    // The port itself isn't touched; only the interface it refers to gets a new name, and the
    // title of the open form must follow.
    router.set(*router.objects.find({20, 0}, false), ether2, {sample::Text{0x10006}("lan")});
    talk();
    EXPECT_EQ(title(), "Bridge Port <lan>");
}

} // namespace
