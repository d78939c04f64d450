#pragma once

#include <functional>

#include "api/message/message.h"
#include "api/message/protocol.h"
#include "base/eventlistener.h"

// What the user asks for reaches the router in the order in which he asks for it, though a save may have to
// wait (api/object/savechange.h): each deed goes out when all before it have gone out. A command also counts
// on what was changed before it: Undo is to take back that change, and a script is to run as it was saved. So
// it waits until these have been accepted too. If one is refused or never answered, the commands that wait
// behind it are dropped; with a save also the removals and the like. To remove what has gone already, as
// by a second press of "Remove", is no refusal.
//
// Polls, fetches, subscriptions, and the end of a run or of Safe Mode go out at once.
enum class Deed {
    save,    // of an object, or the start of Safe Mode: it is never dropped
    change,  // removes or moves an object, or sets one field by itself
    command, // all else: a script, the start of a tool
    history, // a command that takes changes back, or makes them again: the saves behind it wait for its
             // answer
};

// The error of a deed that is dropped because of a refusal. showError keeps it to itself, since the refusal
// has had its own box.
constexpr unsigned droppedError = 0xfe0fff;

// `send` is to send the request with the given listener, which passes the reply on to `onReply`. If the deed
// is dropped, `onReply` hears an error in place of a reply. `harmless`: the error that is no refusal, or
// none.
void sendInTurn(Deed deed, const std::function<void(EventListener* answered)>& send, EventListener* onReply,
                unsigned harmless = ERROR_OK);

// Sends a command, like the global handler's `request`. `onReply` may be null.
void requestInTurn(unsigned command, const unsigned* path, const nv::message& request, EventListener* onReply,
                   Deed deed = Deed::command);

bool hasUnfinishedDeeds();  // whether any has yet to be sent or answered
unsigned getHistoryCount(); // of the `history` commands that are over. Each may have changed any object.

// The place of one deed in the queue. Each new one is the last.
class Turn : public IBase {
public:
    // `onTurn` is called from the message loop when the deed may go out, and again later if it didn't. That
    // of a save is also called after an Undo, when its turn may not have come yet.
    Turn(Deed deed, const std::function<void(Turn*)>& onTurn);

    bool hasCome() const;
    bool isLast() const;       // whether the user has asked for nothing since
    void sent();               // call this just before the request is sent
    void end(bool isAccepted); // also if it was never sent
    // Ends. What `ask` asks for takes its place, if it still has one.
    void passOn(const std::function<void()>& ask);

    const Deed deed;
    const std::function<void(Turn*)> onTurn;
    unsigned error = 0; // with which it is to be dropped

private:
    const unsigned number;
};
