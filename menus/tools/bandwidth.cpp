// Bandwidth Test measures the throughput to another router; Ratex Server is the side that answers such a
// test.
#include "menus/menus.h"
#include "menus/shared/addresses.h"
#include "menus/tools/peer.h"

enum : unsigned { pollTest = 1, startTest, stopTest };
enum : unsigned { udp, tcp };
enum : unsigned { receiving = 0x100, sending = 0x200 };

// clang-format off
static SEnum& protocol()  { return senum("Protocol").id(31_u32) | values({"udp", "tcp"}); }
static SEnum& direction() { return senum("Direction").id(32_u32) | values({{receiving, "receive"}, {sending, "send"}, {receiving | sending, "both"}}); }

static constexpr const char* testStates[] = {
    "connecting...", "can't start test", "can't connect", "remote peer is busy", "test unsupported",
    "running...", "disconnected", "auth. failed", "done", nullptr};

// The times of the samples count from the start of the test. The hidden slot "Uptime" holds the router's
// uptime at that start.
static CAction& test() {
    return caction("Bandwidth Test").path(29) | startCommand(startTest) | pollCommand(pollTest) | cancelCommand(stopTest)
            | stampOn("Uptime") | with({
        peerAddress("Test To", 30_be32, 46_addr6, 47_u32),
        protocol()                                            | radioPlain | def(udp),
        snumberRange("Local UDP Tx Size").id(41_u32, 42_u32)  | def(1500, 1500) | when("udp"),
        snumberRange("Remote UDP Tx Size").id(43_u32, 44_u32) | def(1500, 1500) | when("udp"),
        direction()                                           | def(receiving),
        sseparator(),
        snumber("TCP Connection Count").id(45_u32)            | range(1, 100) | def(20) | when("tcp"),
        sunit("Local Tx Speed").id(36_u32)                    | optional | unit("bps"),
        sunit("Remote Tx Speed").id(37_u32)                   | optional | unit("bps"),
        sbool("Random Data").id(40_bool),
        sseparator(),
        sstring("User").id(33_string)                         | optional,
        sopt("Password").slot(ssecret().id(34_string)),
        sseparator(),
        sforget("Password"),

        scond("tcp").on("Protocol", createEqualPredicate(tcp)),
        scond("udp").on("Protocol", createEqualPredicate(udp)),
    }) | withReply({
        smultiBigNumber("Tx").id(1_u64s)    | of(sbigBitrate()) | hidden,
        smultiBigNumber("Rx").id(11_u64s)   | of(sbigBitrate()) | hidden,
        snumber("Lost Packets").id(72_u32),
        smultiNumber("Tx Time").id(4_u32s)  | of(snumber()) | hidden,
        smultiNumber("Rx Time").id(14_u32s) | of(snumber()) | hidden,
        sage("Uptime").id(nv::u32_id(noID)) | hidden,
        stuple("Tx/Rx Current")             | with({sbigBitrate().id(1_u64s), sbigBitrate().id(11_u64s)}),
        stuple("Tx/Rx 10s Average")         | with({sbigBitrate().id(52_u64), sbigBitrate().id(62_u64)}),
        stuple("Tx/Rx Total Average")       | with({sbigBitrate().id(53_u64), sbigBitrate().id(63_u64)}),
        sgraph("Graph").time("Tx Time").curve("Tx").time("Rx Time").curve("Rx") | historySince("Uptime"),
        sstatusBar() | with({sopt().slot(senum().id(20_u32) | values(testStates))}),
    });
}

static CItem& serverSettings() {
    return citem("Ratex Server Settings").path(29, 1) | with({
        sbool("Enabled").id(1_bool),
        sbool("Authenticate").id(2_bool),
        snumber("Allocate UDP Ports From").id(3_u32) | range(1000, 65535),
        snumber("Max Sessions").id(5_u32)            | range(1, 1000),
    });
}

static CMap& sessions() {
    return cmap("Sessions").path(29, 1) | windowTitle("Ratex Sessions") | noAdd | removable | with({
        eitherAddress("Address", 30_be32, 46_addr6) | width(100),
        protocol()                                  | width(50),
        direction()                                 | width(60),
        sstring("User").id(33_string)               | width(80),
    });
}
// clang-format on

IService* bandwidthTestService() {
    return CService("Tools", "Bandwidth Test", "Bandwidth Test", 500).add(test()).service();
}

IService* ratexServerService() {
    return CService("Tools", "Ratex Server", "Ratex Server", 500)
        .add(serverSettings())
        .add(sessions())
        .service();
}
