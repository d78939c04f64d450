// The table of everything that the demo router holds. A new menu adds its path here, with a column for each
// field and a few sample objects.
#include <cstdlib>
#include <ctime>

#include "base/macaddress.h"
#include "demo/objects.h"
#include "platform/sockets.h"

namespace {

using Column = Objects::Column;
constexpr unsigned nameField = 0xfe0010; // of lists that only supply names

unsigned toNumber(const char* text) { return std::strtoul(text, nullptr, 0); }
unsigned now() { return static_cast<unsigned>(std::time(nullptr)); }

Column text(unsigned field) {
    return {field,
            [](nv::message& object, unsigned field, const char* text) { object.setString(field, text); }};
}
Column number(unsigned field) {
    return {field, [](nv::message& object, unsigned field, const char* text) {
                object.setU32(field, toNumber(text));
            }};
}
Column flag(unsigned field) {
    return {field, [](nv::message& object, unsigned field, const char*) { object.setBool(field, true); }};
}
Column address(unsigned field) {
    return {field, [](nv::message& object, unsigned field, const char* text) {
                object.setU32(field, inet_addr(text));
            }};
}
Column mac(unsigned field) {
    return {field, [](nv::message& object, unsigned field, const char* text) {
                string2mac(text, object.rawRef(field), true);
            }};
}
Column numbers(unsigned field) { // with blanks between them
    return {field, [](nv::message& object, unsigned field, const char* text) {
                vector<unsigned>* numbers = object.u32ArrayRef(field);
                for (char* end; *text; text = *end ? end + 1 : end)
                    numbers->push_back(std::strtoul(text, &end, 0));
            }};
}
Column secondsAgo(unsigned field) {
    return {field, [](nv::message& object, unsigned field, const char* text) {
                object.setU32(field, now() - toNumber(text));
            }};
}

// What every interface has: name, kind, abilities, link number, MTU, running, MAC address, ARP. Behind it
// comes what its kind adds.
vector<Column> interfaceColumns(const vector<Column>& added) {
    vector<Column> columns{text(0x10006),   number(0x10001), number(0x10002), number(0x10004),
                           number(0x10064), flag(0x1000e),   mac(1001),       number(1002)};
    columns.insert(columns.end(), added.begin(), added.end());
    return columns;
}

// Traffic: each interface has a rate of its own that swells and sinks, and all it ever carried.
void moveTraffic(unsigned id, nv::message& object, unsigned uptime) {
    if (!object.getBool(0x1000e)) return; // not running
    const unsigned packets = id * 100 + uptime * 7 % 40;
    const unsigned long long total = 1ull * uptime * id * 120;
    object.setU32(0x100ca, uptime);
    for (unsigned direction : {0, 1}) { // received, sent
        const unsigned share = direction + 1;
        object.setU32(0x100cb + 2 * direction, packets / share);
        object.setU64(0x100d3 + direction, 8ull * packets * 600 / share);
        object.setU64(0x100fc + direction, total * 600 / share);
        object.setU64(0x100fe + direction, total / share);
    }
}

void moveClock(unsigned, nv::message& object, unsigned) {
    object.setU32(30, now());
    object.setU32(31, now());
}

void moveResources(unsigned, nv::message& object, unsigned uptime) {
    object.setU32(1, uptime);
    object.setU32(3, 90000 - uptime % 60 * 100); // free memory in KiB
    object.setU32(9, 3 + uptime * 5 % 23);       // processor load
    object.setU64(20, uptime / 10);              // sector writes since the start
}

void moveProcessor(unsigned id, nv::message& object, unsigned uptime) {
    object.setU32(9, (id + uptime * 5) % 23);
}

} // namespace

