#pragma once

#include "base/iconvertor.h"

// Shows how long ago something happened on the router. The value is the router's uptime at that moment, in
// units of 1/divisor second. The text changes every second, which the event source tells its listeners.
IConvertor* ageConvertor(unsigned divisor);
// The same for the time that remains until something happens.
IConvertor* countdownConvertor(unsigned divisor);

constexpr unsigned neverHappened = 0xFFFFFFFF; // has no age and no text
// The age in seconds. For a stamp that is later than the present uptime, the seconds that remain until then.
unsigned ageOf(unsigned stamp, unsigned divisor);
unsigned remainingUntil(unsigned stamp, unsigned divisor); // 0 for a stamp that has passed
