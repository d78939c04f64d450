// MAC Server: the services that are reached by MAC address, without IP, their interfaces and their sessions.
#include "gen/menu.h"
#include "menus/menus.h"
#include "menus/shared/interfaces.h"

// clang-format off
static CMap& servedInterfaces(const char* name, const unsigned* server, const char* titleOfOne) {
    return cmap(name).path(server) | with({
        senum("Interface").id(1_u32) | values(defenum(ifacePath(), 0, "all")) | width(100),
        senable(), spreset(),
    }) | named(titleOfOne, "Interface");
}

static CItem& pingServer() {
    return citem("MAC Ping Server").path(18) | with({sbool("MAC Ping Server Enabled").id(1_bool)});
}

static CMap& sessions() {
    return cmap("Active Sessions").path(15, 2) | readOnly | refresh(3000) | with({
        senum("Interface").id(1_u32)          | values(ifacePath()) | width(100),
        smacAddress("Src. Address").id(2_raw) | width(100),
        sinterval("Uptime").id(3_u32)         | width(60),
    }) | named("MAC Session", "Src. Address");
}

IService* macServerService() {
    return CService("Tools", "MAC Server", "MAC Server", 500)
        .add(servedInterfaces("Telnet Interfaces", path(15, 1), "MAC Telnet Server"))
        .add(pingServer())
        .add(servedInterfaces("Gradek Interfaces", path(2, 1), "MAC Gradek Server"))
        .add(sessions())
        .service();
}
// clang-format on
