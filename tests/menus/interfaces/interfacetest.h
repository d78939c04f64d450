#pragma once

#include "tests/menus/menutest.h"

// A router with one interface for each thing that the menus tell apart.
class InterfaceTest : public MenuTest {
protected:
    enum : unsigned { wan = 1, lan, console, office, radio, modem, web };

    static inline const Path interfacesPath{20, 0};
    static constexpr sample::Text name{0x10006};
    static constexpr sample::Number kind{0x10001}, abilities{0x10002}, link{0x10004};

    InterfaceTest() {
        using sample::id;
        // clang-format off
        interfaces = &router.add({.path = interfacesPath, .name = "interface", .commands = {2, 8, 1001}}, {
            {id(wan),     name("wan"),     kind(1),  abilities(0x22240), link(11), sample::Flag{0x1000e}},
            {id(lan),     name("lan"),     kind(1),  abilities(0x22040), link(12)},
            {id(console), name("console"), kind(1),  abilities(0)},
            {id(office),  name("office"),  kind(12), abilities(0x200)},
            {id(radio),   name("radio"),   kind(35), abilities(0x10000)}, // of a kind that no menu declares
            {id(modem),   name("modem"),   kind(58)},
            {id(web),     name("web"),     kind(46)},
        });
        // clang-format on
    }

    Section* interfaces;
};
