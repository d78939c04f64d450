// One sample each of what takes time: a query (ping), an action (bandwidth test) and a wizard.
#include <algorithm>

#include "demo/router.h"

namespace {

const Path pingPath{22}, bandwidthPath{29}, wizardPath{250};

struct Run {
    unsigned id;
    Session* session; // compared, never used
    unsigned started;
    nv::message arguments;
};

class ToolsService : public Service {
public:
    explicit ToolsService(DemoRouter& router) : router(router) {}
    bool answer(const Request& request, Answer& answer) override;
    void sessionClosed(Session& session) override {
        for (unsigned i = runs.size(); i-- > 0;)
            if (runs[i].session == &session) runs.erase(runs.begin() + i);
    }

private:
    void start(const Request& request, Answer& answer);
    void cancel(const Request& request);
    const Run* find(const Request& request, Answer& answer);

    bool ping(const Request& request, Answer& answer);
    bool testBandwidth(const Request& request, Answer& answer);
    bool setUp(const Request& request, Answer& answer);

    DemoRouter& router;
    vector<Run> runs;
    unsigned lastID = 0;
};

} // namespace

Service* createToolsService(DemoRouter& router) { return new ToolsService(router); }

bool ToolsService::answer(const Request& request, Answer& answer) {
    if (request.path == pingPath) return ping(request, answer);
    if (request.path == bandwidthPath) return testBandwidth(request, answer);
    if (request.path == wizardPath) return setUp(request, answer);
    return false;
}

void ToolsService::start(const Request& request, Answer& answer) {
    runs.push_back({++lastID, &request.session, router.getUptime(), request.fields});
    answer.fields.setU32(STD_ID, lastID);
}

void ToolsService::cancel(const Request& request) {
    for (Run& run : runs)
        if (run.id == request.id()) {
            runs.erase(&run);
            return;
        }
}

const Run* ToolsService::find(const Request& request, Answer& answer) {
    for (const Run& run : runs)
        if (run.id == request.id()) return &run;
    answer.error = ERROR_UNKNOWNID;
    return nullptr;
}

// A reply each second. The last row also carries the state of the whole.
bool ToolsService::ping(const Request& request, Answer& answer) {
    switch (request.command) {
    case CMD_GETPOLICIES:
        allowCommands(answer.fields, {CMD_START, CMD_GETALL, CMD_CANCEL});
        return true;
    case CMD_START:
        start(request, answer);
        return true;
    case CMD_CANCEL:
        cancel(request);
        return true;
    case CMD_GETALL:
        break;
    default:
        return false;
    }
    const Run* run = find(request, answer);
    if (!run) return true;
    const unsigned wanted = run->arguments.getU32(17, noID); // packets
    const unsigned count = std::min(router.getUptime() - run->started + 1, wanted);
    vector<nv::bytes> rows(count);
    for (unsigned i = 0; i < count; ++i) {
        nv::message row;
        row.setU32(STD_ID, i + 1);
        row.setU32(1, run->arguments.getU32(1)); // host
        row.setU32(3, run->arguments.getU32(3, 56));
        row.setU32(4, 10 + i % 5); // milliseconds
        row.setU32(5, 64);
        row.setU32(15, i);
        if (i + 1 == count) {
            row.setU32(100, 10);
            row.setU32(101, 10 + std::min(i, 4u) / 2);
            row.setU32(102, 10 + std::min(i, 4u));
            row.setU32(103, 0); // lost
        }
        row.flatten(rows[i]);
    }
    answer.fields.setMessageArray(STD_OBJS, rows);
    if (count == wanted) answer.fields.setBool(STD_FINISHED, true);
    return true;
}

// Runs for ten seconds.
bool ToolsService::testBandwidth(const Request& request, Answer& answer) {
    enum : unsigned { poll = 1, begin = 2, stop = 3, running = 5, done = 8 };
    switch (request.command) {
    case CMD_GETPOLICIES:
        allowCommands(answer.fields, {begin, poll, stop, CMD_START, CMD_POLL, CMD_CANCEL});
        return true;
    case begin:
    case CMD_START:
        start(request, answer);
        return true;
    case stop:
    case CMD_CANCEL:
        cancel(request);
        return true;
    case poll:
    case CMD_POLL:
        break;
    default:
        return false;
    }
    const Run* run = find(request, answer);
    if (!run) return true;
    const unsigned passed = router.getUptime() - run->started;
    const unsigned long long rate = 90000000 + passed * 1000000;
    answer.fields.setU64Array(11, {rate});
    answer.fields.setU64(62, rate);
    answer.fields.setU64(63, rate);
    answer.fields.setU32(72, 0); // lost packets
    answer.fields.setU32(20, passed < 10 ? running : done);
    if (passed >= 10) answer.fields.setBool(STD_FINISHED, true);
    return true;
}

// Asks for the router's name, then for its address.
bool ToolsService::setUp(const Request& request, Answer& answer) {
    if (request.command != CMD_SETUP) return false;
    nv::message values(request.fields.getMessageBytes(STD_VALUES));
    const unsigned step = request.fields.getU32(STD_STEP);
    if (step == 1 && values.getString(1).empty()) {
        answer = {ERROR_WRONGSTEP, "The router needs a name", {}};
    } else if (step == 1) {
        if (!values.getU32(2)) values.setU32(2, inet_addr("192.0.2.1"));
        nv::bytes flat;
        values.flatten(flat);
        answer.fields.setMessageBytes(STD_VALUES, flat);
        answer.fields.setU32(STD_STEP, 2);
        answer.fields.setString(STD_DESCR, "Address");
    } else {
        Section& identity = *router.objects.find({24, 1}, true);
        ObjectState named = identity.get(itemID);
        named.fields.setString(12, values.getString(1));
        router.change(identity, itemID, named);
        answer.fields.setBool(STD_FINISHED, true);
        answer.fields.setString(STD_DESCR, "The router is set up");
    }
    return true;
}
