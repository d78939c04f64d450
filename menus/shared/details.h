#pragma once

// What a table asks for with each refresh where its rows have a status or counters, which the router leaves
// out of a plain list: refreshFlags(statusDetails).

inline constexpr unsigned statusDetails = 2;
