/*
 * Checks that socket events and host name answers arrive as messages of a window, over real
 * sockets on the loopback address. A test connects client and peer by makeConnection, chooses the
 * events it wants, acts on one end, takes messages one by one with next and uses quiet to show
 * that no more follow. Since next returns whatever is first in the queue, events have to be
 * fetched in the order in which they are expected. The look-up tests add their own host names and
 * a buffer for the answers to the same fixture.
 */
#include "platform/sockets.h"

#include <algorithm>
#include <string>
#include <thread>
#include <unistd.h>

#include <gtest/gtest.h>

#include "platform/desktop.h"
#include "platform/system.h"
#include "platform/testing.h"
#include "tests/heap.h"
#include "tests/platform/windowclass.h"

namespace {

constexpr UINT message = WM_APP + 1;

// One end is the client's socket, whose events are collected; the other is a plain blocking peer.
class Sockets : public testing::Test {
protected:
    void SetUp() override {
        testdesk::start();
        registerClass("sockets", DefWindowProcA);
        window = CreateWindowExA(0, "sockets", "", 0, 0, 0, 0, 0, 0, 0, nullptr, nullptr);
        ASSERT_TRUE(window);
    }
    void TearDown() override {
        for (SOCKET socket : {client, peer}) closesocket(socket);
        DestroyWindow(window);
    }

    static SOCKADDR_IN local(WORD port) { return {AF_INET, htons(port), {inet_addr("127.0.0.1")}, {}}; }

    // Port 0 lets the system choose a free port, and getsockname then tells which one it was, so
    // tests don't depend on a fixed number.
    static WORD bindAnywhere(SOCKET socket) {
        SOCKADDR_IN address = local(0);
        int size = sizeof address;
        bind(socket, reinterpret_cast<SOCKADDR*>(&address), size);
        getsockname(socket, reinterpret_cast<SOCKADDR*>(&address), &size);
        return ntohs(address.sin_port);
    }

    int startConnecting(WORD port) {
        client = socket(AF_INET, SOCK_STREAM, 0);
        // Asking for events also makes the socket non-blocking. The connect below therefore
        // returns at once with WSAEWOULDBLOCK, and its outcome comes as FD_CONNECT.
        WSAAsyncSelect(client, window, message, FD_CONNECT | FD_READ | FD_WRITE | FD_CLOSE);
        SOCKADDR_IN address = local(port);
        return connect(client, reinterpret_cast<SOCKADDR*>(&address), sizeof address);
    }

    void makeConnection() {
        SOCKET server = socket(AF_INET, SOCK_STREAM, 0);
        WORD port = bindAnywhere(server);
        listen(server, 1);
        startConnecting(port);
        // Blocks until the client's attempt has arrived, which needs the listen before
        // startConnecting. The listener can go afterwards, as the accepted socket lives on without
        // it.
        peer = accept(server, nullptr, nullptr);
        closesocket(server);
        ASSERT_EQ(next(), FD_CONNECT);
    }

    // The next event, with its error in the upper half. Events of the kernel may take a moment.
    long next() {
        MSG posted;
        GetMessageA(&posted, 0, 0, 0);
        EXPECT_EQ(posted.hwnd, window);
        EXPECT_EQ(posted.message, message);
        // Without an error the upper half is zero, so a comparison with a bare FD_READ also checks
        // for success.
        return posted.lParam;
    }
    static bool quiet() {
        // Something may still be on its way through the kernel, and an idle queue means little
        // before it had time to arrive.
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        return testdesk::isIdle();
    }

    std::string receive(int size) {
        std::string data(size, 0);
        // A failed recv returns a negative number, which resize would take for a huge size.
        // Failure and the end of the stream both give an empty string here.
        data.resize(std::max(0, recv(client, data.data(), size, 0)));
        return data;
    }

