// Traffic Generator: streams of packets, built from templates, that the router sends out of its ports. It
// runs until it is stopped, whether a window is open or not.
#include "menus/tools/generator.h"

#include "menus/menus.h"
#include "menus/shared/interfaces.h"
#include "menus/shared/matchers.h"

enum : unsigned { startGenerator = 1, stopGenerator };

static unsigned* rawTemplatePath() { return path(119, 6); }

// clang-format off
static constexpr MapEntry headers[] = {{1, "mac"}, {2, "vlan"}, {3, "ip"}, {4, "udp"}, {5, "raw"}, {}};

static SString& ownName() { return sstring("Name").id(0xfe0010_string) | nonEmpty; }

static SOpt& chosenPort(nv::bool_id used, nv::u32_id port) {
    return option("Port", used, senum().id(port) | values(generatorPortPath())) | width(80);
}

static CItem& settings() {
    return citem("Traffic Generator").path(119, 1) | title("Traffic Generator Settings") | with({
        snumber("Test ID").id(5_u32)                                  | range(0, 255),
        snumber("Latency Distribution Scale").id(2_u32)               | range(0, 28),
        snumber("Latency Distribution Samples").id(3_u32)             | readOnly,
        sstring("Latency Distribution Measure Interval").id(4_string) | readOnly,

        sdoit("Start") | command(startGenerator) | noObject,
        sdoit("Stop")  | command(stopGenerator) | noObject | endsRun,
        sbutton(),
        scontextMenu("Stats").open("Tools", "Traffic Generator Stats"),
        sbutton(),
        sstatusBar() | with({sbool("Running").id(1_bool)}),
    });
}

static CMap& ports() {
    return cmap("Ports").path(generatorPortPath()) | windowTitle("Traffic Generator Ports") | refetchEach | with({
        ownName()                       | width(80),
        senum("Interface").id(1_u32)    | values(ifacePath()) | width(100),
        senum("First Header").id(2_u32) | values(headers) | readOnly | optional | width(80),
        senable(), sinvalid(), sdynamic(),
    }) | named("Traffic Generator Port", "Name", "port");
}

static CMap& templates() {
    return cmap("Packet Templates").path(119, 9) | windowTitle("Traffic Generator Packet Templates") | with({
        stab("General"),
        ownName()                                 | width(120),
        smultiNumber("Header Stack").id(100_u32s) | of(senum() | values(headers)) | maxEntries(16) | width(100),
        chosenPort(316_bool, 216_u32),
        option("Interface", 317_bool, senum().id(217_u32) | values(ifacePath())) | width(100),
        sseparator(),
        senum("Assumed Port").id(416_u32)         | readOnly | optional | values(defenum(generatorPortPath(), noID, "none")),
        senum("Assumed Interface").id(417_u32)    | readOnly | optional | values(ifacePath()),
        scomment(),
    }) | named("Packet Template", "Name", "packet-template");
}

static CMap& rawTemplates() {
    constexpr unsigned specificByte = 2;
    return cmap("Raw Packet Templates").path(rawTemplatePath()) | windowTitle("Traffic General Raw Packet Templates") | with({
        ownName()                                    | width(120),
        chosenPort(11_bool, 10_u32),
        smultilineString("Header").id(2_string)      | lines(6) | characters(10) | width(100),
        snumber("Header Length").id(3_u32)           | readOnly | optional | def(-1) | width(45),
        senum("Data").id(4_u32)                      | values({"uninitialized", "random", "specific byte", "incrementing"}) | width(80),
        snumber("Data Byte").id(5_u32)               | range(0, 255) | hexadecimal | when("specbyte") | width(60),
        smultiNumber("IP Header Offset").id(8_u32s)  | of(snumber() | range(0, 65535)) | maxEntries(2) | width(80),
        smultiNumber("UDP Header Offset").id(9_u32s) | of(snumber() | range(0, 65535)) | maxEntries(1) | width(80),
        sdynamic(), scomment(),

        scond("specbyte").on("Data", createEqualPredicate(specificByte)),
    }) | named("Raw Packet Template", "Name", "packet-template");
}

static CMap& streams() {
    return cmap("Streams").path(119, 2) | windowTitle("Traffic Generator Streams") | with({
        ownName()                                    | width(100),
        senum("Default Port").id(11_u32)             | readOnly | optional | values(generatorPortPath()) | width(80),
        chosenPort(10_bool, 9_u32),
        snumber("ID").id(3_u32)                      | range(0, 15) | width(45),
        snumberRange("Packet Size").id(4_u32, 5_u32) | range(1, 65535) | def(1500, 1500) | width(80),
        snumber("MBPS").id(7_u32)                    | optional | width(50),
        snumber("PPS").id(6_u32)                     | optional | width(50),
        senum("Tx Template").id(8_u32)               | values(rawTemplatePath()) | width(100),
        senable(), sinvalid(),
    }) | named("Packet Stream", "Name", "str");
}

IService* trafficGeneratorService() {
    return CService("Tools", "Traffic Generator", "Traffic Generator", 500)
        .add(settings()).add(ports()).add(templates()).add(rawTemplates()).add(streams()).service();
}
// clang-format on
