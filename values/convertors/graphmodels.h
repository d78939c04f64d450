#pragma once

#include "wtk/graph/graphmodel.h"

// Sliding models of the usual quantities.

IWritableGraphModel* createSlidingGraphModel(unsigned curves, const string& unit); // "12" and the unit
IWritableGraphModel* createDataRateGraphModel(unsigned curves);                    // bits per second
