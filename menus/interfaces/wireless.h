#pragma once

#include "gen/menu.h"

// The named values of a radio.

const MapEntry* countryNames();
const MapEntry* channelWidthNames();
const MapEntry* wirelessProtocolNames();

// These lists offer only what the radio supports, according to the slot "wbands" of the form's object. Call
// the function anew for each field.
enumfilter bandsEnum();
enumfilter wbandsEnum(); // channel widths
