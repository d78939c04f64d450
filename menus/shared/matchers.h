#pragma once

#include "gen/menu.h"

// What the rules of the firewall and those of bridges are made of. A matcher is one test of a packet; a rule
// applies to the packets that pass all the tests that it uses.

SNot& negatable(const char* name, nv::bool_id negated, ASlot& value); // can be turned into its opposite
SOpt& option(const char* name, nv::bool_id used, ASlot& value);       // can be left out
SOpt& matcher(const char* name, nv::bool_id used, nv::bool_id negated, ASlot& value); // can do both
// One test with several fields, under a header that opens and closes. The rule uses the test while it is
// open.
SGroup& section(const char* name, nv::bool_id used, SlotRows rows);

// The values that matchers compare with
inline constexpr unsigned icmpProtocol = 1, tcpProtocol = 6, udpProtocol = 17, icmp6Protocol = 58;
inline constexpr unsigned everyDay = 0b1111111;
const MapEntry* ipProtocolNames();
const MapEntry* ratePeriods();                            // in seconds
SNumberRange& portRange(nv::u32_id low, nv::u32_id high); // default: all ports
STuple& timeOfDay(nv::u32_id from, nv::u32_id till);      // "Time"; default: the whole day
SSet& daysOfWeek(nv::u32_id field);                       // "Days"; default: every day

// For a table of rules
SlotList& counterResets(); // the buttons that reset one rule's counters, or all rules'
// A list without a window that supplies the names of chains or of address lists to values(served).
CMap& nameList(const unsigned* served);
