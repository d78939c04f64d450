#pragma once

#include <algorithm>

#include "api/object/savechange.h"
#include "api/routing/inturn.h"

// Keeps the router's outdated values from overwriting a saved object. The rule, for maps and holders alike:
//
//     What the router was asked for before it had the object's last answered save doesn't change the object.
//     The owner fetches the object again instead.
//
// A notification counts as asked for when it arrives, and every page of a fetch as asked for with the first
// page. The changes of an unanswered save are noted (api/object/savechange.h) and so lie over whatever comes.
// If that has another value for a changed field, the object is fetched once after the answer. A save whose
// changes nobody has noted keeps out all news until it is answered. The news of a removal always counts.
//
// Until the object has been fetched again it is outdated, and its next save waits. The same holds when
// nothing has told the owner of changes for a while, and after an Undo.
class LatestSave {
public:
    using Moment = unsigned long long;
    static Moment now() { // each fetch notes this when it is sent
        if (std::exchange(historySeen, getHistoryCount()) != getHistoryCount()) historyAt = ++clock;
        return clock;
    }

    Moment sent() { // returns a number for `answered`
        unanswered++;
        if (makeUp == asked) makeUp = due; // the make-up fetch under way is older than this save
        return ++clock;
    }
    void answered(Moment sentThen) {
        if (sentThen > givenUpAt) unanswered--;
        answeredAt = std::max(answeredAt, sentThen);
    }
    void giveUp() { // the answer doesn't come
        answeredAt = givenUpAt = clock;
        unanswered = 0;
        makeUp = due;
    }

    // Takes what the router was asked for at `askedAt` into the object. False if it was passed over.
    // `isComplete`: it has all fields, and not only counters and the like.
    bool takeNews(IObject* object, const nv::message& news, Moment askedAt, bool isComplete = true) {
        const bool isTaken = askedAt >= answeredAt && (!unanswered || isBeingSaved(object));
        const bool isTouched = isTaken && unpackNews(object, news);
        if (isTaken && isComplete && !unanswered) settle(askedAt);
        if (!isTaken || isTouched || askedAt < followedSince) outdate();
        return isTaken;
    }

    bool isOutdated() const { return makeUp != notNeeded; }
    void outdate() { // the object lacks something that the router can tell
        if (makeUp == notNeeded) makeUp = due;
    }
    void loseSight() { // it has not been followed, and what was asked for until now may lack something too
        followedSince = ++clock;
        makeUp = due;
    }
    // Call this before a save. Undo may have changed the object, and the router may not have told that yet.
    // `listToldAt`: the owner knows of all changes of before.
    void followHistory(Moment listToldAt = 0) {
        now();
        if (std::max({toldAt, followedSince, listToldAt}) < historyAt) loseSight();
    }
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
    // The object has all that could be told at `askedAt`. Call this when the router can't tell what it lacks.
    void settle(Moment askedAt) {
        toldAt = std::max(toldAt, askedAt);
        if (askedAt >= followedSince) makeUp = notNeeded;
    }
    bool isUnanswered() const { return unanswered; }

private:
    static inline Moment clock = 0, historyAt = 0; // for all owners; when the last Undo was over
    static inline unsigned historySeen = 0;

    Moment answeredAt = 0;    // when the last answered save was sent
    Moment followedSince = 0; // what was asked for before doesn't settle the object
    Moment toldAt = 0;        // when the last that did was asked for
    Moment givenUpAt = clock; // answers to the saves of before don't count
    unsigned unanswered = 0;
    enum { notNeeded, due, asked } makeUp = notNeeded; // the state of the make-up fetch
};
