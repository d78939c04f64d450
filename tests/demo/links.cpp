// The link over TCP and what watches it, against the demo router.
#include "api/connection/tcplink.h"
#include "api/login/login.h"
#include "demo/data/office.h"
#include "platform/testing.h"
#include "tests/client.h"
#include "tests/demo/client.h"

namespace {

using LinkTest = DemoTest;

unsigned probes(const DemoRouter& router) { return router.getAsked({1}, CMD_NOOP).size(); }

TEST_F(LinkTest, ALoginNeedsNoPatience) {
    setRunOption("rport", std::to_string(router.getPort()).c_str());
    getConnection()->connect("127.0.0.1");
    // linkState is -1 while the outcome is open, 1 once the link is up and 0 once it is down. The
    // login below is therefore written before the connection stands.
    EXPECT_EQ(linkState, -1);
    EXPECT_TRUE(logIn()) << "what is written while connecting goes out afterwards";
    EXPECT_EQ(linkState, 1);
    EXPECT_NE(getCrashSocket(), INVALID_SOCKET);
}

TEST_F(LinkTest, BytesMayArriveInPiecesOfAnySize) {
    // The sizes lie around the limits of a chunk, which has two header bytes and at most 255 bytes
    // of data. Pieces of 1 split the header, while 257 is just a full chunk.
    for (unsigned size : {1, 2, 3, 10, 255, 256, 257}) {
        router.pieceSize = size;
        connect();
        EXPECT_TRUE(logIn()) << size;
        EXPECT_EQ(ask(CMD_GETALL, {20, 0}).messageArraySize(STD_OBJS), sample::lastInterface) << size;
        getConnection()->close(false, "");
    }
}

TEST_F(LinkTest, AFailureIsToldWithItsReason) {
    unsigned closedPort;
    {
        // This router lives only long enough to be given a port. Once it is destroyed nobody
        // listens there, and a connection is refused.
        DemoRouter other;
        closedPort = other.getPort();
    }
    // Only a plain address of four numbers will do. Names are not looked up, and short or padded
    // forms such as 127.1 are refused although inet_addr would take them.
    struct Case {
        const char* address;
        unsigned port;
        const char* reason;
    } cases[] = {{"127.0.0.1", closedPort, "connection refused"},
                 {"router.lan", router.getPort(), "bad router address"},
                 {"127.1", router.getPort(), "bad router address"},
                 {"127.000.000.01", router.getPort(), "bad router address"},
                 {"", router.getPort(), "bad router address"}};
    for (auto& [address, port, reason] : cases) {
        // Without this reset the wait below would end at once on the 0 left by the case before.
        linkState = -1;
        setRunOption("rport", std::to_string(port).c_str());
        getConnection()->connect(address);
        EXPECT_TRUE(talkUntil([&] { return linkState == 0; })) << address;
        EXPECT_EQ(linkText, reason);
    }

    linkState = -1;
    testdesk::failNext("socket");
    getConnection()->connect("127.0.0.1");
    // When no socket can be had, the failure is told within connect itself, with no need to wait
    // for events.
    EXPECT_EQ(linkState, 0);
}

TEST_F(LinkTest, ARouterThatClosesIsNoticedAfterItsLastWord) {
    connect();
    logIn();
    bool answered = false;
    nv::message request;
    const unsigned path[] = {20, 0, noID};
    getGlobalHandler()->request(CMD_GETALL, path, request, bindReply([&](const nv::message&) {
                                    answered = true;
                                    EXPECT_EQ(linkState, 1);
                                }),
                                0);
    // Waits only until the router has the request. The answer may still be on its way when the
    // router closes, and it must be delivered before the link is reported down.
    talkUntil([&] { return router.asked.back().command == CMD_GETALL; });
    router.closeConnections();
    EXPECT_TRUE(talkUntil([&] { return linkState == 0; }));
    EXPECT_TRUE(answered);
    EXPECT_EQ(linkText, "peer closed connection");
}

TEST_F(LinkTest, ASilentRouterIsAskedAfter20SecondsAndGivenUpAfter30) {
    connect();
    logIn();
    router.isSilent = true;
    // The silence is counted to the millisecond: the probe goes out at 20000 and not at 19999, and
    // the link is given up at 30000, which is 20000 + 9999 + 1.
    testdesk::advance(19999);
    EXPECT_EQ(probes(router), 0u);
    testdesk::advance(1);
    EXPECT_TRUE(talkUntil([&] { return probes(router) == 1; }));
    testdesk::advance(9999);
    EXPECT_EQ(linkState, 1);
    testdesk::advance(1);
    EXPECT_EQ(linkState, 0);
    EXPECT_EQ(linkText, "");

    // Back to -1, so that a second report of the same closing would show.
    linkState = -1;
    testdesk::advance(100000);
    EXPECT_EQ(linkState, -1) << "a closed link is told of once";
}

TEST_F(LinkTest, AnySignOfLifeKeepsTheLink) {
    connect();
    logIn();
    router.isSilent = true;
    // The probe has gone out after 20 seconds and only 5 of the 30 are left when the router speaks
    // again.
    testdesk::advance(25000);
    ASSERT_TRUE(talkUntil([&] { return probes(router) == 1; }));
    router.isSilent = false;
    ask(CMD_GETALL, {20, 0}); // a chunk, though not the answer to the probe
    router.isSilent = true;
    // The 30 seconds start anew with that chunk, so the link outlives its first limit and falls
    // exactly 30000 after the last word.
    testdesk::advance(29999);
    EXPECT_EQ(linkState, 1);
    testdesk::advance(1);
    EXPECT_EQ(linkState, 0);
}

TEST_F(LinkTest, ARouterThatNeverSpokeIsWaitedFor) {
    router.isSilent = true;
    connect();
    getLogin()->login("admin", "", nullptr);
    // The limit on silence applies only once the router has said something, so even an hour
    // without a word leaves this link up.
    testdesk::advance(3600 * 1000);
    EXPECT_EQ(linkState, 1);
}

// Ten megabytes fill every buffer on the way.
TEST_F(LinkTest, AGracefulCloseWritesEverythingFirst) {
    connect();
    const nv::bytes much(10'000'000, 'x');
    getConnection()->write(4, much.begin(), much.size());
    getConnection()->close(true, "bye");
    // What is written after the close must be dropped, or the router would end up with one byte
    // more than it is checked for below.
    getConnection()->write(4, much.begin(), 1);
    EXPECT_EQ(linkState, 1);
    EXPECT_TRUE(talkUntil([&] { return linkState == 0; }));
    EXPECT_EQ(linkText, "");
    // The client may report the end before the router has read everything, so the count needs a
    // wait of its own.
    talkUntil([&] { return router.crashReport.size() >= much.size(); });
    EXPECT_EQ(router.crashReport.size(), much.size());

    getConnection()->close(true, "bye");
    EXPECT_EQ(linkText, "bye") << "with nothing to write it closes at once, for the reason given";

    connect();
    testdesk::advance(5000);
    EXPECT_EQ(linkState, 1) << "the wait has ended with the old connection";
}

// The other end is a socket that nobody reads.
class StoppedRouterTest : public DemoTest {
protected:
    StoppedRouterTest() {
        // Port 0 lets the system choose one. getsockname then writes the chosen port into the same
        // structure, in network byte order, hence the ntohs below.
        SOCKADDR_IN address{AF_INET, 0, {inet_addr("127.0.0.1")}, {}};
        int size = sizeof address;
        bind(listening, reinterpret_cast<SOCKADDR*>(&address), size);
        getsockname(listening, reinterpret_cast<SOCKADDR*>(&address), &size);
        // The system completes a connection for a listening socket by itself, so the client
        // reaches linkState 1 although nobody has accepted it.
        listen(listening, 1);
        setRunOption("rport", std::to_string(ntohs(address.sin_port)).c_str());
        getConnection()->connect("127.0.0.1");
        EXPECT_TRUE(talkUntil([&] { return linkState == 1; }));
    }
    ~StoppedRouterTest() override { closesocket(listening); }

