#pragma once

// Keeps the router's outdated values from overwriting a saved object. The rule, for maps and holders alike:
//
//     What the router tells of an object changes it only if the client asked after the object's latest save
//     was sent, and no save of the object is unanswered when the values arrive.
//
// A notification counts as asked for when it arrives, and every page of a fetch as asked for with the first
// page. Values that fail the rule are passed over, and to make up for them the owner fetches the object once
// its last save is answered. The news of a removal is never passed over. So an object with saves under way
// holds the values of the latest save, whichever window made it. What is undone after a refusal is described
// in api/object/savechange.h.
class LatestSave {
public:
    using Moment = unsigned long long;
    static Moment now() { return savesSent; } // each fetch notes this when it is sent

    void sent() {
        sentAt = ++savesSent;
        unanswered++;
        if (makeUp == asked) makeUp = due; // the make-up fetch under way is older than this save
    }
    void answered() { unanswered--; }

    // Whether values that were asked for at `askedAt` may change the object. If not, a make-up fetch becomes
    // due.
    bool admits(Moment askedAt) {
        const bool isCurrent = !unanswered && askedAt >= sentAt;
        if (isCurrent)
            makeUp = notNeeded;
        else if (makeUp == notNeeded)
            makeUp = due;
        return isCurrent;
    }

    // Whether the owner is to fetch the object now, to make up for values that were passed over. True only
    // once for each fetch that is due.
    bool takeDueFetch() {
        if (makeUp != due || unanswered) return false;
        makeUp = asked;
        return true;
    }
    bool awaitsFetch() const { return makeUp == asked; }
    bool isUnanswered() const { return unanswered; }

private:
    static inline Moment savesSent = 0; // by all owners

    Moment sentAt = 0;
    unsigned unanswered = 0;
    enum { notNeeded, due, asked } makeUp = notNeeded; // the state of the make-up fetch
};