    HWND window = 0;
    SOCKET client = INVALID_SOCKET, peer = INVALID_SOCKET;
};

TEST_F(Sockets, TellOfDataUntilItIsReadAndThenOfTheEnd) {
    makeConnection();
    // The new set replaces the one from startConnecting, which had FD_WRITE in it.
    WSAAsyncSelect(client, window, message, FD_READ | FD_CLOSE);
    EXPECT_TRUE(quiet()) << "no data, and nobody asked for room";
    for (const char* piece : {"1", "2"}) { // the second comes when the first was read
        send(peer, piece, 1, 0);
        EXPECT_EQ(next(), FD_READ);
        EXPECT_EQ(receive(3), piece);
    }
    EXPECT_TRUE(quiet());
    send(peer, "abcde", 5, 0);
    closesocket(peer);

    // The five bytes are read three at a time. What is left after "abc" brings a second FD_READ,
    // and FD_CLOSE waits until "de" is read too, although the peer closed long before.
    for (const char* part : {"abc", "de"}) {
        EXPECT_EQ(next(), FD_READ);
        EXPECT_TRUE(quiet()) << "one event until something is received";
        EXPECT_EQ(receive(3), part);
    }
    EXPECT_EQ(next(), FD_CLOSE);
    EXPECT_TRUE(quiet());
    EXPECT_EQ(recv(client, nullptr, 0, 0), 0);
    EXPECT_TRUE(quiet());
}

TEST_F(Sockets, TellOfRoomOnceForEachSetAndAfterAFullSend) {
    makeConnection();
    // Asking again for FD_WRITE tells of the same room again, once for each call.
    for (int times = 2; times > 0; --times) {
        WSAAsyncSelect(client, window, message, FD_READ | FD_WRITE | FD_CLOSE);
        EXPECT_EQ(next(), FD_WRITE);
    }
    EXPECT_TRUE(quiet());

    std::string block(100000, 'x');
    // The peer reads nothing during the sends, so the buffers between the two ends fill up until
    // send refuses. The count then tells how much has to be drained, which ends the reading before
    // recv would block.
    int sent = 0, count;
    while ((count = send(client, block.data(), block.size(), 0)) > 0) sent += count;
    EXPECT_EQ(WSAGetLastError(), WSAEWOULDBLOCK);
    EXPECT_TRUE(quiet());
    while (sent > 0) sent -= recv(peer, block.data(), block.size(), 0);
    EXPECT_EQ(next(), FD_WRITE);
}

TEST_F(Sockets, AnEmptySetEndsEventsButNotThosePosted) {
    makeConnection();
    send(peer, "abc", 3, 0);
    WSAAsyncSelect(client, window, message, FD_READ);
    // The event must be in the queue before the set is emptied, since a posted message is what
    // this test is about.
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    EXPECT_FALSE(testdesk::isIdle());
    WSAAsyncSelect(client, 0, 0, 0);
    EXPECT_EQ(next(), FD_READ);
    // Two of the three bytes stay unread; with events still on, they would bring another FD_READ.
    receive(1);
    EXPECT_TRUE(quiet());
}

TEST_F(Sockets, TellWhyAConnectionFailed) {
    // A socket that is bound but doesn't listen keeps its port from others and has connections to
    // it refused.
    SOCKET closed = socket(AF_INET, SOCK_STREAM, 0);
    WORD port = bindAnywhere(closed);
    EXPECT_EQ(startConnecting(port), SOCKET_ERROR);
    EXPECT_EQ(WSAGetLastError(), WSAEWOULDBLOCK);
    EXPECT_EQ(next(), FD_CONNECT | long(WSAECONNREFUSED) << 16);
    EXPECT_TRUE(quiet());
    closesocket(closed);
}

TEST_F(Sockets, APeerThatGivesUpIsAnErrorOfTheEnd) {
    makeConnection();
    WSAAsyncSelect(client, window, message, FD_READ | FD_CLOSE);
    send(client, "unread", 6, 0);
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    closesocket(peer); // with unread data: the connection is reset
    EXPECT_EQ(next(), FD_CLOSE | long(WSAECONNRESET) << 16);
    // Writing to a reset connection would by default raise SIGPIPE and end the process.
    EXPECT_EQ(send(client, "x", 1, 0), SOCKET_ERROR) << "and no signal";
}

TEST_F(Sockets, TakePacketsWholeOrNotAtAll) {
    client = socket(AF_INET, SOCK_DGRAM, 0);
    peer = socket(AF_INET, SOCK_DGRAM, 0);
    WORD port = bindAnywhere(client);
    // The packets below are addressed to port 20561 but have to reach the free port the client was
    // given.
    redirectBroadcasts(port);
    WSAAsyncSelect(client, window, message, FD_READ);
    SOCKADDR_IN everybody{AF_INET, htons(20561), {INADDR_NONE}, {}};
    // These have 8, 0 and 4 bytes, for a buffer of 4.
    for (const char* text : {"too long", "", "fits"})
        sendto(peer, text, strlen(text), 0, reinterpret_cast<SOCKADDR*>(&everybody), sizeof everybody);

    char buffer[4];
    EXPECT_EQ(next(), FD_READ);
    // The packet that is too long is used up by the failed call: the next receive gets the empty
    // one.
    EXPECT_EQ(recvfrom(client, buffer, 4, 0, nullptr, nullptr), SOCKET_ERROR);
    EXPECT_EQ(WSAGetLastError(), WSAEMSGSIZE);
    EXPECT_EQ(next(), FD_READ);
    // Zero means an empty packet here, not an end as with a stream.
    EXPECT_EQ(recvfrom(client, buffer, 4, 0, nullptr, nullptr), 0);
    EXPECT_EQ(next(), FD_READ);
    EXPECT_EQ(recvfrom(client, buffer, 4, 0, nullptr, nullptr), 4);
    EXPECT_EQ(recvfrom(client, buffer, 4, 0, nullptr, nullptr), SOCKET_ERROR);
    EXPECT_EQ(WSAGetLastError(), WSAEWOULDBLOCK);
}

TEST_F(Sockets, LastWordsDontWaitForADeadPeer) {
    makeConnection();
    // 16 MiB are meant to be more than the connection takes while the peer isn't reading, so the
    // call has to give up by itself.
    std::string words(1 << 24, 'x');
    auto start = std::chrono::steady_clock::now();
    sendLastWords(client, words.data(), words.size(), 100);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(2));
    std::string heard(1000, 0);
    // What was sent before giving up can still be read.
    EXPECT_EQ(recv(peer, heard.data(), heard.size(), 0), 1000);
}

