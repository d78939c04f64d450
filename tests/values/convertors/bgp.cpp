#include "values/convertors/bgp.h"

#include "base/numberpair.h"
#include "tests/values/convertors/documented.h"
#include "values/convertors/enums.h"

namespace {

TEST(Bgp, ReadsSystemsAndCommunities) {
    expectAsDocumented<unsigned>({
        {.convertor = asConvertor(),
         .expects = "AS number or 2 numbers seperated with dot",
         .bothWays = {{65001, "65001"}, {4294967295, "4294967295"}},
         .alsoReads = {{"1.10", 65546}, {"1.", 65536}, {"", 0}},
         .refuses = {"65536.1", "1.65536", "1.2.3", "1. ", "-1", "1.-1", "4294967296"}},
    });
    static const MapEntry known[] = {{0xFFFFFF01, "no-export"}, {0, nullptr}};
    expectAsDocumented<NumberPair>({
        {.convertor = communityConvertor(createEnum(known)),
         .expects = "AS:number",
         .bothWays = {{{65000, 100}, "65000:100"}, {{0xFFFFFF01, 0}, "no-export"}},
         .alsoReads = {{"1:", {1, 0}}, {":1", {0, 1}}},
         .refuses = {"70000:1", "1:70000", "65000", "", "1:x", "1:2:3", "1:4294967296", "No-export"}},
        {.convertor = communityConvertor(nullptr),
         .expects = "AS:number",
         .bothWays = {{{1, 2}, "1:2"}},
         .refuses = {"no-export"}},
    });
}

} // namespace
