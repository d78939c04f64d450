// What the router graphs, and the series that it has kept.
#include "demo/data/tools.h"

namespace sample {
namespace {

// From 0 up to the height and down again, once in each period.
unsigned swell(unsigned moment, unsigned period, unsigned height) {
    const unsigned phase = moment % period;
    return 1ull * height * std::min(phase, period - phase) / (period / 2);
}

// Fills the graph's four series. A sample is an uptime followed by a value for each curve. Most samples are
// older than the last boot, so their uptimes are negative. Values rise and sink with the time of day and of
// the year; with isSteady, as for the memory in use, only a tenth of the value does.
void fillSeries(nv::message& graph, unsigned uptime, const vector<unsigned>& peaks, bool isSteady = false) {
    constexpr struct {
        Numbers field;
        unsigned step, count;
    } periods[] = {
        {{91}, 5 * minute, 288}, {{92}, 30 * minute, 336}, {{93}, 2 * hour, 360}, {{94}, day, 365}};
    if (uptime == 0) return;
    for (const auto& [field, step, count] : periods) {
        vector<unsigned> words;
        for (unsigned back = count; back-- > 0;) {
            const unsigned stamp = uptime - uptime % step - back * step;
            const unsigned moment = stamp + 400 * day + 14 * hour;
            const unsigned percent = 12 + swell(moment, day, 48) + swell(moment, 120 * day, 16);
            words.push_back(stamp);
            for (unsigned peak : peaks) {
                const unsigned value = sway(1ull * peak * percent / 100, stamp + peak);
                words.push_back(isSteady ? peak * 9 / 10 + value / 10 : value);
            }
        }
        field.set(graph, words);
    }
}

void fillTraffic(unsigned id, nv::message& graph, unsigned uptime) {
    fillSeries(graph, uptime, {60'000'000 / id, 18'000'000 / id});
}

enum : unsigned { processor = 1, memory, disk };

void fillResource(unsigned id, nv::message& graph, unsigned uptime) {
    const unsigned peak = id == processor ? 45 : id == memory ? 47'000 : 26'000; // per cent, KiB
    fillSeries(graph, uptime, {peak}, id != processor);
}

} // namespace

// clang-format off
void addGraphing(DemoRouter& router) {
    constexpr Number storeEvery{1};
    constexpr unsigned hourly = 2;
    router.add({.path = {25, 10}, .name = "graphing settings", .kind = Section::item}, {{storeEvery(hourly)}});

    constexpr Address network{1}, mask{2};
    constexpr Address6 network6{5};
    constexpr Number subject{4}, prefixLength{6};
    constexpr Flag onDisk{3}, allowsTarget{10};
    const Fields office{network("192.0.2.0"), mask("255.255.255.0")}, office6{network6("2001:db8:1::"), prefixLength(64)};
    const auto accept = keepingOneFamily({{network, network6}});
    router.add({.path = {25, 3}, .name = "interface graphing rule", .accept = accept}, {
        {subject(ether1), office, onDisk}, {subject(bridge1), office6, onDisk}, {subject(vlan10), office, onDisk(false)},
    });
    router.add({.path = {25, 2}, .name = "queue graphing rule", .accept = accept}, {
        {subject(officeQueue), office, onDisk, allowsTarget}, {subject(guestsQueue), office6, onDisk, allowsTarget(false)},
    });
    router.add({.path = {25, 5}, .name = "resource graphing rule", .accept = accept}, {{office, onDisk}});

    // A graph has the id of the interface, queue or resource that it shows.
    constexpr unsigned access = Section::readOnly;
    router.add({.path = {25, 4}, .access = access, .update = fillTraffic},  {{id(ether1)}, {id(bridge1)}, {id(vlan10)}});
    router.add({.path = {25, 1}, .access = access, .update = fillTraffic},  {{id(officeQueue)}, {id(guestsQueue)}});
    router.add({.path = {25, 6}, .access = access, .update = fillResource}, {{id(processor)}, {id(memory)}, {id(disk)}});
}
// clang-format on

} // namespace sample
