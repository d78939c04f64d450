#pragma once

#include <cstdint>

#include "api/message/message.h"
#include "api/message/protocol.h"
#include "api/routing/looper.h"

// The bytes of a fuzz target as numbers and messages. Past their end everything is 0 or empty.
class Input {
public:
    Input(const uint8_t* data, size_t size) : at(data), end(data + size) {}
    bool isOver() const { return at == end; }
    unsigned takeByte() { return at == end ? 0 : *at++; }
    nv::bytes takeBytes() { // with their number in front
        const unsigned claimed = takeByte();
        const auto length = std::min<size_t>(claimed, end - at);
        const uint8_t* from = std::exchange(at, at + length);
        return {from, at};
    }
    nv::message takeMessage() {
        const nv::bytes bytes = takeBytes();
        return nv::message(bytes.begin(), bytes.size());
    }

private:
    const uint8_t *at, *end;
};

// Answers in any order, with any fields.
class HostileRouter : public IProxy {
public:
    HostileRouter() { addReference(); }
    void send(nv::message& message) override { requests.push_back(message); }

    void reply(unsigned which, nv::message fields) {
        if (requests.empty()) return;
        const nv::message request = requests[which % requests.size()];
        requests.erase(requests.begin() + which % requests.size());
        fields.setU32Array(SYS_TO, request.getU32Array(SYS_FROM));
        fields.setU32(SYS_TYPE, TYPE_REPLY);
        fields.setU32(SYS_REQID, request.getU32(SYS_REQID));
        getLooper()->fromRemote(fields);
    }
    // To whoever has sent one of the requests. The fields may name another command.
    void notify(unsigned which, nv::message fields) {
        if (requests.empty()) return;
        fields.setU32Array(SYS_TO, requests[which % requests.size()].getU32Array(SYS_FROM));
        fields.setU32(SYS_CMD, fields.getU32(SYS_CMD, CMD_NOTIFY));
        fields.eraseU32(SYS_TYPE);
        getLooper()->fromRemote(fields);
    }
    void answerAll() {
        while (!requests.empty()) reply(0, {});
    }

private:
    vector<nv::message> requests;
};
