#pragma once

#include <algorithm>

#include "api/object/savechange.h"

// Keeps the router's outdated values from overwriting a saved object. The rule, for maps and holders alike:
//
//     What the router was asked for before it had the object's latest save, and tells after the answer to
//     that save, doesn't change the object. The owner fetches the object again instead.
//
// A notification counts as asked for when it arrives, and every page of a fetch as asked for with the first
// page. While a save is unanswered its changes are noted (api/object/savechange.h) and so lie over whatever
// comes: then all news goes into the object that was asked for after the last answered save. If it has
// another value for a changed field, the object is fetched once after the answer. A save whose changes nobody
// has noted keeps out all news until it is answered. The news of a removal always counts.
//
// Until the object has been fetched again it lacks news, and its next save waits.
class LatestSave {
public:
    using Moment = unsigned long long;
    static Moment now() { return savesSent; } // each fetch notes this when it is sent

    Moment sent() { // returns a number for `answered`
        sentAt = ++savesSent;
        unanswered++;
        if (makeUp == asked) makeUp = due; // the make-up fetch under way is older than this save
        return sentAt;
    }
    void answered(Moment sentThen) {
        if (sentThen > givenUpAt) unanswered--;
        answeredAt = std::max(answeredAt, sentThen);
    }
    void giveUp() { // the answer doesn't come
        answeredAt = sentAt;
        givenUpAt = savesSent;
        unanswered = 0;
        makeUp = due;
    }

    // Takes what the router was asked for at `askedAt` into the object. False if it was passed over.
    // `isComplete`: it has all fields, and not only counters and the like.
    bool takeNews(IObject* object, const nv::message& news, Moment askedAt, bool isComplete = true) {
        const bool isCurrent = !unanswered && askedAt >= sentAt;
        const bool isTaken = isCurrent || (unanswered && askedAt >= answeredAt && isBeingSaved(object));
        const bool isTouched = isTaken && unpackNews(object, news);
        if (isCurrent && isComplete) makeUp = notNeeded;
        if (!isTaken || isTouched) miss();
        return isTaken;
    }

    void miss() { // something that the object lacks
        if (makeUp == notNeeded) makeUp = due;
    }
    void doWithout() { makeUp = notNeeded; } // nobody tells what the object lacks
    bool lacksNews() const { return makeUp != notNeeded; }
    // Whether the owner is to fetch the object now, to make up for what it lacks. True only once for each
    // fetch that is due.
    bool takeDueFetch() {
        if (makeUp != due || unanswered) return false;
        makeUp = asked;
        return true;
    }
    void fetchFailed() {
        if (makeUp == asked) makeUp = due;
    }
    bool isUnanswered() const { return unanswered; }

private:
    static inline Moment savesSent = 0; // by all owners

    Moment sentAt = 0, answeredAt = 0; // when the latest save, and the latest answered one, were sent
    Moment givenUpAt = savesSent; // answers to the saves of before don't count
    unsigned unanswered = 0;
    enum { notNeeded, due, asked } makeUp = notNeeded; // the state of the make-up fetch
};
