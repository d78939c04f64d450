// Who may use the router, and for what.
#include "demo/data/office.h"

namespace sample {
namespace {

constexpr Text name{1};

// Its number is a bit of the users' rights.
Fields policy(unsigned number, const char* called) {
    constexpr Text alias{2};
    constexpr Number type{3};
    return {id(number), name(called), alias(called), type(0)};
}

} // namespace

// clang-format off
void addUsers(DemoRouter& router) {
    router.add({.path = {13, 3}, .name = "policy"}, {
        policy(1, "local"), policy(2, "telnet"), policy(3, "ssh"), policy(4, "ftp"), policy(5, "reboot"),
        policy(6, "read"), policy(7, "write"), policy(8, "policy"), policy(14, "sensitive"),
    });

    constexpr Number group{2}, kind{18}, policies{2};
    enum : unsigned { full = 1, read };
    router.add({.path = {13, 1}, .name = "user", .secrets = {29, 30}}, {
        {name("admin"), group(full), kind(0), comment("system default user")},
        {name("guest"), group(read), kind(0)},
    });
    router.add({.path = {13, 2}, .name = "group"}, {
        {id(full), name("full"), policies(0x41fe)},
        {id(read), name("read"), policies(0x4e)},
    });
}

} // namespace sample
