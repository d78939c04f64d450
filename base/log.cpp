#include "base/log.h"

#include "base/buffers.h"
#include "platform/system.h"

// Built before all other global objects, and destroyed after them. The buffers are never destroyed: the last
// words of a dying process may come late.
[[gnu::init_priority(101)]] ostream cout(new consolebuf(STD_OUTPUT_HANDLE));
[[gnu::init_priority(101)]] ostream cerr(new consolebuf(STD_ERROR_HANDLE));
