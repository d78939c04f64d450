#pragma once

#include "gen/menu.h"

// The named values of a radio.

const MapEntry* countryNames();
const MapEntry* channelWidthNames();
const MapEntry* wirelessProtocolNames();

// Only what the radio can do, which the slot "wbands" of the form's object tells. Each is for one field.
enumfilter bandsEnum();
enumfilter wbandsEnum(); // channel widths
