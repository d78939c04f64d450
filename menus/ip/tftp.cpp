// IP > TFTP: which clients may read or write which of the router's files, and under what name.
#include "menus/menus.h"
#include "menus/shared/addresses.h"

// clang-format off
static CMap& rules() {
    return cmap("TFTP Rules").path(64, 1) | ordered | refresh(5000) | with({
        smulti("IP Addresses").id(9_messages) | width(160)
            | of(eitherNetwork(snetwork().id(10_be32, 11_be32) | addressRange, snetwork6().id(7_addr6, 8_u32))),
        sstring("Req. Filename").id(2_string) | width(100),
        sstring("Real Filename").id(3_string) | width(100),
        sbool("Allow").id(4_bool)             | def(true) | width(50),
        sbool("Read Only").id(5_bool)         | def(true) | width(50),
        sseparator(),
        snumber("Hits").id(6_u32)             | readOnly | width(60),
        senable(),
    }) | named("TFTP", "IP Addresses");
}
// clang-format on

IService* tftpService() { return CService("IP", "TFTP", "TFTP", 500).add(rules()).service(); }
