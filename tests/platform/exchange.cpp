/*
 * Checks how text passes between UTF-8 and a one-byte code page, how memory handles behave once
 * freed, and how paths are read from a list of files in a block.
 */
#include "platform/exchange.h"

#include <gtest/gtest.h>

#include <cstring>

#include "platform/codepage.h"

using namespace std::string_literals;

// The caller owns the block and has to free it.
static HGLOBAL blockOf(const std::string& bytes) {
    HGLOBAL block = GlobalAlloc(GMEM_MOVEABLE, bytes.size());
    std::memcpy(GlobalLock(block), bytes.data(), bytes.size());
    return block;
}

TEST(Codepage, ExchangesTextWithUnicode) {
    EXPECT_EQ(toUtf8("na\xEFve \x80"), "na\u00EFve \u20AC");
    EXPECT_EQ(fromUtf8("na\u00EFve \u20AC"), "na\xEFve \x80");
    EXPECT_EQ(fromUtf8("\u0416 \U0001F600 z"), "? ? z");
}

TEST(Codepage, FileNamesComeBackAsTheyWent) {
    EXPECT_EQ(fromFileName("na\u00EFve \u20AC"), "na\xEFve \x80");
    for (auto name : {"plain", "na\u00EFve", "\u0416 \u00EF", "\u00C3\u00A9", "what?"})
        EXPECT_EQ(toFileName(fromFileName(name)), name);
}

TEST(Codepage, ReadsBrokenUtf8) {
    for (auto broken : {"\xC3"s, "\xC0\xAF"s, "\xE2\x82"s, "\xF8"s, "\xE0\x80\x80"s})
        EXPECT_EQ(fromUtf8(broken + "z"), std::string(broken.size(), '?') + "z");
}

TEST(MemoryBlock, FailsOnceFreed) {
    HGLOBAL block = GlobalAlloc(GMEM_MOVEABLE, 5);
    EXPECT_EQ(GlobalSize(block), 5u);
    EXPECT_EQ(GlobalFree(block), 0u);
    EXPECT_EQ(GlobalLock(block), nullptr);
    EXPECT_EQ(GetLastError(), ERROR_INVALID_HANDLE);
    EXPECT_EQ(GlobalFree(block), block);
}

TEST(FileList, AnswersWholePathsOfAnyBlock) {
    // The first byte is the offset of the names: 20 is right behind these 4 + 16 bytes, while 127
    // points outside the block and gives no files.
    auto header = [](char start) { return std::string{start, 0, 0, 0} + std::string(16, '\0'); };
    struct {
        std::string bytes;
        UINT count;
    } cases[] = {
        {header(20) + "/a\0/b c\0\0"s, 2},
        {header(20) + "/a\0/b"s, 1},
        {header(20), 0},
        {header(127) + "/a\0\0"s, 0},
        {"short", 0},
    };
    for (auto& [bytes, count] : cases) {
        HGLOBAL files = blockOf(bytes);
        EXPECT_EQ(DragQueryFileA(files, 0xFFFFFFFF, nullptr, 0), count) << bytes;
        GlobalFree(files);
    }

    HGLOBAL files = blockOf(cases[0].bytes);
    char path[4];
    EXPECT_EQ(DragQueryFileA(files, 1, nullptr, 0), 4u);
    // Four bytes hold three characters and the null, so "/b c" is cut.
    EXPECT_EQ(DragQueryFileA(files, 1, path, sizeof path), 3u);
    EXPECT_STREQ(path, "/b ");
    EXPECT_EQ(DragQueryFileA(files, 2, path, sizeof path), 0u);
    GlobalFree(files);
}
