// The tools that try other hosts or the router itself, and the small servers beside them.
#include "demo/data/tools.h"

#include <algorithm>
#include <memory>
#include <string>

namespace sample {

// Plays the network tools without sending anything. Ping, traceroute, profile and bandwidth test
// work out each report anew from the arguments and the seconds since the start, so they keep no
// state between two polls, and addTools registers them with their commands. sway supplies the
// figures that seem to vary. startAndStop serves settings objects instead: its commands share a
// counter, and keepWorking calls itself by a timer until that counter moves on. The remaining
// functions add servers and settings as records.
unsigned sway(unsigned usual, unsigned moment) {
    // The product wraps at 32 bits on purpose; its upper half modulo 61 gives 0 to 60. Moment 0
    // gives 70 per cent, and moment 1 gives 40503 % 61 = 60, thus 130 per cent. The 1ull below
    // keeps large figures from overflowing.
    constexpr unsigned scatter = 2654435761;
    return 1ull * usual * (70 + (moment * scatter >> 16) % 61) / 100;
}

static void keepWorking(DemoRouter& router, const Work& work, const std::function<bool()>& goesOn,
                        unsigned second) {
    // Asked before the work, so a stopped run does nothing more when its last timer fires.
    if (!goesOn()) return;
    work(router, second);
    // Copies `work` and `goesOn`, as the references would be gone by the time the timer fires.
    // Only the router is held by reference.
    router.after(1000, [=, &router] { keepWorking(router, work, goesOn, second + 1); });
}

std::vector<Section::Command> startAndStop(Flag running, const Work& work) {
    enum : unsigned { start = 1, stop };
    // Both commands get a copy of this lambda, but the copies share one counter through the
    // pointer.
    const auto turn = [=, turns = std::make_shared<unsigned>()](DemoRouter& router, Section& item,
                                                                const Request& request) {
        // Each command takes the next number, which ends the run before it. Start is 1, stop makes
        // it 2, and run 1 finds itself outdated at its next second. A second start without a stop
        // does the same, so two runs don't go on side by side.
        const auto isLatest = [turns, own = ++*turns] { return *turns == own; };
        router.set(item, itemID, running(request.command == start));
        if (request.command == start) keepWorking(router, work, isLatest, 0);
        return Answer{};
    };
    return {{start, turn}, {stop, turn}};
}

namespace {

// Ping and Traceroute

Fields pingedHost(const nv::message& arguments) {
    constexpr Address address{1};
    constexpr Address6 address6{14};
    constexpr Mac mac{8};
    constexpr Flag byArp{11};
    // An IPv6 address goes first, then IPv4; the MAC address is used if the IPv4 address is zero.
    if (arguments.hasField(nv::addr6Type | address6.number)) return address6(address6.of(arguments));
    if (!address.of(arguments)) return mac(mac.of(arguments));
    const Fields host = address(address.of(arguments));
    return byArp.of(arguments) ? Fields{host, mac("02:00:00:00:10:14")} : host;
}

// A reply each second, but one in twelve is lost. The last row also carries the summary of the whole run.
void ping(const nv::message& arguments, unsigned seconds, nv::message& report) {
    constexpr Number wanted{17}, size{3}, time{4}, ttl{5}, sequence{15};
    constexpr Number fastest{100}, average{101}, slowest{102}, loss{103};
    constexpr Text status{14}, summary{104};
    constexpr unsigned mostRows = 500; // so many rows fit into one message

    // A count of 0 means no limit. At least one ping is sent even at second 0, so the last row and
    // the divisions below exist.
    const unsigned sent = std::min(seconds + 1, wanted.of(arguments) ? wanted.of(arguments) : noID);
    unsigned received = 0, sum = 0, longest = 0;
    vector<Fields> replies;
    for (unsigned i = 0; i < sent; ++i) {
        // Loses the sequence numbers 7, 19, 31 and so on. Number 0 is answered, so `received` is
        // at least 1 when the average is divided by it.
        const bool isLost = i % 12 == 7;
        const unsigned took = isLost ? 0 : 10 + i % 5;
        received += !isLost;
        sum += took;
        longest = std::max(longest, took);
        // The totals cover the whole run, the rows only its end: of 600 pings, the numbers 100 to
        // 599 are listed.
        if (i + mostRows < sent) continue;
        replies.push_back({id(i + 1), sequence(i), pingedHost(arguments),
                           isLost ? Fields{time(noID), status("no answer")}
                                  : Fields{time(took), size(size.of(arguments)), ttl(64)}});
    }
    const std::string counts = std::to_string(received) + " of " + std::to_string(sent) + " received";
    // After 8 pings, 7 are answered with a sum of 81: the average is 11, the loss 12 per cent and
    // the slowest 14. The fastest is fixed at 10, the time of number 0.
    replies.back().merge(Fields{summary(counts.c_str()), loss(100 * (sent - received) / sent), fastest(10),
                                average(sum / received), slowest(longest)});
    // Without a limit this stays false, because `sent` is at least 1.
    report = Fields{rows(replies), finished(sent == wanted.of(arguments))};
}

// A hop each second; the fourth is the target.
void traceRoute(const nv::message& arguments, unsigned seconds, nv::message& report) {
    constexpr Address address{1};
    constexpr Address6 target6{10}, address6{8};
    constexpr Number first{3}, second{4}, third{5}, hops{9};
    constexpr Text status{13};
    constexpr unsigned timeout = 0;
    // The family of the target decides that of every hop, so a report doesn't mix the two.
    const auto host = [&](const Ip& v4, const Ip6& v6) {
        return arguments.hasField(nv::addr6Type | target6.number) ? address6(v6) : address(v4);
    };
    // clang-format off
    vector<Fields> way{
        {id(1), host("203.0.113.1",   "2001:db8:f::1"),     first(1),  second(1),       third(2)},
        {id(2), host("198.51.100.1",  "2001:db8:f:1::1"),   first(5),  second(4),       third(6)},
        {id(3), host("198.51.100.65", "2001:db8:f:2::1"),   first(9),  second(timeout), third(8), status("one probe lost")},
        {id(4), host(address.of(arguments), target6.of(arguments)), first(12), second(11), third(12)},
    };
    // clang-format on
    const bool hasArrived = seconds + 1 >= way.size();
    // Cuts off the hops not reached yet: two rows are left at second 1, all four from second 3 on.
    // The count below must come after this, since it goes to the last row that is left.
    if (!hasArrived) way.resize(seconds + 1);
    hops.set(way.back(), way.size());
    report = Fields{rows(way), finished(hasArrived)};
}

// The bandwidth test

struct TestDirection {
    // `bit` marks this direction in the direction argument, and also shifts the moment for sway,
    // so that sending and receiving don't rise and fall together.
    unsigned bit, usualRate;
    Number limit;
    BigNumbers rates; // the newest first
    Numbers times;    // when each rate was measured, in seconds since the start
    BigNumber recentAverage, totalAverage;
};

Fields measure(const TestDirection& way, const nv::message& arguments, unsigned seconds) {
    constexpr Number direction{32};
    constexpr unsigned recent = 10; // seconds
    const unsigned limit = way.limit.of(arguments) ? way.limit.of(arguments) : noID;
    // A direction that isn't tested gets the limit 0 and so reports rates of 0 instead of none.
    const unsigned most = direction.of(arguments) & way.bit ? limit : 0;
    vector<unsigned long long> rates;
    vector<unsigned> times;
    unsigned long long sum = 0, recentSum = 0;
    // Counts down, so that the newest rate comes first: at second 12 the rates of the seconds 12
    // to 3 are listed.
    for (unsigned second = seconds + 1; second-- > 0;) {
        // sway of a fifth adds 14 to 26 per cent, so a usual rate of 35000000 gives 39.9 to 44.1
        // million before the limit.
        const unsigned rate = std::min(most, way.usualRate + sway(way.usualRate / 5, second + way.bit));
        sum += rate;
        // The sum goes on to second 0 for the total average, while recentSum stays at the last
        // rate listed. In the first seconds there are fewer than ten rates, hence the division by
        // their number.
        if (rates.size() == recent) continue;
        rates.push_back(rate);
        times.push_back(second);
        recentSum = sum;
    }
    return {way.rates(rates), way.times(times), way.recentAverage(recentSum / rates.size()),
            way.totalAverage(sum / (seconds + 1))};
}

// Runs for a minute.
void testBandwidth(const nv::message& arguments, unsigned seconds, nv::message& report) {
    constexpr TestDirection sending{512, 35'000'000, {36}, {1}, {4}, {52}, {53}};
    constexpr TestDirection receiving{256, 78'000'000, {37}, {11}, {14}, {62}, {63}};
    constexpr Number state{20}, lostPackets{72};
    constexpr unsigned running = 5, done = 8;
    const bool isOver = seconds >= minute;
    // Polls after the end repeat the figures of the last second.
    seconds = std::min(seconds, minute);
    report = Fields{measure(sending, arguments, seconds), measure(receiving, arguments, seconds),
                    lostPackets(seconds / 4), state(isOver ? done : running), finished(isOver)};
}

// Profile

vector<Fields> tasksOn(unsigned processorNumber, unsigned seconds) {
    constexpr Text name{1};
    constexpr Number usage{2}, processor{3}; // usage is in tenths of a per cent
    const std::pair<const char*, unsigned> tasks[] = {{"ethernet", 62},   {"firewall", 48}, {"queuing", 25},
                                                      {"management", 15}, {"dns", 5},       {"idle", 0}};
    vector<Fields> all;
    // Starts at 1000, the whole processor. "idle" must stay last, as it takes what the others
    // leave; they use about 201 at most, so `left` can't fall below 0. The ids of processor 0 are
    // 7 to 12, those of processor 1 are 13 to 18.
    unsigned left = 1000, number = (processorNumber + 1) * std::size(tasks);
    for (const auto& [called, usual] : tasks) {
        const unsigned share = usual ? sway(usual, seconds + number) : left;
        left -= share;
        all.push_back({id(++number), name(called), processor(processorNumber), usage(share)});
    }
    return all;
}

// The argument is eachProcessor, total, or a processor's id, which is its number plus 1.
void profile(const nv::message& arguments, unsigned seconds, nv::message& report) {
    constexpr unsigned eachProcessor = 0xFFFFFFFE, total = 0xFFFFFFFD, processors = 2;
    // Without an argument, the total is shown. An id above 2 that is neither of the two special
    // values gives an empty list.
    const unsigned wanted = arguments.getU32(1, total);
    vector<Fields> all;
    if (wanted == total) all = tasksOn(noID, seconds);
    for (unsigned number = 0; number < processors; ++number)
        if (wanted == eachProcessor || wanted == number + 1)
            for (const Fields& task : tasksOn(number, seconds)) all.push_back(task);
    rows.set(report, all);
}

// Servers and settings

// clang-format off
void addTestServer(DemoRouter& router) {
    constexpr Flag enabled{1}, authenticates{2};
    constexpr Number firstPort{3}, mostSessions{5};
    router.add({.path = {29, 1}, .name = "test server", .kind = Section::item}, {
        {enabled, authenticates, firstPort(2000), mostSessions(100)},
    });

    constexpr Address address{30};
    constexpr Address6 address6{46};
    constexpr Number protocol{31}, direction{32};
    constexpr Text user{33};
    // The directions are the bits from testBandwidth: `both` is 512 + 256.
    enum : unsigned { udp, tcp, receive = 256, both = 768 };
    router.add({.path = {29, 1}, .name = "test session", .access = Section::removable}, {
        {address("198.51.100.30"),  protocol(tcp), direction(both),    user("admin")},
        {address6("2001:db8:1::2"), protocol(udp), direction(receive), user("guest")},
    });
}

void addMacServers(DemoRouter& router) {
    constexpr Number interface{1};
    constexpr unsigned all = 0;
    // The default entry for all interfaces is disabled here, which leaves bridge1; the access
    // server below keeps its default on.
    router.add({.path = {15, 1}, .name = "mac telnet server"}, {{interface(all), isDefault, disabled}, {interface(bridge1)}});
    router.add({.path = {2, 1}, .name = "mac access server"},  {{interface(all), isDefault}});

    constexpr Flag answersPings{1};
    router.add({.path = {18}, .name = "mac ping server", .kind = Section::item}, {{answersPings}});

    constexpr Mac source{2};
    // Static, so that the lambda can use it without a capture. The session's age is the uptime, as
    // if it had begun with the router.
    static constexpr Number age{3};
    const auto grow = [](unsigned, nv::message& session, unsigned uptime) { age.set(session, uptime); };
    router.add({.path = {15, 2}, .name = "mac session", .access = Section::readOnly, .update = grow}, {
        {interface(bridge1), source("02:00:00:00:10:14")},
    });
}

void addEmail(DemoRouter& router) {
    constexpr Address server{1};
    constexpr Address6 server6{12};
    constexpr Number port{7};
    static constexpr Text to{2}, from{3}, subject{4}, user{8}, password{9};
    constexpr unsigned sendCommand = 123;
    // Sends nothing but writes a line to the log. Recipient and subject come from the request, not
    // from the saved settings.
    const auto send = [](DemoRouter& router, Section&, const Request& request) {
        if (to.of(request.fields).empty()) return Answer{ERROR_FAILED, "the mail is to nobody"};
        router.log("mail \"" + subject.of(request.fields) + "\" sent to " + to.of(request.fields));
        return Answer{};
    };
    router.add({.path = {40}, .name = "email settings", .kind = Section::item, .commands = {{sendCommand, send}},
                .accept = keepingOneFamily({{server, server6}})}, {
        {server("192.0.2.25"), port(587), from("router@office.example"), user("router"), password("example")},
    });
}

void addTrafficMonitors(DemoRouter& router) {
    constexpr Number interface{7}, threshold{10}, trigger{11}, traffic{12};
    constexpr Text onEvent{9};
    enum : unsigned { transmitted = 1, received };
    enum : unsigned { above = 1, below };
    router.add({.path = {20, 49}, .name = "traffic monitor"}, {
        {listedName("line-full"), interface(ether1), traffic(received),    trigger(above), threshold(90'000'000),
         onEvent("log \"the line is full\""), comment("provider")},
        {listedName("lte-idle"),  interface(lte1),   traffic(transmitted), trigger(below), threshold(1000),
         onEvent("watch-provider"), disabled},
    });
}
// clang-format on

} // namespace

void addTools(DemoRouter& router) {
    enum : unsigned { pollTest = 1, startTest, stopTest };
    // The commands are given in the order start, poll, stop. The bandwidth test has numbers of its
    // own for them: 2, 1 and 3.
    router.tools.push_back({{22}, CMD_START, CMD_GETALL, CMD_CANCEL, ping});
    router.tools.push_back({{26}, CMD_START, CMD_GETALL, CMD_CANCEL, traceRoute});
    router.tools.push_back({{49}, CMD_START, CMD_GETALL, CMD_CANCEL, profile});
    router.tools.push_back({{29}, startTest, pollTest, stopTest, testBandwidth});
    for (auto add : {addTorch, addSniffer, addGraphing, addGenerator, addTestServer, addMacServers, addEmail,
                     addTrafficMonitors})
        add(router);
}

} // namespace sample
