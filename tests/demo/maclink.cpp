// The link by MAC address: its packets one by one against a plain socket, and a login over it to the demo
// router.
#include "api/connection/maclink.h"

#include "api/connection/messagestream.h"
#include "platform/testing.h"
#include "tests/client.h"
#include "tests/demo/client.h"

namespace {

using Bytes = vector<unsigned char>;

// Keeps what arrives in two forms. The raw bytes go to heard as they come, and the same bytes feed
// the reader, which hands over a message once add reports a complete one, so a message may be
// spread over several calls.
struct Listener : IChannelListener {
    void onData(unsigned channelByte, const unsigned char* data, unsigned length) override {
        if (messages.add(channelByte, data, length)) received.push_back(messages.take());
        heard.insert(heard.end(), data, data + length);
    }
    MessageReader messages;
    vector<nv::message> received;
    Bytes heard;
};

// The test plays the router. The link gets a ready UDP socket through a run option, and its
// packets go to the port that redirectBroadcasts names: a plain socket (peer) in most tests, the
// demo router in one. Status events land in state and reason, which the tests read after moving
// the clock or sending a packet.
class MacLinkTest : public testing::Test {
protected:
    MacLinkTest() {
        testdesk::start();
        link = new MacLink;
        link->addChannelListener(1, listener);
        link->addStatusListener(bindFunction([this](IEvent* event) {
            state = dynamic_cast<ILinkStatusEvent*>(event)->getState();
            reason = dynamic_cast<ILinkStatusEvent*>(event)->getText();
        }));
    }
    ~MacLinkTest() override {
        // Tests without connectToPeer leave INVALID_SOCKET here, for which closesocket just
        // returns an error.
        closesocket(peer);
        link->close(false, "");
    }

    // Port 0 lets the system choose a free port. getsockname then writes the chosen one into
    // address, which callers need for reaching the socket.
    static SOCKET openSocket(SOCKADDR_IN& address) {
        const SOCKET opened = socket(AF_INET, SOCK_DGRAM, 0);
        address = {AF_INET, 0, {inet_addr("127.0.0.1")}, {}};
        int size = sizeof address;
        bind(opened, reinterpret_cast<SOCKADDR*>(&address), size);
        getsockname(opened, reinterpret_cast<SOCKADDR*>(&address), &size);
        return opened;
    }

    // The session that the host program has begun: 100 bytes were sent, and some received.
    void connect(WORD routersPort, int received) {
        redirectBroadcasts(routersPort);
        const SOCKET socket = openSocket(client);
        setRunOption("srcaddr", "02:00:00:00:00:aa");
        setRunOption("macrfile",
                     (std::to_string(socket) + ",100," + std::to_string(received) + ",4660").c_str());
        link->connect("02:00:00:00:00:bb");
        ASSERT_EQ(state, 1) << reason.c_str();
    }
    void connectToPeer() {
        SOCKADDR_IN address;
        peer = openSocket(address);
        // Non-blocking, so that take() returns at once when no packet is there instead of hanging
        // the test.
        DWORD on = 1;
        ioctlsocket(peer, FIONBIO, &on);
        // With 200 bytes already received, the link takes the peer's data from sequence 200 on.
        connect(ntohs(address.sin_port), 200);
    }

    // Writes what takes so many bytes on the way.
    void writeBytes(unsigned count) {
        const unsigned chunks = (count + 256) / 257;
        const Bytes data(count - 2 * chunks);
        link->write(1, data.begin(), data.size());
    }

    // The next packet that the client has sent, or none (size 0).
    Bytes take() {
        Bytes packet(2000);
        const int size =
            recvfrom(peer, reinterpret_cast<char*>(packet.begin()), packet.size(), 0, nullptr, nullptr);
        packet.resize(std::max(0, size));
        return packet;
    }
    // Takes one packet off the socket, so the order of calls is the order of sending. An empty
    // packet fails to decode and ends this helper, though not the test that called it.
    void expectData(unsigned sequence, unsigned size) {
        const Bytes bytes = take();
        MacPacket packet;
        ASSERT_TRUE(packet.decode(bytes.begin(), bytes.size())) << "no packet";
        EXPECT_EQ(packet.type, MacPacket::data);
        EXPECT_EQ(packet.sequence, sequence);
        EXPECT_EQ(packet.payload.size(), size);
    }
    // Builds a packet as the router would: its own address first as the source, then the client's.
    // Another number makes it belong to a different session.
    void answer(MacPacket::Type type, unsigned sequence, const Bytes& payload = {},
                unsigned number = 0x1234) {
        const Bytes packet =
            MacPacket{type, {2, 0, 0, 0, 0, 0xbb}, {2, 0, 0, 0, 0, 0xaa}, number, sequence, payload}.encode();
        sendto(peer, reinterpret_cast<const char*>(packet.begin()), packet.size(), 0,
               reinterpret_cast<const SOCKADDR*>(&client), sizeof client);
        // The condition is never met, so the wait lasts its full 5 and gives the link time to read
        // the packet before the test goes on.
        testdesk::waitUntil([] { return false; }, 5);
    }

