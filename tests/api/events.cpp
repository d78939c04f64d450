/*
 * Makes a new plain IEvent on the heap for each call.
 */
#include "wtk/events.h"

IEvent* createEvent() { return new IEvent; }
