#pragma once

// The router leaves status fields and counters out of a plain list. A table that shows them asks for them
// with each refresh: refreshFlags(statusDetails).

inline constexpr unsigned statusDetails = 2;
