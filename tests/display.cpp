#include <cstdlib>

// Tests show their windows to nobody, unless they open a display themselves.
[[maybe_unused]] static const int inMemory = setenv("KESTRUN_DISPLAY", "memory", true);
