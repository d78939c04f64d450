#pragma once

#include "base/eventlistener.h"
#include "base/string.h"

// One deed of the user may be refused a thousand times: for every file of a folder, or for every selected
// row. Only the first refusals get a box each, and one more box gives the count.
class Refusals {
public:
    bool add() { return ++count <= mostBoxes; } // true: this refusal gets a box
    // "Couldn't remove - 50 items have failed", unless each refusal has had its box.
    void showCount(const string& whatFailed, const char* things) const;

private:
    static constexpr unsigned mostBoxes = 3;

    unsigned count = 0;
};

// A command on many rows, for the time in which its requests are made. The errors that are shown meanwhile,
// and at the answers to its requests, are its refusals. Their count is shown after the last answer.
class CommandOnRows {
public:
    explicit CommandOnRows(const string& whatFailed);
    CommandOnRows(const CommandOnRows&) = delete;
    ~CommandOnRows();

    // For a request that is sure to be answered: the listener to send it with. Outside a command that is
    // `onReply` itself.
    static EventListener* join(EventListener* onReply);
    static bool admitsBox(); // counts an error; always true outside a command

private:
    struct Progress;
    explicit CommandOnRows(Progress* resumed);

    static inline CommandOnRows* current = nullptr; // each restores the outer one when it ends
    CommandOnRows* const outer;
    const Reference<Progress> progress;
};
