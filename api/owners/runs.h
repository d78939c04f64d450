#pragma once

#include <functional>

#include "api/container/handlerpath.h"
#include "api/message/message.h"
#include "api/message/protocol.h"
#include "base/eventlistener.h"
#include "base/map.h"

// Numbers the runs of a command that goes on at the router, under an id that the router gives it, until it is
// cancelled. The user can stop a run before the reply to its start has brought that id; the run must then be
// cancelled when the late reply comes (see isForgotten).
class Runs {
public:
    explicit Runs(std::function<void()> stop); // `stop` cancels the current run, if there is one
    Runs(const Runs&) = delete;
    ~Runs();

    static void stopAll(); // called when the client ends, while the link is still open

    unsigned begin() { return ++last; }
    unsigned getLast() const { return last; }
    // Sends the start of a run when its turn comes, unless the run is no longer wanted by then. `onReply`
    // must keep this alive. After a minute it hears an error, and a late reply after that.
    void sendStart(unsigned command, const HandlerPath& path, const nv::message& request,
                   const std::function<bool()>& isWanted, EventListener* onReply);
    void cancelled(unsigned id);

    // For the late reply to the start of a stopped run: whether the router still works under the reply's
    // `id`, which must then be cancelled. False if the current run uses that id, or if it was cancelled since
    // that start.
    bool isForgotten(unsigned run, unsigned id, unsigned currentID) const {
        auto known = cancelledIn.find(id);
        return id != noID && id != currentID && (known == cancelledIn.end() || known->value < run);
    }

private:
    const std::function<void()> stop;
    unsigned last = 0;
    unsigned unanswered = 0;             // how many starts await their reply
    map<unsigned, unsigned> cancelledIn; // for each cancelled id, the number of the latest run at that time
};
