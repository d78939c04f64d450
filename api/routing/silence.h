#pragma once

// An answer that hasn't come by then, in milliseconds, is taken as lost. What waited for it goes on without
// it.
constexpr unsigned longestSilence = 60000;
