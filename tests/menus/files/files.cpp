/*
 * Drives the Files window of the client against a demo router and checks what reaches the screen,
 * the router and the local disk. The fixture also plays the rest of the desktop: OtherProgram is
 * source and target of drags and pastes, and its list of paths holds what an exchange has brought.
 * Drags use simulated mouse input, so a test opens the windows, queues the release of the button
 * and then starts the drag. Downloads land in a temporary folder of the fixture's own, whose
 * entries are counted to see what stays behind. Failures are staged beforehand, by telling the
 * router which commands to refuse, delay or drop.
 */
#include "menus/files/download.h"
#include "platform/exchange.h"
#include "platform/loop.h"
#include "tests/menus/menutest.h"
#include "tests/scratchfolder.h"
#include "ui/table/tableview.h"
#include "wtk/exchange/clipboard.h"
#include "wtk/exchange/dataobject.h"
#include "wtk/exchange/dragging.h"
#include "wtk/exchange/icopyhooks.h"
#include "wtk/exchange/ipastehooks.h"

namespace {

namespace fs = std::filesystem;
// Commands that the tests look up with asked({2, 2}, ...). In upload.cpp openCommand is number 1;
// here that number is uploadCommand, and openCommand is the 3 with which a download begins.
enum : unsigned { uploadCommand = 1, openCommand = 3, readCommand = 4, cancelCommand = 5 };
// Fields of a file's object on the router, which a test overwrites with router.set(). The 5 of
// container is the same field that a move sends with CMD_SETOBJ.
constexpr sample::Text baseName{6};
constexpr sample::Number container{5};

// A file manager: it offers its paths, and takes those of others.
struct OtherProgram : ICopyHooks, IPasteHooks {
    bool fill(IBase*, IDataObject* data) override {
        // The paths start right behind the header, hence its own size as the offset. The last
        // false declares them as single-byte characters, not UTF-16.
        const DROPFILES header{sizeof header, {}, false, false};
        std::string block(reinterpret_cast<const char*>(&header), sizeof header);
        for (const std::string& path : paths) block += path + '\0';
        // c_str() ends with a zero of its own, and size() + 1 takes it along: behind the zero of
        // the last path it forms the empty string that ends a CF_HDROP list. One path of 4
        // characters gives the header plus 4 + 1 + 1 bytes.
        return setData(data, CF_HDROP, block.c_str(), block.size() + 1);
    }
    bool complete(IDataObject*) override { return true; }
    void dataReleased(IDataObject*) override {}

    unsigned canPaste(IBase*, IDataObject*, const Point&) override { return copies; }
    bool paste(IBase*, IDataObject* data, const Point&) override {
        STGMEDIUM medium{};
        getData(data, CF_HDROP, &medium);
        // Replaces the earlier paths, and must come before the release, with which the memory of
        // the medium goes.
        paths = listDroppedFiles(medium.hGlobal);
        ReleaseStgMedium(&medium);
        return true;
    }
    void leave(IBase*, IDataObject*) override {}

    std::vector<std::string> paths;
};

class FilesMenu : public MenuTest {
protected:
    // The body runs before the members are destroyed, so the clipboard lets go of its data while
    // the folders still exist. A test that never called openFiles() has no window, and the drop
    // target has to be unregistered while its window still lives.
    ~FilesMenu() override {
        OleSetClipboard(nullptr);
        if (!window) return;
        unregisterDropTarget(window);
        window->destroy();
    }

