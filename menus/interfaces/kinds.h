#pragma once

class CAction;
class CMap;
class CQuery;
class Predicate;

// The tabs of the Interfaces menu behind the list of all interfaces, which must be realized before any of
// them is declared.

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

Predicate* hasSwitchChip(); // of the router's board
