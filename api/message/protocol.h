#pragma once

#include "base/ip6address.h"
#include "base/string.h"

// The numbers that the client and the router agree on: fields, commands, statuses and errors. Their names in
// the log are in protocol.cpp.

constexpr unsigned noID = 0xffffffff; // no object, no command, no number; also the end of a handler path

enum : unsigned {
    // Routing and requests
    SYS_TO = 0x88ff0001,       // u32 array: the handlers that the message has yet to pass
    SYS_FROM = 0x88ff0002,     // u32 array: the path for the reply
    SYS_TYPE = 0x08ff0003,     // u32
    SYS_STATUS = 0x08ff0004,   // u32
    SYS_REPLYEXP = 0x00ff0005, // bool: the sender waits for a reply
    SYS_REQID = 0x08ff0006,    // u32, copied into the reply
    SYS_CMD = 0x08ff0007,      // u32
    SYS_ERRNO = 0x08ff0008,    // u32
    SYS_ERRSTR = 0x20ff0009,   // string

    // Objects
    STD_ID = 0x08fe0001,       // u32
    STD_OBJS = 0xa8fe0002,     // message array
    STD_GETALLID = 0x08fe0003, // u32: more pages follow; the request for the next page repeats it
    STD_NEXTID = 0x08fe0005,   // u32: the id of the next object in order; missing for the last object
    STD_DYNAMIC = 0x00fe0007,  // bool
    STD_INACTIVE = 0x00fe0008, // bool
    STD_DESCR = 0x20fe0009,    // string
    STD_DISABLED = 0x00fe000a, // bool
    STD_FINISHED = 0x00fe000b, // bool
    STD_DETAILS = 0x08fe000c,  // u32: which details a request asks for
    STD_STEP = 0x08fe000e,     // u32: a step of a setup
    STD_VALUES = 0x28fe000f,   // message: what a setup has gathered
    STD_DEAD = 0x08fe0013,     // u32: not 0 when the object is gone
    STD_NEXTPAGE = 0x28fe0015, // message: the request for the next page repeats it unchanged
    STD_FILTERS = 0xa8fe0016,  // message array
    STD_LIMIT = 0x08fe0018,    // u32: refuse to list more objects than this
    STD_TOTAL = 0x08fe0019,    // u32: how many objects the router has
};

// The STD_DETAILS of a plain request for objects. What its bits mean is the router's affair.
constexpr unsigned standardDetails = 5;

enum : unsigned { TYPE_REQUEST = 1, TYPE_REPLY = 2 };
enum : unsigned { STATUS_OK = 1, STATUS_ERROR = 2 };

enum : unsigned {
    CMD_NOOP = 0xfe0000,
    CMD_GETPOLICIES = 0xfe0001,
    CMD_GETOBJ = 0xfe0002,
    CMD_SETOBJ = 0xfe0003,
    CMD_GETALL = 0xfe0004,
    CMD_ADDOBJ = 0xfe0005,
    CMD_REMOVEOBJ = 0xfe0006,
    CMD_MOVEOBJ = 0xfe0007,
    CMD_SETUP = 0xfe0008,
    CMD_NOTIFY = 0xfe000b,
    CMD_GET = 0xfe000d,
    CMD_SET = 0xfe000e,
    CMD_START = 0xfe000f,
    CMD_POLL = 0xfe0010,
    CMD_CANCEL = 0xfe0011,
    CMD_SUBSCRIBE = 0xfe0012,
    CMD_UNSUBSCRIBE = 0xfe0013,
    CMD_RESET = 0xfe0016,
};

enum : unsigned {
    ERROR_OK = 0,
    ERROR_UNKNOWN = 0xfe0001,
    ERROR_BRKPATH = 0xfe0002,
    ERROR_NOTIMP = 0xfe0003,
    ERROR_UNKNOWNID = 0xfe0004,
    ERROR_MISSING = 0xfe0005,
    ERROR_FAILED = 0xfe0006,
    ERROR_EXISTS = 0xfe0007,
    ERROR_WRONGSTEP = 0xfe0008, // the values of a setup's step are refused; the setup goes on
    ERROR_NOTALLOWED = 0xfe0009,
    ERROR_TOOBIG = 0xfe000a,
    ERROR_UNKNOWNNEXTID = 0xfe000b,
    ERROR_BUSY = 0xfe000c,
    ERROR_TIMEOUT = 0xfe000d,
    ERROR_TOOMANY = 0xfe000e, // more objects than the limit allows
};

namespace nv {

// The name of a field, whatever its type. An unknown field's name lies in a buffer that the next call reuses.
const char* idName(unsigned tag);

// The name of a value of SYS_TYPE, SYS_STATUS, SYS_CMD or SYS_ERRNO, or null.
const char* valueName(unsigned tag, unsigned value);

// The name of the router's handler with the given number, or null. Number 0, which stands for the client, has
// an empty name.
const char* handlerName(unsigned number);

// The 16 bytes as pairs of lower-case hexadecimal digits, with colons between them.
string hexText(const IP6Address& address);

} // namespace nv
