#pragma once

#include "api/message/member.h"
#include "gen/type/slot.h"

// How fast a counter of the same object grows. It has no field: it is worked out each time the object comes
// from the router, from the last sample that is old enough. The counter has as many bits as the rate.
class SChangeRate : public ATextSlot {
public:
    const char* source = nullptr; // the name of the counter's slot
    unsigned scale = 1000;        // the rate of a counter that grows by one in a millisecond
};

SChangeRate& schangeRate(const char* name = nullptr);
SChangeRate& sbigChangeRate(const char* name = nullptr);
SChangeRate& sbigBitChangeRate(const char* name = nullptr); // bits a second, of a counter of bytes