    Reference<Listener> listener = new Listener;
    Reference<MacLink> link;
    SOCKADDR_IN client{};
    SOCKET peer = INVALID_SOCKET;
    // -1 means that no status has come yet, which keeps it apart from 0 (closed) and 1
    // (connected).
    int state = -1;
    string reason;
};

TEST_F(MacLinkTest, WritesPacketsAsRoutersReadThem) {
    connectToPeer();
    const unsigned char data[] = {7, 8};
    link->write(1, data, 2);
    // The source address comes before the destination. The session number 0x1234 has its low byte
    // first, while the sequence 100 has its high byte first. The payload is one chunk: length 2,
    // channel 1, then the data.
    EXPECT_TRUE(take() == Bytes({1,    1,    2,    0,    0,    0, 0, 0xaa, 2,   0, 0, 0, 0,
                                 0xbb, 0x34, 0x12, 0x0F, 0x90, 0, 0, 0,    100, 2, 1, 7, 8}));
}

TEST_F(MacLinkTest, SendsTheNextPacketForEachAcknowledgement) {
    connectToPeer();
    // The 3000 bytes split into 1450, 1450 and 100, at sequences 100, 1550 and 3000. Each packet
    // waits until the one before it is acknowledged by the sequence at its end: 100 + 1450 = 1550.
    writeBytes(3000);
    expectData(100, 1450);
    EXPECT_TRUE(take().empty());
    answer(MacPacket::acknowledgement, 1550);
    expectData(1550, 1450);
    answer(MacPacket::acknowledgement, 1600); // the end of no packet
    EXPECT_TRUE(take().empty());
    answer(MacPacket::acknowledgement, 3000);
    expectData(3000, 100);
}

TEST_F(MacLinkTest, OneAcknowledgementCoversAllBeforeIt) {
    connectToPeer();
    // Three separate writes make three packets, and all of them leave before any acknowledgement.
    for (int i = 0; i < 3; ++i) writeBytes(50);
    for (const unsigned sequence : {100, 150, 200}) expectData(sequence, 50);
    // 200 is where the second packet ends, so the first two are settled and the one starting at
    // 200 still waits.
    answer(MacPacket::acknowledgement, 200);
    testdesk::advance(100);
    expectData(200, 50); // only the third is sent again
    EXPECT_TRUE(take().empty());
}

TEST_F(MacLinkTest, GivesUpAfter30Repetitions) {
    connectToPeer();
    writeBytes(50);
    testdesk::advance(3000);
    // One first sending and a repetition for each 100 of the 3000 make 31 packets, all with the
    // same sequence.
    for (int i = 0; i < 31; ++i) expectData(100, 50);
    EXPECT_TRUE(take().empty());
    // The last repetition also gets its full 100 to be answered: at 3099 the link still stands, at
    // 3100 it is closed.
    testdesk::advance(99);
    EXPECT_EQ(state, 1);
    testdesk::advance(1);
    EXPECT_EQ(state, 0);
    EXPECT_EQ(reason, "timed out");
}

TEST_F(MacLinkTest, TakesDataInOrderAndAcknowledgesRepeats) {
    connectToPeer();
    // One chunk on channel 1: length 3, channel, then the data. It takes 5 bytes of sequence, so
    // the next data belongs at 205.
    const Bytes chunk{3, 1, 'a', 'b', 'c'};
    answer(MacPacket::data, 205, chunk);     // too early
    answer(MacPacket::data, 200, chunk, 99); // another link's
    EXPECT_TRUE(listener->heard.empty());
    // Now the expected sequence. The listener gets three bytes and not six, so the packet that
    // came too early was dropped rather than kept for later.
    answer(MacPacket::data, 200, chunk);
    EXPECT_TRUE(listener->heard == Bytes({'a', 'b', 'c'}));
    EXPECT_TRUE(take().empty());
    // A repeat means that the router has missed the acknowledgement. The link must send it at
    // once, with 200 + 5 = 205, and must not hand the data to the listener again.
    answer(MacPacket::data, 200, chunk);
    MacPacket repeat;
    const Bytes bytes = take();
    ASSERT_TRUE(repeat.decode(bytes.begin(), bytes.size()));
    EXPECT_EQ(repeat.type, MacPacket::acknowledgement);
    EXPECT_EQ(repeat.sequence, 205u);
    EXPECT_EQ(listener->heard.size(), 3u);
}

TEST_F(MacLinkTest, AGracefulCloseWaitsForTheLastAcknowledgement) {
    connectToPeer();
    writeBytes(50);
    // What was written before the close is still delivered and repeated, and the link counts as
    // connected until then. The later write is discarded, as the empty take() at the end shows.
    link->close(true, "");
    writeBytes(50); // too late
    expectData(100, 50);
    testdesk::advance(100);
    expectData(100, 50);
    EXPECT_EQ(state, 1);
    answer(MacPacket::acknowledgement, 150);
    EXPECT_EQ(state, 0);
    EXPECT_TRUE(take().empty());
}

TEST_F(MacLinkTest, AGracefulCloseHasTimeOnASlowLink) {
    connectToPeer();
    constexpr unsigned packets = 10, size = 1450;
    writeBytes(packets * size);
    link->close(true, "");
    // Ten waits of 1000 go far beyond the 3100 after which a silent link is given up, so each
    // acknowledgement has to start the time again. The last one, 100 + 10 * 1450 = 14600,
    // completes the close.
    for (unsigned taken = 1; taken <= packets; ++taken) {
        testdesk::advance(1000);
        EXPECT_EQ(state, 1) << taken;
        answer(MacPacket::acknowledgement, 100 + taken * size);
    }
    EXPECT_EQ(state, 0);
}

TEST_F(MacLinkTest, TellsWhyItCannotBegin) {
    struct Case {
        const char *address, *source, *session, *reason;
    } cases[] = {{"02:00:00:00:00:bb", "", "1,0,0,0", "no src address provided"},
                 {"10.0.0.1", "02:00:00:00:00:aa", "1,0,0,0", "bad router address"},
                 {"02:00:00:00:00:bb", "eth0", "1,0,0,0", "bad src address"},
                 {"02:00:00:00:00:bb", "02:00:00:00:00:aa", "", "no run option provided"},
                 {"02:00:00:00:00:bb", "02:00:00:00:00:aa", "-1", "invalid socket"}};
    for (auto& [address, source, session, expected] : cases) {
        // Reset for each case, so that a status left by the case before cannot pass for a new one.
        // The options are set anew for the same reason.
        state = -1;
        setRunOption("srcaddr", source);
        setRunOption("macrfile", session);
        link->connect(address);
        EXPECT_EQ(state, 0);
        EXPECT_EQ(reason, expected);
    }
}

TEST_F(MacLinkTest, TalksToTheDemoRouter) {
    DemoRouter router;
    // The demo router has sent nothing in this session yet, so its data starts at sequence 0.
    connect(router.getPort(), 0);
    for (unsigned id = 1; id <= 3; ++id) {
        nv::message challenge;
        challenge.setU32Array(SYS_TO, {13, 4});
        challenge.setU32Array(SYS_FROM, {0, 0});
        challenge.setU32(SYS_CMD, 4);
        challenge.setBool(SYS_REPLYEXP, true);
        challenge.setU32(SYS_REQID, id);
        Bytes framed;
        ASSERT_TRUE(frameMessage(challenge, framed));
        link->write(messageChannel, framed.begin(), framed.size());
    }
    ASSERT_TRUE(talkUntil([&] {
        // Moves the clock on each turn, so that timed work can happen while the test waits.
        testdesk::advance(10);
        return listener->received.size() == 3;
    }));
    EXPECT_EQ(listener->received.back().getRaw(9).size(), 16u);
    // Exactly three: a packet that was sent again must not count as another request.
    EXPECT_EQ(router.asked.size(), 3u);
}

TEST_F(MacLinkTest, IsGivenUpWhenTooMuchWaitsForTheRouter) {
    connectToPeer();
    // 32 MiB are written without an answer. The clock is not moved, so it is the amount waiting
    // and not the time that closes the link.
    for (int i = 0; i < 32; ++i) writeBytes(1 << 20);
    EXPECT_EQ(state, 0);
}

} // namespace
