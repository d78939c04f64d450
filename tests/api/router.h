#pragma once

#include "api/routing/handler.h"
#include "api/routing/looper.h"

// A router in the test's hands, in the place of the link: it keeps what the client sends, in order, and
// answers when the test tells it to. All messages pass through their bytes.
class Router : public IProxy {
public:
    Router();
    ~Router() override;
    void send(nv::message& message) override;

    unsigned count() const { return waiting.size(); }
    // The oldest message that was not taken yet; the test fails when it is for another path or command.
    nv::message take(unsigned command, vector<unsigned> path);

    // A reply brings the given fields; an error its number and perhaps a text.
    void reply(const nv::message& request, nv::message fields = {});
    void refuse(const nv::message& request, unsigned code, const string& text = {});
    void notify(const vector<unsigned>& subscriber, nv::message fields); // the SYS_FROM of the subscription

private:
    vector<nv::message> waiting;
};
