// Telnet: a form that asks to which machine the router shall open a terminal session. "New Terminal" and
// other menus open their sessions through this form too, some with session types that it doesn't offer the
// user.
#include "gen/menu.h"
#include "menus/ip/neighbors.h"
#include "menus/menus.h"
#include "menus/tools/terminal.h"

static constexpr unsigned telnet = unsigned(TerminalType::telnet), ssh = unsigned(TerminalType::ssh),
                          macTelnet = unsigned(TerminalType::macTelnet),
                          instance = unsigned(TerminalType::instance);
static constexpr LinkConverter routerConsole = conv_const_0; // sets the type to TerminalType::console

// clang-format off
static enumfilter offeredTypes() {
    return enumfilter({"", "Telnet", "SSH", "MAC Telnet"}, {{telnet}, {ssh, createAddonPredicate("secure")}, {macTelnet}});
}

// The fields' numbers must match terminal::Field.
static CDoit& session() {
    return cterminal("Telnet") | with({
        senum("Type").id(1_u32) | values(offeredTypes()) | radio | def(telnet),
        sdeck() | selectedBy("Type") | with({
            spane(telnet, ssh), sunion("Address") | keepsChoice | with({sipAddress().id(2_be32) | nonZero, sip6ZonedAddress().id(3_addr6, 4_u32)}),
            spane(macTelnet),   smacAddress("MAC Address").id(5_raw) | required | values(neighborPath()),
            spane(instance),    snumber("VM").id(7_u32),
        }),
        sdeck() | selectedBy("Type") | with({
            spane(ssh),         sstring("User").id(6_string) | fromLogin,
        }),
    });
}
// clang-format on

IService* telnetService() { return CService("Tools", "Telnet", "Telnet", 500).add(session()).service(); }

IService* newTerminalService() {
    registerTerminalProvider();
    return CService("New Terminal", "Terminal", 500)
        .add(calias("Terminal").open("Tools", "Telnet", "Telnet").link("Type", routerConsole))
        .service();
}
