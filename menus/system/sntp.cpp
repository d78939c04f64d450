// SNTP Client: where the router gets the time from. The menu is left out when the add-on "ntp" is loaded.
#include "menus/menus.h"
#include "menus/system/common.h"

static constexpr unsigned unicast = 0;

// clang-format off
static SUnion& whicheverIsSet(const char* name, nv::be32_id v4, nv::addr6_id v6) {
    return sunion(name) | with({sipAddress().id(v4) | readOnly | optional, sip6Address().id(v6) | readOnly | optional});
}

static CType& sntpClient() {
    return citem("SNTP Client").path(24, 9) | refresh(1000) | with({
        sbool("Enabled").id(4_bool),
        senum("Mode").id(1_u32)                                     | values({"unicast", "broadcast"}),
        eitherAddress("Primary NTP Server", 2_be32, 10_addr6)       | hostNames | when("unicast"),
        eitherAddress("Secondary NTP Server", 5_be32, 11_addr6)     | optional | hostNames | when("unicast"),
        smulti("Dyanmic Servers").id(8_messages)                    | readOnly | of(whicheverIsSet(nullptr, 2_be32, 6_addr6)),
        sseparator(),
        snumber("Poll Interval").id(102_u32)                        | readOnly | unit("s"),
        eitherAddress("Active Server", 103_be32, 111_addr6)         | readOnly | optional,
        whicheverIsSet("Last Update From", 104_be32, 109_addr6)     | readOnly | optional,
        sage("Last Update").id(106_u32)                             | readOnly | optional | scale(100) | unit("ago"),
        sbigDecimal("Last Adjustment").id(101_u64)                  | readOnly | optional | unit("us"),
        sseparator(),
        whicheverIsSet("Last Bad Packet From", 105_be32, 110_addr6) | readOnly | optional,
        sage("Last Bad Packet").id(107_u32)                         | readOnly | optional | scale(100) | unit("ago"),
        sstring("Last Bad Packet Reason").id(108_string)            | readOnly,

        scond("unicast").on("Mode", createEqualPredicate(unicast)),
    });
}

IService* sntpClientService() {
    return CService("System", "SNTP Client", "SNTP Client", 500)
        .on(createNotPredicate(createAddonPredicate("ntp"))).add(sntpClient()).service();
}
// clang-format on
