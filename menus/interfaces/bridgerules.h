#pragma once

#include "gen/menu.h"

// What the filter rules and the NAT rules of bridges have in common, which is all but their chains and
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

// Without `outgoing`, a rule can't ask where a packet leaves.
SlotList& bridgeRuleMatchers(CEnum* chains, const char* firstChain, ValueList actions, bool outgoing);
