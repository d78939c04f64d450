// Email: the server through which the router sends mail, and one message sent by hand.
#include "menus/files/files.h"
#include "menus/menus.h"
#include "menus/shared/addresses.h"

static constexpr unsigned sendMessage = 123;

// clang-format off
static CItem& settings() {
    return citem("Email Settings").path(40) | with({
        eitherAddress("Server", 1_be32, 12_addr6),
        snumber("Port").id(7_u32)        | optional | range(0, 65535),
        sstring("From").id(3_string),
        sstring("User").id(8_string)     | optional,
        ssecret("Password").id(9_string) | optional,
        sonlyIfSet("Port"), sonlyIfSet("User"), sonlyIfSet("Password"),
    });
}

static CDoit& message() {
    return cdoit("Send Email").path(40) | command(sendMessage) | with({
        eitherAddress("Address", 1_be32, 12_addr6) | hostNames,
        snumber("Port").id(7_u32)                  | optional | range(0, 65535),
        sstring("User").id(8_string)               | optional | maxLength(255),
        ssecret("Password").id(9_string)           | optional | maxLength(255),
        sbool("TLS").id(10_bool),
        sseparator(),
        sstring("To").id(2_string),
        smultiString("CC").id(11_strings)          | of(sstring()),
        sstring("From").id(3_string),
        sstring("Subject").id(4_string),
        smultilineString("Body").id(5_string)      | lines(10) | characters(20),
        sstring("File").id(6_string)               | values(filePath()),
        sforget("Password"),
        sonlyIfSet("Port"), sonlyIfSet("User"), sonlyIfSet("Password"),
    });
}
// clang-format on

IService* emailService() {
    return CService("Tools", "Email", "Email", 500).add(settings()).add(message()).service();
}
