#pragma once

// The pictures that menus in several files show. A picture that only one menu shows is named in that menu's
// file.

inline constexpr int resetCountersIcon = 2110;
inline constexpr int interfaceIcon = 2200;
inline constexpr int addressIcon = 2208;
inline constexpr int packageIcon = 2224;
inline constexpr int serviceIcon = 2227;
inline constexpr int monitoringIcon = 2235;
