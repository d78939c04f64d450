#include "api/message/protocol.h"

#include <cstdio>
#include <iterator>

#include "api/message/identifiers.h"

namespace nv {

namespace {
struct Name {
    unsigned number;
    const char* text;
};
} // namespace

#define NAMED(constant)                                                                                      \
    { constant, #constant }

static const Name fields[] = {NAMED(SYS_TO),
                              NAMED(SYS_FROM),
                              NAMED(SYS_TYPE),
                              NAMED(SYS_STATUS),
                              NAMED(SYS_REPLYEXP),
                              NAMED(SYS_REQID),
                              NAMED(SYS_CMD),
                              NAMED(SYS_ERRNO),
                              NAMED(SYS_ERRSTR),
                              {0xff000a, "SYS_USER"},
                              {0xff000b, "SYS_POLICY"},
                              {0xff000d, "SYS_CTRL"},
                              {0xff000f, "SYS_CTRL_ARG"},
                              {0xff0013, "SYS_RADDR6"},
                              NAMED(STD_ID),
                              NAMED(STD_OBJS),
                              NAMED(STD_GETALLID),
                              {0xfe0004, "STD_GETALLNO"},
                              NAMED(STD_NEXTID),
                              {0xfe0006, "STD_UNDOID"},
                              NAMED(STD_DYNAMIC),
                              NAMED(STD_INACTIVE),
                              NAMED(STD_DESCR),
                              NAMED(STD_DISABLED),
                              NAMED(STD_FINISHED),
                              NAMED(STD_DEAD)};

static const Name types[] = {NAMED(TYPE_REQUEST), NAMED(TYPE_REPLY)};
static const Name statuses[] = {NAMED(STATUS_OK), NAMED(STATUS_ERROR)};
static const Name commands[] = {
    NAMED(CMD_NOOP),   NAMED(CMD_GETPOLICIES), NAMED(CMD_GETOBJ),  NAMED(CMD_SETOBJ), NAMED(CMD_GETALL),
    NAMED(CMD_ADDOBJ), NAMED(CMD_REMOVEOBJ),   NAMED(CMD_MOVEOBJ), NAMED(CMD_NOTIFY), NAMED(CMD_GET),
    NAMED(CMD_SET),    NAMED(CMD_START),       NAMED(CMD_POLL),    NAMED(CMD_CANCEL), NAMED(CMD_RESET)};
static const Name errors[] = {NAMED(ERROR_OK),     NAMED(ERROR_UNKNOWN),       NAMED(ERROR_BRKPATH),
                              NAMED(ERROR_NOTIMP), NAMED(ERROR_UNKNOWNID),     NAMED(ERROR_MISSING),
                              NAMED(ERROR_FAILED), NAMED(ERROR_EXISTS),        NAMED(ERROR_NOTALLOWED),
                              NAMED(ERROR_TOOBIG), NAMED(ERROR_UNKNOWNNEXTID), NAMED(ERROR_BUSY),
                              NAMED(ERROR_TIMEOUT)};

#undef NAMED

// The router's handlers, by number.
static const char* const handlers[] = {
    "",
    "ID_LOADER",
    "ID_SSLPROXY",
    "ID_LOG",
    "ID_MCAST",
    "ID_RADIUS",
    "ID_MODULER",
    "ID_SIGWATCH",
    "ID_SSH",
    "ID_UNICL",
    "ID_DISCOVER",
    "ID_NOTIFIER",
    "ID_HEALTH",
    "ID_USER",
    "ID_RESOLVER",
    "ID_MACTELNET",
    "ID_BRIDGE",
    "ID_UNDO",
    "ID_MACPING",
    "ID_CERM",
    "ID_NET",
    "ID_PACMAN",
    "ID_PING",
    "ID_DHCP",
    "ID_SYSTEM",
    "ID_GRAPHING",
    "ID_TRACEROUTE",
    "ID_PPP",
    "ID_UPNP",
    "ID_RATEX",
    "ID_BSERV",
    "ID_L2TP",
    "ID_RLANUTIL",
    "ID_WEBPROXY",
    "ID_SNMP",
    "ID_PHONE",
    "ID_MASQMOD",
    "ID_WATTY",
    "ID_FPING",
    "ID_LCDPANEL",
    "ID_EMAIL",
    "ID_PPTP",
    "ID_NETSTATS",
    "ID_DHCPCLIENT",
    "ID_ROUTE",
    "ID_SNIFFER",
    "ID_TRAFLOG",
    "ID_NTP",
    "ID_COMMAND",
    "ID_ISDN",
    "ID_TRAFWWW",
    "ID_NETWATCH",
    "ID_PORTMAN",
    "ID_ISDNCHANNEL",
    "ID_UPS",
    nullptr,
    "ID_EOIP",
    "ID_SCAN",
    "ID_GPS",
    "ID_FORMIN",
    "ID_QBADMIN",
    "ID_QBBIOS",
    "ID_SERCON",
    "ID_HOTSPOT",
    "ID_PPPOE",
    nullptr,
    "ID_AU",
    "ID_BACKUP",
    "ID_SERMGR",
    "ID_SCHEDULER",
    "ID_WWW",
    "ID_TRAFFIC_MONITOR",
    "ID_FILEMAN",
    "ID_PRISM",
    "ID_PAKDOWN",
    "ID_WATCHDOG",
    "ID_MEPTY",
    "ID_PSPEED",
    "ID_DDNS",
    "ID_DISKD",
    "ID_PREFLIST",
    "ID_OSPFCONF",
    "ID_RIPCONF",
    "ID_PPPMAN",
    "ID_IPPOOL",
    "ID_RACOON",
    "ID_ARPD",
    "ID_ATHEROS",
    "ID_WIRELESS",
    "ID_EEP",
    "ID_QBINST",
    "ID_ALIGN",
    "ID_CHANGE_FONT",
    "ID_VRRP",
    "ID_MSGFW",
    "ID_MEMTEST",
    "ID_WPROXY",
    "ID_TRAFFLOW",
    "ID_WEBCFG",
    "ID_MIPSCFG",
    "ID_MANAGER",
    "ID_SCANNER",
    "ID_ART",
    "ID_ZUVE",
    "ID_ZUVEW",
    "ID_NWIRELESS",
    "ID_SFETCH",
};

template<unsigned size>
static const char* find(const Name (&names)[size], unsigned number, unsigned mask = 0xffffffff) {
    for (const Name& name : names)
        if ((name.number & mask) == (number & mask)) return name.text;
    return nullptr;
}

const char* idName(unsigned tag) {
    if (const char* name = find(fields, tag, 0xffffff)) return name;
    unsigned space = tag >> 16 & 0xff;
    const char* word = space == 0      ? "global"
                       : space == 0xfd ? "local"
                       : space == 0xfe ? "std"
                       : space == 0xff ? "sys"
                                       : "ns";
    static char text[80];
    snprintf(text, sizeof text, "%s(%d)", word, tag & 0xffff);
    return text;
}

const char* valueName(unsigned tag, unsigned value) {
    switch (makeTag(tag, u32Type)) {
    case SYS_TYPE:
        return find(types, value);
    case SYS_STATUS:
        return find(statuses, value);
    case SYS_CMD:
        return find(commands, value);
    case SYS_ERRNO:
        return find(errors, value);
    default:
        return nullptr;
    }
}

const char* handlerName(unsigned number) { return number < std::size(handlers) ? handlers[number] : nullptr; }

string hexText(const IP6Address& address) {
    string text;
    for (unsigned char byte : address.bytes) {
        char pair[4];
        snprintf(pair, sizeof pair, "%2.2x:", byte);
        text += pair;
    }
    text.resize(text.size() - 1);
    return text;
}

} // namespace nv
