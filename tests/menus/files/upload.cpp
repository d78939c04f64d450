/*
 * Runs FileUpload against the demo router with real local files and checks what was sent, what the
 * router keeps and what the user is told. The fixture connects, logs in and redirects error boxes
 * into one text. A test adds paths, stages trouble and then either lets finish() run the upload to
 * its end or stops at a chosen command with startUntilAsked() to interfere. Time is advanced by
 * hand, which decides when delayed replies come and when the progress box appears.
 */
#include "menus/files/upload.h"

#include <sys/stat.h>

#include "api/owners/runs.h"
#include "api/routing/showerror.h"
#include "platform/testing.h"
#include "tests/demo/client.h"
#include "tests/print.h"
#include "tests/scratchfolder.h"
#include "tests/ui/screen.h"
#include "wtk/window/navigation.h"

namespace {

namespace fs = std::filesystem;
enum : unsigned { openCommand = 1, writeCommand = 2, cancelCommand = 5, folderCommand = 6 };
constexpr unsigned piece = FileTransfer::pieceSize;

class Upload : public DemoTest {
protected:
    Upload() {
        // The text is static because the handler captures nothing, so it outlives a test and has
        // to be emptied for the next.
        errors.clear();
        setErrorBox([](const string&, const string& text) { errors += text.c_str() + std::string("\n"); });
        connect();
        logIn();
    }
    ~Upload() override { setErrorBox(nullptr); }

    void add(const std::string& path, const string& prefix = {}) { upload->addPaths(prefix, {path.c_str()}); }
    void finish() {
        upload->start();
        EXPECT_TRUE(talkUntil([&] { return !upload->isRunning(); }));
        ask(CMD_NOOP, {1}); // behind what needs no reply
    }
    std::string onRouter(const string& name) {
        const nv::bytes* bytes = router.files->read(name);
        return bytes ? std::string(bytes->begin(), bytes->end()) : "(none)";
    }
    vector<nv::message> asked(unsigned command) { return router.getAsked({2, 2}, command); }
    // A failed ASSERT leaves only this helper, and the calling test goes on.
    void startUntilAsked(unsigned command) {
        upload->start();
        ASSERT_TRUE(talkUntil([&] { return !asked(command).empty(); }));
    }
    void cancel() {
        // The progress box appears when the transfer has lasted 300.
        testdesk::advance(300);
        testdesk::advance(keyboardRest); // the box has come by itself, and doesn't hear an earlier click
        const Point place = placeIn(findBelow(findMessageBox(), "Cancel"), {5, 5});
        testdesk::click(place.x, place.y);
    }

