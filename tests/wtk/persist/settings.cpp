/*
 * Checks how numbered settings records live in memory, in a file and in the blobs for a router.
 * The fixture points XDG_CONFIG_HOME at a fresh directory and loads the settings "x", which leaves
 * a root record alone. The tests then make and change records through global functions, save and
 * load them, and look at the file, its directory or the blobs byte by byte. The last test needs no
 * files: it ties persistent objects to windows.
 */
#include "wtk/persist/settings.h"

#include <gtest/gtest.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <sys/resource.h>

#include "platform/testing.h"
#include "tests/print.h"
#include "wtk/persist/settingsregistry.h"

namespace {

namespace fs = std::filesystem;

// The settings of a user of its own, who has none yet.
class Settings : public testing::Test {
protected:
    // The variable is set before loadSettings, because the file is looked for beneath it.
    Settings() {
        char name[] = "/tmp/settings-XXXXXX";
        home = mkdtemp(name);
        setenv("XDG_CONFIG_HOME", home.c_str(), 1);
        file = home / "Tornhald/x/x.viw";
        loadSettings("x");
    }
    ~Settings() override { fs::remove_all(home); }

    // A file that can't be opened gives an empty string.
    std::string content() const {
        std::ifstream stream(file, std::ios::binary);
        return {std::istreambuf_iterator<char>(stream), {}};
    }
    // Asking for noSettings makes a new record, whose number comes back through id.
    static unsigned make(unsigned level) {
        unsigned id = 0;
        getSettings(noSettings, &id, level);
        return id;
    }

