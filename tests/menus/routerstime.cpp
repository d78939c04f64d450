// Rates, ages and countdowns follow the router's time, however late its words come.
#include "api/routing/looper.h"
#include "base/client.h"
#include "platform/loop.h"
#include "tests/menus/menutest.h"
#include "tests/menus/seeds/farlink.h"

namespace {

using namespace sample;

// Puts a slow link between client and router. Tests change its delays while running, so each can
// first open its window without any.
class RoutersTime : public MenuTest {
protected:
    void SetUp() override {
        MenuTest::SetUp();
        if (IsSkipped()) return;
        getLooper()->setProxy(link);
    }
    void answerLate(const std::vector<unsigned>& delays) { // in turn
        // The counter lives inside the function and goes round: with {0, 900, 100} the fourth
        // answer is prompt again. The delays are copied, since the function outlives the call.
        link->onArriving = [=, next = 0u](unsigned, const nv::message&) mutable {
            return FarLink::Fate{.answerIsLate = delays[next++ % delays.size()]};
        };
    }

    const Reference<FarLink> link = new FarLink(router);
};

TEST_F(RoutersTime, MakesASteadyRateOfASteadyCounter) {
    router.objects.find({20, 9}, false)->update = [](unsigned, nv::message& queue, unsigned) {
        // 1000 bytes for each millisecond are 1000000 a second, or 8.0 Mbps.
        BigNumber{200}.set(queue, 1000 * sleeplessMilliseconds());
    };
    open("Queues");
    openRow("office");
    turnTo("Traffic");
    answerLate({0, 900, 100});
    Texts shown;
    const auto look = [&] {
        for (int i = 0; i < 100; ++i) {
            link->pass(100);
            const Text rate = split(textOf("Rate"))[0];
            // Notes a rate only when it differs from the last, so one wavering value would
            // lengthen the list.
            if (shown.empty() || shown.back() != rate) shown.push_back(rate);
        }
    };
    look();
    testdesk::sleep(3600 * 1000);
    look();
    EXPECT_EQ(join(shown), "0 bps, 8.0 Mbps");
}

TEST_F(RoutersTime, GoesOnWhileReportsStallAndTheMachineSleeps) {
    logIn();
    answerLate({7000});
    link->pass(60000);
    EXPECT_NEAR(getUptime(), router.getUptime(), 1);
    testdesk::sleep(3600 * 1000);
    EXPECT_NEAR(getUptime(), router.getUptime(), 1);
}

TEST_F(RoutersTime, IsNotSetBackByALateReport) {
    open("System", "Resources");
    link->pass(10000);
    answerLate({7000});
    link->pass(1500);
    // The window is gone before the answer, seven seconds late, can arrive. It then comes during
    // the next 20 seconds, carrying an old uptime.
    close();
    link->pass(20000);
    EXPECT_NEAR(getUptime(), router.getUptime(), 1);
}

TEST_F(RoutersTime, LetsNoCountdownGoOnBeyondItsEnd) {
    // The field holds the uptime at which the entry ends, not the time left. After nine seconds
    // the difference would be -4, which must show as zero.
    serveList({20, 32}, {{id(1), Number{23}(router.getUptime() + 5)}});
    open("IP", "Firewall");
    turnTo("Connections");
    EXPECT_EQ(cell(0, "Timeout"), "00:00:05");
    wait(9000);
    EXPECT_EQ(cell(0, "Timeout"), "00:00:00");
}

} // namespace
