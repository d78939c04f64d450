/*
 * Checks file, folder and console calls against the real file system and a real pipe. The file
 * tests each work in a fresh temporary folder that is removed afterwards. They prepare and inspect
 * files by the fixture's write and read, which use standard streams, so that a call isn't judged
 * by its own means. Besides the result, they look at the last error and at what is left on the
 * disk.
 */
#include "platform/system.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <thread>
#include <unistd.h>

#include <gtest/gtest.h>

#include "platform/testing.h"

namespace {

class Files : public testing::Test {
protected:
    void SetUp() override {
        std::string name = testing::TempDir() + "kestrun-XXXXXX";
        // mkdtemp replaces the X's in place, so it needs the string's own characters.
        ASSERT_TRUE(mkdtemp(name.data()));
        folder = name;
    }
    void TearDown() override { std::filesystem::remove_all(folder); }

    std::string write(const char* name, const std::string& text) {
        // The unnamed stream ends with this statement, which writes the text out and closes the
        // file before the path is returned.
        std::ofstream(folder + "/" + name) << text;
        return folder + "/" + name;
    }
    static std::string read(const std::string& path) {
        std::ifstream file(path);
        return {std::istreambuf_iterator<char>(file), {}};
    }

    std::string folder;
};

TEST_F(Files, NeitherWritingNorRemovingFollowsALink) {
    namespace fs = std::filesystem;
    const std::string kept = write("kept", "text"), inner = folder + "/inner";
    fs::create_directories(inner + "/empty");
    fs::create_symlink(kept, inner + "/file");
    // This link leads back to the folder above. A removal that followed it would delete the kept
    // file as well.
    fs::create_symlink(folder, inner + "/folder");
    EXPECT_EQ(listFolder(inner.c_str()), (std::vector<std::string>{"empty", "file", "folder"}));
    EXPECT_EQ(createFile((inner + "/file").c_str()), INVALID_HANDLE_VALUE);
    EXPECT_TRUE(removeFolder(inner.c_str()));
    EXPECT_EQ(getFileInfo(inner.c_str()).kind, FileInfo::missing);
    EXPECT_EQ(read(kept), "text");
}

TEST_F(Files, ATemporaryFileIsNewEmptyAndInItsFolder) {
    char first[MAX_PATH], second[MAX_PATH];
    ASSERT_TRUE(GetTempFileNameA(folder.c_str(), "viw", 0, first));
    ASSERT_TRUE(GetTempFileNameA(folder.c_str(), "viw", 0, second));
    EXPECT_STRNE(first, second);
    EXPECT_TRUE(std::string(first).starts_with(folder + "/viw"));
    // Reading a missing file gives an empty string too, so this line is what proves that the file
    // was made.
    EXPECT_EQ(GetFileAttributesA(first), FILE_ATTRIBUTE_NORMAL);
    EXPECT_EQ(read(first), "");

    EXPECT_FALSE(GetTempFileNameA((folder + "/missing").c_str(), "viw", 0, first));
    EXPECT_EQ(GetLastError(), ERROR_FILE_NOT_FOUND);
    EXPECT_FALSE(GetTempFileNameA(std::string(300, 'x').c_str(), "viw", 0, first));
}

TEST_F(Files, AMoveReplacesTheTargetOrLeavesIt) {
    std::string fresh = write("new", "new"), old = write("old", "old");
    EXPECT_FALSE(MoveFileExA(fresh.c_str(), old.c_str(), 0));
    // The next move fails with this error, and the target must then still have its old text.
    testdesk::failNext("MoveFileExA", ERROR_ACCESS_DENIED);
    EXPECT_FALSE(MoveFileExA(fresh.c_str(), old.c_str(), MOVEFILE_REPLACE_EXISTING));
    EXPECT_EQ(GetLastError(), ERROR_ACCESS_DENIED);
    EXPECT_EQ(read(old), "old");

    EXPECT_TRUE(MoveFileExA(fresh.c_str(), old.c_str(), MOVEFILE_REPLACE_EXISTING));
    EXPECT_EQ(read(old), "new");
    EXPECT_EQ(GetFileAttributesA(fresh.c_str()), INVALID_FILE_ATTRIBUTES);
}

TEST_F(Files, AMoveGoesAcrossFileSystems) {
    char source[MAX_PATH];
    // /dev/shm is usually a file system of its own, kept in memory. A rename can't cross to the
    // test's folder, so the contents have to be copied.
    if (!GetTempFileNameA("/dev/shm", "viw", 0, source)) GTEST_SKIP() << "no second file system here";
    std::string text(200000, 'x'), target = write("target", "old");
    std::ofstream(source) << text;

    // 3 stands for both flags used below. With no folder to copy into, the move fails and the
    // source has to stay whole.
    EXPECT_FALSE(MoveFileExA(source, (folder + "/missing/target").c_str(), 3));
    EXPECT_EQ(read(source), text);
    EXPECT_TRUE(MoveFileExA(source, target.c_str(), MOVEFILE_REPLACE_EXISTING | MOVEFILE_COPY_ALLOWED));
    EXPECT_EQ(read(target), text);
    EXPECT_EQ(GetFileAttributesA(source), INVALID_FILE_ATTRIBUTES);
    // The one entry is the target; a partial copy under another name would make it two.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 1)
        << "nothing is left beside it";
}

TEST_F(Files, SettingsLieInTheConfiguredFolderAndElseUnderTheHome) {
    setenv("HOME", folder.c_str(), 1);
    unsetenv("XDG_CONFIG_HOME");
    EXPECT_EQ(getApplicationDataFolder(), folder + "/.config");
    // Asking for the folder has also made it.
    EXPECT_EQ(GetFileAttributesA((folder + "/.config").c_str()), FILE_ATTRIBUTE_DIRECTORY);
    setenv("XDG_CONFIG_HOME", (folder + "/settings").c_str(), 1);
    EXPECT_EQ(getApplicationDataFolder(), folder + "/settings");
}

// A full pipe whose reader is slow takes every byte; one whose reader has gone is an error, not the process's
// end.
TEST(Console, WritesEverythingOrFails) {
    // Standard handles are plain descriptor numbers, which is why WriteFile below can be given an
    // end of the pipe.
    ASSERT_EQ(GetStdHandle(STD_OUTPUT_HANDLE), 1u);
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    size_t received = 0;
    // The pipe holds far less than a million bytes, so a write without a reader in another thread
    // would wait forever.
    std::thread reader([&] {
        char buffer[5000];
        while (received < 1000000) received += read(ends[0], buffer, sizeof buffer);
    });
    std::string text(1000000, 'x');
    DWORD written;
    EXPECT_TRUE(WriteFile(ends[1], text.data(), text.size(), &written, nullptr));
    EXPECT_EQ(written, text.size());
    // The thread changes received, so it has to end before the sum is compared.
    reader.join();
    EXPECT_EQ(received, text.size());

    close(ends[0]);
    EXPECT_FALSE(WriteFile(ends[1], "x", 1, &written, nullptr));
    EXPECT_EQ(written, 0u);
    close(ends[1]);
}

} // namespace