    void openFiles() {
        open("Files");
        // The second window begins at 990, 740, so that the point 1000, 750, where dragOut() drops
        // and dropFiles() presses, lies on it.
        window = new HostWindow({990, 740, 1024, 768});
        window->setVisible(true);
        registerDropTarget(window, other);
    }
    // Only queues the move and the release, which then happen from within the drag. Call it before
    // the drag starts. The lambda holds a copy of the place because it outlives this call.
    static void dropAt(const Point& place) {
        testdesk::whenMenuOpens([=] {
            testdesk::moveMouse(place.x, place.y);
            testdesk::release();
        });
    }
    void dragTo(const Row& row, const Point& place) {
        wait(1000);
        const Point from = placeOf(row);
        testdesk::moveMouse(from.x, from.y);
        testdesk::press();
        dropAt(place);
        // Moving 10 pixels with the button down turns the press into a drag; the release queued by
        // dropAt() ends it at the place.
        testdesk::moveMouse(from.x + 10, from.y);
        talk();
    }
    // All that the other program has got, as "name=contents" and "folder/"
    Text dragOut(const Row& row) {
        // Without this, a drag that delivers nothing would return the files of the one before, and
        // tests that expect "" would mislead.
        other->paths.clear();
        // Raises the other window without moving, resizing or activating it, so that the drop
        // doesn't hit a window that covers it.
        SetWindowPos(window->getHandle(), HWND_TOP, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
        dragTo(row, {1000, 750});
        return received();
    }
    Text received() {
        Texts found;
        for (const fs::path top : other->paths) {
            const auto note = [&](const fs::path& path) {
                // Names are relative to the parent of the dropped path, so the dropped folder's
                // own name stays in front: for "/x/tree" the file "/x/tree/deep/d" becomes
                // "tree/deep/d".
                const Text name = path.lexically_relative(top.parent_path());
                found.push_back(fs::is_directory(path) ? name + "/" : name + "=" + readFile(path));
            };
            note(top);
            if (fs::is_directory(top))
                for (const auto& entry : fs::recursive_directory_iterator(top)) note(entry);
        }
        // A directory iterator has no fixed order, so the entries are sorted to make one
        // comparable text.
        std::ranges::sort(found);
        return join(found);
    }
    // The reverse of dragOut(): the press happens on the other window, whose program is the source
    // of the drag. The paths must be set first, since fill() reads them.
    void dropFiles(const Texts& paths, const Point& place) {
        other->paths = paths;
        testdesk::moveMouse(1000, 750);
        testdesk::press();
        dropAt(place);
        doDragging(window, other, {});
        talk();
    }
    // A point 22 pixels above the lower edge of the table, which the tests take as the top folder.
    // That holds only while the rows don't reach down so far.
    Point belowRows() { return table()->toScreen({30, table()->getClientAreaBounds().bottom - 22}); }
    // Reads the router's own store rather than the table. "(none)" tells a missing file from an
    // empty one, which gives "".
    Text onRouter(const string& name) {
        const nv::bytes* bytes = router.files->read(name);
        return bytes ? Text(bytes->begin(), bytes->end()) : "(none)";
    }
    // Counts the entries at every depth, folders included. A default-made iterator is the end of
    // the range.
    int countTemporaryFiles() { return std::distance(fs::recursive_directory_iterator(temporary.path), {}); }
    Section& files() { return *router.objects.find({72}, false); }
    // Checks the box and then closes it, so that the next box() sees what lies behind. The number
    // that ends most texts is the error code: 6 for ERROR_FAILED and for local failures, 9 for
    // ERROR_NOTALLOWED, 12 for ERROR_BUSY.
    void expectBox(const Text& text) {
        EXPECT_EQ(box(), "Kestrune Gradek Error|" + text);
        answer("OK");
    }

    const ScratchFolder local, temporary;
    // Must stay below the folders, since it is initialised with the path of one of them.
    const ScopedVariable temporaryFolder{"TMPDIR", temporary.path};
    const Reference<OtherProgram> other = new OtherProgram;
    // Null until openFiles() has run.
    Reference<IWindow> window;
};

TEST_F(FilesMenu, ShowsKindsSizesAndTheDisk) {
    open("Files");
    EXPECT_EQ(cell("scripts", "Size"), "");
    EXPECT_EQ(cell("nightly.backup", "Size"), "13.9 KiB");
    EXPECT_NE(status().find("24.6 MB of 286.7 MB used"), Text::npos) << status();
    // (286.7 - 24.6) / 286.7 is 0.914, hence 91%.
    EXPECT_NE(status().find("91% free"), Text::npos) << status();
    openRow("wireless-6.0.pkg");
    EXPECT_EQ(textOf("Package Name") + textOf("Package Version"), "wireless6.0");
    close();
    select("scripts");
    press("Remove");
    // With the folder the file inside it has gone too: six names remain, as the status says.
    EXPECT_EQ(column("File Name"),
              "admin.pub, last month.kxr, nightly.backup, office.crt, web-proxy1, wireless-6.0.pkg");
    EXPECT_TRUE(status().starts_with("6 items|")) << status();
}

TEST_F(FilesMenu, MakesABackupAndRestoresOnlyOne) {
    open("Files");
    // The refusal is used up by one command, so the same button works when it is pressed again
    // below.
    router.refuseNext(1, ERROR_FAILED, "no room");
    press("Backup");
    expectBox("Couldn't make backup - no room (6)");
    const int before = rowCount();
    press("Backup");
    EXPECT_EQ(rowCount(), before + 1);
    EXPECT_FALSE(lastAsked({67}, 1).hasU32(STD_ID));

    // For a file that is no backup, Restore is disabled in the row's menu and as a button.
    EXPECT_NE(rowMenu("admin.pub").find("(Restore)"), Text::npos) << rowMenu("admin.pub");
    EXPECT_FALSE(find("Restore")->isEnabled());
    select("nightly.backup");
    router.refuseNext(2, ERROR_FAILED, "too old");
    press("Restore");
    EXPECT_EQ(box(), "Restore|Do you want to restore configuration and reboot?");
    answer("Yes");
    expectBox("Couldn't restore configuration - too old (6)");
    EXPECT_EQ(lastAsked({67}, 2).getString(1), "nightly.backup");
}

TEST_F(FilesMenu, DroppedFilesGoIntoTheFolderBelowTheMouse) {
    openFiles();
    dropFiles({local.write("a", "1")}, placeOf("scripts"));
    // A drop on a file goes into the folder that holds the file, here "scripts".
    dropFiles({local.write("b", "2")}, placeOf("scripts/read me.txt"));
    local.write("tree/deep/d", "4");
    dropFiles({local.write("c", "3"), local / "tree"}, belowRows());
    EXPECT_EQ(onRouter("scripts/a") + onRouter("scripts/b") + onRouter("c") + onRouter("tree/deep/d"),
              "1234");

    // Taken while the table still exists. After close() the same point belongs to no Files window,
    // and the drop there opens one by itself.
    const Point desktop = belowRows();
    close();
    dropFiles({local.write("e", "5")}, desktop);
    EXPECT_EQ(title(), "File List");
    EXPECT_TRUE(hasRow("e"));
}

TEST_F(FilesMenu, OnlyAFolderIsMarkedAsTheTargetOfFiles) {
    openFiles();
    const auto data = Held<IDataObject>::adopt(createDataObject(nullptr));
    // Asks the table's paste hooks directly, without a drag. They expect coordinates of the table,
    // while placeOf() gives those of the screen.
    const auto answerAt = [&](const Point& place) {
        return table()->owner.pasteHooks->canPaste(table(), data.get(), table()->fromScreen(place));
    };
    EXPECT_EQ(answerAt(placeOf("scripts")), 0u) << "it holds no files";
    other->fill(nullptr, data.get());
    // The three answers share bit 1. A folder adds 0x40, a file adds 0x80, and the free space
    // below the rows adds nothing.
    EXPECT_EQ(answerAt(placeOf("scripts")), 0x41u);
    EXPECT_EQ(answerAt(placeOf("admin.pub")), 0x81u);
    EXPECT_EQ(answerAt(belowRows()), 1u);
}

TEST_F(FilesMenu, AFolderIsDraggedOutWholeAndStaysUntilTheClientEnds) {
    // Three pieces long, so that the download needs more than one read.
    const Text big = noise(3 * FileTransfer::pieceSize);
    router.files->put("tree/caf\xe9 noir", big);
    router.files->put("tree/deep/nothing", "");
    router.files->makeFolder("tree/empty");
    openFiles();
    select("tree");
    // This file is also part of the selected folder. It must arrive once, inside "tree/", and not
    // a second time beside it.
    select("tree/deep/nothing", VK_CONTROL);
    // The router's single byte e9 becomes the UTF-8 form of the same letter in the local name.
    EXPECT_EQ(dragOut("tree"),
              "tree/, tree/caf\u00e9 noir=" + big + ", tree/deep/, tree/deep/nothing=, tree/empty/");
    const fs::path delivered = fs::path(other->paths.at(0)).parent_path();
    EXPECT_EQ(fs::status(delivered).permissions(), fs::perms::owner_all);
    EXPECT_TRUE(delivered.filename().string().starts_with("gk"));

    select("tree/empty");
    EXPECT_EQ(dragOut("tree/empty"), "empty/");
    // A second drag must not remove what the first one delivered, for the other program may still
    // be reading it.
    EXPECT_TRUE(fs::exists(delivered / "tree/deep/nothing"));
    // EXPECT_EXIT runs the exit in a child process, whose exit handlers clean the disk that both
    // processes share. The test itself lives on and can look at the result.
    EXPECT_EXIT(std::exit(0), testing::ExitedWithCode(0), "");
    EXPECT_EQ(countTemporaryFiles(), 0);
}

TEST_F(FilesMenu, WhatAnotherProgramHasSavedStaysWhenTheClientEnds) {
    for (const char* name : {"tree/edited", "tree/deep/read"}) router.files->put(name, "1");
    openFiles();
    dragOut("tree");
    const fs::path tree = other->paths.at(0);
    std::ofstream(tree / "edited") << "an hour's work";
    std::ofstream(tree / "added") << "more";
    EXPECT_EXIT(std::exit(0), testing::ExitedWithCode(0), "");
    EXPECT_EQ(readFile(tree / "edited") + readFile(tree / "added"), "an hour's workmore");
    // Cleaning up goes entry by entry: the edited file and the added one stay, and so does their
    // folder, while the untouched "deep" is removed.
    EXPECT_FALSE(fs::exists(tree / "deep"));
}

TEST_F(FilesMenu, ADownloadHasTheSizeThatTheRouterTellsAtItsStart) {
    constexpr sample::BigNumber size{14};
    const unsigned log = router.files->put("log", "1"), endless = router.files->put("endless", "1");
    openFiles();
    const Reference<FileDownload> download = new FileDownload;
    download->addObjects({log, endless});
    const Text grown = noise(3 * FileTransfer::pieceSize);
    // Both files grow after addObjects() has seen them with one byte each, so a size remembered
    // from then would cut them short.
    for (const char* name : {"log", "endless"}) router.files->put(name, std::string_view(grown));
    // The stated size is smaller than the content. The copy must end after one full piece and one
    // byte, though the router could deliver three pieces.
    router.set(files(), endless, size(FileTransfer::pieceSize + 1));
    download->start();
    talk();
    ASSERT_EQ(download->getPaths().size(), 2u);
    EXPECT_EQ(readFile(download->getPaths()[0].c_str()), grown);
    EXPECT_EQ(readFile(download->getPaths()[1].c_str()), grown.substr(0, FileTransfer::pieceSize + 1));
}

TEST_F(FilesMenu, AFileThatChangesOnItsWayArrivesOnlyIfItStillBeginsAlike) {
    constexpr unsigned piece = FileTransfer::pieceSize;
    const Text before = noise(3 * piece), newer(4 * piece, 'b');
    constexpr sample::Number created{4};
    const auto put = [&](const Text& text) { router.files->put("log", std::string_view(text)); };
    // The old file has 3 pieces. "grows" makes it 7, of which the first 3 arrive; "loses its end"
    // leaves 2, and those arrive. The replacements have 4, 3 and 2 pieces of other bytes and fail,
    // whatever their size.
    const struct {
        const char* change;
        std::function<void()> make;
        Text arrives; // empty: it fails
    } cases[] = {
        {"grows", [&] { put(before + newer); }, before},
        {"loses its end", [&] { put(before.substr(0, 2 * piece)); }, before.substr(0, 2 * piece)},
        {"is replaced by a longer one", [&] { put(newer); }, ""},
        {"is replaced by one of its size", [&] { put(newer.substr(0, 3 * piece)); }, ""},
        {"is replaced by a shorter one", [&] { put(newer.substr(0, 2 * piece)); }, ""},
        {"is removed and made anew",
         [&] {
             router.change(files(), router.files->find("log"), {});
             put(newer);
         },
         ""},
    };
    openFiles();
    for (const auto& [change, make, arrives] : cases) {
        SCOPED_TRACE(change);
        const unsigned id = router.files->put("log", std::string_view(before), created(1));
        talk();
        const Reference<FileDownload> download = new FileDownload;
        download->addObjects({id});
        router.asked.clear();
        // The entries are used up in order: the first read is answered at once, the second after
        // 100. The file can thus change when one piece has arrived and the next is under way.
        router.delayNext(readCommand, 0);
        router.delayNext(readCommand, 100);
        download->start();
        talk();
        // Two reads have been asked for, so the change below surely falls in the middle of the
        // transfer.
        ASSERT_EQ(asked({2, 2}, readCommand).size(), 2u);
        make();
        talk();
        testdesk::advance(100);
        ASSERT_TRUE(testdesk::waitUntil([&] { return !download->isRunning(); }));
        if (arrives.empty()) expectBox("Could not download file - log: the file has changed (6)");
        const vector<string> paths = download->getPaths();
        // Compared outside the macro, so that a failure doesn't print several pieces of file
        // content.
        EXPECT_TRUE((paths.empty() ? "" : readFile(paths[0].c_str())) == arrives);
    }
}

TEST_F(FilesMenu, ControlCharactersStayOutOfLocalNames) {
    router.files->put("two\nlines\x1b", "1");
    openFiles();
    // The row keeps its raw name, and each control character becomes one underscore on the disk.
    EXPECT_EQ(dragOut("two\nlines\x1b"), "two_lines_=1");
}

TEST_F(FilesMenu, NoNameOfTheRouterLeadsOutOfTheTemporaryFolder) {
    const Text victim = local.write("victim", "safe");
    router.files->put("tree/good", "1");
    const unsigned bad = router.files->put("tree/bad", "2");
    openFiles();
    for (const Text& name :
         {Text(), Text("."), Text(".."), "../../../../../../.." + victim, Text("good\0x", 6)}) {
        // Sets field 6 alone. The messages still say "tree/bad", so they don't take the name from
        // there.
        router.set(files(), bad, baseName(string(name)));
        talk();
        EXPECT_EQ(dragOut("tree"), "tree/, tree/good=1");
        expectBox("Could not download file - tree/bad: its name is no file name (6)");
    }
    EXPECT_EQ(readFile(victim), "safe");
    // A valid name, but taken by the neighbour, whose content "1" must survive.
    router.set(files(), bad, baseName("good"));
    talk();
    EXPECT_EQ(dragOut("tree"), "tree/, tree/good=1");
    expectBox("Could not download file - tree/bad: another of the files has the same name (6)");
}

TEST_F(FilesMenu, FoldersThatHoldEachOtherHangNothing) {
    router.files->put("outer/inner/file", "1");
    // Now "outer" lies in "outer/inner", which lies in "outer". Going down for the download and
    // going up for the drop must both end.
    router.set(files(), router.files->find("outer"), container(router.files->find("outer/inner")));
    openFiles();
    EXPECT_EQ(dragOut("outer"), "outer/, outer/inner/, outer/inner/file=1");
    dropFiles({local.write("new", "2")}, placeOf("outer/inner/file"));
    EXPECT_EQ(onRouter("outer/inner/new"), "2");
}

TEST_F(FilesMenu, AFileThatFailsIsNotDelivered) {
    router.files->put("bad", noise(2 * FileTransfer::pieceSize));
    router.files->put("good", "1");
    openFiles();
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] { router.refuseNext(openCommand, ERROR_NOTALLOWED); }, "not permitted (9)"},
        {[&] { router.delayNext(readCommand, 0), router.refuseNext(readCommand, ERROR_BUSY); }, "busy (12)"},
    };
    for (const auto& [spoil, reason] : cases) {
        select("bad");
        spoil();
        // What an earlier round delivered stays until the client ends, so only the difference
        // shows whether the failed file left something.
        const int before = countTemporaryFiles();
        EXPECT_EQ(dragOut("bad"), "");
        expectBox(Text("Could not download file - bad: ") + reason);
        EXPECT_EQ(countTemporaryFiles(), before);

        select("good", VK_CONTROL);
        spoil();
        EXPECT_EQ(dragOut("bad"), "good=1");
        expectBox(Text("Could not download file - bad: ") + reason);
    }
}

