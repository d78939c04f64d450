// The link breaks in the middle of the user's work: he reads why, and the client ends cleanly.
#include "menus/files/upload.h"
#include "platform/loop.h"
#include "tests/menus/menutest.h"
#include "tests/scratchfolder.h"
#include "ui/table/tableview.h"
#include "wtk/winmgr/messagebox.h"

namespace {

enum : unsigned { writePiece = 2, readPiece = 4 };
const std::string disconnected = "Error|Router has been disconnected!";

// Each test leaves something unfinished, cuts the link and then expects one box about it and
// nothing else. What SetUp leaves open takes part in all of them.
class CutLink : public MenuTest {
protected:
    // A running tool, a new object and an edited one
    void SetUp() override {
        MenuTest::SetUp();
        // A skip in the base class returns from its SetUp alone, so this one has to stop by itself
        // before it uses the desk.
        if (IsSkipped()) return;
        router.files->put("big", noise(3 * FileTransfer::pieceSize));
        open("Tools", "Ping");
        enter("Ping To", "192.0.2.20");
        press("Start");
        open("IP", "Addresses");
        add();
        enter("Address", "10.9.0.1/24");
        raise("Address List");
        openRow("192.0.2.1/24");
        enter("Address", "192.0.2.7/24");
    }

    // Returns once the user has been told, so what a test checks next is the state behind the box.
    void cut() {
        router.closeConnections();
        EXPECT_TRUE(testdesk::waitUntil([&] { return box().find("disconnected") != Text::npos; }));
    }
    // The first command uses up the delay of nothing and is answered at once; the drop then falls
    // on the second, which leaves the transfer waiting in its middle.
    void stallAtSecond(unsigned command) {
        router.delayNext(command, 0);
        router.dropNext(command);
    }

    // It is the user's next key that answers the box. The sanitizer looks for leaks at the exit.
    void expectCleanEnd() {
        wait(3000); // for the polls
        ASSERT_EQ(box(), disconnected);
        answerLastBox();
        closeBoxes();
    }
    static void closeBoxes() {
        while (auto* left = dynamic_cast<IMessageBox*>(findMessageBox())) left->close();
    }
    // The transfer's own box comes before the one about the link, so this has to be called ahead
    // of expectCleanEnd, which accepts just the latter.
    void expectFailureOfTransfer(const Text& text) {
        EXPECT_EQ(box(), "Kestrune Gradek Error|" + text + " - big: the router has been disconnected (6)");
        readAndPressEnter();
    }
};

// The save has no answer when the link goes, and the form behind it must still close cleanly.
TEST_F(CutLink, WithASaveOnItsWay) {
    router.dropNext(CMD_SETOBJ);
    press("OK");
    cut();
    expectCleanEnd();
}

// Else he would believe that the router has it.
TEST_F(CutLink, WithASaveOnItsWayAfterExit) {
    router.dropNext(CMD_SETOBJ);
    press("OK");
    exit();
    cut();
    EXPECT_EQ(box(), disconnected);
    closeBoxes();
    PostQuitMessage(0); // for the end of the test
}

// No connection is closed here: a minute without a word from the router has to count as a broken
// link.
TEST_F(CutLink, ByARouterThatFallsSilent) {
    router.isSilent = true;
    testdesk::advance(60'000);
    expectCleanEnd();
}

TEST_F(CutLink, DuringAnUpload) {
    const ScratchFolder local;
    const Reference<FileUpload> upload = new FileUpload;
    upload->addPaths({}, {local.write("big", noise(4 * FileTransfer::pieceSize)).c_str()});
    stallAtSecond(writePiece);
    upload->start();
    wait(500);
    EXPECT_TRUE(box().starts_with("Uploading Files|")) << box();
    cut();
    // The router still holds the three pieces that SetUp has put there, not a part of the four
    // that were being sent.
    EXPECT_EQ(router.files->read("big")->size(), 3 * FileTransfer::pieceSize);
    expectFailureOfTransfer("Could not upload file");
    expectCleanEnd();
}

TEST_F(CutLink, DuringADownload) {
    const ScratchFolder temporary;
    const ScopedVariable temporaryFolder("TMPDIR", temporary.path);
    open("Files");
    select("big");
    stallAtSecond(readPiece);
    bool wasCut = false;
    setIdleHandler([&] { // while the copy waits
        // The exchange is reached only when two pieces have been asked for, so the link is cut
        // once, and in the middle of the file.
        if (asked({2, 2}, readPiece).size() < 2 || std::exchange(wasCut, true)) return true;
        testdesk::advance(300);
        EXPECT_TRUE(box().starts_with("Downloading Files|")) << box();
        cut();
        return true;
    });
    table()->copy();
    setIdleHandler(nullptr);
    // The half of the file that had come is removed again, also from the disk.
    EXPECT_TRUE(std::filesystem::is_empty(temporary.path));
    expectFailureOfTransfer("Could not download file");
    expectCleanEnd();
}

// The row has edits, so "Disable" asks first. That question must go with the link, as its box
// would otherwise stand where the one about the link is expected.
TEST_F(CutLink, UnderAQuestion) {
    press("Disable");
    EXPECT_TRUE(box().starts_with("Request for commit|")) << box();
    cut();
    expectCleanEnd();
}

TEST_F(CutLink, UnderADropDownList) {
    click(provideEditor("Interface", 0));
    // An open list holds the mouse. If it kept it after the cut, the clicks for the box would go
    // to the list.
    ASSERT_TRUE(GetCapture());
    cut();
    EXPECT_FALSE(GetCapture());
    expectCleanEnd();
}

TEST_F(CutLink, UnderTheLaunchersMenu) {
    open("System");
    cut();
    EXPECT_FALSE(GetCapture());
    expectCleanEnd();
}

TEST_F(CutLink, UnderAMenu) {
    raise("Address List");
    // Taken before the cut, while the table still has its rows.
    const Point row = placeOf(0);
    bool hasStayed = false;
    testdesk::whenMenuOpens([&] {
        cut();
        // The inner call is made if a menu is still open after the cut, which is how the test
        // notices that it has stayed.
        testdesk::whenMenuOpens([&] { hasStayed = true; });
    });
    clickAt(row, MK_RBUTTON);
    EXPECT_FALSE(hasStayed) << "it would take the keys and clicks that are meant for the box";
    expectCleanEnd();
}

TEST_F(CutLink, WhileARowIsDragged) {
    open("Files");
    const Point from = placeOf("big"), to = placeOf("scripts");
    testdesk::moveMouse(from.x, from.y);
    testdesk::press();
    bool wasCut = false;
    // The drag waits in a loop of its own, as a menu does, and this call is made from within it.
    // So the link is cut before the button is released.
    testdesk::whenMenuOpens([&] {
        testdesk::moveMouse(to.x, to.y);
        cut();
        wasCut = true;
        testdesk::release();
    });
    // Ten pixels are enough to begin the drag; the call above runs before this returns.
    testdesk::moveMouse(from.x + 10, from.y);
    EXPECT_TRUE(wasCut);
    expectCleanEnd();
}

TEST_F(CutLink, WhileAWindowIsDragged) {
    const Point caption = placeIn(front(), {front()->getBounds().width() - 50, 10});
    testdesk::moveMouse(caption.x, caption.y);
    testdesk::press();
    testdesk::moveMouse(caption.x + 20, caption.y + 20);
    ASSERT_TRUE(GetCapture());
    cut();
    // The button comes up after the window has lost the mouse, which must neither move anything
    // nor take the mouse again.
    testdesk::release();
    EXPECT_FALSE(GetCapture());
    expectCleanEnd();
}

} // namespace
