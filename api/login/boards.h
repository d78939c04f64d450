#pragma once

#include "base/string.h"

// The kinds of boards that routers are built on. Menus ask for a family or for one board's name, and the demo
// router is one of them.

namespace boards {

// Families, from the smallest to the largest.
inline constexpr const char *pocket = "pocket", *desk = "desk", *outdoor = "outdoor", *mast = "mast",
                            *branch = "branch", *campus = "campus", *gateway = "gateway", *rack = "rack",
                            *core = "core", *x86 = "x86";

// Single boards, and the one extension card that menus know.
inline constexpr const char *demoOffice = "Demo Office", *demoWarehouse = "Demo Warehouse",
                            *demoCore = "Demo Core", *switchCard = "Switch Card";

// Who has what: each entry is a family or a board.
inline constexpr const char* withSwitchChip[] = {pocket, desk, outdoor, rack, core}; // and the switch card
inline constexpr const char* withPoE[] = {demoOffice, demoWarehouse};
inline constexpr const char* withNestivo[] = {demoOffice, demoWarehouse, outdoor, gateway, rack};
inline constexpr const char* withVirtualEthernet[] = {demoOffice, gateway, rack};
inline constexpr const char* withFanSpeed = demoOffice;
inline constexpr const char* withSeveralProcessors = demoOffice; // besides x86

} // namespace boards

// Where the manual is when the router doesn't say. Empty: nowhere.
inline constexpr const char* defaultManualAddress = "";

// What Quick Set calls the rules for radios that two boards have in place of a country's.
inline constexpr const char* regionalProfileName = "regional profile";

// The family of a board, from what the router says of itself: "x86" for all that are not known here.
string familyOfBoard(const string& board, const string& boardName);

// The name of a board's extension card as menus know it; empty for none.
string nameOfDaughter(const string& reported);
