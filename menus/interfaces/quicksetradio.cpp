// The left half of Quick Set: the networks in range and the link of a station, the radio and the clients of
// an access point.
#include "menus/interfaces/quickset.h"
#include "menus/interfaces/wireless.h"

// Signal strengths are negative, so the graphs add this number and show the height above -100 dB.
static constexpr unsigned signalLift = 100;
static constexpr unsigned notReported = noID; // as a default, so that a field that is absent shows nothing

// clang-format off
// Each sample is the router's uptime, and a value for each curve.
static SMultiNumber& signalSamples() { return smultiNumber().id(100_u32s) | of(sinteger()); }
static SNumber& decibels()           { return sinteger() | unit("dB"); }

static SGraph& signalColumn() {
    return sgraph("Signal Strength").model(signalSamples())
        .band(18, 245, 81, 21).band(25, 255, 152, 0).band(32, 137, 182, 109).band(39, 89, 209, 203).band(noID, 57, 178, 225)
        | valueOffset(signalLift) | valueRange(50) | width(85);
}

static SGraphBox& signalGraph() {
    return sgraphBox() | with({
        sgraph().model(signalSamples()).curve("Signal Strength", decibels()) | valueOffset(signalLift) | valueRange(50),
    });
}

SMessage& stationInfo() {
    return smessage() | with({
        stab("Info")                               | heading,
        smacAddress("WLAN MAC Address").id(20_raw) | readOnly,
        smacAddress("LAN MAC Address").id(21_raw)  | readOnly,
    });
}

static STable& networksInRange() {
    return stable().path(120, 2) | with({
        smacAddress("Address").id(1_raw) | width(110),
        sstring("SSID").id(2_string)     | width(60),
        stuple("Band")                   | separator(" ") | width(90) | with({
            senum("Band").id(18_u32) | values({{0, "2GHz-B"}, {2, "2GHz-B/G"}, {7, "2GHz-B/G/N"}, {3, "5GHz-A"}, {5, "5GHz-A/N"}}),
            senum("Channel Width").id(19_u32) | values(channelWidthNames()),
        }),
        senum("Protocol").id(101_u32)    | values(wirelessProtocolNames()) | width(45),
        snumber("Frequency").id(4_u32)   | width(40),
        sinteger("").id(6_u32)           | width(25),
        signalColumn(),
        sflag("privacy", 'P').id(7_bool),
        sflag("kestrune network", 'R').id(10_bool),
        // These hidden slots only carry their fields to the details below.
        snumber("privacy2").id(7_bool)   | hidden,
        snumber("wds").id(20_bool)       | hidden,
        snumber("bridge").id(21_bool)    | hidden,
    }) | withDetails({
        sstring("ssid").id(2_string)     | hidden | readOnly,
        sstring("ssid2").id(2_string)    | hidden | readOnly | def("unknown"), // the default keeps "nossid" false while no row is selected
        snumber("WPA").id(7_bool)        | hidden | readOnly,
        snumber("WDS").id(20_bool)       | hidden | readOnly,
        snumber("Bridge").id(21_bool)    | hidden | readOnly,
        signalGraph(),
        sseparator(),
        sstring("SSID").id(2_string)                    | when("nossid"),
        ssecret("WPA Password").id(nv::string_id(noID)) | when("wpa"),
        stoolbar() | with({
            quickSetButton("Connect").linkEdited("SSID", "SSID").linkEdited("WPA Password", "WPA Password")
                .link("WPA", "WPA").link("WDS", "WDS").link("Bridge", "Bridge") | when("ssid"),
        }),

        scond("ssid").on("SSID", createNotPredicate(createStringPredicate(""))).orOn("orssid"),
        scond("orssid").on("ssid", createNotPredicate(createStringPredicate(""))),
        scond("nossid").on("ssid2", createStringPredicate("")),
        scond("wpa").on("WPA", createEqualPredicate(true)) | hideViews,
    });
}

SMessage& stationScan() {
    return smessage() | with({
        snumber("wbands").id(502_u32) | hidden,
        stab("Wireless")              | heading,
        sautoset() | wrapping(senum("Country").id(500_u32)       | values(countryNames())),
        sautoset() | wrapping(senum("Channel Width").id(501_u32) | values(wbandsEnum())),
        networksInRange(),
    });
}