    static inline std::string errors;
    const ScratchFolder folder;
    const Reference<FileUpload> upload = new FileUpload;
};

TEST(TransferTexts, SizesAndNames) {
    // The unit changes at 2048 of the smaller one, not at 1024: 2047 stays in bytes and 2048 is
    // 2.00 kb. 2099 / 1024 is 2.0498, shown as 2.05. 2097151 is just below 2048 kb and rounds up
    // to it without changing the unit. Zero gives no text, not even the prefix.
    const std::pair<FileTransfer::Size, const char*> sizes[] = {{0, ""},
                                                                {2047, "+2047 b"},
                                                                {2048, "+2.00 kb"},
                                                                {2099, "+2.05 kb"},
                                                                {3071, "+3.00 kb"},
                                                                {3584, "+3.50 kb"},
                                                                {2097151, "+2048.00 kb"},
                                                                {2097152, "+2.00 Mb"},
                                                                {5ull << 32, "+20480.00 Mb"}};
    for (const auto& [size, text] : sizes) EXPECT_EQ(sizeText("+", size), text);
    EXPECT_EQ(shortName("0123456789abcdef", 16), "0123456789abcdef");
    // The limit counts the characters kept, so the result with its dots has 19.
    EXPECT_EQ(shortName("0123456789abcdefg", 16), "0123456789abcdef...");
}

TEST_F(Upload, TheLastPieceSaysSo) {
    for (unsigned size : {0u, piece, piece + 1}) add(folder.write(std::to_string(size), noise(size)));
    finish();
    std::string pieces;
    // A full stop marks the piece that is flagged as the last. An empty file still sends one empty
    // piece, and a file of exactly one piece sends no empty one after it.
    for (const nv::message& sent : asked(writeCommand))
        pieces += std::to_string(sent.getRaw(3).size()) + (sent.getBool(4) ? ". " : ", ");
    EXPECT_EQ(pieces, "0. 32168. 32168, 1. ");
    for (unsigned size : {0u, piece, piece + 1})
        EXPECT_EQ(onRouter(std::to_string(size).c_str()), noise(size));
    EXPECT_EQ(errors, "");
    testdesk::advance(1000);
    EXPECT_EQ(readMessageBox(), "") << "what ends in time shows no box";
}

TEST_F(Upload, AFolderGoesWithAllThatIsSafeToRead) {
    folder.write("tree/caf\u00e9 au lait.txt", "1");
    folder.write("tree/deep/\u0434\u0430", "2");
    folder.write("tree/deep/\u043d\u043e", "3");
    fs::create_directory(folder / "tree/empty");
    // A link to a file is uploaded with the content of its target, even from outside the tree.
    fs::create_symlink(folder.write("outside", "4"), folder / "tree/link");
    // Following this link would lead round in circles, and the next one names itself.
    fs::create_symlink("..", folder / "tree/deep/up");
    fs::create_symlink("loop", folder / "tree/loop");
    mkfifo((folder / "tree/pipe").c_str(), 0600);
    // The chosen path may itself be a link to a folder, and keeps the name of the link. The slash
    // at the end of the added path must not leave that name empty.
    fs::create_symlink("tree", folder / "chosen");
    add(folder / "chosen/", "scripts/");
    finish();

    std::string made;
    for (const nv::message& sent : asked(folderCommand)) made += sent.getString(1).c_str() + std::string(" ");
    EXPECT_EQ(made, "scripts/chosen scripts/chosen/deep scripts/chosen/empty ");
    // The accented letter arrives as the single byte e9, while the Cyrillic names keep their UTF-8
    // bytes.
    EXPECT_EQ(onRouter("scripts/chosen/caf\xe9 au lait.txt") + onRouter("scripts/chosen/deep/\u0434\u0430") +
                  onRouter("scripts/chosen/deep/\u043d\u043e") + onRouter("scripts/chosen/link"),
              "1234");
    EXPECT_EQ(asked(openCommand).size(), 4u);
    for (const char* leftOut : {"deep/up: ", "loop: ", "pipe: not a regular file"})
        EXPECT_NE(errors.find(leftOut), errors.npos) << errors;
}

TEST_F(Upload, ARefusedEmptyFolderIsToldUnlessItIsThere) {
    for (const char* name : {"refused", "there", "made"}) {
        fs::create_directory(folder / name);
        add(folder / name);
    }
    // The refusals meet the folders in the order in which they were added: "refused" gets the
    // first, "there" the second, and "made" passes. ERROR_EXISTS isn't told, since the folder is
    // then there as wished.
    router.refuseNext(folderCommand, ERROR_NOTALLOWED);
    router.refuseNext(folderCommand, ERROR_EXISTS);
    finish();
    EXPECT_EQ(errors, "Could not upload file - refused: not permitted (9)\n");
    EXPECT_NE(router.files->find("made"), noID);
}

TEST_F(Upload, AFileThatFailsIsToldAndLeavesNothing) {
    const struct {
        std::function<void()> spoil;
        const char* reason;
    } cases[] = {
        {[&] { fs::remove(folder / "bad"); }, "No such file or directory (6)"},
        {[&] { fs::remove(folder / "bad"), mkfifo((folder / "bad").c_str(), 0600); }, "Invalid argument (6)"},
        {[&] { testdesk::failNext("ReadFile"); }, "Input/output error (6)"},
        {[&] { router.refuseNext(openCommand, ERROR_NOTALLOWED); }, "not permitted (9)"},
        {[&] { router.refuseNext(writeCommand, ERROR_FAILED, "disk is full"); }, "disk is full (6)"},
    };
    for (const auto& [spoil, reason] : cases) {
        errors.clear();
        // The second case leaves a pipe under this name, which must go before a regular file is
        // written there.
        fs::remove(folder / "bad");
        const Reference<FileUpload> two = new FileUpload;
        two->addPaths({},
                      {folder.write("bad", noise(2 * piece)).c_str(), folder.write("good", reason).c_str()});
        // Between addPaths() and start(), so the file was in order when it was chosen.
        spoil();
        two->start();
        ASSERT_TRUE(talkUntil([&] { return !two->isRunning(); }));
        EXPECT_EQ(errors, std::string("Could not upload file - bad: ") + reason + "\n");
        EXPECT_EQ(onRouter("bad"), "(none)");
        EXPECT_EQ(onRouter("good"), reason);
        EXPECT_EQ(router.files->countUploads(), 0u) << reason;
    }
}

TEST_F(Upload, ManyFailuresDontBuryTheScreen) {
    for (int i = 0; i < 50; ++i) add(folder / std::to_string(i));
    finish();
    // Three failures are told one by one; the fourth line counts all 50, the three included.
    EXPECT_EQ(std::ranges::count(errors, '\n'), 4);
    EXPECT_TRUE(errors.ends_with("Could not upload file - 50 files have failed\n")) << errors;
}

TEST_F(Upload, AFileThatIsSavedWhileItWaitsArrivesWhole) {
    for (const char* name : {"grown", "shorter"}) add(folder.write(name, noise(piece + 9)));
    // The files change after they were added but before start(), so sizes noted by addPaths()
    // would be wrong in both directions.
    folder.write("grown", noise(3 * piece));
    folder.write("shorter", "new");
    finish();
    EXPECT_EQ(onRouter("grown"), noise(3 * piece));
    EXPECT_EQ(onRouter("shorter"), "new");
    EXPECT_EQ(errors, "");
}

TEST_F(Upload, AFileThatIsSavedDuringItsTransferFails) {
    for (const unsigned newSize : {piece, 3 * piece, 4 * piece}) {
        errors.clear();
        router.asked.clear();
        const std::string path = folder.write("plans", std::string(3 * piece, 'a'));
        // With the old time an hour back, writing the file again surely gives it another one. That
        // matters for the round in which the size stays at 3 pieces.
        fs::last_write_time(path, fs::last_write_time(path) - std::chrono::hours(1));
        const Reference<FileUpload> one = new FileUpload;
        one->addPaths({}, {path.c_str()});
        // Holds the first reply back, so that the file is rewritten between two pieces.
        router.delayNext(writeCommand, 100);
        one->start();
        ASSERT_TRUE(talkUntil([&] { return !asked(writeCommand).empty(); }));
        folder.write("plans", std::string(newSize, 'b'));
        testdesk::advance(100);
        ASSERT_TRUE(talkUntil([&] { return !one->isRunning(); }));
        EXPECT_EQ(errors, "Could not upload file - plans: the file has changed (6)\n");
        EXPECT_EQ(onRouter("plans"), "(none)");
    }
}

TEST_F(Upload, WhatCannotGoIsNamed) {
    const string first = folder.write("a/notes", "1").c_str();
    // The same path given twice goes once and is no error, while another file of the same name is
    // refused.
    upload->addPaths({}, {first, folder.write("b/notes", "2").c_str(), first, "smb://nas/plans/house.txt"});
    finish();
    EXPECT_EQ(onRouter("notes"), "1");
    EXPECT_EQ(errors, "Could not upload file - notes: another of the files has the same name (6)\n"
                      "Could not upload file - house.txt: only files of this computer can be uploaded (6)\n");
}

TEST_F(Upload, ANameHasNoControlCharactersOnTheRouter) {
    add(folder.write("two\nlines\x1b", "1"));
    finish();
    EXPECT_EQ(onRouter("two_lines_"), "1");
}

TEST_F(Upload, ShowsHowFarItHasGotWithFilesBeyond32Bits) {
    // The file is made large without writing 5 GiB: resize_file() only sets its length.
    fs::resize_file(folder.write("a very long file name", ""), (5ull << 30) + 10);
    add(folder / "a very long file name");
    router.delayNext(writeCommand, 1000);
    router.dropNext(writeCommand);
    startUntilAsked(writeCommand);
    EXPECT_FALSE(asked(writeCommand)[0].getBool(4));
    testdesk::advance(300);
    EXPECT_EQ(readMessageBox(), "Uploading Files|Uploading a very long file... (31.4 KiB of 5.0 GiB)");
    testdesk::advance(700);
    ASSERT_TRUE(talkUntil([&] { return asked(writeCommand).size() == 2; }));
    // Bytes count once they are sent, before any reply: one piece of 32168 is 31.4 KiB, two are
    // 62.8. The two took 300 + 700, one second, hence 62.83 kb as the rate.
    EXPECT_EQ(readMessageBox(),
              "Uploading Files|Uploading a very long file... (62.8 KiB of 5.0 GiB at 62.83 kb)");
    cancel();
    finish();
    EXPECT_EQ(router.files->countUploads(), 0u);
    EXPECT_EQ(errors, "Could not upload file - a very long file name: cancelled (6)\n");
    EXPECT_EQ(readMessageBox(), "");
}

TEST_F(Upload, CancelReachesAFileThatTheRouterOpensLate) {
    add(folder.write("first", "1"));
    add(folder.write("second", "2"));
    add(folder.write("third", "3"));
    router.delayNext(openCommand, 0);
    // The first file opens at once, the reply for the second is held back. The click on Cancel
    // comes while that reply is missing.
    router.delayNext(openCommand, 1000);
    upload->start();
    ASSERT_TRUE(talkUntil([&] { return asked(openCommand).size() == 2; }));
    cancel();
    ask(CMD_NOOP, {1});
    EXPECT_TRUE(asked(cancelCommand).empty()) << "the first file is whole, and none of its business";
    // Together with the 300 in cancel() this reaches the 1000 after which the open is answered;
    // only then is there an upload to end.
    testdesk::advance(700);
    EXPECT_TRUE(talkUntil([&] { return router.files->countUploads() == 0; }));
    EXPECT_EQ(onRouter("first") + onRouter("second") + onRouter("third"), "1(none)(none)");
}

TEST_F(Upload, TheEndOfTheClientCancelsIt) {
    add(folder.write("first", noise(2 * piece)));
    router.dropNext(writeCommand);
    startUntilAsked(writeCommand);
    Runs::stopAll();
    // Its reply comes after the router has read the cancel command, so the count below is final.
    ask(CMD_NOOP, {1});
    EXPECT_EQ(asked(cancelCommand).size(), 1u);
    EXPECT_FALSE(upload->isRunning());
}

TEST_F(Upload, ABrokenLinkEndsIt) {
    add(folder.write("first", "1"));
    add(folder.write("second", "2"));
    router.dropNext(writeCommand);
    startUntilAsked(writeCommand);
    // Lets the progress box appear, so that its closing is tested too. The second file gets no
    // message of its own.
    testdesk::advance(300);
    router.closeConnections();
    ASSERT_TRUE(talkUntil([&] { return !upload->isRunning(); }));
    EXPECT_EQ(errors, "Could not upload file - first: the router has been disconnected (6)\n");
    EXPECT_EQ(readMessageBox(), "");
}

} // namespace
