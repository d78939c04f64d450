#pragma once

#include "base/eventlistener.h"
#include "base/string.h"

// One action of the user may be refused a thousand times: for every file of a folder, or for every selected
// row. Only the first refusals get a message box each, and one more box gives the count.
class Refusals {
public:
    bool add() { return ++count <= mostBoxes; } // true: this refusal gets a box
    // Shows a box such as "Couldn't remove - 50 items have failed", unless each refusal has had its own box.
    void showCount(const string& whatFailed, const char* things) const;

private:
    static constexpr unsigned mostBoxes = 3;

    unsigned count = 0;
};

// Put one on the stack while the requests of a command on many rows are sent. Errors that are shown during
// its life, or later while the replies to these requests are handled, count as the command's refusals. Their
// count is shown after the last reply.
class CommandOnRows {
public:
    explicit CommandOnRows(const string& whatFailed);
    CommandOnRows(const CommandOnRows&) = delete;
    ~CommandOnRows();

    // Makes a request part of the current command: send it with the returned listener in place of `onReply`.
    // The request must be sure to get a reply. Outside a command, returns `onReply` itself.
    static EventListener* join(EventListener* onReply);
    static bool admitsBox(); // counts an error and tells whether it gets a box; true outside a command

private:
    struct Progress;
    explicit CommandOnRows(Progress* resumed);

    static inline CommandOnRows* current = nullptr; // the innermost; its destructor restores `outer`
    CommandOnRows* const outer;
    const Reference<Progress> progress;
};
