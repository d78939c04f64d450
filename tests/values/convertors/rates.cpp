/*
 * Checks the texts that amounts get: which unit is picked, which digits remain and how they are
 * grouped. Many cases sit just below and just at a change of unit, for 32-bit and 64-bit values.
 */
#include "values/convertors/rates.h"

#include "tests/values/convertors/documented.h"

namespace {

// Bit rates move to the next unit at 2000, byte counts at 5000. The tenths differ too: 1999999 bps
// is cut to 1999.9 kbps, while 5000 bytes, about 4.88 KiB, are rounded to 4.9.
TEST(Rates, ShowTheUnitThatKeepsThemShort) {
    expectAsDocumented<unsigned>({
        {.convertor = bitrateConvertor(),
         .expects = "bitrate",
         .onlyShows = {{1999, "1999 bps"},
                       {2000, "2.0 kbps"},
                       {1999999, "1999.9 kbps"},
                       {2000000, "2.0 Mbps"},
                       {2500000000, "2.5 Gbps"}},
         .refuses = {"", "1", "2.0 kbps"}},
        {.convertor = bytesConvertor(),
         .expects = "bytes",
         .onlyShows =
             {{4999, "4999 B"}, {5000, "4.9 KiB"}, {5000000, "4.8 MiB"}, {4294967295, "4096.0 MiB"}}},
        {.convertor = kbytesConvertor(),
         .expects = "bytes",
         .onlyShows = {{4999, "4999 kB"}, {5000, "5.0 MB"}, {4999999, "4999.9 MB"}, {5000000, "5.0 GB"}}},
        {.convertor = decimalConvertor(),
         .expects = "decimal",
         .onlyShows = {{999, "999"}, {1005, "1 005"}, {1000000, "1 000 000"}, {4294967295, "4294 967 295"}}},
    });
    expectAsDocumented<unsigned long long>({
        {.convertor = bigBitrateConvertor(),
         .expects = "bitrate",
         .onlyShows = {{1999, "1999 bps"}, {~0ull, "18446744073.7 Gbps"}}},
        {.convertor = bigBytesConvertor(),
         .expects = "bytes",
         .onlyShows = {{4999999999, "4768.4 MiB"}, {5000000000, "4.7 GiB"}, {~0ull, "17179869184.0 GiB"}}},
    });
    // The literal 9223372036854775808 does not fit a long long, so the lowest value needs one more
    // subtraction. Its text shows that two groups of three are split off and the rest stays whole.
    constexpr long long smallest = -9223372036854775807 - 1;
    expectAsDocumented<long long>({{.convertor = bigDecimalConvertor(),
                                    .expects = "decimal",
                                    .onlyShows = {{-1234, "-1 234"}, {smallest, "-9223372036854 775 808"}}}});
    expectOrder<long long>(bigDecimalConvertor(), {-5, 0, 5});
}

} // namespace
