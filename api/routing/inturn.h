#pragma once

#include <functional>

#include "api/message/message.h"
#include "api/message/protocol.h"
#include "base/eventlistener.h"

// What the user asks for reaches the router in the order in which he asks for it: each deed goes out when all
// before it have gone out. So a save that waits for its object (api/object/savechange.h) holds up all behind
// it. Two kinds wait for the answers to earlier deeds too:
//
// - A command counts on what was changed before it: Undo is to take back that change, and a script is to run
//   as it was saved. If that is refused or never answered, the command is dropped, and its listener hears an
//   error that says so. To remove what has gone already is no refusal.
// - A save waits for the answer to an Undo, which may change its object.
//
// The end of a run waits for nothing but its start. Polls, fetches, subscriptions, and the end of Safe Mode
// go out at once.
enum class Deed { // the order tells what counts on what: changes, then tools, then commands
    save,         // of an object, or the start of Safe Mode
    change,       // removes or moves an object, or sets one field by itself
    tool,         // starts a tool
    endOfRun,     // stops what a command has started
    command,      // all else, such as a script
    history,      // a command that takes changes back, or makes them again
};

// `send` is to send the request with the given listener, which passes the reply on to `onReply`. `harmless`:
// the error that is no refusal, or none. `about`: the object whose id `send` needs, or what a run and its end
// have in common, or null; only compared.
void sendInTurn(Deed deed, const std::function<void(EventListener* answered)>& send, EventListener* onReply,
                unsigned harmless = ERROR_OK, const void* about = nullptr);

// Sends a command, like the global handler's `request`. `onReply` may be null.
void requestInTurn(unsigned command, const unsigned* path, const nv::message& request, EventListener* onReply,
                   Deed deed = Deed::command);

bool hasUnfinishedDeeds();  // whether any has yet to be sent or answered
bool hasUnforgottenDeeds(); // the same, without those that were there at the last call of forgetDeeds()
void forgetDeeds();         // the user goes on without their answers
unsigned getHistoryCount(); // of the `history` commands that are over. Each may have changed any object.
bool hasWaitingDeeds(const void* object); // whether any about it has yet to be sent

// The place of one deed in the queue, which keeps it, with all that `onTurn` holds, until it ends.
class Turn : public IBase {
public:
    // `onTurn` is called when the deed may go out, and again later if it didn't; after an Undo also before
    // its turn has come.
    Turn(Deed deed, const std::function<void(Turn*)>& onTurn, const void* about = nullptr);

    bool hasCome() const;
    bool precedesCommand() const; // whether the user has asked for one since
    bool followsHistory() const;  // whether the answer to an Undo is still to come
    void sent();                  // call this just before the request is sent
    void end(bool isAccepted);    // also if it was never sent
    // Ends. What `ask` asks for takes its place, if it still has one.
    void passOn(const std::function<void()>& ask);

    const Deed deed;
    const std::function<void(Turn*)> onTurn;
    const void* const about;
    bool isWaiting = true;            // it has neither been sent nor ended
    unsigned sentAt = 0;              // tick count
    bool isForgotten = false;         // see forgetDeeds()
    const char* whyDropped = nullptr; // not null: it is to be dropped
};
