/*
 * Searches a small sorted table for text and checks the row found, with no window involved. The
 * fixture puts the items in, sorts and loads the rows before a test calls find or findNext; after
 * a later change the rows have to settle before the next search.
 */
#include "ui/table/finder.h"

#include "tests/ui/table/partstest.h"

namespace tabletest {
namespace {

class FinderTest : public PartsTest {
protected:
    // Size equals key and sorts ascending, so the row is the key less one: bridge is row 0 and
    // wlan row 5.
    FinderTest() {
        unsigned key = 0;
        for (const char* name : {"bridge", "Ether1", "vlan", "eoip", "ether2", "wlan"})
            ++key, items->put(key, name, key);
        sortBy({{sizeIndex, true}});
        load();
    }

    Finder finder{sources, columns, rows};
};

TEST_F(FinderTest, GoesOnWithEachLetterAndBackWithoutIt) {
    int row = 2;
    for (auto [text, found] :
         {std::pair{"e", 3}, {"eT", 4}, {"eTher1", 1}, {"eTher1x", noRow}, {"eT", 4}, {"e", 3}}) {
        // A shorter text returns to its earlier match: "eT" gives 4 again, although a new search
        // from row 1 would stop at Ether1.
        EXPECT_EQ(finder.find(text, row, 0), found) << text;
        if (found != noRow) row = found;
    }
    EXPECT_EQ(finder.find("", row, 0), noRow);
    EXPECT_EQ(finder.find("E", noRow, 4), 4);
    EXPECT_EQ(finder.getText(), "e");
}

TEST_F(FinderTest, TheNextMatchWrapsAround) {
    EXPECT_EQ(finder.findNext(0, 0), noRow);
    EXPECT_EQ(finder.find("lan", 0, 0), 2);
    EXPECT_EQ(finder.findNext(0, 0), 5);
    EXPECT_EQ(finder.findNext(0, 0), 2);
}

TEST_F(FinderTest, FollowsItsMatchAndBeginsAtTheTopWhenThatHasGone) {
    EXPECT_EQ(finder.find("lan", 3, 0), 5);
    sortBy({{sizeIndex, false}});
    rows.settle();
    // Reversed, wlan is row 0 and vlan row 3. The search goes on from wlan, not from the row 5
    // passed in.
    EXPECT_EQ(finder.findNext(5, 0), 3);

    for (unsigned key : {3, 4, 5}) rows.remove(key);
    rows.settle();
    EXPECT_EQ(finder.find("lan", 2, 1), 0);
    rows.remove(6);
    rows.settle();
    EXPECT_EQ(finder.findNext(0, 0), noRow);
}

TEST_F(FinderTest, SearchesHiddenColumnsOnlyInDetailModeAndCommentsAlways) {
    (*items)[4].comment = "To the Branch";
    columns[nameIndex].visible = false;
    EXPECT_EQ(finder.find("branch", 0, 0), 3);
    EXPECT_EQ(finder.find("vlan", 0, 0), noRow);
    columns.setDetailMode(true);
    EXPECT_EQ(finder.find("vlan", 0, 0), 2);
}

} // namespace
} // namespace tabletest
