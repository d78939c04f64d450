#include "api/container/policies.h"

#include "api/routing/handler.h"
#include "wtk/window/events.h"

static constexpr unsigned isPermittedField = 2;

void CommandPolicies::setPermitted(unsigned code, bool permitted) {
    for (Command& command : commands)
        if (command == code) {
            if (command.allowed) command.permitted = permitted;
            return;
        }
}

void CommandPolicies::load(const unsigned* path) {
    nv::message request;
    // The answer comes through the global handler, perhaps after the owner has gone.
    auto onAnswer = [self = Reference<CommandPolicies>(this)](const nv::message& answer) {
        self->loaded = true;
        if (isError(answer)) return;
        for (auto& flat : *answer.findMessageArray(STD_OBJS)) {
            nv::message policy(flat);
            self->setPermitted(policy.getU32(STD_ID), policy.getBool(isPermittedField));
        }
        self->listeners.tell(createEvent());
    };
    getGlobalHandler()->request(CMD_GETPOLICIES, path, request, bindReply(onAnswer), 0);
}
