// The router itself: its name, clock, resources, scripts and ports.
#include "demo/data/office.h"

namespace sample {
namespace {

constexpr Number load{9};

void moveClock(unsigned, nv::message& object, unsigned) {
    constexpr Number time{30}, date{31};
    object.merge(Fields{time(now()), date(now())});
}

void moveResources(unsigned, nv::message& object, unsigned seconds) {
    constexpr Number uptime{1}, freeMemory{3};
    constexpr BigNumber sectorWrites{20};
    object.merge(Fields{uptime(seconds), freeMemory(90000 - seconds % 60 * 100), load(3 + seconds * 5 % 23),
                        sectorWrites(seconds / 10)});
}

void moveProcessor(unsigned id, nv::message& object, unsigned uptime) {
    load.set(object, (id + uptime * 5) % 23);
}

// clang-format off
void addIdentity(DemoRouter& router) {
    constexpr Text name{12}, version{13}, zoneName{26};
    constexpr Number offset{27};
    router.add({.path = {24, 1}, .name = "identity", .kind = Section::item}, {{name("Demo"), version("6.0")}});
    router.add({.path = {24, 0}, .name = "clock", .kind = Section::item, .update = moveClock}, {{zoneName("UTC"), offset(0)}});
}

void addResources(DemoRouter& router) {
    constexpr Text processor{4}, architecture{26}, board{25}, version{22};
    constexpr Number processors{24}, frequency{5}, memory{2}, freeDisk{11}, disk{10};
    router.add({.path = {24, 2}, .name = "resources", .kind = Section::item, .access = Section::readOnly, .update = moveResources}, {
        {processor("Demo CPU"), processors(2), frequency(680), memory(131072), freeDisk(40000), disk(65536),
         architecture("mipsbe"), board("Demo Office"), version("6.0")},
    });
    router.add({.path = {24, 2}, .name = "processor", .access = Section::readOnly, .update = moveProcessor}, {
        {listedName("cpu0")}, {listedName("cpu1")},
    });
}

void addScripts(DemoRouter& router) {
    constexpr Text name{102}, owner{103}, source{101};
    constexpr Number policies{113}, runs{109};
    router.add({.path = {48, 101}, .name = "script"}, {
        {name("backup"), owner("admin"), policies(0xc0), runs(12), source("save backup nightly")},
    });
}

void addPorts(DemoRouter& router) {
    constexpr Text name{1}, usedBy{2};
    constexpr Number channels{23}, baudRate{3}, dataBits{4}, parity{5}, stopBits{6}, flowControl{7};
    router.add({.path = {52, 1}, .name = "port"}, {
        {name("serial0"), usedBy("Serial Console"), channels(1), baudRate(115200), dataBits(1), parity(0), stopBits(1), flowControl(2)},
    });
}
// clang-format on

} // namespace

void addSystem(DemoRouter& router) {
    for (auto add : {addIdentity, addResources, addScripts, addPorts}) add(router);
    router.add({.path = {17}, .name = "action", .access = Section::readOnly}); // the history fills it
}

} // namespace sample
