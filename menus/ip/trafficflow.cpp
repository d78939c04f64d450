// IP > Traffic Flow: which flows the router records, and the collectors to which it sends them.
#include "gen/menu.h"
#include "menus/menus.h"
#include "menus/shared/icons.h"
#include "menus/shared/interfaces.h"

// clang-format off
static constexpr unsigned kilo = 1024, mega = 1024 * kilo;
static constexpr MapEntry cacheSizes[] = {
    {1 * kilo,  "1k"},  {2 * kilo,  "2k"},  {4 * kilo,   "4k"},   {8 * kilo,   "8k"},   {16 * kilo,  "16k"},
    {32 * kilo, "32k"}, {64 * kilo, "64k"}, {128 * kilo, "128k"}, {256 * kilo, "256k"}, {512 * kilo, "512k"},
    {1 * mega,  "1M"},  {2 * mega,  "2M"},  {4 * mega,   "4M"},   {8 * mega,   "8M"},   {16 * mega,  "16M"},
    {32 * mega, "32M"}, {}};

static CItem& settings() {
    return citem("Traffic Flow Settings").path(97, 1) | icon(monitoringIcon) | with({
        stab("General"),
        sbool("Enabled").id(1_bool),
        smultiNumber("Interfaces").id(2_u32s)        | minEntries(1) | maxEntries(16)
            | of(senum() | values(joinEnums({{noID, "all"}, {0, "local"}}, ifacePath()))),
        senum("Cache Entries").id(4_u32)             | values(cacheSizes) | byValue,
        sinterval("Active Flow Timeout").id(6_u32)   | atLeast(60),
        sinterval("Inactive Flow Timeout").id(7_u32) | atLeast(1),

        stab("Status"),
        sstatus().path(97, 1) | with({
            snumber("Finished Flows").id(1_u32)    | readOnly,
            snumber("Active Flows").id(2_u32)      | readOnly,
            sseparator(),
            snumber("Unmanaged Packets").id(3_u32) | readOnly,
            snumber("Unmanaged Bytes").id(4_u32)   | readOnly,
        }),
    });
}

static CMap& targets() {
    return cmap("Targets").path(97, 2) | windowTitle("Traffic Flow Targets") | icon(monitoringIcon) | with({
        sipAddress("Address").id(1_be32)         | width(100),
        snumber("Port").id(2_u32)                | range(0, 65535) | def(1234) | width(65),
        senum("Version").id(3_u32)               | values({{1, "1"}, {5, "5"}, {9, "9"}}) | def(5) | width(100),
        snumber("v9 Template Refresh").id(4_u32) | when("v9") | atLeast(1) | def(20),
        snumber("v9 Template Timeout").id(5_u32) | when("v9") | atLeast(1) | def(1800),

        scond("v9").on("Version", createEqualPredicate(9)),
    }) | named("Traffic Flow Target", "Address");
}
// clang-format on

IService* trafficFlowService() {
    return CService("IP", "Traffic Flow", "Traffic Flow", 500).add(settings()).add(targets()).service();
}
