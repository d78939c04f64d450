// Queues and their types.
#include "demo/data/interfaces.h"
#include "demo/data/rules.h"
#include "demo/data/tools.h"

namespace sample {
namespace {

const Path simplePath{20, 9}, treePath{20, 12};
// The ids are fixed because queues name their type by id. addTypes must give each type the same
// constant.
enum : unsigned { usualType = 1, ethernetType, wirelessType, fairUpload, fairDownload };
constexpr unsigned smallType = 0xFFFFFFFE; // the type that a new queue gets
constexpr unsigned kilo = 1000, mega = 1000 * kilo;

constexpr Text name{2};
// Simple queues and tree queues share these numbers. For a simple queue they hold the upload's
// limits, while the download has the tx fields in addSimpleQueues; a tree queue has only these.
constexpr Number parent{1}, type{10}, priority{54}, limitAt{50}, maxLimit{60};
constexpr Number burstLimit{65}, burstThreshold{66}, burstTime{67};
constexpr Texts marks{12};

// Statistics

// Each direction has its statistics in a block of 100 field numbers, which begins at `first`.
struct Statistics {
    unsigned first;
    unsigned weight; // its share of the traffic
};
// The weight of both is the sum of the other two, so its packets equal upload plus download: 9000
// and 36,000 make 45,000 when 900 are met. Changing one weight means changing the sum too.
constexpr Statistics upload{200, 10}, download{300, 40}, both{400, 50};
constexpr unsigned packetSize = 800, waitingPackets = 6, waitingBytes = 7;

// Turns the count met into the totals of one direction. With upload and 900 met, there are 9000
// packets, 7,200,000 bytes, 10 dropped, 3000 lent and 450 borrowed, in the fields 201, 200, 202,
// 208 and 209.
void count(const Statistics& of, nv::message& queue, unsigned long long met) {
    const unsigned long long packets = met * of.weight;
    // The bytes need a wide field: at 800 bytes a packet, about 5.4 million packets already exceed
    // 32 bits.
    const BigNumber bytes{of.first};
    const Number passed{of.first + 1}, dropped{of.first + 2}, lends{of.first + 8}, borrows{of.first + 9};
    queue.merge(Fields{bytes(packets * packetSize), passed(packets), dropped(packets / 900),
                       lends(packets / 3), borrows(packets / 20)});
}

// Writes the queue's present rates and backlog for one direction, and answers the rate in bits per second.
unsigned move(const Statistics& of, unsigned id, nv::message& queue, unsigned uptime) {
    const Number rate{of.first + 4}, packetRate{of.first + 5}, connections{of.first + 13};
    // A disabled queue has no packets, so its rates and connections become 0 instead of keeping
    // their last values.
    const unsigned packets = disabled.of(queue) ? 0 : paceOf(id) * of.weight;
    // Adding the id shifts the moment, so that queues read at the same uptime needn't sway in
    // step.
    const unsigned waiting = sway(packets / 40, uptime + id);
    // The rate is computed in 32 bits, which holds up to about 671,000 packets a second. 100
    // packets make 640,000 bits per second. The waiting bytes follow from the waiting packets, so
    // the two always agree.
    queue.merge(Fields{rate(8 * packetSize * packets), packetRate(packets), connections(packets / 60),
                       Number{of.first + waitingPackets}(waiting),
                       Number{of.first + waitingBytes}(waiting * packetSize)});
    return rate.of(queue);
}

void showLoad(nv::message& queue, unsigned rate, unsigned limit) {
    constexpr Number load{190};
    enum : unsigned { light, heavy, full };
    // A limit of 0 means no limit and counts as light. With a limit of 50,000,000, rates up to
    // 25,000,000 are light, up to 37,500,000 heavy, and above that full. Dividing before
    // multiplying keeps large limits from overflowing.
    load.set(queue, !limit || rate <= limit / 2 ? light : rate <= limit / 4 * 3 ? heavy : full);
}

// Adds up the backlog of the simple queues and of the tree, whose section receives the command.
// The simple queues must exist when it runs, since the result of the lookup is used unchecked.
Answer sumUp(DemoRouter& router, Section& tree, const Request&) {
    constexpr Number packets{1}, bytes{2};
    unsigned waiting = 0;
    // The uptime must go along, because the waiting packets are written by each section's update
    // function and depend on it. The block of both directions is left out, as it would count the
    // same traffic again. Tree queues write the upload block only.
    for (Section* queues : {router.objects.find(simplePath, false), &tree})
        for (const Fields& queue : objectsIn(*queues, router.getUptime()))
            waiting +=
                queue.getU32(upload.first + waitingPackets) + queue.getU32(download.first + waitingPackets);
    // The bytes are derived from the sum, with the same packet size as in move.
    return {.fields = Fields{packets(waiting), bytes(waiting * packetSize)}};
}

// Queues. A queue's traffic follows from its id (paceOf); the ids are chosen so that parents are busier than
// their children.

// clang-format off
void addSimpleQueues(DemoRouter& router) {
    constexpr NestedList targets{114};
    constexpr Address network{1}, mask{2}, destination{101}, destinationMask{103};
    constexpr Address6 network6{3}, destination6{112};
    constexpr Number prefixLength{4}, destinationPrefixLength{113}, untargeted{13}, interface{104}, p2p{110}, days{106}, from{107}, to{108};
    // The download's counterparts of limitAt, maxLimit and the rest. They are static so that the
    // lambda moveAll can use txMaxLimit without a capture.
    static constexpr Number txLimitAt{70}, txMaxLimit{71}, txBurstLimit{72}, txBurstThreshold{73}, txBurstTime{74}, txType{75};
    constexpr Number totalLimitAt{80}, totalMaxLimit{81}, totalBurstLimit{82}, totalBurstThreshold{83}, totalBurstTime{84}, totalType{85};
    constexpr Flag hasTime{109}, hasP2p{111}, hasDestination{115};
    // The days are a bit for each day: 127 sets all seven, while 62 is 2 + 4 + 8 + 16 + 32, the
    // five bits between the two days of the weekend.
    constexpr unsigned noUpload = 2, everyDay = 127, workingDays = 62, allP2p = 255;

    const auto countAll = [](nv::message& queue, unsigned long long met) {
        for (const Statistics& of : {upload, download, both}) count(of, queue, met);
    };
    // The download is moved apart from the other two because its rate is needed: the load compares
    // it with the download's own limit. The upload's rate plays no part in the load.
    const auto moveAll = [](unsigned id, nv::message& queue, unsigned uptime) {
        for (const Statistics& of : {upload, both}) move(of, id, queue, uptime);
        showLoad(queue, move(download, id, queue, uptime), txMaxLimit.of(queue));
    };
    // Makes an IPv4 target from an address and a mask. An IPv6 target, as in the office queue,
    // uses network6 with a prefix length instead.
    const auto target = [=](const char* address, const char* itsMask) { return Fields{network(address), mask(itsMask)}; };
    // Stands first in every queue, so that a queue can replace a value by listing it again: phones
    // has priority 1 instead of 8, and office has bridge1 instead of no interface. The time from 0
    // to day covers the whole day.
    const Fields usual{parent(0), interface(0), untargeted(0), priority(8), type(smallType), txType(smallType), totalType(smallType),
                       days(everyDay), from(0), to(day)};
    addCounting(router, {.path = simplePath, .name = "simple queue", .kind = Section::ordered, .update = moveAll,
                         .accept = keepingOneFamily({{destination, destination6}})}, {countAll}, {
        {usual, id(officeQueue), name("office"), targets({target("192.0.2.0", "255.255.255.0"), {network6("2001:db8:1::"), prefixLength(64)}}),
         maxLimit(10 * mega), txMaxLimit(50 * mega), limitAt(2 * mega), txLimitAt(8 * mega), interface(bridge1),
         totalLimitAt(10 * mega), totalMaxLimit(55 * mega), totalBurstLimit(70 * mega), totalBurstThreshold(40 * mega), totalBurstTime(16)},
        {usual, id(phonesQueue), name("phones"), parent(officeQueue), targets({target("192.0.2.64", "255.255.255.240")}), marks({"voice"}),
         maxLimit(2 * mega), txMaxLimit(6 * mega), limitAt(512 * kilo), txLimitAt(1 * mega), priority(1),
         hasDestination, destination("198.51.100.60"), destinationMask("255.255.255.255")},
        {usual, id(guestsQueue), name("guests"), targets({target("10.10.0.0", "255.255.0.0")}), interface(vlan10), comment("a fair share for each"),
         maxLimit(2 * mega), txMaxLimit(6 * mega), type(fairUpload), txType(fairDownload),
         burstLimit(3 * mega), txBurstLimit(12 * mega), burstThreshold(1 * mega), txBurstThreshold(4 * mega), burstTime(8), txBurstTime(20)},
        {usual, name("sharing"), targets({target("192.0.2.0", "255.255.255.0")}), untargeted(noUpload), txMaxLimit(256 * kilo),
         hasP2p, p2p(allP2p), hasTime, from(8 * hour), to(18 * hour), days(workingDays),
         hasDestination, destination6("2001:db8:80::"), destinationPrefixLength(48), disabled},
    });
}

// The parent of a tree queue is an interface or another queue, so the queues' ids must differ from those of
// the interfaces.
void addTree(DemoRouter& router) {
    // outgoing has a fixed id because other queues name it as their parent, and a large one to
    // stay clear of the small interface ids. globalIn is a parent that is neither an interface of
    // the office nor a queue of this tree.
    enum : unsigned { outgoing = 0x1000009, globalIn = 0xFFFFF1, sumCommand = 3 };
    // A tree queue has a single direction. It uses the upload block, so that sumUp finds its
    // backlog in the same field as that of a simple queue.
    const auto countOne = [](nv::message& queue, unsigned long long met) { count(upload, queue, met); };
    const auto moveOne = [](unsigned id, nv::message& queue, unsigned uptime) {
        showLoad(queue, move(upload, id, queue, uptime), maxLimit.of(queue));
    };
    const Fields usual{type(usualType), priority(8)};
    addCounting(router, {.path = treePath, .name = "queue", .commands = {{sumCommand, sumUp}}, .update = moveOne}, {countOne}, {
        {usual, id(outgoing), name("outgoing"), parent(ether1), maxLimit(10 * mega), comment("a little less than the line")},
        {usual, name("voice"),     parent(outgoing), marks({"voice"}), limitAt(512 * kilo), maxLimit(2 * mega), priority(1)},
        {usual, name("bulk"),      parent(outgoing), marks({"bulk"}),  limitAt(256 * kilo), maxLimit(1 * mega),
         burstLimit(4 * mega), burstThreshold(768 * kilo), burstTime(30), type(fairUpload)},
        {usual, name("downloads"), parent(globalIn), marks({"bulk"}),  maxLimit(20 * mega), type(fairDownload), disabled},
    });
}
// clang-format on

// Each interface has an interface queue, whose id is the interface's id.
void addInterfaceQueues(DemoRouter& router) {
    // Derives the queue type from the kind of interface. The default type always follows the kind;
    // the chosen type differs from it only for vlan10, which gets fairDownload.
    const auto queueOf = [](const nv::message& interface) {
        constexpr Number chosenType{0x1000c}, defaultType{0x1002f};
        const unsigned kind = iface::kind.of(interface);
        const unsigned usual = kind == iface::ethernet   ? ethernetType
                               : kind == iface::wireless ? wirelessType
                                                         : usualType;
        return Fields{chosenType(id.of(interface) == vlan10 ? fairDownload : usual), defaultType(usual)};
    };
    // The interfaces must have been added before, as the queues are made from that list.
    Section& interfaces = iface::listIn(router);
    Section& queues = router.add({.path = {20, 11}, .name = "interface queue", .access = Section::editable});
    // The loop makes queues for the interfaces that exist now; the follower below looks after
    // those that come and go later. It keeps a reference to the queues, so that section must stay
    // in place.
    for (const Fields& interface : objectsIn(interfaces))
        queues.put(id.of(interface), {true, queueOf(interface)});
    interfaces.follow([=, &queues](DemoRouter& router, Section& interfaces, unsigned id, const ObjectState&) {
        // Acts only when an interface has appeared or gone, and then adds or removes its queue. An
        // ordinary change to an interface leaves the queue alone, so a type that a client chose
        // isn't overwritten.
        if (queues.has(id) != interfaces.has(id))
            router.change(queues, id, {interfaces.has(id), queueOf(interfaces.get(id).fields)});
    });
}

// clang-format off
void addTypes(DemoRouter& router) {
    constexpr Text name{22};
    constexpr Number kind{21}, bytes{101}, packets{201}, packetsOfEach{601};
    constexpr Number redPackets{301}, maxThreshold{302}, minThreshold{303}, burst{304}, averageSize{305}, perturb{401}, allot{402};
    constexpr Number rate{501}, limit{502}, classifier{503}, totalLimit{504}, burstRate{505}, burstThreshold{506}, burstTime{507};
    constexpr Address sourceMask{508}, destinationMask{509};
    constexpr Number sourcePrefixLength{510}, destinationPrefixLength{511};
    enum : unsigned { bfifo = 1, pfifo, red, sfq, pcq, multiQueue, none };
    enum : unsigned { bySource = 1, byDestination = 2 };
    const Fields fair{kind(pcq), limit(40), totalLimit(1600), burstTime(12), sourceMask("255.255.255.255"), destinationMask("255.255.255.255"),
                      sourcePrefixLength(64), destinationPrefixLength(64)};
    router.add({.path = {20, 10}, .name = "queue type"}, {
        {id(usualType),    name("default"),       kind(pfifo), packets(50), isDefault},
        {id(ethernetType), name("ethernet"),      kind(multiQueue), packetsOfEach(80), isDefault},
        {id(wirelessType), name("wireless"),      kind(sfq), perturb(6), allot(1600), isDefault},
        {id(fairUpload),   name("fair-upload"),   fair, classifier(bySource), rate(256 * kilo), sourcePrefixLength(56)},
        {id(fairDownload), name("fair-download"), fair, classifier(byDestination), rate(1 * mega), burstRate(2 * mega),
         burstThreshold(800 * kilo), destinationMask("255.255.255.252")},
        {name("early-drop"), kind(red), redPackets(70), minThreshold(15), maxThreshold(55), burst(25), averageSize(900)},
        {name("modem"),      kind(bfifo), bytes(9000)},
        {name("hardware"),   kind(none), isDefault},
        {id(smallType),    name("default-small"), kind(pfifo), packets(10), isDefault},
    });
}
// clang-format on

} // namespace

void addQueues(DemoRouter& router) {
    for (auto add : {addTypes, addSimpleQueues, addTree, addInterfaceQueues}) add(router);
}

} // namespace sample
