// The queue that each interface has, and the tree of queues whose roots are the interfaces and the global
// points ("global-in" and so on).
#include "menus/queues/queues.h"
#include "menus/shared/interfaces.h"
#include "menus/shared/matchers.h"

// clang-format off
CMap& interfaceQueues() {
    return cmap("Interface Queues").path(20, 11) | noAdd | with({
        senum("Interface").id(0xfe0001_u32)         | values(ifacePath()) | readOnly | width(100),
        senum("Queue Type").id(0x1000c_u32)         | values(queueTypePath()) | width(150),
        senum("Default Queue Type").id(0x1002f_u32) | values(queueTypePath()) | readOnly | width(150),
    }) | named("Interface Queue", "Interface");
}

static CEnum* parents() {
    static constexpr MapEntry globalPoints[] = {{0xFFFFF1, "global-in"}, {0xFFFFF2, "global-out"}, {0xFFFFF3, "global-total"}, {}};
    return joinEnums(joinEnums(globalPoints, ifacePath()), mapfilter{queueTreePath(), pslot("dynamic", createFalsePredicate())});
}

CMap& queueTree() {
    return limitingQueues("Queue Tree", queueTreePath()) | refetchEach | with({
        stab("General"),
        sstring("Name").id(2_string)             | nonEmpty | width(80),
        senum("Parent").id(1_u32)                | values(parents()) | width(80),
        packetMarks(),
        sseparator(),
        senum("Queue Type").id(10_u32)           | values(queueTypePath()),
        queuePriority(),
        sseparator(),
        sunit("Limit At").id(50_u32)             | optional | unit("bits/s") | width(60),
        sunit("Max Limit").id(60_u32)            | optional | unit("bits/s") | width(60),
        sunit("Burst Limit").id(65_u32)          | optional | unit("bits/s"),
        sunit("Burst Threshold").id(66_u32)      | optional | unit("bits/s"),
        snumber("Burst Time").id(67_u32)         | optional | unit("s"),

        stab("Statistics"),
        sbitrate("Avg. Rate").id(204_u32)        | readOnly | width(50),
        sdecimal("Avg. Packet Rate").id(205_u32) | readOnly,
        sseparator(),
        sbytes("Queued Bytes").id(207_u32)       | readOnly | width(80),
        sdecimal("Queued Packets").id(206_u32)   | readOnly,
        sseparator(),
        sbigBytes("Bytes").id(200_u64)           | readOnly | width(50),
        sdecimal("Packets").id(201_u32)          | readOnly | width(50),
        sseparator(),
        sdecimal("Dropped").id(202_u32)          | readOnly,
        sdecimal("Lends").id(208_u32)            | readOnly,
        sdecimal("Borrows").id(209_u32)          | readOnly,
        sdecimal("PCQ Queues").id(213_u32)       | readOnly | optional,

        senable(), sdynamic(), sinvalid(), scomment(),
        counterResets(),
        queuedInAll(),
        queueLoad(),
    }) | named("Queue", "Name", "queue");
}
// clang-format on
