#pragma once

#include "base/iconvertor.h"

// How long ago something happened on the router: the value is the router's uptime at that moment, in parts of
// a second. The text changes every second, and whoever listens to the event source hears of it.
IConvertor* ageConvertor(unsigned divisor);

constexpr unsigned neverHappened = 0xFFFFFFFF; // has no age and no text
// In seconds; of a stamp that lies ahead of the uptime, the time till then.
unsigned ageOf(unsigned stamp, unsigned divisor);
