#pragma once

#include <functional>

#include "api/message/protocol.h"
#include "base/map.h"

// Numbers the runs of a command that goes on at the router, under an id of its own, until it is cancelled. A
// run can be stopped before the router has told its id: the late reply then shows what is still to be
// cancelled.
class Runs {
public:
    explicit Runs(std::function<void()> stop); // cancels the run that is going on, if there is one
    Runs(const Runs&) = delete;
    ~Runs();

    static void stopAll(); // when the client ends, while the router can still hear it

    unsigned begin() { return ++last; }
    unsigned getLast() const { return last; }
    void startSent() { ++unanswered; }
    void startAnswered() { --unanswered; }
    void cancelled(unsigned id);

    // Whether the reply to the start of an abandoned run names something that the router still works on.
    bool isForgotten(unsigned run, unsigned id, unsigned currentID) const {
        auto known = cancelledIn.find(id);
        return id != noID && id != currentID && (known == cancelledIn.end() || known->value < run);
    }

private:
    const std::function<void()> stop;
    unsigned last = 0;
    unsigned unanswered = 0;             // starts
    map<unsigned, unsigned> cancelledIn; // which run was the last one when an id was cancelled
};
