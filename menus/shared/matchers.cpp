/*
 * Builds the rows that tables of rules have in common, mostly by wrapping one slot in another. A
 * matcher is a used-flag around a negation flag around the value, and each layer has a field of
 * its own. The tables of names and the ranges fit the values that those fields carry.
 */
#include "menus/shared/matchers.h"

#include "menus/shared/icons.h"
#include "values/convertors/dates.h"

enum : unsigned { resetAllCounters = 1, resetCounters };

SNot& negatable(const char* name, nv::bool_id negated, ASlot& value) {
    return snot(name).id(negated).slot(value) | unit(value.unit);
}

SOpt& option(const char* name, nv::bool_id used, ASlot& value) { return sopt(name).id(used).slot(value); }

SOpt& matcher(const char* name, nv::bool_id used, nv::bool_id negated, ASlot& value) {
    // Only the outer layer carries the name; the inner one gets nullptr.
    return option(name, used, negatable(nullptr, negated, value));
}

SGroup& section(const char* name, nv::bool_id used, SlotRows rows) {
    return sgroup(name).id(used) | with(rows);
}

SNumberRange& portRange(nv::u32_id low, nv::u32_id high) {
    return snumberRange().id(low, high) | range(0, 65535) | def(0, 65535);
}

// clang-format off
const MapEntry* ipProtocolNames() {
    // Callers get a bare pointer without a length, so the empty entry must stay last.
    static constexpr MapEntry names[] = {
        {1, "icmp"},       {2, "igmp"},  {3, "ggp"},        {4, "ip-encap"},  {5, "st"},
        {6, "tcp"},        {8, "egp"},   {12, "pup"},       {17, "udp"},      {20, "hmp"},
        {22, "xns-idp"},   {27, "rdp"},  {29, "iso-tp4"},   {36, "xtp"},      {37, "ddp"},
        {39, "idpr-cmtp"}, {47, "gre"},  {50, "ipsec-esp"}, {51, "ipsec-ah"}, {73, "rspf"},
        {81, "vmtp"},      {89, "ospf"}, {94, "ipip"},      {98, "encap"},    {112, "vrrp"}, {}};
    return names;
}

const MapEntry* ratePeriods() {
    static constexpr MapEntry names[] = {{1, "sec"}, {60, "min"}, {3600, "hour"}, {}};
    return names;
}

STuple& timeOfDay(nv::u32_id from, nv::u32_id till) {
    // The start can be at most 86399, but the end may be 86400: the default, 0 to 86400, then
    // includes the day's last second.
    return stuple("Time") | sideBySide | separator("-") | with({
        sinterval().id(from) | range(0, secondsOfDay - 1),
        sinterval().id(till) | range(0, secondsOfDay) | def(secondsOfDay),
    });
}

SSet& daysOfWeek(nv::u32_id field) {
    // The numbers are bit positions and run backwards from Sunday. Monday to Friday are bits 5 to
    // 1, 0b0111110 or 62; all seven bits make everyDay, 127.
    return sset("Days").id(field) | compact | def(everyDay)
        | values({{6, "sun"}, {5, "mon"}, {4, "tue"}, {3, "wed"}, {2, "thu"}, {1, "fri"}, {0, "sat"}});
}

SlotList& counterResets() {
    return slotList() | with({
        sdoit("Reset Counters")     | command(resetCounters)    | icon(resetCountersIcon),
        sdoit("Reset All Counters") | command(resetAllCounters) | icon(resetCountersIcon) | noObject,
    });
}

CMap& nameList(const unsigned* served) {
    return cmap().path(served) | with({sstring("Name").id(0xfe0010_string)}) | named("", "Name");
}
// clang-format on