SMessage& stationLink() {
    return smessage() | with({
        stab("Wireless")                        | heading,
        senum("Status").id(210_u32)             | readOnly | optional | def(notReported) | values({
            {0, "disabled"},                  {1, "searching for network"}, {2, "connected to ess"}, {3, "initializing"},
            {100, "searching for frequency"}, {101, "detecting radar"},     {102, "running ap"},     {103, "tkip countermeasures"},
            {200, "zemtrak-dual slave"}}),
        smacAddress("AP MAC").id(202_raw)       | readOnly | optional,
        sstring("SSID").id(203_string)          | readOnly | optional,
        stuple("Tx/Rx Signal Strength")         | readOnly | optional | unit("dBm") | with({
            sinteger().id(205_u32)              | readOnly | optional,
            sinteger().id(204_u32)              | readOnly | optional,
        }),
        stuple("Tx/Rx CCQ")                     | readOnly | optional | unit("%") | with({
            snumber().id(207_u32)               | readOnly | optional,
            snumber().id(206_u32)               | readOnly | optional,
        }),
        sinteger("Signal To Noise").id(208_u32) | readOnly | optional | unit("dB"),
        senum("Wireless Protocol").id(209_u32)  | readOnly | optional | def(notReported) | values(wirelessProtocolNames()),
        sgraphBox() | with({
            sgraph().model(signalSamples() | readOnly | optional).curve("Rx Signal", decibels()).curve("Tx Signal", decibels())
                | valueOffset(signalLift) | valueRange(60),
        }),
        stoolbar() | with({quickSetButton("Disconnect")}),
    });
}

static STable& clients() {
    return stable().path(120, 3) | with({
        smacAddress("MAC Address").id(1_raw) | width(115),
        sbool("In ACL").id(102_bool)         | width(45),
        sipAddress("Last IP").id(41_be32)    | readOnly | optional | width(80),
        sinterval("Uptime").id(10_u32)       | readOnly | optional | width(60),
        sinteger("").id(7_u32)               | readOnly | optional | width(25),
        signalColumn(),
    }) | withDetails({
        sbool("noacl").idInv(102_bool)       | hidden | readOnly | optional,
        smacAddress("MAC Address").id(1_raw) | hidden,
        signalGraph(),
        stoolbar() | with({quickSetButton("Copy To ACL").link("MAC Address", "MAC Address") | when("noacl")}),

        scond("noacl").on("noacl", createTruePredicate()),
    });
}

// The frequencies on offer. The router works them out from the band, width and country that the form shows.
static offsetenum frequencies() {
    return offsetenum(queryenum{
        .params = {{"wlan", 0xfe0001}, {"Band", 4}, {"Channel Width", 5}, {"Country", 1}, {"Frequency Mode", 3}},
        .path = path(88, 3), .command = 1, .valuesField = 1, .markedField = 2,
    }, "freqoffset");
}

SMessage& accessPointRadio() {
    return smessage() | with({
        snumber("wbands").id(502_u32)            | hidden,
        snumber("freqoffset").id(600_u32)        | hidden,
        snumber("wlan").id(608_u32)              | hidden,
        stab("Wireless")                         | heading,
        sstring("SSID").id(604_string)           | optional,
        senum("Frequency").id(605_u32)           | values(frequencies()) | otherwise(snumber()) | unit("MHz"),
        senum("Band").id(601_u32)                | values(bandsEnum()) | byValue,
        senum("Channel Width").id(606_u32)       | values(wbandsEnum()),
        snumber("Frequency Mode").id(603_u32)    | hidden,
        senum("Country").id(607_u32)             | values(countryNames()),
        smacAddress("MAC Address").id(21_raw)    | readOnly,
        sbool("Use ACL").id(612_bool),
        sseparator(),
        sset("Security").id(609_u32)             | values({"WPA", "WPA2"}) | compact,
        sset("Encryption").id(610_u32)           | when("security") | values({{4, "tkip"}, {3, "aes ccm"}}) | compact,
        ssecret("Pre-Shared Key").id(611_string) | when("security") | minLength(8) | maxLength(64),
        stab("Wireless Clients")                 | heading,
        clients(),

        scond("security").on("Security", createNotPredicate(createMaskPredicate(0b11, 0))),
    });
}
// clang-format on
