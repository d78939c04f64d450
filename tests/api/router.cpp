#include "tests/api/router.h"

#include <gtest/gtest.h>

#include "tests/api/clock.h"

Router::Router() {
    addReference(); // it lies on the test's stack
    getLooper()->setProxy(this);
    passTime(10000); // the handlers' numbers of the test before rest no more
}

Router::~Router() { getLooper()->setProxy(nullptr); }

static nv::message overTheWire(const nv::message& message) {
    nv::bytes flat;
    EXPECT_TRUE(message.flatten(flat));
    return nv::message(flat);
}

void Router::send(nv::message& message) { waiting.push_back(overTheWire(message)); }

nv::message Router::take(unsigned command, vector<unsigned> path) {
    EXPECT_FALSE(waiting.empty());
    if (waiting.empty()) return {};
    nv::message message = waiting[0];
    waiting.erase(waiting.begin());
    EXPECT_EQ(message.getU32(SYS_CMD), command);
    EXPECT_TRUE(message.getU32Array(SYS_TO) == path);
    return message;
}

void Router::reply(const nv::message& request, nv::message fields) {
    fields.setU32Array(SYS_TO, request.getU32Array(SYS_FROM));
    fields.setU32(SYS_TYPE, TYPE_REPLY);
    fields.setU32(SYS_REQID, request.getU32(SYS_REQID));
    nv::message received = overTheWire(fields);
    getLooper()->fromRemote(received);
}

void Router::refuse(const nv::message& request, unsigned code, const string& text) {
    nv::message error;
    error.setU32(SYS_STATUS, STATUS_ERROR);
    error.setU32(SYS_ERRNO, code);
    if (!text.empty()) error.setString(SYS_ERRSTR, text);
    reply(request, error);
}

void Router::notify(const vector<unsigned>& subscriber, nv::message fields) {
    fields.setU32Array(SYS_TO, subscriber);
    fields.setU32(SYS_CMD, CMD_NOTIFY);
    nv::message received = overTheWire(fields);
    getLooper()->fromRemote(received);
}
