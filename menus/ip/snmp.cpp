// IP > SNMP: the router's agent, who may ask it, and the traps that it sends.
#include "menus/menus.h"
#include "menus/shared/addresses.h"
#include "menus/shared/icons.h"
#include "menus/shared/interfaces.h"

static unsigned* communityPath() { return path(34, 1); }
static unsigned* trapGeneratorPath() { return path(34, 2); }

// clang-format off
static CItem& settings() {
    return citem("SNMP Settings").path(34) | icon(monitoringIcon) | with({
        sbool("Enabled").id(1_bool),
        sstring("Contact Info").id(2_string),
        sstring("Location").id(3_string),
        sseparator(),
        sstring("Engine ID").id(10_string)          | optional,
        sseparator(),
        smulti("Trap Target").id(26_messages)       | of(eitherAddress(nullptr, 16_be32, 14_addr6) | hostNames),
        senum("Trap Community").id(17_u32)          | values(communityPath()),
        senum("Trap Version").id(18_u32)            | values({{0, "1"}, {1, "2"}, {3, "3"}}),
        smultiNumber("Trap Generators").id(19_u32s) | of(senum() | values(trapGeneratorPath())),
        smulti("Trap Interfaces").id(24_messages)   | of(senum().id(25_u32) | values(defenum(ifacePath(), 0, "all"))),
    });
}

static CMap& communities() {
    return cmap("Communities").path(communityPath()) | windowTitle("SNMP Communities") | icon(monitoringIcon) | with({
        sstring("Name").id(5_string)                | nonEmpty | width(100),
        smulti("Addresses").id(27_messages)         | of(eitherNetwork(snetwork().id(8_be32, 9_be32), snetwork6().id(22_addr6, 23_u32))) | width(160),
        senum("Security").id(15_u32)                | values({"none", "authorized", "private"}) | width(60),
        sbool("Read Access").id(6_bool)             | def(true) | width(60),
        sbool("Write Access").id(7_bool)            | width(60),
        sseparator(),
        senum("Authentication Protocol").id(20_u32) | values({"MD5", "SHA1"}),
        senum("Encryption Protocol").id(21_u32)     | values({"DES"}),
        sseparator(),
        spassword("Authentication Password").id(11_string),
        spassword("Encryption Password").id(12_string),
        spreset(),
    }) | named("SNMP Community", "Name");
}

// This list has no table: it only supplies the names that "Trap Generators" in the settings offers.
static CMap& trapGenerators() {
    return cmap("Trap Generators").path(trapGeneratorPath()) | unlisted | noTable | readOnly | autoStart | listCommand(100) | with({
        sstring("Name").id(0xfe0010_string),
    }) | named("Trap", "Name");
}

IService* snmpService() {
    return CService("IP", "SNMP", "SNMP Server", 500).add(settings()).add(communities()).add(trapGenerators()).service();
}
// clang-format on
