#pragma once

#include "api/message/member.h"
#include "gen/type/slot.h"

// How fast a counter of the same object grows. The rate is no field of the message: it is worked out when the
// counter comes from the router, provided that the last sample is old enough. The time between two samples is
// that between the questions for them, since answers may come late. The counter must have as many bits as the
// rate: 32, or 64 for the "big" kinds.
class SChangeRate : public ATextSlot {
public:
    const char* source = nullptr; // the name of the counter's slot
    unsigned scale = 1000;        // the rate is the growth per millisecond times this; 1000: per second
};

SChangeRate& schangeRate(const char* name = nullptr);
SChangeRate& sbigChangeRate(const char* name = nullptr);
SChangeRate& sbigBitChangeRate(const char* name = nullptr); // bits a second, of a counter of bytes
