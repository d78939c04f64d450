#pragma once

#include "gen/menu.h"

// The sections of the Quick Set form. The router is either a station, which joins somebody's wireless
// network, or an access point. The form declares the sections of both modes and shows only the current
// mode's.

// The left half. Its fields travel directly in the form's message.
SMessage& stationInfo();
SMessage& stationScan(); // shown while the station isn't connected
SMessage& stationLink(); // shown while the station is connected
SMessage& accessPointRadio();

// The right half. Each section travels as a nested message.
SMessage& stationNetwork();
SMessage& accessPointNetwork();

// A button that sends one of Quick Set's commands, by default the command that is named like the button.
SContextMenu& quickSetButton(const char* label, const char* commandName = nullptr);
