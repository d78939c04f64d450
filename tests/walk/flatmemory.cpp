#include <algorithm>

#include "tests/heap.h"
#include "tests/menus/menutest.h"

// The client runs for weeks. Its handles and timers lie on the heap, and so do the router's subscriptions.

namespace {

class FlatMemory : public MenuTest {
protected:
    // Queues take and give back their memory in blocks, so the least of some rounds counts.
    void expectFlat(const std::function<void()>& round) {
        const auto leastOfSomeRounds = [&] {
            std::size_t least = SIZE_MAX;
            for (int i = 0; i < 3; ++i) {
                round();
                router.asked = {};
                least = std::min(least, bytesOnHeap());
            }
            return least;
        };
        leastOfSomeRounds(); // loads the pictures and letters that stay
        const std::size_t before = leastOfSomeRounds();
        EXPECT_LE(leastOfSomeRounds(), before);
    }
};

TEST_F(FlatMemory, ClosedWindowsLeaveNothingBehind) {
    expectFlat([this] {
        open("Interfaces");
        openRow("ether1");
        turnTo("Traffic");
        open("Tools", "Torch");
        press("Start");
        wait(1000);
        EXPECT_EQ(windows(), "Torch (Running), Interface <ether1>, Interface List");
        closeAll();
    });
}

// Without a graph, which grows until it holds five minutes.
TEST_F(FlatMemory, LiveWindowsDoNotGrow) {
    open("Interfaces");
    open("System", "Resources");
    open("Tools", "Torch");
    press("Start");
    expectFlat([this] { wait(2000); });
}

} // namespace
