// IP > Web Proxy: its settings and statistics, its rules, its connections and what it has cached.
#include "menus/menus.h"
#include "menus/shared/disks.h"
#include "menus/shared/icons.h"
#include "menus/shared/matchers.h"

static constexpr unsigned statisticsDetails = 0x40002; // what each refresh of the settings asks for
enum : unsigned { clearCache = 2, resetCounters = 5, resetAllCounters, resetHtml };

// clang-format off
static SNumber& counter(const char* name, nv::u32_id field) { return sdecimal(name).id(field) | readOnly; }

static CItem& settings() {
    return citem("Web Proxy Settings").path(96, 1) | refresh(1000) | refreshArgument(statisticsDetails) | icon(serviceIcon) | with({
        stab("General"),
        sbool("Enabled").id(1_bool),
        sunion("Src. Address")                       | optional | keepsChoice | with({sipAddress().id(8_be32) | optional, sip6Address().id(23_addr6)}),
        smultiNumber("Port").id(2_u32s)              | of(snumber() | range(1, 65535)) | minEntries(1),
        sseparator(),
        sunion("Parent Proxy")                       | optional | keepsChoice | with({sipAddress().id(3_be32) | optional, sip6Address().id(22_addr6) | optional}),
        snumber("Parent Proxy Port").id(4_u32)       | optional | range(0, 65535),
        sseparator(),
        sstring("Cache Administrator").id(9_string)  | optional,
        senum("Max. Cache Size").id(11_u32)          | values({{0, "none"}, {0xffffffff, "unlimited"}}) | otherwise(snumber()) | unit("KiB"),
        sbool("Cache On Disk").id(13_bool),
        sseparator(),
        snumber("Max. Client Connections").id(5_u32) | range(1, 5000),
        snumber("Max. Server Connections").id(6_u32) | range(1, 5000),
        sinterval("Max Fresh Time").id(17_u32),
        sbool("Serialize Connections").id(18_bool),
        sbool("Always From Cache").id(19_bool),
        sseparator(),
        snumber("Cache Hit DSCP (TOS)").id(24_u32)   | range(0, 63),
        sseparator(),
        senum("Cache Drive").id(14_u32)              | readOnly | optional | values(diskPath()),
        sstatusBar() | with({
            senum().id(20_u32) | values({"stopped", "running", "formatting disk", "checking disk", "invalid address", "building cache"}),
        }),

        stab("Status"),
        sage("Uptime").id(100_u32)                | readOnly,
        snumber("Requests").id(102_u32)           | readOnly,
        snumber("Hits").id(103_u32)               | readOnly,
        sseparator(),
        counter("Cache Used",            111_u32) | unit("KiB"),
        counter("Total RAM Used",        113_u32) | unit("KiB"),
        sseparator(),
        counter("Received From Servers", 121_u32) | unit("KiB"),
        counter("Sent To Clients",       122_u32) | unit("KiB"),
        counter("Hits Sent To Clients",  123_u32) | unit("KiB"),

        stab("Lookups"),
        counter("Successes",          128_u32),
        counter("Not Found",          129_u32),
        counter("Non Cachable",       130_u32),
        counter("Denied",             131_u32),
        counter("Expired",            132_u32),
        counter("No Expiration Info", 133_u32),

        stab("Inserts"),
        counter("Successes", 256_u32),
        counter("Denied",    257_u32),
        counter("Too Large", 258_u32),
        counter("No Memory", 259_u32),
        counter("Errors",    260_u32),

        stab("Refreshes"),
        counter("URL Requests",      261_u32),
        counter("Request Max. Age",  262_u32),
        counter("Expired",           263_u32),
        counter("Response Max. Age", 264_u32),
        counter("Config Max. Fresh", 265_u32),
        counter("Heuristic",         266_u32),
        counter("Other",             267_u32),

        sdoit("Clear Cache") | command(clearCache) | question("Clear all web proxy cache?") | failText("Couldn't clear cache"),
        sdoit("Reset HTML")  | command(resetHtml)  | question("Current html pages will be lost! Reset anyway?") | failText("Couldn't reset html pages"),
    });
}

