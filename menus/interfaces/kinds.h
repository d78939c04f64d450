#pragma once

class CAction;
class CMap;
class CQuery;
class Predicate;

// The types of the Interfaces menu that follow the list of all interfaces. The kinds inherit from that list,
// so it must be realized before any of these functions is called.

CMap& ethernetKind();
CMap& eoipTunnelKind();
CMap& ipTunnelKind();
CMap& greTunnelKind();
CMap& vlanKind();
CMap& vrrpKind();
CMap& bondingKind();
CMap& lteKind();
CQuery& lteScanner();
CAction& lteInfo();

Predicate* hasSwitchChip(); // whether the router's board or its daughter card has a switch chip