    fs::path home, file;
};

TEST_F(Settings, BeginWithARootOnly) {
    EXPECT_TRUE(getSettings(0, nullptr, 0));
    EXPECT_FALSE(getSettings(7, nullptr, 0));
    unsigned id = 5;
    // The root exists already, so id keeps its 5.
    EXPECT_TRUE(getSettings(0, &id, 0));
    EXPECT_EQ(id, 5u);
    removeSettings(0);
    EXPECT_TRUE(getSettings(0, nullptr, 0));
}

TEST_F(Settings, GiveFreshRecordsFreeNumbers) {
    const unsigned first = make(0), second = make(0);
    EXPECT_NE(first, second);
    removeSettings(first);
    EXPECT_FALSE(getSettings(first, nullptr, 0));
    EXPECT_TRUE(getSettings(second, nullptr, 0));
}

TEST_F(Settings, ComeBackFromTheirFile) {
    const unsigned id = make(3);
    // The zero byte and 0xFF show that a value is kept by its length and not cut at a zero.
    getSettings(id, nullptr, 0)->set("columns", string("\0\xFF", 2));
    saveSettings();
    getSettings(id, nullptr, 0)->set("columns", "lost");
    loadSettings("x");
    EXPECT_EQ(*getSettings(id, nullptr, 0)->get("columns"), string("\0\xFF", 2));
    loadSettings("y");
    EXPECT_FALSE(getSettings(id, nullptr, 0));
    // The one entry is x.viw; a temporary file left behind would make it two.
    EXPECT_EQ(std::distance(fs::directory_iterator(file.parent_path()), {}), 1);
}

TEST_F(Settings, AreNeverReplacedByHalfAFile) {
    getSettings(0, nullptr, 0)->set("a", "1");
    saveSettings();
    const std::string before = content();
    getSettings(0, nullptr, 0)->set("a", "2");
    for (const char* call : {"GetTempFileNameA", "MoveFileExA"}) {
        // Each round breaks another step: making the temporary file, then moving it over the old
        // one.
        testdesk::failNext(call);
        testing::internal::CaptureStdout();
        saveSettings();
        EXPECT_EQ(testing::internal::GetCapturedStdout().find("settings saved"), std::string::npos);
        EXPECT_EQ(content(), before);
        EXPECT_EQ(std::distance(fs::directory_iterator(file.parent_path()), {}), 1);
    }
    saveSettings();
    EXPECT_NE(content(), before);
}

TEST_F(Settings, KeepTheOldFileWhenTheDiskIsFull) {
    saveSettings();
    const std::string before = content();
    // 30 records of 60000 bytes are 1800000, more than the limit of 1000000 below, so that writing
    // breaks off midway.
    for (int i = 0; i < 30; ++i) getSettings(make(0), nullptr, 0)->set("a", string(60000, 'x'));
    // Past the limit this signal would end the process; ignored, it lets the write fail with an
    // error.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit room;
    getrlimit(RLIMIT_FSIZE, &room);
    const rlimit little{1000000, room.rlim_max};
    setrlimit(RLIMIT_FSIZE, &little);
    saveSettings();
    setrlimit(RLIMIT_FSIZE, &room);
    EXPECT_EQ(content(), before);
    EXPECT_EQ(std::distance(fs::directory_iterator(file.parent_path()), {}), 1);
}

TEST_F(Settings, KeepWhatIsWholeInADamagedFile) {
    // A record takes 16 bytes: 7 (low byte first) for key length, "id" and four bytes of number,
    // then 3 for key length, "a" and a one-byte value, then two zeros as its end.
    const auto record = [](std::string id, std::string value) {
        return std::string("\7\0\2id", 5) + id + std::string("\3\0\1a", 4) + value + std::string(2, '\0');
    };
    std::ofstream(file, std::ios::binary)
        << record({5, 0, 0, 0}, "1") << record({5, 0, 0, 0}, "2") << std::string("\3\0\1a9\0\0", 7)
        << record("\xFF\xFF\xFF\xFF", "3") << record({6, 0, 0, 0}, "4").substr(0, 12);
    loadSettings("x");
    EXPECT_EQ(*getSettings(5, nullptr, 0)->get("a"), "1");
    EXPECT_TRUE(getSettings(6, nullptr, 0));
    // Twelve bytes hold the whole number but end before the key "a", so record 6 exists without a
    // value.
    EXPECT_FALSE(getSettings(6, nullptr, 0)->get("a"));
    // The entry without an id must not fall to the root.
    EXPECT_FALSE(getSettings(0, nullptr, 0)->get("a"));
    EXPECT_NE(make(0), noSettings);
}

TEST_F(Settings, GoToTheRouterInTheOrderOfTheirLevels) {
    const unsigned last = make(5), first = make(0x10002), middle = make(9);
    getSettings(middle, nullptr, 3);
    vector<vector<unsigned char>> blobs;
    saveSettings(blobs);
    ASSERT_EQ(blobs.size(), 4u);
    const unsigned ids[] = {0, middle, last, first};
    // Byte 7 is the low byte of the number: two bytes of level, one of key length, "id" and two of
    // value length precede it.
    for (unsigned i = 0; i < 4; ++i) EXPECT_EQ(blobs[i][7], ids[i]) << i;
    // 0x10002 is sent as 2, yet its record comes after those of levels 3 and 5: the full level
    // decides the order.
    EXPECT_EQ(blobs[3][0] | blobs[3][1] << 8, 2);

    // A blob too short for a level, one without a record and a repeated one with a stray byte must
    // not spoil the others.
    blobs.push_back({1});
    blobs.push_back({0, 0});
    blobs.push_back(blobs[1]);
    blobs.back().push_back(9);
    loadSettings(blobs);
    for (unsigned id : ids) EXPECT_TRUE(getSettings(id, nullptr, 0));
    loadSettings(vector<vector<unsigned char>>());
    EXPECT_TRUE(getSettings(0, nullptr, 0));
    EXPECT_FALSE(getSettings(first, nullptr, 0));
}

TEST_F(Settings, GoToTheRouterAsFarAsTheyFit) {
    unsigned level = 0;
    for (unsigned size : {60000, 29000, 31000, 5})
        getSettings(make(0), nullptr, ++level)->set("a", string(size, 'x'));
    vector<vector<unsigned char>> blobs;
    saveSettings(blobs);
    // The root and the 29000 are sent. The 60000 is passed over, while after the 31000 even the 5
    // is left out.
    ASSERT_EQ(blobs.size(), 2u);
    EXPECT_EQ(blobs[1][0], 2);
    EXPECT_EQ(blobs[1].size(), 2 + 9 + 4 + 29000u);
}

TEST(SettingsRegistry, FindsTheObjectOfAWindow) {
    struct Owner : IBase {
        void* cast(unsigned id) override { return id == 1 ? this : nullptr; }
    } owner;
    struct Persistent : IPersistent {
        void load(IMessage*) override {}
        void save(IMessage*, unsigned) override {}
    } persistent, other;
    IBase notAWindow;
    auto* window = static_cast<IWindow*>(owner.cast(1));

    registerPersistent(&owner, &persistent);
    unregisterPersistent(&owner, &other);
    EXPECT_EQ(getPersistent(window), &persistent);
    // The death happens in a child process, so the registration here stays as it was.
    EXPECT_DEATH(registerPersistent(&owner, &other), "");
    EXPECT_DEATH(registerPersistent(&notAWindow, &other), "");
    unregisterPersistent(&owner, &persistent);
    EXPECT_EQ(getPersistent(window), nullptr);
}

} // namespace
