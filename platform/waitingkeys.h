#pragma once

// A key waits until the router has answered what the user's deeds before it have asked, a second at most;
// then it does what it would have done beside the router. So he can type on without looking, however far the
// router is: his keys go to the window that they are meant for.
//
// What he does after a waiting key waits behind it; only the mouse's moving overtakes it. A click is aimed at
// what he sees: behind a waiting key it is lost if something else lies there when its turn comes, and the
// keys after it don't wait for what was asked before it, unless he has clicked on what is still awaited.
//
// The platform knows no router: a higher floor brings this.
class MissingAnswers {
public:
    virtual bool isAnyMissing() = 0; // of those to what the user's deeds have asked
    virtual void forget() = 0;       // no key is to wait any more for those that are missing now

protected:
    ~MissingAnswers() = default;
};

void setMissingAnswers(MissingAnswers* answers); // it outlives the program's windows
