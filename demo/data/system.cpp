// The router itself: its name, clock and resources, and what restarts it.
#include <cstdlib>

#include "demo/data/office.h"

namespace sample {
namespace {

// The clock

const Path clockPath{24, 0}, zonePath{24, 7};
// time and date get the same value, seconds that include the offset. setClock takes only the time
// of day from the one and only the day from the other.
constexpr Number time{30}, date{31}, offset{27}, manualOffset{18}, dstDelta{23}, dstStart{24}, dstEnd{25};
constexpr Text zoneName{26};
constexpr Flag isDst{22};
// `ahead` is how far the clock is ahead of now(), without the zone's offset, so that a change of
// zone leaves it alone.
constexpr Number ahead{0x7f00}, zoneOffset{0x7f01}; // private fields that no menu knows

// The sum is unsigned and wraps, which makes negative offsets work: -18000 is stored as a huge
// number, and adding it takes five hours off.
void moveClock(unsigned, nv::message& clock, unsigned) {
    const unsigned local = now() + ahead.of(clock) + offset.of(clock);
    clock.merge(Fields{time(local), date(local)});
}

// A client may send the time that it shows with every save. Only a time that differs from the clock by more
// than the tolerance counts as set by the user.
Answer setClock(DemoRouter& router, Section&, unsigned, nv::message& clock) {
    constexpr int tolerance = 3; // seconds
    Section& zones = *router.objects.find(zonePath, false);
    // The lookup comes before any change, so an unknown zone leaves the message as it was.
    const unsigned zone = zones.find(listedName(zoneName.of(clock)));
    if (zone == noID) return {ERROR_FAILED, "no such time zone"};

    // Joins the midnight of `date` with the time of day of `time`. With 86400 seconds in a day,
    // date 1000000 and time 3600 give 950400 + 3600 = 954000.
    const unsigned wanted = date.of(clock) - date.of(clock) % day + time.of(clock) % day;
    const bool isManual = zoneName.of(clock) == "manual";
    // Only the manual zone has daylight saving time. The start belongs to it, the end doesn't. The
    // flag must be set before the offset, which reads it: with the values from addClock, the
    // offset is two hours inside the period and one hour outside.
    isDst.set(clock, isManual && dstStart.of(clock) <= wanted && wanted < dstEnd.of(clock));
    offset.set(clock, isManual ? manualOffset.of(clock) + isDst.of(clock) * dstDelta.of(clock)
                               : zoneOffset.of(zones.get(zone).fields));
    // The cast to int turns the wrapped difference into a signed one, so a clock set back counts
    // as well. `ahead` is taken with the new offset, so that moveClock adds both up to `wanted`
    // again. Within the tolerance `ahead` stays, and a new zone just shifts the time shown.
    if (std::abs(int(wanted - router.getTime())) > tolerance)
        ahead.set(clock, wanted - offset.of(clock) - now());
    return {};
}

// The time client asks every so often, and is always answered.
void moveTimeClient(unsigned, nv::message& client, unsigned uptime) {
    constexpr Number pollInterval{102}, lastUpdate{106};
    constexpr unsigned period = 64;
    // The last update is the start of the current period, times 100: an uptime of 200 gives 192
    // and thus 19200.
    client.merge(Fields{pollInterval(period), lastUpdate((uptime - uptime % period) * 100)});
}

// clang-format off
void addClock(DemoRouter& router) {
    const auto zone = [](const char* name, int minutes) { return Fields{listedName(name), zoneOffset(minutes * 60)}; };
    // "manual" must be in this list, because setClock looks up every name here first. Its offset
    // of 0 isn't used; manualOffset takes its place.
    router.add({.path = zonePath, .name = "time zone", .access = Section::readOnly}, {
        zone("manual", 0), zone("UTC", 0), zone("Africa/Nairobi", 180), zone("America/Bogota", -300), zone("America/Phoenix", -420),
        zone("Asia/Kolkata", 330), zone("Asia/Tokyo", 540), zone("Atlantic/Reykjavik", 0), zone("Australia/Brisbane", 600),
    });
    // now() / day * day is the last midnight, so the period of daylight saving time starts 90 days
    // after it, at two o'clock, and isn't running yet.
    router.add({.path = clockPath, .name = "clock", .kind = Section::item, .update = moveClock, .accept = setClock}, {
        {zoneName("UTC"), offset(0), isDst(false), manualOffset(hour), dstDelta(hour),
         dstStart(now() / day * day + 90 * day + 2 * hour), dstEnd(now() / day * day + 300 * day + 3 * hour)},
    });

    constexpr Flag enabled{4};
    constexpr Number mode{1}, lastBadPacket{107};
    // `primary` and `learned` can share the number 2, since `learned` is used only in the nested
    // records of learnedServers.
    constexpr Address primary{2}, learned{2}, active{103}, updatedFrom{104}, badFrom{105};
    constexpr Address secondary4{5};
    constexpr Address6 primary6{10}, secondary{11}, learned6{6};
    constexpr NestedList learnedServers{8};
    constexpr BigNumber adjustment{101};
    constexpr Text badReason{108};
    router.add({.path = {24, 9}, .name = "time client", .kind = Section::item, .update = moveTimeClient,
                .accept = keepingOneFamily({{primary, primary6}, {secondary4, secondary}})}, {
        {enabled, mode(0), primary("198.51.100.123"), secondary("2001:db8::123"),
         learnedServers({learned("203.0.113.1"), learned6("2001:db8:1::1")}),
         active("198.51.100.123"), updatedFrom("198.51.100.123"), adjustment(1482),
         badFrom("203.0.113.1"), lastBadPacket(1200), badReason("server-not-synchronized")},
    });
}
// clang-format on

// Resources

constexpr Number load{9};

// All figures follow from the uptime, so the same second gives the same picture. Free memory falls
// by 100 a second from 90000 and starts again each minute. The load stays between 3 and 25: after
// 125 seconds it is 3 + 625 % 23 = 7.
void moveResources(const DemoRouter::Board& board, nv::message& object, unsigned seconds) {
    constexpr Number uptime{1}, freeMemory{3};
    constexpr BigNumber sectorWrites{20}, allSectorWrites{19};
    constexpr Text architecture{26}, boardName{25};
    object.merge(Fields{uptime(seconds), freeMemory(90000 - seconds % 60 * 100), load(3 + seconds * 5 % 23),
                        sectorWrites(seconds / 10), allSectorWrites(482113 + seconds / 10),
                        architecture(board.architecture), boardName(board.name)});
}

void moveProcessor(unsigned id, nv::message& object, unsigned uptime) {
    constexpr Number interrupts{31}, disk{32};
    // The id shifts the sequence, so that the two processors differ. The result lies between 2 and
    // 24, and the shares for interrupts and disk below are parts of it.
    const unsigned busy = 2 + (id + uptime * 5) % 23;
    object.merge(Fields{load(busy), interrupts(busy / 3), disk(busy / 10)});
}

// clang-format off
void addResources(DemoRouter& router) {
    constexpr Text processor{4}, version{22};
    constexpr Number processors{24}, frequency{5}, memory{2}, badBlocks{23};
    // An update function isn't handed the router, so this one holds a reference to it, and the
    // router must outlive the section. The board is read at each update, not once here.
    const auto move = [&router](unsigned, nv::message& object, unsigned uptime) { moveResources(router.board, object, uptime); };
    router.add({.path = {24, 2}, .name = "resources", .kind = Section::item, .access = Section::readOnly, .update = move}, {
        // FileStore::showDisk adds the disk's fields.
        {processor("Demo CPU"), processors(2), frequency(680), memory(131072), badBlocks(1), version("6.0")},
    });
    // Has the same path as the resources, but those are a single item and this is a list.
    router.add({.path = {24, 2}, .name = "processor", .access = Section::readOnly, .update = moveProcessor}, {
        {listedName("cpu0")}, {listedName("cpu1")},
    });
}
// clang-format on

// Commands to the router as a whole

Answer reboot(DemoRouter& router, Section&, const Request& request) {
    router.log("router is restarted by " + request.session.user);
    router.reboot();
    return {};
}

Answer reset(DemoRouter& router, Section&, const Request& request) {
    constexpr Flag keepsUsers{1};
    // `keep` is copied, because the work is handed to reboot and must not depend on the request.
    router.reboot([&router, keep = keepsUsers.of(request.fields)] {
        const Path userPath{13, 1}, groupPath{13, 2};
        // Both sections are copied whole before the reset changes them. Afterwards they are looked
        // up again, so no pointer from before the reset is used.
        const Section users = *router.objects.find(userPath, false);
        const Section groups = *router.objects.find(groupPath, false);
        router.resetConfiguration();
        if (!keep) return router.forgetPasswords();
        *router.objects.find(userPath, false) = users;
        *router.objects.find(groupPath, false) = groups;
    });
    return {};
}

Answer makeSupportFile(DemoRouter& router, Section&, const Request& request) {
    constexpr Text fileName{1};
    constexpr unsigned duration = 2000; // milliseconds
    const string name = fileName.of(request.fields);
    // Checked now, so that a bad name fails at once, and again in the timer, because the files can
    // change in the two seconds between. If the second check fails, nothing is written.
    if (!router.files->canPut(name)) return {ERROR_FAILED, "bad file name"};
    router.after(duration, [&router, name] {
        if (router.files->canPut(name))
            router.files->put(name, "All is well with a router that is only shown.\n");
    });
    return {.delay = duration};
}

// clang-format off
void addRestarts(DemoRouter& router) {
    // The values are 5, 6, 7, 9 and 10. Shutdown and downgrade share the handler of reboot, so
    // they restart the router and log it in the same words.
    enum : unsigned { rebootCommand = 5, shutdown, resetCommand, downgrade = 9, supportFile };
    constexpr unsigned write = DemoRouter::writePolicy, restart = DemoRouter::rebootPolicy;
    router.add({.path = {24}, .kind = Section::commandsOnly, .commands = {
        {rebootCommand, reboot, restart}, {shutdown, reboot, restart}, {downgrade, reboot, restart | write},
        {resetCommand, reset, restart | write}, {supportFile, makeSupportFile, write},
    }});

    constexpr Flag timer{1}, makesSupportFile{5}, sendsIt{6};
    constexpr Address watched{2}, mailServer{9};
    constexpr Address6 watched6{10};
    constexpr Number firstPing{4};
    constexpr Text to{7}, from{8};
    router.add({.path = {75, 1}, .name = "watchdog", .kind = Section::item,
                .accept = keepingOneFamily({{watched, watched6}})}, {
        {timer, watched("203.0.113.1"), firstPing(5 * minute * 100), makesSupportFile, sendsIt,
         to("admin@office.example"), from("router@office.example"), mailServer("192.0.2.25")},
    });
}
// clang-format on

} // namespace

void addSystem(DemoRouter& router) {
    constexpr Text name{12}, version{13};
    // The version is given in addResources too; the two must agree.
    router.add({.path = {24, 1}, .name = "identity", .kind = Section::item},
               {{name("Demo"), version("6.0")}});
    router.add({.path = {17}, .name = "action", .access = Section::readOnly}); // the history fills it
    for (auto add : {addClock, addResources, addRestarts, addHardware, addScripts, addPackages, addStores,
                     addNestivo, addCertificates, addRadius})
        add(router);
}

} // namespace sample

unsigned DemoRouter::getTime() {
    using namespace sample;
    // Without a clock section, the plain now() is the answer. The name is qualified below because
    // the C library has a `time` as well.
    Section* clock = objects.find(clockPath, true);
    return clock ? sample::time.of(clock->get(itemID).fields) : now();
}
