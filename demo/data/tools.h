#pragma once

#include "demo/data/office.h"

// What the files on the tools have in common.
namespace sample {

constexpr NestedList rows{STD_OBJS}; // of a query's report
constexpr Flag finished{STD_FINISHED};

// A figure between 70 and 130 per cent of `usual`. It looks random, but the same moment always gives the same
// figure.
unsigned sway(unsigned usual, unsigned moment);

// The commands "Start" and "Stop" of a settings object. Between the two, `running` is set and `work` is
// called once a second, with the seconds since the start.
using Work = std::function<void(DemoRouter&, unsigned second)>;
std::vector<Section::Command> startAndStop(Flag running, const Work& work);

void addTorch(DemoRouter& router);
void addSniffer(DemoRouter& router);
void addGraphing(DemoRouter& router);
void addGenerator(DemoRouter& router);

} // namespace sample
