#pragma once

#include "demo/data/office.h"

// What the files on the tools have in common.
namespace sample {

constexpr NestedList rows{STD_OBJS}; // of a query's report
constexpr Flag finished{STD_FINISHED};

// Between 70 and 130 per cent of the usual: each moment has its own figure, and keeps it.
unsigned sway(unsigned usual, unsigned moment);

// The commands "Start" and "Stop" of a settings object. In between its flag is set, and the work is done
// once a second, counted from 0.
using Work = std::function<void(DemoRouter&, unsigned second)>;
std::vector<Section::Command> startAndStop(Flag running, const Work& work);

void addTorch(DemoRouter& router);
void addSniffer(DemoRouter& router);
void addGraphing(DemoRouter& router);
void addGenerator(DemoRouter& router);

} // namespace sample
