/*
 * Runs the client and the demo router in one process, connected over the local host. Both live on
 * the same message loop, so nothing can simply block for an answer: each helper sends its request
 * and lets talkUntil run the loop until a callback has stored the result. The status listener
 * records the state of the link for connect and for the tests.
 */
#include "tests/demo/client.h"

#include "api/login/login.h"
#include "platform/testing.h"
#include "tests/client.h"

bool talkUntil(const std::function<bool()>& condition) { return testdesk::waitUntil(condition, 5000); }

// The desktop comes first: the router has windows for its events.
static unsigned startDesktop() {
    testdesk::start();
    return 0;
}

// The router is a member and is built before this body runs, so the desktop is started from within
// its initialiser.
DemoTest::DemoTest()
    : router(startDesktop()), statusListener(bindFunction([this](IEvent* event) {
          auto* status = dynamic_cast<ILinkStatusEvent*>(event);
          linkState = status->getState();
          linkText = status->getText();
      })) {
    getConnection()->addStatusListener(statusListener);
}

DemoTest::~DemoTest() {
    // Closes while the listener is still registered, then removes it, because it captures this and
    // must not be called once the members are gone.
    getConnection()->close(false, "");
    getConnection()->removeStatusListener(statusListener);
}

void DemoTest::connect() {
    // The port is known only once the router exists, so it reaches the client as an option, before
    // connecting.
    setRunOption("rport", std::to_string(router.getPort()).c_str());
    getConnection()->connect("127.0.0.1");
    ASSERT_TRUE(talkUntil([&] { return linkState == 1; }));
}

bool DemoTest::logIn(const string& password, const string& user) {
    // Stays -1 until the answer comes, then becomes 0 or 1, so a refusal can be told from silence.
    int result = -1;
    getLogin()->login(user, password, bindFunction([&](IEvent* event) {
                          result = dynamic_cast<LoginEvent*>(event)->isGood();
                      }));
    EXPECT_TRUE(talkUntil([&] { return result >= 0; }));
    return result == 1;
}

nv::message DemoTest::ask(unsigned command, const vector<unsigned>& path, nv::message fields) {
    vector<unsigned> numbers = path;
    // noID ends the path, since the request receives just a pointer to its first number.
    numbers.push_back(noID);
    bool answered = false;
    nv::message reply;
    getGlobalHandler()->request(command, numbers.begin(), fields, bindReply([&](const nv::message& message) {
                                    reply = message;
                                    answered = true;
                                }),
                                0);
    EXPECT_TRUE(talkUntil([&] { return answered; })) << "no reply";
    return reply;
}
