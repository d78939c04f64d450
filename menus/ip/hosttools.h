#pragma once

class SlotList;

// The ways from a host to the tools that reach it or watch it: Ping, MAC Ping, Telnet, MAC Telnet and Torch.
// For a type with the slots "IP Address", "MAC Address" and "Interface".
SlotList& hostTools();