TEST_F(FilesMenu, AFullDiskLeavesNoHalfFile) {
    const unsigned id = router.files->put("big", noise(2 * FileTransfer::pieceSize));
    openFiles();
    // The disk runs full while the file is made, while it is written and when it is closed. In the
    // last case the bytes were accepted, and the file still counts as failed.
    for (const char* call : {"createFile", "WriteFile", "CloseHandle"}) {
        const Reference<FileDownload> download = new FileDownload;
        download->addObjects({id});
        testdesk::failNext(call, ERROR_DISK_FULL);
        download->start();
        talk();
        expectBox("Could not download file - big: No space left on device (6)");
        EXPECT_FALSE(download->hasArrived());
        EXPECT_TRUE(download->getPaths().empty());
    }
}

TEST_F(FilesMenu, ABrokenLinkLeavesNoHalfFile) {
    const unsigned id = router.files->put("big", noise(2 * FileTransfer::pieceSize));
    openFiles();
    const Reference<FileDownload> download = new FileDownload;
    download->addObjects({id});
    router.delayNext(readCommand, 0);
    router.dropNext(readCommand);
    download->start();
    talk();
    // While the download runs, getPaths() already names the unfinished file, here with one piece.
    // Only hasArrived() tells that it is complete; after the failure the path is gone from the
    // list.
    ASSERT_EQ(fs::file_size(download->getPaths()[0].c_str()), FileTransfer::pieceSize);
    router.closeConnections();
    ASSERT_TRUE(testdesk::waitUntil([&] { return !download->isRunning(); }));
    expectBox("Could not download file - big: the router has been disconnected (6)");
    EXPECT_FALSE(download->hasArrived());
    EXPECT_TRUE(download->getPaths().empty());
    // The client's own box about the lost router lies behind that of the download.
    EXPECT_EQ(box(), "Error|Router has been disconnected!");
    dynamic_cast<IMessageBox*>(findMessageBox())->close();
}

