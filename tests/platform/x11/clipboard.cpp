/*
 * Passes clipboard data between programs through an X server and checks what arrives, in what form
 * and after what wait. The other side is either an OtherProgram, which copies and then answers
 * requests, or a User in the same process that claims the clipboard and stays silent. Where a test
 * has an OtherProgram, it starts it before opening its own display, so that the two never share a
 * connection. The other program calls isReady only once its part is set up, and must go on running
 * afterwards, because X keeps no copy of the data.
 */
#include <chrono>
#include <cstring>
#include <thread>

#include "platform/codepage.h"
#include "platform/exchange.h"
#include "platform/exchange/data.h"
#include "platform/x11/contents.h"
#include "platform/x11/selections.h"
#include "tests/platform/x11/server.h"

using namespace std::string_literals;

namespace {

// The block has exactly the size of the bytes, so callers add the final zero of a text themselves.
// SetClipboardData takes the block over, which is why it is not freed here.
void copy(UINT format, const std::string& bytes) {
    HGLOBAL block = GlobalAlloc(GMEM_MOVEABLE, bytes.size());
    std::memcpy(GlobalLock(block), bytes.data(), bytes.size());
    OpenClipboard(0);
    EmptyClipboard();
    SetClipboardData(format, block);
    CloseClipboard();
}

std::string paste(UINT format) {
    OpenClipboard(0);
    HGLOBAL block = GetClipboardData(format);
    // Takes the whole block with its zeros, so expected texts need their "\0" too. The bytes are
    // copied before CloseClipboard because the block belongs to the clipboard.
    std::string bytes =
        block ? std::string(static_cast<char*>(GlobalLock(block)), GlobalSize(block)) : "nothing";
    CloseClipboard();
    return bytes;
}

// A busy machine may need longer for it than a paste waits.
bool comesToPaste(UINT format, const std::string& bytes) {
    for (int tries = 0; tries < 30; ++tries)
        if (paste(format) == bytes) return true;
    return false;
}

// Answers what others ask until it is killed.
void serve() {
    // Callers copy first, so whoever waits for isReady finds the clipboard already owned. The
    // condition is never true, and the outer loop starts again should runUntil return.
    Record record;
    OtherProgram::isReady();
    for (;;) runUntil(display(), record, [] { return false; });
}

// Copies as a program that never answers what others ask.
void claimClipboard(User& user) {
    const xcb_window_t window = xcb_generate_id(user.xcb);
    xcb_create_window(user.xcb, 0, window, user.root, 0, 0, 1, 1, 0, XCB_WINDOW_CLASS_INPUT_ONLY, 0, 0,
                      nullptr);
    // 9 is the length of "CLIPBOARD", and false has the atom made if nobody has used it yet. The
    // reply is ours to free.
    auto name = xcb_intern_atom_reply(user.xcb, xcb_intern_atom(user.xcb, false, 9, "CLIPBOARD"), nullptr);
    xcb_set_selection_owner(user.xcb, window, name->atom, XCB_CURRENT_TIME);
    free(name);
    user.moveTo(1, 1); // waits until the server has done it all
}

class X11Clipboard : public testing::Test {
protected:
    // Runs in a program of its own: the display is not to be shared.
    static OtherProgram copying(UINT format, const std::string& bytes) {
        return OtherProgram([&] {
            setDisplay(openX11Display());
            copy(format, bytes);
            serve();
        });
    }
    void SetUp() override { OleInitialize(nullptr); }

