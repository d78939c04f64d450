#pragma once

// Keeps the router's older word away from a saved object. The rule, for maps and holders alike:
//
//     What the router tells of an object changes it only if the client asked after the object's latest save
//     had left, and no save of the object is unanswered when the word arrives.
//
// A notification counts as asked when it arrives, and every page of a fetch as asked with the first page. Any
// other word is passed over, and the owner fetches the object once its last save is answered. A removal
// always counts. So an object with saves under way holds what the latest of them carries, whoever saved it;
// what a refusal takes back is said in api/object/savechange.h.
class LatestSave {
public:
    using Moment = unsigned long long;
    static Moment now() { return savesSent; } // a request for objects notes when it leaves

    void sent() {
        sentAt = ++savesSent;
        unanswered++;
        if (makeUp == asked) makeUp = due; // that fetch is too old now
    }
    void answered() { unanswered--; }

    // Whether the word that was asked for at that moment may change the object.
    bool admits(Moment askedAt) {
        const bool isCurrent = !unanswered && askedAt >= sentAt;
        if (isCurrent)
            makeUp = notNeeded;
        else if (makeUp == notNeeded)
            makeUp = due;
        return isCurrent;
    }

    // Whether the owner is to fetch the object now, to make up for what was passed over. True only once.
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
    enum { notNeeded, due, asked } makeUp = notNeeded;
};