TEST_F(FilesMenu, CancelDeliversNothingThoughFilesHaveArrived) {
    openFiles();
    router.delayNext(readCommand, 0);
    router.dropNext(readCommand);
    select("scripts");
    bool cancelled = false;
    setIdleHandler([&] { // while the copy waits
        // The handler runs again and again while copy() waits. exchange() lets it click once, and
        // from then on it returns early.
        if (asked({2, 2}, readCommand).size() < 2 || std::exchange(cancelled, true)) return true;
        testdesk::advance(300);
        // Names are cut after 16 characters: the fourth dot is that of ".txt". The first file
        // brought 38 of the 71 bytes, and 33 are still to come.
        EXPECT_EQ(box(), "Downloading Files|Downloading scripts/read me.... (38 B of 71 B)");
        answer("Cancel");
        return true;
    });
    table()->copy();
    setIdleHandler(nullptr);
    EXPECT_FALSE(IsClipboardFormatAvailable(CF_HDROP));
    expectBox("Could not download file - scripts/read me.txt: cancelled (6)");
    EXPECT_TRUE(asked({2, 2}, cancelCommand).empty());
    // The first file was whole, and is removed all the same.
    EXPECT_EQ(countTemporaryFiles(), 0);
}

TEST_F(FilesMenu, DraggedRowsMoveButNeverIntoThemselves) {
    router.files->put("scripts/deep/file", "1");
    openFiles();
    dragTo("admin.pub", placeOf("scripts/read me.txt"));
    EXPECT_TRUE(hasRow("scripts/admin.pub"));
    dragTo("scripts/deep", belowRows());
    // Lying in no folder is stored as the container noID.
    EXPECT_EQ(lastAsked({72}, CMD_SETOBJ).getU32(5), noID);
    EXPECT_EQ(onRouter("deep/file"), "1");
    dragTo("deep", placeOf("scripts"));

    router.asked.clear();
    // A drop on the file in "scripts/deep" means that folder, which lies inside the dragged one.
    // Neither this drop nor the one on the folder itself may send a change or start a download.
    dragTo("scripts", placeOf("scripts/deep/file"));
    dragTo("scripts", placeOf("scripts"));
    EXPECT_TRUE(asked({72}, CMD_SETOBJ).empty());
    EXPECT_TRUE(asked({2, 2}, openCommand).empty());
    EXPECT_EQ(countTemporaryFiles(), 0);

    router.refuseNext(CMD_SETOBJ, ERROR_NOTALLOWED);
    dragTo("office.crt", placeOf("scripts"));
    EXPECT_NE(box().find("not permitted"), Text::npos);
    answer("OK");
    // After the refusal the client still shows the file where the router has it.
    EXPECT_EQ(findFile(router.files->find("office.crt"))->container, noID);
}

