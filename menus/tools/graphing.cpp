// Graphing: what the router keeps samples of and who may see them, and the graphs of those samples.
#include "menus/menus.h"
#include "menus/queues/queues.h"
#include "menus/shared/interfaces.h"

enum Resource : unsigned { cpu = 1, memory, disk };
static constexpr nv::u32_array_id daily = 91_u32s, weekly = 92_u32s, monthly = 93_u32s, yearly = 94_u32s;

// clang-format off
// Rules

static SlotList& everyRule() {
    return slotList() | with({
        sunion("Allow Address")           | keepsChoice | with({snetwork().id(1_be32, 2_be32), snetwork6().id(5_addr6, 6_u32)}) | width(100),
        sbool("Store on Disk").id(3_bool) | def(true) | width(65),
    });
}

static CMap& interfaceRules() {
    return cmap("Interface Rules").path(25, 3) | with({
        senum("Interface").id(4_u32) | values(defenum(ifacePath(), 0, "all")) | width(100),
        everyRule(),
    }) | named("Interface Graphing Rule", "Interface");
}

static CItem& settings() {
    return citem("Graphing Settings").path(25, 10) | with({
        senum("Store Every").id(1_u32) | values({{1, "5 min"}, {2, "hour"}, {3, "24 hours"}}),
    });
}

static CMap& queueRules() {
    return cmap("Queue Rules").path(25, 2) | with({
        senum("Simple Queue").id(4_u32)   | values(defenum(simpleQueuePath(), 0, "all")) | width(100),
        everyRule(),
        sbool("Allow Target").id(10_bool) | def(true) | width(65),
    }) | named("Queue Graphing Rule", "Simple Queue");
}

static CMap& resourceRules() {
    return cmap("Resource Rules").path(25, 5) | title("Resource Graphing Rule") | with({everyRule()});
}

// Graphs

// A graph's id is the id of its subject (an interface, a queue or a resource). The subject's name names the
// graph and is the only column of its table.
static SlotList& subject(const char* name, ValueList names) {
    return slotList() | with({
        senum(name).id(0xfe0001_u32) | values(names) | hidden,
        scolumnAlias(name)           | width(100),
    });
}

static SGraph& graphOf(const char* name, nv::u32_array_id samples) {
    return sgraph(name).model(smultiNumber().id(samples) | of(snumber()) | hidden);
}

static SGraph& trafficGraph(const char* name, nv::u32_array_id samples) {
    return graphOf(name, samples).curve("Rx", sbitrate()).curve("Tx", sbitrate());
}

static SGraph& cpuGraph(const char* name, nv::u32_array_id samples) {
    return graphOf(name, samples).curve("CPU", snumber() | unit("%")) | when("cpu");
}

static SGraph& memoryGraph(const char* name, nv::u32_array_id samples) {
    return graphOf(name, samples).curve("Memory Used", sdecimal() | unit("KiB")) | when("mem");
}

static SlotList& trafficPages() {
    return slotList() | with({
        stab("Daily"),   trafficGraph("Daily Graph", daily),
        stab("Weekly"),  trafficGraph("Weekly Graph", weekly),
        stab("Monthly"), trafficGraph("Montly Graph", monthly),
        stab("Yearly"),  trafficGraph("Yearly Graph", yearly),
    });
}

static CMap& interfaceGraphs() {
    return cmap("Interface Graphs").path(25, 4) | readOnly | with({subject("Interface", ifacePath()), trafficPages()})
        | named("Interface Graph", "Interface");
}

static CMap& queueGraphs() {
    return cmap("Queue Graphs").path(25, 1) | readOnly | with({subject("Queue", simpleQueuePath()), trafficPages()})
        | named("Queue Graph", "Queue");
}

static CMap& resourceGraphs() {
    return cmap("Resource Graphs").path(25, 6) | readOnly | with({
        subject("Type", {{cpu, "CPU"}, {memory, "Memory"}, {disk, "HDD"}}),
        stab("Daily"),   cpuGraph("CPU Daily Graph", daily),     memoryGraph("Memory Daily Graph", daily),
        stab("Weekly"),  cpuGraph("CPU Weekly Graph", weekly),   memoryGraph("Memory Weekly Graph", weekly),
        stab("Monthly"), cpuGraph("CPU Monthly Graph", monthly), memoryGraph("Memory Monthly Graph", monthly),
        stab("Yearly"),  cpuGraph("CPU Yearly Graph", yearly),   memoryGraph("Memory Yearly Graph", yearly),

        scond("cpu").on("Type", createEqualPredicate(cpu))          | omitUnless,
        scond("mem").on("Type", createOneOfPredicate(memory, disk)) | omitUnless,
    }) | named("Resource Graph", "Type");
}

IService* graphingService() {
    return CService("Tools", "Graphing", "Graphing", 500)
        .add(interfaceRules()).add(settings()).add(queueRules()).add(resourceRules())
        .add(interfaceGraphs()).add(queueGraphs()).add(resourceGraphs()).service();
}
// clang-format on
