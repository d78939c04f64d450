#pragma once

#include <gtest/gtest.h>

#include "api/connection/connection.h"
#include "api/routing/handler.h"
#include "demo/router.h"

// A client without windows and the router it talks to, in one message loop and under the test's clock.
class DemoTest : public testing::Test {
protected:
    DemoTest();
    ~DemoTest() override;

    void connect(); // and waits until the link is up
    bool logIn(const string& password = {}, const string& user = "admin");

    // A request, and its reply.
    nv::message ask(unsigned command, const vector<unsigned>& path, nv::message fields = {});

    // What the link said last: -1 nothing yet, 0 closed, 1 connected.
    int linkState = -1;
    string linkText;

    DemoRouter router;

private:
    Reference<EventListener> statusListener;
};

// Lets the two talk, for a moment of real time at most, until the condition holds.
bool talkUntil(const std::function<bool()>& condition);
