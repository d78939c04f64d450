#include "api/owners/runs.h"

#include <algorithm>
#include <vector>

static std::vector<Runs*>& allRuns() {
    static auto& all = *new std::vector<Runs*>;
    return all;
}

Runs::Runs(std::function<void()> stop) : stop(std::move(stop)) { allRuns().push_back(this); }

Runs::~Runs() { std::erase(allRuns(), this); }

// Only a late reply asks what was cancelled.
void Runs::cancelled(unsigned id) {
    if (unanswered)
        cancelledIn[id] = last;
    else
        cancelledIn.clear();
}

// Whoever hears of one's end may let others go.
void Runs::stopAll() {
    for (Runs* each : std::vector(allRuns()))
        if (std::ranges::count(allRuns(), each)) each->stop();
}
