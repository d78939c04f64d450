#include "api/routing/handler.h"

#include <gtest/gtest.h>

#include "tests/api/clock.h"
#include "tests/api/router.h"

using nv::message;

static const unsigned path[] = {20, 0, noID};

namespace {

class HandlerTest : public testing::Test {
protected:
    Reference<EventListener> listen() {
        return bindReply([this](const message& reply) { heard.push_back(reply); });
    }
    message ask(IHandler* handler, EventListener* listener, unsigned timeout = 0) {
        message request;
        handler->request(CMD_GETALL, path, request, listener, timeout);
        return router.take(CMD_GETALL, {20, 0});
    }

    Router router;
    vector<message> heard;
    Reference<IHandler> handler = createHandler(nullptr);
    Reference<EventListener> first = listen(), second = listen();
};

// A handler that keeps what it is asked.
struct Hooks : IHandlerHooks {
    void onMessage(const message& m) override { messages.push_back(m); }
    void onUnexpectedReply(unsigned id, const message&) override { replies.push_back(id); }
    vector<message> messages;
    vector<unsigned> replies;
};

} // namespace

TEST_F(HandlerTest, BringsEachReplyToItsRequest) {
    message a = ask(handler, first), b = ask(handler, second);
    EXPECT_EQ(a.getU32(SYS_REQID), 1u);
    EXPECT_TRUE(a.getBool(SYS_REPLYEXP));
    EXPECT_TRUE(a.getU32Array(SYS_FROM) == (vector<unsigned>{0, handler->getID()}));
    message answer;
    answer.setString(STD_DESCR, "second");
    router.reply(b, answer);
    router.reply(b, answer); // once more: nobody waits
    router.refuse(a, ERROR_NOTALLOWED, "no");
    ASSERT_EQ(heard.size(), 2u);
    EXPECT_EQ(heard[0].getString(STD_DESCR), "second");
    unsigned code;
    string text;
    EXPECT_TRUE(isError(heard[1], &code, &text));
    EXPECT_EQ(code, ERROR_NOTALLOWED);
    EXPECT_EQ(text, "no");
}

TEST_F(HandlerTest, GivesUpWaitingInTime) {
    message late = ask(handler, first, 5000);
    message inTime = ask(handler, second, 5000);
    passTime(4999);
    router.reply(inTime);
    EXPECT_EQ(heard.size(), 1u);
    passTime(1);
    ASSERT_EQ(heard.size(), 2u);
    EXPECT_EQ(heard[1].getU32(SYS_ERRNO), ERROR_TIMEOUT);
    router.reply(late);
    EXPECT_EQ(heard.size(), 2u);
    EXPECT_EQ(countTimers(), 0u);
}

TEST_F(HandlerTest, ForgetsOneRequestAtATime) {
    message older = ask(handler, first, 100), newer = ask(handler, first);
    handler->cancel(first);
    router.reply(older);
    EXPECT_EQ(heard.size(), 0u);
    router.reply(newer);
    EXPECT_EQ(heard.size(), 1u);
    EXPECT_EQ(countTimers(), 0u);
}

TEST_F(HandlerTest, HearsNotificationsWhileSubscribed) {
    EXPECT_TRUE(handler->subscribe(first, path));
    EXPECT_FALSE(handler->subscribe(second, path));
    vector<unsigned> subscriber = router.take(CMD_SUBSCRIBE, {20, 0}).getU32Array(SYS_FROM);
    router.notify(subscriber, {});
    EXPECT_EQ(heard.size(), 1u);
    EXPECT_FALSE(handler->unsubscribe(second, path));
    EXPECT_TRUE(handler->unsubscribe(first, path));
    EXPECT_FALSE(router.take(CMD_UNSUBSCRIBE, {20, 0}).getBool(SYS_REPLYEXP));
    router.notify(subscriber, {});
    EXPECT_EQ(heard.size(), 1u);
}

TEST_F(HandlerTest, AnswersOtherHandlers) {
    Hooks hooks;
    hooks.addReference();
    Reference<IHandler> served = createHandler(&hooks);
    unsigned local[] = {0, served->getID(), noID};
    message request, plain, answer;
    handler->request(77, local, request, first, 0);
    handler->send(78, local, plain);
    ASSERT_EQ(hooks.messages.size(), 2u);
    served->replyError(hooks.messages[0], ERROR_BUSY, "");
    served->reply(hooks.messages[1], answer); // which nobody expects
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_EQ(heard[0].getU32(SYS_ERRNO), ERROR_BUSY);
    EXPECT_FALSE(heard[0].hasField(SYS_ERRSTR));
    EXPECT_EQ(router.count(), 0u);

    message unexpected;
    unexpected.setU32(SYS_REQID, 9);
    unexpected.setU32Array(SYS_FROM, {0, served->getID()});
    router.reply(unexpected);
    EXPECT_TRUE(hooks.replies == vector<unsigned>{9});
}

TEST_F(HandlerTest, MayGoWhileItTellsItsListener) {
    Reference<EventListener> last = bindFunction([this](IEvent*) { handler = nullptr; });
    message request = ask(handler, last);
    last = nullptr;
    router.reply(request);
    EXPECT_EQ(handler, nullptr);
}

TEST_F(HandlerTest, MayGoWithItsHooksWhileItTellsASubscriber) {
    auto* hooks = new Hooks;
    hooks->addReference();
    handler = createHandler(hooks);
    const Reference<EventListener> closer = bindFunction([&](IEvent*) {
        handler = nullptr;
        hooks->release();
    });
    handler->subscribe(closer, path);
    router.notify(router.take(CMD_SUBSCRIBE, {20, 0}).getU32Array(SYS_FROM), {});
    EXPECT_EQ(handler, nullptr);
}

TEST_F(HandlerTest, LetsANumberRestThatTheRouterKnows) {
    unsigned number = handler->getID();
    message request = ask(handler, first);
    handler = nullptr;
    passTime(20000);
    EXPECT_NE((handler = createHandler(nullptr))->getID(), number); // a reply may still come
    handler = nullptr;
    router.reply(request);
    EXPECT_EQ((handler = createHandler(nullptr))->getID(), number);

    router.reply(ask(handler, first));
    handler = nullptr;
    passTime(9999);
    EXPECT_NE((handler = createHandler(nullptr))->getID(), number); // a notification may be on its way
    handler = nullptr;
    passTime(1);
    EXPECT_EQ((handler = createHandler(nullptr))->getID(), number);
}

TEST_F(HandlerTest, KeepsSecretsOutOfTheLog) {
    message request = ask(handler, first), answer;
    handler = nullptr;
    answer.setString(1, "password");
    testing::internal::CaptureStdout();
    router.reply(request, answer);
    std::string log = testing::internal::GetCapturedStdout();
    EXPECT_NE(log.find("ERROR: no where to route message to="), std::string::npos);
    EXPECT_NE(log.find("SYS_REQID"), std::string::npos);
    EXPECT_EQ(log.find("password"), std::string::npos);
}
