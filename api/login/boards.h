#pragma once

#include "base/string.h"

// The kinds of boards that routers are built on. A menu that is meant for some routers only names a family of
// boards or a single board. The demo router reports a board from this list too.

namespace boards {

// Families, from the smallest to the largest.
inline constexpr const char *pocket = "pocket", *desk = "desk", *outdoor = "outdoor", *mast = "mast",
                            *branch = "branch", *campus = "campus", *gateway = "gateway", *rack = "rack",
                            *core = "core", *x86 = "x86";

// Single boards, and the one extension card that menus know.
inline constexpr const char *demoOffice = "Demo Office", *demoWarehouse = "Demo Warehouse",
                            *demoCore = "Demo Core", *switchCard = "Switch Card";

// Which routers have which hardware: each entry is a family or a board.
inline constexpr const char* withSwitchChip[] = {pocket, desk, outdoor, rack, core}; // and the switch card
inline constexpr const char* withPoE[] = {demoOffice, demoWarehouse};
inline constexpr const char* withNestivo[] = {demoOffice, demoWarehouse, outdoor, gateway, rack};
inline constexpr const char* withVirtualEthernet[] = {demoOffice, gateway, rack};
inline constexpr const char* withFanSpeed = demoOffice;
inline constexpr const char* withSeveralProcessors = demoOffice; // besides x86

} // namespace boards

// Where the manual is when the router doesn't say. Empty: nowhere.
inline constexpr const char* defaultManualAddress = "";

// The name, in the wireless list of countries, of the radio rules that some boards have in place of a
// country's rules.
inline constexpr const char* regionalProfileName = "regional profile";

// The family of a board, from what the router says of itself: "x86" for every board that is not known here.
string familyOfBoard(const string& board, const string& boardName);

// The name of a board's extension card as menus know it; empty for none.
string nameOfDaughter(const string& reported);
