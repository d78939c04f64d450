#pragma once

#include "gen/menu.h"

// What the rules of the firewall and those of bridges are made of. A matcher is one test of a packet; a rule
// applies to the packets that pass all the tests that it uses.

SNot& negatable(const char* name, nv::bool_id negated, ASlot& value); // can be turned into its opposite
SOpt& option(const char* name, nv::bool_id used, ASlot& value);       // can be left out
SOpt& matcher(const char* name, nv::bool_id used, nv::bool_id negated, ASlot& value); // both
SGroup& section(const char* name, nv::bool_id used, SlotRows rows); // one test, which counts while it is open

// Their values
inline constexpr unsigned icmpProtocol = 1, tcpProtocol = 6, udpProtocol = 17, icmp6Protocol = 58;
inline constexpr unsigned everyDay = 0b1111111;
const MapEntry* ipProtocolNames();
const MapEntry* ratePeriods();                            // in seconds
SNumberRange& portRange(nv::u32_id low, nv::u32_id high); // all ports in a new rule
STuple& timeOfDay(nv::u32_id from, nv::u32_id till);      // "Time": the whole day in a new rule
SSet& daysOfWeek(nv::u32_id field);                       // "Days": all of them in a new rule

// For a table of rules
SlotList& counterResets();              // the buttons for one rule and for all
CMap& nameList(const unsigned* served); // keeps the names of chains or of address lists, for values(served)