    void writeMegabytes(int count) {
        const nv::bytes megabyte(1 << 20);
        while (count-- > 0) getConnection()->write(4, megabyte.begin(), megabyte.size());
    }

    // Made before the constructor's body runs, which binds it and lets the client connect to it.
    const SOCKET listening = socket(AF_INET, SOCK_STREAM, 0);
};

TEST_F(StoppedRouterTest, IsGivenUpWhenTooMuchWaitsForIt) {
    // What the system's buffers don't take waits in the client. Ten megabytes are still put up
    // with, but 32 in all are too much, and the link falls during the writing itself.
    writeMegabytes(10);
    EXPECT_EQ(linkState, 1);
    writeMegabytes(22);
    EXPECT_EQ(linkState, 0);
}

TEST_F(StoppedRouterTest, HoldsUpAGracefulCloseForFiveSeconds) {
    writeMegabytes(11);
    getConnection()->close(true, {});
    testdesk::advance(4999);
    // A second close must not start the five seconds again: the link still ends at 4999 + 1 after
    // the first.
    getConnection()->close(true, {});
    EXPECT_EQ(linkState, 1);
    testdesk::advance(1);
    EXPECT_EQ(linkState, 0);
}

// The test is the router.
class ClosingLinkTest : public StoppedRouterTest {
protected:
    ClosingLinkTest() {
        DWORD on = 1;
        // Keeps recv from blocking the test, which runs in the same thread as the client's event
        // loop and would otherwise hold it up.
        ioctlsocket(router, FIONBIO, &on);
        getGlobalHandler(); // and with it what watches the router
        // The limit on silence begins with the router's first word, so the link has to have heard
        // one before the tests start.
        say();
    }
    ~ClosingLinkTest() override { hangUp(); }

