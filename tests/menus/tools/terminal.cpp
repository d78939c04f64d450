/*
 * Drives the terminal window against the demo router's console, from the login to the closing of
 * the session. The fixture builds a desktop and logs in; the tests then type, paste or feed
 * output, and look at the requests that reached the router. Those requests pile up in one shared
 * record, which the helpers empty as they read, so the order of their calls matters. Several tests
 * take the desktop down and build it again from the same state, to see the windows come back.
 */
#include "menus/tools/terminal.h"

#include "api/connection/connection.h"
#include "api/routing/showerror.h"
#include "app/application.h"
#include "tests/demo/client.h"
#include "tests/print.h"
#include "tests/wtk/winmgr/desktophost.h"
#include "ui/terminal/view.h"
#include "wtk/exchange/clipboardtext.h"
#include "wtk/persist/settings.h"

namespace {

// The commands follow one another: login is 0xA0065, close 0xA0066, data 0xA0067 and the change of
// size 0xA0068.
enum : unsigned { TERM_LOGIN = 0xA0065, TERM_CLOSE, TERM_DATA, TERM_WINCH };

class TerminalTest : public DemoTest {
protected:
    // The step comes first, as connecting and logging in depend on messages being processed while
    // the test waits. The window manager is ready before the login.
    TerminalTest() {
        testdesk::setStep([this] { processMessage(application); });
        loadSettings(vector<vector<unsigned char>>());
        registerTerminalProvider();
        initWindowManager(main, state);
        connect();
        logIn();
    }
    // The step refers to this fixture and its application, so it has to be taken away before the
    // members are destroyed.
    ~TerminalTest() override {
        main->window->destroy();
        testdesk::setStep(nullptr);
    }

    IWindow* frame() { return main->desktop->getActivePane(); }
    string title() { return frame() ? frame()->getText() : string("none"); }
    // Comes back once the prompt is there or the window is gone. The result is null if the focus
    // isn't in a terminal then, for instance after a refused login.
    TerminalView* open(const nv::message& parameters = {}) {
        openTerminal(parameters);
        EXPECT_TRUE(talkUntil([&] { return !frame() || shows("> "); }));
        return dynamic_cast<TerminalView*>(IWindow::getFocusWindow());
    }
    // All that the terminal holds, without the empty rows at its end.
    string text() {
        IWindow* view = IWindow::getFocusWindow();
        // The menu keeps control inside the click that opens it, so the choice has to be set up
        // beforehand. The text travels through the clipboard, whose former content is lost: a test
        // that pastes must copy its text after the last call of this.
        testdesk::whenMenuOpens([] { testdesk::chooseMenuItem(3); });
        const Point inside = view->toScreen(view->getBounds().corner() + Point(20, 20));
        testdesk::click(inside.x, inside.y, MK_RBUTTON);
        string all;
        pasteText(view, all);
        // If there is nothing but line breaks, the search gives npos, and npos + 1 is 0, which
        // leaves an empty string.
        return all.substr(0, all.find_last_not_of("\r\n") + 1);
    }
    bool shows(const char* end) {
        const string all = text();
        return all.size() >= std::strlen(end) && all.substr(all.size() - std::strlen(end)) == end;
    }

    // Empties the whole record, not just the requests of this command. To check two commands for
    // the same span of time, read the first with getAsked, which leaves the record as it is. Tests
    // also call this merely to start afresh.
    vector<nv::message> takeAsked(unsigned command) {
        const vector<nv::message> found = router.getAsked({76}, command);
        router.asked.clear();
        return found;
    }
    // What the router hears within a moment.
    vector<nv::message> hear(unsigned command) {
        // The condition never comes true, so the full time is spent, and late or surplus requests
        // get their chance to arrive.
        testdesk::waitUntil([] { return false; }, 30);
        return takeAsked(command);
    }