    // gtest builds a fixture for each test, so the server is there before the test's own variables
    // and outlives them.
    Server server;
};

TEST_F(X11Clipboard, TakesTextFromAnotherProgram) {
    // The bytes above 0x7F must come back as the same single bytes. The text ends at its first
    // zero, so "rest" is not expected on the other side.
    auto other = copying(CF_TEXT, "na\xEFve \x80\r\nline\0rest"s);
    setDisplay(openX11Display());
    EXPECT_TRUE(IsClipboardFormatAvailable(CF_TEXT));
    EXPECT_FALSE(IsClipboardFormatAvailable(CF_HDROP));
    EXPECT_EQ(paste(CF_TEXT), "na\xEFve \x80\r\nline\0"s);
    EXPECT_EQ(paste(CF_HDROP), "nothing");
}

TEST_F(X11Clipboard, TellsLettersThatTheCodePageLacksFromQuestionMarks) {
    const std::string marked = "has"s + missingLetter + "o?";
    EXPECT_EQ(contentForms[0].decode("has\u0142o?"), marked);

    auto other = copying(CF_TEXT, marked + '\0');
    setDisplay(openX11Display());
    EXPECT_EQ(paste(CF_TEXT), "has?o?\0"s);
    EXPECT_EQ(paste(CF_MARKEDTEXT), marked + '\0');
}

TEST_F(X11Clipboard, TakesMoreThanOneRequestHolds) {
    std::string text(300'000, 'x');
    // Every seventh letter varies: a at 0, h at 7, o at 14, v at 21, c at 28. The pattern repeats
    // only after 182 bytes, so most mix-ups of pieces show, and lost pieces show in the length.
    for (std::size_t i = 0; i < text.size(); i += 7) text[i] = static_cast<char>('a' + i % 26);
    auto other = copying(CF_TEXT, text + '\0');
    setDisplay(openX11Display());
    EXPECT_TRUE(comesToPaste(CF_TEXT, text + '\0'));
}

TEST_F(X11Clipboard, WaitsForAProgramThatGoesOnAnswering) {
    const std::string text = std::string(300'000, 'x') + '\0';
    OtherProgram slow([&] {
        setDisplay(openX11Display());
        copy(CF_TEXT, text);
        Record record;
        // Sleeps before each dispatch, so at least 300 ms lie between two of them. The transfer is
        // slow but never stands still.
        for (OtherProgram::isReady();; display().dispatch(record))
            std::this_thread::sleep_for(std::chrono::milliseconds(300));
    });
    setDisplay(openX11Display());
    // The second paste happens only if the first one gave up.
    EXPECT_TRUE(paste(CF_TEXT) == text || paste(CF_TEXT) == text);
}

TEST_F(X11Clipboard, TakesFilesFromAnotherProgram) {
    // The first 20 bytes are a DROPFILES header: 0x14 is 20, the offset at which the names begin,
    // and the other fields are zero. Each name ends with a zero and one more ends the list. Space,
    // percent sign and \xC3\xA9 are there because a list of addresses has to escape them.
    const std::string files = "\x14"s + std::string(19, '\0') + "/tmp/a b%.txt\0/home/\xC3\xA9\0\0"s;
    auto other = copying(CF_HDROP, files);
    setDisplay(openX11Display());
    EXPECT_EQ(paste(CF_HDROP), files);
}

TEST(X11Contents, AFileThatLiesElsewhereKeepsItsAddress) {
    // The line with # and the one that is no address are dropped. %20 and %25 become a space and a
    // percent sign, and only a file address without a host is cut down to its path.
    const std::string list = "# from the office\r\nsmb://nas/house%20plans/a.txt\r\nfile:///tmp/b%25\r\n"
                             "file://elsewhere/c\r\nnonsense\r\n";
    EXPECT_EQ(contentForms[4].decode(list), "smb://nas/house plans/a.txt\0/tmp/b%\0file://elsewhere/c\0"s);
    // In this form the first line says what to do with the files and is not one of them. The last
    // line counts even without a line end.
    EXPECT_EQ(contentForms[5].decode("copy\nsmb://nas/a"), "smb://nas/a\0"s);
}

TEST_F(X11Clipboard, GivesUpOnAProgramThatNeverAnswers) {
    OtherProgram other([] {
        User silent;
        claimClipboard(silent);
        OtherProgram::isReady();
        // The process has to stay alive: once its connection closes, the server takes the
        // clipboard from it and there is nobody left to wait for.
        pause();
    });
    setDisplay(openX11Display());
    const auto start = std::chrono::steady_clock::now();
    EXPECT_EQ(paste(CF_TEXT), "nothing");
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(3));
}

// A data object stays until another program copies something.
TEST_F(X11Clipboard, LetsGoOfItsDataWhenAnotherProgramCopies) {
    OtherProgram other([] {
        setDisplay(openX11Display());
        Record record;
        OtherProgram::isReady();
        // Becomes true only when the test's data has arrived here, so "yours" surely comes after
        // "mine".
        runUntil(display(), record, [] { return paste(CF_TEXT) == "mine\0"s; });
        copy(CF_TEXT, "yours\0"s);
        runUntil(display(), record, [] { return false; });
    });
    setDisplay(openX11Display());
    bool released = false;
    // A shared_ptr runs its deleter even for a null pointer. The only owner is moved into the
    // callback, so released turns true when the data object lets go of that callback.
    std::shared_ptr<void> owner(nullptr, [&](void*) { released = true; });
    IDataObject* data = readOnlyData(
        {CF_TEXT}, [owner = std::move(owner)](UINT) { return blockFrom(Content::text, "mine"); });
    OleSetClipboard(data);
    IDataObject* same = nullptr;
    OleGetClipboard(&same);
    EXPECT_EQ(same, data);
    same->Release();
    // From here on the test holds no reference, so the clipboard alone keeps the object alive.
    data->Release();

    Record record;
    EXPECT_FALSE(released);
    EXPECT_TRUE(runUntil(display(), record, [&] { return released; }));
    EXPECT_EQ(paste(CF_TEXT), "yours\0"s);
}

TEST_F(X11Clipboard, DataThatTakesLongReplacesNothingThatAnotherProgramCopiesMeanwhile) {
    setDisplay(openX11Display());
    IDataObject* data = readOnlyData({CF_TEXT}, [](UINT) { return blockFrom(Content::text, "slow"); });
    User other;
    // The order matters for the paste at the end: the second pass, in which nobody interferes,
    // leaves our data on the clipboard.
    for (const bool copiesMeanwhile : {true, false}) {
        claimClipboard(other);
        const CopyMoment copied = getCopyMoment();
        std::this_thread::sleep_for(std::chrono::milliseconds(5)); // the server counts in milliseconds
        if (copiesMeanwhile) claimClipboard(other);
        EXPECT_EQ(setClipboardSince(copied, data), !copiesMeanwhile);
    }
    EXPECT_EQ(paste(CF_TEXT), "slow\0"s);
    data->Release();
}

struct Taken : ExchangeListener {
    std::vector<Content> offered(Place) override { return {}; }
    std::optional<std::string> read(Place, Content) override { return {}; }
    void clipboardTaken() override { ++count; }
    void dragAnswered() override {}
    void dragMoved(POINT, DWORD) override {}
    void dragDropped() override {}
    void dragLeft() override {}
    int count = 0;
};

// The server's clock counts 50 days.
TEST_F(X11Clipboard, IsLostToAnotherProgramHoweverOldTheLastCopyIs) {
    Connection connection;
    Selections selections(connection);
    Taken taken;
    selections.listener = &taken;
    User other;
    // The ages are 5 ms, about 25 days and about 47 days. In 32 bits, copied + age may wrap, and a
    // signed difference makes the larger two look earlier than the copy, so times alone can't tell
    // whether the clipboard is lost.
    for (const Selections::Time age : {5u, 1u << 31, 0xF0000000u}) {
        claimClipboard(other);
        const Selections::Time copied = selections.now();
        ASSERT_TRUE(selections.own("CLIPBOARD", copied));
        // The event is made by hand and given straight to handle, since nobody can wait for weeks.
        // The same event must count for nothing while we own the clipboard and count once another
        // program does.
        xcb_selection_clear_event_t word{};
        word.response_type = XCB_SELECTION_CLEAR;
        word.selection = connection.atom("CLIPBOARD");
        word.time = copied + age;
        const auto& event = reinterpret_cast<const xcb_generic_event_t&>(word);
        taken.count = 0;
        selections.handle(event);
        EXPECT_EQ(taken.count, 0) << "it tells of an earlier copy: this one still has the clipboard";
        claimClipboard(other);
        selections.handle(event);
        EXPECT_EQ(taken.count, 1) << age;
    }
}

} // namespace