TEST_F(FilesMenu, AClickThatSlipsMovesNothing) {
    openFiles();
    for (const int held : {0, VK_CONTROL, VK_SHIFT}) {
        for (const Row row : {"scripts", "scripts/read me.txt", "office.crt"}) {
            select("admin.pub");
            select("scripts/read me.txt", VK_CONTROL);
            select("scripts", VK_CONTROL);
            if (held) testdesk::keyDown(held);
            // The drag ends 5 pixels beside its start, on the same row. Were it taken as a drop on
            // "scripts", the selected "admin.pub" would move in there.
            dragTo(row, placeOf(row) + Point(5, 0));
            if (held) testdesk::keyUp(held);
        }
    }
    EXPECT_TRUE(asked({72}, CMD_SETOBJ).empty());
    EXPECT_TRUE(asked({2, 2}, openCommand).empty());
    EXPECT_EQ(countTemporaryFiles(), 0);
}

TEST_F(FilesMenu, ADragWithControlMovesAllSelectedFiles) {
    openFiles();
    select("admin.pub");
    select("office.crt", VK_CONTROL);
    testdesk::keyDown(VK_CONTROL);
    // The press with Control on a selected row must not take it out of the selection, or only one
    // file would move.
    dragTo("office.crt", placeOf("scripts"));
    testdesk::keyUp(VK_CONTROL);
    EXPECT_TRUE(hasRow("scripts/admin.pub") && hasRow("scripts/office.crt"));
}

