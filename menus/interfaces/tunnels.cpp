// Interfaces that carry packets to another router inside IP packets.
#include "gen/menu.h"
#include "menus/interfaces/kinds.h"
#include "menus/shared/interfaces.h"

// clang-format off
static SOpt& keepalive(nv::bool_id used, nv::u32_id seconds) {
    return sopt("Keepalive Interval").id(used).slot(sinterval().id(seconds) | def(10));
}

static SEnum& dscp(nv::u32_id field) {
    return senum("DSCP").id(field) | values({{256, "inherit"}}) | otherwise(snumber() | range(0, 63));
}

CMap& eoipTunnelKind() {
    return interfaceKind("EoIP Tunnel", iface::eoipTunnel) | with({
        mtu(1500)                                  | width(50),
        smacAddress("MAC Address").id(1001_raw)    | randomDefault,
        arpMode(),
        sseparator(),
        sipAddress("Local Address").id(2001_be32)  | optional,
        sipAddress("Remote Address").id(2002_be32) | nonZero,
        snumber("Tunnel ID").id(2003_u32)          | range(0, 65535),
        sseparator(),
        keepalive(2004_bool, 2005_u32),
    }) | named("Interface", "Name", "eoip-tunnel");
}

CMap& ipTunnelKind() {
    return interfaceKind("IP Tunnel", iface::ipTunnel) | with({
        mtu(1480)                                  | width(50),
        sseparator(),
        sipAddress("Local Address").id(1001_be32)  | nonZero,
        sipAddress("Remote Address").id(1002_be32) | nonZero,
        sseparator(),
        dscp(1003_u32),
    }) | named("Interface", "Name", "ipip");
}

CMap& greTunnelKind() {
    return interfaceKind("GRE Tunnel", iface::greTunnel) | with({
        mtu(1476)                                  | width(50),
        sseparator(),
        sipAddress("Local Address").id(2001_be32)  | optional,
        sipAddress("Remote Address").id(2002_be32) | nonZero,
        sseparator(),
        keepalive(2003_bool, 2004_u32),
        dscp(2005_u32),
    }) | named("Interface", "Name", "gre-tunnel");
}
// clang-format on