    string hearTyped() {
        string typed;
        for (const nv::message& piece : hear(TERM_DATA)) {
            // Each data request must have field 2. A mere acknowledgement has it too, but empty,
            // and so adds nothing to the text.
            const nv::bytes& keys = *piece.findRaw(2);
            typed += string(reinterpret_cast<const char*>(keys.begin()), keys.size());
        }
        return typed;
    }

    void expectLogin(const char* windowTitle, const char* address) {
        EXPECT_EQ(title(), windowTitle);
        const auto logins = hear(TERM_LOGIN);
        ASSERT_EQ(logins.size(), 1u) << windowTitle;
        EXPECT_EQ(logins[0].getString(9), address);
    }

    const Reference<IAppHooks> application = createApplication({}, {}, {});
    const Reference<IMessage> state = createMessage();
    // Not const like the two above, because some tests replace the desktop to play a restart. The
    // state outlives it and carries the windows over.
    Reference<DesktopHost> main = new DesktopHost;
};

TEST_F(TerminalTest, TalksToTheRoutersConsole) {
    TerminalView* view = open();
    ASSERT_TRUE(view);
    EXPECT_EQ(title(), "Terminal");
    EXPECT_EQ(text(), "\r\n\r\n[admin@Demo] > ");
    const auto logins = takeAsked(TERM_LOGIN);
    ASSERT_EQ(logins.size(), 1u);
    EXPECT_EQ(logins[0].getString(1), "admin");
    EXPECT_EQ(logins[0].getString(7), "vt102");
    // The 9 is what a missing field would give, so a login without a type can't pass for type 0.
    EXPECT_EQ(logins[0].getU32(8, 9), 0u);

    testdesk::type("hello\r");
    EXPECT_TRUE(talkUntil([&] { return shows("bad command name hello (try help)\r\n[admin@Demo] > "); }));

    testdesk::type("quit\r");
    EXPECT_TRUE(talkUntil([&] { return title() == "Terminal (Disconnected)"; }));
    takeAsked(0);
    // The session is over but its window is still there; keys typed into it must not reach the
    // router.
    testdesk::type("x");
    frame()->destroy();
    EXPECT_TRUE(hear(TERM_DATA).empty());
}

TEST_F(TerminalTest, SendsWhatWasTypedBeforeTheSessionOpened) {
    const string pasted(100000, VK_ESCAPE); // more than fits into a message
    for (unsigned type = 0; type <= unsigned(TerminalType::instance); ++type) {
        nv::message parameters;
        parameters.setU32(terminal::type, type);
        // The low byte comes first: 0A 00 00 01 is 10.0.0.1. Address, MAC address and instance are
        // set for every type, so that the same parameters do for the whole loop.
        parameters.setU32(terminal::ipAddress, 0x0100000A);
        parameters.setRaw(terminal::macAddress, {2, 0, 0, 0, 0, 0xAB});
        parameters.setU32(terminal::instance, 1);
        router.delayNext(TERM_LOGIN, 300);
        openTerminal(parameters);
        testdesk::type("ls -l ");
        copyText(frame(), pasted);
        testdesk::stroke(VK_INSERT, true);
        EXPECT_TRUE(hear(TERM_DATA).empty()) << type;
        copyText(frame(), "/srv");
        testdesk::stroke(VK_INSERT, true);
        testdesk::advance(300);
        testdesk::type("/old\r");
        // The parts must arrive complete and in order: the typed start, 100000 characters and
        // "/srv" pasted before the session opened, and the rest typed after it.
        EXPECT_EQ(hearTyped(), "ls -l " + pasted + "/srv/old\r") << type;
        frame()->destroy();
    }
}

TEST_F(TerminalTest, DropsWhatWasTypedForASessionThatNeverOpens) {
    const std::function<void()> ends[] = {[this] { router.refuseNext(TERM_LOGIN, ERROR_NOTALLOWED); },
                                          [this] { router.delayNext(TERM_LOGIN, 300); }};
    for (const auto& end : ends) {
        end();
        openTerminal({});
        testdesk::type("secret\r");
        // True for the second case only. A refused login closes its window by itself, while here
        // the user closes it with the answer still on its way.
        if (&end != ends) frame()->destroy();
        testdesk::advance(300);
        EXPECT_EQ(hearTyped(), "");
        EXPECT_FALSE(frame());
    }
}

TEST_F(TerminalTest, AcknowledgesWhatItGot) {
    TerminalView* view = open();
    testdesk::advance(10);
    ASSERT_FALSE(hear(TERM_DATA).empty());
    testdesk::type("abc");
    EXPECT_TRUE(talkUntil([&] { return shows("abc"); }));
    takeAsked(0);
    testdesk::advance(10);
    auto data = hear(TERM_DATA);
    ASSERT_EQ(data.size(), 1u);
    // The count is 18: 15 characters of prompt and 3 of echo. The prompt is included although an
    // earlier message was already heard, so this is a running total.
    EXPECT_EQ(data[0].getU32(3), std::strlen("[admin@Demo] > abc"));
    EXPECT_TRUE(data[0].findRaw(2)->empty());

    // More than fits into a message
    string pasted(100000, VK_ESCAPE);
    copyText(view, pasted);
    testdesk::stroke(VK_INSERT, true);
    EXPECT_EQ(hearTyped(), pasted);
}

TEST_F(TerminalTest, RefusesAPasteThatWouldEndTheLink) {
    // Static, so that the handler can reach it without capturing anything.
    static string shown;
    setErrorBox([](const string&, const string& text) { shown = text; });
    TerminalView* view = open();
    hear(0);
    // This is 20 MiB. The paste is refused as a whole: no part of it is sent, and the link stays
    // up.
    copyText(view, string(20 << 20, VK_ESCAPE));
    testdesk::stroke(VK_INSERT, true);
    EXPECT_EQ(shown, "Couldn't paste - the text is too long");
    EXPECT_TRUE(hear(TERM_DATA).empty());
    EXPECT_EQ(linkState, 1);
    setErrorBox(nullptr);
}

TEST_F(TerminalTest, NoAnswersOfItsEndTheLink) {
    TerminalView* view = open();
    hear(0);
    string questions;
    // The terminal replies to each of these sequences. The replies to 4000 of them in one feed
    // have to leave as a single message.
    for (int i = 0; i < 4000; ++i) questions += "\033Z";
    view->feed(questions);
    EXPECT_EQ(hear(TERM_DATA).size(), 1u);
    for (int i = 0; i < 60; ++i) view->feed(questions); // while the router doesn't read
    EXPECT_EQ(linkState, 1);

    constexpr unsigned unusedChannel = 9, almostFull = 1 << 20;
    const nv::bytes filling(100000, 0);
    // Fills the connection until no more than 1 MiB of room is left. From there on the terminal
    // must drop its replies, which shows in the room staying the same.
    while (getConnection()->getRoom() > almostFull)
        getConnection()->write(unusedChannel, filling.begin(), filling.size());
    const unsigned room = getConnection()->getRoom();
    view->feed("\033Z");
    EXPECT_EQ(getConnection()->getRoom(), room);
}

TEST_F(TerminalTest, TellsItsSize) {
    TerminalView* view = open();
    hear(0);
    frame()->setBounds(nullptr, {0, 0, 300, 200}, 0);
    const auto sizes = hear(TERM_WINCH);
    ASSERT_EQ(sizes.size(), 1u);
    EXPECT_EQ(int(sizes[0].getU32(5)), view->getColumns());
    EXPECT_EQ(int(sizes[0].getU32(6)), view->getRows());
}

// A shell that is just starting may miss a change.
TEST_F(TerminalTest, LogsInWithItsTrueSize) {
    const auto expectOneSize = [this] {
        const auto* view = dynamic_cast<TerminalView*>(IWindow::getFocusWindow());
        ASSERT_TRUE(view);
        testdesk::waitUntil([] { return false; }, 30);
        // Uses getAsked because takeAsked would also throw away a change of size, and the last
        // check of this lambda would then pass whatever had happened.
        const auto logins = router.getAsked({76}, TERM_LOGIN);
        ASSERT_EQ(logins.size(), 1u);
        EXPECT_EQ(int(logins[0].getU32(5)), view->getColumns());
        EXPECT_EQ(int(logins[0].getU32(6)), view->getRows());
        EXPECT_TRUE(takeAsked(TERM_WINCH).empty());
    };
    openTerminal({});
    expectOneSize();

    frame()->maximize(true);
    stopWindowManager(state);
    main->window->destroy();
    // Forgets the first login, so that the one counted next belongs to the window that came back.
    hear(0);
    main = new DesktopHost;
    initWindowManager(main, state);
    expectOneSize();
    EXPECT_TRUE(frame()->isMaximized());
}

TEST_F(TerminalTest, KeepsTheDesktopsKeys) {
    open();
    // The references keep both windows alive after they are closed, so that the comparisons below
    // never meet a dangling pointer.
    const Reference<IWindow> first = frame();
    open();
    const Reference<IWindow> second = frame();
    takeAsked(0);
    testdesk::stroke(VK_F6);
    testdesk::stroke(VK_F4);
    EXPECT_EQ(frame(), second);
    // Plain F6 and F4 belong to the console and give one message each. With Ctrl, Tab and F4
    // belong to the desktop.
    EXPECT_EQ(hear(TERM_DATA).size(), 2u);
    testdesk::stroke(VK_TAB, false, true);
    EXPECT_EQ(frame(), first);
    testdesk::stroke(VK_F4, false, true);
    EXPECT_EQ(frame(), second);
    testdesk::type("\x04"); // Ctrl+D
    EXPECT_FALSE(frame());
    EXPECT_EQ(hear(TERM_CLOSE).size(), 3u); // Ctrl+D says it at once, and the window once more
}

TEST_F(TerminalTest, ClosesWhenTheRouterRefuses) {
    router.refuseNext(TERM_LOGIN, ERROR_NOTALLOWED);
    openTerminal({});
    EXPECT_TRUE(frame());
    EXPECT_TRUE(talkUntil([&] { return !frame(); }));
}

TEST_F(TerminalTest, ClosesASessionThatOpensTooLate) {
    router.delayNext(TERM_LOGIN, 20);
    openTerminal({});
    EXPECT_TRUE(hear(TERM_CLOSE).empty());
    // The login has no answer yet, so closing the window can't end the session. Once it does open,
    // one close request has to follow.
    frame()->destroy();
    testdesk::advance(20);
    EXPECT_EQ(hear(TERM_CLOSE).size(), 1u);
}

TEST_F(TerminalTest, NamesThePeerAndComesBackToIt) {
    struct Case {
        void (*fill)(nv::message&);
        const char *title, *address;
    };
    const Case cases[] = {
        {[](nv::message& m) { m.setU32(1, 1), m.setU32(2, 0x0100000A); }, "Telnet 10.0.0.1", "10.0.0.1"},
        {[](nv::message& m) { m.setU32(1, 2), m.setU32(2, 0x0100000A), m.setString(6, "me"); },
         "SSH me@10.0.0.1", "10.0.0.1"},
        {[](nv::message& m) {
             m.setU32(1, 3), m.setRaw(5, {2, 0, 0, 0, 0, 0xAB});
         },
         "MAC Telnet 02:00:00:00:00:AB", "02:00:00:00:00:AB"},
        {[](nv::message& m) { m.setU32(1, 7); }, "Terminal", ""},
    };
    for (const Case& c : cases) {
        nv::message parameters;
        c.fill(parameters);
        open(parameters);
        expectLogin(c.title, c.address);

        stopWindowManager(state);
        main->window->destroy();
        main = new DesktopHost;
        initWindowManager(main, state);
        expectLogin(c.title, c.address);
        // Otherwise this window would come back along with that of the next case, which expects a
        // single login.
        frame()->destroy();
    }
}

} // namespace
