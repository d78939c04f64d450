/*
 * Drives the queues window against a simulated router and checks both sides of it: the text on
 * screen, and the messages or stored records that come of pressing OK, Apply or Start. The fixture
 * fills one section with three queues before a test body runs. A test may then alter the router,
 * opens the window, edits through labels and row names, and reads the outcome from the router.
 * Field constants serve both ways, writing a row when called and reading a message through of().
 */
#include "demo/data/office.h"
#include "tests/menus/tools/tooltest.h"

namespace {

using namespace sample;

const Path simplePath{20, 9}, treePath{20, 12}, typesPath{20, 10};
constexpr sample::Text name{2};
constexpr Number parent{1}, untargeted{13}, rxLimit{60}, txLimit{71}, rxBurst{65}, through{104};
constexpr NestedList targets{114};
constexpr Flag hasDestination{115};

class QueuesMenu : public ToolTest {
protected:
    QueuesMenu() {
        constexpr Address net{1}, mask{2}, dstNet{101}, dstMask{103};
        constexpr Address6 net6{3};
        constexpr Number prefix{4};
        const Fields destination{dstNet("203.0.113.0"), dstMask("255.255.255.0")};
        const Fields three = targets({{net6("2001:db8::"), prefix(64)},
                                      {net("10.10.0.0"), mask("255.255.0.0")},
                                      {net("192.0.2.0"), mask("255.255.255.0")}});
        // clang-format off
        simple = &router.add({.path = simplePath, .name = "queue", .kind = Section::ordered, .commands = {1, 2}}, {
            {id(1), name("guests"),   three, through(ether2), destination, rxLimit(1000000), txLimit(1500000)},
            {id(2), name("provider"), through(ether1), destination, hasDestination, rxBurst(64000)},
            {id(3), name("anywhere"), three, parent(1)},
        });
        // clang-format on
        serve(torchPath, {}, startTorch, CMD_GETALL, stopTorch);
    }