TEST_F(FilesMenu, RefusedMovesOfManyRowsAreCounted) {
    for (const char* name : {"a1", "a2", "a3", "a4", "a5"}) {
        router.files->put(name, "1");
        // One refusal for each of the five moves.
        router.refuseNext(CMD_SETOBJ, ERROR_NOTALLOWED);
    }
    openFiles();
    select("a1");
    select("a5", VK_SHIFT);
    dragTo("a3", placeOf("scripts"));
    expectBox("Couldn't change - 5 items have failed");
    // Three more boxes lie behind the one with the count.
    for (int i = 0; i < 3; ++i) answer("OK");
}

TEST_F(FilesMenu, ARowThatIsDroppedBesideItsTableReplacesNothing) {
    router.files->put("scripts/same", "inner");
    router.files->put("same", "top");
    openFiles();
    // The button belongs to the same window but not to the table. Taken as a drop of files, this
    // would upload the inner "same" over the top one.
    dragTo("scripts/same", find("Backup")->toScreen({5, 5}));
    EXPECT_EQ(onRouter("same") + onRouter("scripts/same"), "topinner");
    EXPECT_TRUE(asked({2, 2}, openCommand).empty());
    EXPECT_EQ(countTemporaryFiles(), 0);
}

TEST_F(FilesMenu, ACopyOutlivesTheWindowThatItCameFrom) {
    router.files->put("file", "1");
    openFiles();
    select("file");
    router.delayNext(readCommand, 100);
    setIdleHandler([&] { // while the copy waits
        // press() doesn't return before the copy is done, so the window is destroyed from here,
        // once the read is under way. Afterwards front() is null and the handler does nothing
        // more.
        if (!front() || asked({2, 2}, readCommand).empty()) return true;
        front()->destroy();
        testdesk::advance(100);
        return true;
    });
    press("Copy");
    setIdleHandler(nullptr);
    pasteFromClipboard(window, other);
    // windows() adds nothing here, which shows that no window was left open.
    EXPECT_EQ(received() + windows(), "file=1");
}

