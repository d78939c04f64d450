// What takes time: queries and actions, which run until they are finished or cancelled, and a wizard.
#include <algorithm>

#include "demo/router.h"

namespace {

// What a command that runs says of itself when it is polled after so many seconds.
using Report = void (*)(const nv::message& arguments, unsigned seconds, nv::message& fields);

// A reply each second. The last row also carries the state of the whole.
void ping(const nv::message& arguments, unsigned seconds, nv::message& fields) {
    const unsigned wanted = arguments.getU32(17, noID); // packets
    const unsigned count = std::min(seconds + 1, wanted);
    vector<nv::bytes> rows(count);
    for (unsigned i = 0; i < count; ++i) {
        nv::message row;
        row.setU32(STD_ID, i + 1);
        row.setU32(1, arguments.getU32(1)); // host
        row.setU32(3, arguments.getU32(3, 56));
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
    fields.setMessageArray(STD_OBJS, rows);
    if (count == wanted) fields.setBool(STD_FINISHED, true);
}

// Runs for ten seconds.
void testBandwidth(const nv::message&, unsigned seconds, nv::message& fields) {
    constexpr unsigned running = 5, done = 8;
    const unsigned long long rate = 90000000 + seconds * 1000000;
    fields.setU64Array(11, {rate});
    fields.setU64(62, rate);
    fields.setU64(63, rate);
    fields.setU32(72, 0); // lost packets
    fields.setU32(20, seconds < 10 ? running : done);
    if (seconds >= 10) fields.setBool(STD_FINISHED, true);
}

// A path that takes commands of its own beside the usual ones has a row for each set.
const struct Tool {
    Path path;
    unsigned start, poll, cancel;
    Report report;
} tools[] = {{{22}, CMD_START, CMD_GETALL, CMD_CANCEL, ping},
             {{29}, CMD_START, CMD_POLL, CMD_CANCEL, testBandwidth},
             {{29}, 2, 1, 3, testBandwidth}};

const Path wizardPath{250};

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
    bool use(const Tool& tool, const Request& request, Answer& answer); // whether it has the command
    bool setUp(const Request& request, Answer& answer);

    DemoRouter& router;
    vector<Run> runs;
    unsigned lastID = 0;
};

} // namespace

Service* createToolsService(DemoRouter& router) { return new ToolsService(router); }

bool ToolsService::answer(const Request& request, Answer& answer) {
    if (request.path == wizardPath) return setUp(request, answer);
    bool answered = false;
    for (const Tool& tool : tools)
        if (tool.path == request.path) answered |= use(tool, request, answer);
    return answered;
}

bool ToolsService::use(const Tool& tool, const Request& request, Answer& answer) {
    Run* run = std::find_if(runs.begin(), runs.end(), [&](Run& run) { return run.id == request.id(); });
    if (request.command == CMD_GETPOLICIES) {
        allowCommands(answer.fields, {tool.start, tool.poll, tool.cancel});
    } else if (request.command == tool.start) {
        runs.push_back({++lastID, &request.session, router.getUptime(), request.fields});
        answer.fields.setU32(STD_ID, lastID);
    } else if (request.command == tool.cancel) {
        if (run != runs.end()) runs.erase(run);
    } else if (request.command != tool.poll) {
        return false;
    } else if (run == runs.end()) {
        answer.error = ERROR_UNKNOWNID;
    } else {
        tool.report(run->arguments, router.getUptime() - run->started, answer.fields);
    }
    return true;
}

// Asks for the router's name, then for its address.
bool ToolsService::setUp(const Request& request, Answer& answer) {
    if (request.command != CMD_SETUP) return false;
    nv::message values(request.fields.getMessageBytes(STD_VALUES));
    const unsigned step = request.fields.getU32(STD_STEP);
    if (step == 1 && values.getString(1).empty()) {
        answer = {ERROR_WRONGSTEP, "The router needs a name"};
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
