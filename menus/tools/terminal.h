#pragma once

#include "api/message/message.h"
#include "gen/type/cterminal.h"

// Console sessions that the router runs, each in a window of its own: the router's own console, or a
// connection that the router opens to another machine.

enum class TerminalType : unsigned { console, telnet, ssh, macTelnet, instance };

// The fields that tell openTerminal which session is wanted. A message without any of them opens the router's
// console.
namespace terminal {
enum Field : unsigned {
    type = 1,       // u32, a TerminalType
    ipAddress = 2,  // u32 in network order; 0 for none
    ip6Address = 3, // addr6
    zone = 4,       // u32: the interface of a link-local address; 0 for none
    macAddress = 5, // raw
    user = 6,       // string: the login name on the other machine
    instance = 7,   // u32: a virtual machine on the router; 0 for none
};
}

void registerTerminalProvider(); // lets the window manager restore the terminals of the client's last run