void fillTable(Objects& objects) {
    using enum Section::Kind;

    // Interfaces. Ethernet: speed, full duplex, link; comment
    const Path interfaces{20, 0};
    objects.add(interfaces, "interface", unordered,
                interfaceColumns({number(1010), flag(1012), number(1100), text(STD_DESCR)}),
                {{"ether1", "1", "0x32240", "2", "1500", "yes", "02:00:00:00:00:01", "1", "2", "yes", "1",
                  "provider"},
                 {"ether2", "1", "0x32240", "3", "1500", "yes", "02:00:00:00:00:02", "1", "2", "yes", "1"},
                 {"ether3", "1", "0x32240", "4", "1500", "", "02:00:00:00:00:03", "1", "2", "", "2"}});
    objects.add(interfaces, "interface", unordered, interfaceColumns({}),
                {{"bridge1", "12", "0x22200", "5", "1500", "yes", "02:00:00:00:00:02", "1"}});
    // VLAN: its number, the interface that carries it
    Section& section =
        objects.add(interfaces, "interface", unordered, interfaceColumns({number(2001), number(2002)}),
                    {{"vlan10", "30", "0x20240", "6", "1500", "yes", "02:00:00:00:00:02", "1", "10", "2"}});
    section.update = moveTraffic;
    section.commands = {2, 8, 1001}; // blink, reset the MAC address, reset the counters

    // IP addresses: address, network, netmask, interface, comment
    objects.add({20, 1}, "address", unordered,
                {address(1), address(2), address(3), number(10), text(STD_DESCR)},
                {{"203.0.113.7", "203.0.113.0", "255.255.255.0", "1"},
                 {"192.0.2.1", "192.0.2.0", "255.255.255.0", "4", "office"},
                 {"10.10.0.1", "10.10.0.0", "255.255.0.0", "5", "guests"}});

    // Names of packet, connection and routing marks, and of routing tables
    objects.add({20, 13}, "packet mark", unordered, {text(nameField)}, {{"voice"}, {"bulk"}});
    objects.add({20, 14}, "connection mark", unordered, {text(nameField)}, {{"voice"}});
    objects.add({44, 11}, "routing mark", unordered, {text(nameField)}, {{"provider2"}});
    objects.add({20, 36}, "routing table", unordered, {text(nameField)}, {{"main"}, {"provider2"}});

    // Queue types: name, kind (2 pfifo, 4 sfq), queue size, default
    objects.add({20, 10}, "queue type", unordered, {text(22), number(21), number(201), flag(0xfe000d)},
                {{"default", "2", "50", "yes"}, {"wireless", "4"}, {"short", "2", "10"}});

    // Identity: name, version
    objects.add({24, 1}, "identity", item, {text(12), text(13)}, {{"Demo", "6.0"}});

    // Clock: zone name, offset
    objects.add({24, 0}, "clock", item, {text(26), number(27)}, {{"UTC", "0"}}).update = moveClock;

    // Resources: processor, count, frequency, memory, free and total disk, architecture, board, version
    Section& resources = objects.add(
        {24, 2}, "resources", item,
        {text(4), number(24), number(5), number(2), number(11), number(10), text(26), text(25), text(22)},
        {{"Demo CPU", "2", "680", "131072", "40000", "65536", "mipsbe", "Demo Office", "6.0"}});
    resources.readOnly = true;
    resources.update = moveResources;
    Section& processors =
        objects.add({24, 2}, "processor", unordered, {text(nameField)}, {{"cpu0"}, {"cpu1"}});
    processors.readOnly = true;
    processors.update = moveProcessor;

    // The log: time, which log, text, topics. Then the names of topics and logs
    objects.add({3, 4}, "log entry", unordered, {secondsAgo(1), text(2), text(3), numbers(4)},
                {{"90", "memory", "router started", "1 4"},
                 {"85", "memory", "ether1 link up (speed 1Gbps, full duplex)", "5 4"},
                 {"60", "memory", "login failure for user root from 198.51.100.9 via ssh", "1 3"}});
    objects.add({3, 3}, "topic", unordered, {text(nameField)},
                {{"system"}, {"critical"}, {"error"}, {"info"}, {"interface"}});
    objects.add({3, 5}, "log", unordered, {text(1)}, {{"memory"}});

    // Policies, whose numbers are bits of the users' rights: number, name, alias, type
    objects.add({13, 3}, "policy", unordered, {number(STD_ID), text(1), text(2), number(3)},
                {{"1", "local", "local", "0"},
                 {"2", "telnet", "telnet", "0"},
                 {"3", "ssh", "ssh", "0"},
                 {"4", "ftp", "ftp", "0"},
                 {"5", "reboot", "reboot", "0"},
                 {"6", "read", "read", "0"},
                 {"7", "write", "write", "0"},
                 {"8", "policy", "policy", "0"},
                 {"14", "sensitive", "sensitive", "0"}});

    // Users: name, group, kind, comment. Groups: name, policies
    Section& users =
        objects.add({13, 1}, "user", unordered, {text(1), number(2), number(18), text(STD_DESCR)},
                    {{"admin", "1", "0", "system default user"}, {"guest", "2", "0"}});
    users.secrets = {29, 30};
    objects.add({13, 2}, "group", unordered, {text(1), number(2)}, {{"full", "0x41fe"}, {"read", "0x4e"}});

    // Scripts: name, owner, policies, run count, source
    objects.add({48, 101}, "script", unordered, {text(102), text(103), number(113), number(109), text(101)},
                {{"backup", "admin", "0xc0", "12", "save backup nightly"}});

    // Serial ports: name, used by, channels, baud rate, data bits, parity, stop bits, flow control
    objects.add({52, 1}, "port", unordered,
                {text(1), text(2), number(23), number(3), number(4), number(5), number(6), number(7)},
                {{"serial0", "Serial Console", "1", "115200", "1", "0", "1", "2"}});

    // What can cause an SNMP trap
    Section& traps = objects.add({34, 2}, "trap generator", unordered, {text(nameField)},
                                 {{"interfaces"}, {"start-trap"}});
    traps.readOnly = true;
    traps.listCommand = 100;

    // What was changed, by whom; history.cpp fills it
    objects.add({17}, "action", unordered).readOnly = true;
}
