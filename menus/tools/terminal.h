#pragma once

#include "api/message/message.h"
#include "gen/type/cterminal.h"

// Console sessions that the router runs, each in a window of its own: the router's own console, or a
// connection that the router opens to another machine.

enum class TerminalType : unsigned { console, telnet, ssh, macTelnet, instance };

// The fields that tell openTerminal which session is wanted. All may be missing: that is the router's
// console.
namespace terminal {
enum Field : unsigned {
    type = 1,       // u32, a TerminalType
    ipAddress = 2,  // u32 in network order; 0 for none
    ip6Address = 3, // addr6
    zone = 4,       // u32: the interface of a link-local address; 0 for none
    macAddress = 5, // raw
    user = 6,       // string: the name at the other machine
    instance = 7,   // u32: a virtual machine on the router; 0 for none
};
}

void registerTerminalProvider(); // brings back the terminals that were open when the client last ended