static SlotList& redirection() {
    constexpr unsigned deny = 1;
    return slotList() | with({
        option("Redirect To", 3208_bool, sstring().id(3012_string) | nonEmpty) | when("deny") | width(60),
        scond("deny").on("Action", createEqualPredicate(deny)),
    });
}

static SlotList& webProxyRuleSlots(bool redirects) {
    static constexpr const char* methods[] = {"GET", "HEAD", "POST", "PUT", "CONNECT", "OPTIONS", "DELETE", "TRACE", nullptr};
    return slotList() | with({
        matcher("Src. Address", 418_bool,  200_bool,  snetwork().id(50_be32, 51_be32) | addressRange)     | width(100),
        matcher("Dst. Address", 419_bool,  202_bool,  snetwork().id(52_be32, 53_be32) | addressRange)     | width(100),
        negatable("Dst. Port",             24_bool,   snumberRangeList().id(3006_u32s) | range(0, 65535)) | width(60),
        matcher("Local Port",   3213_bool, 3113_bool, snumber().id(3013_u32) | range(1, 65535)),
        matcher("Dst. Host",    3204_bool, 3104_bool, sstring().id(3007_string))                          | width(80),
        matcher("Path",         3205_bool, 3105_bool, sstring().id(3008_string))                          | width(80),
        matcher("Method",       3206_bool, 3106_bool, sstring().id(3009_string) | values(methods))        | width(60),
        senum("Action").id(3010_bool) | values({"allow", "deny"}) | width(40),
        redirects ? redirection() : slotList(),
        sseparator(),
        snumber("Hits").id(99_u32)    | readOnly | width(60),
        senable(), scomment(),
        sdoit("Reset Counters")       | command(resetCounters)    | icon(resetCountersIcon),
        sdoit("Reset All Counters")   | command(resetAllCounters) | icon(resetCountersIcon),
    });
}

static CMap& rules(const char* name, const unsigned* at, const char* tableTitle, SlotList& slots) {
    return cmap(name).path(at) | ordered | refresh(5000) | windowTitle(tableTitle) | icon(serviceIcon) | with({slots})
        | named("Web Proxy Rule", concat("Src. Address", "Dst. Address", "->"));
}

static CMap& connections() {
    return cmap("Connections").path(96, 1) | readOnly | removable | refresh(5000) | windowTitle("Web Proxy Connections") | with({
        sipAddress("Src. Address").id(3_be32) | width(100),
        sipAddress("Dst. Address").id(6_be32) | width(100),
        sstring("Protocol").id(5_string)      | width(60),
        senum("State").id(4_u32)              | width(60)
            | values({"rx header", "resolving", "connecting", "waiting", "rx body", "tx header", "tx body", "idle"}),
        sbytes("Tx Bytes").id(9_u32)          | width(60),
        sbytes("Rx Bytes").id(10_u32)         | width(60),
        sflag("server", 'S').id(1_bool),
        sflag("client", 'C').id(2_bool),
    });
}

static CMap& cacheContents() {
    return cmap("Cache Contents").path(96, 8) | readOnly | refresh(5000) | windowTitle("Web Proxy Cache Contents") | with({
        sstring("URI").id(1_string)      | characters(10) | width(200),
        skbytes("File Size").id(2_u32)   | width(60),
        sdate("Last Modified").id(3_u32) | width(100),
        sdate("Last Accessed").id(4_u32),
    }) | named("Cached URI", "URI");
}

IService* webProxyService() {
    return CService("IP", "Web Proxy", "Web Proxy", 500)
        .add(settings())
        .add(rules("Access", path(96, 3), "Web Proxy Access", webProxyRuleSlots(true)))
        .add(rules("Cache",  path(96, 5), "Web Proxy Cache",  webProxyRuleSlots(false)))
        .add(rules("Direct", path(96, 6), "Web Proxy Direct", webProxyRuleSlots(false)))
        .add(connections())
        .add(cacheContents())
        .service();
}
// clang-format on