    void say() {
        constexpr char emptyMessage[] = {2, 1, 0, 0};
        send(router, emptyMessage, sizeof emptyMessage, 0);
        // The condition is never met, so this is a plain pause in which the client can take in
        // what was sent.
        testdesk::waitUntil([] { return false; }, 10);
    }
    // The exchange leaves INVALID_SOCKET behind, so the destructor can call this again after a
    // test has hung up without closing a handle that is no longer its own.
    void hangUp() { closesocket(std::exchange(router, INVALID_SOCKET)); }

    // Initialised after the base class has connected the client, so a connection is already
    // waiting and accept returns with it.
    SOCKET router = accept(listening, nullptr, nullptr);
};

TEST_F(ClosingLinkTest, BringsEverythingToARouterThatGoesOnTalking) {
    writeMegabytes(1);
    getConnection()->close(true, {});
    unsigned received = 0;
    EXPECT_TRUE(talkUntil([&] {
        char piece[65536];
        say();
        const int count = recv(router, piece, sizeof piece, 0);
        received += std::max(count, 0);
        // A count of 0 means that the client has finished sending. WSAEWOULDBLOCK only means that
        // nothing is there yet, while any other error ends the wait too.
        return count == 0 || (count < 0 && WSAGetLastError() != WSAEWOULDBLOCK);
    }));
    // 1048576 bytes make 4112 full chunks and one of 16 bytes, so 4113 chunks with two header
    // bytes each: 1056802 bytes in all.
    constexpr unsigned size = 1 << 20, chunks = size / 255 + 1;
    EXPECT_EQ(received, size + 2 * chunks);
    // Having sent everything, the client still keeps the link until the router hangs up as well.
    EXPECT_EQ(linkState, 1);
    hangUp();
    EXPECT_TRUE(talkUntil([&] { return linkState == 0; }));
}

TEST_F(ClosingLinkTest, WaitsForARouterThatReceivesWithoutAWord) {
    writeMegabytes(10);
    getConnection()->close(true, {});
    for (int i = 0; i < 5; ++i) {
        // Five rounds of 4 seconds go far beyond the 5 allowed without a word. Data being taken
        // must therefore count as a sign of life, and each round stays below the limit.
        testdesk::advance(4000);
        EXPECT_EQ(linkState, 1) << i;
        int left = 1 << 20;
        EXPECT_TRUE(talkUntil([&] {
            char piece[65536];
            left -= std::max(recv(router, piece, sizeof piece, 0), 0);
            return left <= 0;
        }));
        // Lets the client refill the room just made before the clock moves on.
        testdesk::waitUntil([] { return false; }, 50);
    }
}

TEST_F(ClosingLinkTest, WaitsFiveSecondsForAWordAndThirtyInAll) {
    // These 15 seconds come before the close and must not count towards its thirty: 7 * 4000 +
    // 1999 + 1 is 30000 from the close alone.
    testdesk::advance(15000);
    getConnection()->close(true, "bye");
    for (int i = 0; i < 7; ++i) {
        testdesk::advance(4000);
        say();
        EXPECT_EQ(linkState, 1) << i;
    }
    testdesk::advance(1999);
    EXPECT_EQ(linkState, 1);
    testdesk::advance(1);
    EXPECT_EQ(linkState, 0);
    EXPECT_EQ(linkText, "bye");

    getConnection()->connect("127.0.0.1");
    ASSERT_TRUE(talkUntil([&] { return linkState == 1; }));
    getConnection()->close(true, {});
    // The new connection gets a wait of its own. Its router says nothing, so five seconds end it,
    // whatever the former close had used up.
    testdesk::advance(4999);
    EXPECT_EQ(linkState, 1);
    testdesk::advance(1);
    EXPECT_EQ(linkState, 0);
}

TEST_F(LinkTest, TakesOverTheHostsConnection) {
    const SOCKET connected = socket(AF_INET, SOCK_STREAM, 0);
    const SOCKADDR_IN address{AF_INET, htons(router.getPort()), {inet_addr("127.0.0.1")}, {}};
    ASSERT_EQ(::connect(connected, reinterpret_cast<const SOCKADDR*>(&address), sizeof address), 0);
    setRunOption("rfile", std::to_string(connected).c_str());
    // Nothing is dialled: the socket named in rfile is taken as it is, so the link is up at once.
    // The address is only kept to be reported, and the login reaches the demo router.
    getConnection()->connect("10.0.0.1");
    EXPECT_EQ(linkState, 1);
    EXPECT_EQ(getConnection()->getAddress(), "10.0.0.1");
    EXPECT_TRUE(logIn());
    setRunOption("rfile", "");
}

TEST_F(LinkTest, RefusesMessagesThatAreTooLong) {
    connect();
    nv::message request;
    // Three fields of 30000 bytes make a request that the client itself refuses. The caller gets
    // this as an ordinary error reply, while the router is asked nothing.
    for (unsigned field = 1; field <= 3; ++field) request.setRaw(field, nv::bytes(30000));
    unsigned error = 0;
    string reason;
    EXPECT_TRUE(isError(ask(CMD_SETOBJ, {20, 0}, request), &error, &reason));
    EXPECT_EQ(error, ERROR_TOOBIG);
    EXPECT_EQ(reason, "too long to be sent");
    EXPECT_TRUE(router.asked.empty());
}

// Channels and progress, on a link of the test's own

struct Listener : IChannelListener {
    void onData(unsigned channelByte, const unsigned char* data, unsigned length) override {
        heard.append(reinterpret_cast<const char*>(data), length);
        lastByte = channelByte;
    }
    string heard;
    unsigned lastByte = 0;
};

// A link without a socket. What is written is cut into chunks and parsed again on the spot, so it
// has reached the listeners by the time write returns.
class RawLink : public RouterLink {
public:
    unsigned getPort() override { return 0; }
    void connect(const string&) override {}
    void handleEvents(int) override {}
    void write(unsigned channel, const unsigned char* data, unsigned length) override {
        nv::bytes chunks;
        writeChunks(chunks, channel, data, length);
        parseChunks(chunks.begin(), chunks.size());
    }
};

TEST(RouterLinkTest, BringsEachChannelToItsFirstListener) {
    testdesk::start();
    const Reference<RawLink> link = new RawLink;
    const Reference<Listener> first = new Listener, second = new Listener, other = new Listener;
    link->addChannelListener(1, first);
    link->addChannelListener(1, second);
    EXPECT_FALSE(link->isSecure());
    link->addChannelListener(5, other);
    EXPECT_TRUE(link->isSecure());
    const nv::bytes data(300, 'x');
    link->write(1, data.begin(), 300);
    EXPECT_EQ(first->heard.size(), 300u);
    // 300 bytes travel as chunks of 255 and 45. The second carries 0xFF in place of its channel,
    // and still has to reach the listener of channel 1.
    EXPECT_EQ(first->lastByte, 0xFFu);
    // Nobody listens on channel 7, so its data, continuation included, must not end up with
    // another channel's listener.
    link->write(7, data.begin(), 300);
    link->write(5, data.begin(), 0);
    EXPECT_EQ(first->heard.size(), 300u);
    EXPECT_EQ(second->heard.size() + other->heard.size(), 0u);
    EXPECT_EQ(other->lastByte, 5u) << "an empty chunk arrives too";
}

TEST(RouterLinkTest, BringsNothingMoreOnceAListenerHasClosedIt) {
    testdesk::start();
    struct Leaver : Listener {
        void onData(unsigned channelByte, const unsigned char* data, unsigned length) override {
            Listener::onData(channelByte, data, length);
            // Closes the link from within its own parsing, at the first full chunk. Of the 600
            // bytes, sent as 255, 255 and 90, the last two chunks must then be dropped.
            if (length == 255) link->close(false, "");
        }
        RouterLink* link;
    };
    const Reference<RawLink> link = new RawLink;
    const Reference<Leaver> leaver = new Leaver;
    leaver->link = link;
    link->addChannelListener(1, leaver);
    const nv::bytes data(600, 'x');
    link->write(1, data.begin(), 600);
    EXPECT_EQ(leaver->heard.size(), 255u);
    link->write(1, data.begin(), 20);
    EXPECT_EQ(leaver->heard.size(), 275u) << "the next connection begins afresh";
}

TEST(RouterLinkTest, TellsHowBusyItIs) {
    testdesk::start();
    const Reference<RawLink> link = new RawLink;
    const Reference<Listener> listener = new Listener;
    vector<unsigned> values;
    const Reference<EventListener> progress = bindFunction(
        [&](IEvent* event) { values.push_back(dynamic_cast<ILinkProgressEvent*>(event)->getValue()); });
    link->addChannelListener(1, listener);
    link->setProgressListener(progress);
    link->setProgressListener(nullptr);
    link->setProgressListener(progress); // one clock, still
    // Each round lasts 200 ms, and only a changed value is told. The first and fifth rounds leave
    // it at 0 and so add nothing. Three chunks give 2, so it is no plain count, and 500 give 100.
    for (const unsigned chunks : {0, 1, 3, 0, 0, 500}) {
        for (unsigned i = 0; i < chunks; ++i) link->write(1, nullptr, 0);
        testdesk::advance(200);
    }
    EXPECT_TRUE(values == (vector<unsigned>{1, 2, 0, 100}));
}

} // namespace
