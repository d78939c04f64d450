// What takes time: queries and actions, which run until they are finished or cancelled, and a wizard.
#include <algorithm>

#include "demo/router.h"

namespace {

const Path wizardPath{250};

struct Run {
    unsigned id;
    Session* session; // only compared, never dereferenced
    unsigned started;
    nv::message arguments;
    Path path;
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
    // False if the request's command is not one of the tool's.
    bool use(const DemoRouter::Tool& tool, const Request& request, Answer& answer);
    Answer getRow(const DemoRouter::Tool& query, const Request& request);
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
    for (const DemoRouter::Tool& tool : router.tools)
        if (tool.path == request.path) answered |= use(tool, request, answer);
    return answered;
}

bool ToolsService::use(const DemoRouter::Tool& tool, const Request& request, Answer& answer) {
    Run* run = std::find_if(runs.begin(), runs.end(), [&](Run& run) { return run.id == request.id(); });
    if (request.command == tool.start) {
        runs.push_back({++lastID, &request.session, router.getUptime(), request.fields, tool.path});
        answer.fields.setU32(STD_ID, lastID);
    } else if (request.command == tool.cancel) {
        if (run != runs.end()) runs.erase(run);
    } else if (request.command == CMD_GETOBJ && tool.poll == CMD_GETALL) {
        answer = getRow(tool, request);
    } else if (request.command != tool.poll) {
        return false;
    } else if (run == runs.end()) {
        answer.error = ERROR_UNKNOWNID;
    } else {
        tool.report(run->arguments, router.getUptime() - run->started, answer.fields);
    }
    return true;
}

// The request has a row's id but no run's id, so the row is looked for in the session's latest run of the
// query. A missing row is not answered with ERROR_UNKNOWNID, which would make the client drop the row.
Answer ToolsService::getRow(const DemoRouter::Tool& query, const Request& request) {
    const Run* latest = nullptr;
    for (const Run& run : runs)
        if (run.session == &request.session && run.path == query.path) latest = &run;
    nv::message results;
    if (latest) query.report(latest->arguments, router.getUptime() - latest->started, results);
    for (const sample::Fields& row : sample::NestedList{STD_OBJS}.of(results))
        if (sample::id.of(row) == request.id()) return {.fields = row};
    return {ERROR_FAILED, "no such result"};
}

// The wizard: it asks for the router's name, then for its address.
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
