#pragma once

#include "gen/menu.h"

// The slots that the filter rules and the NAT rules of bridges share. The two differ only in their chains and
// actions.

namespace bridgeAction {
enum : unsigned {
    accept,
    passthrough,
    drop,
    jump,
    goBack,
    logPacket,
    markPacket,
    srcNat,
    dstNat,
    redirect,
    arpReply,
    setPriority
};
}

// Without `outgoing`, a rule lacks the matchers "Out. Interface" and "Out. Bridge".
SlotList& bridgeRuleMatchers(CEnum* chains, const char* firstChain, ValueList actions, bool outgoing);