    Section* simple;
};

TEST_F(QueuesMenu, ANewQueueLimitsNothingInBothDirections) {
    constexpr sample::Text typeName{22};
    // The second id, 0xFFFFFFFE, is the value that fields 10 and 75 of the new queue must hold
    // below, so the default type is found by its number and not by its place in the list.
    router.add({.path = typesPath}, {{id(1), typeName("a")}, {id(0xFFFFFFFE), typeName("default-small")}});
    open("Queues");
    add();
    EXPECT_EQ(textOf("Max Limit"), "unlimited, unlimited");
    EXPECT_FALSE(hasField("Burst Limit"));
    enter("Target Address", "192.0.2.20");
    press("OK");
    const nv::message added = lastAsked(simplePath, CMD_ADDOBJ);
    const std::pair<unsigned, unsigned> fields[] = {
        {13, 0}, {60, 0},    {71, 0},          {1, 0},           {104, 0},
        {54, 8}, {106, 127}, {10, 0xFFFFFFFE}, {75, 0xFFFFFFFE}, {108, 86400}};
    // A field that is missing reads as 99, which none of the expected values equals, so a zero
    // that was really sent is told from one left out.
    for (const auto& [field, value] : fields) EXPECT_EQ(added.getU32(field, 99), value) << field;
    EXPECT_EQ(targets.of(added).size(), 1u);
}

TEST_F(QueuesMenu, RatesAreNamedOrTyped) {
    open("Queues");
    EXPECT_EQ(cell("guests", "Rx Max Limit"), "1M");
    // 1000000 is a whole number of millions and shows as 1M. 1500000 is not, so it falls back to
    // thousands.
    EXPECT_EQ(cell("guests", "Tx Max Limit"), "1500k");
    openRow("guests");
    EXPECT_EQ(choices("Max Limit"), "unlimited, 64k, 128k, 256k, 512k, 1M, 2M");
    choose("Max Limit", "64k");
    // The last argument picks the editor of the pair: 0, the default, is the receiving side and 1
    // the sending side. 10M is not among the choices, so this also covers a typed rate.
    enter("Max Limit", "10M", 1);
    press("OK");
    EXPECT_EQ(rxLimit.of(stored(simplePath, 1)), 64000u);
    EXPECT_EQ(txLimit.of(stored(simplePath, 1)), 10000000u);
}

TEST_F(QueuesMenu, AQueueThatCameOneWayKeepsItsTotals) {
    constexpr Number totalLimit{81};
    // In this field bit 1 means that download is off and bit 2 that upload is off. "guests" thus
    // arrives with one direction, "provider" with both.
    router.set(*simple, 1, {untargeted(1), totalLimit(5000)});
    router.set(*simple, 2, {totalLimit(5000)});
    open("Queues");
    openRow("guests");
    enter("Name", "visitors");
    press("OK");
    EXPECT_EQ(totalLimit.of(stored(simplePath, 1)), 5000u);
    openRow("provider");
    // Here the user himself takes a direction away, and then the total must be sent as 0. Renaming
    // "guests" above touched no direction, so its 5000 stayed.
    press("Target Download");
    press("OK");
    EXPECT_EQ(totalLimit.of(stored(simplePath, 2)), 0u);
}

TEST_F(QueuesMenu, EachDirectionHasItsFieldsAndTheTotalNeedsBoth) {
    open("Queues");
    openRow("guests");
    press("Target Download");
    EXPECT_TRUE(provideEditor("Max Limit", 0)->isEnabled());
    EXPECT_FALSE(provideEditor("Max Limit", 1)->isEnabled());
    turnTo("Total");
    EXPECT_FALSE(isEditable("Total Queue Type"));
    press("Apply");
    EXPECT_EQ(untargeted.of(stored(simplePath, 1)), 1u);
    turnTo("Total Statistics");
    EXPECT_FALSE(hasField("Total Bytes"));

    turnTo("General");
    press("Target Upload");
    press("Apply");
    // Both directions are off now: 1 for download and 2 for upload make 3. Switching both on again
    // brings the field back to 0, and the total's statistics return with it.
    EXPECT_EQ(untargeted.of(stored(simplePath, 1)), 3u);
    press("Target Upload");
    press("Target Download");
    press("Apply");
    EXPECT_EQ(untargeted.of(stored(simplePath, 1)), 0u);
    turnTo("Total Statistics");
    EXPECT_TRUE(hasField("Total Bytes"));
}

TEST_F(QueuesMenu, ABurstOpensItsSectionAndEndsWithIt) {
    open("Queues");
    openRow("provider");
    EXPECT_EQ(textOf("Burst Limit"), "64k, unlimited");
    // Closing the section has to send a zero for the 64000 that the router holds. The 99 below
    // would show that the field was merely left out.
    toggleSection("Burst");
    press("OK");
    EXPECT_EQ(stored(simplePath, 2).getU32(rxBurst.number, 99), 0u);
}

TEST_F(QueuesMenu, ARateBeyond32BitsIsShownWhole) {
    simple->update = [](unsigned, nv::message& queue, unsigned uptime) {
        // The counter grows by 1000000000 bytes a second, which is 8 Gbps. Cut to 32 bits,
        // 8000000000 would become 3705032704, or 3.7 Gbps, so the bound of 5 below catches a lost
        // upper half. The ull suffix keeps the product itself from overflowing after four seconds.
        BigNumber{200}.set(queue, 1000000000ull * uptime);
    };
    open("Queues");
    wait(9000);
    EXPECT_TRUE(cell("guests", "Rx").ends_with(" Gbps")) << cell("guests", "Rx");
    EXPECT_GT(std::atof(cell("guests", "Rx").c_str()), 5);
}

TEST_F(QueuesMenu, TheStatusBarHasACommandOfItsOwn) {
    const auto totals = [](DemoRouter&, Section&, const Request&) {
        return Answer{.fields = Fields{Number{1}(3), Number{2}(512)}};
    };
    router.add({.path = treePath, .name = "queue", .commands = {{3, totals}}});
    open("Queues");
    EXPECT_EQ(status(), "3 items|512 B queued|3 packets queued");
    // Drops the requests made while opening, so that the two checks below judge only what the
    // waiting brings.
    takeRequests();
    wait(2500);
    EXPECT_FALSE(asked(treePath, 3).empty());
    EXPECT_TRUE(asked(treePath, CMD_GET).empty());
}

TEST_F(QueuesMenu, TorchTakesWhatItCanOfAQueue) {
    // "anywhere" has no interface, so its Torch window opens without starting. That is why its
    // title lacks "(Running)" and why three cases give only two start requests.
    const struct {
        const char *queue, *title, *ends;
    } cases[] = {{"guests", "Torch (Running)", "10.10.0.0/16 0.0.0.0/0"},
                 {"provider", "Torch (Running)", "0.0.0.0/0 203.0.113.0/24"},
                 {"anywhere", "Torch", "10.10.0.0/16 0.0.0.0/0"}};
    open("Queues");
    for (const auto& one : cases) {
        chooseFromRowMenu(one.queue, "Torch");
        EXPECT_EQ(title(), one.title);
        EXPECT_EQ(textOf("Src. Address") + " " + textOf("Dst. Address"), one.ends);
        EXPECT_TRUE(isEditable("Protocol") && isEditable("Port"));
        close();
    }
    const vector<nv::message> starts = asked(torchPath, startTorch);
    // Must be an ASSERT, because the next line reads the first element.
    ASSERT_EQ(starts.size(), 2u);
    EXPECT_EQ(starts[0].getU32(1), ether2);
}

TEST_F(QueuesMenu, TorchShowsNothingOfTheLastQueue) {
    constexpr Number totalSent{14};
    serve(torchPath, sample::NestedList{STD_OBJS}({{id(1), totalSent(5000)}}), startTorch, CMD_GETALL,
          stopTorch);
    open("Queues");
    const auto watch = [this](const char* queue) {
        raise("Queue List");
        chooseFromRowMenu(queue, "Torch");
    };
    const Text nothing = "0 items|Total Tx: 0 bps|Total Rx: 0 bps|Total Tx Packet: 0|Total Rx Packet: 0";
    watch("guests");
    // The first round delays the answer to Start, the second refuses it. Either way the old rows
    // and totals must be gone at once, before anything new could replace them. The wait at the top
    // of the second round lets the delayed start come through.
    for (const bool isRefused : {false, true}) {
        wait(1000);
        EXPECT_EQ(rowCount(), 1);
        EXPECT_TRUE(status().starts_with("1 item|Total Tx: 5.0 kbps")) << status();
        isRefused ? router.refuseNext(startTorch, ERROR_BUSY) : router.delayNext(startTorch, 1000);
        press("Start");
        if (isRefused) answer("OK");
        EXPECT_EQ(rowCount(), 0);
        EXPECT_EQ(status(), nothing);
    }
    press("Start");
    wait(1000);
    // This queue cannot start Torch by itself, so no fresh answer would cover up rows left from
    // "guests".
    watch("anywhere");
    EXPECT_EQ(rowCount(), 0);
    EXPECT_EQ(status(), nothing);
}

TEST_F(QueuesMenu, NothingHangsBelowADynamicQueue) {
    router.add({.path = {20, 0}}, {{id(1), sample::Text{0x10006}("wan")}});
    // "voice" hangs below a built-in parent, 0xFFFFF2, shown as global-out. "tunnel" is dynamic
    // and so must be absent from the choices below, while "voice" is offered.
    router.add({.path = treePath, .name = "queue", .commands = {3}},
               {{id(100), name("voice"), parent(0xFFFFF2)}, {id(101), name("tunnel"), parent(1), dynamic}});
    open("Queues");
    turnTo("Queue Tree");
    EXPECT_EQ(cell("voice", "Parent"), "global-out");
    add();
    EXPECT_EQ(choices("Parent"), "global-in, global-out, global-total, voice, wan");
    press("OK");
    // Nothing was chosen, so the first entry, global-in, is sent under its number 0xFFFFF1.
    EXPECT_EQ(parent.of(lastAsked(treePath, CMD_ADDOBJ)), 0xFFFFF1u);
}

TEST_F(QueuesMenu, EachKindHasItsOwnQueueSize) {
    open("Queues");
    turnTo("Queue Types");
    add();
    EXPECT_EQ(textOf("Queue Size"), "10");
    choose("Kind", "none");
    EXPECT_FALSE(hasField("Queue Size"));
    choose("Kind", "mq pfifo");
    enter("Queue Size", "0");
    expectRefused("Queue Size");
    enter("Queue Size", "70");
    press("OK");
    const nv::message added = lastAsked(typesPath, CMD_ADDOBJ);
    // The sizes lie in separate fields: the 70 typed for "mq pfifo" goes to 601, while 201 keeps
    // the 10 with which the editor opened.
    EXPECT_EQ(added.getU32(601), 70u);
    EXPECT_EQ(added.getU32(201), 10u);
}

} // namespace
