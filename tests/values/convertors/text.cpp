/*
 * Covers free text, version numbers and yes/no flags: what is accepted, how it is shown and how it
 * sorts. Text is kept as typed, with its length as the limit, while versionCode packs a version
 * into one number. The flag convertors show values and refuse the texts tried on them, even their
 * own "yes".
 */
#include "values/convertors/text.h"

#include "tests/values/convertors/documented.h"
#include "values/convertors/booleans.h"

namespace {

constexpr unsigned open = 0xFFFFFFFF;

TEST(Text, KeepsWhatWasTyped) {
    const string eight = "12345678", sixtyFour(64, 'x');
    expectAsDocumented<string>({
        {.convertor = textConvertor(0, open),
         .expects = "text",
         .bothWays = {{"", ""}, {" a\xe9 ", " a\xe9 "}}},
        {.convertor = textConvertor(1, open), .expects = "non empty text", .refuses = {""}},
        {.convertor = textConvertor(0, 3), .expects = "text with maximum 3 symbols", .refuses = {"1234"}},
        {.convertor = textConvertor(8, 64),
         .expects = "text with at least 8 and maximum 64 symbols",
         .bothWays = {{eight, "12345678"}, {sixtyFour, sixtyFour.c_str()}},
         .refuses = {"1234567", (sixtyFour + "x").c_str()}},
    });
}

TEST(Text, GroupsByLetterAndOrdersAsPeopleCount) {
    Reference<IConvertor> text = textConvertor(0, open);
    // A text is grouped under its first letter in upper case; the byte 0xe9 stays as it is and is
    // expected as 233, not as a negative char.
    expectCategories<string>(text, {{"bridge", 'B', "B"}, {"", 0, ""}, {"\xe9t\xe9", 0xe9, "\xe9"}});
    expectOrder<string>(text, {"", "B", "a", "ether2", "ether10", "ether10x"});
    expectOrder<string>(versionConvertor(), {"none", "6.9", "6.10", "6.41beta3", "6.41rc1", "6.41", "7.1"});
}

TEST(Text, ReadsVersions) {
    // One byte each for major, minor, stage and number. The letters a, b, c and f rise from alpha
    // to final, so 6.41beta3 is below 6.41rc1 and that below 6.41. A test version adds 128 to its
    // number: 6.40.2test ends in 130.
    auto code = [](unsigned major, unsigned minor, char stage, unsigned number) {
        return major << 24 | minor << 16 | stage << 8 | number;
    };
    for (auto [version, expected] : {
             std::pair{"6.40", code(6, 40, 'f', 0)},
             {"6.40.5", code(6, 40, 'f', 5)},
             {"6.41alpha1", code(6, 41, 'a', 1)},
             {"6.41beta3", code(6, 41, 'b', 3)},
             {"6.41rc1", code(6, 41, 'c', 1)},
             {"6.40.1rc", code(6, 40, 'c', 1)},
             {"6.40test", code(6, 40, 'f', 128)},
             {"6.40.2test", code(6, 40, 'f', 130)},
             {"6.40final", code(6, 40, 'f', 0)},
         })
        EXPECT_EQ(versionCode(version), expected) << version;
    // A text that is no complete version gives 0, which is below the codes above.
    for (const char* other :
         {"", "6", "6.x", "6.", "6.40.", "6.41Beta3", "6.41beta3b", "6.40.1rc2", "6.40 x", "-6.4"})
        EXPECT_EQ(versionCode(other), 0u) << other;
}

TEST(Text, ShowsFlags) {
    expectAsDocumented<unsigned char>({
        {.convertor = boolConvertor(),
         .expects = "boolean",
         .onlyShows = {{0, "no"}, {1, "yes"}, {2, "yes"}},
         .refuses = {"yes", ""}},
        {.convertor = invertedBoolConvertor(), .expects = "boolean", .onlyShows = {{0, "yes"}, {1, "no"}}},
        {.convertor = notConvertor(), .expects = "boolean", .onlyShows = {{0, ""}, {1, "!"}}},
    });
    expectOrder<unsigned char>(boolConvertor(), {0, 1});
}

} // namespace
