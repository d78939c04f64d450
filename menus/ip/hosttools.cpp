#include "menus/ip/hosttools.h"

#include "gen/menu.h"

static constexpr LinkConverter telnetSession = conv_const_1, macTelnetSession = conv_const_3;

// clang-format off
SlotList& hostTools() {
    return slotList() | with({
        scontextMenu("Ping").open("Tools", "Ping", "Ping").link("IP Address", "Ping To"),
        scontextMenu("MAC Ping").open("Tools", "Ping", "Ping").link("MAC Address", "Ping To"),
        scontextMenu("Telnet").open("Tools", "Telnet", "Telnet")
            .link(nullptr, "Type", telnetSession).link("IP Address", "Address"),
        scontextMenu("MAC Telnet").open("Tools", "Telnet", "Telnet")
            .link(nullptr, "Type", macTelnetSession).link("MAC Address", "MAC Address"),
        scontextMenu("Torch").open("Tools", "Torch", "Torch")
            .link("Interface", "Interface").link("IP Address", "Src. Address", conv_u32_network)
            .link(nullptr, "Protocol ", conv_const_true).link(nullptr, "Port ", conv_const_true), // the names of Torch's check boxes end in a blank
    });
}
// clang-format on
