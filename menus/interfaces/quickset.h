#pragma once

#include "gen/menu.h"

// The sections of the Quick Set form. The router is a station, which joins somebody's wireless network, or an
// access point; the form has the sections of both, and shows those of one.

// The left half, whose fields are those of the form's own message
SMessage& stationInfo();
SMessage& stationScan(); // while it isn't connected
SMessage& stationLink(); // while it is
SMessage& accessPointRadio();

// The right half, each in a message of its own
SMessage& stationNetwork();
SMessage& accessPointNetwork();

// A button that sends one of Quick Set's commands, by default that of its own name.
SContextMenu& quickSetButton(const char* label, const char* commandName = nullptr);
