#pragma once

#include "api/message/protocol.h"
#include "base/listeners.h"

// The commands that one owner sends along its path: whether its declaration allows them, and whether the
// router permits them to this user. Commands that the router doesn't name stay forbidden.
class CommandPolicies : public IBase {
public:
    struct Command {
        unsigned command = noID;
        bool allowed = false;
        bool permitted = false;

        operator unsigned() const { return command; }
        void set(unsigned newCommand, bool newAllowed) {
            command = newCommand;
            allowed = newAllowed;
        }
    };

    // Asks the router what is permitted; `listeners` are told unless it refuses.
    void load(const unsigned* path);
    bool isLoaded() const { return loaded; }
    void setPermitted(unsigned command, bool permitted);

    Command commands[6];
    Listeners listeners;

private:
    bool loaded = false;
};
