// What the board has: devices, sensors, lights and serial ports. This includes the objects that the client
// asks for only on an "x86".
#include "demo/data/office.h"

namespace sample {
namespace {

// Describes the board as sections of mostly fixed rows, with one add function for each group and
// addHardware to call them. Two functions work out values from the uptime instead: countInterrupts
// makes counters that grow, and readSensors makes readings that swing. loadDriver checks a driver
// that is being loaded and names it after its type. The two port ids here tie sections together:
// the ports themselves, the special login, the remote ports and the consoles refer to them, so
// their values must stay in step.
constexpr unsigned serial0 = 1, usb1 = 2;

// The count grows with the uptime and is smaller for higher ids: at uptime 100, id 2 has 100 * 310
// / 2 = 15500. The id must not be 0, since it divides.
void countInterrupts(unsigned id, nv::message& interrupt, unsigned uptime) {
    constexpr Number count{16}, activeProcessor{17}, processor{18};
    const unsigned chosen = processor.of(interrupt);
    // noID means that the router chooses, and then the id's lowest bit picks processor 0 or 1. A
    // processor set by the user is reported as it is.
    interrupt.merge(Fields{count(uptime * 310 / id), activeProcessor(chosen == noID ? id % 2 : chosen)});
}

void readSensors(unsigned, nv::message& health, unsigned uptime) {
    constexpr Number voltage{13}, temperature{14}, power{16}, processorTemperature{17}, current{18},
        fanSpeed{19};
    // Moves one step every 3 seconds through 0, 1, 2, 3 and back to 0. At uptime 10 it is 3, which
    // gives voltage 242, current 295, power 70 and fan speed 3990.
    const unsigned swing = uptime / 3 % 4;
    // These field numbers differ from those of the fixed row in addHealth, so neither set replaces
    // the other. processorTemperature exists in both: number 17 here runs from 47 to 50, number 6
    // there holds 47500, so the two are on different scales.
    health.merge(Fields{voltage(239 + swing), temperature(36), processorTemperature(47 + swing),
                        current(280 + 5 * swing), power(67 + swing), fanSpeed(3900 + 30 * swing)});
}

// clang-format off
void addPci(DemoRouter& router) {
    constexpr Text device{1}, name{2}, vendor{3}, vendorID{4}, deviceID{5}, category{7};
    constexpr Number interrupt{6};
    // Both lists hold pairs of first and last address. The wireless card has one memory range of
    // 64 KiB, and two port ranges of 64 and 8 ports.
    constexpr Numbers memory{10}, ports{11};
    const Fields ours{vendor("Demo Devices"), vendorID("0xfff0")};
    router.add({.path = {24, 5}, .name = "PCI device", .access = Section::readOnly}, {
        {ours, device("00:00.0"), name("Host Bridge"),   category("Bridge"),             deviceID("0x0001")},
        {ours, device("00:12.0"), name("Wireless Card"), category("Network controller"), deviceID("0x0029"), interrupt(48),
         memory({0x10000000, 0x1000ffff}), ports({0xe000, 0xe03f, 0xe100, 0xe107})},
    });
}

void addUsb(DemoRouter& router) {
    constexpr Text device{1}, vendor{2}, name{3}, serial{4}, speed{5}, version{7}, vendorID{8}, deviceID{9};
    constexpr Number ports{6};
    // Shared by the three devices, so a row states just what is its own. The controller's two
    // ports match the two devices listed after it.
    const Fields ours{vendor("Demo Devices"), vendorID("0xfff0"), speed("480M"), version("2.00")};
    router.add({.path = {24, 6}, .name = "USB device", .access = Section::readOnly}, {
        {ours, device("1:1"), name("Host Controller"), serial("usb-host"), deviceID("0x0002"), ports(2)},
        {ours, device("1:2"), name("Flash Disk"),      serial("D0451207"), deviceID("0x0103"), ports(0)},
        {ours, device("1:3"), name("Modem"),           serial("M0000815"), deviceID("0x0207"), ports(0)},
    });
}

void addInterrupts(DemoRouter& router) {
    constexpr Number number{13}, processor{18}, interface{1};
    // A user of an interrupt is either an interface, given by id, or some other device, given by
    // name.
    constexpr NestedList users{15};
    constexpr Text other{2};
    // The value that countInterrupts tests for; any other value is taken as a processor's number.
    constexpr unsigned automatic = noID;
    router.add({.path = {20, 57}, .name = "interrupt", .access = Section::editable, .update = countInterrupts}, {
        {number(4),  processor(automatic), users({interface(ether1)})},
        {number(5),  processor(1),         users({interface(ether2), interface(ether3)})},
        {number(19), processor(automatic), users({other("serial"), other("usb")})},
    });
    // Rows here have the ids of the interfaces that they steer, not ids of their own.
    router.add({.path = {20, 58}, .name = "packet steering", .access = Section::editable}, {
        {id(ether1), disabled(false)}, {id(ether2), disabled(false)}, {id(ether3), disabled},
    });
    constexpr Flag singleProcessor{1};
    router.add({.path = {24, 10}, .name = "hardware", .kind = Section::item}, {singleProcessor(false)});
}

void addHealth(DemoRouter& router) {
    constexpr Number sensors{15}, fanMode{11}, usedFan{10}, activeFan{12};
    constexpr Number core{1}, threeVolts{2}, fiveVolts{3}, twelveVolts{4}, chipTemperature{5}, processorTemperature{6}, boardTemperature{7};
    constexpr Numbers voltages{38}, temperatures{39}, fanSpeeds{40};
    constexpr Flag watching{8};
    router.add({.path = {12, 1}, .name = "health", .kind = Section::item, .update = readSensors}, {
        {sensors(0xff), fanMode(1), usedFan(1), activeFan(1), watching,
         core(1248), threeVolts(3312), fiveVolts(5041), twelveVolts(12096),
         chipTemperature(38000), processorTemperature(47500), boardTemperature(35250),
         voltages({1232, 3296}), temperatures({41000, 36000}), fanSpeeds({2410000})},
    });
}

void addLeds(DemoRouter& router) {
    constexpr Text name{1};
    // These ids are what the triggers below name in their nested lists. A trigger may drive
    // several lights, as the modem's signal does with led2 and led3.
    enum : unsigned { userLed = 1, led1, led2, led3 };
    router.add({.path = {118, 1}, .name = "LED", .access = Section::readOnly}, {
        {id(userLed), name("user-led")}, {id(led1), name("led1")}, {id(led2), name("led2")}, {id(led3), name("led3")},
    });

    constexpr Number kind{2}, led{3}, interface{4}, threshold{5};
    constexpr NestedList leds{7};
    enum : unsigned { interfaceActivity = 4, modemSignal = 6, flashAccess };
    router.add({.path = {118, 2}, .name = "LED trigger"}, {
        {kind(interfaceActivity), interface(ether1), leds({led(led1)}), isDefault},
        {kind(flashAccess), leds({led(userLed)})},
        {kind(modemSignal), threshold(-91), leds({led(led2), led(led3)}), disabled},
    });
}

void addPorts(DemoRouter& router) {
    // Field numbers count within one section, so name and directory can both be 1: the first
    // belongs to the ports, the second to the firmware item.
    constexpr Text name{1}, usedBy{2}, directory{1};
    constexpr Number channels{23}, baudRate{3}, dataBits{4}, parity{5}, stopBits{6}, flowControl{7};
    router.add({.path = {52, 1}, .name = "port", .access = Section::editable | Section::removable}, {
        {id(serial0), name("serial0"), usedBy("Serial Console"), channels(1), baudRate(115200), dataBits(1), parity(0), stopBits(1), flowControl(2)},
        {id(usb1),    name("usb1"),    usedBy("Remote Access"),  channels(3), baudRate(9600),   dataBits(0), parity(2), stopBits(2), flowControl(1)},
    });
    router.add({.path = {6, 1}, .name = "firmware", .kind = Section::item}, {directory("firmware")});

    constexpr Text user{209};
    constexpr Number port{204};
    router.add({.path = {48, 4}, .name = "special login"}, {{user("helper"), port(usb1)}});
}

void addRemoteAccess(DemoRouter& router) {
    constexpr Number port{1}, tcpPort{5}, protocol{6}, remotePort{11}, channel{14};
    constexpr Address local{2}, firstAllowed{3}, lastAllowed{4}, remote{10};
    constexpr Flag hasLocal{7}, active{8}, busy{9}, logging{12};
    constexpr Text logFile{13};
    // Both rows offer the same port to the same address range and differ in channel and TCP port.
    // Channels 0 and 1 fit the 3 channels that addPorts gives usb1.
    const Fields fromTheOffice{port(usb1), firstAllowed("192.0.2.0"), lastAllowed("192.0.2.255")};
    // The first row has a client, so it is active and carries the remote address and port; that
    // address lies in the allowed range. The second has none and is marked busy. hasLocal tells
    // whether a local address is set.
    router.add({.path = {83, 1}, .name = "remote port"}, {
        {fromTheOffice, channel(0), hasLocal, local("192.0.2.1"), tcpPort(2217), protocol(1), logFile("modem"),
         remote("192.0.2.10"), remotePort(50412), active, logging},
        {fromTheOffice, channel(1), hasLocal(false), tcpPort(2218), protocol(0), busy},
    });
}

void addConsoles(DemoRouter& router) {
    // The first two numbers belong to the console, the last two to the screen item, which is why 1
    // and 2 occur twice. A console on a serial port has noID as its virtual console.
    constexpr Number port{1}, virtualConsole{2}, lineCount{1}, blankInterval{2};
    constexpr Text terminal{3};
    constexpr Flag used{5};
    router.add({.path = {37, 1}, .name = "console"}, {{port(serial0), virtualConsole(noID), terminal("vt102"), used}});
    router.add({.path = {37, 2}, .name = "screen", .kind = Section::item}, {{lineCount(2), blankInterval(10)}});
}

// A driver that a user loads is named for its type.
constexpr Text driverName{1028}, typeName{1024};
constexpr Number driverType{1027};
// Drivers and driver types share the path {6}, and this list command tells the two sections apart.
// Without it, a lookup by path could not say which one is meant.
constexpr unsigned listTypes = 1024;

// Looks up the driver's type by id and copies the type's name over whatever name was sent: type
// 0x101 becomes "isdn-card". Without a known type, a new driver is refused, but one already in the
// list passes, so that the built-in drivers, which have no type, can still be changed. The section
// of types must exist by the time this runs.
Answer loadDriver(DemoRouter& router, Section& drivers, unsigned id, nv::message& driver) {
    const ObjectState type = router.objects.findFor(drivers.path, listTypes)->get(driverType.of(driver));
    if (type.exists) driverName.set(driver, typeName.of(type.fields));
    return type.exists || drivers.has(id) ? Answer{} : Answer{ERROR_FAILED, "no such driver"};
}

void addDrivers(DemoRouter& router) {
    constexpr Number ports{1024}, interrupt{1025}, memory{1026}, isdnProtocol{1030}, needs{1028};
    // isdnCard follows as 0x101. These are the ids of the type rows, and a driver's driverType
    // must hold one of them.
    enum : unsigned { networkCard = 0x100, isdnCard };
    router.add({.path = {6}, .name = "driver", .accept = loadDriver}, {
        {driverName("Demo Ethernet"), dynamic},
        {driverName("Demo USB Host"), dynamic},
        {driverName("isdn-card"), driverType(isdnCard), ports(0x340), interrupt(11), memory(0xd0000), isdnProtocol(1)},
    });
    router.add({.path = {6}, .name = "driver type", .listCommand = listTypes}, {
        {id(networkCard), typeName("network-card"), needs(0x3)},
        {id(isdnCard),    typeName("isdn-card"),    needs(0xf)},
    });
}
// clang-format on

} // namespace

// A new add function has to be listed here, or its sections never reach the router.
void addHardware(DemoRouter& router) {
    for (auto add : {addPci, addUsb, addInterrupts, addHealth, addLeds, addPorts, addRemoteAccess,
                     addConsoles, addDrivers})
        add(router);
}

} // namespace sample
