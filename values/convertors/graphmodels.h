#pragma once

#include "wtk/graph/graphmodel.h"

// Sliding graph models that come with a convertor for their values: plain numbers with a unit, or data rates.

// `unit` follows the number
IWritableGraphModel* createSlidingGraphModel(unsigned curves, const string& unit);
IWritableGraphModel* createDataRateGraphModel(unsigned curves); // bits per second