TEST_F(Sockets, LastWordsArriveAlthoughAnswersAreUnread) {
    makeConnection();
    // The client never reads this. Closing a socket with unread data resets the connection, which
    // could cost the peer words still under way.
    send(peer, "answer", 6, 0);
    const std::string words(1 << 20, 'x');
    std::thread dying([&] {
        sendLastWords(client, words.data(), words.size(), 1000);
        awaitLastWords(client, 2000);
        close(static_cast<int>(client)); // as the end of the process does
    });
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    std::size_t heard = 0;
    std::string part(1 << 16, 0);
    // A reset would end this loop early and leave the sum below 1 MiB.
    for (int count; (count = recv(peer, part.data(), part.size(), 0)) > 0;) heard += count;
    closesocket(peer);
    dying.join();
    EXPECT_EQ(heard, words.size());
}

// Host names: first the real ones, since test hosts stay for the rest of the process.

TEST_F(Sockets, TheSystemKnowsThisMachine) {
    if (access("/etc/hosts", R_OK) != 0) GTEST_SKIP() << "this system names no hosts";
    // A HOSTENT is laid at the start of the buffer, hence the alignment.
    alignas(HOSTENT) char buffer[256];
    WSAAsyncGetHostByName(window, message, "localhost", buffer, sizeof buffer);
    EXPECT_EQ(next(), 0);
    EXPECT_EQ(reinterpret_cast<HOSTENT*>(buffer)->h_addr_list[0][0], 127);
}

// Answers are written into the member buffer, so a test has to take the message by next before it
// looks at host. A later look-up overwrites the earlier answer.
class LookUps : public Sockets {
protected:
    void SetUp() override {
        Sockets::SetUp();
        addTestHost("router.lan", "10.0.0.1");
        // A look-up of this name ends with the given error.
        addTestHost("slow.lan", "10.0.0.2", WSAETIMEDOUT);
    }
    HANDLE find(const char* name, int size = 256) {
        return WSAAsyncGetHostByName(window, message, name, buffer, size);
    }
    const HOSTENT& host() const { return reinterpret_cast<const HOSTENT&>(buffer); }

    alignas(HOSTENT) char buffer[256];
};

TEST_F(LookUps, FindHostsByNameAndByAddress) {
    find("router.lan");
    EXPECT_EQ(next(), 0);
    EXPECT_EQ(host().h_length, 4);
    EXPECT_STREQ(inet_ntoa(reinterpret_cast<IN_ADDR&>(*host().h_addr_list[0])), "10.0.0.1");

    // In the short form the last number fills the remaining three bytes, so this is 10.0.0.1.
    DWORD address = inet_addr("10.1");
    WSAAsyncGetHostByAddr(window, message, reinterpret_cast<char*>(&address), 4, AF_INET, buffer,
                          sizeof buffer);
    EXPECT_EQ(next(), 0);
    EXPECT_STREQ(host().h_name, "router.lan");
}

TEST_F(LookUps, TellWhyNothingWasFound) {
    // The last case knows the host but offers 40 bytes, too few for the answer.
    for (auto [name, size, error] :
         {std::tuple{"nowhere.lan", 256, WSAHOST_NOT_FOUND}, std::tuple{"slow.lan", 256, WSAETIMEDOUT},
          std::tuple{"router.lan", 40, WSAENOBUFS}}) {
        find(name, size);
        EXPECT_EQ(next(), long(error) << 16);
    }
}

TEST_F(LookUps, LeaveNothingBehind) {
    // The first round lets whatever is allocated just once settle. In the second, 10 bytes lost by
    // each of the 100 look-ups would already reach the limit of 1000.
    const auto measure = [this] {
        for (int i = 0; i < 100; ++i) {
            find("router.lan");
            next();
        }
        return bytesOnHeap();
    };
    const std::size_t before = measure();
    EXPECT_LT(measure(), before + 1000);
}

TEST_F(LookUps, ACancelledOneIsNotHeardOfAgain) {
    memset(buffer, 0, sizeof buffer);
    HANDLE lookUp = find("router.lan");
    EXPECT_FALSE(testdesk::isIdle()); // the answer is posted
    // The message is in the queue already and has to be taken out of it again.
    EXPECT_EQ(WSACancelAsyncRequest(lookUp), 0);
    EXPECT_TRUE(quiet());

    // With the buffer zeroed, a null h_name at the end proves that the cancelled look-up wrote
    // nothing, even after it was let go.
    memset(buffer, 0, sizeof buffer);
    holdLookUps(true);
    lookUp = find("router.lan");
    EXPECT_TRUE(quiet());
    WSACancelAsyncRequest(lookUp);
    holdLookUps(false);
    EXPECT_TRUE(quiet());
    EXPECT_EQ(host().h_name, nullptr);
    // The request is gone after the first cancelling, so a second one fails.
    EXPECT_EQ(WSACancelAsyncRequest(lookUp), SOCKET_ERROR);
}

} // namespace
