#pragma once

// The pictures that menus in several files show. One that a single menu has is named there.

inline constexpr int resetCountersIcon = 2110;
inline constexpr int interfaceIcon = 2200;
inline constexpr int addressIcon = 2208;
inline constexpr int packageIcon = 2224;
inline constexpr int serviceIcon = 2227;
inline constexpr int monitoringIcon = 2235;
