// Queues and tools against the demo router as it comes, as a new user would try them.
#include "demo/data/office.h"

#include "tests/menus/menutest.h"

namespace {

using OfficeTools = MenuTest;

// Seven replies of 10, 11, 12, 13, 14, 10 and 11 ms add up to 81, and 81 / 7 is cut to 11. One
// lost of eight is 12.5 %, cut to 12.
TEST_F(OfficeTools, PingLosesOneNowAndThenAndSumsUp) {
    open("Tools", "Ping");
    enter("Ping To", "2001:db8::1");
    enter("Packet Count", "8");
    press("Start");
    wait(10000);
    // The title has lost its "(Running)" because the ping ends by itself after the eighth packet.
    EXPECT_EQ(title(), "Ping");
    EXPECT_EQ(cell(0, "Host"), "2001:db8::1");
    EXPECT_EQ(column("Time"), "10ms, 11ms, 12ms, 13ms, 14ms, 10ms, 11ms, timeout");
    EXPECT_EQ(status(), "8 items|7 of 8 received|12% packet loss|Min: 10 ms|Avg: 11 ms|Max: 14 ms");

    enter("Ping To", "02:00:00:00:10:14");
    press("Start");
    // A new start clears the old rows, so row 0 already belongs to the new target.
    EXPECT_EQ(cell(0, "Host"), "02:00:00:00:10:14");
}

TEST_F(OfficeTools, TracerouteEndsAtItsTarget) {
    open("Tools", "Traceroute");
    enter("Traceroute To", "198.51.100.80");
    press("Start");
    // The hops come in one after another, so right after the start the list can't be complete.
    // Rows count from 0, which makes row 3 the fourth and last hop.
    EXPECT_LT(rowCount(), 4);
    wait(5000);
    EXPECT_EQ(title(), "Traceroute");
    EXPECT_EQ(cell(3, "Host"), "198.51.100.80");
    EXPECT_EQ(status(), "4 items|Hops: 4");
}

TEST_F(OfficeTools, TorchOfAnInterfaceTellsApartWhatIsCollected) {
    open("Interfaces");
    chooseFromRowMenu("ether1", "Torch");
    EXPECT_EQ(rowCount(), 6);
    const Text totals = status();
    wait(2000);
    EXPECT_NE(status(), totals);

    // Opening a row takes its address into the filter, and Start collects anew with it: of the six
    // flows, the two from this host remain.
    openRow("192.0.2.20", "Src.");
    press("Start");
    EXPECT_EQ(column("Dst."), "198.51.100.80:443 (https), 198.51.100.80:80 (http)");
    enter("Port", "80");
    press("Start");
    // The port may match on either side. Here it is the destination's, as the source port of the
    // flow that is left is 50418.
    EXPECT_EQ(column("Src."), "192.0.2.20:50418");

    choose("Interface", "ether3"); // it has no cable
    press("Start");
    EXPECT_EQ(status(), "0 items|Total Tx: 0 bps|Total Rx: 0 bps|Total Tx Packet: 0|Total Rx Packet: 0");
}

TEST_F(OfficeTools, TheBandwidthTestFollowsDirectionAndSpeed) {
    open("Tools", "Bandwidth Test");
    enter("Test To", "198.51.100.30");
    choose("Direction", "send");
    enter("Local Tx Speed", "5M");
    press("Start");
    wait(3000);
    EXPECT_EQ(status(), "running...");
    // The speed is limited to a steady 5M, so the current figure and both averages agree. With the
    // direction "send", nothing is received.
    for (const char* figure : {"Tx/Rx Current", "Tx/Rx 10s Average", "Tx/Rx Total Average"})
        EXPECT_EQ(textOf(figure), "5.0 Mbps/0 bps") << figure;
}

TEST_F(OfficeTools, TheSnifferCapturesFromStartToStop) {
    open("Tools", "Packet Sniffer");
    press("Packets");
    // Some packets are there before the first start, so the count after the capture includes more
    // than one reason to be above zero; the range below is what tells.
    EXPECT_EQ(rowCount(), 8);
    raise("Packet Sniffer Settings");
    press("Start");
    press("Start"); // begins anew, and no faster
    wait(4200);
    press("Stop");
    raise("Packet Sniffer Packets");
    const int captured = rowCount();
    // The range is wide because the timing of a run varies. Its upper end would catch two captures
    // going on at once after the double start.
    EXPECT_TRUE(captured >= 16 && captured <= 28) << captured;
    wait(2000);
    // After Stop the count must stand still, however long one waits.
    EXPECT_EQ(rowCount(), captured);
}

TEST_F(OfficeTools, TheGeneratorsStatisticsGrowWhileItRuns) {
    open("Tools", "Traffic Generator");
    press("Start");
    press("Stats");
    turnTo("Streams");
    // The total is kept as text and compared only for being different, since the test doesn't
    // depend on how fast it grows.
    const Text sent = cell("TOT", "Tx Packet");
    wait(3000);
    EXPECT_GE(rowCount(), 4);
    EXPECT_NE(cell("TOT", "Tx Packet"), sent);
}

TEST_F(OfficeTools, AQueueCountsUntilItIsResetAndOthersGoOn) {
    // Reads the counter from the router's own object, so the checks don't depend on how the window
    // rounds or refreshes.
    const auto packets = [&](unsigned queue) { return stored({20, 9}, queue).getU32(201); };
    open("Queues");
    wait(4500);
    EXPECT_NE(cell("guests", "Tx"), "0 bps");
    const unsigned ofGuests = packets(sample::guestsQueue), ofOffice = packets(sample::officeQueue);
    select("guests");
    press("Reset Counters");
    // The queue goes on counting after the reset, so the test asks for less than a tenth of the
    // old value and not for zero. The other queue must not have lost anything.
    EXPECT_LT(packets(sample::guestsQueue), ofGuests / 10);
    EXPECT_GE(packets(sample::officeQueue), ofOffice);
}

TEST_F(OfficeTools, ANewQueueTypeCanBeGivenToAnInterface) {
    open("Queues");
    turnTo("Queue Types");
    add();
    enter("Type Name", "mine");
    press("OK");
    turnTo("Interface Queues");
    openRow("ether2");
    // The type was added on another tab a moment ago and must be on offer here without the window
    // being opened again.
    choose("Queue Type", "mine");
    press("OK");
    EXPECT_EQ(cell("ether2", "Queue Type"), "mine");
    EXPECT_LT(stored({20, 11}, sample::ether2).getU32(0x1000c), 100u);
}

TEST_F(OfficeTools, AMailIsOnlyLoggedAndWithoutItsPassword) {
    open("Tools", "Email");
    // This press opens the form; the one after the fields are filled in sends the mail.
    press("Send Email");
    enter("Address", "192.0.2.25");
    enter("Password", "sesame");
    enter("To", "admin@office.example");
    enter("Subject", "Hello");
    press("Send Email");
    const auto log = sample::objectsIn(*router.objects.find({3, 4}, false));
    // The log's last line is compared as a whole, so a password anywhere in it would fail the
    // test.
    EXPECT_EQ(log.back().getString(3), "mail \"Hello\" sent to admin@office.example");
}

} // namespace
