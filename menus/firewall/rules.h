#pragma once

#include "gen/menu.h"

// The firewall's three tables of rules, and the lists from which their fields take their suggestions.

CMap& filterRules();
CMap& natRules();
CMap& mangleRules();

inline unsigned* natChainPath() { return path(20, 4); }
inline unsigned* mangleChainPath() { return path(20, 6); }
inline unsigned* addressListNamesPath() { return path(20, 34); }
inline unsigned* layer7Path() { return path(20, 45); }