TEST_F(FilesMenu, CopyFetchesAtOnceAndPasteMovesNothing) {
    router.files->put("scripts/one", "1");
    router.files->put("two", "2");
    openFiles();
    table()->copy(); // of nothing
    select("scripts/one");
    press("Copy");
    pasteFromClipboard(window, other);
    EXPECT_EQ(received(), "one=1");
    select("two");
    EXPECT_EQ(dragOut("two"), "two=2") << "while the clipboard holds another download";

    select("scripts/read me.txt");
    press("Paste");
    EXPECT_TRUE(asked({72}, CMD_SETOBJ).empty());
    // The paste uploads a second file into the top folder, even with a row of "scripts" selected,
    // and the original stays where it was.
    EXPECT_EQ(onRouter("one") + onRouter("scripts/one"), "11");
}

TEST_F(FilesMenu, APasteUploadsNoFileOverItself) {
    for (const char* name : {"scripts/one", "two"}) router.files->put(name, "1");
    openFiles();
    select("two");
    press("Copy");
    press("Paste"); // into the top folder
    // "two" would land on itself in the top folder. "scripts/one" below has another place there,
    // so it is uploaded as "one".
    EXPECT_TRUE(asked({2, 2}, uploadCommand).empty());
    select("scripts/one");
    press("Copy");
    press("Paste");
    EXPECT_EQ(onRouter("one"), "1");
}

} // namespace
