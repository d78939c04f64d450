// One command on many rows, which the router refuses for each.
#include "api/routing/showerror.h"
#include "tests/menus/menutest.h"

namespace {

class ManyRows : public MenuTest {
protected:
    static constexpr int rows = 8;

    // The tests read the boxes from a list.
    void openRules() {
        open("IP", "Firewall");
        // selectRows takes rows 1 to 8 and leaves row 0 for another command, so there must be at
        // least nine.
        ASSERT_GT(rowCount(), rows);
        // The function captures nothing, so it can write only to something static; that is why
        // boxes belongs to the class and refuse() empties it before each round.
        setErrorBox([](const string&, const string& text) { boxes.push_back(text.c_str()); });
    }
    void refuse(unsigned command, int times) {
        boxes.clear();
        while (times--) router.refuseNext(command, ERROR_BUSY);
    }
    // A click on row 1 and a shift click on the last select the rows between, so count is both the
    // last row and the number of rows.
    void selectRows(int count) {
        select(1);
        select(count, VK_SHIFT);
    }

    static inline Texts boxes;
};

TEST_F(ManyRows, ThreeRefusalsGetABoxAndOneMoreGivesTheCount) {
    const struct {
        unsigned command;
        std::function<void()> give;
        Text failure;
    } cases[] = {{CMD_REMOVEOBJ, [&] { press("Remove"); }, "Couldn't remove"},
                 {CMD_SETOBJ, [&] { press("Disable"); }, "Couldn't change"},
                 {CMD_SETOBJ, [&] { press("Enable"); }, "Couldn't change"},
                 {CMD_MOVEOBJ, [&] { dragRow(2, 0); }, "Couldn't move"}};
    openRules();
    for (const auto& [command, give, failure] : cases) {
        selectRows(rows);
        refuse(command, rows);
        give();
        // Eight refusals make three boxes with the error and a fourth with the total; the other
        // five get none of their own.
        ASSERT_EQ(boxes.size(), 4u) << join(boxes);
        EXPECT_TRUE(boxes[2].starts_with(failure) && boxes[2].ends_with("busy (12)")) << boxes[2];
        EXPECT_EQ(boxes[3], failure + " - 8 items have failed");
    }
}

TEST_F(ManyRows, EachCommandCountsForItselfUntilItsLastAnswer) {
    openRules();
    selectRows(rows);
    // Here five of the eight rows succeed, and the three failures have all been shown, so a total
    // would add nothing.
    refuse(CMD_SETOBJ, 3);
    press("Disable");
    EXPECT_EQ(boxes.size(), 3u) << "no count where each has had its box";

    // Seven are refused and one answer is held back, so the command isn't over: its first three
    // failures have their boxes, and the total has to wait.
    refuse(CMD_SETOBJ, rows - 1);
    router.delayNext(CMD_SETOBJ, 2000);
    press("Enable");
    EXPECT_EQ(boxes.size(), 3u);
    // Another command fails in the meantime. It must get its own box at once, though the change
    // has already used up its three.
    router.refuseNext(CMD_REMOVEOBJ, ERROR_BUSY);
    select(0);
    press("Remove");
    ASSERT_EQ(boxes.size(), 4u);
    EXPECT_TRUE(boxes[3].starts_with("Couldn't remove ")) << boxes[3];
    wait(2000);
    // The late answer ends the command. The total is 7, with neither the eighth row nor the failed
    // removal in it.
    EXPECT_EQ(boxes.back(), "Couldn't change - 7 items have failed");
}

} // namespace
