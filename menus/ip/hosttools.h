#pragma once

class SlotList;

// The context menu's entries that open a tool on a host: Ping, MAC Ping, Telnet, MAC Telnet and Torch. The
// type that takes them must have the slots "IP Address", "MAC Address" and "Interface".
SlotList& hostTools();
