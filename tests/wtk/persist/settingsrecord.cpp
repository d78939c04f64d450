/*
 * Checks a record of keys and values in memory and in its two byte forms, and the packing of
 * numbers into values. Expected bytes are spelled out with bytes(), files are temporary ones
 * wrapped in File, and get() makes a missing key visible as "(none)". The two forms differ: a file
 * entry begins with its whole length, low byte first, and a zero length ends the record; a blob
 * entry has separate lengths for key and value, the latter high byte first, and no end mark.
 */
#include "wtk/persist/settingsrecord.h"

#include <gtest/gtest.h>

#include "base/reference.h"
#include "tests/print.h"

namespace {

string bytes(std::initializer_list<int> values) {
    string text;
    for (int value : values) text += static_cast<char>(value);
    return text;
}

// What the record writes to a file, and what it reads from one.
struct File {
    // Rewinding lets readFile begin at the first byte, and is also needed between writing and
    // reading one stream.
    explicit File(const string& content = "") : file(std::tmpfile()) {
        std::fwrite(content.c_str(), 1, content.size(), file);
        std::rewind(file);
    }
    ~File() { std::fclose(file); }
    // Reads at most 1000 bytes, which is enough for the records here.
    string content() {
        std::rewind(file);
        string text(1000, 0);
        text.resize(std::fread(text.begin(), 1, text.size(), file));
        return text;
    }
    std::FILE* file;
};

// A missing key leaves value as it is, so "(none)" can be told from an empty value.
string get(IMessage* record, const string& key) {
    string value = "(none)";
    unpackData(record->get(key), value);
    return value;
}

class SettingsRecord : public testing::Test {
protected:
    const Reference<IMessage> record = createMessage();
};

TEST_F(SettingsRecord, AddsOnceAndSetsAlways) {
    record->add("a", "1");
    record->add("a", "2");
    EXPECT_EQ(get(record, "a"), "1");
    // The pointer is taken before set, which must change the value in place for it to show "3".
    string* place = record->get("a");
    record->set("a", "3");
    EXPECT_EQ(*place, "3");
    record->remove("a");
    record->remove("a");
    EXPECT_EQ(record->get("a"), nullptr);
}

TEST_F(SettingsRecord, HasItsFileForm) {
    File empty;
    EXPECT_EQ(record->writeFile(empty.file), 2u);
    EXPECT_EQ(empty.content(), bytes({0, 0}));

    record->set("id", packData(1));
    File file;
    // 2 bytes of length, 7 of entry and 2 of end make 11.
    EXPECT_EQ(record->writeFile(file.file), 11u);
    EXPECT_EQ(file.content(), bytes({7, 0, 2, 'i', 'd', 1, 0, 0, 0, 0, 0}));
    File full;
    full.file = std::freopen("/dev/full", "w", full.file);
    // Without a buffer the full device refuses the bytes during writeFile and not at a later
    // flush.
    std::setvbuf(full.file, nullptr, _IONBF, 0);
    EXPECT_EQ(record->writeFile(full.file), 0u);
}

TEST_F(SettingsRecord, KeepsWhatIsWholeInADamagedFile) {
    struct {
        string content;
        unsigned read;
        const char *a, *b;
    } cases[] = {
        {bytes({3, 0, 1, 'a', '1', 3, 0, 1, 'a', '2', 0, 0}), 12, "1", "(none)"},
        {bytes({3, 0, 9, 'x', 'x', 3, 0, 1, 'b', '2', 0, 0}), 7, "(none)", "2"},
        {bytes({3, 0, 1, 'a', '1', 9, 0, 1, 'b', '2'}), 5, "1", "(none)"},
        {bytes({3, 0, 1, 'a', '1', 9}), 5, "1", "(none)"},
        {bytes({2, 0, 1, 'a'}), 4, "", "(none)"},
        {"", 0, "(none)", "(none)"},
    };
    // The count covers entries that were taken and the end mark. In the second case a key length
    // of 9 overruns its entry of 3, so those 5 bytes don't count: 5 + 2 = 7. Of a repeated key the
    // first value stays.
    for (auto& [content, read, a, b] : cases) {
        const Reference<IMessage> damaged = createMessage();
        File file(content);
        EXPECT_EQ(damaged->readFile(file.file), read);
        EXPECT_EQ(get(damaged, "a"), a);
        EXPECT_EQ(get(damaged, "b"), b);
    }
}

TEST_F(SettingsRecord, HasItsBlobForm) {
    record->set("id", packData(1));
    char buffer[10];
    // The buffer must be one byte larger than the 9 that are written.
    EXPECT_EQ(record->writeBlob(buffer, 9), -1);
    EXPECT_EQ(record->writeBlob(buffer, 10), 9);
    EXPECT_EQ(string(buffer, 9), bytes({2, 'i', 'd', 0, 4, 1, 0, 0, 0}));

    const string blob = bytes({1, 'a', 0, 1, '1', 1, 'a', 0, 1, '2', 1, 'b', 0, 1, '3'});
    for (unsigned size = 0; size <= blob.size(); ++size) {
        const Reference<IMessage> cut = createMessage();
        const string exact = blob.substr(0, size);
        // Entries are 5 bytes long, so only cuts at 5, 10 and 15 succeed. A cut at 7 fails but
        // keeps the first entry. Here a repeated key takes the later value, unlike in a file.
        EXPECT_EQ(cut->readBlob(exact.begin(), size), size > 0 && size % 5 == 0) << size;
        EXPECT_EQ(get(cut, "a"), size < 5 ? "(none)" : size < 10 ? "1" : "2") << size;
        EXPECT_EQ(get(cut, "b"), size < 15 ? "(none)" : "3") << size;
    }
}

TEST_F(SettingsRecord, LeavesOutOnlyWhatItsLengthsCannotExpress) {
    record->set(string(256, 'k'), "v");
    // With key length and key this makes 65537, too much for the two length bytes of a file entry.
    record->set("l", string(0xFFFF, 'v'));
    record->set("m", "2");
    File file;
    EXPECT_EQ(record->writeFile(file.file), 7u);
    EXPECT_EQ(file.content(), bytes({3, 0, 1, 'm', '2', 0, 0}));
    // A blob counts the value alone, and 0xFFFF would fit its length but not this buffer.
    record->remove("l");
    char buffer[1000];
    EXPECT_EQ(record->writeBlob(buffer, sizeof buffer), 5);
}

TEST_F(SettingsRecord, PacksNumbers) {
    string packed = packArray8({300, 5});
    vector<unsigned> numbers = {9};
    EXPECT_TRUE(unpackArray8(&packed, numbers));
    // 300 keeps its low byte: 300 - 256 = 44. The 9 from before is replaced.
    EXPECT_EQ(numbers, (vector<unsigned>{44, 5}));
    packed = packArray16({0x1FFFF, 5}) + "x";
    EXPECT_TRUE(unpackArray16(&packed, numbers));
    EXPECT_EQ(numbers, (vector<unsigned>{0xFFFF, 5}));
    EXPECT_FALSE(unpackArray16(nullptr, numbers));
    EXPECT_EQ(numbers.size(), 2u);
    EXPECT_EQ(unpackNumber(packData(0xFEDCBA98)), 0xFEDCBA98);
    EXPECT_EQ(unpackNumber("12345"), 0u);
}

} // namespace
