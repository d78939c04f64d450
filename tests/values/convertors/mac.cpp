#include "values/convertors/mac.h"

#include "tests/values/convertors/documented.h"

namespace {

using Bytes = vector<unsigned char>;
const Bytes mac = {0x00, 0x00, 0x5e, 0x11, 0x22, 0x33}, zero(6, 0), full(6, 0xff);

TEST(Mac, ReadsAllCommonForms) {
    expectAsDocumented<Bytes>({
        {.convertor = macConvertor(false),
         .expects = "MAC address",
         .bothWays = {{mac, "00:00:5E:11:22:33"}},
         .onlyShows = {{{1, 2, 3, 4}, "XX:XX:XX:XX:XX:XX"}},
         .alsoReads = {{"00-00-5e-11-22-33", mac},
                       {"00005e112233", mac},
                       {"0:0:5e:11:22:33:", mac},
                       {" 00 00 5e 11 22 33", mac}},
         .refuses = {"00:00:00:00:00:00", "", "00:00:5e:11:22", "00:00:5e:11:22:33:44", "00::00:5e:11:22:33",
                     ":00:00:5e:11:22:33", "00:00:5e:11:22:3g", "+1:2:3:4:5:6", "00005e11223",
                     "00:005:e1:12:23"}},
        {.convertor = macConvertor(true),
         .expects = "MAC address",
         .bothWays = {{zero, "00:00:00:00:00:00"}},
         .alsoReads = {{"", zero}}},
    });
    expectAsDocumented<MacAndMask>({
        {.convertor = macMaskConvertor(),
         .expects = "MAC address/mask",
         .bothWays = {{{mac, full}, "00:00:5E:11:22:33"},
                      {{zero, zero}, "00:00:00:00:00:00"},
                      {{zero, full}, "00:00:00:00:00:00/FF:FF:FF:FF:FF:FF"},
                      {{mac, {0xff, 0xff, 0xff, 0, 0, 0}}, "00:00:5E:11:22:33/FF:FF:FF:00:00:00"}},
         .refuses = {"00:00:5e:11:22:33/", "00:00:5e:11:22:33/24"}},
    });
}

TEST(Mac, GroupsByVendor) {
    const std::initializer_list<std::tuple<Bytes, int, const char*>> vendors = {
        {mac, 0x00005e, "00:00:5E..."}, {{1, 2, 3, 4}, 0, ""}, {{}, 0, ""}};
    expectCategories<Bytes>(macConvertor(true), vendors);
    expectCategories<MacAndMask>(macMaskConvertor(), {{{mac, full}, 0x00005e, "00:00:5E..."}});
    expectOrder<Bytes>(macConvertor(true), {{}, zero, mac, {1}, full});
}

} // namespace
